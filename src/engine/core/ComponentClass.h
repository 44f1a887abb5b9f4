#pragma once

#include <cstddef>
#include <cstdint>
#include <new>
#include <span>
#include <string>
#include <string_view>
#include <type_traits>
#include <typeinfo>

#include "engine/core/Component.h"

namespace engine {

struct RecordClass;  // the field table, engine/data/Fields.h

// The C++ name without namespaces.
std::string ClassName(const std::type_info& type);

// What the engine knows of one component class: how to make one and which calls it overrides.
class ComponentClass {
 public:
  enum Call : uint32_t {
    kWake = 1,
    kEnable = 2,
    kStart = 4,
    kUpdate = 8,
    kLateUpdate = 16,
    kBeforeRender = 32,
    kDisable = 64,
    kDestroy = 128,
    kQuit = 256,
    kTriggers = 512,
  };

  // One for each class, made on first use.
  template <class T>
  static const ComponentClass& Of();

  // By the name in scene files; none when no class was registered with COMPONENT(name).
  static const ComponentClass* Find(std::string_view name);
  // `name` must outlive the program's run. A name that is taken is an error of the program.
  static void Register(std::string_view name, const ComponentClass& componentClass, const RecordClass* record);
  static std::span<const ComponentClass* const> All();  // every registered one, by name

  std::string_view Name() const { return name_; }  // as registered, else the C++ name without namespaces
  const RecordClass* Record() const { return record_; }
  bool Has(uint32_t calls) const { return calls_ & calls; }  // any of them
  int Order() const { return order_; }
  size_t Size() const { return size_; }
  uint32_t Index() const { return index_; }  // counts the classes from 0
  Component* Construct(void* memory) const { return construct_(memory); }
  std::span<const ComponentClass& (*const)()> Required() const { return required_; }

 private:
  struct Facts {
    const std::type_info& type;
    uint32_t calls;
    int order;
    size_t size;
    Component* (*construct)(void*);
    std::span<const ComponentClass& (*const)()> required;
  };
  explicit ComponentClass(const Facts& facts);

  std::string ownName_;
  std::string_view name_;
  const RecordClass* record_ = nullptr;
  uint32_t calls_ = 0;
  uint32_t index_ = 0;
  int order_ = 0;
  size_t size_ = 0;
  Component* (*construct_)(void*) = nullptr;
  std::span<const ComponentClass& (*const)()> required_;
};

namespace detail {

template <class Method>
struct DeclaringClass;
template <class T, class... Args>
struct DeclaringClass<void (T::*)(Args...)> {
  using Type = T;
};
template <class Method>
constexpr bool kOverridden = !std::is_same_v<typename DeclaringClass<Method>::Type, Component>;

// Derives from T only to name its protected members; there is never one.
template <class T>
struct CallProbe : T {
  static constexpr uint32_t Calls() {
    using Class = ComponentClass;
    return (kOverridden<decltype(&CallProbe::OnWake)> ? Class::kWake : 0u) |
           (kOverridden<decltype(&CallProbe::OnEnable)> ? Class::kEnable : 0u) |
           (kOverridden<decltype(&CallProbe::OnStart)> ? Class::kStart : 0u) |
           (kOverridden<decltype(&CallProbe::OnUpdate)> ? Class::kUpdate : 0u) |
           (kOverridden<decltype(&CallProbe::OnLateUpdate)> ? Class::kLateUpdate : 0u) |
           (kOverridden<decltype(&CallProbe::OnBeforeRender)> ? Class::kBeforeRender : 0u) |
           (kOverridden<decltype(&CallProbe::OnDisable)> ? Class::kDisable : 0u) |
           (kOverridden<decltype(&CallProbe::OnDestroy)> ? Class::kDestroy : 0u) |
           (kOverridden<decltype(&CallProbe::OnQuit)> ? Class::kQuit : 0u) |
           (kOverridden<decltype(&CallProbe::OnTriggerEnter)> || kOverridden<decltype(&CallProbe::OnTriggerExit)>
                ? Class::kTriggers
                : 0u);
  }
};

template <class T>
constexpr int OrderOf() {
  if constexpr (requires { T::kOrder; })
    return T::kOrder;
  else
    return 0;
}

using ClassGetter = const ComponentClass& (*)();
template <class List>
struct RequiredClasses;
template <class... Classes>
struct RequiredClasses<Companions<Classes...>> {
  static constexpr ClassGetter kGetters[sizeof...(Classes) + 1] = {&ComponentClass::Of<Classes>..., nullptr};
  static constexpr std::span<const ClassGetter> kAll{kGetters, sizeof...(Classes)};
};
template <class T>
constexpr std::span<const ClassGetter> RequiredBy() {
  if constexpr (requires { typename T::Requires; })
    return RequiredClasses<typename T::Requires>::kAll;
  else
    return {};
}

// Where a T lies within a component of each class, by ComponentClass::Index. Filled as classes are met.
struct CastOffsets {
  static constexpr ptrdiff_t kUnknown = PTRDIFF_MIN;
  static constexpr ptrdiff_t kNone = PTRDIFF_MIN + 1;
  ptrdiff_t* offsets = nullptr;
  uint32_t size = 0;
  void Learn(uint32_t index, ptrdiff_t offset);
};

}  // namespace detail

template <class T>
const ComponentClass& ComponentClass::Of() {
  static_assert(std::is_base_of_v<Component, T> && !std::is_abstract_v<T>);
  static const ComponentClass componentClass(
      Facts{typeid(T), detail::CallProbe<T>::Calls(), detail::OrderOf<T>(), sizeof(T),
            [](void* memory) -> Component* { return new (memory) T(); }, detail::RequiredBy<T>()});
  return componentClass;
}

// The component as a T (a class or interface), or none. The cast offset is learnt once for each
// pair of T and class.
template <class T>
T* CastComponent(Component* component) {
  if constexpr (std::is_same_v<std::remove_const_t<T>, Component>) {
    return component;
  } else {
    static constinit detail::CastOffsets known;
    const uint32_t index = component->Class().Index();
    if (index >= known.size || known.offsets[index] == detail::CastOffsets::kUnknown) {
      T* found = dynamic_cast<T*>(component);
      known.Learn(index, found ? reinterpret_cast<const char*>(found) - reinterpret_cast<const char*>(component)
                               : detail::CastOffsets::kNone);
      return found;
    }
    const ptrdiff_t offset = known.offsets[index];
    return offset == detail::CastOffsets::kNone ? nullptr
                                                : reinterpret_cast<T*>(reinterpret_cast<char*>(component) + offset);
  }
}

}  // namespace engine
