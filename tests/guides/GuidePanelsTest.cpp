// The panels, tether, labels and media of the sample guide, in the running program.
#include "../support/WholeProgramTest.h"
#include "engine/core/World.h"
#include "engine/media/VideoPlayer.h"
#include "engine/render/MeshRenderer.h"
#include "engine/render/Surroundings.h"
#include "guides/model/GuideDataManager.h"
#include "guides/model/GuidesManager.h"
#include "guides/model/StepTracker.h"
#include "guides/objects/AnimationSceneryManager.h"
#include "guides/objects/GuideMediaManager.h"
#include "guides/objects/GuideModelsManager.h"
#include "guides/objects/GuidesMediaItem.h"
#include "guides/objects/LabelManager.h"
#include "guides/objects/TetherSphere.h"
#include "guides/ui/GuideSnapCommentManager.h"
#include "guides/ui/GuidesUI.h"
#include "input/gestures/GestureManager.h"
#include "model/tree/MeshNodeViewModel.h"
#include "shell/UnsavedWork.h"
#include "ui/messages/ErrorPanelViewModel.h"

namespace brindlow {
namespace {

using engine::Vec3;

// Each test plays scripts in the whole program and turns to the guide's own objects for what it
// checks in C++. Open ends at the start panel with the guide already loaded; from there a test
// starts as an author or includes start-guide for a trainee. Step numbers count from one.
class GuidePanelsTest : public WholeProgramTest {
 protected:
  void Open() { program.Play("click \"Work on your own\"\ninclude choose-guide \"Opening the gear unit\""); }
  void StartAsAuthor() {
    program.Play("click \"StartPanel > Author\"\nclick \"StartPanel > Start\"\nwait for StepPanel 60");
  }
  // Jumps straight to the step without the buttons of the panel. The two frames let the program
  // follow before the test looks at it.
  void GoTo(int step) {
    StepTracker::Instance->GoToStep(StepId(step));
    driver.RunFrames(2);
  }

