/*
 * Shows a pre-order list of elements as a folding tree. Show stores the entries and marks which
 * can unfold, ListUnfoldedEntries picks the visible ones, and the row window asks for rows by
 * their index in that selection.
 */
#include "inspection/pmi/PMIElementList.h"

#include "engine/data/Fields.h"

namespace brindlow {

COMPONENT(PMIElementList, FIELD(rowTemplate_).Required(), FIELD(rowHeight_))

void PMIElementList::Initialise() {
  engine::ScrollView& view = *Owner().Get<engine::ScrollView>();
  rows_.Initialise(this, view, rowTemplate_, rowHeight_, [this](PMIElementRow& row, size_t index) {
    // The callback keeps the index into entries_, because positions in listed_ shift with each
    // fold.
    const size_t entry = listed_[index];
    row.LinkElementRow(entries_[entry], definition_, [this, entry] { ToggleExpansion(entry); });
  });
}

void PMIElementList::Show(std::shared_ptr<PMIElement> definition, std::vector<PMIListEntry> entries) {
  if (!std::exchange(hasInitialised_, true)) Initialise();
  // Rows let go of the old elements before the definition that owns them is replaced.
  for (auto* row : Owner().GetAllBelow<PMIElementRow>(engine::Reach::InactiveToo)) row->UnlinkElementRow();
  definition_ = std::move(definition);
  entries_ = std::move(entries);
  // Written as i + 1 because size() - 1 would wrap around for an empty list.
  for (size_t i = 0; i + 1 < entries_.size(); ++i)
    if (entries_[i + 1].depth > entries_[i].depth) entries_[i].expandState = PMIExpandState::Collapsed;
  ListUnfoldedEntries();
}

void PMIElementList::ToggleExpansion(size_t entry) {
  using enum PMIExpandState;
  PMIExpandState& state = entries_[entry].expandState;
  if (state == None) return;
  state = state == Expanded ? Collapsed : Expanded;
  ListUnfoldedEntries();
}

void PMIElementList::ListUnfoldedEntries() {
  listed_.clear();
  int deepestListed = 0;
  for (size_t i = 0; i < entries_.size(); ++i) {
    const PMIListEntry& entry = entries_[i];
    if (entry.depth > deepestListed) continue;
    listed_.push_back(i);
    // With depths 0, 1, 2, 1 and only the first entry expanded, the limit stays 1, so the entry at
    // depth 2 is passed over and the other three are listed.
    deepestListed = entry.depth + (entry.expandState == PMIExpandState::Expanded);
  }
  rows_.SetCount(listed_.size());
}

}  // namespace brindlow
