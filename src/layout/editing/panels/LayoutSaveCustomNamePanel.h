#pragma once

#include <functional>
#include <string>

#include "engine/core/Event.h"
#include "engine/core/SceneObject.h"
#include "engine/data/Record.h"

namespace engine {
class InputField;
class UiText;
}  // namespace engine

namespace brindlow {

class ErrorPanelViewModel;

// Asks for the name under which a layout or design review is saved as new.
class LayoutSaveCustomNamePanel : public engine::Component {
  RECORD(LayoutSaveCustomNamePanel);

 public:
  using Answer = std::function<void(const std::string& name, bool isForLayoutExit)>;  // no name: cancelled

  engine::Event<> PanelShowCallback;

  // With `forceSave` there is no cancel button. A question that is still open is cancelled.
  void Show(bool isForLayoutExit, Answer saveAsNewCallback, bool forceSave, std::function<void()> onCancel);
  void Confirm();  // stays open if the name is invalid
  void Cancel();
  static bool ValidateCustomName(const std::string& customName, std::string& invalidReason);

 private:
  void Close(const std::string& name);

  engine::Ref<engine::SceneObject> cancelButton_, forcedSaveText_;
  engine::Ref<engine::UiText> saveAsText_;
  engine::Ref<engine::InputField> customNameInputField_;
  engine::Ref<ErrorPanelViewModel> errorPanelVM_;
  bool isForLayoutExit_ = false;
  Answer saveAsNewCallback_;
  std::function<void()> onCancel_;
};

}  // namespace brindlow
