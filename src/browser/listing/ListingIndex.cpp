/*
 * Turns records of several types into uniform entries and keeps three sorted lists of indices over
 * them, so that showing a listing takes a filter and a walk but no sort. Each list in orders_
 * holds every index of entries_ exactly once. Sort sets that up, and Add and RemoveIf must keep it
 * so, since Collect follows the indices unchecked.
 */
#include "browser/listing/ListingIndex.h"

#include <numeric>

#include "browser/listing/ListedName.h"

namespace brindlow {

namespace {

using Entry = ListingIndex::Entry;

// In step with orders_ and with the pairs of SortType. Name has to come first, because Sort
// derives the other orders from it.
constexpr SortType kOrders[] = {SortType::NameAsc, SortType::DateAsc, SortType::SizeAsc};

auto Ascending(const std::vector<Entry>& entries, SortType sortType) {
  return
      [&entries, sortType](uint32_t x, uint32_t y) { return CompareBySortType(sortType, entries[x], entries[y]) < 0; };
}

template <class Record>
void Describe(const Record& record, Entry& entry) {
  entry.Name = DisplayName(record.Name);
  entry.SearchName = engine::ToUpper(entry.Name);
  entry.ModifiedDate = record.ModifiedDate;
  entry.FileSize = record.FileSize;
  entry.FolderId = record.FolderId;
  // Decided at compile time: a record type without a Folder member takes the folder's name from
  // its model, and the model's id only if it has none itself. Without a model the name stays
  // empty.
  if constexpr (requires { record.Folder; }) {
    entry.Folder = record.Folder;
  } else if (const std::shared_ptr<CADFile> model = record.AssociatedCADFile()) {
    entry.Folder = model->Folder;
    if (entry.FolderId.IsEmpty()) entry.FolderId = model->FolderId;
  }
}

}  // namespace

Entry ListingIndex::EntryOf(const std::shared_ptr<ModelListingSelectable>& record) {
  Entry entry{.Record = record};
  // The casts are unchecked and rely on SelectableType naming the record's real class.
  switch (record->SelectableType()) {
    case EModelListingSelectableType::CADFile:
      Describe(static_cast<const CADFile&>(*record), entry);
      break;
    case EModelListingSelectableType::Guide:
      Describe(static_cast<const Guide&>(*record), entry);
      break;
    case EModelListingSelectableType::Panoramic:
      Describe(static_cast<const PanoramicFile&>(*record), entry);
      break;
    case EModelListingSelectableType::Experience:
      Describe(static_cast<const Experience&>(*record), entry);
      break;
    default:
      assert(false && "no listing holds records of this kind");
  }
  return entry;
}

void ListingIndex::Sort() {
  orders_[0].resize(entries_.size());
  std::iota(orders_[0].begin(), orders_[0].end(), 0);
  for (size_t key = 0; key < orders_.size(); ++key) {
    // The stable sort keeps this starting order among equals: if "A" and "B" share a date, "A"
    // comes first.
    if (key > 0) orders_[key] = orders_[0];  // equal dates and sizes go by name
    std::ranges::stable_sort(orders_[key], Ascending(entries_, kOrders[key]));
  }
}

void ListingIndex::Collect(SortType sortType, const std::string& searchTerm, const Test& test,
                           ListedRecords& listing) const {
  // Entries are tested in memory order: in sorted order nearly every access would be a cache miss.
  const std::string term = engine::ToUpper(searchTerm);
  // Starts out all null; a null that remains marks an entry that failed.
  ListedRecords passed(entries_.size());
  for (size_t i = 0; i < entries_.size(); ++i) {
    const Entry& entry = entries_[i];
    if ((!test || test(entry)) && (term.empty() || entry.SearchName.find(term) != std::string::npos))
      passed[i] = entry.Record.get();
  }

  // Sort types come in pairs: ascending, then descending.
  const size_t first = listing.size();
  listing.reserve(first + passed.size());
  // Values 2 and 3 both pick orders_[1]; 3 is odd, so its part is then reversed. What the caller
  // had put in `listing` before, such as folders, stays where it is.
  for (const uint32_t i : orders_[static_cast<size_t>(sortType) / 2])
    if (passed[i]) listing.push_back(passed[i]);
  if (static_cast<int>(sortType) % 2 == 1) std::reverse(listing.begin() + static_cast<ptrdiff_t>(first), listing.end());
}

void ListingIndex::Add(const std::shared_ptr<ModelListingSelectable>& record) {
  const auto added = static_cast<uint32_t>(entries_.size());
  // Stored before the search below, whose comparison reads entries_[added].
  entries_.push_back(EntryOf(record));
  for (size_t key = 0; key < orders_.size(); ++key)
    orders_[key].insert(std::ranges::upper_bound(orders_[key], added, Ascending(entries_, kOrders[key])), added);
}

// The last entry takes the place of a removed one.
void ListingIndex::RemoveIf(const Test& test) {
  // Going down from the end, the entry moved into a gap has already been tested and kept. Removing
  // 1 of 5 entries renames index 4 to 1 in each order, which leaves the sorting intact.
  for (auto i = static_cast<uint32_t>(entries_.size()); i-- > 0;) {
    if (!test(entries_[i])) continue;
    for (std::vector<uint32_t>& order : orders_) {
      std::erase(order, i);
      std::ranges::replace(order, static_cast<uint32_t>(entries_.size() - 1), i);
    }
    std::swap(entries_[i], entries_.back());
    entries_.pop_back();
  }
}

}  // namespace brindlow
