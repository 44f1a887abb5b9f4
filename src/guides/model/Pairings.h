/*
 * Finds records by object key in a hash table and numbers the pairs, so that the order of pairing
 * can be restored. The table doesn't own its records: a pair has to be removed before its record
 * is destroyed. An object may vanish while its pair stays.
 */
#pragma once

#include <algorithm>
#include <stdexcept>
#include <unordered_map>
#include <vector>

#include "engine/core/Ref.h"

namespace brindlow {

// Which record belongs to which scene object, for one kind of guide object.
template <class Object, class Record>
class Pairings {
 public:
  void Add(Object& object, Record& record) {
    // Without this check emplace would silently keep the old pair for the key.
    CheckUnpaired(object);
    pairs_.emplace(object.Key(), Pair{&object, &record, nextNumber_++});
  }
  void Remove(const engine::Object& object) { pairs_.erase(object.Key()); }
  template <class Test>
  void RemoveRecordsIf(Test test) {
    std::erase_if(pairs_, [&](const auto& entry) { return test(*entry.second.record); });
  }
  void CheckUnpaired(const engine::Object& object) const {
    if (Find(object)) throw std::logic_error("The guide object already has a record.");
  }

  Record* Find(const engine::Object& object) const {
    const auto found = pairs_.find(object.Key());
    return found == pairs_.end() ? nullptr : found->second.record;
  }
  Record& At(const engine::Object& object) const {
    if (Record* record = Find(object)) return *record;
    throw std::out_of_range("The guide object has no record.");
  }

  // Those that still exist, in the order of pairing.
  std::vector<Object*> Objects() const {
    std::vector<const Pair*> live;
    for (const auto& [key, pair] : pairs_)
      if (pair.object) live.push_back(&pair);
    // The hash table has no useful order, so the numbers decide. They aren't reused: after pairs
    // 0, 1 and 2, removing 1 and adding another gives 3, which comes last.
    std::ranges::sort(live, {}, &Pair::number);
    std::vector<Object*> objects;
    for (const Pair* pair : live) objects.push_back(pair->object);
    return objects;
  }

 private:
  struct Pair {
    engine::Ref<Object> object;
    Record* record;
    size_t number;
  };

  std::unordered_map<uint64_t, Pair> pairs_;  // by the object's key
  size_t nextNumber_ = 0;
};

}  // namespace brindlow
