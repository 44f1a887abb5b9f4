/*
 * Shows a model's picture, name and mark, and runs the callback it was given when its button is
 * pressed. Filling a row replaces the picture, name and callback but not the mark, so whoever
 * reuses a row has to mark it again.
 */
#include "layout/alignment/swap/panels/SwapComponentModelEntry.h"

#include "browser/tiles/ListingPicture.h"
#include "engine/data/Fields.h"
#include "engine/ui/Sprite.h"
#include "engine/ui/UiText.h"
#include "web/records/CADFile.h"

namespace brindlow {

COMPONENT(SwapComponentModelEntry, FIELD(picture_).Required(), FIELD(placeholder_), FIELD(nameText_).Required(),
          FIELD(mark_).Required(), METHOD(AlternativeModelSelected))

void SwapComponentModelEntry::SetAlternativeModelProperties(const std::shared_ptr<CADFile>& model,
                                                            std::function<void()> onSelected) {
  picture_->ShowThumbnail(model, placeholder_);
  nameText_->SetText(model->Name);
  onSelected_ = std::move(onSelected);
}

void SwapComponentModelEntry::AlternativeModelSelected() {
  // The local copy keeps the function and its captures alive while onSelected_ is replaced. A row
  // without a callback ignores the press.
  if (const std::function<void()> onSelected = onSelected_) onSelected();  // which may fill this row anew
}

}  // namespace brindlow
