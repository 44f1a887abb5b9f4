#pragma once

#include <string>
#include <string_view>

#include "engine/core/Component.h"
#include "engine/core/Event.h"
#include "engine/core/SceneObject.h"
#include "engine/data/Record.h"
#include "shell/IErrorDisplay.h"
#include "shell/IProgressIndicator.h"
#include "start/ILobby.h"
#include "start/RememberedTexts.h"

namespace engine {
class InputField;
class Toggle;
class UiText;
}  // namespace engine

namespace brindlow {

class ButtonBehaviour;

// Signs in to the web platform and out again. As the share-link panel it opens the session that the link names
// as soon as the user is signed in.
class SignInViewModel : public engine::Component {
  RECORD(SignInViewModel);

 public:
  static constexpr std::string_view USER = "UserName", USERS = "UserNames", PASSWORD = "Password";

  // `canSignIn` is false while the user works offline: the panel is then covered.
  void Show(bool canSignIn);
  void UpdateState(bool canSignIn);            // after another web platform was chosen
  engine::Callback<bool> SignInStatusChanged;  // with whether the user is signed in

  void SignIn();
  void SignOut();

 protected:
  void OnStart() override;
  void OnEnable() override;

 private:
  engine::Routine MonitorSignIn(std::string userName, std::string password, bool isRemembered);
  engine::Routine FillRememberedPassword();
  engine::Routine ShowWhetherPasswordIsKept();
  bool IsValid() const;
  void RememberUser(const std::string& userName, bool isRemembered);
  void OpenShareLinkSession();
  void CheckIfValid();
  void ShowState();

  engine::Ref<IProgressIndicator> progressPanel_;
  engine::Ref<IErrorDisplay> errorPanel_;
  engine::Ref<engine::InputField> userNameField_, passwordField_;
  engine::Ref<engine::Toggle> rememberMeToggle_;
  engine::Ref<ButtonBehaviour> signInButton_, signOutButton_;
  engine::Ref<engine::SceneObject> disableAllOverlay_, signInGroup_, signOutGroup_;
  engine::Ref<engine::SceneObject> passwordNotKeptNote_;
  engine::Ref<engine::UiText> headerLabel_, connectedAsLabel_;
  bool isShareLinkPanel_ = false;
  engine::Ref<ILobby> lobby_;
  engine::Ref<engine::UiText> shareLinkServerLabel_, shareLinkSessionLabel_;

  RememberedTexts userNames_{USERS};
  std::string filledServer_;  // the server whose remembered password is in the field
  engine::RoutineHandle running_;
};

}  // namespace brindlow
