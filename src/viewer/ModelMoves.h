// What placing a model and moving it with gestures have in common.
#pragma once

#include "engine/core/Routine.h"
#include "engine/core/SceneObject.h"

namespace brindlow {

// Moves the object smoothly up or down, and ends exactly at the height.
engine::Task<> SettleAtHeight(engine::Ref<engine::SceneObject> object, float height);

// The features that depend on where the model stands. Each does nothing where its feature is absent.
void RefreshNavigationMesh();
void RefreshMinimap();
void ActivateRoomTransition();

}  // namespace brindlow
