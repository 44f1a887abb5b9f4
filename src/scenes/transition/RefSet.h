#pragma once

#include <unordered_map>

#include "engine/core/Ref.h"

namespace brindlow {

// Components without order, added and removed in constant time: a cell may hold thousands.
template <class T>
class RefSet {
 public:
  void Add(T& member) { members_.emplace(member.Key(), &member); }
  void Remove(const T& member) { members_.erase(member.Key()); }
  void Clear() { members_.clear(); }

  // Drops those that were destroyed. `visit` must not add or remove members.
  template <class Visit>
  void ForEach(Visit&& visit) {
    for (auto at = members_.begin(); at != members_.end();) {
      if (T* member = at->second) {
        visit(*member);
        ++at;
      } else {
        at = members_.erase(at);
      }
    }
  }

 private:
  std::unordered_map<uint64_t, engine::Ref<T>> members_;
};

}  // namespace brindlow
