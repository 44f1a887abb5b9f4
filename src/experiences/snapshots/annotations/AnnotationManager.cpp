/*
 * Makes labels as children of the assembly's root and keeps references to them until Clear
 * destroys them. Create adds to the labels already there, so a caller that wants only the new ones
 * calls Clear first.
 */
#include "experiences/snapshots/annotations/AnnotationManager.h"

#include <ranges>

#include "engine/core/World.h"
#include "engine/data/Fields.h"
#include "engine/scene/Template.h"
#include "experiences/snapshots/annotations/AnnotationViewModel.h"
#include "experiences/snapshots/annotations/SnapshotAnnotation.h"
#include "model/tree/AssemblyManager.h"
#include "shell/SceneObjectExtensions.h"

namespace brindlow {

COMPONENT(AnnotationManager, FIELD(labelTemplate_).Required())

void AnnotationManager::OnWake() {
  // The first manager keeps Instance, and a later one removes itself.
  if (Instance) return Owner().World().Destroy(this);
  Instance = this;
}

void AnnotationManager::Create(const IMeshNodeLookup& lookup, std::span<const SnapshotAnnotation> annotations) {
  engine::SceneObject* root = AssemblyManager::Instance().Root();
  if (!root) return;
  SceneObjectExtensions::EnsureActive(root);
  for (const SnapshotAnnotation& annotation : annotations) {
    if (!annotation.HasAnchorPosition()) continue;
    engine::SceneObject* label = labelTemplate_->Make(root);
    // Listed before it is initialised, so that Clear can reach it from the start.
    annotations_.emplace_back(label);
    label->Get<AnnotationViewModel>()->Initialise(lookup, annotation);
  }
}

// Immediately, and the last one first: each label restores the outline width that its parts had before.
void AnnotationManager::Clear() {
  // The member is empty before the first label goes. References to labels that are already gone
  // are null and are skipped.
  const auto labels = std::exchange(annotations_, {});
  for (engine::SceneObject* label : std::views::reverse(labels))
    if (label) Owner().World().DestroyNow(label);
}

}  // namespace brindlow
