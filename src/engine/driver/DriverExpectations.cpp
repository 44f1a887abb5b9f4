// What the driver checks.
#include <fmt/ranges.h>

#include "engine/driver/Driver.h"
#include "engine/driver/View.h"
#include "engine/driver/Wildcards.h"
#include "engine/math/Math.h"
#include "engine/render/Renderable.h"
#include "engine/render/Texture.h"
#include "engine/ui/Dropdown.h"
#include "engine/ui/InputField.h"
#include "engine/ui/SlideControl.h"
#include "engine/ui/Toggle.h"
#include "engine/ui/UiImage.h"
#include "engine/ui/UiText.h"

namespace engine {
namespace {

constexpr float kSmallestMove = 0.01f;  // metres

// A field on the object itself answers alone, with its content. Otherwise the visible texts at or
// below the object count, and the list may be empty.
std::vector<std::string> TextsOf(const SceneObject& object) {
  if (const auto* field = object.Get<InputField>()) return {field->Text()};
  std::vector<std::string> texts;
  for (const UiText* text : object.GetAllBelow<UiText>())
    if (View::IsVisible(text->Owner())) texts.emplace_back(text->ShownText());
  return texts;
}

std::optional<float> ValueOf(const SceneObject& object) {
  if (const auto* dropdown = View::ControlOf<Dropdown>(object)) return static_cast<float>(dropdown->Value());
  if (const auto* slider = View::ControlOf<SlideControl>(object)) return slider->Value();
  return {};
}

// Returns an empty string when the state is right, else the end of a sentence that Expect begins
// with the object's path. On and Off need a toggle; Enabled and Disabled accept any Selectable.
std::string CheckState(const SceneObject& object, Driver::State state) {
  using State = Driver::State;
  if (state == State::On || state == State::Off) {
    const auto* toggle = View::ControlOf<Toggle>(object);
    if (!toggle) return "is no toggle";
    return toggle->IsOn() == (state == State::On) ? "" : toggle->IsOn() ? "is on" : "is off";
  }
  const auto* control = View::ControlOf<Selectable>(object);
  if (!control) return "is no control";
  const bool isEnabled = control->IsInteractable();
  return isEnabled == (state == State::Enabled) ? "" : isEnabled ? "is enabled" : "is disabled";
}

// Written so that a value that is no number fails.
std::string Unless(bool holds, std::string fault) {
  return holds ? std::string() : fault;
}

}  // namespace

// Tries the check between frames until it returns an empty string, and fails with the fault of the
// last try. A check may run many times, so it should have no lasting effect.
void Driver::Expect(std::string_view target, const Check& check) {
  std::string fault;
  const auto holds = [&] {
    // Searched anew at each try, because frames can create, replace or destroy the object.
    SceneObject* object = View::Find(target);
    fault = object ? check(*object) : "";
    if (!object)
      fault = fmt::format("there is no \"{}\"", target);
    else if (!fault.empty())
      fault = fmt::format("{} {}", View::PathOf(*object), fault);
    return fault.empty();
  };
  if (!Await(holds, kTimeout)) Fail(fault);
}

void Driver::ExpectInView(std::string_view target) {
  Expect(target, [](SceneObject& object) { return Unless(View::IsInView(object), "is out of view"); });
}

void Driver::ExpectCount(std::string_view target, int count) {
  // Doesn't use Expect, which needs an object to exist: here a count of 0 is a fair demand. No
  // frame runs between the last try and the message, so the second search finds the same number.
  if (!Await([&] { return std::ssize(View::FindAll(target)) == count; }, kTimeout))
    Fail(fmt::format("there are {} of \"{}\"", View::FindAll(target).size(), target));
}

void Driver::ExpectText(std::string_view target, std::string_view pattern) {
  Expect(target, [&](SceneObject& object) {
    const std::vector<std::string> texts = TextsOf(object);
    const auto matches = [&](const std::string& text) { return MatchesWildcards(text, pattern); };
    // One matching text is enough. With no text at all any_of is false, so even a pattern that
    // fits everything fails.
    return Unless(std::ranges::any_of(texts, matches), fmt::format("shows \"{}\"", fmt::join(texts, "\", \"")));
  });
}

void Driver::ExpectState(std::string_view control, State state) {
  Expect(control, [&](SceneObject& object) { return CheckState(object, state); });
}

void Driver::ExpectValue(std::string_view control, float value, float tolerance) {
  Expect(control, [&](SceneObject& object) -> std::string {
    const std::optional<float> found = ValueOf(object);
    if (!found) return "has no value";
    return Unless(std::abs(*found - value) <= tolerance, fmt::format("has the value {:g}", *found));
  });
}

void Driver::ExpectPosition(std::string_view target, Vec3 position, float tolerance) {
  Expect(target, [&](SceneObject& object) {
    return Unless(glm::distance(object.Position(), position) <= tolerance, "is at " + View::Written(object.Position()));
  });
}

void Driver::ExpectAngles(std::string_view target, Vec3 degrees, float tolerance) {
  Expect(target, [&](SceneObject& object) {
    // Compares the rotations, not the three numbers, since different angles can describe the same
    // rotation.
    return Unless(AngleBetween(object.Rotation(), FromAngles(degrees)) <= tolerance,
                  "has the angles " + View::Written(object.Angles()));
  });
}

void Driver::ExpectScale(std::string_view target, float scale, float tolerance) {
  Expect(target, [&](SceneObject& object) {
    // Each axis must be within the tolerance: (1, 1, 1.2) is not a scale of 1 to within 0.1.
    return Unless(glm::all(glm::lessThanEqual(glm::abs(object.WorldScale() - scale), Vec3(tolerance))),
                  "has the scale " + View::Written(object.WorldScale()));
  });
}

void Driver::ExpectMaterial(std::string_view target, std::string_view material, int count) {
  Expect(target, [&](SceneObject& object) {
    // Counts renderers, and passes over those without a material. The number must match exactly,
    // so 0 demands that none has this material.
    const auto found = std::ranges::count_if(object.GetAllBelow<Renderable>(), [&](const Renderable* renderer) {
      return renderer->SharedMaterial() && renderer->SharedMaterial()->Name() == material;
    });
    return Unless(found == count, fmt::format("has {} meshes of \"{}\"", found, material));
  });
}

void Driver::ExpectColor(std::string_view target, Vec3 color, float tolerance) {
  constexpr float kSecondsForVideo = 60;
  const auto matches = [&] {
    const SceneObject* object = View::Find(target);
    const UiTexture* picture = object ? object->Get<UiTexture>() : nullptr;
    // A picture that isn't there yet is no failure, just a reason to go on waiting.
    if (!picture || !picture->Texture() || picture->Texture()->Picture().IsEmpty()) return false;
    const Image& image = picture->Texture()->Picture();
    Vec4 sum(0);
    // Both bounds are included: a height of 90 gives the rows 30 to 60. Even a single pixel is
    // read, as 1 / 3 and 2 / 3 are both 0.
    for (int y = image.Height() / 3; y <= image.Height() * 2 / 3; ++y)
      for (int x = image.Width() / 3; x <= image.Width() * 2 / 3; ++x)
        sum += Vec4(image.At(x, y).r, image.At(x, y).g, image.At(x, y).b, 255);
    // The loop adds 255 to w for each pixel, so this division gives the mean and brings it to the
    // range 0 to 1 at once. Two pixels with red 255 and 0 give 255 / 510 = 0.5. `color` must be in
    // that range too.
    return glm::distance(Vec3(sum) / sum.w, color) <= tolerance;
  };
  WaitFor(fmt::format("that colour on \"{}\"", target), matches, kSecondsForVideo);
}

void Driver::ExpectNear(std::string_view target, std::string_view otherName, float metres) {
  // A Ref, because the frames that Expect runs may destroy the other object; the check then
  // reports it as lost. Require has a time-out of its own, apart from that of Expect.
  const Ref<SceneObject> other(&Require(otherName));
  Expect(target, [&](SceneObject& object) {
    if (!other) return fmt::format("has lost \"{}\"", otherName);
    const float distance = glm::distance(View::CentreOf(object), View::CentreOf(*other));
    return Unless(distance <= metres, fmt::format("is {:.3f} m from \"{}\"", distance, otherName));
  });
}

void Driver::Remember(std::string_view target) {
  SceneObject& object = Require(target);
  // The key is the target as written, so the later expectation must use the same words.
  // Remembering it again replaces the earlier pose.
  remembered_[std::string(target)] = {Ref<SceneObject>(&object), {object.Position(), object.Rotation()}};
}

// Compares the pose of the remembered object, or of the object with its name if that was destroyed, as by loading.
void Driver::ExpectChange(std::string_view target, const std::function<std::string(const Pose&, const Pose&)>& check) {
  const auto found = remembered_.find(target);
  // Fails at once, since waiting can't bring back a pose that was never stored.
  if (found == remembered_.end()) Fail(fmt::format("\"{}\" was not remembered", target));
  const Remembered& before = found->second;
  Expect(target, [&](SceneObject& namesake) {
    // While the remembered object lives, it is the one compared, even if the target now finds
    // another. Expect must still find something under that name.
    const SceneObject& object = before.object ? *before.object : namesake;
    return check(before.pose, {object.Position(), object.Rotation()});
  });
}

void Driver::ExpectMoved(std::string_view target) {
  ExpectChange(target, [](const Pose& before, const Pose& now) {
    // Looks at the position alone: an object that has merely turned has not moved.
    return Unless(glm::distance(before.position, now.position) > kSmallestMove, "has not moved");
  });
}

void Driver::ExpectMovedBy(std::string_view target, Vec3 metres, float tolerance) {
  ExpectChange(target, [&](const Pose& before, const Pose& now) {
    const Vec3 way = now.position - before.position;
    return Unless(glm::distance(way, metres) <= tolerance, "has moved by " + View::Written(way));
  });
}

void Driver::ExpectTurned(std::string_view target, float degrees, float tolerance) {
  ExpectChange(target, [&](const Pose& before, const Pose& now) {
    // Tells how far the object has turned from the remembered pose, not about which axis.
    const float turn = AngleBetween(before.rotation, now.rotation);
    return Unless(std::abs(turn - degrees) <= tolerance, fmt::format("has turned by {:.1f} degrees", turn));
  });
}

void Driver::ExpectVibration(Hand hand) {
  WaitFor("the controller to vibrate", [&] {
    // TakePulses hands over the pulses of both hands, so those of the other hand are kept in
    // vibrations_ for a later call. With two pulses on the left and one on the right, asking for
    // the right leaves the left's two, and asking for the left then succeeds without a frame.
    for (const SimulatedDevice::Pulse& pulse : device_.TakePulses()) vibrations_[static_cast<int>(pulse.hand)]++;
    // Sets the count back to 0 as it reads it, so that one vibration can't satisfy two calls.
    return std::exchange(vibrations_[static_cast<int>(hand)], 0) > 0;
  });
}

void Driver::ExpectLog(std::string_view part) {
  WaitFor(fmt::format("\"{}\" in the log", part), [&] { return log_.TakeLine(part); });
}

}  // namespace engine
