// What placing a model and moving it with gestures have in common.
#pragma once

#include "engine/core/Routine.h"
#include "engine/core/SceneObject.h"

namespace brindlow {

// Moves the object that holds the main model smoothly up or down, until the model's lowest point is at height 0.
engine::Task<> DropToFloor(engine::Ref<engine::SceneObject> holder);

// The features that depend on where the model stands. Each does nothing where its feature is absent.
void RefreshNavigationMesh();
void RefreshMinimap();

}  // namespace brindlow
