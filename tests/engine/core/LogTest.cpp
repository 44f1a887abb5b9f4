/*
 * Logs with a file open and a listener registered, then compares what each of them received.
 */
#include "engine/core/Log.h"

#include <gmock/gmock.h>

#include <fstream>

#include "../../support/TempFolder.h"
#include "LoggedLines.h"

using namespace engine;
using testing::ElementsAre;
using testing::HasSubstr;

namespace {

TEST(Log, GoesOnWhenTheDiskIsFull) {
  std::string heard;
  const uint64_t listener = Log::AddListener([&](LogLevel, std::string_view text) { heard = text; });
  // On Linux this device opens normally but refuses what is written to it, so the failure comes
  // only while logging.
  ASSERT_TRUE(Log::OpenFile("/dev/full"));
  EXPECT_NO_THROW(Log::Info("still here"));
  EXPECT_EQ(heard, "still here");
  Log::RemoveListener(listener);
}

TEST(Log, WritesToFileAndListeners) {
  LoggedLines log;
  const TempFolder folder;
  const std::filesystem::path file = folder / "log.txt";
  ASSERT_TRUE(Log::OpenFile(file));
  // The echo logs from inside a listener. The file gets that second line but the listeners do not,
  // or the echo would call itself without end.
  const uint64_t echo = Log::AddListener([](LogLevel, std::string_view text) { Log::Error("echo of {}", text); });
  Log::Warning("[Load] {} parts, {{braces}} and %s stay", 12);
  Log::RemoveListener(echo);
  EXPECT_THAT(log.lines, ElementsAre("[Load] 12 parts, {braces} and %s stay"));

  std::vector<std::string> lines;
  std::ifstream stream(file);
  for (std::string line; std::getline(stream, line);) lines.push_back(line);
  EXPECT_THAT(lines, ElementsAre(HasSubstr(" W [Load] 12 parts"), HasSubstr(" E echo of [Load]")));
  EXPECT_FALSE(Log::OpenFile(file / "below a file.txt"));
}

}  // namespace
