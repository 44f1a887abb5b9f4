#pragma once

#include <array>
#include <functional>
#include <memory>
#include <string>
#include <vector>

#include "web/ListingPageQuery.h"

namespace brindlow {

// Folders and items in the order they are shown. It doesn't own them: counting 20,000 references costs most of a frame.
using ListedRecords = std::vector<ModelListingSelectable*>;

// The models, guides, panoramas or experiences of a listing, kept in all three orders. Building one sorts, which
// takes several frames for a large listing and belongs on a worker; afterwards no choice of the user's sorts again.
class ListingIndex {
 public:
  struct Entry {
    std::shared_ptr<ModelListingSelectable> Record;
    std::string Name;        // as it is shown
    std::string SearchName;  // in capitals
    engine::DateTime ModifiedDate;
    int64_t FileSize = 0;
    engine::Guid FolderId;
    std::string Folder;  // the name for a folder that the platform doesn't list
  };
  using Test = std::function<bool(const Entry&)>;

  ListingIndex() = default;
  template <class Record>
  explicit ListingIndex(const std::vector<std::shared_ptr<Record>>& records) {
    for (const auto& record : records) entries_.push_back(EntryOf(record));
    Sort();
  }

  const std::vector<Entry>& Entries() const { return entries_; }

  // Appends the records that pass the test and whose name contains the term, in any letter case.
  void Collect(SortType sortType, const std::string& searchTerm, const Test& test, ListedRecords& listing) const;

  void Add(const std::shared_ptr<ModelListingSelectable>& record);
  void RemoveIf(const Test& test);

 private:
  static Entry EntryOf(const std::shared_ptr<ModelListingSelectable>& record);
  void Sort();

  std::vector<Entry> entries_;
  std::array<std::vector<uint32_t>, 3> orders_;  // indices of the entries, ascending by name, date and size
};

}  // namespace brindlow
