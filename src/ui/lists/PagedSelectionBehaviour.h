#pragma once

#include <functional>
#include <string>
#include <vector>

#include "engine/core/Component.h"
#include "engine/core/SceneObject.h"
#include "engine/data/Record.h"

namespace engine {
class UiText;
}

namespace brindlow {

class ButtonBehaviour;

// A list of texts in pages, one of which is chosen.
class PagedSelectionBehaviour : public engine::Component {
  RECORD(PagedSelectionBehaviour);

 public:
  // `onSelect` takes the item's index. The page stays the same, even where it is empty then.
  void SetItems(std::vector<std::string> items, std::function<void(int)> onSelect);
  void AddItem(std::string item);

  // Its buttons.
  void PageBack();
  void PageNext();
  void ItemSelected(int buttonNumber);

 protected:
  void OnStart() override;

 private:
  void ReadButtons();
  void RefreshPage();

  engine::Ref<engine::SceneObject> itemContainer_;  // its children are the buttons
  engine::Ref<ButtonBehaviour> previousPage_, nextPage_;
  engine::Ref<engine::UiText> pageText_;
  int itemsPerPage_ = -1;
  int page_ = 0;  // from 0
  std::vector<engine::Ref<engine::SceneObject>> buttons_;
  std::vector<engine::Ref<engine::UiText>> labels_;
  std::vector<std::string> items_;
  std::function<void(int)> onSelect_;
};

}  // namespace brindlow
