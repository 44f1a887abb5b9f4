// For this folder: the parts of a copy.
#pragma once

#include <unordered_map>
#include <vector>

#include "engine/core/SceneObject.h"
#include "engine/data/FlatRecord.h"

namespace engine {

// None for classes without a field table.
const FlatRecord* FieldsOf(const ComponentClass& componentClass);
// The component's address as its own class, from where its fields are counted.
void* SelfOf(Component& component);

// Tells them that their fields were set, for the object and all below, parents first.
void TellFieldsWereSet(SceneObject& object);

// Makes one copy.
class Copier {
 public:
  enum class Source { Living, Template };
  explicit Copier(Source source) : source_(source) {}

  // Inactive, whatever the source is.
  SceneObject* CopyInactive(SceneObject& source, SceneObject* parent);

  // The copy of an object or component, or the argument itself when it was not copied.
  Object* CopyOf(Object* source);
  void CopyValue(const FieldType& type, void* to, const void* from);

 private:
  void AddObjects(SceneObject& source, SceneObject& copy);
  void CopyRecord(const FlatRecord& record, void* to, const void* from);
  void CopyHolder(const FieldType& type, void* to, const void* from);
  void CopyReference(const ReferenceOps& ops, void* to, const void* from);

  Source source_;
  std::vector<std::pair<Component*, Component*>> components_;
  std::vector<std::pair<SceneObject*, SceneObject*>> objects_;
  std::unordered_map<const Object*, Object*> copies_;  // filled when the first reference asks
};

}  // namespace engine
