/*
 * Runs the button actions of a scene, with a fade to black before going home; Exit is passed on
 * directly.
 */
#include "start/ApplicationControls.h"

#include "engine/core/Clock.h"
#include "engine/data/Fields.h"
#include "input/player/CameraFadeManager.h"
#include "shell/ApplicationManager.h"

namespace brindlow {

COMPONENT(ApplicationControls, METHOD(Home), METHOD(Exit))

void ApplicationControls::Home() {
  // While the fade runs, further presses are ignored, so Home is requested once.
  if (!leaving_.IsRunning()) leaving_ = StartRoutine(GoHome());
}

engine::Routine ApplicationControls::GoHome() {
  constexpr float kFadeSeconds = 0.2f;
  if (CameraFadeManager* fade = CameraFadeManager::Instance) fade->FadeToColorOverTime({0, 0, 0, 1}, kFadeSeconds);
  // Waits as long as the fade takes, even without a fade manager.
  co_await engine::Seconds(kFadeSeconds);
  ApplicationManager::Instance().Home();
}

void ApplicationControls::Exit() {
  ApplicationManager::Instance().Exit();
}

}  // namespace brindlow
