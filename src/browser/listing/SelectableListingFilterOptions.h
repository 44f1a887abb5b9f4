#pragma once

#include <string>

#include "web/records/ModelListingSelectable.h"

namespace brindlow {

// What a browser wants to see of a listing.
struct SelectableListingFilterOptions {
  brindlow::SortType SortType = brindlow::SortType::NameAsc;
  bool CachedOnly = false;
  bool ProjectsListing = false;  // grouped by project folders
  bool ShowCommonFiles = false;
  bool ShowOnlyCommonFiles = false;  // while nobody is signed in
  std::string FilterString;
  bool FilterStringEnabled = false;

  std::string SearchTerm() const { return FilterStringEnabled ? FilterString : ""; }
  friend bool operator==(const SelectableListingFilterOptions&, const SelectableListingFilterOptions&) = default;
};

}  // namespace brindlow
