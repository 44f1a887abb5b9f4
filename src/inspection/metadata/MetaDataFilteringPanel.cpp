/*
 * Remembers the categories and fields met so far, and uses them both to strip hidden fields from a
 * copy of a record and to fill the page on which the user switches them. A record has to be added
 * before it is filtered. The page stands in for another one until Done swaps them back and runs
 * the callback.
 */
#include "inspection/metadata/MetaDataFilteringPanel.h"

#include "engine/data/Fields.h"

namespace brindlow {

COMPONENT(MetaDataFilteringPanel, FIELD(rowParent_).Required(), FIELD(replacedPage_).Required(),
          FIELD(categoryRowTemplate_).Required(), FIELD(dataRowTemplate_).Required(), METHOD(OnDoneButtonPressed),
          METHOD(OnSetAllVisibilityButtonPressed), METHOD(OnInvertVisibilityButtonPressed))

FilteringInfoCategory* MetaDataFilteringPanel::Find(const std::string& categoryName) const {
  const auto found = std::ranges::find(categories_, categoryName, &FilteringInfoCategory::CategoryName);
  return found == categories_.end() ? nullptr : found->get();
}

void MetaDataFilteringPanel::AddNewItemDataToFilteringDictionary(const ItemData& record) {
  for (const ItemCategory& category : record.categories) {
    // Categories of the same name share one entry, also within a single record.
    if (FilteringInfoCategory* known = Find(category.name))
      known->AddDataToDictionary(category.items);
    else
      categories_.push_back(std::make_shared<FilteringInfoCategory>(category));
  }
}

ItemData MetaDataFilteringPanel::GetFilteredItemData(const ItemData& record) const {
  ItemData filtered = record;
  for (ItemCategory& category : filtered.categories) {
    const FilteringInfoCategory* filter = Find(category.name);
    // All fields of an unknown category are dropped, which is why the record must be added first.
    std::erase_if(category.items,
                  [&](const ItemDataPair& field) { return !filter || !filter->GetItemVisibility(field.name); });
  }
  return filtered;
}

void MetaDataFilteringPanel::ClearFilteringDictionary() {
  categories_.clear();
}

void MetaDataFilteringPanel::DisplayPanel(std::function<void()> onClosed) {
  filteringPanelClosedCallback_ = std::move(onClosed);
  // The rows are listed afresh each time, because fields may have been added since the last
  // display.
  rows_.Clear();
  replacedPage_->SetActive(false);
  Owner().SetActive(true);
  for (const auto& category : categories_) {
    rows_.AddCategory(*categoryRowTemplate_, *rowParent_).Initialise(category);
    // The braces make a shared pointer that points to the field but owns the category, to which
    // the field belongs and refers back. A row thus keeps both alive, even after the dictionary is
    // cleared.
    for (const auto& field : category->Fields())
      rows_.AddField(*dataRowTemplate_, *rowParent_).Initialise({category, field.get()});
  }
}

void MetaDataFilteringPanel::HidePanel() {
  Owner().SetActive(false);
  replacedPage_->SetActive(true);
}

void MetaDataFilteringPanel::OnDoneButtonPressed() {
  HidePanel();
  // The callback is taken out before it runs, so each display leads to one call at most.
  if (const auto onClosed = std::exchange(filteringPanelClosedCallback_, nullptr)) onClosed();
}

void MetaDataFilteringPanel::OnSetAllVisibilityButtonPressed(bool areVisible) {
  for (const auto& category : categories_) category->SetAllStates(areVisible);
}

void MetaDataFilteringPanel::OnInvertVisibilityButtonPressed() {
  for (const auto& category : categories_) category->InvertAllStates();
}

}  // namespace brindlow
