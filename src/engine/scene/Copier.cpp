/*
 * Copies a tree of scene objects in passes. The first creates all objects and components and
 * records them as pairs of source and copy; the second copies field values by the field tables,
 * one way for each kind of field; the last makes the event bindings again. References are
 * translated through the recorded pairs, so these must be complete before the first field is
 * copied. The result stays inactive until the caller has told its components that their fields are
 * set.
 */
#include "engine/scene/Copier.h"

#include "engine/core/World.h"
#include "engine/scene/Authored.h"
#include "engine/scene/Bindings.h"
#include "engine/scene/Copy.h"

namespace engine {

// The table is looked up once for each class and kept in a slot of that class's index; the list
// grows when a higher index turns up. A null slot means not looked up yet.
const FlatRecord* FieldsOf(const ComponentClass& componentClass) {
  static std::vector<const FlatRecord*> known;  // by ComponentClass::Index; main thread
  if (!componentClass.Record()) return nullptr;
  if (componentClass.Index() >= known.size()) known.resize(componentClass.Index() + 1);
  const FlatRecord*& fields = known[componentClass.Index()];
  if (!fields) fields = &Flat(*componentClass.Record());
  return fields;
}

void* SelfOf(Component& component) {
  return dynamic_cast<void*>(&component);
}

void TellFieldsWereSet(SceneObject& object) {
  // Counting by index and asking for the size on each turn lets the component list grow while
  // FieldsWereSet runs.
  for (size_t i = 0; i < object.Components().size(); ++i)
    if (auto* authored = CastComponent<Authored>(object.Components()[i])) authored->FieldsWereSet();
  for (int i = 0; i < object.ChildCount(); ++i) TellFieldsWereSet(*object.Child(i));
}

SceneObject* Copier::CopyInactive(SceneObject& source, SceneObject* parent) {
  SceneObject* copy = World::Get().CreateInactive(source.Name(), parent);
  AddObjects(source, *copy);
  for (const auto& [from, to] : components_) {
    if (source_ == Source::Living)
      if (auto* authored = CastComponent<Authored>(from)) authored->BeforeCopy();
    if (const FlatRecord* fields = FieldsOf(from->Class())) CopyRecord(*fields, SelfOf(*to), SelfOf(*from));
    if (!from->IsEnabled()) to->SetEnabled(false);
  }
  // CopyValue leaves events alone, so subscriptions are made here, when every component of the
  // copy has its values.
  for (const auto& [from, to] : components_)
    if (&from->Class() == &ComponentClass::Of<Bindings>())
      static_cast<Bindings*>(to)->CopyFrom(static_cast<Bindings&>(*from), *this);
  return copy;
}

// All objects and components first, so that references find their targets.
void Copier::AddObjects(SceneObject& source, SceneObject& copy) {
  objects_.emplace_back(&source, &copy);
  copy.SetLayer(source.Layer());
  if (!source.Tag().empty()) copy.SetTag(source.Tag());
  copy.SetLocalPose(source.LocalPosition(), source.LocalRotation());
  copy.SetLocalScale(source.LocalScale());
  for (size_t i = 0; i < source.Components().size(); ++i) {
    // Both lists are walked in step. If adding component 0 also brings its companion at index 1,
    // the class at index 1 already matches and that component is paired instead of added twice.
    Component* const component = source.Components()[i];
    // A component may have come already, as the companion of another.
    const bool hasCome = i < copy.Components().size() && &copy.Components()[i]->Class() == &component->Class();
    components_.emplace_back(component, hasCome ? copy.Components()[i] : copy.Add(component->Class()));
  }
  for (SceneObject* child : source.Children())
    AddObjects(*child, child->IsActive() ? *World::Get().Create(child->Name(), &copy)
                                         : *World::Get().CreateInactive(child->Name(), &copy));
}

Object* Copier::CopyOf(Object* source) {
  // The map is built once and not extended later, so nothing may ask before AddObjects has gone
  // through the whole tree.
  if (copies_.empty()) {
    copies_.reserve(objects_.size() + components_.size());
    for (const auto& [from, to] : objects_) copies_.emplace(from, to);
    for (const auto& [from, to] : components_) copies_.emplace(from, to);
  }
  const auto found = copies_.find(source);
  return found == copies_.end() ? source : found->second;
}

void Copier::CopyRecord(const FlatRecord& record, void* to, const void* from) {
  for (const FlatField& field : record.fields) CopyValue(*field.type, field.At(to), field.At(from));
}

void Copier::CopyValue(const FieldType& type, void* to, const void* from) {
  switch (type.kind) {
    case FieldKind::Text:
      *static_cast<std::string*>(to) = *static_cast<const std::string*>(from);
      break;
    case FieldKind::Bytes:
      *static_cast<Bytes*>(to) = *static_cast<const Bytes*>(from);
      break;
    case FieldKind::Coded:
      type.Ops<CodedOps>().copy(to, from);
      break;
    case FieldKind::Tuple:
      // Each part of a tuple takes four bytes: three parts make 12.
      std::memcpy(to, from, type.Ops<TupleInfo>().parts.size() * 4);
      break;
    case FieldKind::List: {
      const ListOps& ops = type.Ops<ListOps>();
      ops.clear(to);
      for (size_t i = 0; i < ops.count(from); ++i)
        CopyValue(*type.element, ops.append(to), ops.at(const_cast<void*>(from), i));
      break;
    }
    case FieldKind::Holder:
      CopyHolder(type, to, from);
      break;
    case FieldKind::Record:
      CopyRecord(Flat(*type.record), to, from);
      break;
    case FieldKind::Reference:
      CopyReference(type.Ops<ReferenceOps>(), to, from);
      break;
    case FieldKind::Event:
    case FieldKind::Method:
    case FieldKind::Base:
      break;
    default:
      std::memcpy(to, from, type.bytes);
      break;
  }
}

void Copier::CopyHolder(const FieldType& type, void* to, const void* from) {
  const HolderOps& ops = type.Ops<HolderOps>();
  void* held = ops.get(const_cast<void*>(from));
  if (!held) return ops.clear(to);
  // A holder may own a class derived from the declared one. The copy is created as that true
  // class, handed over as a pointer to the declared class, and filled through its own address,
  // from which the derived table counts.
  if (ops.trueClass && type.element->record) {
    const RecordClass& declared = *type.element->record;
    const RecordClass* derived = declared.FindDerived(*ops.trueClass(held));
    assert(derived && derived->create && "held records need a field table of their own");
    void* const copy = derived->create();
    ops.adopt(to, derived->Cast(copy, declared));
    CopyRecord(Flat(*derived), copy, held);
  } else {
    CopyValue(*type.element, ops.make(to), held);
  }
}

void Copier::CopyReference(const ReferenceOps& ops, void* to, const void* from) {
  // The plain copy already serves assets, null and targets outside the tree. Only a target that
  // was itself copied needs to be replaced.
  ops.copy(to, from);
  if (ops.target == ReferenceOps::Target::Asset) return;
  Object* const target = ops.get(from);
  Object* const copy = target ? CopyOf(target) : nullptr;
  if (copy != target) ops.set(to, copy);
}

SceneObject* Copy(SceneObject& source, SceneObject* parent, const std::function<void(SceneObject&)>& prepare) {
  const bool isActive = source.IsActive();
  SceneObject* copy = Copier(Copier::Source::Living).CopyInactive(source, parent);
  // Components hear of their fields first, then `prepare` may change the copy, and only then can
  // activation wake it.
  TellFieldsWereSet(*copy);
  if (prepare) prepare(*copy);
  if (isActive) copy->SetActive(true);
  return copy;
}

}  // namespace engine
