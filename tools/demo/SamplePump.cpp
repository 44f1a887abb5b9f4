/*
 * Builds a pump station out of simple shapes and can pull it apart or turn it slowly. OnWake makes
 * the materials and passes them to four builders, which create their parts through Add. Add gives
 * each part a mesh to see and a collider to hit, and records where it stands and where it goes
 * when spread. SetSpread later blends between these two places, while OnUpdate turns the owner and
 * so carries its child parts along.
 */
#include "SamplePump.h"

#include "engine/core/Clock.h"
#include "engine/core/World.h"
#include "engine/physics/MeshCollider.h"
#include "engine/render/Material.h"
#include "engine/render/MeshRenderer.h"
#include "engine/render/MeshShapes.h"

namespace engine {
namespace {

constexpr float kAxis = 0.55f;     // height of the shaft, metres
constexpr Vec3 kAlongX{0, 0, 90};  // turns an upright cylinder along the shaft
constexpr float kTurnSpeed = 12;   // degrees a second

std::shared_ptr<Mesh> MakeMesh(const char* name, MeshData data) {
  return std::make_shared<Mesh>(name, std::move(data));
}

std::shared_ptr<Mesh> Tube(const char* name, std::vector<Vec3> points, float radius) {
  return MakeMesh(name, shapes::Tube(points, radius, 24));
}

// The points of a pipe that goes round its corners in bends.
std::vector<Vec3> WithBends(const std::vector<Vec3>& corners, float radius) {
  // Each bend is a quadratic curve with the corner as its control point, in eight steps. For
  // corners (0.73, 0, 0), (1.25, 0, 0), (1.25, 0, 1.2) and radius 0.2 it runs from (1.05, 0, 0) to
  // (1.25, 0, 0.2) and passes (1.2, 0, 0.05) halfway.
  constexpr int kSteps = 8;
  // There must be at least one corner. With two, the loop does nothing and the pipe is straight.
  std::vector<Vec3> points{corners.front()};
  for (size_t i = 1; i + 1 < corners.size(); i++) {
    // The bend begins and ends one radius away from the corner. A stretch between two bends
    // therefore needs twice the radius in length, or the curves would run past each other.
    const Vec3 from = corners[i] + glm::normalize(corners[i - 1] - corners[i]) * radius;
    const Vec3 to = corners[i] + glm::normalize(corners[i + 1] - corners[i]) * radius;
    for (int step = 0; step <= kSteps; step++) {
      const float t = static_cast<float>(step) / kSteps;
      points.push_back(glm::mix(glm::mix(from, corners[i], t), glm::mix(corners[i], to, t), t));
    }
  }
  points.push_back(corners.back());
  return points;
}

}  // namespace

SamplePump& SamplePump::Make(Vec3 place) {
  SceneObject* object = World::Get().Create("Pump station");
  object->SetPosition(place);
  return *object->Add<SamplePump>();
}

// The away argument is an offset from home, but places_ stores the resulting position: the front
// beam with home z -0.26 and away z -0.45 ends at z -0.71. Both are local to the station.
SceneObject& SamplePump::Add(const char* name, std::shared_ptr<Mesh> mesh, const Look& look, Vec3 home, Vec3 away,
                             Vec3 angles) {
  SceneObject* part = World::Get().Create(name, &Owner());
  part->SetLocalPosition(home);
  part->SetLocalAngles(angles);
  part->Add<MeshRenderer>()->Show(mesh, look);
  part->Add<MeshCollider>()->SetMesh(mesh);
  // parts_ and places_ share their index, so the two must grow together; SetSpread relies on it.
  parts_.push_back(part);
  places_.push_back({home, home + away});
  return *part;
}

void SamplePump::OnWake() {
  const Look teal = Material::Opaque({0.03f, 0.30f, 0.36f, 1}, 0, 0.62f);
  const Look blue = Material::Opaque({0.05f, 0.14f, 0.34f, 1}, 0, 0.6f);
  const Look steel = Material::Opaque({0.62f, 0.64f, 0.66f, 1}, 0.9f, 0.68f);
  const Look dark = Material::Opaque({0.05f, 0.055f, 0.06f, 1}, 0.2f, 0.45f);
  const Look red = Material::Opaque({0.62f, 0.05f, 0.03f, 1}, 0, 0.6f);
  AddFrame(dark);
  AddMotor(blue, steel, dark);
  AddPump(teal, steel);
  AddPipes(steel, red);
}

void SamplePump::AddFrame(const Look& look) {
  const auto beam = MakeMesh("Beam", shapes::Box({1.7f, 0.12f, 0.08f}));
  const auto bar = MakeMesh("Cross bar", shapes::Box({0.08f, 0.08f, 0.44f}));
  Add("Beam, front", beam, look, {0, 0.06f, -0.26f}, {0, 0, -0.45f});
  Add("Beam, back", beam, look, {0, 0.06f, 0.26f}, {0, 0, 0.45f});
  // These have no offset and stay put while the beams slide off to the front and back.
  for (float x : {-0.7f, 0.05f, 0.7f}) Add("Cross bar", bar, look, {x, 0.08f, 0}, {0, 0, 0});
}

void SamplePump::AddMotor(const Look& paint, const Look& steel, const Look& dark) {
  Add("Motor", MakeMesh("Motor", shapes::Cylinder(0.2f, 0.6f, 64)), paint, {-0.45f, kAxis, 0}, {-0.35f, 0.1f, 0},
      kAlongX);
  const auto fin = MakeMesh("Fin", shapes::Torus(0.205f, 0.008f, 64, 10));
  // Centres run from x = -0.69 to -0.228, within the motor's length of -0.75 to -0.15. The offset
  // equals the motor's, so fins and motor move as one.
  for (int i = 0; i < 12; i++)
    Add("Cooling fin", fin, paint, {-0.69f + 0.042f * static_cast<float>(i), kAxis, 0}, {-0.35f, 0.1f, 0}, kAlongX);
  Add("Fan cover", MakeMesh("Fan cover", shapes::Cylinder(0.19f, 0.1f, 64)), dark, {-0.8f, kAxis, 0}, {-0.65f, 0.1f, 0},
      kAlongX);
  Add("Terminal box", MakeMesh("Terminal box", shapes::Box({0.2f, 0.1f, 0.16f})), paint, {-0.45f, kAxis + 0.24f, 0},
      {-0.35f, 0.4f, 0});
  const auto foot = MakeMesh("Foot", shapes::Box({0.12f, 0.26f, 0.36f}));
  // 0.26 high around 0.25, a foot spans 0.12 to 0.38: it stands on top of the beams and reaches
  // slightly into the motor, whose underside is at 0.35.
  for (float x : {-0.62f, -0.28f}) Add("Motor foot", foot, dark, {x, 0.25f, 0}, {-0.35f, 0, 0});
  Add("Shaft", MakeMesh("Shaft", shapes::Cylinder(0.03f, 0.5f, 32)), steel, {0.05f, kAxis, 0}, {0, 0.1f, 0}, kAlongX);
  const auto half = MakeMesh("Coupling half", shapes::Cylinder(0.075f, 0.055f, 48));
  // The halves leave a gap of 0.015 between them and move apart in opposite directions along the
  // shaft.
  Add("Coupling, motor side", half, steel, {-0.02f, kAxis, 0}, {-0.1f, 0.1f, 0}, kAlongX);
  Add("Coupling, pump side", half, steel, {0.05f, kAxis, 0}, {0.1f, 0.1f, 0}, kAlongX);
}

void SamplePump::AddPump(const Look& paint, const Look& steel) {
  Add("Bearing housing", MakeMesh("Bearing housing", shapes::Cylinder(0.1f, 0.24f, 48)), paint, {0.25f, kAxis, 0},
      {0.25f, 0.1f, 0}, kAlongX);
  Add("Pump foot", MakeMesh("Pump foot", shapes::Box({0.12f, 0.34f, 0.3f})), paint, {0.32f, 0.29f, 0}, {0.25f, 0, 0});
  Add("Volute", MakeMesh("Volute", shapes::Torus(0.19f, 0.085f, 64, 32)), paint, {0.5f, kAxis, 0}, {0.45f, 0.1f, 0},
      kAlongX);
  Add("Casing", MakeMesh("Casing", shapes::Cylinder(0.2f, 0.12f, 64)), paint, {0.5f, kAxis, 0}, {0.45f, 0.1f, 0},
      kAlongX);
  const auto flange = MakeMesh("Flange", shapes::Cylinder(0.12f, 0.03f, 48));
  Add("Suction nozzle", MakeMesh("Nozzle", shapes::Cylinder(0.075f, 0.14f, 48)), paint, {0.63f, kAxis, 0},
      {0.6f, 0.1f, 0}, kAlongX);
  Add("Suction flange", flange, paint, {0.7f, kAxis, 0}, {0.7f, 0.1f, 0}, kAlongX);
  // The z of -0.19 matches the volute's ring radius, so the outlet rises straight up along the
  // side of the ring instead of from its middle.
  Add("Discharge nozzle", MakeMesh("Discharge nozzle", shapes::Cylinder(0.07f, 0.2f, 48)), paint,
      {0.5f, kAxis + 0.32f, -0.19f}, {0.45f, 0.35f, 0});
  Add("Discharge flange", flange, paint, {0.5f, kAxis + 0.42f, -0.19f}, {0.45f, 0.45f, 0});
  const auto bolt = MakeMesh("Bolt", shapes::Cylinder(0.011f, 0.085f, 12));
  for (int i = 0; i < 8; i++) {
    // Starting at 22.5 degrees puts the eight bolts astride the axes, at 22.5, 67.5 and so on to
    // 337.5. Their circle of 0.1 lies inside the flange radius of 0.12.
    const float angle = glm::radians(22.5f + 45.0f * static_cast<float>(i));
    const Vec2 round{std::cos(angle) * 0.1f, std::sin(angle) * 0.1f};
    // The bolts centre on x = 0.715, where the pump's flange and the pipe's flange meet. Their
    // offset of 0.95 lies between the flanges' 0.7 and 1.1, so they hang between the two when
    // spread.
    Add("Bolt M20", bolt, steel, {0.715f, kAxis + round.x, round.y}, {0.95f, 0.1f, 0}, kAlongX);
    // The upright counterpart: the circle lies in x and z, and the flanges meet at 0.435 above the
    // shaft.
    Add("Bolt M20", bolt, steel, {0.5f + round.x, kAxis + 0.435f, -0.19f + round.y}, {0.45f, 0.65f, 0});
  }
}

void SamplePump::AddPipes(const Look& steel, const Look& red) {
  const auto flange = MakeMesh("Pipe flange", shapes::Cylinder(0.12f, 0.03f, 48));
  Add("Pipe flange", flange, steel, {0.73f, kAxis, 0}, {1.1f, 0.1f, 0}, kAlongX);
  // These points already include x = 0.73, so home adds just the height. The discharge pipe's
  // points start at zero instead, and its home carries the whole position.
  Add("Suction pipe", Tube("Suction pipe", WithBends({{0.73f, 0, 0}, {1.25f, 0, 0}, {1.25f, 0, 1.2f}}, 0.2f), 0.07f),
      steel, {0, kAxis, 0}, {1.25f, 0.1f, 0});
  Add("Pipe flange", flange, steel, {0.5f, kAxis + 0.45f, -0.19f}, {0.45f, 0.85f, 0});
  Add("Discharge pipe",
      Tube("Discharge pipe", WithBends({{0, 0, 0}, {0, 1.0f, 0}, {-1.4f, 1.0f, 0}, {-1.4f, 1.0f, 1.3f}}, 0.2f), 0.065f),
      steel, {0.5f, kAxis + 0.45f, -0.19f}, {0.45f, 1.0f, 0});
  Add("Valve", MakeMesh("Valve", shapes::Sphere(0.11f, 48)), red, {0.5f, kAxis + 0.85f, -0.19f}, {0.45f, 1.0f, -0.4f});
  // A quarter turn about x lays the stem along z, where it spans -0.46 to -0.26 and joins the
  // valve to the hand wheel.
  Add("Valve stem", MakeMesh("Stem", shapes::Cylinder(0.018f, 0.2f, 24)), steel, {0.5f, kAxis + 0.85f, -0.36f},
      {0.45f, 1.0f, -0.55f}, {90, 0, 0});
  Add("Hand wheel", MakeMesh("Hand wheel", shapes::Torus(0.11f, 0.012f, 48, 12)), red, {0.5f, kAxis + 0.85f, -0.45f},
      {0.45f, 1.0f, -0.75f}, {90, 0, 0});
  const auto spoke = MakeMesh("Spoke", shapes::Cylinder(0.008f, 0.22f, 12));
  // Each spoke is as long as the wheel is wide, 0.22, so three of them at 60 degrees give six
  // arms.
  for (float angle : {0.0f, 60.0f, 120.0f})
    Add("Spoke", spoke, red, {0.5f, kAxis + 0.85f, -0.45f}, {0.45f, 1.0f, -0.75f}, {0, 0, angle});
}

void SamplePump::SetSpread(float spread) {
  // Blends from the stored places and not from the current position, so repeated calls don't add
  // up. 0.5 puts a part halfway along its offset.
  for (size_t i = 0; i < parts_.size(); i++)
    parts_[i]->SetLocalPosition(glm::mix(places_[i].home, places_[i].away, spread));
}

void SamplePump::OnUpdate() {
  // The step makes the speed independent of the frame rate; a full turn takes 30 seconds. Turning
  // about its own position keeps the station in place.
  if (isTurning_) Owner().RotateAround(Owner().Position(), kUp, kTurnSpeed * Clock::Step());
}

}  // namespace engine
