#pragma once

#include "browser/tiles/ListingTile.h"
#include "browser/tiles/ModelButtonTextTooltip.h"

namespace brindlow {

class Guide;
class PanoramicFile;

// The tile of a folder, model, guide or panorama. A model shows its picture; its name stands in the tooltip.
class ModelButtonViewModel : public ListingTile {
  RECORD(ModelButtonViewModel);

 protected:
  Description Draw(const Entry& entry) override;
  void Choose(const Entry& entry) override;

 private:
  Description SetProject(const ProjectFolder& folder);
  Description SetCADFile(const std::shared_ptr<CADFile>& file);
  Description SetGuide(const Guide& guide);
  Description SetPanoramic(const PanoramicFile& panorama);
  std::shared_ptr<engine::Sprite> IconOf(const CADFile& file) const;
  void ShowContentIcons(const CADFile* file);

  engine::Ref<engine::UiText> nameText_, sizeText_;
  engine::Ref<ModelButtonTextTooltip> experienceCountTooltip_;
  engine::Ref<engine::SceneObject> animationIcon_, ungroupIcon_, outputIcon_;
  std::shared_ptr<engine::Sprite> noThumbnailImage_, folderSprite_, guideSprite_, manikinSprite_, pointCloudImage_,
      panoramicImageSprite_;
};

}  // namespace brindlow
