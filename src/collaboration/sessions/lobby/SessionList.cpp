/*
 * Spreads a list of sessions over a fixed set of rows, a page at a time. The rows found on waking
 * set the page size; a new list or a turn of the page then refills them through ShowPage. A press
 * on a row is passed on as Selected.
 */
#include "collaboration/sessions/lobby/SessionList.h"

#include "collaboration/sessions/lobby/SessionButtonViewModel.h"
#include "engine/data/Fields.h"
#include "ui/feedback/ButtonBehaviour.h"
#include "ui/lists/RowFilling.h"

namespace brindlow {

COMPONENT(SessionList, FIELD(pageBack_).Required(), FIELD(pageNext_).Required(), FIELD(loadingText_).Required(),
          METHOD(PageBack), METHOD(PageNext))

void SessionList::OnWake() {
  // Inactive rows count too, or the page would come out shorter than the space for it.
  for (SessionButtonViewModel* row : Owner().GetAllBelow<SessionButtonViewModel>(engine::Reach::InactiveToo)) {
    row->OnSelected.Set(this, [this](const SessionData& session) { Selected(session); });
    rows_.emplace_back(row);
  }
  pager_.SetPageSize(static_cast<int>(rows_.size()));
}

void SessionList::ShowLoading() {
  // Show switches the loading text off, so it can be switched on only afterwards.
  Show({});
  loadingText_->SetActive(true);
}

void SessionList::Show(std::vector<SessionData> sessions) {
  loadingText_->SetActive(false);
  sessions_ = std::move(sessions);
  pager_.SetCount(static_cast<int>(sessions_.size()));
  pager_.SetPage(0);
  ShowPage();
}

void SessionList::PageBack() {
  pager_.Previous();
  ShowPage();
}

void SessionList::PageNext() {
  pager_.Next();
  ShowPage();
}

void SessionList::ShowPage() {
  const auto page = pager_.PageOf(sessions_);
  // With 5 rows and 7 sessions, the second page fills rows 0 and 1 and empties rows 2 to 4.
  for (size_t i = 0; i < rows_.size(); ++i) {
    const RowFilling filling(rows_[i]->Owner());
    if (i < page.size())
      rows_[i]->Show(page[i]);
    else
      rows_[i]->Hide();
  }
  pageBack_->SetInteractable(pager_.HasPrevious());
  pageNext_->SetInteractable(pager_.HasNext());
}

}  // namespace brindlow
