#include "browser/listing/ListingIndex.h"

#include "browser/listing/ListedName.h"

namespace brindlow {

namespace {

using Entry = ListingIndex::Entry;

constexpr SortType kOrders[] = {SortType::NameAsc, SortType::DateAsc, SortType::SizeAsc};

auto Ascending(SortType sortType) {
  return [sortType](const Entry* x, const Entry* y) { return CompareBySortType(sortType, *x, *y) < 0; };
}

template <class Record>
void Describe(const Record& record, Entry& entry) {
  entry.Name = DisplayName(record.Name);
  entry.SearchName = engine::ToUpper(entry.Name);
  entry.ModifiedDate = record.ModifiedDate;
  entry.FileSize = record.FileSize;
  entry.FolderId = record.FolderId;
  if constexpr (requires { record.Folder; }) {
    entry.Folder = record.Folder;
  } else if (const std::shared_ptr<CADFile> model = record.AssociatedCADFile()) {
    entry.Folder = model->Folder;
    if (entry.FolderId.IsEmpty()) entry.FolderId = model->FolderId;
  }
}

}  // namespace

std::unique_ptr<const Entry> ListingIndex::EntryOf(const std::shared_ptr<ModelListingSelectable>& record) {
  auto entry = std::make_unique<Entry>();
  entry->Record = record;
  switch (record->SelectableType()) {
    case EModelListingSelectableType::CADFile:
      Describe(static_cast<const CADFile&>(*record), *entry);
      break;
    case EModelListingSelectableType::Guide:
      Describe(static_cast<const Guide&>(*record), *entry);
      break;
    case EModelListingSelectableType::Panoramic:
      Describe(static_cast<const PanoramicFile&>(*record), *entry);
      break;
    case EModelListingSelectableType::Experience:
      Describe(static_cast<const Experience&>(*record), *entry);
      break;
    default:
      assert(false && "no listing holds records of this kind");
  }
  return entry;
}

void ListingIndex::Sort() {
  for (const auto& entry : entries_) orders_[0].push_back(entry.get());
  for (size_t key = 0; key < orders_.size(); ++key) {
    if (key > 0) orders_[key] = orders_[0];  // equal dates and sizes go by name
    std::ranges::stable_sort(orders_[key], Ascending(kOrders[key]));
  }
}

void ListingIndex::Collect(SortType sortType, const std::string& searchTerm, const Test& test,
                           Selectables& listing) const {
  // Sort types come in pairs: ascending, then descending.
  const std::vector<const Entry*>& order = orders_[static_cast<size_t>(sortType) / 2];
  const bool isDescending = static_cast<int>(sortType) % 2 == 1;
  const std::string term = engine::ToUpper(searchTerm);
  const size_t first = listing.size();
  for (const Entry* entry : order)
    if ((term.empty() || entry->SearchName.find(term) != std::string::npos) && (!test || test(*entry)))
      listing.push_back(entry->Record);
  if (isDescending) std::reverse(listing.begin() + static_cast<ptrdiff_t>(first), listing.end());
}

void ListingIndex::Add(const std::shared_ptr<ModelListingSelectable>& record) {
  const Entry* entry = entries_.emplace_back(EntryOf(record)).get();
  for (size_t key = 0; key < orders_.size(); ++key)
    orders_[key].insert(std::ranges::upper_bound(orders_[key], entry, Ascending(kOrders[key])), entry);
}

void ListingIndex::RemoveIf(const Test& test) {
  std::erase_if(entries_, [&](const auto& entry) {
    if (!test(*entry)) return false;
    for (std::vector<const Entry*>& order : orders_) std::erase(order, entry.get());
    return true;
  });
}

}  // namespace brindlow
