/*
 * Gives each object a slot and the slot's present generation, which together make its key. The
 * constructor takes the slot freed last or, when none is free, the next new one. ExpireRefs raises
 * the slot's generation, so that keys made with the old one no longer match.
 */
#include "engine/core/Object.h"

#include <sys/mman.h>

#include "engine/core/Tasks.h"

namespace engine {
namespace detail {
uint32_t* generations = nullptr;
}

namespace {

constexpr uint32_t kSlots = 1u << 28;  // only an address range: pages are taken as slots are first used
constexpr uint32_t kLastGeneration = std::numeric_limits<uint32_t>::max();

uint32_t slotsUsed = 0;

// Never destroyed: objects with static lifetime end after everything else.
std::vector<uint32_t>& FreeSlots() {
  static auto& slots = *new std::vector<uint32_t>;
  return slots;
}

uint32_t TakeSlot() {
  assert(IsMainThread() && "objects are made on the main thread");
  auto& free = FreeSlots();
  if (!free.empty()) {
    const uint32_t slot = free.back();
    free.pop_back();
    return slot;
  }
  if (!detail::generations) {
    void* memory = mmap(nullptr, size_t{kSlots} * sizeof(uint32_t), PROT_READ | PROT_WRITE,
                        MAP_PRIVATE | MAP_ANONYMOUS | MAP_NORESERVE, -1, 0);
    if (memory == MAP_FAILED) throw std::bad_alloc();
    madvise(memory, size_t{kSlots} * sizeof(uint32_t), MADV_HUGEPAGE);
    detail::generations = static_cast<uint32_t*>(memory);
  }
  if (slotsUsed == kSlots) throw std::bad_alloc();
  // Starting at 1 keeps every key from being 0.
  detail::generations[slotsUsed] = 1;
  return slotsUsed++;
}

}  // namespace

Object::Object() : slot_(TakeSlot()), generation_(detail::generations[slot_]) {}

Object::~Object() {
  ExpireRefs();
}

void Object::ExpireRefs() {
  assert(IsMainThread() && "objects end on the main thread");
  // The destructor comes here again after an early call; the slot must not be listed as free
  // twice.
  if (HasExpired()) return;
  ++detail::generations[slot_];
  // After its last generation a slot is retired, since counting on from 0 would repeat old keys.
  if (generation_ != kLastGeneration) FreeSlots().push_back(slot_);
}

}  // namespace engine
