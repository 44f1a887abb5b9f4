/*
 * Holds the numbers that make the platform misbehave on request, and the preferences set at run
 * time. One table ties each switch's name to its field by a member pointer, and Set writes through
 * that, so a new switch needs a field and a line in the table. One mutex guards all values and
 * counters. AnswersStarting and FailsNow change what they ask about, so an extra call shifts the
 * later answers.
 */
#include "Switches.h"

#include <charconv>

namespace platform {
namespace {

// The steady clock does not jump when the system's time is set.
long long SteadySeconds() {
  return std::chrono::duration_cast<std::chrono::seconds>(std::chrono::steady_clock::now().time_since_epoch()).count();
}

}  // namespace

const std::vector<Switches::Description>& Switches::All() {
  static const std::vector<Description> kAll{
      {"starting-seconds", "say for N seconds that the platform is still starting", &SwitchValues::startingSeconds},
      {"starting-answers", "say so to the next N connection checks", &SwitchValues::startingAnswers},
      {"delay", "wait N milliseconds before each answer", &SwitchValues::delay},
      {"hold", "1: keep all answers back until it is 0 again", &SwitchValues::hold},
      {"fail-every", "refuse every N-th request", &SwitchValues::failEvery},
      {"fail-status", "the status of such a refusal (500)", &SwitchValues::failStatus},
      {"fail-silently", "1: refuse without a text", &SwitchValues::failSilently},
      {"cut-after", "break off each reply to a GET after N bytes", &SwitchValues::cutAfter},
      {"old-folders", "1: list the folders in the old form", &SwitchValues::oldFolders},
      {"silent-sessions", "1: start sessions on a port where nothing answers", &SwitchValues::silentSessions},
      {"session-seconds", "sign-ins expire after N seconds (43200)", &SwitchValues::sessionSeconds},
  };
  return kAll;
}

// Returns a copy, so one caller works with values that belong together even if a switch changes
// meanwhile.
SwitchValues Switches::Values() const {
  const std::lock_guard guard(mutex_);
  return values_;
}

bool Switches::Set(std::string_view name, std::string_view value) {
  int number = -1;
  const auto [end, error] = std::from_chars(value.data(), value.data() + value.size(), number);
  const auto found = std::ranges::find_if(All(), [&](const Description& known) { return known.name == name; });
  // The number must take up the whole text: "5x", "+5" and an empty text are refused, as is a
  // number too large for int.
  if (found == All().end() || error != std::errc() || end != value.data() + value.size() || number < 0) return false;

  const std::lock_guard guard(mutex_);
  values_.*found->value = number;
  // Set to 30 at second 100, it lasts until second 130; set to 0, it ends at once.
  if (found->value == &SwitchValues::startingSeconds) startingUntil_ = SteadySeconds() + number;
  // Counting starts afresh, so with 3 the third request from now is the first one refused.
  if (found->value == &SwitchValues::failEvery) requests_ = 0;
  return true;
}

void Switches::SetPreference(std::string name, std::string value) {
  const std::lock_guard guard(mutex_);
  preferences_[std::move(name)] = std::move(value);
}

std::map<std::string, std::string> Switches::Preferences() const {
  const std::lock_guard guard(mutex_);
  return preferences_;
}

bool Switches::AnswersStarting() {
  const std::lock_guard guard(mutex_);
  // Asked before the count goes down: with 2, the next two checks are told so and the third is
  // not, unless the seconds still run.
  const bool isStarting = IsStartingLocked();
  if (values_.startingAnswers > 0) --values_.startingAnswers;
  return isStarting;
}

bool Switches::IsStarting() const {
  const std::lock_guard guard(mutex_);
  return IsStartingLocked();
}

// Callers hold the mutex already; locking it again here would hang.
bool Switches::IsStartingLocked() const {
  return values_.startingAnswers > 0 || SteadySeconds() < startingUntil_;
}

bool Switches::FailsNow() {
  const std::lock_guard guard(mutex_);
  // With 3 this holds for requests 3, 6 and 9. While the switch is 0, requests are not counted.
  return values_.failEvery > 0 && ++requests_ % values_.failEvery == 0;
}

}  // namespace platform
