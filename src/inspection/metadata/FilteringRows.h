// The two kinds of row of the metadata filter. Each keeps its entry alive until it is given another.
#pragma once

#include "engine/ui/UiText.h"
#include "inspection/metadata/FilteringInfoCategory.h"
#include "inspection/metadata/StripedRow.h"

namespace brindlow {

class FilteringRowCategory : public engine::Component {
  RECORD(FilteringRowCategory);

  void Initialise(std::shared_ptr<FilteringInfoCategory> category);
  void OnRowButtonPressed();  // hides all its fields, or shows them if all are hidden

 private:
  void SetVisibilityState(CategoryVisibilityState state);

  engine::Ref<engine::UiText> dataText_;
  engine::Ref<engine::UiImage> toggleOnImage_;
  std::shared_ptr<engine::Sprite> allOnSprite_, allOffSprite_, mixedSprite_;
  std::shared_ptr<FilteringInfoCategory> linkedFilteringCategory_;
};

class FilteringRowData : public StripedRow {
  RECORD(FilteringRowData);

  void Initialise(std::shared_ptr<FilteringInfoData> entry);
  void OnRowButtonPressed();

 private:
  void SetVisibilityState(bool isVisible);

  engine::Ref<engine::UiText> dataText_;
  engine::Ref<engine::SceneObject> toggleOnImage_;
  std::shared_ptr<FilteringInfoData> linkedData_;
};

}  // namespace brindlow
