/*
 * Checks small helpers for lists, key and value texts, enums, sizes, times, names and nested
 * errors, mostly with tables of inputs and the exact results expected. The cases stand alone; the
 * one for sizes and dates sets the culture before it compares any text.
 */
#include <gtest/gtest.h>

#include "engine/data/DateTime.h"
#include "engine/data/Text.h"
#include "shell/Diagnostics.h"
#include "shell/DisplayText.h"
#include "shell/ListExtensions.h"

using namespace brindlow;

namespace {
// Declared out of numeric order, so that the next in the list and the next by number differ.
enum class Weather { Rain = 4, Sun = 1, Snow = 2 };
ENUM_NAMES(Weather, Rain, Sun, Snow)
}  // namespace

TEST(Utilities, RecentlyUsedList) {
  // With room for 3, "d" pushes out the oldest, "a". A value already there moves to the end, and
  // an empty one changes nothing.
  const std::tuple<std::string, std::vector<std::string>> cases[] = {
      {"d", {"b", "c", "d"}}, {"a", {"b", "c", "a"}}, {"c", {"a", "b", "c"}}, {"", {"a", "b", "c"}}};
  for (const auto& [value, expected] : cases) {
    std::vector<std::string> list = {"a", "b", "c"};
    CollectionExtensions::Append(list, value, 3);
    EXPECT_EQ(list, expected) << value;
  }
}

TEST(Utilities, ValuesByKey) {
  // Case and the spaces around = do not count. For a=b=c the value ends at the second =, and an
  // entry without = reads like a missing key.
  const std::vector<std::string> entries = {"Gender = Male", "Body=2", "a=b=c", "bare"};
  const std::pair<std::string, std::string> cases[] = {{"gender", "Male"}, {"Hair", ""}, {"a", "b"}, {"BARE", ""}};
  for (const auto& [key, value] : cases) EXPECT_EQ(StringArrayExtensions::ValueForKey(entries, key), value) << key;
}

TEST(Utilities, NextEnumValueFollowsTheNumbers) {
  EXPECT_EQ(EnumExtensions::NextEnumValue(Weather::Sun), Weather::Snow);
  EXPECT_EQ(EnumExtensions::NextEnumValue(Weather::Rain), Weather::Sun);
  // By number the values run 1, 2, 4. After 4 comes 1 again, and 3, which is no value, also leads
  // to 1 and not to 4.
  EXPECT_EQ(EnumExtensions::NextEnumValue(static_cast<Weather>(3)), Weather::Sun);
}

TEST(Utilities, SizesDatesAndTimes) {
  engine::SetCulture("en-GB");
  // 1536 bytes are 1.5 KB and show as 1, but 1572864 are 1.5 MB and show as 2.
  const std::pair<int64_t, std::string> sizes[] = {
      {0, ""}, {1000, "1,000 bytes"}, {1536, "1 KB"}, {1047552, "1,023 KB"}, {1572864, "2 MB"}, {1073741824, "1 GB"}};
  for (const auto& [bytes, text] : sizes) EXPECT_EQ(LongExtensions::ToSizeString(bytes), text);

  // 59.9996 rounds to 60.000 and carries into the minutes. Minutes run past 60, and a minus sign
  // is dropped.
  const std::pair<double, std::string> times[] = {
      {75.4321, "1:15.432"}, {3700, "61:40.000"}, {59.9996, "1:00.000"}, {-2.5, "0:02.500"}};
  for (const auto& [seconds, text] : times) EXPECT_EQ(VantorHelpers::GetTimeDisplayString(seconds), text);

  const std::pair<int, std::string> days[] = {{1, "May 1st 2024"}, {12, "May 12th 2024"}, {22, "May 22nd 2024"}};
  for (const auto& [day, text] : days) EXPECT_EQ(DateTimeExtensions::ToDateText(engine::DateTime(2024, 5, day)), text);
}

TEST(Utilities, NextFreeName) {
  EXPECT_EQ(VantorHelpers::GetNextAvailableName("Path", {}), "Path 1");
  // The number after the highest is taken, found without regard to case, though 1 is free.
  EXPECT_EQ(VantorHelpers::GetNextAvailableName("Path", std::vector<std::string>{"path 2"}), "Path 3");
}

TEST(Utilities, NestedErrorsTellTheInnermostFirst) {
  try {
    try {
      throw std::runtime_error("C");
    } catch (...) {
      std::throw_with_nested(std::runtime_error("B"));
    }
  } catch (const std::exception& error) {
    EXPECT_EQ(ExceptionExtensions::AllMessages(error), "C|B");
  }
}
