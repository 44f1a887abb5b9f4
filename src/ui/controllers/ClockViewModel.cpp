/*
 * Writes the local date and time into two texts, but only when the minute changes.
 */
#include "ui/controllers/ClockViewModel.h"

#include "engine/data/DateTime.h"
#include "engine/data/Fields.h"
#include "engine/data/Text.h"
#include "engine/ui/UiText.h"

using namespace engine;

namespace brindlow {

COMPONENT(ClockViewModel, FIELD(dateText_).Required(), FIELD(timeText_).Required())

void ClockViewModel::OnUpdate() {
  const int64_t minute = DateTime::UtcNow().Ticks() / (60 * DateTime::kSecond);
  // Checked each update; the initial -1 matches no current minute, so the first update fills the
  // texts.
  if (std::exchange(shownMinute_, minute) == minute) return;
  const DateTime now = DateTime::Now();
  dateText_->SetText(DateText(now, DateStyle::ShortDate));
  timeText_->SetText(DateText(now, DateStyle::ShortTime));
}

}  // namespace brindlow