  // Asked for anew on each call, because the manager goes with the scene of the guide and a kept
  // reference could outlive it.
  static GuideDataManager& Guide() { return GuidesManager::Instance->DataManager(); }
  // at() throws for a step the guide does not have; step 0 becomes -1, which turns into a huge
  // index and is out of range as well.
  static engine::Guid StepId(int step) { return Guide().Steps().at(step - 1); }
  // Gives the first object of that name. A missing one throws with the name in the message, so no
  // caller has to check for null.
  static GuidesObject& Named(const std::string& name) {
    for (GuidesObject* object : Guide().AllObjects())
      if (object->Name() == name) return *object;
    throw std::out_of_range("The guide has no " + name);
  }
  static int CountSceneryMeshes() {
    int count = 0;
    for (const char* name : {"WorldSurroundings", "LayoutRoot"})
      count += std::ranges::count_if(engine::World::Get().FindObject(name)->GetAllBelow<engine::MeshRenderer>(),
                                     &engine::Component::IsEnabled);
    return count;
  }
};

TEST_F(GuidePanelsTest, AnAuthorKeepsTheTextsAtLevel4AndTheEditsAfterARefusedSave) {
  Open();
  const std::string firstText = Guide().GetStepDescription(StepId(1));
  // Level 4 is picked as an operator before the role turns to author. The text of the step must
  // still be there afterwards.
  program.Play("click \"StartPanel > Operator\"\nclick \"StartPanel > Level 4\"");
  StartAsAuthor();
  program.Play(R"(
    click "StepPanel > Next"
    picture author
    fill StepField "Fetch the trolley.")");
  EXPECT_EQ(Guide().GetStepDescription(StepId(1)), firstText);
  // The step changes while the text field is still being edited. That has to close the keyboard
  // and store the text under step 2, where it was written.
  GoTo(3);
  program.Play("expect no Keyboard");
  EXPECT_EQ(Guide().GetStepDescription(StepId(2)), "Fetch the trolley.");

  // With fail-every 1 the save is refused and the author returns to the open guide. With 0 it
  // works: Save only keeps the guide open, so Quit can be pressed once more, and SaveAsNew ends in
  // the model browser.
  program.Play(R"(
    allow error "rror"
    platform switch fail-every 1
    click "StepPanel > Quit"
    picture save-question
    click "QuitPanel > Save"
    wait for SaveError 60
    picture save-refused
    click "SaveError > Close"
    click "QuitPanel/Header > Close"
    platform switch fail-every 0
    click "StepPanel > Quit"
    click "QuitPanel > Save only"
    wait for "Guide saved." 60
    wait until gone QuitPanel 30
    expect no ModelBrowser
    click "StepPanel > Quit"
    click "QuitPanel > SaveAsNew"
    # The overlay menu hides the panel, and must not end the save.
    press menu left
    wait 1
    press menu left
    wait for "Guide saved as:*Opening the gear unit_*" 60
    wait for ModelBrowser 60)");
}

TEST_F(GuidePanelsTest, AnAuthorSavesACopyAndGoesOnWriting) {
  Open();
  StartAsAuthor();
  // Saving a copy keeps the author in the guide, so what is discarded afterwards is the open
  // guide's state. Both the copy, with its suffix, and the original must then be among the tiles.
  program.Play(R"(
    click "StepPanel > Quit"
    click "QuitPanel > Save a copy"
    wait for "Guide saved as:*Opening the gear unit_*" 60
    wait until gone QuitPanel 30
    click "StepPanel > Quit"
    click "QuitPanel > Discard"
    wait for "Tiles > Opening the gear unit_*" 60
    expect "Tiles/Opening the gear unit")");
}

TEST_F(GuidePanelsTest, AnAuthorWhoCommentedInTheTestCanStillLeaveWithoutSaving) {
  Open();
  StartAsAuthor();
  program.Play(R"(
    click "StepPanel > Swap to Operator Mode"
    click "StepPanel > More"
    click "StepPanel > Comments"
    click AddText
    fill CommentField "Try again."
    key Enter
    click Accept
    wait for "Comment saved."
    click "StepPanel > Quit"
    picture quit-test
    click "QuitPanel > Discard")");
  const GuidesManager* session = GuidesManager::Instance;  // none once its scene has closed
  // Two states are right here: the session is gone, or it has neither a save at work nor a result.
  // Without the null check the outcome would depend on how fast the scene closes.
  EXPECT_FALSE(session && (session->SaveInProgress() || !session->LastSaveResult().empty()));
  program.Play("wait for ModelBrowser 30");
}

TEST_F(GuidePanelsTest, AProtectedGuideIsSavedAsNewAtTheDoorToo) {
  Open();
  StartAsAuthor();
  // Has to be set before the question is answered, since the plain Save button must then store a
  // new guide instead of replacing this one.
  Guide().SetGuideProtected(true);
  program.Play(R"(
    click "StepPanel > Swap to Operator Mode"
    click "StepPanel > More"
    click "StepPanel > Comments"
    click AddText
    fill CommentField "Try again.")");
  bool hasLeft = false;
  // The callback comes once the question is settled, so hasLeft also tells when the result of the
  // save can be read. It writes to a local variable, so the test has to wait for it before it
  // returns.
  UnsavedWork::Instance().Leave([&] { hasLeft = true; });
  program.Play("click \"SaveQuestion > Buttons/Save\"");
  driver.WaitFor("the way out", [&] { return hasLeft; }, 60);
  EXPECT_TRUE(GuidesManager::Instance->LastSaveWasAsNew());
}

TEST_F(GuidePanelsTest, ATraineesCommentsOutliveARefusedSave) {
  Open();
  // The typed text has to survive a No to quitting and the reopening of its panel. Once accepted,
  // the comment also has to survive the failed save, after which SaveQuestion offers it again.
  program.Play(R"(
    include start-guide 1
    click "StepPanel > More"
    click "StepPanel > Comments"
    click AddText
    expect disabled Accept
    fill CommentField "Try again."
    key Enter
    # They would begin anew, without the text.
    expect disabled AddText
    expect disabled AddPicture
    click "StepPanel > Quit"
    click "QuitPanel > No"
    click "StepPanel > Comments"
    expect text CommentField "Try again.*"
    click Accept
    wait for "Comment saved."
    allow error "rror"
    platform switch fail-every 1
    click "StepPanel > Quit"
    click "QuitPanel > Yes"
    wait for SaveError 60
    click "SaveError > Close"
    expect "SaveQuestion > Comments on the guide"
    platform switch fail-every 0
    click "SaveQuestion > Buttons/Save"
    wait for ModelBrowser 60)");
}

TEST_F(GuidePanelsTest, ATraineesCommentStaysWithItsStepAndIsSentThoughAnAuthorDiscardsTheGuide) {
  Open();
  program.Play(R"(
    include start-guide 1
    click "StepPanel > More"
    click "StepPanel > Comments"
    click AddText
    fill CommentField "Which switch?"
    click "StepPanel > Next"
    click Accept
    wait for "Comment saved."
    wait until gone "Comment saved."
    # The press on the cross takes no picture.
    click AddPicture
    clock real
    wait 1
    clock own
    click "CommentsPanel > Close"
    wait 1
    click "StepPanel > Comments")");
  // The text was begun on step 1 and accepted on step 2; it belongs to the step where it was
  // begun.
  EXPECT_EQ(Guide().Comments().back()->StepId(), StepId(1));

  // A message goes with its step, while the open comments panel stays.
  GuideSnapCommentManager::Instance->SnapEventPanel()->ShowError("Success", "The cover is off.");
  program.Play("expect SnapMessage");
  GoTo(3);
  program.Play("expect no SnapMessage\nexpect CommentsPanel");
  // Calling up the end panel directly spares the walk through the remaining steps. After the
  // restart the trainee's comment is still unsent while an author discards the guide, and it must
  // be sent even so.
  GuidesUI::Instance->ShowGuideCompletePanel();
  program.Play("picture result\nclick \"EndPanel > Restart\"");
  StartAsAuthor();
  program.Play(R"(
    click "StepPanel > Quit"
    click "QuitPanel > Discard"
    wait for "Comments saved." 60
    wait for ModelBrowser 60)");
}

TEST_F(GuidePanelsTest, TheTetherIsDraggedSurvivesTheOverlayMenuAndIsRemoved) {
  Open();
  StartAsAuthor();
  program.Play(R"(
    click "StepPanel > More"
    click "StepPanel > AddTether"
    expect no AddTether
    remember TetherSphere
    point at TetherSphere
    hold trigger
    move hand by -0.2 0.1 0
    release trigger
    expect moved TetherSphere by -0.2 0.1 0 within 0.04)");
  // Taken after the drag, because the script matches the movement with a tolerance of 0.04 and the
  // later comparison is exact.
  const Vec3 place = driver.Require("TetherSphere").Position();
  program.Play("press menu left\nexpect no TetherSphere");
  // Saved while the overlay menu hides the sphere: being hidden must not change the place that is
  // stored.
  TetherSphere::Instance->SaveStepTetherPosition();
  EXPECT_EQ(Guide().GetTetherPosition(StepId(1)), place);
  program.Play("press menu left\nexpect TetherSphere");

  // The trigger stays pressed while the step changes, so the sphere has to be let go without a
  // release. The stick moving the head afterwards shows that the hold no longer stands in the way.
  program.Play("point at TetherSphere\nhold trigger\nwait 0.1");
  EXPECT_TRUE(TetherSphere::Instance->IsHolding());
  GoTo(3);
  EXPECT_FALSE(TetherSphere::Instance->IsHolding());
  program.Play("release trigger\nremember @head\npush 0 -1\nwait 1\npush 0 0\nexpect moved @head");

  GoTo(1);
  program.Play("click \"StepPanel > RemoveTether\"\nexpect no TetherSphere\nexpect AddTether");
  // A position of zero stands for a step without a tether.
  EXPECT_EQ(Guide().GetTetherPosition(StepId(1)), Vec3(0));
}

TEST_F(GuidePanelsTest, LabelsArePagedDraggedAndEndWithTheirStep) {
  Open();
  program.Play("include start-guide 1");
  LabelManager& labels = *LabelManager::Instance;
  GuidesObject& drive = *GuideModelsManager::Instance->LoadedObjects().front();
  labels.GenerateLabelsForGuidesObject(drive, drive.MaxTreeLevel());
  const int count = static_cast<int>(labels.LabelsThisLevel().size());
  // With two labels both pages would show one each, and the counts below could not tell them
  // apart. From three on the pages differ: 3 labels give pages of 2 and 1.
  ASSERT_GE(count, 3);
  labels.SetMaximumLabels(count - 1);
  // A maximum of 0 is ignored, so the page size from the line before still gives two pages.
  labels.SetMaximumLabels(0);
  EXPECT_EQ(labels.MaxPages(), 2);
  // Going back from the first page wraps round to the last, which holds the one label left over;
  // the shape's label makes it 2.
  labels.PreviousPage();
  program.Play("expect count \"LabelContainer > Tag\" 2");  // with that of the step's shape
  // Going on from the last page wraps round to the first: count - 1 labels and the one of the
  // shape make count.
  labels.NextPage();
  program.Play(fmt::format("expect count \"LabelContainer > Tag\" {}\npicture labels", count));
  labels.GenerateLabelsForGuidesObject(drive, 99);  // all leaves
  EXPECT_GE(std::ssize(labels.LabelsThisLevel()), count);
  for (const auto& model : GuideModelsManager::Instance->LoadedObjects()) {
    if (!model->IsComponent() && !model->IsAnimatedModel()) continue;
    // An inactive object gets no labels, so the label of the shape is the one that remains.
    model->SetActiveState(false);
    labels.GenerateLabelsForGuidesObject(*model, model->MaxTreeLevel());
    program.Play("expect count \"LabelContainer > Tag\" 1");
  }

  GoTo(3);
  MeshNodeViewModel* glass = Named("Oil sight glass").Owner().GetBelow<MeshNodeViewModel>();
  // A label for a right selection stays and can be dragged, while one for a wrong selection has to
  // vanish by itself within the 3 given below.
  labels.GenerateLabelOnSelection(true, glass, "Right");
  labels.GenerateLabelOnSelection(false, Named("Breather").Owner().GetBelow<MeshNodeViewModel>(), "Wrong");
  program.Play(R"(
    expect LabelContainer/Wrong
    picture selections
    wait until gone LabelContainer/Wrong 3
    remember LabelContainer/Right
    point at LabelContainer/Right/Tag/Text
    hold trigger
    move hand by 0 0.2 0
    release trigger
    expect moved LabelContainer/Right by 0 0.2 0 within 0.03)");
  // Going on to step 4 the glass still counts as labelled; going back to step 2, before the
  // selection, its label must be gone.
  GoTo(4);
  EXPECT_TRUE(labels.LabelAlreadyGenerated(glass));
  GoTo(2);
  program.Play("expect no LabelContainer/Right");
}

TEST_F(GuidePanelsTest, SceneryComesBackAsItWas) {
  Open();
  program.Play("include start-guide 1");
  GoTo(12);
  // Hidden by hand before the scenery goes, so that a restore which simply switched everything on
  // would be noticed at the end.
  Named("Workbench").Owner().SetActive(false);
  program.Play("click \"StepPanel > Animation\"");
  program.Play("wait 1\nwait until idle");
  // Counted once the program is idle, because the room transition hides far parts and a number
  // taken earlier could not be reached again.
  const int drawn = CountSceneryMeshes();
  const auto sky = engine::Surroundings::Active().sky;
  program.Play("press menu\npress menu\nwait 0.5");  // from Walk to Teleport, which marks the room's floor
  program.Play("click Scenery\nexpect disabled Scenery\nexpect enabled Scenery\nwait 1\npicture no-scenery");
  EXPECT_EQ(CountSceneryMeshes(), 0);
  program.Play("press menu");
  program.Play("expect no \"Tool trolley\"\nclick \"GuideAnimationsPanel > Close\"\nwait for \"Tool trolley\"");
  driver.WaitFor("the room transition to hide far parts again", [&] { return CountSceneryMeshes() == drawn; });
  EXPECT_EQ(engine::Surroundings::Active().sky, sky);
  EXPECT_FALSE(Named("Workbench").Owner().IsActive());
}

TEST_F(GuidePanelsTest, AVideoPlaysWindsAndStopsWithItsStep) {
  Open();
  // The video runs by real time, so the program's own clock is not used here.
  program.Play("include start-guide 1\nclock real");
  GoTo(7);
  // The reference is used again after the step was left and entered once more, so it counts on the
  // panel staying the same object.
  const engine::VideoPlayer& player = *driver.Require("GuideVideoPanel").Get<engine::VideoPlayer>();
  program.Play("click \"GuideVideoPanel > FastForward\"");
  // Winding has to stop exactly at the length, and rewinding exactly at 0, or these comparisons
  // would run into their time limit.
  driver.WaitFor(
      "the end", [&] { return player.Time() == player.Length(); }, 120);
  program.Play("click \"GuideVideoPanel > Rewind\"");
  driver.WaitFor(
      "the beginning", [&] { return player.Time() == 0; }, 120);
  program.Play("click \"GuideVideoPanel > Play\"");
  driver.WaitFor(
      "playing", [&] { return player.Time() > 0; }, 60);
  GoTo(8);
  GoTo(7);
  // Coming back prepares the video again so that a picture shows, but the playing begun before
  // must not go on.
  driver.WaitFor(
      "its picture", [&] { return player.IsPrepared(); }, 60);
  EXPECT_FALSE(player.IsPlaying());
}

TEST_F(GuidePanelsTest, ANewMediumShowsFromItsStepOnAndAnUnusableOneIsReported) {
  Open();
  StartAsAuthor();
  GoTo(3);
  const auto add = [](int index) {
    return engine::StartRoutine(GuideMediaManager::Instance->CreateNewMediaItem(index));
  };
  engine::RoutineHandle adding = add(0);
  // The handle turns false when its routine has ended; before that the new object may not be in
  // the list yet.
  driver.WaitFor("the picture", [&] { return !adding; });
  const GuidesMediaItem& added = *Guide().MediaObjects().back();
  const Vec3 place = added.ActiveTransform()->Position();
  // Added on step 3, the medium is hidden on step 2 and shown from 3 to the late step 13. Its
  // place stays the same even where it is hidden.
  for (const auto& [step, isShown] : {std::pair(2, false), {3, true}, {13, true}}) {
    GoTo(step);
    EXPECT_EQ(added.ActiveTransform()->IsActive(), isShown) << step;
    EXPECT_EQ(added.ActiveTransform()->Position(), place) << step;
  }

  // The type is told from the name, so the new ending alone makes the medium unusable.
  Guide().Media()[1]->SetName("Notes.txt");
  adding = add(1);
  program.Play("expect text GuideError \"*Notes.txt. Unrecognised media type.\"\nclick \"GuideError > Close\"");
  // The routine has to end after the error as well, and the medium keeps the one instance it had.
  driver.WaitFor("the end of the load", [&] { return !adding; });
  EXPECT_EQ(Guide().Media()[1]->Instances().size(), 1u);
}

}  // namespace
}  // namespace brindlow
