#pragma once

#include <memory>

#include "engine/core/SceneObject.h"
#include "engine/data/Record.h"

namespace engine {
class Sprite;
class UiImage;
class UiText;
}  // namespace engine

namespace brindlow {

class AssemblyNodeGroup;
class GuidesObject;

// A group's name and picture in a list. Pressed, it opens the group for editing.
class GroupsPanelGroupButton : public engine::Component {
  RECORD(GroupsPanelGroupButton);

 public:
  virtual void Initialise(AssemblyNodeGroup& group);
  void OnButtonPressed();

 protected:
  engine::Ref<AssemblyNodeGroup> group_;

 private:
  void ShowThumbnail(GuidesObject& changed);

  engine::Ref<engine::UiText> groupNameText_;
  engine::Ref<engine::UiImage> thumbnailImage_;
  std::shared_ptr<engine::Sprite> noThumbnailSprite_;
};

}  // namespace brindlow
