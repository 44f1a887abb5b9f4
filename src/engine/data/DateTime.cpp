/*
 * Converts moments between ticks of 100 ns, calendar parts, Unix times, file times and texts. A
 * value keeps its ticks on the clock of its own zone; conversions and differences that need the
 * moment itself go through UtcTicks, which subtracts a known offset or asks the system's time zone
 * when the zone is unknown. DayTicks leads from the calendar to ticks and Split leads back; Parse
 * and AppendText build on these two.
 */
#include "engine/data/DateTime.h"

#include <algorithm>
#include <charconv>
#include <ctime>

namespace engine {
namespace {

using std::chrono::days;
using std::chrono::sys_days;
using std::chrono::year_month_day;

// 1969 years of 365 days are 718'685, and their 477 leap days (492 - 19 + 4) make 719'162.
constexpr int64_t kUnixTicks = 719'162 * DateTime::kDay;  // from year 1 to 1970

int64_t DayTicks(int year, int month, int day) {
  const year_month_day date{std::chrono::year(year), std::chrono::month(month), std::chrono::day(day)};
  return sys_days(date).time_since_epoch().count() * DateTime::kDay + kUnixTicks;
}

// Rounds down where plain division rounds towards zero: -7 by 2 gives -4, not -3. Moments before
// 1970 or year 1 need this; `by` must be positive.
int64_t FloorDivide(int64_t value, int64_t by) {
  return value / by - (value % by < 0);
}

// Minutes by which local time leads UTC at that moment.
int LocalOffset(int64_t utcTicks) {
  const time_t seconds = FloorDivide(utcTicks - kUnixTicks, DateTime::kSecond);
  tm local{};
  return localtime_r(&seconds, &local) ? static_cast<int>(local.tm_gmtoff / 60) : 0;
}

int64_t LocalToUtc(int64_t ticks) {
  // Exact except near a daylight-saving change, which the second step corrects.
  const int64_t guess = ticks - LocalOffset(ticks) * 60 * DateTime::kSecond;
  // Say the offset goes from +1 to +2 hours at 01:00 UTC. Local 01:30, taken as UTC, finds +2 and
  // gives the guess 23:30; there the offset is +1, so the result is 00:30 UTC.
  return ticks - LocalOffset(guess) * 60 * DateTime::kSecond;
}

// Takes the parts of a date text one after the other.
class Scanner {
 public:
  explicit Scanner(std::string_view text) : rest_(text) {}
  bool IsDone() const { return rest_.empty(); }
  bool Skip(char c) {
    if (!rest_.starts_with(c)) return false;
    rest_.remove_prefix(1);
    return true;
  }
  // Exactly that many digits, from least to most.
  bool Number(int digits, int least, int most, int& value) {
    if (rest_.size() < static_cast<size_t>(digits)) return false;
    const char* end = rest_.data() + digits;
    // from_chars would take a minus sign as one of the characters, and it stops early at a
    // non-digit, which the comparison with `end` catches.
    if (*rest_.data() == '-' || std::from_chars(rest_.data(), end, value).ptr != end) return false;
    rest_.remove_prefix(digits);
    return value >= least && value <= most;
  }
  // Digits after the point as ticks; those beyond 100 ns are cut.
  bool Fraction(int& ticks) {
    ticks = 0;
    int scale = static_cast<int>(DateTime::kSecond);
    size_t count = 0;
    // The first digit weighs 1'000'000 ticks and the seventh 1; after that the scale is 0, so
    // further digits are consumed but add nothing. "25" gives 2'500'000.
    for (; count < rest_.size() && rest_[count] >= '0' && rest_[count] <= '9'; ++count)
      ticks += (rest_[count] - '0') * (scale /= 10);
    rest_.remove_prefix(count);
    return count > 0;
  }

