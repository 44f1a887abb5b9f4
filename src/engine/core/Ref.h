#pragma once

#include <cassert>
#include <concepts>
#include <cstddef>
#include <functional>
#include <type_traits>

#include "engine/core/Object.h"

namespace engine {

// A reference that reads as none as soon as its target is destroyed. T is a class derived from
// Object or any interface that such a class implements. Copied like a plain pointer; owns nothing.
template <class T>
class Ref {
 public:
  Ref() = default;
  Ref(std::nullptr_t) {}
  Ref(T* target) : target_(target) {
    if (!target) return;
    if constexpr (std::derived_from<T, Object>) {
      key_ = target->Key();
    } else {
      const auto* object = dynamic_cast<const Object*>(target);
      assert(object && "a Ref needs a target derived from Object");
      key_ = object->Key();
    }
  }
  template <class U>
    requires std::convertible_to<U*, T*>
  Ref(const Ref<U>& other) : target_(other.Get()), key_(other.Key()) {}

  T* Get() const {
    return target_ && detail::GenerationOf(static_cast<uint32_t>(key_)) == static_cast<uint32_t>(key_ >> 32) ? target_
                                                                                                             : nullptr;
  }
  T* operator->() const {
    T* target = Get();
    assert(target && "the target of this Ref is gone");
    return target;
  }
  T& operator*() const { return *operator->(); }
  explicit operator bool() const { return Get() != nullptr; }
  operator T*() const { return Get(); }  // comparisons too go by the present target

  // Stays the same after the target's death; 0 for a Ref that never had one.
  uint64_t Key() const { return key_; }

 private:
  T* target_ = nullptr;
  uint64_t key_ = 0;
};

}  // namespace engine

template <class T>
struct std::hash<engine::Ref<T>> {
  size_t operator()(const engine::Ref<T>& ref) const { return std::hash<uint64_t>()(ref.Key()); }
};
