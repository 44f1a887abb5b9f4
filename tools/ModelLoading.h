#pragma once

#include <string>

#include "model/ModelLoadFactory.h"

// Loads a model file below the container as the application does, in as many frames as it takes.
// Throws what is wrong with it, in the application's words.
brindlow::CreateModelResult LoadModel(const std::string& fileName, engine::SceneObject& container);
