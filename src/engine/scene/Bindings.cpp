/*
 * Connects events of components to operations of other objects through type-erased field tables.
 * Each connection is remembered, so that copying a tree can make the same ones again between the
 * copies.
 */
#include "engine/scene/Bindings.h"

#include "engine/scene/Copier.h"

namespace engine {

void Bindings::Add(Binding binding) {
  Object* const target = binding.target;
  void* const self = dynamic_cast<void*>(target);
  void* const event = binding.event->At(SelfOf(*binding.source));
  const auto call = binding.method->Ops<MethodOps>().call;
  // The subscription ends with the target, so that its address stays good.
  binding.event->type->Ops<EventOps>().add(event, target, [call, self, argument = binding.argument](const void* value) {
    call(self, argument ? argument.get() : value);
  });
  bindings_.push_back(std::move(binding));
}

void Bindings::CopyFrom(const Bindings& source, Copier& copier) {
  for (const Binding& binding : source.bindings_) {
    if (!binding.source || !binding.target) continue;
    Binding copy = binding;
    copy.source = static_cast<Component*>(copier.CopyOf(binding.source));
    copy.target = copier.CopyOf(binding.target);
    if (copy.argument) {
      // The copy gets an argument of its own, filled through the copier, so that references inside
      // it lead into the copied tree as well. Sharing the source's argument would keep them on the
      // source.
      copy.argument = binding.method->Ops<MethodOps>().makeArgument();
      copier.CopyValue(*binding.method->element, copy.argument.get(), binding.argument.get());
    }
    Add(std::move(copy));
  }
}

}  // namespace engine
