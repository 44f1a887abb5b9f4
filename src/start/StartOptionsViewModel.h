/*
 * Declares the start screen's component, which links its buttons to the sign-in, settings and web
 * service panels and to the manager that does the starting.
 */
#pragma once

#include "engine/core/Component.h"
#include "engine/core/Ref.h"
#include "engine/data/Record.h"
#include "start/ISettingsPanel.h"

namespace brindlow {

class ButtonBehaviour;
class SignInViewModel;
class StartUpManager;
class WebServiceViewModel;

// What a user can do from the start screen.
class StartOptionsViewModel : public engine::Component {
  RECORD(StartOptionsViewModel);

 public:
  // Has to come before StartVisualisation, which calls the manager kept here.
  void Show(StartUpManager* startUp);

  // The buttons:
  void StartVisualisation(bool isMultiUser);
  void ShowSettingsPanel();
  void ShowWebServicePanel();

 protected:
  void OnStart() override;

 private:
  void OnWebServicePanelExit(bool wasApplied);
  void ShowState(bool isSignedIn);

  engine::Ref<ButtonBehaviour> singleUserButton_, multiUserButton_;
  // Optional, unlike the other panels: without it ShowSettingsPanel does nothing.
  engine::Ref<ISettingsPanel> settingsPanel_;
  engine::Ref<SignInViewModel> signInPanel_;
  engine::Ref<WebServiceViewModel> webServicePanel_;
  // Not filled from the component's fields but by Show.
  engine::Ref<StartUpManager> startUp_;
};

}  // namespace brindlow
