#pragma once

#include <functional>
#include <memory>
#include <string>
#include <vector>

#include "engine/core/Component.h"
#include "engine/core/Event.h"
#include "engine/core/SceneObject.h"
#include "engine/data/Record.h"
#include "web/ISignInPrompt.h"

namespace engine {
class InputField;
class UiText;
}  // namespace engine

namespace brindlow {

class ButtonBehaviour;

// The dialogue that asks for a sign-in which something needs to go on, such as a save. Anybody with an account may sign
// in there, as a colleague whose right suffices. Whoever works offline is connected first. It belongs to the platform
// that it was asked for, and closes when another one is chosen.
class SignInPrompt : public engine::Component, public ISignInPrompt {
  RECORD(SignInPrompt);

 public:
  engine::Event<> PanelShowCallback;  // after each show

  void Ask(std::shared_ptr<WebClientManager> client, const std::string& reason,
           std::function<void(bool)> answer) override;
  // Closes the question if no save waits for it: the start screen has a sign-in of its own.
  static void CloseUnlessAwaited();

  void SignIn();
  void Cancel();

 protected:
  void OnWake() override;

 private:
  engine::Routine MonitorSignIn(std::string userName, std::string password);
  void Show(const std::string& reason);
  void ShowError(const std::string& error);
  void Answer(bool isSignedIn);
  void Close();
  void OnConnectionChanged();

  engine::Ref<engine::SceneObject> panel_;
  engine::Ref<engine::UiText> platformText_, reasonText_, errorText_;
  engine::Ref<engine::InputField> userNameField_, passwordField_;
  engine::Ref<ButtonBehaviour> signInButton_;
  std::shared_ptr<WebClientManager> client_;  // that the question is about; none while it is closed
  std::vector<std::function<void(bool)>> waiting_;
  engine::RoutineHandle running_;
};

}  // namespace brindlow
