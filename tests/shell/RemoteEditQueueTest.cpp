#include "shell/RemoteEditQueue.h"

#include <gtest/gtest.h>

#include "engine/core/World.h"

namespace brindlow {
namespace {

class RemoteEditQueueTest : public testing::Test {
 protected:
  RemoteEditQueue::Edit Edit(std::string name) {
    return [this, name] {
      tried += name;
      return isLoaded;
    };
  }
  std::string After(int frames) {
    for (int i = 0; i < frames; ++i) world.RunFrame(0.1);
    return std::exchange(tried, {});
  }
  engine::World world;
  RemoteEditQueue queue{3, RemoteEditQueue::Time::Game};
  bool isLoaded = false;
  std::string tried;
};

TEST_F(RemoteEditQueueTest, RetriesInOrderGivesUpAndStartsAgain) {
  queue.Add(Edit("a"));
  queue.Add(Edit("b"));
  EXPECT_EQ(After(3), "");
  EXPECT_EQ(After(40), "ababab");
  EXPECT_TRUE(queue.IsEmpty());
  isLoaded = true;
  queue.Add(Edit("c"));
  EXPECT_EQ(After(40), "c");
}

TEST_F(RemoteEditQueueTest, NewerEditsReplaceOlderOnesAndABadOneStopsNoOther) {
  isLoaded = true;
  queue.Add(Edit("hide"), "bolt");
  queue.Add([]() -> bool { throw std::runtime_error("unreadable"); });
  queue.Add([this] { return queue.Cancel("nut"), true; });
  queue.Add(Edit("cancelled"), "nut");
  queue.Add(Edit("show"), "bolt");
  EXPECT_EQ(After(20), "show");
}

TEST_F(RemoteEditQueueTest, CatchingUpPutsOlderEditsFirstAndCountsNoTries) {
  queue.Receive(Edit("a"));
  for (int i = 0; i < 10; ++i) queue.CatchUp();
  tried.clear();
  isLoaded = true;
  queue.Receive([this] { return queue.CatchUp(), Edit("b")(); });
  EXPECT_EQ(tried, "ab");
  EXPECT_TRUE(queue.IsEmpty());
}

TEST_F(RemoteEditQueueTest, WaitingThousandsAreNotTriedAnewForEachEditOfAFrame) {
  constexpr size_t kMany = 3000;
  for (int frame = 0; frame < 2; ++frame) {
    tried.clear();
    for (size_t i = 0; i < kMany; ++i) queue.Receive(Edit("."), std::to_string(i));
    for (size_t i = 0; i < kMany; ++i) queue.CatchUp();  // as for each of the user's own edits
    EXPECT_LE(tried.size(), 2 * kMany);
    world.RunFrame(0.1);
  }
  isLoaded = true;
  tried.clear();
  EXPECT_EQ(After(10).size(), kMany);
  EXPECT_TRUE(queue.IsEmpty());
}

TEST_F(RemoteEditQueueTest, AnOwnEditIsRepeatedOnlyBehindWaitingOnesAndInItsTurn) {
  RemoteEditQueue paced(RemoteEditQueue::kNoLimit, RemoteEditQueue::Time::Game, RemoteEditQueue::Pace::OneAFrame);
  paced.RepeatAfterWaiting(Edit("alone"));
  paced.Add(Edit("a"));
  paced.RepeatAfterWaiting(Edit("own"));
  EXPECT_EQ(After(8), "a");
  isLoaded = true;
  std::string frames;
  for (int i = 0; i < 20; ++i)
    if (const std::string applied = After(1); !applied.empty()) frames += applied + " ";
  EXPECT_EQ(frames, "a own ");
}

}  // namespace
}  // namespace brindlow
