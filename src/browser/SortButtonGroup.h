#pragma once

#include <array>

#include "engine/core/Event.h"
#include "ui/lists/SortButton.h"
#include "web/records/ModelListingSelectable.h"

namespace brindlow {

// The buttons that sort one list by name, date or size. One of them is selected; pressed again, it turns the order.
class SortButtonGroup : public engine::Component {
  RECORD(SortButtonGroup);

 public:
  engine::Event<> Changed;  // by a press

  brindlow::SortType SortType() const { return sortType_; }
  // Without dates the date button is hidden, and the name button is shown selected in its place.
  void SetHasDates(bool hasDates);

  void OnSortNameButtonPressed() { Press(0); }
  void OnSortDateButtonPressed() { Press(1); }
  void OnSortSizeButtonPressed() { Press(2); }

 protected:
  void OnWake() override { SetHasDates(hasDates_); }

 private:
  // In the order of SortType, which has an ascending and a descending value for each.
  std::array<SortButton*, 3> Buttons() const { return {sortNameButton_, sortDateButton_, sortSizeButton_}; }
  void Press(int key);

  engine::Ref<SortButton> sortNameButton_, sortDateButton_, sortSizeButton_;  // the last may be none
  brindlow::SortType sortType_ = brindlow::SortType::NameAsc;
  bool hasDates_ = true;
};

}  // namespace brindlow
