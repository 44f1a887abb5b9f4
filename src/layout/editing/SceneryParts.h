// Parts that are split off a scenery or a component, and then handled on their own.
#pragma once

#include <string>
#include <vector>

#include "engine/math/Types.h"

namespace brindlow {

class ComponentInstance;
struct DisassembledSceneryStruct;

namespace SceneryParts {

// Each gives the part at this full path an instance id, unless it has one. None, with a warning, when the model or
// the part is not there.
ComponentInstance* SplitOffScenery(int sceneryInstance, int componentInstance, const std::string& meshName);
ComponentInstance* SplitOffComponent(int rootInstance, int componentInstance, const std::string& meshName);

ComponentInstance* FindNode(int sceneryInstance, const std::string& path);  // which need not get an id
// The stored entry of this part of a scenery, if there is one.
const DisassembledSceneryStruct* EntryOf(const ComponentInstance& part,
                                         const std::vector<DisassembledSceneryStruct>& stored);
// Converts a stored entry into the local pose of this part of a scenery.
engine::Pose StoredPose(const ComponentInstance& part, const DisassembledSceneryStruct& entry);

}  // namespace SceneryParts
}  // namespace brindlow
