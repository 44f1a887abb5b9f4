/*
 * Covers waypoints from their XML text and its transfer in pieces up to editing, saving and
 * sharing them in a running program. A recording channel takes the place of the connection between
 * presenter and followers: what the manager sends is kept, and a test can feed it back through the
 * handler as if it came from somebody else. Most of the later tests turn on whether the shown list
 * counts as saved, which depends on what was stored, who presents and in which order lists and
 * notifications arrive. The file tests at the start need no program.
 */
#include "../support/SampleLayout.h"
#include "../support/WholeProgramTest.h"
#include "engine/data/File.h"
#include "engine/data/Zip.h"
#include "engine/render/Camera.h"
#include "engine/ui/Canvas.h"
#include "input/player/PlayerCollider.h"
#include "layout/editing/LayoutBehaviour.h"
#include "layoutmodel/package/SaveLayout.h"
#include "scenes/waypoints/LoadWaypointsFile.h"
#include "scenes/waypoints/WaypointIndicator.h"
#include "scenes/waypoints/WaypointIndicatorLabel.h"
#include "scenes/waypoints/WaypointsManager.h"
#include "scenes/waypoints/WaypointsPanel.h"
#include "shell/ApplicationManager.h"
#include "shell/SessionState.h"
#include "shell/UnsavedWork.h"
#include "web/WebClientManager.h"

using namespace brindlow;
using namespace engine;
using testing::ElementsAre;

namespace {

// There is no XML declaration here, so the reader has to do without one.
std::string XmlOf(const std::string& waypoints) {
  return "<WaypointsDefinition><Waypoints>" + waypoints + "</Waypoints></WaypointsDefinition>";
}

// The ampersand is escaped, and numbers are written with six significant digits: 0.1234567 becomes
// 0.123457, while 2 stays 2 without a decimal point.
TEST(WaypointsFileTest, WritesTheStoredFieldsInOrder) {
  WaypointsDefinition definition;
  definition.Waypoints.push_back(
      std::make_shared<Waypoint>("A & B", "Here", WaypointType::ViewPosition, Vec3(0.1234567f, 2, -3), 90.5f));
  EXPECT_EQ(LoadWaypointsFile::GetXMLStringFromDefinition(&definition), R"(<?xml version="1.0" encoding="utf-8"?>
<WaypointsDefinition>
  <Waypoints>
    <Waypoint>
      <Name>A &amp; B</Name>
      <Description>Here</Description>
      <Type>ViewPosition</Type>
      <Position>0.123457,2,-3</Position>
      <ViewRotation>90.5</ViewRotation>
    </Waypoint>
  </Waypoints>
</WaypointsDefinition>)");
}

// Three kinds of bad input: no fields at all, an unknown type with a position of two numbers, and
// numbers that are not finite. Each falls back to its default without failing the whole list.
TEST(WaypointsFileTest, WhatIsMissingOrUnreadableGivesAStandingPointAtTheOrigin) {
  auto definition = LoadWaypointsFile::GetDefinitionFromXMLString(
      XmlOf("<Waypoint/><Waypoint><Type>Undefined</Type><Position>1,2</Position></Waypoint>"
            "<Waypoint><Position>NaN,0,0</Position><ViewRotation>INF</ViewRotation></Waypoint>"));
  definition.value().Initialise();
  ASSERT_EQ(definition->Waypoints.size(), 3u);
  for (const auto& waypoint : definition->Waypoints) {
    EXPECT_EQ(waypoint->Type, WaypointType::FeetPosition);
    EXPECT_EQ(waypoint->WaypointPosition, Vec3(0));
    EXPECT_EQ(waypoint->ViewRotation, 0);
  }
}

// A piece holds at most 1324 bytes, so 3000 gives 1324 + 1324 + 352. The factory sign takes four
// bytes: after 1321 letters it would end at 1325, so it moves whole into the next piece, which
// then has 4 + 1 = 5.
TEST(WaypointsXmlPiecesTest, CutsByBytesBetweenCharacters) {
  const auto sizes = [](const std::string& text) {
    std::vector<size_t> all;
    for (const std::string& piece : WaypointsXmlPieces::Cut(text)) all.push_back(piece.size());
    return all;
  };
  EXPECT_THAT(sizes(std::string(1324, 'a')), ElementsAre(1324));
  EXPECT_THAT(sizes(std::string(3000, 'a')), ElementsAre(1324, 1324, 352));
  EXPECT_THAT(sizes(std::string(1321, 'a') + "🏭b"), ElementsAre(1321, 5));
}

TEST(WaypointsXmlPiecesTest, JoinsOnceAndDropsPiecesThatFitNothing) {
  WaypointsXmlPieces pieces;
  // The arguments are the total, the index and the text. A list begins with index 0, and a new
  // beginning gives up the one before it, here the list of three.
  EXPECT_FALSE(pieces.Add(2, 1, "before its first"));
  EXPECT_FALSE(pieces.Add(3, 0, "given up"));
  EXPECT_FALSE(pieces.Add(2, 0, "a"));
  // None of these may disturb the "a" that is already waiting: the index is out of range, the
  // total differs from the list under way, or the total is zero, negative or absurdly large.
  for (const auto& [total, index] : {std::pair(2, 2), {2, -1}, {3, 1}, {0, 0}, {-5, 0}, {INT_MAX, 0}})
    EXPECT_FALSE(pieces.Add(total, index, "x"));
  EXPECT_EQ(pieces.Add(2, 1, "b"), "ab");
  // The list was handed out with its last piece, so a repeated piece finds nothing to complete.
  EXPECT_FALSE(pieces.Add(2, 1, "b"));
}

// Records what the manager sends and holds the handler through which a test answers. Each entry of
// lists is one transmission with its pieces in order.
struct Channel : Object, IWaypointsActionListener {
  void SetActionHandler(IWaypointsActionHandler* given) override { handler = given; }
  void SetWaypointsXMLString(int, int index, const std::string& piece) override {
    // Index 0 opens a new transmission. The next line relies on it, because back() on an empty
    // vector is undefined.
    if (index == 0) lists.emplace_back();
    lists.back().push_back(piece);
  }
  void NotifySave() override { ++saves; }

