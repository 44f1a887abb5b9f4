/*
 * Builds a tracked rig, a head with a camera and two hands, and drives it. When the devices report
 * movement, PointAtPanels hands each tracked hand's ray to the interface's input. Each update
 * moves or turns the owner by the thumbsticks, and head and hands go with it as its children.
 * Before rendering, beams and dots are fitted to what the interface and the scene say each ray
 * meets.
 */
#include "engine/app/PlainRig.h"

#include "engine/core/Clock.h"
#include "engine/core/World.h"
#include "engine/devices/Devices.h"
#include "engine/devices/PoseFollower.h"
#include "engine/devices/XrOrigin.h"
#include "engine/physics/SightRay.h"
#include "engine/render/Camera.h"
#include "engine/render/LineRenderer.h"
#include "engine/render/MeshRenderer.h"
#include "engine/render/MeshShapes.h"
#include "engine/ui/UiInput.h"
#include "engine/ui/UserInterface.h"

namespace engine {
namespace {

using Input = Devices::Input;

constexpr float kReach = 100;       // metres
constexpr float kIdleBeam = 3;      // how far a pointer that meets nothing is drawn
constexpr float kWalkSpeed = 2;     // metres a second
constexpr float kTurn = 30;         // degrees for each push
constexpr float kScrollSpeed = 15;  // lines a second
constexpr float kDeadZone = 0.25f;
constexpr Color kBeamColor{0.35f, 0.72f, 0.96f, 0.9f};
constexpr Color kBeamEnd{0.35f, 0.72f, 0.96f, 0.15f};

// The number is both the ray's id in the interface and the index into pointers_, so it must be 0
// or 1.
int RayOf(Hand hand) {
  return static_cast<int>(hand);
}

Ray RayFrom(const SceneObject& object) {
  return {object.Position(), object.Forward()};
}

// A handle that leans back from the pointing tip.
std::shared_ptr<Mesh> HandMesh() {
  static const Vec3 kShape[] = {{0, -0.075f, -0.07f}, {0, -0.03f, -0.025f}, {0, -0.006f, 0.01f}, {0, 0, 0.05f}};
  static const auto mesh = std::make_shared<Mesh>("Hand", shapes::Tube(kShape, 0.016f, 24));
  return mesh;
}

}  // namespace

PlainRig& PlainRig::Make() {
  SceneObject* origin = World::Get().Create("Rig");
  World::Get().KeepAcrossLoads(origin);
  origin->Add<XrOrigin>();
  return *origin->Add<PlainRig>();
}

void PlainRig::OnWake() {
  head_ = World::Get().Create("Head", &Owner());
  head_->Add<Camera>();
  head_->Add<PoseFollower>();
  for (Hand hand : kHands) pointers_[RayOf(hand)] = MakePointer(hand);
  Devices::Get().Moved.Add(this, &PlainRig::PointAtPanels);
}

PlainRig::Pointer PlainRig::MakePointer(Hand hand) {
  const bool isLeft = hand == Hand::Left;
  SceneObject* object = World::Get().Create(isLeft ? "Left hand" : "Right hand", &Owner());
  object->Add<PoseFollower>()->SetFollowed(isLeft ? PoseFollower::Part::LeftPointer : PoseFollower::Part::RightPointer);
  object->Add<MeshRenderer>()->Show(HandMesh(), Material::Opaque({0.16f, 0.18f, 0.21f, 1}, 0, 0.6f));

  SceneObject* beamObject = World::Get().Create("Beam", object);
  auto* beam = beamObject->Add<LineRenderer>();
  beam->SetSharedMaterial(std::make_shared<Material>("Line"));
  beam->SetCastsShadows(false);
  beam->SetWidths(0.004f, 0.002f);
  beam->SetColors(kBeamColor, kBeamEnd);
  beam->SetPointCount(2);

  SceneObject* dot = World::Get().Create("Dot", object);
  auto* ball = dot->Add<MeshRenderer>();
  auto white = std::make_shared<Material>("Unlit");
  white->SetMainColor({1, 1, 1, 1});
  ball->Show(shapes::SharedSphere(), white);
  ball->SetCastsShadows(false);
  return {object, dot, beam};
}

void PlainRig::OnDisable() {
  if (UserInterface* interface = UserInterface::Existing()) interface->Input().RemoveAllRays();
}

void PlainRig::PointAtPanels() {
  // The handler stays attached while the rig is disabled, and would put back the rays that
  // OnDisable has removed.
  if (!IsActiveAndEnabled()) return;
  Devices& devices = Devices::Get();
  UiInput& input = UserInterface::Get().Input();
  for (Hand hand : kHands) {
    const ControllerState& state = devices.Current().Controller(hand);
    if (!state.isTracked || !devices.HasFocus()) {
      input.RemoveRay(RayOf(hand));
      continue;
    }
    PointerRay ray{.id = RayOf(hand), .ray = RayFrom(*pointers_[RayOf(hand)].object), .reach = kReach};
    ray.pressed = devices.Action(hand, Input::Trigger).IsPressed();
    ray.scroll = state.scroll;
    // Over a panel the thumbstick scrolls by real time, so also while game time stands still: a
    // full push adds 15 * 0.02 = 0.3 lines in a frame of 0.02 s.
    if (input.Hit(ray.id)) ray.scroll.y += state.thumbstick.y * kScrollSpeed * Clock::RealStep();
    input.SetRay(ray);
  }
}

void PlainRig::OnUpdate() {
  Walk();
  Turn();
}

void PlainRig::Walk() {
  const UiInput& input = UserInterface::Get().Input();
  const Vec2 stick = Devices::Get().Action(Hand::Left, Input::Thumbstick).Stick();
  // Over a panel this stick scrolls, so it must not walk as well. Past the dead zone its value is
  // used as it is: walking begins at 0.25 * 2 = 0.5 m/s.
  if (glm::length(stick) < kDeadZone || input.Hit(RayOf(Hand::Left))) return;
  const Vec3 forward = head_->Forward() * Vec3(1, 0, 1);
  // Looking straight up or down leaves almost no level direction to normalize.
  if (glm::length(forward) < 0.01f) return;
  const Vec3 ahead = glm::normalize(forward);
  // A quarter turn in the level plane: ahead (0, 0, 1) gives right (1, 0, 0).
  const Vec3 right{ahead.z, 0, -ahead.x};
  Owner().SetPosition(Owner().Position() + (ahead * stick.y + right * stick.x) * kWalkSpeed * Clock::Step());
}

void PlainRig::Turn() {
  const float push = Devices::Get().Action(Hand::Right, Input::Thumbstick).Stick().x;
  // Turning about the head, not the rig's origin, keeps the viewpoint in place when the two are
  // apart.
  if (std::abs(push) > 0.7f && !hasTurned_) Owner().RotateAround(head_->Position(), kUp, push > 0 ? kTurn : -kTurn);
  hasTurned_ = std::abs(push) > 0.5f;
}

void PlainRig::OnBeforeRender() {
  for (Hand hand : kHands) {
    const Pointer& pointer = pointers_[RayOf(hand)];
    const bool isThere = Devices::Get().Current().Controller(hand).isTracked;
    // Beam and dot are children of this object and vanish with it.
    pointer.object->SetActive(isThere);
    if (!isThere) continue;
    const Ray ray = RayFrom(*pointer.object);
    const PointerHit& hit = UserInterface::Get().Input().Hit(RayOf(hand));
    std::optional<float> distance;
    if (hit) distance = hit.distance;
    // The search ends at the panel, so a solid found here is nearer and replaces it: with a panel
    // at 2 m, a wall at 1.5 m wins and one at 3 m is not found.
    if (const auto solid = CastSightRay(ray, distance.value_or(kReach))) distance = solid->distance;
    pointer.beam->SetPoint(0, ray.At(0.06f));
    pointer.beam->SetPoint(1, ray.At(distance.value_or(kIdleBeam)));
    pointer.dot->SetActive(distance.has_value());
    if (!distance) continue;
    pointer.dot->SetPosition(ray.At(*distance));
    // Grows with distance so that it looks equally large: 0.016 at 2 m. Nearer than 0.5 m it stays
    // at 0.004.
    pointer.dot->SetLocalScale(Vec3(0.008f * std::max(*distance, 0.5f)));
  }
}

}  // namespace engine
