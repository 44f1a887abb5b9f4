#pragma once

#include <memory>
#include <string>

#include "engine/core/Routine.h"
#include "engine/core/SceneObject.h"

namespace brindlow {

class CADAssembly;
class CADFile;

// Makes a model that was loaded into a layout known under its instance id.
namespace ComponentLoadManager {

// Gives each node its instance name: "3:Frame:Bolt:" for the root name "3".
void CreateInstanceNames(const std::string& rootName, engine::SceneObject& rootChild);
// Binds the product structure to the nodes below the container, in slices.
engine::Task<> CompleteAssemblyCreation(std::shared_ptr<CADAssembly> assembly, engine::Ref<engine::SceneObject> root,
                                        int instanceId, std::shared_ptr<CADFile> assemblyCAD, engine::TimeSlice* slice);

}  // namespace ComponentLoadManager
}  // namespace brindlow
