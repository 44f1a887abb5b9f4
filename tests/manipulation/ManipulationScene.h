/*
 * Puts the manipulation tools into a layout scene and gives tests direct references to them.
 */
#pragma once

#include "../layoutmodel/LayoutScene.h"
#include "engine/physics/BoxCollider.h"
#include "manipulation/box/ManipulationManager.h"
#include "manipulation/materials/SwapMaterialManager.h"
#include "shell/ExperienceState.h"

// A layout with the manipulation tools, but without a player.
class ManipulationScene : public LayoutScene {
 protected:
  ~ManipulationScene() override { ExperienceState::Instance().SetIsLayoutOpen(false); }

  void Wait(double seconds) { Frames(static_cast<int>(seconds / 0.02)); }
  SceneObject& Find(std::string_view name) { return *world.FindObject(name, engine::Reach::InactiveToo); }

  // This member must stay ahead of the three below: members are initialised in declaration order,
  // and the references read Instance pointers that need the tools to exist.
  SceneObject* tools = engine::Template::Get("Manipulation")->Make(nullptr);
  ManipulationManager& manager = *ManipulationManager::Instance;
  ManipulationHandler& box = *manager.ManipulationHandler();
  SwapMaterialManager& materials = *SwapMaterialManager::Instance;
};