  Ref<IWaypointsActionHandler> handler;
  std::vector<std::vector<std::string>> lists;
  int saves = 0;
};

class WaypointsTest : public WholeProgramTest {
 protected:
  void SetUp() override {
    WholeProgramTest::SetUp();
    // The channel is registered before the layout opens, so it is in place for whatever is
    // exchanged from then on.
    ApplicationManager::Instance().SetWaypointsActionListener(&channel);
    program.Play("include open-layout \"Safety review\"\nexpect log \"Obtained waypoints\"");
    program.Play("click \"AddComponentPanel > Minimise\"");
    Panel().ShowPanel();
  }

  static WaypointsManager& Manager() { return *WaypointsManager::Instance; }
  static WaypointsPanel& Panel() { return *Manager().WaypointsPanel(); }
  static const WaypointList& List() { return Manager().ShownWaypoints(); }
  // Entering a session and giving up the presenter's role makes this program a follower, the state
  // in which it accepts lists from the channel.
  static void Follow() {
    SessionState::Instance().Enter("Review");
    SessionState::Instance().SetPresenter(false);
  }

  Channel channel;
};

TEST_F(WaypointsTest, AFollowerEndsUpWithThePresentersListAndCannotEdit) {
  // Two runs of 700 letters push the text past the 1324 bytes of one piece, and the characters of
  // several bytes between them would show a wrong cut or join.
  List()[0]->Description = std::string(700, 'x') + "Größe 🏭" + std::string(700, 'y');
  const std::string description = List()[0]->Description;
  Manager().AddNewWaypoint(WaypointType::ViewPosition);
  // A copy, since the channel's vector grows with later transmissions and a reference into it
  // could dangle.
  const std::vector<std::string> pieces = channel.lists.at(0);
  ASSERT_GT(pieces.size(), 1u);
  const auto deliver = [&] {
    for (size_t i = 0; i < pieces.size(); ++i)
      channel.handler->RecieveWaypointsXMLStringSegment(pieces.size(), i, pieces[i]);
  };
  // The reset drops the added waypoint, which leaves four. Delivering the recorded list of five
  // now would show at once if a presenter accepted it.
  Manager().ResetWaypointsExperience(nullptr);
  deliver();
  EXPECT_EQ(List().size(), 4u);  // the presenter takes nothing

  // An edit is left open on purpose: becoming a follower has to end it.
  Manager().EditWaypoint(List()[1]);
  Follow();
  EXPECT_FALSE(List()[1]->LinkedIndicator->IsBeingEdited());
  deliver();
  // The errors are announced before the calls that log them: the cut-off XML for the first two,
  // the delete for the third. Neither call may change the five waypoints received before.
  driver.GetLog().ExpectError("Failed to process the Waypoints data");
  driver.GetLog().ExpectError("Got NULL WaypointsDefinition");
  driver.GetLog().ExpectError("Delete called when not host");
  channel.handler->RecieveWaypointsXMLString("<WaypointsDefinition><Waypoints>");
  Manager().DeleteWaypoint(List()[0]);
  ASSERT_EQ(List().size(), 5u);
  EXPECT_EQ(List()[0]->Description, description);
  // A received list counts as unsaved until the presenter's saved notification arrives.
  EXPECT_TRUE(Panel().HasUnsavedChanges());
  channel.handler->RecieveWaypointsSavedNotification();
  EXPECT_FALSE(Panel().HasUnsavedChanges());
  // Had the refused delete or the failed read sent a list, there would be more than two.
  EXPECT_EQ(channel.lists.size(), 2u);
  program.Play(R"(expect count "WaypointRow *" 5
                  expect no "WaypointsPanel > Edit"
                  expect no "AddViewpoint"
                  expect no "WaypointsPanel > Save"
                  expect no "WaypointPreview")");
}

TEST_F(WaypointsTest, OnlyWhatWasStoredCountsAsSaved) {
  program.Play("wait until idle");  // else the swap configurations, still on their way, fail too
  Manager().DeleteWaypoint(List()[0]);
  driver.GetLog().ExpectError("GetCADFileAsync");
  // With each request failing, the save ends in an error dialog. The list must then still count as
  // changed, and nobody may be told of a save.
  program.Play(R"(platform switch fail-every 1
                  click "WaypointsPanel > Save"
                  click "Error > Close"
                  platform switch fail-every 0)");
  EXPECT_EQ(channel.saves, 0);
  EXPECT_TRUE(Panel().HasUnsavedChanges());

  int saves = 0;
  Manager().SaveWaypointsExperience([&] { ++saves; });
  // The upload carries the three waypoints left by the first delete. This second delete leaves two
  // and comes too late for it, so the list counts as changed after the save, and the reset returns
  // to the stored three.
  Manager().DeleteWaypoint(List()[0]);  // while the upload runs
  driver.WaitFor("the save", [&] { return saves == 1; });
  EXPECT_TRUE(Panel().HasUnsavedChanges());
  Manager().ResetWaypointsExperience(nullptr);
  EXPECT_EQ(List().size(), 3u);

  // Nothing has changed since the reset. The callback still runs, but followers get no second
  // notification: channel.saves stays at 1 while the local count reaches 2.
  Manager().SaveWaypointsExperience([&] { ++saves; });
  driver.WaitFor("the second save", [&] { return saves == 2; });
  EXPECT_EQ(channel.saves, 1);
}

// Opening the editor is no change yet. The typed name is never applied, but leaving must still ask
// about it, and Save must include it. The layout is opened again so that the name is read from
// what was stored.
TEST_F(WaypointsTest, AnEditThatWaitsForApplyIsSavedOnLeaving) {
  program.Play("click \"WaypointRow Gate > Edit\"");
  EXPECT_FALSE(Panel().HasUnsavedChanges());
  program.Play(R"(include edit-text "NameField" "Dispatch"
                  include layout-cell Miscellaneous LeaveLayout
                  expect text SaveQuestion "*Waypoints*"
                  click "SaveQuestion > Buttons/Save"
                  wait until gone LayoutRoot 60
                  include choose-layout "Safety review"
                  expect log "Obtained waypoints")");
  EXPECT_EQ(List().front()->Name, "Dispatch");
}

// Handing over the role applies the pending edit first and sends it as a single list, so the next
// presenter starts with the new name.
TEST_F(WaypointsTest, AnEditThatWaitsForApplyReachesTheNextPresenter) {
  SessionState::Instance().Enter("Review");
  SessionState::Instance().SetPresenter(true);
  program.Play("click \"WaypointRow Gate > Edit\"\ninclude edit-text \"NameField\" \"Dispatch\"");
  SessionState::Instance().FinishPresenting();
  EXPECT_EQ(List().front()->Name, "Dispatch");
  ASSERT_EQ(channel.lists.size(), 1u);
  EXPECT_THAT(channel.lists[0].at(0), testing::HasSubstr("Dispatch"));
}

TEST_F(WaypointsTest, AnEditThatWasNotToBeSavedDoesNotReachTheNextPresenter) {
  SessionState::Instance().Enter("Review");
  SessionState::Instance().SetPresenter(true);
  program.Play("click \"WaypointRow Gate > Edit\"\ninclude edit-text \"NameField\" \"Dispatch\"");
  // The role is handed over in the callback, which runs once the question is answered. With the
  // edit thrown away, no list may go out.
  UnsavedWork::Instance().Leave([] { SessionState::Instance().FinishPresenting(); });
  program.Play("click \"SaveQuestion > Don't save\"\nexpect no \"WaypointRow Dispatch\"");
  EXPECT_TRUE(SessionState::Instance().IsFollower());
  EXPECT_TRUE(channel.lists.empty());
}

// Answering No keeps all five. The second time an editor is opened while the question waits, on
// the very waypoint that the reset removes, so its preview has to go as well.
TEST_F(WaypointsTest, ResettingAsksFirst) {
  program.Play(R"(click "AddViewpoint"
                  click "WaypointsPanel > Reset"
                  click "Question > No"
                  expect count "WaypointRow *" 5
                  click "WaypointsPanel > Reset"
                  click "WaypointRow New Waypoint * > Edit"
                  click "Question > Yes"
                  expect "Waypoints Reset"
                  expect count "WaypointRow *" 4
                  expect no "WaypointPreview")");
  EXPECT_FALSE(Panel().HasUnsavedChanges());
}

// Nothing tells a late joiner whether the presenter's list holds what somebody else has stored meanwhile.
TEST_F(WaypointsTest, WhoTakesOverThePresentersListIsAskedBeforeItReplacesTheStoredOne) {
  Manager().AddNewWaypoint(WaypointType::ViewPosition);
  const std::string list = channel.lists.at(0).at(0);
  Manager().ResetWaypointsExperience(nullptr);
  // Receives the list as a follower. At this point the stored list is the older one, without the
  // added waypoint.
  const auto takeOver = [&] {
    Follow();
    channel.handler->RecieveWaypointsXMLString(list);
  };
  takeOver();
  SessionState::Instance().SetPresenter(true);
  // Enter must not confirm the overwriting: the question is still open after half a second, when
  // Go back is clicked.
  program.Play(R"(click "WaypointsPanel > Save"
                  expect "*may have changes that are missing here*"
                  key Enter
                  wait 0.5
                  click "NewerCopy > Go back")");
  EXPECT_TRUE(Panel().HasUnsavedChanges());

  takeOver();
  // The notification says that this list is the stored one. A later change may therefore be saved
  // without the question.
  channel.handler->RecieveWaypointsSavedNotification();
  program.Play("wait until idle");
  SessionState::Instance().SetPresenter(true);
  Manager().DeleteWaypoint(List()[0]);
  program.Play("click \"WaypointsPanel > Save\"\nexpect \"Waypoints Saved\"");
}

// A late joiner may get the presenter's list after the stored one, or before it.
TEST_F(WaypointsTest, WhoTakesOverTheStoredListHasNothingToSave) {
  // The list is accepted while following, and the role is taken afterwards, because a presenter
  // takes none.
  const auto receive = [&](const std::string& list) {
    Follow();
    channel.handler->RecieveWaypointsXMLString(list);
    SessionState::Instance().SetPresenter(true);
  };
  // Delivers the list as soon as the manager has set its handler, before the stored waypoints are
  // logged as obtained. Until then there is nothing to compare it with, so it counts as unsaved.
  // The argument is made before the call, while the old layout is still open.
  const auto reopenWith = [&](const std::string& list) {
    program.Play(R"(click "WaypointsPanel > Minimise"
                    include layout-cell Miscellaneous LeaveLayout
                    click "SaveQuestion > Don't save"
                    wait until gone LayoutRoot
                    include choose-model "Production hall"
                    click "ModelOverlay > Safety review")");
    driver.WaitFor("the waypoints", [&] { return static_cast<bool>(channel.handler); });
    receive(list);
    EXPECT_TRUE(Panel().HasUnsavedChanges());
    program.Play("expect log \"Obtained waypoints\"\nclick \"AddComponentPanel > Minimise\"");
    Panel().ShowPanel();
  };
  // Called when the shown list equals the stored one, so its text stands for what a presenter
  // without changes would send.
  const auto stored = [] {
    WaypointsDefinition definition;
    definition.Waypoints = List();
    return LoadWaypointsFile::GetXMLStringFromDefinition(&definition);
  };
  // Expecting the success message right after the click also shows that no question about a newer
  // copy comes in between.
  const std::string addAndSave = "click AddViewpoint\nclick \"WaypointsPanel > Save\"\nexpect \"Waypoints Saved\"";

  receive(stored());
  EXPECT_FALSE(Panel().HasUnsavedChanges());
  program.Play(addAndSave);

  reopenWith(stored());
  EXPECT_FALSE(Panel().HasUnsavedChanges());
  program.Play(addAndSave);

  // An empty list from the presenter is a real change. The stored one that arrives later must not
  // bring the waypoints back.
  reopenWith(XmlOf(""));  // the presenter has deleted them all
  EXPECT_TRUE(Panel().HasUnsavedChanges());
  EXPECT_TRUE(List().empty());
}

TEST_F(WaypointsTest, PositionsAreStoredRelativeToAMovedAndScaledLayout) {
  SceneObject& layout = *World::Get().FindObject("LayoutRoot");
  layout.SetLocalScale(Vec3(0.1f));
  layout.SetPosition({5, 0.5f, 0});
  const Vec3 head = Camera::Main()->Owner().Position();
  Manager().AddNewWaypoint(WaypointType::ViewPosition);
  // From world to layout: subtract the layout's position, then divide by its scale of 0.1. A head
  // at 1.6 m would be stored at a height of (1.6 - 0.5) * 10 = 11.
  EXPECT_LT(glm::distance(List().back()->WaypointPosition, (head - Vec3(5, 0.5f, 0)) * 10.0f), 1e-3f);

  program.Play("click \"WaypointRow Gate > Edit\"\nclick \"Use my view\"\nclick \"EditView > Apply\"");
  // The other direction: the marker of a waypoint set to the user's view has to stand at the head
  // in the world. Adding and applying sent one list each.
  EXPECT_LT(glm::distance(List().front()->LinkedIndicator->Owner().Position(), head), 1e-3f);
  EXPECT_EQ(channel.lists.size(), 2u);
}

// At a scale of 0.1 the place (1, 2) on the ground becomes (10, 20) in the layout. The height does
// not come from the table: the layout lay 0.25 below the floor at full size, so the floor is at
// 0.25 in it.
TEST_F(WaypointsTest, AStandingPointThatIsAddedBesideTheTableTopIsOnTheFloor) {
  World::Get().FindObject("LayoutRoot")->SetPosition({0, -0.25f, 0});
  driver.StandAt({1, 0, 2});
  LayoutBehaviour::Instance->TableView(true);
  program.Play("expect scale LayoutRoot 0.1");
  Manager().AddNewWaypoint(WaypointType::FeetPosition);
  EXPECT_LT(glm::distance(List().back()->WaypointPosition, Vec3(10, 0.25f, 20)), 0.01f);
}

// The world position is read while the layout is at full size and serves as a local one later.
// With the markers' parent destroyed, the reset has to make a new one, and markers placed under it
// must follow the scale and height of the layout.
TEST_F(WaypointsTest, MarkersThatAreMadeOnTheTableTopBelongToTheLayout) {
  const Vec3 atFullSize = List().front()->LinkedIndicator->Owner().Position();
  World::Get().Destroy(&Manager().WaypointsParent());
  driver.RunFrames(2);
  SceneObject& layout = *World::Get().FindObject("LayoutRoot");
  layout.SetLocalScale(Vec3(0.1f));
  layout.SetPosition({0, 1, 0});
  Manager().ResetWaypointsExperience(nullptr);
  EXPECT_LT(glm::distance(List().front()->LinkedIndicator->Owner().Position(), layout.ToWorld(atFullSize)), 1e-3f);
}

// The package is a valid zip with the right entry, but its XML breaks off. The error must leave
// adding and saving possible, though the availability still reports the failure.
TEST_F(WaypointsTest, ADamagedPackageIsReportedAndLeavesThePanelUsable) {
  const auto model = ApplicationManager::Instance().CurrentBaseCADFile();
  ZipWriter writer;
  writer.Add(LoadWaypointsFile::kEntryName, "<WaypointsDefinition><Waypoints>");
  WebClientManager::Instance()->ExportWaypointExperienceAsync(model->Id, writer.Finish(), true).Result();
  Manager().ProcessWaypoints();
  program.Play(R"(expect "Failed to process the Waypoints data:*"
                  click "Error > Close"
                  click "AddViewpoint"
                  expect enabled "WaypointsPanel > Save")");
  EXPECT_EQ(Manager().WaypointsAvailability(), WaypointsAvailabilityState::ExperienceError);
}

// Save is clicked once. After the sign-in the save has to go on by itself until it reports
// success.
TEST_F(WaypointsTest, OfflineChangesAreSavedAfterASignIn) {
  WebClientManager::Instance()->SetEnabled(false);
  program.Play(R"(click "AddViewpoint"
                  expect enabled "WaypointsPanel > Reset"
                  click "WaypointsPanel > Save"
                  wait for "SignInDialog > Password" 30
                  fill "SignInDialog > User" demo@example.com
                  fill "SignInDialog > Password" brindlow
                  click "SignInDialog > Enter"
                  wait for "Waypoints Saved" 30)");
}

TEST_F(WaypointsTest, ALabelFadesAsTheUserComesClose) {
  const SceneObject& label = List().front()->LinkedIndicator->Label()->Owner();
  // The script takes the place of the feet. Subtracting the height of the player's collider puts
  // the collider level with the label, so the distance between them is exactly the one in the
  // table. The last entry repeats 6 m to show that the label comes back.
  const float bodyHeight = PlayerCollider::Instance->Owner().Position().y;
  for (const auto& [distance, alpha] : {std::pair(6.0f, 1.0f), {2.75f, 0.5f}, {1.0f, 0.0f}, {6.0f, 1.0f}}) {
    const Vec3 at = label.Position();
    program.Play(fmt::format("stand at {} {} {}", at.x - distance, at.y - bodyHeight, at.z));
    driver.RunFrames(3);
    EXPECT_NEAR(label.GetBelow<CanvasGroup>()->Alpha(), alpha, 0.02f) << distance;
  }
}

// The override replaces the model's own waypoints altogether: one marker, one row and no button
// for adding.
TEST_F(WaypointsTest, AnOverrideListTakesThePlaceOfTheModelsAndCannotBeEdited) {
  Manager().SetOverrideWaypoints(
      WaypointList{std::make_shared<Waypoint>("Lobby", "", WaypointType::FeetPosition, Vec3(3), 0)});
  Manager().ProcessWaypoints();
  program.Play("expect count \"WaypointMarker\" 1\nexpect \"WaypointRow Lobby\"\nexpect no \"AddViewpoint\"");
}

using FirstWaypointTest = WholeProgramTest;

// Stores a layout without waypoints, adds the first one and opens it again within the same run.
// The browser's knowledge of the stored package may be out of date in between, and that must not
// lead to a silent overwrite.
TEST_F(FirstWaypointTest, IsSavedWithAModelThatHadNoneAndFoundWithoutARestart) {
  const Bytes empty = SaveLayout::SaveToZipBytes(brindlow::Layout(), false, std::nullopt, nullptr);
  WebClientManager::Instance()
      ->ExportFactoryLayoutAsync(sample_layout::ModelId("13"), empty, false, "Belt study", Guid())
      .Result();
  const std::string open = R"(include choose-model "Conveyor"
                              click "ModelOverlay > Belt study")";
  const auto openAndAdd = [&] {
    program.Play(open);
    sample_layout::WaitUntilOpen(program);
    program.Play("click \"AddComponentPanel > Minimise\"\nwait until idle");
    WaypointsManager::Instance->WaypointsPanel()->ShowPanel();
    program.Play(R"(expect "This model has no waypoints yet."
                    expect no "Hide Waypoints"
                    click "AddStandingPoint"
                    expect no "This model has no waypoints yet.")");
  };
  // Ends with a line break so that further commands can be appended directly.
  const std::string leave = R"(expect "Waypoints Saved"
                               wait until gone "Waypoints Saved"
                               click "WaypointsPanel > Minimise"
                               include layout-cell Miscellaneous LeaveLayout
                               click "SaveQuestion > Don't save"
                               wait until gone LayoutRoot
                               )";
  program.Play("click \"Work on your own\"");
  openAndAdd();
  // The save itself still succeeds, as the message in the leaving script shows; a request that
  // follows it fails.
  program.Platform().SetSwitch("fail-every", "3");  // so the browser doesn't learn of them
  driver.GetLog().ExpectError("GetCADFileAsync");
  program.Play("click \"WaypointsPanel > Save\"\n" + leave + "platform switch fail-every 0");

  openAndAdd();  // as if there were none: they are not replaced unasked
  // The second list was begun from nothing, so overwriting leaves one point in storage, not two.
  program.Play("click \"WaypointsPanel > Save\"\nclick \"NewerCopy > Overwrite\"\n" + leave + open +
               "\nexpect log \"Obtained waypoints definition with 1 points\"");
}

