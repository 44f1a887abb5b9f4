/*
 * Tests the reader of PTS text files on strings held in memory. Small helpers build the text, run
 * the reader and turn its blocks of points into a short description or a list of x values that can
 * be compared at a glance. The cases cover the header, the forms of a line, sampling, line ends at
 * batch borders and the splitting into blocks.
 */
#include "scenes/pointclouds/PtsFile.h"

#include <sstream>

#include <fmt/format.h>
#include <gmock/gmock.h>

using namespace brindlow;
using namespace engine;

namespace {

// Empty when the header is invalid; a valid header without usable lines gives a result with no
// points instead.
std::optional<std::vector<MeshData>> Read(const std::string& text, const PtsFile::Options& options = {}) {
  std::istringstream file(text);
  PtsFile::Progress progress;
  return PtsFile::Read(file, options, progress);
}

// "x y z #rrggbb; …"
std::string Describe(const std::optional<std::vector<MeshData>>& blocks) {
  if (!blocks) return "invalid";
  std::string text;
  for (const MeshData& block : *blocks)
    for (const auto& [at, colour] : block.points)
      text += fmt::format("{}{} {} {} #{:02x}{:02x}{:02x}", text.empty() ? "" : "; ", at.x, at.y, at.z, colour.r,
                          colour.g, colour.b);
  return text;
}

// The header may differ from the number of lines on purpose. Each x is the line's index, so the
// result shows which lines were kept.
std::string Numbered(int header, int lines) {
  std::string text = fmt::format("{}\n", header);
  for (int i = 0; i < lines; ++i) text += fmt::format("{} 0 0\n", i);
  return text;
}

std::vector<float> XsOf(const std::string& text, const PtsFile::Options& options) {
  std::vector<float> xs;
  const auto blocks = Read(text, options);
  // The result is used without a check, so the text must have a valid header.
  for (const MeshData& block : *blocks)
    for (const ColoredPoint& point : block.points) xs.push_back(point.position.x);
  return xs;
}

TEST(PtsFileTest, ReadsEachFormOfLineAndSkipsWrongOnes) {
  // Reading swaps y and z, so "1 2 3" becomes 1 3 2, and points without a colour are white. With
  // seven numbers the fourth is skipped and the last three are the colour. Colour parts are
  // clamped and rounded: 300, -4 and 127.6 become ff, 00 and 80. In the line with 3e38 each number
  // fits a float, yet the line is dropped.
  const std::pair<std::string, std::string> cases[] = {
      {"1 2 3", "1 3 2 #ffffff"},
      {"1 2 3 ", "1 3 2 #ffffff"},
      {"1\t2\t3\tword", "1 3 2 #ffffff"},
      {"  1   2 \t 3 255  0 16  ", "1 3 2 #ff0010"},
      {"1 2 3 255 0 16", "1 3 2 #ff0010"},
      {"1 2 3 -77 255 0 16", "1 3 2 #ff0010"},
      {"+1.5 -2e1 .25 300 -4 127.6", "1.5 0.25 -20 #ff0080"},
      {"-0.001 7. 0.12345678901234567890123", "-0.001 0.12345679 7 #ffffff"},
      {"", ""},
      {"- 2 3", ""},
      {"1.2.3 2 3", ""},
      {"1 2", ""},
      {"1 2 3 4 5", ""},
      {"1 2 3 4 5 6 7 8", ""},
      {"1 two 3", ""},
      {"1 2 3x", ""},
      {"1 2 3 255 red 0", ""},
      {"nan 2 3", ""},
      {"1 3e38 3e38", ""},
      {"1,5 2 3", ""},
  };
  // The good line after each case shows that a wrong one is skipped without ending the read.
  for (const auto& [line, points] : cases)
    EXPECT_EQ(Describe(Read("2\n" + line + "\n9 9 9")), points + (points.empty() ? "" : "; ") + "9 9 9 #ffffff")
        << line;
  // With z up the axes stay as they are, and a comma is taken as a decimal point only when asked
  // for.
  EXPECT_EQ(Describe(Read("1\n1,5 2.5 3", {.zIsUp = true, .acceptsDecimalComma = true})), "1.5 2.5 3 #ffffff");
}

TEST(PtsFileTest, TheHeaderIsTheFirstRunOfDigits) {
  // 2147483648 is one more than a signed 32-bit integer can hold.
  for (const char* text : {"", "abc\n1 2 3", "\n1 2 3", "2147483648\n1 2 3", "1.5 2 3\n4 5 6"})
    EXPECT_EQ(Describe(Read(text)), "invalid") << text;
  EXPECT_EQ(Describe(Read("0\n1 2 3")), "");
  // A byte order mark and words may come before the number. The first one, 1, counts, so the
  // second line of points is not read.
  EXPECT_EQ(Describe(Read("\xEF\xBB\xBFscan of 1 points, 2 rooms\n1 2 3\n4 5 6")), "1 3 2 #ffffff");
}

TEST(PtsFileTest, KeepsOneLineInXOfThoseThatHeaderAndLimitAllow) {
  using testing::ElementsAre;
  // The header's 10 limits the lines before sampling, so the lines from 10 on are never
  // considered.
  EXPECT_THAT(XsOf(Numbered(10, 20), {.readOneInX = 3}), ElementsAre(0, 3, 6, 9));
  EXPECT_THAT(XsOf(Numbered(1000, 3), {}), ElementsAre(0, 1, 2));
  EXPECT_THAT(XsOf(Numbered(10, 10), {.linesToRead = 2}), ElementsAre(0, 1));
  // Zero does not divide by zero or keep everything: only the first line comes through.
  EXPECT_THAT(XsOf(Numbered(10, 10), {.readOneInX = 0}), ElementsAre(0));
}

// Sampling shows a line end that was counted twice.
TEST(PtsFileTest, LineEndsMayFallAnywhereInABatch) {
  const std::string text = "9\r\n0 0 0\r\n1 0 0\r2 0 0\n\r\n4 0 0\r\r6 0 0\n" + std::string(90, '7') + " 0 0\n8 0 0\r";
  for (size_t bytes = 7; bytes < 60; ++bytes) {
    EXPECT_THAT(XsOf(text, {.readOneInX = 2, .batchBytes = bytes}), testing::ElementsAre(0, 2, 4, 6, 8)) << bytes;
    EXPECT_THAT(XsOf(text, {.batchBytes = bytes}), testing::ElementsAre(0, 1, 2, 4, 6, 8)) << bytes;
  }
}

TEST(PtsFileTest, FillsBlocksInTheFilesOrder) {
  // One point more than a block takes, and far more text than one batch holds, so the order must
  // survive both borders.
  const auto blocks = Read(Numbered(65536, 65536), {.batchBytes = 100'000});
  ASSERT_EQ(blocks->size(), 2u);
  EXPECT_EQ(blocks->front().points.size(), 65535u);
  EXPECT_EQ(blocks->front().bounds.max.x, 65534);
  EXPECT_EQ(blocks->front().fault, "");
  EXPECT_EQ(Describe(std::vector{blocks->back()}), "65535 0 0 #ffffff");
}

}  // namespace
