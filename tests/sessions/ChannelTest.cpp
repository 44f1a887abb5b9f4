// The order of a state and live edits, with a channel on its own.
#include <gmock/gmock.h>

#include "../protocol/Hex.h"
#include "collaboration/channels/NetworkedHideShowBehaviour.h"
#include "collaboration/channels/NetworkedProductStructureBehaviour.h"
#include "collaboration/channels/NetworkedSnapshotsBehaviour.h"
#include "collaboration/channels/NetworkedSwapComponentBehaviour.h"
#include "engine/core/World.h"
#include "engine/driver/LogWatch.h"
#include "shell/SessionState.h"

using namespace brindlow;
using namespace engine;
using testing::ElementsAre;
using testing::IsEmpty;

namespace {

// Feeds network channels packed states and live edits by calling their methods directly, with no
// server, and compares the order in which the results come out. The handlers turn each recorded
// call into a short text in a list, so one comparison covers content and order. A state arrives
// whole through SetState, or in pieces through ReceiveStateAlert and ReceiveChunk. What is held
// back may need frames of the world to get through, so CatchUp normally runs before the
// expectations. "done" in a list is ProcessedLateJoinState.
struct Feature : Object, IProductStructureActionHandler, IHideShowActionHandler, ISwapComponentActionHandler {
  void SetActiveState(bool isActive) override { active = isActive; }
  void ProcessedLateJoinState() override { calls.push_back("done"); }
  void SetOutlineState(int, const std::string& path, bool isOn) override {
    calls.push_back((isOn ? "on " : "off ") + path);
  }
  void SetOutlineColour(int, const std::string& path, const std::string& colour) override {
    calls.push_back(path + " " + colour);
  }
  void SetInstanceVisibility(int, bool isShown, const std::string& path) override {
    calls.push_back((isShown ? "show " : "hide ") + path);
  }
  void WithdrawOutlines(int instance) override { calls.push_back(fmt::format("withdraw {}", instance)); }
  void ShowAllInstances() override { calls.push_back("show all"); }
  void LoadAlternativeModel(int instance, int alternative, Guid model, bool isActive) override {
    calls.push_back(fmt::format("swap {} {} {} {}", instance, alternative, model.ToText(), isActive));
  }
  void ResetToOriginal(int instance) override { calls.push_back(fmt::format("reset {}", instance)); }
  void ReceiveConfigurationXMLStringSegment(int, int, const std::string& xml) override { calls.push_back(xml); }

  std::vector<std::string> calls;
  // Empty until SetActiveState is called, so a test can tell "not told yet" from "told false".
  std::optional<bool> active;
};

// Members are destroyed in reverse order, so the world with its channels goes before the feature
// that was handed to them as a handler. The world must also stay above relay and outlines, which
// are made inside it.
class ChannelTest : public testing::Test {
 protected:
  ChannelTest() {
    Log::SetConsole(false);
    ApplicationManager::Instance().SetIsEverythingLoaded(true);
    outlines.SetActionHandler(&feature);
  }
  void Outline(const std::string& path, bool isOn) { outlines.PerformBoolStringAction(0, 1, isOn, path); }
  // Gives up after 1000 frames, or 10 seconds of world time, without failing. A channel that never
  // catches up therefore shows as missing calls in the next expectation, not as a hang.
  void CatchUp(const Channel& channel) {
    for (int frame = 0; frame < 1000 && !channel.IsUpToDate(); ++frame) world.RunFrame(0.01);
  }