// The error stays on the panel throughout. The menu and the question about leaving must remain
// within reach of the ray, and cancelling leaves the message as it was.
TEST_F(WaypointsTest, ThePanelHidesNeitherTheMenuNorItsQuestions) {
  Panel().ShowError("Waypoints", "The package is damaged.");
  program.Play(R"(point at "Arrange/Slot"
                  expect "Cells/SwapComponents"
                  include layout-cell Miscellaneous LeaveLayout
                  click "SaveQuestion > Cancel"
                  expect no SaveQuestion
                  expect "The package is damaged.")");
}

// Both packages hold the same XML, and the bad one differs in the name of its entry. One failure
// discards the good definition too, along with the two from the earlier read.
TEST_F(WaypointsTest, OneBadPackageFailsTheWholeRead) {
  const auto package = [&](const std::string& name, const std::string& entry) {
    ZipWriter writer;
    writer.Add(entry, XmlOf("<Waypoint/>"));
    WriteFile(program.Home() / name, AsText(writer.Finish()));
    return program.Home() / name;
  };
  const auto good = package("good.exp", "WaypointsDefinition.xml"), bad = package("bad.exp", "other.xml");
  LoadWaypointsFile reader;
  std::string error;
  ASSERT_TRUE(reader.LoadFromZips({good, good}, error));
  EXPECT_EQ(reader.WaypointsDefinitions->size(), 2u);
  EXPECT_FALSE(reader.LoadFromZips({good, bad}, error));
  EXPECT_FALSE(reader.WaypointsDefinitions);
  EXPECT_THAT(error, testing::StartsWith("Failed to process the Waypoints data:\n"));
}

}  // namespace
