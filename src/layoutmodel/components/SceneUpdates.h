#pragma once

#include "engine/core/SceneObject.h"

// Tells the navigation mesh and the minimap, where the scene has them, that the layout has changed.
namespace brindlow::SceneUpdates {

void MeshesAdded(engine::SceneObject& model);
void MeshesRemoved(engine::SceneObject& model);
void MeshesMoved(engine::SceneObject& moved);  // a component, or a part of a scenery
void RenderMinimap();

}  // namespace brindlow::SceneUpdates
