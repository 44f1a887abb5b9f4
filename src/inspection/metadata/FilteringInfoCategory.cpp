/*
 * Keeps, for one category name, which of its fields are shown, and announces changes at two
 * levels. A change to a field raises the field's own event first, and then, if the caller asks for
 * it, makes the category work out its compound state again. The category raises its event only
 * when that state differs from the one last announced.
 */
#include "inspection/metadata/FilteringInfoCategory.h"

#include "engine/core/Log.h"
#include "shell/TrueOrFalse.h"

namespace brindlow {

void FilteringInfoData::SetVisibleState(bool isVisible, bool updateParentCategory) {
  // The new value is stored before the event is raised, so a listener that reads Visible sees it.
  // Setting the same value again ends here without an event.
  if (isVisible == std::exchange(isVisible_, isVisible)) return;
  VisibleStateChanged(isVisible);
  if (updateParentCategory) linkedCategory_.LinkedDataVisibilityChanged();
}

FilteringInfoCategory::FilteringInfoCategory(const ItemCategory& category) : categoryName_(category.name) {
  AddDataToDictionary(category.items);
}

void FilteringInfoCategory::AddDataToDictionary(const std::vector<ItemDataPair>& fields) {
  for (const ItemDataPair& field : fields) {
    // A new name gets a null entry that the next line fills, so names A, B, A give two fields. A
    // known field keeps its setting.
    const FilteringInfoData*& known = fieldsByName_[field.name];
    if (!known) known = fields_.emplace_back(std::make_unique<FilteringInfoData>(field.name, *this)).get();
  }
  LinkedDataVisibilityChanged();
}

bool FilteringInfoCategory::GetItemVisibility(const std::string& fieldName) const {
  const auto found = fieldsByName_.find(fieldName);
  return found == fieldsByName_.end() || found->second->Visible();
}

CategoryVisibilityState FilteringInfoCategory::GetCompoundVisibilityState() const {
  const auto visible = std::ranges::count_if(fields_, [](const auto& field) { return field->Visible(); });
  // Tested first, so a category without fields counts as AllOn.
  if (visible == std::ssize(fields_)) return CategoryVisibilityState::AllOn;
  return visible == 0 ? CategoryVisibilityState::AllOff : CategoryVisibilityState::Mixed;
}

void FilteringInfoCategory::SetAllStates(bool areVisible) {
  engine::Log::Warning("For Category: {}, setting all item data visibility to {}", categoryName_,
                       TrueOrFalse(areVisible));
  // Passing false puts off the compound state until all are set. Otherwise hiding three visible
  // fields would announce Mixed on the way to AllOff.
  for (const auto& field : fields_) field->SetVisibleState(areVisible, false);
  LinkedDataVisibilityChanged();
}

void FilteringInfoCategory::InvertAllStates() {
  engine::Log::Warning("For Category: {}, inverting all item data visibility", categoryName_);
  for (const auto& field : fields_) field->SetVisibleState(!field->Visible(), false);
  LinkedDataVisibilityChanged();
}

void FilteringInfoCategory::LinkedDataVisibilityChanged() {
  const CategoryVisibilityState state = GetCompoundVisibilityState();
  // Inverting a Mixed category leaves it Mixed, so nothing is announced then.
  if (state != std::exchange(compoundVisibilityState_, state)) CompoundVisibilityStateChanged(state);
}

}  // namespace brindlow