  // Two records of five bytes, which reach the handler as "on a" and "on b"; 61 and 62 are the
  // character codes of the two letters.
  const Bytes kAAndBOn = FromHex("01 0000 01 61  01 0000 01 62");
  Feature feature;
  World world;
  SceneObject& relay = *world.Create("Relay");
  NetworkedProductStructureBehaviour& outlines = *relay.Add<NetworkedProductStructureBehaviour>();
};

TEST_F(ChannelTest, EditsFromBeforeTheAnswerCountOnceAndLaterOnesFollowTheState) {
  // This edit is also part of the state that follows, and must still give a single "on a". The two
  // "off" edits come after the alert, so they have to be played after the whole state.
  Outline("a", true);
  outlines.ReceiveStateAlert(2);
  Outline("b", false);
  // The cut falls inside the first record, so the chunks have to be joined before they are read.
  outlines.ReceiveChunk({kAAndBOn.begin(), kAAndBOn.begin() + 3});
  outlines.ReceiveChunk({kAAndBOn.begin() + 3, kAAndBOn.end()});
  Outline("a", false);
  CatchUp(outlines);
  Outline("c", true);
  // Adds one more "done" and repeats neither outline, otherwise "on a" and "on b" would undo the
  // edits made since.
  outlines.SetState(kAAndBOn);  // a second answer
  EXPECT_THAT(feature.calls, ElementsAre("on a", "on b", "off b", "off a", "done", "on c", "done"));
}

TEST_F(ChannelTest, AStateWaitsForItsHandlerAndForTheLayoutsComponents) {
  outlines.SetActiveState(false);
  outlines.SetActionHandler(nullptr);
  outlines.SetState(kAAndBOn);
  Outline("a", false);
  SessionState::Instance().SetReplaying(SessionState::Replay::Layout, true);
  // Forgets the value from the first line of the test, so that the false expected below can come
  // only from setting the handler again.
  feature.active.reset();
  outlines.SetActionHandler(&feature);
  EXPECT_EQ(feature.active, false);
  // Runs through all its frames to no effect, as the layout is still being replayed.
  CatchUp(outlines);
  EXPECT_THAT(feature.calls, IsEmpty());
  // Releases the state, and also resets a singleton that outlives this test.
  SessionState::Instance().SetReplaying(SessionState::Replay::Layout, false);
  CatchUp(outlines);
  EXPECT_THAT(feature.calls, ElementsAre("on a", "on b", "off a", "done"));
}

TEST_F(ChannelTest, AStateThatIsCutShortIsLoggedAndHoldsNothingBack) {
  LogWatch log;
  // The bytes end in the middle of the last record. The complete outline before it still arrives
  // as "on a", the broken rest is logged once, and the live edit "b" isn't held up by it.
  outlines.SetState(FromHex("05  01 0000 01 61  02 0000 01 61 7f 31"));
  Outline("b", true);
  CatchUp(outlines);
  EXPECT_THAT(feature.calls, ElementsAre("on a", "on b", "done"));
  EXPECT_THAT(log.TakeUnannounced(), ElementsAre(testing::HasSubstr("channel 11")));
}

TEST_F(ChannelTest, ALoadDropsTheStateOfTheModelBefore) {
  outlines.SetState(kAAndBOn);
  Outline("c", true);
  // "on a" has already been passed on by SetState itself. The rest of the state and the waiting
  // edit "c" are dropped here, so the empty state after it gives just "done".
  outlines.ClearState();
  outlines.SetState({});
  CatchUp(outlines);
  EXPECT_THAT(feature.calls, ElementsAre("on a", "done"));
}

TEST_F(ChannelTest, AChannelThatTheServerLeavesOutGoesOnWithItsLiveEdits) {
  auto& hiding = *relay.Add<NetworkedHideShowBehaviour>();
  hiding.SetActionHandler(&feature);
  hiding.PerformBoolStringAction(0, 0, false, "A");
  // The hiding channel gets no state of its own. An empty one for its neighbour on the same relay
  // is enough to release its edit. The "done" is from outlines, which shares the handler.
  outlines.SetState({});
  CatchUp(hiding);
  EXPECT_THAT(feature.calls, ElementsAre("done", "hide A"));
}

TEST_F(ChannelTest, AServerWithoutAnyStatesHoldsNothingBack) {
  Outline("a", true);
  outlines.ExpectStateSoon();  // the shared model's answer has come, or the time is up
  CatchUp(outlines);
  EXPECT_THAT(feature.calls, ElementsAre("on a", "done"));
}

struct SnapshotPanel : Object, ISnapshotActionHandler {
  void SetActiveState(bool, bool) override {}
  void HandleActionHome() override { calls.push_back("home"); }
  void HandleActionShowStage(int stage) override { calls.push_back(fmt::format("stage {}", stage)); }
  void HandleActionAnnotations(bool isOn) override { calls.push_back(fmt::format("annotations {}", isOn)); }
  void HandleActionShowAll(bool isOn) override { calls.push_back(fmt::format("show all {}", isOn)); }
  void HandleActionHideAll(bool isOn) override { calls.push_back(fmt::format("hide all {}", isOn)); }
  std::vector<std::string> calls;
};

TEST_F(ChannelTest, ASnapshotPanelThatOpensLateShowsWhereThePresenterIs) {
  auto& snapshots = *relay.Add<NetworkedSnapshotsBehaviour>();
  const auto act = [&](SnapshotAction toggle, bool isOn) {
    snapshots.PerformBoolAction(0, static_cast<int>(toggle), isOn);
  };
  const auto show = [&](int stage) {
    snapshots.PerformIntAction(0, static_cast<int>(SnapshotAction::ShowStage), stage);
  };
  SnapshotPanel before, panel, later;
  snapshots.SetActionHandler(&before);
  // Also lets go of the handler: "before" gets none of the actions that follow.
  snapshots.ClearState();  // the next model is loaded
  show(1);
  act(SnapshotAction::ToggleShowAll, true);
  act(SnapshotAction::ToggleShowAll, false);
  act(SnapshotAction::ToggleAnnotations, true);
  show(2);
  // A new panel gets the latest value of each kind, not the history: stage 2 without stage 1, and
  // show all as false without the true before it. After that, actions arrive live, and stage 0
  // comes as "home".
  snapshots.SetActionHandler(&panel);
  show(0);
  EXPECT_THAT(before.calls, IsEmpty());
  EXPECT_THAT(panel.calls, ElementsAre("stage 2", "annotations true", "show all false", "home"));

  snapshots.SetActionHandler(nullptr);
  show(3);
  // Forgets stage 3, so the next panel starts with nothing to show.
  snapshots.ClearState();
  snapshots.SetActionHandler(&later);
  EXPECT_THAT(later.calls, IsEmpty());
}

TEST_F(ChannelTest, HideRequestsAreCutAnywhereAndBadOnesSkipped) {
  auto& hiding = *relay.Add<NetworkedHideShowBehaviour>();
  hiding.SetActionHandler(&feature);
  Bytes state;
  // "Fal" and "se" meet across the two pieces and give "hide A,E", since only the first comma
  // separates the flag from the path. "maybe,C" and "D" are skipped. "TRUE , F" counts as true,
  // but its path keeps the leading space.
  for (const std::string_view text : {"True,A:B|maybe,C|D|Fal", "se,A,E|TRUE , F|"}) {
    // The length is a single byte, so a piece can hold at most 255 characters; these have 22 and
    // 16.
    state.push_back(static_cast<uint8_t>(text.size()));
    state.insert(state.end(), text.begin(), text.end());
  }
  hiding.SetState(state);
  CatchUp(hiding);
  EXPECT_THAT(feature.calls, ElementsAre("show A:B", "hide A,E", "show  F"));
}

TEST_F(ChannelTest, AnEarlyEditThatNoStateHoldsIsKept) {
  auto& swaps = *relay.Add<NetworkedSwapComponentBehaviour>();
  swaps.SetActionHandler(&feature);
  swaps.PerformIntIntStringAction(0, 3, 1, 0, "<Configuration/>");
  // The state has its own entry for instance 7, so this early edit gives no call. The
  // configuration text isn't in the state, so it is kept and comes before the swap.
  swaps.PerformBoolAction(7, 1, true);
  swaps.ExpectStateAgain();  // a layout asks before it fetches its package
  // Numbers have their low byte first: 0700 is 7 and feff is -2. The same goes for the first three
  // groups of the Guid, so 33221100 reads as 00112233, while its last eight bytes stay in order.
  swaps.SetState(FromHex("0700 feff 33221100 5544 7766 8899aabbccddeeff 00"));
  CatchUp(swaps);
  EXPECT_THAT(feature.calls,
              ElementsAre("<Configuration/>", "swap 7 -2 00112233-4455-6677-8899-aabbccddeeff false", "done"));
}

}  // namespace
