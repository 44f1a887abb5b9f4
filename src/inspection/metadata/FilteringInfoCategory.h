#pragma once

#include <memory>
#include <string>
#include <unordered_map>
#include <vector>

#include "engine/core/Event.h"
#include "web/records/ItemData.h"

namespace brindlow {

enum class CategoryVisibilityState { AllOn, AllOff, Mixed };

class FilteringInfoCategory;

// Whether the fields of one name in one category are listed.
class FilteringInfoData {
 public:
  FilteringInfoData(std::string itemKey, FilteringInfoCategory& category)
      : itemKey_(std::move(itemKey)), linkedCategory_(category) {}

  engine::Event<bool> VisibleStateChanged;

  const std::string& ItemKey() const { return itemKey_; }
  bool Visible() const { return isVisible_; }
  void SetVisibleState(bool isVisible, bool updateParentCategory);

 private:
  std::string itemKey_;
  FilteringInfoCategory& linkedCategory_;
  bool isVisible_ = true;
};

// The field names that were met in the categories of one name.
class FilteringInfoCategory {
 public:
  explicit FilteringInfoCategory(const ItemCategory& category);

  engine::Event<CategoryVisibilityState> CompoundVisibilityStateChanged;

  const std::string& CategoryName() const { return categoryName_; }
  const std::vector<std::unique_ptr<FilteringInfoData>>& Fields() const { return fields_; }  // in the order first met
  void AddDataToDictionary(const std::vector<ItemDataPair>& fields);                         // new names are listed
  bool GetItemVisibility(const std::string& fieldName) const;                                // true for unknown ones
  CategoryVisibilityState GetCompoundVisibilityState() const;

  void SetAllStates(bool areVisible);
  void InvertAllStates();
  void LinkedDataVisibilityChanged();

 private:
  std::string categoryName_;
  std::vector<std::unique_ptr<FilteringInfoData>> fields_;
  std::unordered_map<std::string, const FilteringInfoData*> fieldsByName_;
  CategoryVisibilityState compoundVisibilityState_ = CategoryVisibilityState::AllOn;  // as last announced
};

}  // namespace brindlow
