// Both controllers in a person's hands, over a model of 20,000 parts.
#include "../engine/physics/Scenery.h"
#include "../support/StartProgram.h"
#include "Bench.h"
#include "engine/devices/Devices.h"
#include "engine/devices/SimulatedDevice.h"
#include "engine/driver/Driver.h"
#include "engine/render/MeshShapes.h"
#include "engine/scene/Template.h"

using namespace engine;

namespace {

constexpr int kParts = 20'000;
constexpr int kFrames = 200;

void MakeModel(World& world) {
  std::mt19937 random(1);
  SceneObject* root = world.CreateInactive("Model");
  const auto shape = std::make_shared<Mesh>("Part", shapes::Sphere(0.3f, 24));
  for (int i = 0; i < kParts; ++i) {
    SceneObject* part = world.Create("Part", root);
    part->SetLocalPose(RandomVector(random, 20), FromAngles(RandomVector(random, 180)));
    part->Add<MeshCollider>()->SetMesh(shape);
  }
  root->SetActive(true);
}

// The hands wave about and press all buttons now and then.
void Act(SimulatedDevice& device, int frame) {
  for (Hand hand : kHands) {
    const float turn = static_cast<float>(frame) * (hand == Hand::Left ? 0.9f : 1.3f);
    const Vec3 place{hand == Hand::Left ? -0.2f : 0.2f, 1.3f + 0.05f * std::sin(turn), 0.35f};
    device.SetHand(hand, {place, FromAngles({10 * std::sin(turn), turn, 0})});
    ControllerState& state = device.Edit(hand);
    const bool isDown = frame % 20 < 10;
    state.trigger = state.squeeze = isDown ? 1 : 0;
    state.thumbstick = {std::sin(turn), std::cos(turn)};
    state.menuButton = state.rotateButton = state.thumbstickClick = state.thumbstickTouch = isDown;
  }
}

// What a frame takes beside its picture.
double FrameTime(const World& world) {
  double sum = 0;
  for (int phase = 0; phase <= static_cast<int>(Phase::BeforeRender); ++phase) sum += world.PhaseTimes()[phase];
  return sum;
}

// The mean over all that the hands do, of the run that other programs disturbed least.
double MeanFrame(Application& application, SimulatedDevice& device) {
  double best = std::numeric_limits<double>::max();
  for (int run = 0; run < 5; ++run) {
    double sum = 0;
    for (int frame = 0; frame < kFrames; ++frame) {
      Act(device, frame);
      application.RunFrame();
      sum += FrameTime(application.GetWorld());
    }
    best = std::min(best, sum / kFrames);
  }
  return best;
}

}  // namespace

FIGURES(Input, {"input.frame", "ms", 0.3}) {
  const auto application = StartProgram({.size = {64, 64}, .fixedStep = 1.0 / 90});  // without it frames are paced
  Driver& driver = application->GetDriver();
  auto& device = dynamic_cast<SimulatedDevice&>(Devices::Get().Current());
  MakeModel(application->GetWorld());
  driver.WaitUntilIdle();  // the colliders' tree is built
  const double without = MeanFrame(*application, device);
  Template::Get("PlayerRig")->Make();
  MeanFrame(*application, device);
  bench::Report("input.frame", MeanFrame(*application, device) - without);
}
