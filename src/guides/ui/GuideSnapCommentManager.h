#pragma once

#include <string>

#include "engine/core/SceneObject.h"
#include "engine/data/Record.h"

namespace engine {
class InputField;
class UiText;
}  // namespace engine

namespace brindlow {

class ErrorPanelViewModel;
class GuidesGhost;

// Lets an author write the message that a ghost shows when its part snaps into place, and owns the panel that shows it
// until the step ends.
class GuideSnapCommentManager : public engine::Component {
  RECORD(GuideSnapCommentManager);

 public:
  static inline engine::Ref<GuideSnapCommentManager> Instance;

  ErrorPanelViewModel* SnapEventPanel() const;

  void Show(const std::string& currentCommentText);
  void SetCurrentGhost(GuidesGhost* ghost);
  void PlaceSnapMessage();  // above the middle of the view, where the part has just been set down
  void Hide();              // where the message is written: the current ghost, if any, takes over what is there

  void OnConfirmButtonPressed() { Hide(); }
  void OnCancelButtonPressed();  // erases the ghost's comment

  // No caller yet.
  engine::SceneObject* SnapCommentPanel() const { return panelObject_; }
  engine::UiText* SnapCommentText() const;

 protected:
  void OnWake() override;

 private:
  void HideSnapMessage();

  engine::Ref<engine::SceneObject> panelObject_;
  engine::Ref<engine::UiText> snapCommentText_;
  engine::Ref<engine::InputField> snapCommentInputField_;
  engine::Ref<ErrorPanelViewModel> snapEventPanel_;
  engine::Ref<GuidesGhost> currentGhost_;
};

}  // namespace brindlow
