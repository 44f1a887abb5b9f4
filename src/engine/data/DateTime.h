#pragma once

#include <compare>
#include <cstdint>
#include <filesystem>
#include <optional>
#include <string>
#include <string_view>

namespace engine {

// A date and time of day exact to 100 ns, together with what is known of its time zone. A new one is
// midnight of 1 January of year 1, zone unknown. One without a zone counts as local time.
class DateTime {
 public:
  static constexpr std::string_view kTextName = "dateTime";  // of a list's items in files
  enum class Zone : uint8_t { Unknown, Utc, Offset };

  static constexpr int64_t kSecond = 10'000'000;  // in ticks
  static constexpr int64_t kDay = 86'400 * kSecond;

  DateTime() = default;
  // `ticks` of 100 ns since year 1 on the clock of the zone; the offset is that clock's lead over UTC.
  explicit DateTime(int64_t ticks, Zone zone = Zone::Unknown, int offsetMinutes = 0);
  DateTime(int year, int month, int day, int hour = 0, int minute = 0, double second = 0, Zone zone = Zone::Unknown);

  static DateTime Now();  // local, with its offset
  static DateTime UtcNow();
  static DateTime FromUnix(double seconds);                        // since 1970, as UTC
  static DateTime FromFile(std::filesystem::file_time_type time);  // as UTC
  std::filesystem::file_time_type ToFile() const;
  double ToUnix() const;

  // "2024-05-31T08:15:30.1234567" with "Z", "+02:00" or nothing; the time may be left out.
  static std::optional<DateTime> Parse(std::string_view text);
  std::string ToText() const;  // as Parse reads it, fraction without trailing zeros

  int64_t Ticks() const { return ticks_; }  // on the clock of its zone
  int64_t UtcTicks() const;
  Zone GetZone() const { return zone_; }
  int OffsetMinutes() const { return offsetMinutes_; }
  DateTime ToUtc() const;
  DateTime ToLocal() const;  // with the offset that holds at that time

  struct Parts {
    int year, month, day, hour, minute, second;
    int ticks;    // of the second
    int weekday;  // 0 is Sunday
  };
  Parts Split() const;

  DateTime operator+(double seconds) const;
  double operator-(const DateTime& other) const;  // seconds

  // By the moment they name, whatever their zones.
  friend std::strong_ordering operator<=>(const DateTime& a, const DateTime& b) {
    if (a.zone_ == b.zone_ && a.offsetMinutes_ == b.offsetMinutes_) return a.ticks_ <=> b.ticks_;
    return a.UtcTicks() <=> b.UtcTicks();
  }
  friend bool operator==(const DateTime& a, const DateTime& b) { return (a <=> b) == 0; }

 private:
  int64_t ticks_ = 0;
  int16_t offsetMinutes_ = 0;
  Zone zone_ = Zone::Unknown;
};

bool FromText(std::string_view text, DateTime& time);
void AppendText(std::string& text, const DateTime& time);

}  // namespace engine
