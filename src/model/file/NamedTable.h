#pragma once

#include <deque>
#include <stdexcept>
#include <string>
#include <string_view>
#include <unordered_map>

namespace brindlow {

// A table in the order of its making that is looked up by name. Entries never move.
template <class T>
class NamedTable {
 public:
  struct Entry {
    std::string name;
    T value;
  };

  NamedTable() = default;
  NamedTable(NamedTable&&) = default;
  NamedTable& operator=(NamedTable&&) = default;

  // Makes room for entries to come. A damaged file may announce any number.
  void Expect(size_t count) { index_.reserve(std::min<size_t>(count, 100'000)); }

  // Throws when the name is taken.
  T& Add(std::string name, T value) {
    Entry& entry = entries_.emplace_back(std::move(name), std::move(value));
    if (index_.emplace(entry.name, &entry).second) return entry.value;
    std::string text = "The name '" + entry.name + "' is there twice";
    entries_.pop_back();
    throw std::runtime_error(text);
  }
  const T* Find(std::string_view name) const {
    auto found = index_.find(name);
    return found == index_.end() ? nullptr : &found->second->value;
  }
  void Clear() {
    index_.clear();
    entries_.clear();
  }
  size_t Size() const { return entries_.size(); }
  auto begin() const { return entries_.begin(); }
  auto end() const { return entries_.end(); }
  auto begin() { return entries_.begin(); }
  auto end() { return entries_.end(); }

 private:
  std::deque<Entry> entries_;
  std::unordered_map<std::string_view, Entry*> index_;
};

}  // namespace brindlow
