// The culture-aware half of engine/data/Text.h, on ICU.
#include <unicode/coll.h>
#include <unicode/datefmt.h>
#include <unicode/decimfmt.h>
#include <unicode/locid.h>
#include <unicode/numberformatter.h>
#include <unicode/smpdtfmt.h>
#include <unicode/stringpiece.h>

#include "engine/data/DateTime.h"
#include "engine/data/Text.h"

namespace engine {
namespace {

// ICU's formats and collators are costly to make and not safe to share, so each thread keeps its own
// until the culture changes.
struct Culture {
  icu::Locale locale;
  // 0 stands for not chosen yet; Current() then takes the environment's locale.
  uint64_t version = 0;
};

std::mutex cultureMutex;
Culture culture;
std::atomic<uint64_t> cultureVersion{0};

// The environment's locale, but not "C" or "POSIX", which would sort "B" before "a".
icu::Locale EnvironmentLocale() {
  const icu::Locale locale = icu::Locale::getDefault();
  return icu::Locale(locale.getLanguage(), locale.getCountry());
}

// Returns a copy made under the lock, so locale and version belong together and another thread's
// SetCulture can't change them during use.
Culture Current() {
  std::lock_guard lock(cultureMutex);
  if (!culture.version) culture = {EnvironmentLocale(), ++cultureVersion};
  return culture;
}

// Holds one T, made when first asked for, with the culture version it was made for. SetCulture
// doesn't touch it; the raised version makes each thread replace its own T at its next Get.
template <class T>
class PerThread {
 public:
  template <class Make>
  T& Get(Make&& make) {
    if (!value_ || version_ != cultureVersion) {
      const Culture now = Current();
      value_.reset(make(now.locale));
      // The version of the copy used, not cultureVersion, which may have moved on since; the next
      // Get then sees the difference and makes a new one.
      version_ = now.version;
    }
    return *value_;
  }

