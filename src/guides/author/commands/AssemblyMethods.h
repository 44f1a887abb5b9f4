#pragma once

namespace engine {
class SceneObject;
}

namespace brindlow {

class AssemblyNodeGroup;
class CADNode;
class GuideAssembly;
class GuideAssemblyNode;
class GuidesObject;

// An author's commands on the parts of an assembly.
namespace AssemblyMethods {

// The node of a scene object, or none. A part that has child parts keeps its meshes in objects of their own, which give
// the part's node.
CADNode* NodeAt(const engine::SceneObject& object);
GuideAssembly* GuideAssemblyOf(const CADNode& node);   // none unless its model belongs to the guide
GuideAssembly* GuideAssemblyOf(GuidesObject& object);  // of a node or group; an assembly is its own
GuideAssemblyNode& DetachNode(CADNode& node);
void RestoreToCADPosition(GuidesObject& object);  // of a node or group; others are ignored
void DeleteGroup(AssemblyNodeGroup& group);       // its members leave one by one, over several frames if they are many

// These show a neighbour of the node on the info panel, if it has one.
const CADNode* NodeToWalkFrom(GuidesObject& object, const CADNode* node);  // for a group its core node
void GoToTop(const CADNode& node);
void WalkUpTree(const CADNode& node);
void WalkDownTree(const CADNode& node);
void NextSibling(const CADNode& node);
void PreviousSibling(const CADNode& node);

void ToggleAssembledState(AssemblyNodeGroup& group, bool isAssembled);
void ToggleAssembledState(GuideAssemblyNode& node, bool isAssembled);
void CopyAssembledStateToFutureSteps(const AssemblyNodeGroup& group);
void CopyAssembledStateToFutureSteps(const GuideAssemblyNode& node);
void CopyAssembledStateToPrevousSteps(const AssemblyNodeGroup& group);
void CopyAssembledStateToPrevousSteps(const GuideAssemblyNode& node);

}  // namespace AssemblyMethods

}  // namespace brindlow
