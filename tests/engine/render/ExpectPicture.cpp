/*
 * Checks a rendered picture against a stored PNG, pixel by pixel, and fails the running test when
 * too much differs. With UPDATE_PICTURES in the environment it overwrites the stored PNG and
 * compares nothing. Otherwise sizes are compared first, then the differences are counted and
 * summed, and files are written on failure only.
 */
#include "ExpectPicture.h"

#include <gtest/gtest.h>

#include <cstdlib>

namespace engine {

namespace {

constexpr int kTolerance = 10;           // of 255, for one channel of a pixel
constexpr double kMostDiffering = 0.01;  // part of the pixels beyond it: edges fall differently
constexpr double kMeanTolerance = 1.0;   // of 255, over all

// The largest difference of the four channels counts, alpha included: {10, 20, 30, 255} and {14,
// 20, 18, 255} are 12 apart.
int Distance(Color32 a, Color32 b) {
  return std::max({std::abs(a.r - b.r), std::abs(a.g - b.g), std::abs(a.b - b.b), std::abs(a.a - b.a)});
}

}  // namespace

void ExpectPicture(const Image& picture, const std::string& name) {
  const std::filesystem::path expectedFile = SOURCE_FOLDER "/tests/engine/render/pictures/" + name + ".png";
  // Being set is enough, whatever the value: UPDATE_PICTURES=0 overwrites too.
  if (std::getenv("UPDATE_PICTURES")) {
    std::filesystem::create_directories(expectedFile.parent_path());
    ASSERT_TRUE(picture.SavePng(expectedFile));
    return;
  }
  const std::filesystem::path folder = BINARY_FOLDER "/pictures";
  std::filesystem::create_directories(folder);
  const Image expected = Image::Load(expectedFile);
  if (expected.Width() != picture.Width() || expected.Height() != picture.Height()) {
    picture.SavePng(folder / (name + ".png"));
    FAIL() << name << " is " << picture.Width() << " x " << picture.Height() << ", expected " << expected.Width()
           << " x " << expected.Height() << "; saved in " << folder;
  }
  Image difference(picture.Width(), picture.Height(), {0, 0, 0, 255});
  int64_t sum = 0, differing = 0;
  for (size_t i = 0; i < expected.Pixels().size(); ++i) {
    const int distance = Distance(picture.Pixels()[i], expected.Pixels()[i]);
    sum += distance;
    differing += distance > kTolerance;
    const auto shown = static_cast<uint8_t>(std::min(distance * 4, 255));
    difference.Pixels()[i] = {shown, shown, shown, 255};
  }
  const auto count = static_cast<double>(expected.Pixels().size());
  // Both limits must hold. Every pixel off by 5 passes the first, since none exceeds 10, but fails
  // the mean.
  if (static_cast<double>(differing) <= count * kMostDiffering && static_cast<double>(sum) <= count * kMeanTolerance)
    return;
  picture.SavePng(folder / (name + ".png"));
  difference.SavePng(folder / (name + "-difference.png"));
  ADD_FAILURE() << name << " differs in " << 100 * static_cast<double>(differing) / count << " % of its pixels, by "
                << static_cast<double>(sum) / count << " of 255 on average; saved in " << folder;
}

}  // namespace engine