 private:
  std::unique_ptr<T> value_;
  uint64_t version_ = 0;
};

icu::StringPiece Piece(std::string_view text) {
  return {text.data(), static_cast<int32_t>(text.size())};
}

std::string Plain(icu::UnicodeString text) {
  // Some cultures part numbers and times by narrow blanks, which few fonts have.
  text.findAndReplace(icu::UnicodeString(char16_t(0x202f)), icu::UnicodeString(char16_t(' ')));
  std::string plain;
  text.toUTF8String(plain);
  return plain;
}

// The local date and time as if they were UTC, so that formats show them unchanged.
UDate Reading(const DateTime& time) {
  // UDate counts milliseconds. A local 14:30 is relabelled as 14:30 UTC, and as Utc() sets the
  // formats to GMT, they print 14:30.
  return DateTime(time.Ticks(), DateTime::Zone::Utc).ToUnix() * 1000;
}

std::string Format(icu::DateFormat& format, const DateTime& time) {
  icu::UnicodeString text;
  format.format(Reading(time), text);
  return Plain(text);
}

template <class T>
T* Utc(T* format) {
  // ICU's factories may return null, which passes through for the caller to check.
  if (format) format->setTimeZone(*icu::TimeZone::getGMT());
  return format;
}

// Takes what the format reads off the text's front: ticks of that clock since year 1.
std::optional<int64_t> TakeTicks(icu::DateFormat& format, icu::UnicodeString& text) {
  icu::ParsePosition position;
  // Strict, or ICU would roll a 32nd of a month over into the next one.
  format.setLenient(false);
  const UDate date = format.parse(text, position);
  if (position.getIndex() == 0) return std::nullopt;
  text.remove(0, position.getIndex());
  return DateTime::FromUnix(date / 1000).Ticks();
}

}  // namespace

void SetCulture(std::string_view name) {
  UErrorCode status = U_ZERO_ERROR;
  const icu::Locale locale = icu::Locale::forLanguageTag(Piece(name), status);
  std::lock_guard lock(cultureMutex);
  // A tag that ICU rejects gives the root locale. The version rises under the lock, so Current()
  // never pairs it with the old locale.
  culture = {U_SUCCESS(status) ? locale : icu::Locale::getRoot(), ++cultureVersion};
}

std::string CultureName() {
  const icu::Locale locale = Current().locale;
  // Language and country only, as in de-DE, or de without a country; a script is left out.
  const std::string country = locale.getCountry();
  return locale.getLanguage() + (country.empty() ? "" : "-" + country);
}

int Compare(std::string_view a, std::string_view b) {
  thread_local PerThread<icu::Collator> collators;
  UErrorCode status = U_ZERO_ERROR;
  const icu::Collator& collator =
      collators.Get([&](const icu::Locale& locale) { return icu::Collator::createInstance(locale, status); });
  return collator.compareUTF8(Piece(a), Piece(b), status);
}

bool ContainsIgnoringCase(std::string_view text, std::string_view part) {
  if (part.empty()) return true;
  // Full case folding can change lengths: ß becomes ss, so STRASSE is found in Straße. The search
  // compares code units, so accents count and the culture doesn't.
  return icu::UnicodeString::fromUTF8(Piece(text))
             .foldCase()
             .indexOf(icu::UnicodeString::fromUTF8(Piece(part)).foldCase()) >= 0;
}

namespace {

std::string FormatNumber(double value, const icu::number::Precision& precision, UNumberGroupingStrategy grouping) {
  UErrorCode status = U_ZERO_ERROR;
  // Ties round away from zero, so 2.5 without decimals gives 3, where ICU's default gives 2.
  return Plain(icu::number::NumberFormatter::withLocale(Current().locale)
                   .precision(precision)
                   .grouping(grouping)
                   .roundingMode(UNUM_ROUND_HALFUP)
                   .formatDouble(value, status)
                   .toString(status));
}

}  // namespace

std::string GroupedNumber(double value, int decimals) {
  // Pads with zeros and groups even four digits: 1234.5 with 2 decimals is 1,234.50 in English.
  return FormatNumber(value, icu::number::Precision::fixedFraction(decimals), UNUM_GROUPING_ON_ALIGNED);
}

std::string PlainNumber(double value, int maxDecimals) {
  // No padding and no groups, but still the culture's decimal sign: 1234.50 is 1234.5 in English
  // and 1234,5 in German.
  return FormatNumber(value, icu::number::Precision::maxFraction(maxDecimals), UNUM_GROUPING_OFF);
}

std::optional<double> ParseUserNumber(std::string_view text) {
  thread_local PerThread<icu::NumberFormat> formats;
  UErrorCode status = U_ZERO_ERROR;
  const icu::NumberFormat& format =
      formats.Get([&](const icu::Locale& locale) { return icu::NumberFormat::createInstance(locale, status); });
  const auto wide = icu::UnicodeString::fromUTF8(Piece(Trim(text)));
  icu::Formattable result;
  icu::ParsePosition position;
  format.parse(wide, result, position);
  // The whole text must be a number: for 12 kg in English the parse stops at 2 of 5, which gives
  // none.
  if (wide.isEmpty() || position.getIndex() < wide.length()) return std::nullopt;
  return result.getDouble(status);
}

std::string DateText(const DateTime& time, DateStyle style) {
  using Format = icu::DateFormat;
  constexpr auto kNone = Format::kNone;
  const auto [date, clock] = [&]() -> std::pair<Format::EStyle, Format::EStyle> {
    switch (style) {
      case DateStyle::ShortDate:
        return {Format::kShort, kNone};
      case DateStyle::LongDate:
        return {Format::kFull, kNone};
      case DateStyle::ShortTime:
        return {kNone, Format::kShort};
      case DateStyle::LongTime:
        return {kNone, Format::kMedium};
      case DateStyle::ShortDateTime:
        return {Format::kShort, Format::kShort};
      case DateStyle::LongDateTime:
        return {Format::kFull, Format::kMedium};
    }
    return {Format::kShort, Format::kShort};
  }();
  const std::unique_ptr<Format> format(Utc(Format::createDateTimeInstance(date, clock, Current().locale)));
  // The alias above hides the function Format, hence the qualified name.
  return format ? engine::Format(*format, time) : time.ToText();
}

std::string DateText(const DateTime& time, std::string_view pattern) {
  UErrorCode status = U_ZERO_ERROR;
  icu::SimpleDateFormat format(icu::UnicodeString::fromUTF8(Piece(pattern)), Current().locale, status);
  return U_SUCCESS(status) ? Format(*Utc(&format), time) : time.ToText();
}

std::optional<DateTime> ParseUserDate(std::string_view text) {
  text = Trim(text);
  if (const auto exact = DateTime::Parse(text)) return exact;
  using Format = icu::DateFormat;
  const icu::Locale locale = Current().locale;
  UErrorCode status = U_ZERO_ERROR;
  std::vector<std::unique_ptr<Format>> dates;
  dates.push_back(std::make_unique<icu::SimpleDateFormat>("yyyy-MM-dd", locale, status));
  for (const auto style : {Format::kShort, Format::kMedium, Format::kLong, Format::kFull})
    dates.emplace_back(Format::createDateInstance(style, locale));
  for (const auto& date : dates) {
    // A fresh copy for each format, since TakeTicks eats what it reads. If the rest fits no clock
    // pattern, the next date format has a try.
    auto rest = icu::UnicodeString::fromUTF8(Piece(text));
    const auto day = date ? TakeTicks(*Utc(date.get()), rest) : std::nullopt;
    if (!day) continue;
    while (rest.startsWith(" ") || rest.startsWith(",")) rest.remove(0, 1);
    if (rest.isEmpty()) return DateTime(*day);
    // A pattern counts only if it uses up the rest: for 2:30 PM in English, HH:mm leaves the PM
    // over and h:mm a takes it all.
    for (const char* pattern : {"HH:mm:ss", "HH:mm", "h:mm:ss a", "h:mm a"}) {
      icu::UnicodeString left = rest;
      icu::SimpleDateFormat clock(pattern, locale, status);
      const auto time = TakeTicks(*Utc(&clock), left);
      // A clock parsed alone falls on 1 January 1970; the remainder by a day drops that date and
      // keeps the time.
      if (time && left.isEmpty()) return DateTime(*day + *time % DateTime::kDay);
    }
  }
  return std::nullopt;
}

}  // namespace engine
