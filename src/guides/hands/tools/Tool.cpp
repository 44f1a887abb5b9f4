/*
 * Carries a tool through being held, touching an activator and working on it. Equipping hangs the
 * tool on the toolbox's slot and starts Cast, which looks for activators each frame and passes a
 * fitting one to Activate. The tool object then leaves the hand for the derived class's
 * ManageAnimation, and the activator is activated once it is back. Fades work on the tool's own
 * copies of its materials.
 */
#include "guides/hands/tools/Tool.h"

#include "engine/app/DesktopView.h"
#include "engine/core/Clock.h"
#include "engine/core/World.h"
#include "engine/data/Fields.h"
#include "engine/math/Math.h"
#include "engine/physics/Collider.h"
#include "engine/physics/Physics.h"
#include "engine/render/Material.h"
#include "engine/render/MeshRenderer.h"
#include "engine/ui/Sprite.h"
#include "guides/objects/ToolActivator.h"
#include "guides/objects/Toolbox.h"
#include "guides/ui/AnimationCurves.h"
#include "guides/ui/GuidesUI.h"
#include "guides/ui/StepPanel.h"
#include "input/controllers/GripFollower.h"
#include "input/controllers/KelvaneControllerHandler.h"
#include "input/controllers/KelvaneControllerManager.h"
#include "input/player/VQManager.h"
#include "input/pointer/SmoothPointerHandler.h"
#include "manipulation/Pointer.h"
#include "ui/controllers/ControllerOverlayManager.h"
#include "ui/controllers/ControllerOverlayViewModel.h"

using namespace engine;

