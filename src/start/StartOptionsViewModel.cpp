/*
 * Carries out the choices of the start screen. Starting is passed on to the StartUpManager given
 * to Show, while the sign-in state, reported by the sign-in panel, decides which buttons work and
 * which is accented.
 */
#include "start/StartOptionsViewModel.h"

#include "engine/core/SceneObject.h"
#include "engine/data/Fields.h"
#include "engine/ui/Selectable.h"
#include "shell/ApplicationManager.h"
#include "start/SignInViewModel.h"
#include "start/StartUpManager.h"
#include "start/WebServiceViewModel.h"
#include "ui/feedback/ButtonBehaviour.h"
#include "web/IsPlatformEnabled.h"

namespace brindlow {

COMPONENT(StartOptionsViewModel, FIELD(singleUserButton_).Required(), FIELD(multiUserButton_).Required(),
          FIELD(settingsPanel_), FIELD(signInPanel_).Required(), FIELD(webServicePanel_).Required(),
          METHOD(StartVisualisation), METHOD(ShowSettingsPanel), METHOD(ShowWebServicePanel))

void StartOptionsViewModel::Show(StartUpManager* startUp) {
  // Stored before the object is switched on, because OnStart may go straight to
  // StartVisualisation, which uses it.
  startUp_ = startUp;
  Owner().SetActive(true);
}

void StartOptionsViewModel::OnStart() {
  ShowState(IsSignedIn());
  signInPanel_->SignInStatusChanged.Set(this, [this](bool isSignedIn) { ShowState(isSignedIn); });
  // A kiosk starts the single-user scene without waiting for a button.
  if (ApplicationManager::Instance().IsInPanoramicKioskMode()) StartVisualisation(false);
}

void StartOptionsViewModel::ShowState(bool isSignedIn) {
  multiUserButton_->SetInteractable(isSignedIn);
  // Accented as the next step, unless that is signing in.
  const bool isNext = isSignedIn || !IsPlatformEnabled();
  singleUserButton_->Selectable()->SetLook(isNext ? engine::ControlLook::Accent : engine::ControlLook::Plain);
}

void StartOptionsViewModel::StartVisualisation(bool isMultiUser) {
  startUp_->Start(isMultiUser);
}

void StartOptionsViewModel::ShowSettingsPanel() {
  if (settingsPanel_) settingsPanel_->Show();
}

void StartOptionsViewModel::ShowWebServicePanel() {
  webServicePanel_->Show([this](bool wasApplied) { OnWebServicePanelExit(wasApplied); }, false);
}

void StartOptionsViewModel::OnWebServicePanelExit(bool wasApplied) {
  // The panel and the buttons are refreshed even if nothing was applied; only the content depends
  // on wasApplied.
  signInPanel_->UpdateState(IsPlatformEnabled());
  ShowState(IsSignedIn());
  if (wasApplied) startUp_->UpdateContentFromOstrel(true);
}

}  // namespace brindlow
