#pragma once

#include <algorithm>
#include <cassert>
#include <cstddef>
#include <cstdint>

#include "engine/core/Pool.h"

namespace engine {

// A vector of pointers in 16 bytes, its memory from the pool: every scene object has two, and most hold
// none to three entries. Erasing near either end is quick however long it is.
template <class T>
class PointerList {
 public:
  PointerList() = default;
  PointerList(const PointerList&) = delete;
  PointerList& operator=(const PointerList&) = delete;
  ~PointerList() { Release(); }

  T** begin() const { return entries_; }
  T** end() const { return entries_ + size_; }
  T** data() const { return entries_; }
  size_t size() const { return size_; }
  bool empty() const { return size_ == 0; }
  T* operator[](size_t index) const { return entries_[index]; }

  // Unused places before the first entry. Offset() + index of an entry stays the same when the first one is erased.
  size_t Offset() const { return offset_; }

  void push_back(T* entry) {
    if (offset_ + size_ == Capacity()) MakeRoom();
    entries_[size_++] = entry;
  }
  void erase(T** place) {
    if (place - begin() < end() - place - 1) {
      std::copy_backward(begin(), place, place + 1);
      ++entries_, ++offset_;
    } else {
      std::copy(place + 1, end(), place);
    }
    --size_;
  }
  template <class Test>
  void RemoveIf(Test test) {
    size_ = static_cast<uint32_t>(std::remove_if(begin(), end(), test) - begin());
  }
  void Remove(const T* entry) {
    RemoveIf([&](const T* other) { return other == entry; });
  }

 private:
  size_t Capacity() const { return entries_ ? size_t{1} << capacityLog2_ : 0; }
  void MakeRoom() {
    const uint32_t log2 = offset_ > size_ ? capacityLog2_ : capacityLog2_ + 1;
    assert(log2 <= kOffsetBits);
    T** entries = static_cast<T**>(Pool::Allocate(sizeof(T*) << log2));
    std::copy(begin(), end(), entries);
    Release();
    entries_ = entries;
    capacityLog2_ = log2;
    offset_ = 0;
  }
  void Release() {
    if (entries_) Pool::Free(entries_ - offset_, Capacity() * sizeof(T*));
  }

  static constexpr uint32_t kOffsetBits = 27;
  T** entries_ = nullptr;
  uint32_t size_ = 0;
  uint32_t offset_ : kOffsetBits = 0;
  uint32_t capacityLog2_ : 5 = 0;
};

}  // namespace engine