namespace brindlow {

FIELDS(Tool, FIELD(toolType_), FIELD(toolSprite_), FIELD(toolObj_).Required(), FIELD(rayOrigin_).Required(),
       FIELD(grip_))

namespace {

constexpr float kFadeSpeed = 1.5f;     // fades a second
constexpr float kDeskApproach = 0.1f;  // metres: the hand may be far from what is clicked

// The tag is tested on the object itself, while the component may sit on a parent.
ToolActivator* ActivatorAt(const SceneObject* object) {
  return object && object->Tag() == ToolActivator::kTag ? object->GetInParents<ToolActivator>() : nullptr;
}

}  // namespace

void Tool::OnStart() {
  for (MeshRenderer* renderer : toolObj_->GetAllBelow<MeshRenderer>(Reach::InactiveToo))
    renderer->SetSharedMaterial(materials_.emplace_back(Material::Copy(*renderer->SharedMaterial())));
  toolObj_->SetActive(false);
}

void Tool::OnDestroy() {
  // A tool destroyed in the hand would otherwise leave the controller hidden.
  if (equipped_) SetControllerVisualsActiveState(true);
}

// Callers use the result unchecked, so a Toolbox has to exist before a tool is equipped or works.
Toolbox* Tool::ToolBox() const {
  return Toolbox::Instance;
}

// In the hand -----------------------------------------------------------------------------------------

void Tool::SetEquippedState(bool equipped) {
  // The other tool goes first, because putting it away shows the controller again, which this tool
  // then hides.
  if (Tool* other = ToolBox()->EquippedTool(); equipped && other && other != this) other->SetEquippedState(false);
  equipped_ = equipped;
  cast_.Stop();
  Owner().SetParent(equipped ? ToolBox()->ToolSlot() : &ToolBox()->Owner(), KeepPose::Local);
  toolObj_->SetActive(equipped);
  SetControllerVisualsActiveState(!equipped);
  if (!equipped) return;
  // While an animation plays the tool object is away at the work, and ReturnToHand places it and
  // fades it in later.
  if (!AnimationPlaying()) {
    ApplyOffset();
    BeginFadeIn();
  }
  StartCasting();
}

// The tool object's origin is its tip, so the whole tool is shifted until its grip lies at the offset from the palm. It
// is also tilted until the tip lies on the controller's ray, which then goes on from there in the same line.
void Tool::ApplyOffset() {
  const bool isSteamVR = VQManager::Instance && VQManager::Instance->CurrentVRSDK() == VRSDK::SteamVR;
  const Offset offset = isSteamVR ? GetHandling().steamVR : GetHandling().others;
  const Quat rotation = FromAngles(offset.angles);
  toolObj_->SetLocalPose(offset.position, rotation);
  const Vec3 shift = rotation * -grip_, tip = offset.position + shift;
  const Vec3 palm = GripFollower::Palm(Hand::Right);
  // Turning about the palm keeps the tip at its distance, so it meets the ray where that distance
  // and the palm's offset from the ray form a right triangle. With a tip 0.13 from the palm and
  // the palm 0.05 aside, that is 0.12 ahead of the palm. The maximum keeps the root from going
  // negative when the tip is too short to reach the ray.
  const float aside = glm::length(Vec2(palm)), reach = std::max(glm::length(tip), aside);
  const Vec3 end(0, 0, palm.z + std::sqrt(reach * reach - aside * aside));
  // Brings the tip to straight ahead, then from there towards the meeting point. A tip that does
  // not lie ahead of the palm is left untilted.
  const Quat tilt = tip.z > 0 ? FromTo(kForward, end - palm) * FromTo(tip, kForward) : kNoRotation;
  Owner().SetLocalPose(palm + tilt * shift, tilt);
  // Set last, so the tilt does not carry over into the direction of the ray.
  rayOrigin_->SetRotation(Owner().Parent()->Rotation());
}

// At a desk the ray must keep pointing at the mouse cursor.
void Tool::SetControllerVisualsActiveState(bool active) const {
  if (ControllerOverlayViewModel* overlay = ControllerOverlayManager::PointerController()) {
    overlay->SetTouchpadState(active);
    overlay->SetGripState(active);
  }
  const KelvaneControllerManager* controllers = KelvaneControllerManager::Instance;
  KelvaneControllerHandler* hand = controllers ? controllers->RightController() : nullptr;
  if (!hand || !hand->SmoothPointerHandler()) return;
  hand->SetHandVisualsMode(active ? HandVisualsDisplay::Controller : HandVisualsDisplay::Tool);
  if (active || DesktopView::IsInUse())
    hand->SmoothPointerHandler()->ResetRayOrigin();
  else
    hand->SmoothPointerHandler()->MoveRayOrigin(rayOrigin_);
  hand->SmoothPointerHandler()->SetPointerVisible(active);
}

// Touching activators ---------------------------------------------------------------------------------

void Tool::StartCasting() {
  cast_ = StartRoutine(Cast(GetHandling().castRadius));
}

// A wrong tool counts once for each contact, however many frames that lasts.
Routine Tool::Cast(float radius) {
  std::vector<Ref<ToolActivator>> before;
  for (;; co_await NextFrame()) {
    std::vector<Ref<ToolActivator>> touched = TouchedActivators(radius);
    for (ToolActivator* activator : touched) {
      if (!activator || activator->HasBeenActivated()) continue;
      activator_ = activator;
      const bool isNew = std::ranges::none_of(before, [&](ToolActivator* known) { return known == activator; });
      // A fitting tool asks again every frame, so an activator whose turn comes while the tool
      // rests on it starts without a new contact.
      if (activator->CanBeActivatedBy(toolType_))
        Activate(*activator);
      else if (isNew)
        GuidesUI::StepPanel()->ShowIncorrectActionPanel(INCORRECT_TOOL_TEXT);
    }
    before = std::move(touched);
  }
}

std::vector<Ref<ToolActivator>> Tool::TouchedActivators(float radius) const {
  std::vector<Ref<ToolActivator>> touched;
  if (!DesktopView::IsInUse()) {
    for (const Collider* collider : Physics::OverlapSphere(rayOrigin_->Position(), radius))
      if (ToolActivator* activator = ActivatorAt(&collider->Owner())) touched.emplace_back(activator);
  } else if (Pointer::Hand()->TriggerHeld()) {
    if (ToolActivator* activator = PointedActivator()) touched.emplace_back(activator);
  }
  return touched;
}

ToolActivator* Tool::PointedActivator() {
  const GazeRayHandler& ray = *Pointer::Ray();
  return ray.IsOnUI() ? nullptr : ActivatorAt(ray.FocusedObject());
}

void Tool::Activate(ToolActivator& activator) {
  if (AnimationPlaying()) return;
  // Tested before the turn: a wrong tool is reported even out of turn, while a fitting one out of
  // turn is ignored silently.
  if (!activator.CanBeActivatedBy(toolType_))
    return GuidesUI::StepPanel()->ShowIncorrectActionPanel(INCORRECT_TOOL_TEXT);
  if (!activator.IsCurrentlyActive() || !activator.IsItsTurn()) return;
  activator_ = &activator;
  animation_ = StartRoutine(StartAnimation(&activator));
}

// Working ---------------------------------------------------------------------------------------------

Routine Tool::StartAnimation(Ref<ToolActivator> activator) {
  // The pose is read once, so the work stays where it began even if the activator moves.
  const Pose place{activator->ActiveTransform()->Position(), activator->ActiveTransform()->Rotation()};
  toolObj_->SetParent(&ToolBox()->Owner());
  activator->SetActiveState(false);
  // Starts at most 10 centimetres from the work, on the side of the hand. From 2 metres away, a
  // flight at 0.2 metres a second takes half a second instead of ten.
  if (DesktopView::IsInUse()) toolObj_->SetPosition(MoveTowards(place.position, toolObj_->Position(), kDeskApproach));
  co_await ManageAnimation(activator->Type(), place);
  ReturnToHand();
  // The activator may have gone during the animation, hence the test.
  if (activator) activator->Activate(true);
}

void Tool::CancelAnimation() {
  if (!AnimationPlaying()) return;
  // Stopping drops the rest of StartAnimation, so the activator is not activated.
  animation_.Stop();
  ReturnToHand();
}

void Tool::ReturnToHand() {
  toolObj_->SetParent(&Owner(), KeepPose::Local);
  // The offset is a local pose, so it needs the parent set above.
  ApplyOffset();
  BeginFadeIn();
  OnReturned();
}

Routine Tool::FlyTo(Pose place, Approach approach) {
  while (glm::distance(toolObj_->Position(), place.position) > approach.arrivalDistance ||
         !Approximately(toolObj_->Rotation(), place.rotation, approach.rotationTolerance)) {
    MoveTo(place, approach.moveSpeed, approach.rotateSpeed);
    co_await NextFrame();
  }
  // Closes the small gap that the tolerances leave, so the work starts from the exact pose.
  toolObj_->SetPose(place.position, place.rotation);
}

void Tool::MoveTo(const Pose& target, float moveSpeed, float rotateSpeed) {
  // Movement is scaled by the frame's time, turning is not: 0.3 metres a second gives 6
  // millimetres in a frame of 0.02 seconds, while the angle is the same in every frame.
  toolObj_->SetPose(MoveTowards(toolObj_->Position(), target.position, moveSpeed * Clock::Step()),
                    TurnTowards(toolObj_->Rotation(), target.rotation, rotateSpeed));
}

bool Tool::Approximately(Quat a, Quat b, float acceptableRange) {
  // A quaternion and its negative are the same rotation, hence the absolute value. The dot product
  // is the cosine of half the angle between them, so a range of 1e-5 allows about half a degree.
  return 1 - std::abs(glm::dot(a, b)) < acceptableRange;
}

// Fading ----------------------------------------------------------------------------------------------

void Tool::BeginFadeIn() {
  // Two fades at once would overwrite each other's opacity.
  fade_.Stop();
  fade_ = StartRoutine(FadeToolIn());
}

Routine Tool::FadeToolIn() {
  // Here elapsed is the fraction of the fade, not seconds; at 1.5 fades a second it lasts about
  // 0.67 seconds.
  for (float elapsed = 0; (elapsed += Clock::Step() * kFadeSpeed) < 1; co_await NextFrame())
    SetOpacity(AnimationCurves::Instance->Exp().At(elapsed));
  SetOpacity(1);
}

Routine Tool::FadeToolOut() {
  // A fade-in begun on equipping may still be running, and would bring the tool back into view.
  fade_.Stop();
  for (float elapsed = 0; (elapsed += Clock::Step() * kFadeSpeed) < 1; co_await NextFrame())
    SetOpacity(AnimationCurves::Instance->ReverseLogCurve().At(elapsed));
  SetOpacity(0);
}

void Tool::ResetMaterialTransparency() {
  SetOpacity(1);
}

void Tool::SetOpacity(float opacity) {
  for (const auto& material : materials_) {
    Color colour = material->MainColor();
    // Clamped, so a curve that runs past 0 or 1 still gives a valid opacity.
    colour.a = Clamp01(opacity);
    material->SetMainColor(colour);
  }
}

}  // namespace brindlow
