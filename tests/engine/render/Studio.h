/*
 * Prepares what a rendering test needs. SetUp makes the offscreen renderer first and then puts a
 * camera and a light into the world. A test adds its meshes with Show, moves the view with
 * LookFrom and has the renderer at hand to draw.
 */
#pragma once

#include <gtest/gtest.h>

#include "engine/core/World.h"
#include "engine/render/Camera.h"
#include "engine/render/Light.h"
#include "engine/render/MeshRenderer.h"
#include "engine/render/MeshShapes.h"
#include "engine/render/Renderer.h"

namespace engine {

// A world with a camera and a sun, drawn without a display.
class Studio : public testing::Test {
 protected:
  // A failed ASSERT_TRUE leaves SetUp at once and gtest then skips the test's body, so tests may
  // use the renderer, camera and sun without checking them.
  void SetUp() override {
    std::string fault;
    auto context = GraphicsContext::CreateOffscreen(fault);
    ASSERT_TRUE(context) << fault;
    renderer = Renderer::Create(std::move(context), fault);
    ASSERT_TRUE(renderer) << fault;
    camera = world.Create("Camera")->Add<Camera>();
    LookFrom({0, 1, -4}, {0, 0, 0});
    SceneObject* sunObject = world.Create("Sun");
    sunObject->SetAngles({50, -30, 0});
    sun = sunObject->Add<Light>();
  }

  void LookFrom(Vec3 place, Vec3 target) {
    camera->Owner().SetPosition(place);
    camera->Owner().LookAt(target);
  }

  MeshRenderer* Show(std::shared_ptr<Mesh> mesh, std::shared_ptr<Material> material, Vec3 place = Vec3(0)) {
    SceneObject* object = world.Create("Part");
    object->SetPosition(place);
    auto* part = object->Add<MeshRenderer>();
    part->Show(std::move(mesh), std::move(material));
    return part;
  }

  World world;
  // Declared after the world and so destroyed before it.
  std::unique_ptr<Renderer> renderer;
  Camera* camera = nullptr;
  Light* sun = nullptr;
};

}  // namespace engine
