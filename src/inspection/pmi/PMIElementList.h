#pragma once

#include <memory>
#include <vector>

#include "inspection/pmi/PMIElementRow.h"
#include "ui/lists/RowWindow.h"

namespace brindlow {

// A tree of PMI elements that folds and scrolls. Only the rows in view exist. Its object also has a WindowedList.
class PMIElementList : public engine::Component {
  RECORD(PMIElementList);

  // The entries are in pre-order, and start collapsed.
  void Show(std::shared_ptr<PMIElement> definition, std::vector<PMIListEntry> entries);
  void Clear() { Show(nullptr, {}); }

 private:
  void Initialise();
  void ToggleExpansion(size_t entry);
  void ListUnfoldedEntries();

  std::shared_ptr<engine::Template> rowTemplate_;
  float rowHeight_ = 76;
  RowWindow<PMIElementRow> rows_;
  bool hasInitialised_ = false;
  std::shared_ptr<PMIElement> definition_;
  std::vector<PMIListEntry> entries_;
  std::vector<size_t> listed_;  // the entries without a collapsed ancestor
};

}  // namespace brindlow
