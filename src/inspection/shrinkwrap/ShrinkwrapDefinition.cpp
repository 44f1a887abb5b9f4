/*
 * Matches the pairs of parent and object name from the package with objects of the loaded model,
 * and switches those objects on and off together. InitializeReferences has to run first, because
 * toggling acts only on the objects that it stored. The visibility flag flips even when nothing
 * was found.
 */
#include "inspection/shrinkwrap/ShrinkwrapDefinition.h"

#include <unordered_map>

#include "engine/core/Log.h"
#include "engine/data/Fields.h"
#include "shell/SceneObjectExtensions.h"

namespace brindlow {

using engine::SceneObject;

FIELDS(ShrinkwrapInternalObject, FIELD(Parent).Attr(), FIELD(Name).Attr())
FIELDS(ShrinkwrapInternals, FIELD(RootName).Attr("Root"), FIELD(ArrayOfInternalObject).Flat("InternalObject"))
FIELDS(ShrinkwrapDefinition, FIELD(ShrinkwrapInternals).Elem("ArrayOfInternalObject"))

namespace {

using Names = std::pair<std::string_view, std::string_view>;  // the parent's and the object's own

struct HashNames {
  size_t operator()(const Names& names) const {
    const std::hash<std::string_view> hash;
    // The factor makes the order count, so that parent "A" with object "B" normally hashes
    // differently from parent "B" with object "A".
    return hash(names.first) * 31 + hash(names.second);
  }
};
using Wanted = std::unordered_map<Names, SceneObject*, HashNames>;

// Visits children before their parent. Of several objects with the same names the first is taken.
void Match(SceneObject& object, Wanted& wanted) {
  for (SceneObject* child : object.Children()) Match(*child, wanted);
  // An object without a parent has no pair of names to look up.
  if (!object.Parent()) return;
  const auto entry = wanted.find({object.Parent()->Name(), object.Name()});
  if (entry != wanted.end() && !entry->second) entry->second = &object;
}

}  // namespace

void ShrinkwrapInternals::InitializeReferences(SceneObject& model) {
  found_.clear();
  SceneObject* root =
      model.Name() == RootName ? &model : TransformExtensions::FindTransformInDescendents(&model, RootName);
  Wanted wanted;
  // The keys only view the strings of ArrayOfInternalObject, so the map must not outlive this
  // call. Entries with the same two names share one key and count once in the warning below.
  for (const ShrinkwrapInternalObject& entry : ArrayOfInternalObject) wanted[{entry.Parent, entry.Name}] = nullptr;
  // Without a root all entries stay null, and the warning counts each of them as missing.
  if (root) Match(*root, wanted);
  for (const auto& [names, object] : wanted)
    if (object) found_.emplace_back(object);
  if (found_.size() < wanted.size())
    engine::Log::Warning("{} parts of the shrinkwrap are not in \"{}\"", wanted.size() - found_.size(), RootName);
}

void ShrinkwrapInternals::ToggleInternalObjectsVisibility(bool isVisible) {
  for (SceneObject* object : found_)
    if (object) object->SetActive(isVisible);
}

void ShrinkwrapDefinition::ToggleInternalObjectsVisibility() {
  // The flag starts as true, so the first call hides the parts and the second shows them again.
  currentVisibility_ = !currentVisibility_;
  ShrinkwrapInternals.ToggleInternalObjectsVisibility(currentVisibility_);
}

}  // namespace brindlow
