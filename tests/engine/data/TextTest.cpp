/*
 * Checks the conversions between values and text in two groups. The first uses fixed forms for
 * files, where a value must come back unchanged and anything but a whole, valid text gives no
 * value. The second uses the forms of the current culture, which SetCulture switches for the calls
 * after it, so the order of those calls matters.
 */
#include "engine/data/Text.h"

#include <gmock/gmock.h>
#include <gtest/gtest.h>

#include "engine/data/DateTime.h"
#include "engine/data/Guid.h"
#include "engine/math/AnimationCurve.h"
#include "engine/math/Gradient.h"

namespace {

using namespace engine;
using testing::ElementsAre;

TEST(InvariantText, NumbersReadBackToTheSameValue) {
  // The list reaches from near the largest float to 1e-45f, the smallest above zero. 123456789.0f
  // is stored as 123456792, and it is that stored value which must return.
  for (const float value : {0.1f, -1.5f, 1e-7f, 123456789.0f, 3e38f, 1e-45f})
    EXPECT_EQ(ParseFloat(NumberText(value)), value);
  EXPECT_EQ(NumberText(100000.0f), "100000");
  EXPECT_EQ(NumberText(0.1f), "0.1");
  EXPECT_EQ(NumberText(-std::numeric_limits<double>::infinity()), "-INF");
}

TEST(InvariantText, OnlyWholeTextsAreNumbers) {
  EXPECT_EQ(ParseFloat(" +2.5e1\n"), 25.0f);
  // A number too small for a float becomes 0, whereas 1e39, too large for one, is refused below.
  EXPECT_EQ(ParseFloat("1e-60"), 0.0f);
  EXPECT_EQ(ParseInt("+12"), 12);
  for (const char* text : {"", " ", "1,5", "1e39", "inf", "nan", "-", "+-1", "1 2", "0x10"})
    EXPECT_FALSE(ParseFloat(text)) << text;
  // 2147483648 is one more than the largest int, so overflow gives no value instead of wrapping
  // round.
  for (const char* text : {"", "1.0", "2147483648", "--1"}) EXPECT_FALSE(ParseInt(text)) << text;
}

TEST(InvariantText, Base64) {
  for (const char* text : {"", "a", "ab", "abc", "abcd"}) EXPECT_EQ(ParseBase64(Base64(text)), text);
  // Spaces and line breaks between the characters are skipped, which leaves YWI=.
  EXPECT_EQ(ParseBase64("Y W\nI="), "ab");
  // Missing padding, padding in the middle and text after the padding are refused as well as
  // foreign characters.
  for (const char* text : {"A", "AB", "ABC", "=", "AB=C", "AB==AB==", "A.BC"}) EXPECT_FALSE(ParseBase64(text)) << text;
}

TEST(InvariantText, CaseOfAllScripts) {
  EXPECT_TRUE(EqualIgnoringCase("ÄPFEL Ω", "äpfel ω"));
  EXPECT_FALSE(EqualIgnoringCase("Apfel", "äpfel"));
  EXPECT_EQ(ToLower("ÄB"), "äb");
}

TEST(InvariantText, DatesKeepTicksAndZone) {
  // The fraction keeps its own length: seven digits stay seven, and .9 is not filled up with
  // zeros.
  for (const char* text : {"2024-05-31T08:15:30.1234567Z", "2024-02-29T00:00:00+05:30", "0001-01-01T00:00:00",
                           "1969-12-31T23:59:59.9-03:00"})
    EXPECT_EQ(DateTime::Parse(text)->ToText(), text);
  // 2023 is no leap year, so its February 29 is refused rather than moved to March 1.
  for (const char* text :
       {"", "2023-02-29T00:00:00", "2024-05-31 08:15:30", "2024-05-31T24:15:30", "2024-05-31T08:15:30.",
        "2024-05-31T08:15:30ZZ", "24-05-31", "-024-05-31", "2024-05-31T08:15:30+0200"})
    EXPECT_FALSE(DateTime::Parse(text)) << text;
  // Equality compares the moment and not the written zone: 10:00 at +02:00 is 08:00 in UTC.
  EXPECT_EQ(*DateTime::Parse("2024-05-31T10:00:00+02:00"), *DateTime::Parse("2024-05-31T08:00:00Z"));
  const DateTime now = DateTime::Now();
  EXPECT_EQ(DateTime::FromFile(now.ToFile()), now);
  // Dates far from today must still keep their order as file times.
  EXPECT_LT(DateTime().ToFile(), now.ToFile());
  EXPECT_GT(DateTime(9999, 1, 1).ToFile(), now.ToFile());
}

TEST(InvariantText, Guids) {
  const Guid guid = Guid::New();
  EXPECT_NE(guid, Guid::New());
  EXPECT_EQ(Guid::Parse(guid.ToText()), guid);
  EXPECT_EQ(Guid::Parse("3F2504E04F8911D39A0C0305E82C3301")->ToText(), "3f2504e0-4f89-11d3-9a0c-0305e82c3301");
  // The last text opens with a brace and closes with a parenthesis; the brackets have to match.
  for (const char* text : {"", "3f2504e0-4f89-11d3-9a0c-0305e82c330", "3f2504e0-4f89-11d3-9a0c-0305e82c330g",
                           "{3f2504e0-4f89-11d3-9a0c-0305e82c3301)"})
    EXPECT_FALSE(Guid::Parse(text)) << text;
}

TEST(InvariantText, CurvesAndGradients) {
  AnimationCurve curve;
  // A key is a time, a value and up to two tangents. Left out, they are worked out: the first key
  // rises by 1 in 0.5, giving 2, and the peak between two equal values gets 0. A single tangent,
  // as in the last key, serves both sides.
  ASSERT_TRUE(FromText("0 0; 0.5 1; 1 0 INF", curve));
  EXPECT_EQ(curve.At(0.5f), 1);
  EXPECT_EQ(curve.keys[1].out, 0);
  EXPECT_EQ(curve.keys[0].out, 2);
  std::string text;
  AppendText(text, curve);
  EXPECT_EQ(text, "0 0 2 2; 0.5 1 0 0; 1 0 INF INF");
  // These fail for too few numbers, too many, times that run backwards, and letters.
  for (const char* wrong : {"1", "0 0 0 0 0", "1 0; 0 1", "a b"}) EXPECT_FALSE(FromText(wrong, curve)) << wrong;

  Gradient gradient;
  ASSERT_TRUE(FromText("0 #ff0000; 1 0 0 1 0.5", gradient));
  // Alpha is mixed like the colours: a hex colour without alpha has 1, and halfway to 0.5 that
  // gives 0.75.
  EXPECT_EQ(gradient.At(0.5f), (Color{0.5f, 0, 0.5f, 0.75f}));
  AppendText(text = "", gradient);
  EXPECT_EQ(text, "0 1 0 0 1; 1 0 0 1 0.5");
  EXPECT_FALSE(FromText("#ff0000", gradient));
}

TEST(CultureText, FollowsTheCulture) {
  const DateTime time(2024, 5, 3, 14, 5, 6);
  SetCulture("en-US");
  EXPECT_EQ(GroupedNumber(1234567.5), "1,234,568");
  EXPECT_EQ(DateText(time, DateStyle::ShortTime), "2:05 PM");
  EXPECT_EQ(DateText(time, "ddMMMyy-HHmmss"), "03May24-140506");
  EXPECT_EQ(ParseUserNumber("1,234.5"), 1234.5);
  SetCulture("de-DE");
  EXPECT_EQ(GroupedNumber(-1234.565, 2), "-1.234,57");
  // The 3 is the highest number of decimals, not a fixed one, so no zeros are added; thousands are
  // not grouped either.
  EXPECT_EQ(PlainNumber(1234.5, 3), "1234,5");
  EXPECT_EQ(DateText(time, DateStyle::ShortDateTime), "03.05.24, 14:05");
  EXPECT_EQ(DateText(time, "MMMM"), "Mai");
  EXPECT_EQ(ParseUserNumber("1.234,5"), 1234.5);
  EXPECT_FALSE(ParseUserNumber("12 cm"));
  EXPECT_EQ(ParseUserDate("03.05.2024 14:05"), DateTime(2024, 5, 3, 14, 5));
  EXPECT_EQ(ParseUserDate("2024-05-03 14:05:06"), time);
  EXPECT_FALSE(ParseUserDate("soon"));
  EXPECT_EQ(CultureName(), "de-DE");
  // The culture outlasts this test, so later ones are left with en-US.
  SetCulture("en-US");
}

TEST(CultureText, SortsNamesForPeople) {
  std::vector<std::string> names{"Zoo", "apple", "Éclair", "Banana", "egg"};
  // Sorting by bytes would put "Banana" before "apple" and "Éclair" last. Here case does not
  // separate the names and É sorts as an e, so "Éclair" precedes "egg" because c comes before g.
  std::ranges::sort(names, [](const auto& a, const auto& b) { return Compare(a, b) < 0; });
  EXPECT_THAT(names, ElementsAre("apple", "Banana", "Éclair", "egg", "Zoo"));
  EXPECT_TRUE(ContainsIgnoringCase("Große Pumpe", "PUMP"));
  EXPECT_FALSE(ContainsIgnoringCase("Pumpe", "x"));
}

}  // namespace
