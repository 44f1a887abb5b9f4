#pragma once

#include <cstddef>
#include <cstdint>
#include <span>
#include <string_view>
#include <type_traits>
#include <typeindex>

#include "engine/core/Component.h"

namespace engine {

struct RecordClass;  // the field table, engine/data/Fields.h

// What the engine knows of one component class: how to make one and which calls it overrides.
class ComponentClass {
 public:
  enum Call : uint32_t {
    kWake = 1, kEnable = 2, kStart = 4, kUpdate = 8, kLateUpdate = 16, kBeforeRender = 32,
    kDisable = 64, kDestroy = 128, kQuit = 256, kTriggers = 512,
  };

  // One for each class, made on first use.
  template <class T>
  static const ComponentClass& Of();

  // By the name in scene files; none when no class was registered with COMPONENT(name).
  static const ComponentClass* Find(std::string_view name);
  static void Register(std::string_view name, const ComponentClass& componentClass, const RecordClass* record);
  static std::span<const ComponentClass* const> All();

  std::string_view Name() const { return name_; }
  const RecordClass* Record() const { return record_; }
  bool Has(Call call) const { return calls_ & call; }
  int Order() const { return order_; }
  std::type_index Type() const { return type_; }
  size_t Size() const { return size_; }
  Component* Construct(void* memory) const { return construct_(memory); }
  std::span<const ComponentClass* (*const)()> Companions() const { return companions_; }

 private:
  ComponentClass(std::type_index type) : type_(type) {}
  std::string_view name_;
  const RecordClass* record_ = nullptr;
  std::type_index type_;
  uint32_t calls_ = 0;
  int order_ = 0;
  size_t size_ = 0;
  size_t alignment_ = 0;
  Component* (*construct_)(void*) = nullptr;
  std::span<const ComponentClass* (*const)()> companions_;
};

// The component as a T (a class or interface), or none. The cast offset is learnt once for each
// pair of T and class.
template <class T>
T* CastComponent(Component* component);

}  // namespace engine
