#pragma once

#include <optional>

#include "engine/core/Ref.h"
#include "engine/math/Types.h"
#include "model/outline/IOutlinable.h"

namespace brindlow {

// An automatic outline that ends with its owner, as the highlight under a pointer:
//   hovered_ = ScopedOutline(node);  // the one before ends
//   hovered_ = {};
// Of several on one object the last to end switches it off. One that the user asked for by hand stays.
class ScopedOutline {
 public:
  ScopedOutline() = default;
  // The colour is not applied to what is outlined already.
  explicit ScopedOutline(IOutlinable* outlinable, std::optional<engine::Color> colour = std::nullopt);
  ScopedOutline(ScopedOutline&& other) noexcept : target_(std::exchange(other.target_, {})) {}
  ScopedOutline& operator=(ScopedOutline&& other) noexcept;
  ~ScopedOutline() { Reset(); }

  IOutlinable* Target() const { return target_; }
  void Reset();

 private:
  engine::Ref<IOutlinable> target_;
};

}  // namespace brindlow
