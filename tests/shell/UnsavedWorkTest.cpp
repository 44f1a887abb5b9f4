#include "shell/UnsavedWork.h"

#include <gmock/gmock.h>

#include "engine/core/World.h"
#include "shell/RunningSave.h"

using namespace brindlow;
using testing::ElementsAre;
using testing::IsEmpty;
using Answer = IUnsavedWorkDialog::Answer;
using SaveAs = UnsavedWork::SaveAs;
using WayOut = UnsavedWork::WayOut;

namespace {

struct Dialog : engine::Object, IUnsavedWorkDialog {
  void Ask(const std::vector<UnsavedItem>& unsaved, const std::string& failure,
           std::function<void(Answer)> onAnswer) override {
    names.clear();
    for (const UnsavedItem& item : unsaved) names.push_back(item.name);
    reason = failure;
    answer = std::move(onAnswer);
  }
  void Withdraw() override { answer = nullptr; }

  std::vector<std::string> names;
  std::string reason;
  std::function<void(Answer)> answer;  // none: no question is open
};

class UnsavedWorkTest : public testing::Test {
 protected:
  struct Work : engine::Object {
    bool isUnsaved = true, isShared = false;
    SaveOutcome outcome{.isSaved = true};
  };

  UnsavedWorkTest() { IUnsavedWorkDialog::Instance = &dialog; }

  // A layout that never knows whether it has changes, and waypoints that do.
  void Register(Work& work, const std::string& name) {
    const auto find = [&work, name](WayOut way) -> std::optional<UnsavedItem> {
      if (!work.isUnsaved || (work.isShared && way == WayOut::HandingOver)) return std::nullopt;
      return UnsavedItem{.name = name};
    };
    UnsavedWork::Instance().Register(&work, {.find = find,
                                             .save = [&work, name, this](SaveAs) { return Save(&work, name); },
                                             .drop = [name, this] { events.push_back("drop " + name); }});
  }
  engine::Task<SaveOutcome> Save(engine::Ref<Work> work, std::string name) {
    events.push_back("save " + name);
    co_await engine::NextFrame();
    co_return work->outcome;
  }

  void Leave(const std::string& name, WayOut way = WayOut::Closing) {
    UnsavedWork::Instance().Leave([=, this] { events.push_back(name); }, [=, this] { events.push_back("no " + name); },
                                  way);
    RunFrames();
  }
  void Give(Answer answer) {
    ASSERT_TRUE(dialog.answer);
    std::exchange(dialog.answer, nullptr)(answer);
    RunFrames();
  }
  void RunFrames() {
    for (int i = 0; i < 6; ++i) world.RunFrame(0.1);
  }
  std::vector<std::string> TakeEvents() { return std::exchange(events, {}); }

  engine::World world;
  Dialog dialog;
  Work layout, waypoints;
  std::vector<std::string> events;
};

TEST_F(UnsavedWorkTest, NobodyLeavesBeforeAllIsSavedOrGivenUp) {
  Leave("home");
  EXPECT_THAT(TakeEvents(), ElementsAre("home")) << "nothing is unsaved, so nothing is asked";

  Register(layout, "layout");
  Register(waypoints, "waypoints");
  Leave("home");
  EXPECT_THAT(dialog.names, ElementsAre("layout", "waypoints"));
  Give(Answer::Cancel);
  EXPECT_THAT(TakeEvents(), ElementsAre("no home"));

  waypoints.outcome = {.reason = "The platform is full."};
  Leave("home");
  Give(Answer::Save);
  EXPECT_THAT(TakeEvents(), ElementsAre("save layout", "save waypoints"));
  EXPECT_THAT(dialog.names, ElementsAre("layout", "waypoints")) << "the layout can be changed behind the question";
  EXPECT_EQ(dialog.reason, "The platform is full.");
  Give(Answer::DoNotSave);
  EXPECT_THAT(TakeEvents(), ElementsAre("drop layout", "drop waypoints", "home"));

  // The browser is open, and the layout of a session still stands behind it.
  Leave("exit");
  EXPECT_THAT(TakeEvents(), ElementsAre("exit"));
  UnsavedWork::Instance().Resume();
  Leave("exit");
  EXPECT_THAT(dialog.names, ElementsAre("layout", "waypoints"));
  Give(Answer::Cancel);
}

TEST_F(UnsavedWorkTest, LeavingWaitsForWhatIsBeingSaved) {
  Register(layout, "layout");
  std::optional<RunningSave> save(std::in_place, "the layout");
  Leave("home");
  EXPECT_FALSE(dialog.answer) << "it would cover how the save ends";
  EXPECT_TRUE(RunningSave::TakeFailure("The platform is full."));
  Leave("exit");  // while another one is still running
  EXPECT_THAT(TakeEvents(), ElementsAre("no home"));
  save.reset();
  RunFrames();
  EXPECT_EQ(dialog.reason, "The platform is full.");

  save.emplace("the layout");  // behind the question
  Give(Answer::DoNotSave);
  EXPECT_THAT(TakeEvents(), IsEmpty());
  EXPECT_TRUE(RunningSave::TakeFailure("Still full."));
  save.reset();
  RunFrames();
  EXPECT_EQ(dialog.reason, "Still full.");
  save.emplace("the layout");
  Give(Answer::DoNotSave);
  save.reset();
  RunFrames();
  ASSERT_TRUE(dialog.answer) << "the layout may have been changed since the answer";
  Register(waypoints, "waypoints");
  Give(Answer::DoNotSave);
  EXPECT_THAT(dialog.names, ElementsAre("waypoints")) << "the question before didn't name them";
  Give(Answer::DoNotSave);
  EXPECT_THAT(TakeEvents(), ElementsAre("drop layout", "drop waypoints", "exit"));
  EXPECT_FALSE(RunningSave::TakeFailure("Nobody waits."));
}

TEST_F(UnsavedWorkTest, TheLatestWayOutCounts) {
  Register(layout, "layout");
  Leave("home");
  Leave("exit");
  EXPECT_THAT(TakeEvents(), ElementsAre("no home"));
  Give(Answer::Save);
  EXPECT_THAT(TakeEvents(), ElementsAre("save layout", "exit"));
}

TEST_F(UnsavedWorkTest, AHandOverAsksOnlyForWhatTheNextPresenterDoesNotGet) {
  layout.isShared = true;
  Register(layout, "layout");
  Register(waypoints, "recordings");
  Leave("hand over", WayOut::HandingOver);
  EXPECT_THAT(dialog.names, ElementsAre("recordings"));
  Give(Answer::DoNotSave);
  EXPECT_THAT(TakeEvents(), ElementsAre("drop recordings", "hand over"));
  Leave("home");  // the server has refused it
  EXPECT_THAT(dialog.names, ElementsAre("layout", "recordings"));
}

}  // namespace
