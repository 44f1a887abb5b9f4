/*
 * Shows a video's name and kind in a row, and hands that video back to the overview when the row
 * is pressed. SetLinkedInstance must come before the first press, as the handler uses both links
 * unchecked.
 */
#include "pathanalysis/ui/PathAnalysisVideoSelectionRow.h"

#include "engine/data/Fields.h"
#include "engine/ui/Sprite.h"
#include "engine/ui/UiImage.h"
#include "engine/ui/UiText.h"
#include "pathanalysis/ui/PathAnalysisOverviewInterface.h"

namespace brindlow {

COMPONENT(PathAnalysisVideoSelectionRow, FIELD(videoNameText_).Required(), FIELD(iconImage_).Required(),
          FIELD(headViewSprite_).Required(), FIELD(externalViewSprite_).Required(), METHOD(OnRowButtonPressed))

void PathAnalysisVideoSelectionRow::SetLinkedInstance(std::shared_ptr<PathVideo> video,
                                                      PathAnalysisOverviewInterface* overview) {
  // An unnamed video leaves the text that the row already has.
  if (!video->Name.empty()) videoNameText_->SetText(video->Name);
  // Any type but HeadView gets the external icon. Name and type are read before the move below
  // empties the pointer.
  iconImage_->SetSprite(video->Type == PathVideoType::HeadView ? headViewSprite_ : externalViewSprite_);
  linkedPathVideo_ = std::move(video);
  linkedInterface_ = overview;
}

void PathAnalysisVideoSelectionRow::OnRowButtonPressed() {
  linkedInterface_->DisplayPathVideo(linkedPathVideo_);
}

}  // namespace brindlow