 private:
  std::string_view rest_;
};

}  // namespace

DateTime::DateTime(int64_t ticks, Zone zone, int offsetMinutes)
    : ticks_(ticks), offsetMinutes_(static_cast<int16_t>(zone == Zone::Offset ? offsetMinutes : 0)), zone_(zone) {}

DateTime::DateTime(int year, int month, int day, int hour, int minute, double second, Zone zone)
    : DateTime(DayTicks(year, month, day) + (hour * 60 + minute) * 60 * kSecond +
                   std::llround(second * static_cast<double>(kSecond)),
               zone) {
  // The caller gives no offset here, so it is the system's for that local time; the ticks stay the
  // same.
  if (zone == Zone::Offset) *this = DateTime(ticks_, zone, LocalOffset(LocalToUtc(ticks_)));
}

DateTime DateTime::Now() {
  return UtcNow().ToLocal();
}

DateTime DateTime::UtcNow() {
  const auto now = std::chrono::system_clock::now().time_since_epoch();
  return DateTime(std::chrono::duration_cast<std::chrono::nanoseconds>(now).count() / 100 + kUnixTicks, Zone::Utc);
}

DateTime DateTime::FromUnix(double seconds) {
  return DateTime(std::llround(seconds * static_cast<double>(kSecond)) + kUnixTicks, Zone::Utc);
}

double DateTime::ToUnix() const {
  return static_cast<double>(UtcTicks() - kUnixTicks) / static_cast<double>(kSecond);
}

DateTime DateTime::FromFile(std::filesystem::file_time_type time) {
  const auto since = std::chrono::file_clock::to_sys(time).time_since_epoch();
  const int64_t nanoseconds = std::chrono::duration_cast<std::chrono::nanoseconds>(since).count();
  return DateTime(FloorDivide(nanoseconds, 100) + kUnixTicks, Zone::Utc);
}

std::filesystem::file_time_type DateTime::ToFile() const {
  using namespace std::chrono;
  // File times span the years 1882 to 2262 only; others become the nearest of these.
  const int64_t earliest = file_clock::to_sys(std::filesystem::file_time_type::min()).time_since_epoch().count();
  const int64_t latest = nanoseconds::max().count();
  // Limits the ticks before they are multiplied by 100, which could overflow otherwise. Both
  // bounds are cut towards zero and so stay inside the range.
  const int64_t ticks = std::clamp(UtcTicks() - kUnixTicks, earliest / 100, latest / 100);
  return file_clock::from_sys(sys_time<nanoseconds>(nanoseconds(ticks * 100)));
}

std::optional<DateTime> DateTime::Parse(std::string_view text) {
  Scanner scan(text);
  int year, month, day;
  // The ranges alone would let "2023-02-29" through; ok() checks the day against its month and
  // year.
  if (!scan.Number(4, 1, 9999, year) || !scan.Skip('-') || !scan.Number(2, 1, 12, month) || !scan.Skip('-') ||
      !scan.Number(2, 1, 31, day) ||
      !year_month_day{std::chrono::year(year), std::chrono::month(month), std::chrono::day(day)}.ok())
    return std::nullopt;
  int hour = 0, minute = 0, second = 0, fraction = 0;
  // Without a "T" the time stays midnight, and a zone may still follow the date directly, as in
  // "2024-05-31Z".
  if (scan.Skip('T')) {
    if (!scan.Number(2, 0, 23, hour) || !scan.Skip(':') || !scan.Number(2, 0, 59, minute) || !scan.Skip(':') ||
        !scan.Number(2, 0, 59, second))
      return std::nullopt;
    if (scan.Skip('.') && !scan.Fraction(fraction)) return std::nullopt;
  }
  const int64_t ticks = DayTicks(year, month, day) + ((hour * 60 + minute) * 60 + second) * kSecond + fraction;
  if (scan.IsDone()) return DateTime(ticks);
  if (scan.Skip('Z')) return scan.IsDone() ? std::optional(DateTime(ticks, Zone::Utc)) : std::nullopt;
  const bool behind = scan.Skip('-');
  if (!behind && !scan.Skip('+')) return std::nullopt;
  int offsetHours, offsetMinutes;
  if (!scan.Number(2, 0, 14, offsetHours) || !scan.Skip(':') || !scan.Number(2, 0, 59, offsetMinutes) || !scan.IsDone())
    return std::nullopt;
  const int offset = offsetHours * 60 + offsetMinutes;
  // The sign applies to hours and minutes together: "-03:30" is -210. The ticks remain on the
  // text's own clock until UtcTicks takes the offset off.
  return DateTime(ticks, Zone::Offset, behind ? -offset : offset);
}

std::string DateTime::ToText() const {
  std::string text;
  AppendText(text, *this);
  return text;
}

int64_t DateTime::UtcTicks() const {
  switch (zone_) {
    case Zone::Utc:
      return ticks_;
    case Zone::Offset:
      return ticks_ - offsetMinutes_ * 60 * kSecond;
    case Zone::Unknown:
      break;
  }
  // The result depends on the system's time zone, and so do comparisons of such a value with one
  // that has a zone.
  return LocalToUtc(ticks_);
}

DateTime DateTime::ToUtc() const {
  return DateTime(UtcTicks(), Zone::Utc);
}

DateTime DateTime::ToLocal() const {
  const int64_t utc = UtcTicks();
  const int offset = LocalOffset(utc);
  return DateTime(utc + offset * 60 * kSecond, Zone::Offset, offset);
}

DateTime::Parts DateTime::Split() const {
  // Rounding down keeps the time of day from 0 up to a day: tick -1 falls on day -1 at 23:59:59,
  // with 9'999'999 ticks.
  const int64_t day = FloorDivide(ticks_, kDay);
  const int64_t ofDay = ticks_ - day * kDay;
  const sys_days date{days(day - kUnixTicks / kDay)};
  const year_month_day parts(date);
  const int seconds = static_cast<int>(ofDay / kSecond);
  return {.year = static_cast<int>(parts.year()),
          .month = static_cast<int>(static_cast<unsigned>(parts.month())),
          .day = static_cast<int>(static_cast<unsigned>(parts.day())),
          .hour = seconds / 3600,
          .minute = seconds / 60 % 60,
          .second = seconds % 60,
          .ticks = static_cast<int>(ofDay % kSecond),
          .weekday = static_cast<int>(std::chrono::weekday(date).c_encoding())};
}

// The offset is carried over even across a daylight-saving change; ToLocal finds the one that
// holds at the new moment.
DateTime DateTime::operator+(double seconds) const {
  return DateTime(ticks_ + std::llround(seconds * static_cast<double>(kSecond)), zone_, offsetMinutes_);
}

double DateTime::operator-(const DateTime& other) const {
  return static_cast<double>(UtcTicks() - other.UtcTicks()) / static_cast<double>(kSecond);
}

bool FromText(std::string_view text, DateTime& time) {
  const auto parsed = DateTime::Parse(text);
  if (parsed) time = *parsed;
  return parsed.has_value();
}

void AppendText(std::string& text, const DateTime& time) {
  const DateTime::Parts parts = time.Split();
  fmt::format_to(std::back_inserter(text), "{:04}-{:02}-{:02}T{:02}:{:02}:{:02}", parts.year, parts.month, parts.day,
                 parts.hour, parts.minute, parts.second);
  if (parts.ticks) {
    // Seven digits keep the places right: 2'500'000 ticks become ".2500000", then ".25". The ticks
    // aren't 0 here, so the trimming stops before the point.
    fmt::format_to(std::back_inserter(text), ".{:07}", parts.ticks);
    while (text.ends_with('0')) text.pop_back();
  }
  if (time.GetZone() == DateTime::Zone::Utc) text += 'Z';
  if (time.GetZone() == DateTime::Zone::Offset) {
    // The sign is written separately because -30 / 60 is 0, which would lose the minus of
    // "-00:30".
    const int offset = std::abs(time.OffsetMinutes());
    fmt::format_to(std::back_inserter(text), "{}{:02}:{:02}", time.OffsetMinutes() < 0 ? '-' : '+', offset / 60,
                   offset % 60);
  }
}

}  // namespace engine
