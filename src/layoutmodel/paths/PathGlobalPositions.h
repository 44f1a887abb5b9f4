#pragma once

#include "engine/core/Routine.h"
#include "layoutmodel/paths/PathAnalysisDefinition.h"

// Where the samples of a recording lie in the base model's own coordinates, for the programs that read them.
namespace brindlow::PathGlobalPositions {

// Fills in the nodes that have none; a position that was written once never changes.
engine::Task<> EnsureDefinitionsContainGlobalPositions(PathAnalysisDefinitionList definitions,
                                                       engine::TimeSlice* slice);
engine::Vec3 GetGlobalPositionForPathNode(engine::Vec3 position, const ComponentInstance* component);

}  // namespace brindlow::PathGlobalPositions
