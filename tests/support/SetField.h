#pragma once

#include <stdexcept>
#include <string>

#include "engine/data/Fields.h"

// Sets a field that only scene files set. `Class` is the one that states it.
template <class Class, class Value>
void SetField(Class& component, std::string_view name, Value value) {
  const engine::Field* field = Class::kClass.Find(name);
  if (!field) throw std::runtime_error("there is no field " + std::string(name));
  *reinterpret_cast<Value*>(reinterpret_cast<std::byte*>(&component) + field->offset) = std::move(value);
}
