#include "ui/space/EyeLevel.h"

#include "engine/core/Clock.h"
#include "engine/core/SceneObject.h"
#include "engine/data/Fields.h"
#include "engine/render/Camera.h"

using namespace engine;

namespace brindlow {

COMPONENT(EyeLevel)

namespace {

constexpr float kLeastChange = 0.2f;  // metres; who nods or leans keeps the screens in their place
constexpr double kSettled = 1;        // seconds
constexpr float kLowest = 0.9f;       // eyes any lower lie on a desk, with the headset

}  // namespace

void EyeLevel::OnUpdate() {
  const Camera* head = Camera::Main();
  if (!head) return;
  const float eyes = head->Owner().Position().y;
  const Vec3 place = Owner().Position();
  const double now = Clock::Now();
  if (eyes < kLowest || std::abs(eyes - kMadeFor - place.y) < kLeastChange) {
    sinceWhen_ = now;
  } else if (now - sinceWhen_ > kSettled) {
    Owner().SetPosition({place.x, eyes - kMadeFor, place.z});
  }
}

}  // namespace brindlow
