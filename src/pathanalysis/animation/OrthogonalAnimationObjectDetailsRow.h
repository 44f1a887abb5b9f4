#pragma once

#include <memory>

#include "engine/core/SceneObject.h"
#include "engine/data/Record.h"

namespace engine {
class Button;
class Sprite;
class UiImage;
class UiText;
}  // namespace engine

namespace brindlow {

class OrthogonalAnimationComponent;

enum class OrthogonalAnimationDisplayRowType { ViewOnlyRow, EditRow, AnimationControlRow };

// An animation on the panel: as a label, in the list for editing, or in the list for playback.
class OrthogonalAnimationObjectDetailsRow : public engine::Component {
  RECORD(OrthogonalAnimationObjectDetailsRow);

 public:
  void Initialise(OrthogonalAnimationComponent& component, OrthogonalAnimationDisplayRowType type);

  void RowPressed();
  void DeleteComponentButtonPressed();

  // No caller yet.
  engine::UiImage* ComponentThumbnail() const { return componentThumbnail_; }
  engine::UiText* ComponentNameText() const { return componentNameText_; }

 private:
  // Set in the scene.
  engine::Ref<engine::UiImage> componentThumbnail_;
  engine::Ref<engine::UiText> componentNameText_;
  engine::Ref<engine::Button> rowButton_;
  engine::Ref<engine::SceneObject> deleteButton_;
  std::shared_ptr<engine::Sprite> defaultThumbnail_;

  engine::Ref<OrthogonalAnimationComponent> linkedComponent_;
  OrthogonalAnimationDisplayRowType type_ = OrthogonalAnimationDisplayRowType::ViewOnlyRow;
};

}  // namespace brindlow
