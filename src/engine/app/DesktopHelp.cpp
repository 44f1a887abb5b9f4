#include "engine/app/DesktopHelp.h"

#include "engine/core/World.h"
#include "engine/devices/DesktopDevice.h"
#include "engine/devices/Keyboard.h"
#include "engine/render/Camera.h"
#include "engine/ui/Widgets.h"

namespace engine {
namespace {

constexpr float kHeight = 44;     // canvas units
constexpr float kDistance = 1;    // metres from the eye
constexpr float kMargin = 0.03f;  // of the view's half height

Ref<DesktopHelp> current;

}  // namespace

DesktopHelp& DesktopHelp::Make() {
  SceneObject* owner = World::Get().Create("Desktop help");
  World::Get().KeepAcrossLoads(owner);
  return *owner->Add<DesktopHelp>();
}

DesktopHelp* DesktopHelp::Current() {
  return current;
}

void DesktopHelp::OnWake() {
  current = this;
  Canvas& canvas = widgets::MakeCanvas("Keys", {0, kHeight}, &Owner());
  canvas.SetOnTop(true);
  canvas.Owner().Add<CanvasGroup>()->SetTakesPointer(false);
  auto& ground = *canvas.Owner().Add<UiImage>();
  ground.SetColor({0.03f, 0.04f, 0.05f, 0.85f});
  ground.SetRadius(kHeight / 2);
  UiText& text = widgets::MakeText(canvas.Owner(), DesktopDevice::kHelp, TextKind::Caption, Align::Centre);
  RectOf(text.Owner()).Stretch();
  RectOf(canvas.Owner()).SetSize({text.SizeAlong(Axis::Horizontal).preferred + 2 * kHeight, kHeight});
  canvas_ = &canvas;
}

void DesktopHelp::OnLateUpdate() {
  if (Keyboard::Get().WentDown("F1")) isWanted_ = !isWanted_;
  const Camera* camera = Camera::Main();
  canvas_->Owner().SetActive(isWanted_ && camera);
  if (!isWanted_ || !camera) return;
  const SceneObject& eye = camera->Owner();
  const float halfHeight = std::tan(glm::radians(camera->FieldOfView()) / 2) * kDistance;
  const Vec2 size = RectOf(canvas_->Owner()).Size() * 0.001f;
  const float scale = std::min(1.0f, halfHeight * aspect_ * 2 * 0.97f / size.x);  // narrow windows show it smaller
  const Vec3 place(0, -halfHeight * (1 - kMargin) + size.y * scale / 2, kDistance);
  SceneObject& object = canvas_->Owner();
  object.SetLocalScale(Vec3(0.001f * scale));
  object.SetPose(eye.Position() + eye.Rotation() * place, eye.Rotation());
}

}  // namespace engine
