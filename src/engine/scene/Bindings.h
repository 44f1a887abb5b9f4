#pragma once

#include <memory>
#include <vector>

#include "engine/core/Component.h"
#include "engine/core/Ref.h"
#include "engine/data/FlatRecord.h"

namespace engine {

class Copier;

// Remembers which events of an object's components scene files bound to which operations, so that
// copies are bound alike.
class Bindings : public Component {
 public:
  struct Binding {
    Ref<Component> source;
    const FlatField* event;
    Ref<Object> target;  // a component, or a scene object for its own operations
    const FieldType* method;
    std::shared_ptr<void> argument;  // none: the event's value is passed, if the operation takes one
  };

  void Add(Binding binding);
  void CopyFrom(const Bindings& source, Copier& copier);

 private:
  std::vector<Binding> bindings_;
};

}  // namespace engine
