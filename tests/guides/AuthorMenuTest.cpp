// What the tours of authoring don't reach: refusals, failures and interruptions, in the sample guides.
#include <fstream>

#include "../support/WholeProgramTest.h"
#include "guides/author/groups/GroupMultiSelectHandler.h"
#include "guides/author/groups/NodeGroupManager.h"
#include "guides/author/info/AuthorMenuInfoPanel.h"
#include "guides/author/media/MediaPanel.h"
#include "guides/hands/GuidesGrabBehaviour.h"
#include "guides/hands/GuidesManipulationHandler.h"
#include "guides/model/GuideDataManager.h"
#include "guides/model/GuidesManager.h"
#include "guides/model/StepTracker.h"
#include "guides/objects/AssemblyNodeGroup.h"
#include "guides/objects/GuideAssembly.h"
#include "guides/objects/GuideAssemblyNode.h"
#include "guides/objects/GuideMediaManager.h"
#include "guides/objects/GuidesGhost.h"
#include "model/outline/ActiveOutlineEffects.h"
#include "model/tree/CADNode.h"
#include "shell/UnsavedWork.h"

namespace brindlow {
namespace {

// Drives the running program with script lines given to program.Play and then reads the outcome
// from the guide objects behind the menus. Open brings up a sample guide and Author goes on into
// authoring it, so a test calls one of them before the static helpers, which go through the
// Instance pointers. Steps and picks that need no menu are done by code, which keeps the scripts
// to what the test is about.
class AuthorMenuTest : public WholeProgramTest {
 protected:
  void Open(const std::string& guide) {
    program.Play(fmt::format("click \"Work on your own\"\ninclude choose-guide \"{}\"", guide));
  }
  void Author() {
    Open("Opening the gear unit");
    program.Play("include start-authoring");
  }
  static GuideDataManager& Guide() { return GuidesManager::Instance->DataManager(); }
  static AuthorMenuInfoPanel& Info() { return *AuthorMenuInfoPanel::Instance; }
  // Finds a node by its present name and throws when there is none, so a wrong name ends the test
  // with a message. Once a test renames a node, the old name no longer finds it; such a test keeps
  // the reference it took before.
  static GuideAssemblyNode& Node(const std::string& name) {
    for (GuideAssemblyNode* node : Guide().NodeObjects())
      if (node->Name() == name) return *node;
    throw std::out_of_range("The guide has no " + name);
  }
  // Hands the node straight to the active multi-select handler, without a ray. A group view has to
  // be in its selection mode first, as it supplies that handler.
  static void Pick(const std::string& name) {
    NodeGroupManager::Instance->ActiveMultiSelectHandler()->AddNode(*Node(name).CADNode(), false);
  }
};

TEST_F(AuthorMenuTest, GroupsRefuseNodesAndNamesThatWouldNotLoadAgain) {
  Author();
  Info().ShowInfoForGuidesObject(Node("Breather"), false);
  program.Play("click GroupsTab\nclick NewGroup");
  // Of these four picks two become members. The refused ones are simply missing from the list, so
  // the script counts rows instead of looking for an error.
  for (const char* name : {"Breather", "Gear drive GU 250", "Input bearing cover", "Drain plug"}) Pick(name);
  // Names are compared without their blanks: "Bearing Covers" and " BearingCovers" both clash with
  // the existing BearingCovers. A refused rename puts the old name back into its field. "Plu gs"
  // is accepted although it shortens to Plugs, because that is the group's own name and not
  // another group's.
  program.Play(R"(expect count "PickedNodes > Member *" 2
                  fill NewName "Bearing Covers"
                  key Enter
                  click "CreateGroup > Create"
                  expect text GroupError "Group name 'BearingCovers' already exists*"
                  click "GroupError > Close"
                  fill NewName Plugs
                  key Enter
                  click "CreateGroup > Create"
                  expect text ObjectName Plugs
                  fill ObjectName "Bearing Covers"
                  key Enter
                  expect text ObjectName Plugs
                  click "GroupList > Plugs"
                  fill GroupName " BearingCovers"
                  key Enter
                  click "GroupError > Close"
                  expect text GroupName Plugs
                  fill GroupName "Plu gs"
                  key Enter
                  expect text ObjectName "Plu gs")");
  // Neither the refused renames nor the accepted one may cost the group a member.
  EXPECT_EQ(Node("Drain plug").Group()->NodesInGroup().size(), 2u);
}

TEST_F(AuthorMenuTest, LeavingAGroupViewGivesTheTriggerBack) {
  Author();
  for (const char* view : {"NewGroup", "JoinGroup"}) {
    // Three ways out of a group view: another tab, another panel, another step. With the two views
    // this makes six rounds, each of which has to end with ordinary grabbing.
    for (const char* leave : {"click ActionsTab", "click ShowMedia\nclick ShowInfo", "click \"StepPanel > Next\""}) {
      SCOPED_TRACE(fmt::format("{}, {}", view, leave));
      // The last way out moves on by a step, so each round returns to the first one before it
      // opens the menu.
      StepTracker::Instance->GoToStep(Guide().Steps().front());
      Info().ShowInfoForGuidesObject(Node("Breather"), false);
      program.Play(fmt::format("click GroupsTab\nclick {}", view));
      const GuidesGrabBehaviour& grab = *GuidesGrabBehaviour::Instance;
      // The view must have taken the trigger from ordinary grabbing, either by switching grab mode
      // off or by turning it to picking nodes.
      ASSERT_TRUE(!grab.GrabModeEnabled() || grab.GroupNodeSelectionModeEnabled());
      // A pick needs the selection mode. It leaves an outline on the plug, which the last check of
      // the round expects to be gone.
      if (grab.GroupNodeSelectionModeEnabled()) Pick("Drain plug");
      program.Play(leave);
      EXPECT_TRUE(grab.GrabModeEnabled() && !grab.GroupNodeSelectionModeEnabled());
      EXPECT_FALSE(ActiveOutlineEffects::Contains(Node("Drain plug").CADNode()));
    }
  }
}

TEST_F(AuthorMenuTest, ALockIsStoredAndResumesTheManipulationButALimitEndsIt) {
  Author();
  GuideAssemblyNode& breather = Node("Breather");
  Info().ShowInfoForGuidesObject(breather, false);
  // Switching the lock on restarts the manipulation under the new constraint. The wait gives it
  // time to come back, and the part must not have jumped meanwhile.
  program.Play(R"(
    click ConstraintsTab
    switch on Manipulate
    remember Breather
    switch on "ConstraintsPanel/Y > LockMove"
    wait 0.2
    expect moved Breather by 0 0 0)");
  EXPECT_TRUE(GuidesManipulationHandler::IsManipulating());
  // The lock is read from the guide's data and not from the panel, which shows that it was stored
  // while the box stayed in use.
  EXPECT_TRUE(Guide().GetConstraints(breather).value().LockManipulationIn(TransformConstraints::Axis::Y));
  // A limit takes the other path: moving the slider switches Manipulate off. The value counts as a
  // rotational limit in the stored constraints.
  program.Play("slide \"ConstraintsPanel/Z > Minimum\" to 0.25\nexpect off Manipulate");
  EXPECT_TRUE(Guide().GetConstraints(breather).value().HasRotationalLimits());
}

TEST_F(AuthorMenuTest, AfterUndoAndRedoTheManipulationBoxIsBack) {
  Author();
  Info().ShowInfoForGuidesObject(Node("Breather"), false);
  // The second pull on MoveTop comes after an undo and so shows that the restored box really
  // works, not just that its switch is on. Undo with -1 is the redo; after it the cap is away from
  // its remembered place again and the handle must still exist until Manipulate is switched off.
  program.Play(R"(
    switch on Manipulate
    remember Breather/MESH_Cap
    include hold-and-move MoveTop 0 0.2 0
    include undo 1
    expect moved Breather/MESH_Cap by 0 0 0
    expect on Manipulate
    include hold-and-move MoveTop 0 0.2 0
    expect moved Breather/MESH_Cap
    include undo 1
    include undo -1
    expect moved Breather/MESH_Cap
    expect MoveTop
    switch off Manipulate
    expect no MoveTop)");
  // The box had taken grab mode away; switching it off has to hand it back.
  EXPECT_TRUE(GuidesGrabBehaviour::Instance->GrabModeEnabled());
}

TEST_F(AuthorMenuTest, TheNameOfAnUndetachedPartDoesNotBecomeItsAssemblys) {
  Author();
  GuideAssembly& assembly = *Node("Breather").ParentAssembly();
  const std::string name = assembly.Name();
  // The panel gets the assembly together with the transform of a part below the Breather that is
  // no node of its own. The name field then shows something that does not belong to the assembly,
  // and confirming it with Enter must not write it there.
  Info().ShowInfoForNode(assembly, *Node("Breather").CADNode()->Children().at(0)->Transform());
  program.Play("expect Detach\nclick ObjectName\nkey Enter\nwait 0.5");
  EXPECT_EQ(assembly.Name(), name);
}

TEST_F(AuthorMenuTest, ANameThatIsBeingTypedIsSaved) {
  Author();
  GuideAssemblyNode& breather = Node("Breather");
  Info().ShowInfoForGuidesObject(breather, false);
  // There is no Enter here: the keyboard is still open when the save starts, so saving itself has
  // to take over the typed text.
  program.Play("fill ObjectName Vent\nexpect Keyboard");
  GuidesManager::Instance->SaveGuide(false);
  EXPECT_EQ(breather.Name(), "Vent");
  // The save goes on after SaveGuide has returned, so the test waits for its end before it lets go
  // of the program.
  driver.WaitFor(
      "the save", [] { return !GuidesManager::Instance->SaveInProgress(); }, 60);
}

TEST_F(AuthorMenuTest, AGhostsMessageThatIsBeingTypedIsKeptUnlessItsStepIsLeft) {
  Author();
  const GuideAssemblyNode& breather = Node("Breather");
  // The cases build on each other, because each starts from the message the one before has left.
  // "Dry" is dropped on leaving the step, so "Clean" from the first case is still there; the
  // second "Dry" is kept when the quit panel is opened and closed. Cancel does not return to
  // "Oiled" but leaves the message empty.
  const struct {
    const char *typed, *way, *kept;
  } cases[] = {
      {"Clean", "click \"StepPanel > Swap to Operator Mode\"\nclick \"StepPanel > Swap to Author Mode\"", "Clean"},
      {"Dry", "click \"StepPanel > Next\"\nclick \"StepPanel > Back\"", "Clean"},
      {"Dry", "click \"StepPanel > Quit\"\nclick \"QuitPanel/Header > Close\"", "Dry"},
      {"Oiled",
       "raise left\nclick AddGhost\nclick \"Ghost 2 > GhostMessage\"\nclick \"Ghost 2 > DeleteGhost\"\nrest left",
       "Oiled"},
      {"Tight", "click \"SnapComment > Cancel\"", ""},
  };
  // Enter ends the typing in the field but leaves the comment panel open, as the case that clicks
  // its Cancel shows. The message is therefore still pending when the way out is played.
  const auto type = [&](const char* text) {
    program.Play(fmt::format(
        "raise left\nclick GhostMessage\nfill SnapComment/Content/CommentField {}\nkey Enter\nrest left", text));
  };
  Info().ShowInfoForGuidesObject(Node("Breather"), false);
  program.Play("click GhostsTab\nclick AddGhost");
  for (const auto& [typed, way, kept] : cases) {
    type(typed);
    program.Play(way);
    EXPECT_EQ(breather.GhostsThisStep().at(0)->SnapCommentText(), kept) << way;
    // Some of the ways close or change the menu, so it is brought back to the Breather for the
    // next case.
    Info().ShowInfoForGuidesObject(Node("Breather"), false);
  }

  type("Tight");
  bool hasLeft = false;
  // Leave runs its callback once the question is answered and the save is done. The last case left
  // the message empty, so finding "Tight" afterwards means that this way out has stored it.
  UnsavedWork::Instance().Leave([&] { hasLeft = true; });
  program.Play("click \"SaveQuestion > Buttons/Save\"");
  driver.WaitFor(
      "the way out", [&] { return hasLeft; }, 60);
  EXPECT_EQ(breather.GhostsThisStep().at(0)->SnapCommentText(), "Tight");
}

TEST_F(AuthorMenuTest, AGuideThatCouldNotBeSavedIsNotProtected) {
  Author();
  // Set before Protect is clicked, so that the save which belongs to protecting fails. The two
  // allowed errors are the ones this failure brings up.
  program.Platform().SetSwitch("fail-every", "1");
  program.Play(R"(allow error "failed to save guide"
                  allow error ExportGuide
                  switch on "StepPanel > More"
                  click "StepPanel > Settings"
                  click Protect
                  click "ProtectQuestion > Yes"
                  wait for "The guide was not saved." 60)");
  // The flag has to follow the save: were it set first, the open guide would count as protected
  // although its file is not.
  EXPECT_FALSE(Guide().GuideProtected());
}

TEST_F(AuthorMenuTest, ThumbnailsAreBuiltOnceAndSkipAPictureThatCannotBeRead) {
  Open("Changing the oil");
  Data::Media& picture = *Guide().Media().front();
  std::filesystem::path file;
  // The path goes in as a parameter, not as a capture. Parameters are kept in the coroutine's
  // frame, while captures would die with the temporary lambda at the end of this statement, before
  // the routine has finished.
  engine::StartRoutine([](std::filesystem::path* found) -> engine::Routine {
    *found = co_await GuideMediaManager::Instance->RequestMediaFile(0);
  }(&file));
  driver.WaitFor("the picture's file", [&] { return !file.empty(); });
  // The time has to be read before the file is overwritten, as writing changes it.
  const auto fresh = std::filesystem::last_write_time(file);
  std::ofstream(file) << "no picture";
  std::filesystem::last_write_time(file, fresh);  // or the cache would fetch it again
  // Without its loaded sprite the picture has to be read from the spoilt file.
  picture.SetImageSprite(nullptr);

  MediaPanel& panel = *MediaPanel::Instance;
  // The second call comes while the first may still be at work. If both added their thumbnails,
  // the counts below would double, for example 8 models instead of 4 and 18 tools instead of 9.
  panel.PopulateThumbnails();
  panel.PopulateThumbnails();
  program.Play("include start-authoring\nclick ShowMedia\nexpect enabled Categories/PointClouds\nwait until idle");
  using enum Thumbnail::Type;
  for (const auto& [type, count] : {std::pair{Model, 4u}, {Animated, 1u}, {Media, 1u}, {Tool, 9u}})
    EXPECT_EQ(panel.GetThumbnailsOfType(type).size(), count) << static_cast<int>(type);
}

}  // namespace
}  // namespace brindlow
