#include "shell/MessageLogDuplicator.h"

#include <gmock/gmock.h>
#include <gtest/gtest.h>

#include "../support/TempFolder.h"
#include "engine/core/Log.h"
#include "engine/core/SceneObject.h"
#include "engine/core/World.h"
#include "engine/data/Xml.h"

// A line that a worker logs may still be on its way to the component when the world ends.
TEST(MessageLogDuplicatorTest, KeepsALineThatIsLoggedWhileTheWorldEnds) {
  TempFolder folder;
  setenv("BRINDLOW_XR_DATA", (folder / "data").c_str(), 1);
  std::optional<engine::World> world(std::in_place);
  const uint64_t first = engine::Log::AddListener([&](engine::LogLevel, std::string_view) { world.reset(); });
  world->Create("Log")->Add<brindlow::MessageLogDuplicator>();
  engine::Log::Info("the last line");
  engine::Log::Info("too late");
  engine::Log::RemoveListener(first);
  const std::string text = engine::ReadFile(folder / "VantorEventLog.txt");
  EXPECT_THAT(text, testing::EndsWith("the last line\n\n"));
}
