/*
 * Gives the interface tests a world with one canvas and the means to act on it like a user. Make
 * places objects on the canvas, and Point sets a ray and runs a frame so that the input is
 * handled. Click and DragBy are built from such steps. A ray keeps its last state until it is set
 * again or removed.
 */
#pragma once

#include <gmock/gmock.h>
#include <gtest/gtest.h>

#include "engine/ui/UiInput.h"
#include "engine/ui/UserInterface.h"
#include "engine/ui/Widgets.h"

namespace engine {

// A canvas to make things on, and rays to point at them.
class Desk : public testing::Test {
 protected:
  SceneObject& Make(std::string name, SceneObject& parent, Vec2 place, Vec2 size) {
    SceneObject& object = widgets::MakeObject(std::move(name), &parent);
    RectTransform& rect = RectOf(object);
    // With both anchors in the parent's centre, size is the actual size and place is the distance
    // from that centre.
    rect.SetAnchors(Vec2(0.5f), Vec2(0.5f));
    rect.SetSize(size);
    rect.SetAnchoredPosition(place);
    return object;
  }

  void Frame() { world.RunFrame(0.02); }

  // `beside` is in units from the object's centre.
  void Point(int ray, const SceneObject& at, bool pressed = false, Vec2 beside = Vec2(0), Vec2 scroll = Vec2(0)) {
    const Vec3 target = at.ToWorld(Vec3(at.Get<RectTransform>()->LocalRect().Centre() + beside, 0));
    UiInput::Get().SetRay({.id = ray,
                           .ray = {target - canvas.Owner().Forward(), canvas.Owner().Forward()},
                           .pressed = pressed,
                           .scroll = scroll});
    Frame();
  }
  void Click(const SceneObject& at, int ray = 0) {
    Point(ray, at, true);
    Point(ray, at, false);
  }
  void DragBy(const SceneObject& from, Vec2 by) {
    // Pointing without a press first releases what an earlier drag still holds.
    Point(0, from);
    Point(0, from, true);
    // Taken once before moving, because the object itself may follow the drag, as a slider's
    // handle does.
    const Ray start = {
        from.ToWorld(Vec3(from.Get<RectTransform>()->LocalRect().Centre(), 0)) - canvas.Owner().Forward(),
        canvas.Owner().Forward()};
    for (int step = 1; step <= 4; ++step) {
      Ray ray = start;
      // A canvas unit is a thousandth of a world unit: 100 units to the right are four steps of
      // 0.025. The ray is still pressed at the end, so the caller has to release it.
      ray.origin += canvas.Owner().Rotation() * Vec3(by * 0.001f * (static_cast<float>(step) / 4), 0);
      UiInput::Get().SetRay({.id = 0, .ray = ray, .pressed = true});
      Frame();
    }
  }

  World world;
  // Made after world, and before top, which is taken from it; the order of these members matters.
  Canvas& canvas = widgets::MakeCanvas("Desk", {1000, 800});
  SceneObject& top = canvas.Owner();
};

}  // namespace engine
