// The two kinds of row of the metadata panel.
#pragma once

#include "engine/ui/UiText.h"
#include "inspection/metadata/StripedRow.h"

namespace brindlow {

class CategoryPanelViewModel : public engine::Component {
  RECORD(CategoryPanelViewModel);

  void SetCategoryName(const std::string& name) { nameText_->SetText(name); }
  void EnableAllRowsHiddenMessage(bool areAllHidden) { allHiddenMessage_->SetActive(areAllHidden); }

 private:
  engine::Ref<engine::UiText> nameText_;
  engine::Ref<engine::SceneObject> allHiddenMessage_;  // separate, because names are shown without formatting tags
};

class ItemPanelViewModel : public StripedRow {
  RECORD(ItemPanelViewModel);

  void SetData(const std::string& name, const std::string& value);

 private:
  engine::Ref<engine::UiText> nameText_, valueText_;
};

}  // namespace brindlow
