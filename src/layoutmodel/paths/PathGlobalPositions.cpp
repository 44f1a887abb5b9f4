/*
 * Converts node positions into the base model's coordinates without doing all the work at once.
 * The task visits the nodes one by one, computes what is still missing and awaits the time slice
 * after each, so the slice must outlive the task.
 */
#include "layoutmodel/paths/PathGlobalPositions.h"

#include "engine/math/Math.h"
#include "layoutmodel/components/BaseComponentManager.h"
#include "layoutmodel/components/ComponentInstance.h"

namespace brindlow::PathGlobalPositions {

engine::Task<> EnsureDefinitionsContainGlobalPositions(PathAnalysisDefinitionList definitions,
                                                       engine::TimeSlice* slice) {
  // The lists are copied: recordings may be changed or deleted between frames.
  for (const std::shared_ptr<PathAnalysisDefinition>& definition : definitions) {
    for (const auto paths = definition->Paths; const std::shared_ptr<Path>& path : paths) {
      const bool isComponent = path->TrackedObjectType == TrackedObjectType::Component;
      // Looked up once per path. Without a match it is null, and the child's offset is left out of
      // the conversion.
      const engine::Ref<ComponentInstance> component = isComponent ? path->LinkedComponentInstance() : nullptr;
      for (const auto nodes = path->Nodes; const std::shared_ptr<PathNode>& node : nodes) {
        // Zero stands for not filled in yet.
        if (engine::AreEqual(node->GlobalPosition(), engine::Vec3(0)))
          node->SetGlobalPosition(GetGlobalPositionForPathNode(node->Position(), component));
        co_await *slice;
      }
    }
  }
}

engine::Vec3 GetGlobalPositionForPathNode(engine::Vec3 position, const ComponentInstance* component) {
  // Offsets come off before scaling: on one axis, 5 less a child offset of 1 and a scenery offset
  // of 2, at a scale of 0.5, gives 4.
  if (component && component->Owner().ChildCount() > 0) position -= component->Owner().Child(0)->LocalPosition();
  if (BaseComponentManager::Instance) position -= BaseComponentManager::Instance->SceneryOffset();
  return position / BaseUnitScale();
}

}  // namespace brindlow::PathGlobalPositions
