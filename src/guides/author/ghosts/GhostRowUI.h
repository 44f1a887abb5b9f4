#pragma once

#include "engine/core/SceneObject.h"
#include "engine/data/Record.h"

namespace engine {
class Toggle;
class UiImage;
class UiText;
}  // namespace engine

namespace brindlow {

class ButtonBehaviour;
class GhostArea;
class GuidesGhost;
class GuidesObject;

// The controls of one ghost.
class GhostRowUI : public engine::Component {
  RECORD(GhostRowUI);

 public:
  void Show(GuidesGhost& ghost);
  GuidesGhost* Ghost() const { return ghost_; }
  brindlow::GhostArea* GhostArea() const;
  void OnManipulationStateChange(const GuidesObject* guidesObject, bool isOn);

  void OnCopyGhostPositionButtonPressed();
  void OnDeleteGhostButtonPressed();
  void OnManipulateGhostToggled(bool isOn);
  void OnAutoMovementToggled(bool isOn);  // on only offers the tools; the button pressed next chooses one
  void OnRequirementToggled(bool isOn);
  void OnSnapCommentButtonPressed();

  // No caller yet.
  void AutoMoverDeleted();

 private:
  engine::Ref<engine::UiText> number_;
  engine::Ref<engine::Toggle> automoverToggle_, requiredToggle_, manipulateToggle_;
  engine::Ref<engine::UiImage> manipulateImage_;
  engine::Ref<ButtonBehaviour> copyButton_;
  engine::Ref<GuidesGhost> ghost_;
};

}  // namespace brindlow
