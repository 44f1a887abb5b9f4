/*
 * Shows a list of texts on a fixed set of buttons, one page at a time. The container's child count
 * is the page size. Changes of items or page end in RefreshPage, which rewrites the buttons from
 * items_ and page_.
 */
#include "ui/lists/PagedSelectionBehaviour.h"

#include "engine/data/Fields.h"
#include "engine/ui/UiText.h"
#include "ui/feedback/ButtonBehaviour.h"

using namespace engine;

namespace brindlow {

COMPONENT(PagedSelectionBehaviour, FIELD(itemContainer_).Required(), FIELD(previousPage_).Required(),
          FIELD(nextPage_).Required(), FIELD(pageText_).Required(), FIELD(items_), METHOD(AddItem), METHOD(PageBack),
          METHOD(PageNext), METHOD(ItemSelected))

void PagedSelectionBehaviour::OnStart() {
  ReadButtons();
  RefreshPage();
}

void PagedSelectionBehaviour::ReadButtons() {
  itemsPerPage_ = itemContainer_->ChildCount();
  buttons_.assign(itemContainer_->Children().begin(), itemContainer_->Children().end());
  labels_.clear();
  // Inactive ones are needed too, since RefreshPage switches off the buttons past the end of the
  // list.
  for (const SceneObject* button : buttons_) labels_.emplace_back(button->GetBelow<UiText>(Reach::InactiveToo));
}

void PagedSelectionBehaviour::SetItems(std::vector<std::string> items, std::function<void(int)> onSelect) {
  ReadButtons();
  items_ = std::move(items);
  onSelect_ = std::move(onSelect);
  RefreshPage();
}

void PagedSelectionBehaviour::AddItem(std::string item) {
  // Still -1 when an item is added before OnStart has read the buttons.
  if (itemsPerPage_ < 0) ReadButtons();
  items_.push_back(std::move(item));
  RefreshPage();
}

void PagedSelectionBehaviour::PageBack() {
  --page_;
  RefreshPage();
}

void PagedSelectionBehaviour::PageNext() {
  ++page_;
  RefreshPage();
}

void PagedSelectionBehaviour::ItemSelected(int buttonNumber) {
  // A copy, so that a callback which calls SetItems does not replace the function while it runs.
  const std::function<void(int)> action = onSelect_;
  if (action) action(buttonNumber + itemsPerPage_ * page_);
}

void PagedSelectionBehaviour::RefreshPage() {
  const int count = static_cast<int>(items_.size());
  // Rounds up: 7 items at 3 a page make 3 pages, and the last has 1 remaining, so one button stays
  // on.
  const int pages = itemsPerPage_ > 0 ? (count + itemsPerPage_ - 1) / itemsPerPage_ : 0;
  const int first = itemsPerPage_ * page_;
  const int remaining = count - first;
  for (int i = 0; i < itemsPerPage_; ++i) {
    buttons_[i]->SetActive(i < remaining);
    if (i < remaining) labels_[i]->SetText(items_[first + i]);
  }
  pageText_->SetText(pages < 1 ? "" : fmt::format("Page: {} of {}", page_ + 1, pages));
  previousPage_->SetInteractable(page_ > 0);
  nextPage_->SetInteractable(remaining > itemsPerPage_);
}

}  // namespace brindlow
