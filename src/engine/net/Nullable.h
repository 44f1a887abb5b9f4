#pragma once

#include <optional>
#include <utility>

namespace engine {

// A text or an array that may be absent on the wire (std::nullopt). It is used like a plain T, and an absent one reads
// as empty, so only those who care need to ask.
template <class T>
class Nullable : public T {
 public:
  using T::T;
  Nullable() = default;
  Nullable(T value) : T(std::move(value)) {}
  Nullable(std::nullopt_t) : absent_(true) {}

  bool IsAbsent() const { return absent_ && this->empty(); }
  const T& Value() const { return *this; }
  // Unlike ==, tells an absent one from an empty one.
  bool IsSameAs(const Nullable& other) const { return IsAbsent() == other.IsAbsent() && Value() == other.Value(); }

 private:
  bool absent_ = false;
};

}  // namespace engine
