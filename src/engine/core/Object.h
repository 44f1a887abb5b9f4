#pragma once

#include <cstdint>

namespace engine {

namespace detail {
// The present generation of each slot. A Ref is valid while it equals the generation that the Ref was made with.
extern uint32_t* generations;
inline uint32_t GenerationOf(uint32_t slot) {
  return generations[slot];
}
}  // namespace detail

// What a Ref can point at: scene objects, components and assets. Main thread only, as is all that
// derives from it, unless a class says otherwise.
class Object {
 public:
  Object();
  virtual ~Object();
  Object(const Object&) = delete;
  Object& operator=(const Object&) = delete;

  // Differs from that of every object before and after it in this run; never 0.
  uint64_t Key() const { return static_cast<uint64_t>(generation_) << 32 | slot_; }

  // Every Ref reads none from now on. Called by the destructor, and earlier where an object is dead
  // before its memory is freed.
  void ExpireRefs();
  bool HasExpired() const { return detail::GenerationOf(slot_) != generation_; }

 private:
  uint32_t slot_;
  uint32_t generation_;
};

}  // namespace engine
