/*
 * Gives locomotion tests a person on the rig, with navigation started and helpers that act through
 * the simulated controller. Choose, Touch and ClickStick change the device's input and then run
 * frames, because the program reads input only as frames pass. Tests compare the outcome through
 * Feet, Darkness and the parts of the rig. MakeSlab supplies ground that can be both seen and hit.
 */
#pragma once

#include "engine/math/Math.h"
#include "engine/physics/MeshCollider.h"
#include "engine/render/MeshRenderer.h"
#include "engine/render/MeshShapes.h"
#include "input/locomotion/NavigationBehaviour.h"
#include "input/player/CameraFadeManager.h"
#include "Rig.h"

// Prints the actual vector, so a failure shows where the point was and not just that it was too
// far away.
MATCHER_P2(IsWithin, tolerance, wanted, "") {
  *result_listener << "is " << arg.x << " " << arg.y << " " << arg.z;
  return glm::distance(arg, wanted) <= tolerance;
}

// A person who may move within 40 by 40 metres, 10 high.
class WalkerTest : public RigTest {
 protected:
  using Button = engine::Driver::Button;
  using Mode = brindlow::NavigationMode;

  explicit WalkerTest(double framesPerSecond = 60) : RigTest({}, framesPerSecond) {
    Navigation().SetNavigationBounds({{-20, 0, -20}, {20, 10, 20}});
    Navigation().StartNavigation();
  }

  static brindlow::NavigationBehaviour& Navigation() { return *brindlow::NavigationBehaviour::Instance; }
  static float Darkness() { return brindlow::CameraFadeManager::Instance->CurrentColor().a; }
  engine::SceneObject& Part(std::string_view path) const { return *rig->FindChild(path); }
  engine::SceneObject& Origin() const { return Part("XROrigin"); }
  engine::SceneObject& Head() const { return Part("XROrigin/Head"); }
  // The head may be away from the origin's centre, so the horizontal place comes from the head and
  // the height of the floor from the origin.
  engine::Vec3 Feet() const { return {Head().Position().x, Origin().Position().y, Head().Position().z}; }

  // The menu button steps through the modes, so up to three presses are tried. If the mode isn't
  // reached, the assertion leaves only this method and the calling test runs on with a failure
  // recorded.
  void Choose(Mode mode) {
    for (int i = 0; i < 3 && Navigation().Mode() != mode; ++i) driver->Press(Button::Menu);
    ASSERT_EQ(Navigation().Mode(), mode);
  }
  void Touch(bool isDown) {
    Device().Edit(engine::Hand::Right).thumbstickTouch = isDown;
    driver->RunFrames(2);
  }
  // With the thumb staying on the stick; waits for the fades.
  void ClickStick() {
    // Press and release get two frames each, so that both changes are seen as separate states.
    for (bool isDown : {true, false}) {
      Device().Edit(engine::Hand::Right).thumbstickClick = isDown;
      driver->RunFrames(2);
    }
    driver->Wait(0.4f);
  }

  static engine::SceneObject& MakeSlab(engine::Vec3 centre, engine::Vec3 size, int layer = engine::kDefaultLayer) {
    engine::SceneObject& slab = *engine::World::Get().Create("Slab");
    slab.SetPosition(centre);
    slab.SetLayer(layer);
    // Renderer and collider share one mesh, so what is drawn and what is hit can't differ. The
    // slab belongs to the world, and the caller gets only a reference.
    const auto mesh = std::make_shared<engine::Mesh>("Slab", engine::shapes::Box(size));
    slab.Add<engine::MeshRenderer>()->SetMesh(mesh);
    slab.Add<engine::MeshCollider>()->SetMesh(mesh);
    return slab;
  }
};
