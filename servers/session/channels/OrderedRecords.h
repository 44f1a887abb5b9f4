/*
 * Gives the keepers a map that also remembers when each record was last put. Lookups go by key,
 * while a running number in each entry restores the order of arrival for InOrder and Written.
 */
#pragma once

#include <algorithm>
#include <map>
#include <vector>

#include "protocol/StateWriter.h"

namespace brindlow::server {

// The latest record for each key, in the order in which they came.
template <class Key, class Record>
class OrderedRecords {
 public:
  // Replacing a record also renews its number: after putting a, b and a again, the order is b, a.
  void Put(const Key& key, Record record) { entries_.insert_or_assign(key, Entry{next_++, std::move(record)}); }
  // A change made through the pointer, as in ForEach, keeps the record's place in the order. The
  // pointer holds until the entry is erased.
  Record* Find(const Key& key) {
    const auto found = entries_.find(key);
    return found == entries_.end() ? nullptr : &found->second.record;
  }
  void Erase(const Key& key) { entries_.erase(key); }
  template <class Test>
  void EraseIf(Test test) {  // test(key, record)
    std::erase_if(entries_, [&](const auto& entry) { return test(entry.first, entry.second.record); });
  }
  template <class Change>
  void ForEach(Change change) {
    for (auto& [key, entry] : entries_) change(entry.record);
  }
  void Clear() { entries_.clear(); }
  bool IsEmpty() const { return entries_.empty(); }

  std::vector<Record> InOrder() const {
    std::vector<const Entry*> sorted;
    for (const auto& [key, entry] : entries_) sorted.push_back(&entry);
    std::ranges::sort(sorted, {}, &Entry::number);
    std::vector<Record> records;
    for (const Entry* entry : sorted) records.push_back(entry->record);
    return records;
  }
  engine::Bytes Written() const {
    StateWriter writer;
    for (const Record& record : InOrder()) writer.Write(record);
    return writer.Take();
  }

 private:
  struct Entry {
    uint64_t number;
    Record record;
  };
  std::map<Key, Entry> entries_;
  uint64_t next_ = 0;
};

}  // namespace brindlow::server
