/*
 * Gives the browser's items a common base that tells their kind at run time, and a comparison that
 * sorts records by name, date or size.
 */
#pragma once

#include <memory>

#include "engine/data/Record.h"
#include "engine/data/Text.h"

namespace brindlow {

enum class EModelListingSelectableType { None, ProjectFolder, CADFile, Guide, Panoramic, Experience, Output };
enum class SortType { NameAsc, NameDes, DateAsc, DateDes, SizeAsc, SizeDes };
// A new sort type needs a name here and a case in CompareBySortType.
ENUM_NAMES(SortType, NameAsc, NameDes, DateAsc, DateDes, SizeAsc, SizeDes)

// An item that the model browser can list.
class ModelListingSelectable : public std::enable_shared_from_this<ModelListingSelectable> {
 public:
  virtual ~ModelListingSelectable() = default;
  virtual EModelListingSelectableType SelectableType() const { return EModelListingSelectableType::None; }
};

// Orders records that have Name, ModifiedDate and FileSize: below, at or above 0.
template <class Record>
int CompareBySortType(SortType sortType, const Record& x, const Record& y) {
  // Needs only <, and can't overflow as a difference of 64-bit sizes could: 5 and 9 give -1.
  const auto order = [](const auto& a, const auto& b) { return a < b ? -1 : b < a ? 1 : 0; };
  switch (sortType) {
    case SortType::NameAsc:
      return engine::Compare(x.Name, y.Name);
    case SortType::NameDes:
      // Descending order swaps the arguments, so equal records still give 0.
      return engine::Compare(y.Name, x.Name);
    case SortType::DateAsc:
      return order(x.ModifiedDate, y.ModifiedDate);
    case SortType::DateDes:
      return order(y.ModifiedDate, x.ModifiedDate);
    case SortType::SizeAsc:
      return order(x.FileSize, y.FileSize);
    case SortType::SizeDes:
      return order(y.FileSize, x.FileSize);
  }
  // Reached only by a value that has no case above; the records then count as equal.
  return 0;
}

}  // namespace brindlow
