/*
 * Fills a world scene's tile from its definition and passes a press to the view model. The picture
 * and the metadata are both optional, so the tile falls back to a default thumbnail and hides
 * labels that have nothing to show.
 */
#include "scenes/worldscenes/WorldSceneSelectionButton.h"

#include "engine/core/Log.h"
#include "engine/data/Fields.h"
#include "engine/ui/AspectFitter.h"
#include "engine/ui/UiImage.h"
#include "engine/ui/UiText.h"
#include "scenes/worldscenes/WorldSceneViewModel.h"
#include "shell/DisplayText.h"
#include "shell/VectorExtensions.h"

using namespace engine;

namespace brindlow {

COMPONENT(WorldSceneSelectionButton, FIELD(selectedOutline_).Required(), FIELD(thumbnailImage_).Required(),
          FIELD(thumbnailAspectFitter_).Required(), FIELD(defaultThumbnail_).Required(), FIELD(nameText_).Required(),
          FIELD(sizeOnDiskText_).Required(), FIELD(locationText_).Required(), FIELD(dimensionsText_).Required(),
          FIELD(sizeText_).Required(), METHOD(OnButtonPressed))

void WorldSceneSelectionButton::SetLinkedWorldScene(WorldScene scene, WorldSceneViewModel* viewModel) {
  linkedWorldScene_ = scene;
  worldSceneVM_ = viewModel;
  // Both choices are existing shared pointers, so the reference binds to one of them without a
  // copy.
  const std::shared_ptr<Sprite>& thumbnail = scene->HasImage() ? scene->ImageSprite : defaultThumbnail_;
  thumbnailImage_->SetSprite(thumbnail);
  // Width over height: a picture of 512 by 256 gives 2.
  thumbnailAspectFitter_->SetAspectRatio(thumbnail->Size().x / thumbnail->Size().y);
  nameText_->SetText(scene->GetDisplayName());
  sizeOnDiskText_->SetText(LongExtensions::ToSizeString(scene->FileSize));
  locationText_->SetText(std::string(scene->GetLocationTypeString()));

  const std::optional<WorldSceneMetaData>& metaData = scene->MetaData;
  // A zero vector means that the dimensions were absent or couldn't be parsed. Both labels are set
  // either way, so a tile linked to another scene shows them again.
  dimensionsText_->Owner().SetActive(metaData && metaData->DimensionsVector != Vec3(0));
  sizeText_->Owner().SetActive(metaData.has_value());
  if (!metaData) return;
  dimensionsText_->SetText(VectorExtensions::ToDisplayString(metaData->DimensionsVector, 0));
  sizeText_->SetText(metaData->Size);
}

void WorldSceneSelectionButton::UpdateSelectedState(const WorldScene& selected) {
  // The null test keeps a tile without a scene from being outlined when nothing is selected.
  selectedOutline_->SetActive(selected && selected == linkedWorldScene_);
}

void WorldSceneSelectionButton::OnButtonPressed() {
  if (!worldSceneVM_) return;
  Log::Warning("World Scene selected: {}", linkedWorldScene_->Name);
  // The view model ignores a scene that has left its list, so a tile that is out of date does no
  // harm here.
  worldSceneVM_->LoadWorldScene(linkedWorldScene_);
}

}  // namespace brindlow
