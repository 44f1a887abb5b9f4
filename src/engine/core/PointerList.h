#pragma once

#include <algorithm>
#include <cstddef>
#include <cstdint>

#include "engine/core/Pool.h"

namespace engine {

// A vector of pointers in 16 bytes, its memory from the pool: every scene object has two, and most hold
// none to three entries.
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

  void push_back(T* entry) {
    if (size_ == capacity_) Grow();
    entries_[size_++] = entry;
  }
  void erase(T** place) {
    std::copy(place + 1, end(), place);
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
  void Grow() {
    const uint32_t larger = capacity_ ? capacity_ * 2 : 2;
    T** entries = static_cast<T**>(Pool::Allocate(larger * sizeof(T*)));
    std::copy(begin(), end(), entries);
    Release();
    entries_ = entries;
    capacity_ = larger;
  }
  void Release() {
    if (entries_) Pool::Free(entries_, capacity_ * sizeof(T*));
  }

  T** entries_ = nullptr;
  uint32_t size_ = 0;
  uint32_t capacity_ = 0;
};

}  // namespace engine
