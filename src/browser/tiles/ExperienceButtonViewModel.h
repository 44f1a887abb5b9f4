#pragma once

#include "browser/tiles/ListingTile.h"

namespace brindlow {

class Experience;

// The tile of an experience, with the picture and name of its model, or of a folder that holds experiences.
class ExperienceButtonViewModel : public ListingTile {
  RECORD(ExperienceButtonViewModel);

 protected:
  Description Draw(const Entry& entry) override;
  void Choose(const Entry& entry) override;

 private:
  Description SetProject(const ProjectFolder& folder);
  Description SetExperience(const Experience& experience);
  engine::Routine ChooseWithLinkedModel(std::shared_ptr<Experience> experience);

  engine::Ref<engine::UiText> experienceNameText_, dateText_, modelNameText_;
  engine::Ref<engine::UiText> projectFolderNameText_, projectFolderCountText_;
  std::shared_ptr<engine::Sprite> noThumbnailImage_, folderSprite_;

  std::shared_ptr<CADFile> associatedCADFile_;
  engine::RoutineHandle choosing_;
};

}  // namespace brindlow
