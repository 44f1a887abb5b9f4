/*
 * Fades a canvas in ahead of the camera and out again. Enabling, Toggle and CloseUI go through
 * SetShowing, which places the menu once; after that the frame updates turn it but don't move it,
 * so it stays behind when the user walks off.
 */
#include "ui/panels/SingleUserUI.h"

#include <numbers>

#include "engine/core/Clock.h"
#include "engine/data/Fields.h"
#include "engine/math/Math.h"
#include "engine/render/Camera.h"
#include "shell/ApplicationManager.h"

namespace brindlow {

COMPONENT(SingleUserUI, FIELD(menuOffset_), METHOD(Toggle), METHOD(ChooseModel), METHOD(CloseUI))

namespace {

constexpr float kFadeSeconds = 0.5f;
constexpr float kSteepest =
    std::numbers::pi_v<float> / 2;  // a fade is a quarter of a sine wave, flat where it is clear
constexpr float kTurnRate = 5;      // of the remaining angle, a second

const engine::SceneObject& Head() {
  return engine::Camera::Main()->Owner();
}

}  // namespace

void SingleUserUI::OnEnable() {
  if (!isShowing_) Toggle();
}

void SingleUserUI::Toggle() {
  if (isMenuAvailable_) SetShowing(!isShowing_);
}

void SingleUserUI::SetShowing(bool isShowing) {
  isShowing_ = isShowing;
  CanvasFade& fade = *Owner().Get<CanvasFade>();
  fade.SetFadeIn({{{0, 0, 0, 0}, {1, 1, kSteepest, kSteepest}}}, kFadeSeconds);
  fade.SetFadeOut({{{0, 1, -kSteepest, -kSteepest}, {1, 0, 0, 0}}}, kFadeSeconds);
  if (!isShowing) return fade.Hide();
  // The position comes first, as FacingUser measures from it.
  Owner().SetPosition(Head().Position() + Head().Forward() * menuOffset_);
  Owner().SetRotation(FacingUser());
  fade.Show();
}

engine::Quat SingleUserUI::FacingUser() const {
  return engine::LookRotation(Head().Position() - Owner().Position());
}

void SingleUserUI::OnUpdate() {
  // A step of 0.02 s closes a tenth of the remaining angle, so the turn slows down as it nears the
  // user.
  Owner().SetRotation(engine::Slerp(Owner().Rotation(), FacingUser(), engine::Clock::Step() * kTurnRate));
}

void SingleUserUI::ChooseModel() {
  ApplicationManager& hub = ApplicationManager::Instance();
  if (!hub.HasChooseModelCheck()) return CloseUI();
  // The answer may come after the menu is gone, hence the checked reference.
  hub.ChooseModelCheck([menu = engine::Ref(this)] {
    if (menu) menu->CloseUI();
  });
}

void SingleUserUI::CloseUI() {
  SetShowing(false);
  // Nothing sets this back, so neither Toggle nor enabling shows the menu again.
  isMenuAvailable_ = false;
  ApplicationManager::Instance().SetCurrentBaseCADFile(nullptr);
  ApplicationManager::Instance().ShowModelSelection();
}

}  // namespace brindlow
