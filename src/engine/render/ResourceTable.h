#pragma once

#include <cstdint>
#include <vector>

namespace engine {

// Gives the living resources of a kind small numbers, by which arrays are indexed, and records which ones changed since
// the renderer's last update.
template <class T>
class ResourceTable {
 public:
  uint32_t Add(T* resource) {
    uint32_t slot;
    if (free_.empty()) {
      slot = static_cast<uint32_t>(items_.size());
      items_.push_back(resource);
      isChanged_.push_back(false);
    } else {
      slot = free_.back();
      free_.pop_back();
      items_[slot] = resource;
    }
    Changed(slot);
    return slot;
  }

  void Remove(uint32_t slot) {
    items_[slot] = nullptr;
    removed_.push_back(slot);
    free_.push_back(slot);
  }

  void Changed(uint32_t slot) {
    if (isChanged_[slot]) return;
    isChanged_[slot] = true;
    changed_.push_back(slot);
  }

  T* operator[](uint32_t slot) const { return items_[slot]; }
  uint32_t Size() const { return static_cast<uint32_t>(items_.size()); }
  bool HasNews() const { return !removed_.empty() || !changed_.empty(); }

  // First the slots whose resource ended (a new one may have moved in since), then those that are new
  // or changed.
  template <class OnRemoved, class OnChanged>
  void TakeNews(OnRemoved&& onRemoved, OnChanged&& onChanged) {
    for (uint32_t slot : removed_) onRemoved(slot);
    removed_.clear();
    for (size_t i = 0; i < changed_.size(); ++i) {  // may grow meanwhile
      const uint32_t slot = changed_[i];
      isChanged_[slot] = false;
      if (items_[slot]) onChanged(slot, *items_[slot]);
    }
    changed_.clear();
  }

  void MarkAllChanged() {
    for (uint32_t slot = 0; slot < items_.size(); ++slot)
      if (items_[slot]) Changed(slot);
  }

 private:
  std::vector<T*> items_;
  std::vector<uint32_t> free_;
  std::vector<uint32_t> removed_;
  std::vector<uint32_t> changed_;
  std::vector<bool> isChanged_;
};

}  // namespace engine
