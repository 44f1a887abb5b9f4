/*
 * Keeps a count of holders for each object, so that overlapping automatic outlines don't end one
 * another. The first request switches the outline on unless the object is outlined already, and
 * the last Reset asks for its removal as an automatic one.
 */
#include "model/outline/ScopedOutline.h"

#include <unordered_map>

#include "model/outline/ActiveOutlineEffects.h"

namespace brindlow {
namespace {

// The number of ScopedOutlines on each object, by the object's key.
std::unordered_map<uint64_t, int>& Holders() {
  static std::unordered_map<uint64_t, int> holders;
  return holders;
}

}  // namespace

ScopedOutline::ScopedOutline(IOutlinable* outlinable, std::optional<engine::Color> colour) : target_(outlinable) {
  if (!target_) return;
  ++Holders()[target_.Key()];
  if (!ActiveOutlineEffects::Contains(outlinable))
    ActiveOutlineEffects::Add(outlinable, false, colour ? &*colour : nullptr);
}

ScopedOutline& ScopedOutline::operator=(ScopedOutline&& other) noexcept {
  if (this == &other) return *this;
  // The new outline already counts here: assigning one for the same object takes the count from 1
  // to 2 and back to 1, so it isn't switched off in between.
  Reset();
  target_ = std::exchange(other.target_, {});
  return *this;
}

void ScopedOutline::Reset() {
  // Emptied first, so a second Reset finds key 0 and doesn't lower the count again.
  const engine::Ref<IOutlinable> target = std::exchange(target_, {});
  if (target.Key() == 0 || --Holders()[target.Key()] > 0) return;
  Holders().erase(target.Key());
  ActiveOutlineEffects::Remove(target, false);
}

}  // namespace brindlow
