#pragma once

#include <functional>

#include "inspection/metadata/CategoryRows.h"
#include "inspection/metadata/FilteringRows.h"

namespace brindlow {

// Lets the user choose which fields the metadata panel lists. A field stays hidden for every part of the model.
class MetaDataFilteringPanel : public engine::Component {
  RECORD(MetaDataFilteringPanel);

  void AddNewItemDataToFilteringDictionary(const ItemData& record);
  ItemData GetFilteredItemData(const ItemData& record) const;  // keeps categories whose fields are all hidden
  void ClearFilteringDictionary();

  void DisplayPanel(std::function<void()> onClosed);
  void HidePanel();  // without calling back
  void OnDoneButtonPressed();
  void OnSetAllVisibilityButtonPressed(bool areVisible);
  void OnInvertVisibilityButtonPressed();

 private:
  FilteringInfoCategory* Find(const std::string& categoryName) const;

  engine::Ref<engine::SceneObject> rowParent_;
  engine::Ref<engine::SceneObject> replacedPage_;  // hidden while the filter shows
  std::shared_ptr<engine::Template> categoryRowTemplate_, dataRowTemplate_;
  std::vector<std::shared_ptr<FilteringInfoCategory>> categories_;  // in the order first met
  CategoryRows<FilteringRowCategory, FilteringRowData> rows_;
  std::function<void()> filteringPanelClosedCallback_;
};

}  // namespace brindlow
