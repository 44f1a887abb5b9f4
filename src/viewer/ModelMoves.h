// Functions shared by the placing of a new model and its movement by gestures.
#pragma once

#include "engine/core/Routine.h"
#include "engine/core/SceneObject.h"

namespace brindlow {

// Moves the object that holds the main model smoothly up or down, until the model's lowest point is at height 0.
engine::Task<> DropToFloor(engine::Ref<engine::SceneObject> holder);

// Updates of features that depend on the model's position. Each does nothing if its feature is absent.
void RefreshNavigationMesh();
void RefreshMinimap();

}  // namespace brindlow
