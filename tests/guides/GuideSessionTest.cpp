// Opening, playing, saving and leaving a guide in the running program.
#include <gmock/gmock.h>

#include "../support/FaultyProxy.h"
#include "../support/WholeProgramTest.h"
#include "engine/math/Math.h"
#include "engine/render/Camera.h"
#include "guides/model/GuideDataManager.h"
#include "guides/model/GuidesManager.h"
#include "guides/model/package/GuideDataSaver.h"
#include "guides/model/package/LoadGuideFile.h"
#include "guides/model/package/SaveGuide.h"
#include "guides/model/playback/AutoPlaybackManager.h"
#include "guides/model/ProgressTracker.h"
#include "guides/model/StepTracker.h"
#include "guides/objects/AssemblyNodeGroup.h"
#include "guides/objects/GuideAssemblyNode.h"
#include "guides/objects/GuideModelsManager.h"
#include "guides/objects/GuidesComponent.h"
#include "guides/objects/GuidesMediaItem.h"
#include "guides/objects/PointCloudObject.h"
#include "guides/objects/ToolActivator.h"
#include "guides/ui/GuideStartPanel.h"
#include "guides/ui/GuidesUI.h"
#include "guides/ui/StepPanel.h"
#include "model/tree/CADNode.h"
#include "shell/ExperienceState.h"
#include "shell/Managers.h"
#include "web/cache/FileCacheManager.h"
#include "web/LatestRecord.h"
#include "web/WebClientManager.h"

namespace brindlow {
namespace {

using engine::Guid;

// Upload replaces the package under this id and Stored reads it back, so a test can compare what
// it put there with what the program has saved since.
const Guid kListedGuide = *Guid::Parse("b21d1005-0000-4000-8000-000000000001");
const Guid kGearDrive = *Guid::Parse("b21d1002-0000-4000-8000-000000000001");
const Guid kUnusedModel = *Guid::Parse("b21d1002-0000-4000-8000-000000000002");  // so not in the cache
const Guid kPicture = *Guid::Parse("b21d1007-0000-4000-8000-000000000003");
const Guid kHallScan = *Guid::Parse("b21d1007-0000-4000-8000-000000000020");

// Three steps. On the second, "Drive" is to be selected and moved.
GuideXML SmallGuide() {
  GuideXML guide;
  guide.Name = "Small";
  guide.ProtectGuide = {false};
  GuideXML::Component drive{.Name = "Drive"};
  GuideXML::Task& task = guide.Tasks.emplace_back();
  for (int i = 0; i < 3; ++i) {
    // The step is pushed before its record is made, because the record refers to the step by the
    // id that is read back from task.Steps[i].
    task.Steps.push_back({.Description = "Do it", .StepID = Guid::New()});
    drive.ComponentPositions.push_back({.StepId = task.Steps[i].StepID, .StartPos = {{0, 0.3f, 2}}, .Visible = {true}});
  }
  // Index 1 is the second step. Its ghost lies one unit along x from the start, (0, 0.3, 2) to (1,
  // 0.3, 2), so this step stays unfinished until "Drive" has been both selected and moved. Tests
  // that need work on the last step add it at index 2.
  drive.ComponentPositions[1].SelectionRequirement = {true};
  drive.ComponentPositions[1].GhostPositions.push_back({.Pos = {{1, 0.3f, 2}}});
  guide.Models.push_back({.Id = kGearDrive, .Name = "Gear drive", .Components = {drive}});
  return guide;
}

// Runs guides in the whole program: a package is uploaded, chosen in the browser and then started
// in a mode. The short accessors below dereference GuidesManager::Instance and
// StepTracker::Instance. The manager is null until a guide is being opened and again after it has
// been left, so conditions that may run at those times test the pointer first.
class GuideSessionTest : public WholeProgramTest {
 protected:
  // Puts the package in place of a listed guide's, and chooses that in the browser.
  void Choose(engine::Bytes package, const char* expectedError = nullptr) {
    // The package has to be in place before the tile is clicked, since the click makes the program
    // load it. The expected error is announced before the click for the same reason: loading is
    // what logs it.
    Upload(std::move(package));
    program.Play("click \"Work on your own\"\ninclude find-guide Small");
    if (expectedError) driver.GetLog().ExpectError(expectedError);
    driver.Click("Tiles/Small");
  }
  static void Upload(engine::Bytes package) {
    // Goes to the platform directly, past any open session, which is how tests play somebody else
    // who saves. The assertion needs the result, so the upload is over when this returns. An
    // ASSERT leaves only this helper, and the calling test runs on after a failure here.
    auto upload = WebClientManager::Instance()->ExportGuideAsync(kListedGuide.ToText(), std::move(package), "Small",
                                                                 true, "", "");
    ASSERT_EQ(upload.Result(), "Small");
  }
  void Start(const GuideXML& guide, Mode mode, GuideDifficulty level = GuideDifficulty::Level1) {
    // Takes a guide from memory to an open step: it is packed, uploaded, chosen and started. The
    // wait is for the guide's data alone; tests that need all models loaded first wait for
    // IsGuideLoaded themselves.
    Choose(SaveGuide::SaveToZipBytes(guide));
    WaitUntil([] { return GuidesManager::Instance && Session().HasGuideData(); });
    Restart(mode, level);  // while its models are still loading
  }
  void Restart(Mode mode, GuideDifficulty level = GuideDifficulty::Level1) {
    // Serves for a first start after Choose as well as for another run of an open guide. It
    // returns once the step is loaded, so a test can use the step's objects on its next line.
    Session().StartGuide(mode, level);
    WaitUntil([] { return Steps().IsStepLoaded(); });
  }
  void Save(bool asNew) {
    // Returns when the save is over, whether it worked or not. Tests ask LastSaveSucceeded and
    // LastSaveResult for the outcome.
    Session().SaveGuide(asNew);
    WaitUntil([] { return !Session().SaveInProgress(); });
  }
  static GuideXML Stored() {
    // Asks for the latest package by id alone and reads it with a reader of its own, so the answer
    // is what the platform holds and not what the open session has in memory. It also works with
    // no guide open.
    auto record = std::make_shared<brindlow::Guide>();
    record->Id = kListedGuide;
    LoadGuideFile reader;
    std::string error;
    EXPECT_TRUE(reader.LoadFromZip(*Managers::Get<FileCacheManager>()->RequestLatest(record), error)) << error;
    return *reader.TakeGuideXML();
  }
  static std::vector<std::string> CommentsOf(const GuideXML& guide) {
    // Keeps the stored order and gives a comment without text as "", so the list has one entry for
    // each stored comment.
    std::vector<std::string> comments;
    for (const GuideXML::Comment& comment : guide.Comments) comments.push_back(comment.CommentText.value_or(""));
    return comments;
  }
  void WaitUntil(const std::function<bool()>& holds) { driver.WaitFor("the guide", holds, 120); }
  void ExpectBackInBrowser() {
    // Leaving takes a while. The manager has to be gone and the layout closed before the running
    // flag and the browser are looked at.
    WaitUntil([] { return !GuidesManager::Instance && !ExperienceState::Instance().IsLayoutOpen(); });
    EXPECT_FALSE(ExperienceState::Instance().IsGuideRunning());
    program.Play(R"(wait for "ModelBrowser" 60)");
  }

  static GuidesManager& Session() { return *GuidesManager::Instance; }
  static StepTracker& Steps() { return *StepTracker::Instance; }
  static GuideDataManager& Guide() { return Session().DataManager(); }
  static GuidesComponent& Drive() { return *Guide().ComponentObjects().at(0); }
  // One entry for each failed step, not for each failure: two failures on a step are one entry
  // with a MinorFailCount of 2.
  static const std::vector<StepAnalytics>& Failures() { return Session().ProgressTracker().StepFailures(); }
};

TEST_F(GuideSessionTest, AnUnreadablePackageLeadsBackToTheBrowser) {
  // The document is packed under another entry name than the one the reader looks for, so the zip
  // itself opens but no guide is found in it.
  Choose(ZipUtilities::SaveToZipBytes(SmallGuide(), "other.xml"),
         "Error loading Guide: The experience definition data could not be found!");
  // Missing holds the expected errors that haven't been logged yet, so an empty list means that
  // the message has come.
  WaitUntil([&] { return driver.GetLog().Missing().empty(); });
  ExpectBackInBrowser();
  driver.TakePicture("error");
}

TEST_F(GuideSessionTest, ADuplicateIdIsShownAndClosingLeaves) {
  GuideXML guide = SmallGuide();
  // The fourth step is a full copy of the first, id included. Records refer to steps by id, so
  // that id would no longer name one step.
  guide.Tasks[0].Steps.push_back(guide.Tasks[0].Steps[0]);
  Choose(SaveGuide::SaveToZipBytes(guide), "Two steps have the same id");
  program.Play(R"(
    wait for "StepError" 120
    wait 1
    picture error
    click "StepError > Close")");
  ExpectBackInBrowser();
}

TEST_F(GuideSessionTest, ItsLayoutIsNotLoweredBelowItsObjects) {
  // Spelled out rather than left to Choose, because the height offset has to be switched on
  // between opening the browser and clicking the tile.
  Upload(SaveGuide::SaveToZipBytes(SmallGuide()));
  program.Play(R"(click "Work on your own"
    wait for "ModelBrowser > Search" 30
    wait until idle
    switch on "ModelBrowser > Height offset"
    include find-guide Small
    click Tiles/Small)");
  WaitUntil([] { return GuidesManager::Instance && Session().HasGuideData(); });
  // The guide must have taken back what the switch turned on, or the layout would stand lower than
  // the objects, which keep their stored positions.
  EXPECT_FALSE(ExperienceData::HonourHeightOffset);
}

TEST_F(GuideSessionTest, AMissingModelIsNamedAndTheGuideGoesOn) {
  GuideXML guide = SmallGuide();
  // The lost model goes in front, which moves the gear drive to index 1. Drive() still takes the
  // first component object, so finding "Drive" there shows that the missing model has made no
  // object.
  guide.Models.insert(guide.Models.begin(), {.Id = Guid::New(), .Name = "Lost pump", .Components = {{.Name = "Pump"}}});
  Choose(SaveGuide::SaveToZipBytes(guide), guide.Models[0].Id.ToText().c_str());
  WaitUntil([] { return GuideStartPanel::Instance && GuideStartPanel::Instance->IsShowingError(); });
  program.Play(R"(
    wait for "Failed to find model 'Lost pump'*"
    wait 1
    click "GuideError > Close")");
  Restart(Mode::Operator);
  EXPECT_EQ(Drive().Name(), "Drive");
  // Index 0 is the lost pump. Its record has to outlive the failed load although nothing in the
  // scene stands for it.
  EXPECT_EQ(Guide().Models()[0]->Components().size(), 1u);  // a save keeps it
}

TEST_F(GuideSessionTest, ShowsItsScanAndNamesAScanAndAVideoThatAreMissing) {
  GuideXML guide = SmallGuide();
  // The fresh ids belong to nothing on the platform, so those files can't be found. The hall scan
  // is found by its id, while its Name holds a path.
  guide.PointClouds = {{.Name = "Lost.pts", .Id = Guid::New(), .ReadOneLineInEvery = 1},
                       {.Name = "../Hall.pts", .Id = kHallScan, .ReadOneLineInEvery = 20}};
  guide.Media.push_back({.Id = Guid::New(), .Name = "Lost.mp4", .Instances = {{}}});
  Choose(SaveGuide::SaveToZipBytes(guide));
  // Both messages come in the same GuideError panel, so the first has to be closed before the
  // second can be waited for.
  program.Play(R"(
    wait for "Failed to find point cloud 'Lost.pts'*" 120
    wait 1
    click "GuideError > Close"
    wait for "Failed to load media: Lost.mp4*" 120)");
  WaitUntil([] { return Guide().PointCloudAlreadyLoaded(kHallScan); });  // its progress panel has gone
  program.Play("wait 1\nclick \"GuideError > Close\"");
  Restart(Mode::Author);
  program.Play("picture scan");
  // The lost scan keeps its place in the data at index 0, which leaves the hall scan at 1.
  const engine::Ref<PointCloudObject> scan = Guide().PointClouds()[1]->LinkedObject();
  EXPECT_GT(scan->Bounds().Size().x, 5);
  EXPECT_EQ(Guide().Media()[0]->Instances().size(), 1u);  // a save keeps it

  scan->Delete();
  // The object goes some time after Delete, and the reference turns null when it has. By then its
  // record is gone too, which leaves one of the two: that of the lost scan.
  WaitUntil([&] { return !scan; });
  EXPECT_EQ(Guide().PointClouds().size(), 1u);
}

TEST_F(GuideSessionTest, UpgradesOlderNodeReferencesAndNamesPartsThatTheModelNoLongerHas) {
  GuideXML guide = SmallGuide();
  // The references are in an older form. According to the checks below, "0,0,0,0,36" is to be
  // found as "0,0,0,18" and "0,0,0,0,1" as "0,0,0,1". "0,0,0,34" and "0,99,99" lead to no part,
  // and the message names the first by its Name and the second, which has none, by its reference.
  guide.Models[0].Assemblies = {{.Nodes = {{.ChildRef = "0"},
                                           {.ChildRef = "0,0,0,34", .Name = "Lost pump"},  // half of it is another part
                                           {.ChildRef = "0,99,99"}},
                                 .NodeGroups = {{.GroupName = "Pumps", .Nodes = {"0,0,0,34"}}}},
                                {.Nodes = {{.ChildRef = "0,0"},
                                           {.ChildRef = "0,0,0,0,1"},
                                           {.ChildRef = "0,0,0,0,1"},
                                           {.ChildRef = "0,0,0,0,36", .Name = "Named by its author"},
                                           {.ChildRef = "0,0,0,0,34", .Name = "Breather"}},
                                 .NodeGroups = {{.GroupName = "Lid", .Nodes = {"0,0,0,0,1"}}}}};
  const Guid step = guide.Tasks[0].Steps[0].StepID;
  const GuideXML::ToolPosition pliers{.StepId = step, .Position = {{0, 1, 2}}};
  // The lost pump's ghost is the only one that names the pliers, so without the pump the tool has
  // nothing to work on.
  guide.Models[0].Assemblies[0].Nodes[1].Positions = {
      {.StepId = step, .GhostPositions = {{.Type = "Pliers", .LinkedToolActivatorId = pliers.Id}}}};
  guide.Tools = {{.Name = "Pliers", .ToolInstances = {pliers}}};
  guide.Models.push_back({.Id = kUnusedModel,  // of one part
                          .Name = "Bracket",
                          .Assemblies = {{.Nodes = {{.ChildRef = "0"}}}}});
  Choose(SaveGuide::SaveToZipBytes(guide));
  // The panel gathers all missing parts in one message, so the test waits for that instead of a
  // loaded step.
  WaitUntil([] { return GuideStartPanel::Instance && GuideStartPanel::Instance->IsShowingError(); });
  program.Play(R"(
    expect text GuideError "*no longer has these parts*Lost pump, 0,99,99*"
    picture missing-parts
    wait 1
    click "GuideError > Close")");
  Restart(Mode::Author);
  // Writes the state of the objects into the records first, so the checks below see what a save
  // would store.
  Guide().SaveAllObjectsOnCurrentStep();
  const auto& assemblies = Guide().Models()[0]->Assemblies();
  // Nine node records make six objects: two lead to no part, and the repeated one makes a single
  // object. The three assemblies give 1, 4 and 1, so index 2 is the second assembly's "0,0,0,0,1"
  // and index 3 its "0,0,0,0,36".
  ASSERT_EQ(Guide().NodeObjects().size(), 6u);
  EXPECT_EQ(Guide().NodeObjects()[3]->CADNode()->NodeRefString(), "0,0,0,18");
  EXPECT_EQ(Guide().NodeObjects()[2]->CADNode()->NodeRefString(), "0,0,0,1");
  EXPECT_TRUE(Guide().NodeObjects()[2]->IsInGroup());
  EXPECT_EQ(assemblies.at(0)->Nodes().size(), 3u);  // a save keeps those that are missing
  // The group's only node is missing, so no step record may be made up for it.
  EXPECT_TRUE(assemblies[0]->NodeGroups().at(0)->StepRecords().All().empty());
  EXPECT_EQ(assemblies.at(1)->Nodes().size(), 5u);  // and the one that is stored twice
  EXPECT_TRUE(Guide().ToolObjects().empty());       // nobody is asked to use a tool on what is missing
  EXPECT_EQ(Guide().Tools().at(0)->Instances().size(), 1u);
}

TEST_F(GuideSessionTest, AGuideInTheOldestFormsIsPlayedAndSaved) {
  std::string document = engine::ReadFile(SOURCE_FOLDER "/tests/guides/data/older.xml");
  // Inserts text right behind the first occurrence of a tag; later ones stay as they are. The
  // place has to occur in the document, as the result of find is used as it comes.
  const auto put = [&](std::string_view place, const std::string& text) {
    document.insert(document.find(place) + place.size(), text);
  };
  put("<Model>", "<Id>" + kGearDrive.ToText() + "</Id>");
  put("<MediaItem>", "<Id>" + kPicture.ToText() + "</Id><Name>Gear drive.png</Name>");
  put("<Shape>", "<Name>Arrow</Name>");
  const Guid unknownTool = Guid::New();
  put("<Type>Wrench</Type>", "<LinkedToolActivatorId>" + unknownTool.ToText() + "</LinkedToolActivatorId>");
  put("<GroupName>Top &#x200B;lid</GroupName>", "<Nodes><Nodes>0,0,1</Nodes></Nodes>");
  // Runs after the last insertion, because that brings in a reference of this kind too. 7 is the
  // length of ">0,0,1<". The new text doesn't contain the old one, so each round leaves one fewer
  // and the loop ends.
  for (size_t at; (at = document.find(">0,0,1<")) != document.npos;) document.replace(at, 7, ">0,0,0,0,1<");
  engine::ZipWriter package;
  package.Add(GuideXML::kEntryName, document);
  // Allowed before the guide is chosen, since loading can already log them. Unlike an expected
  // error, an allowed one doesn't have to come.
  program.Play(R"(
    allow error "Step index doesn't exist!"
    allow error "Empty Guid found in guide"
    allow error "Empty StepID! Skipping step..."
    allow error "Can't get ShapeType! Input string: Blob"
    allow error "not found in dictionary!")");
  Choose(package.Finish());
  WaitUntil([] { return GuidesManager::Instance && Session().IsGuideLoaded(); });

  Restart(Mode::Author);
  // The list is copied, so the loop doesn't depend on the manager's own while steps are being
  // opened. Going through all of them as an author opens each old record once before the save.
  for (const Guid step : std::vector(Guide().Steps())) {
    Steps().GoToStep(step);
    program.Play("wait 0.2");
  }
  Steps().GoToStep(Guide().Steps()[1]);
  EXPECT_EQ(Guide().MediaObjects().size(), 1u);
  EXPECT_TRUE(Guide().MediaObjects()[0]->IsCurrentlyActive());
  EXPECT_EQ(Guide().GroupObjects().at(0)->NodesInGroup().size(), 1u);
  EXPECT_EQ(Drive().GhostsThisStep().size(), 3u);
  Save(false);
  EXPECT_TRUE(Session().LastSaveSucceeded());
  Session().ReturnToTitle();
  Restart(Mode::Operator);
  EXPECT_EQ(Steps().TasksInGuide(), 2);
  const Data::Component& record = *Guide().Models()[0]->Components()[0];
  // The third ghost names a tool that the guide doesn't have. The link must come through opening,
  // saving and starting again unchanged.
  EXPECT_EQ(record.StepRecords().Find(Guide().Steps()[1])->Ghosts().at(2).LinkedToolActivatorId(), unknownTool);
  EXPECT_EQ(Guide().GroupObjects().at(0)->NodesInGroup().size(), 1u);
}

TEST_F(GuideSessionTest, AModelThatAnAuthorFailsToAddLeavesTheGuideOpen) {
  GuideXML guide = SmallGuide();
  // Nothing of this model is placed, and it isn't in the cache, so adding it later needs an answer
  // from the platform.
  guide.Models.push_back({.Id = kUnusedModel, .Name = "Unused"});
  Start(guide, Mode::Author);
  // Thrown only after Start, so that the guide itself still loads and just the added model fails.
  program.Play("allow error \"\"\nplatform switch fail-every 1");
  const auto add = []() -> engine::Routine {
    co_await GuideModelsManager::Instance->LoadModel(1, GuideModelsManager::kNewInstance, true);
  };
  engine::StartRoutine(add());
  // After a duplicate step id, closing StepError leaves the guide. Here the same button must leave
  // it open, which the move to step 2 shows.
  program.Play(R"(
    wait for StepError 120
    click "StepError > Close"
    click "StepPanel > Next"
    expect text StepNumber "Step 2")");
}

TEST_F(GuideSessionTest, CountsFailuresByLevelAndForgetsThemAtARestart) {
  GuideXML guide = SmallGuide();
  // Gives the last step something to do as well, so that ending the guide without it counts as a
  // failure.
  guide.Models[0].Components[0].ComponentPositions[2].SelectionRequirement = {true};
  Start(guide, Mode::Operator);
  EXPECT_TRUE(Drive().IsCurrentlyActive());
  Steps().NextStep();
  Session().ProgressTracker().RequirementFailed(true);  // a wrong action
  Steps().NextStep();
  EXPECT_EQ(Steps().CurrentStepIndex(), 1);  // the prompt asks
  // With work left on the step, NextStep stays on it at this level. Skipping is what moves on and
  // leaves the failure on record.
  Steps().SkipFailedStep();
  // Two for one reported wrong action and a step left undone. On the last step, leaving it undone
  // gives 1 by itself.
  EXPECT_EQ(Failures().at(0).MinorFailCount, 2);
  EXPECT_EQ(GuidesUI::StepPanel()->NextStepButtonText(), "End Guide");

  for (int i = 0; i < 2; ++i) {  // the second time after a look at the result
    Steps().EndGuide();
    // Ending again on the same undone step must still give 1: the check replaces its earlier
    // result instead of adding to it.
    EXPECT_EQ(Failures().at(1).MinorFailCount, 1);
    Steps().GoToStep(Guide().Steps().back());
  }
  Session().ProgressTracker().RequirementFailed(true);
  Steps().EndGuide();
  // The wrong action reported since then is added to the undone step, 1 + 1.
  EXPECT_EQ(Failures().at(1).MinorFailCount, 2);
  GuidesUI::Instance->ShowGuideStartPanel();
  Restart(Mode::Operator, GuideDifficulty::Level4);
  EXPECT_TRUE(Failures().empty());
  Steps().NextStep();
  Session().ProgressTracker().RequirementFailed(true);
  // At Level4 the same press goes straight on to the last step, and the wrong action with the
  // undone step comes to 1 instead of the 2 at Level1.
  Steps().NextStep();
  EXPECT_TRUE(Steps().IsFinalStep());
  EXPECT_EQ(Failures().at(0).MinorFailCount, 1);
}

TEST_F(GuideSessionTest, AStepStaysDoneInItsRunAndTheLastOneIsCheckedToo) {
  GuideXML guide = SmallGuide();
  guide.Models[0].Components[0].ComponentPositions[2].SelectionRequirement = {true};
  Start(guide, Mode::Operator, GuideDifficulty::Level4);
  const std::vector<Guid> steps = Guide().Steps();
  Steps().GoToStep(steps[1]);
  Drive().Select();
  // Selected and on its ghost, "Drive" has met both requirements, so the second step counts as
  // done from here on, however it is left.
  Drive().SnapToGhost();
  Steps().GoToStep(steps[2]);  // not by the button for the next step
  Steps().GoToStep(steps[1]);
  Session().ProgressTracker().RequirementFailed(true);  // a slip while looking at it again
  Steps().PreviousStep();
  EXPECT_TRUE(Failures().empty());
  Steps().GoToStep(steps[1]);
  Steps().NextStep();
  EXPECT_TRUE(Failures().empty());

  // The last step has no next one whose opening would check it, so EndGuide has to. Its selection
  // is still open, which makes it the only failure.
  Steps().EndGuide();
  EXPECT_EQ(Failures().at(0).StepId, steps[2]);
  Steps().GoToStep(steps[2]);
  Drive().Select();
  Steps().EndGuide();
  // Once the selection has been made, ending again must take the earlier failure back.
  EXPECT_TRUE(Failures().empty());
}

TEST_F(GuideSessionTest, AToolWaitsUntilTheHandHasDoneItsPart) {
  GuideXML guide = SmallGuide();
  GuideXML::ToolPosition pliers{.StepId = guide.Tasks[0].Steps[1].StepID, .Position = {{0, 1, 2}}};
  // The second ghost follows the first in the list: the hand takes the part from x = 0 to 1, and
  // the pliers take it on to 2. The ghost and the tool instance are tied by pliers.Id, so both
  // have to come from the same ToolPosition.
  guide.Models[0].Components[0].ComponentPositions[1].GhostPositions.push_back(
      {.Pos = {{2, 0.3f, 2}}, .Type = "Pliers", .LinkedToolActivatorId = pliers.Id});
  guide.Tools.push_back({.Name = "Pliers", .ToolInstances = {pliers}});
  Start(guide, Mode::Operator);
  Steps().GoToStep(Guide().Steps()[1]);
  ToolActivator& activator = *Guide().ToolObjects().at(0);
  // The tool stays out of turn while the ghost before its own hasn't been reached.
  EXPECT_FALSE(activator.IsItsTurn());
  Drive().SnapToGhost();
  EXPECT_TRUE(activator.IsItsTurn());

  // The step also asks for the selection, and without it NextStep would find the step undone.
  Drive().Select();
  activator.Activate(true);
  Steps().NextStep();  // while the part still moves by itself
  EXPECT_TRUE(Steps().IsFinalStep());
  EXPECT_TRUE(Failures().empty());
}

TEST_F(GuideSessionTest, AFailedSaveIsAnErrorAndAGoodOneIsReadBack) {
  Start(SmallGuide(), Mode::Author);
  // Moves the part on the first step, to have a change that can be recognised when the guide is
  // read back.
  Drive().Owner().SetPosition({3, 1, 2});
  Guide().AddGhostOnPreviousStep(Drive());  // there is none

  driver.GetLog().ExpectError("Error: failed to save guide.");
  // From here the platform fails each request, until the switch is set back to 0. The session
  // stays open in between, so the change must still be there for the next save.
  program.Platform().SetSwitch("fail-every", "1");
  Save(false);
  EXPECT_FALSE(Session().LastSaveSucceeded());
  EXPECT_THAT(Session().LastSaveResult(), testing::StartsWith("Error"));

  program.Platform().SetSwitch("fail-every", "0");
  // Saving as new gives the guide a name that begins with the old one and "_". The plain save
  // after it has to work from that state too.
  Save(true);
  EXPECT_THAT(Session().LastSaveResult(), testing::StartsWith("Small_"));
  Save(false);
  EXPECT_TRUE(Session().LastSaveSucceeded());

  Session().ReturnToTitle();
  Restart(Mode::Operator);
  EXPECT_LT(glm::distance(Drive().Owner().Position(), engine::Vec3(3, 1, 2)), 0.001f);
  // One record for each of the three steps. AddGhostOnPreviousStep on the first step must not have
  // made a fourth.
  EXPECT_EQ(Guide().Models()[0]->Components()[0]->StepRecords().All().size(), 3u);
  Session().ExitGuides();
  ExpectBackInBrowser();
}

TEST_F(GuideSessionTest, WhatSomebodyElseHasSavedSinceStays) {
  GuideXML guide = SmallGuide();
  Start(guide, Mode::Operator);
  const auto comment = [](std::string text) {
    return GuideXML::Comment{.CommentId = Guid::New(), .CommentText = std::move(text)};
  };
  // An answer is given to the NewerCopy question. With nullptr the save has to finish without one,
  // so those calls also show that nothing is asked.
  const auto save = [&](const char* answer) {
    Session().SaveGuide(false);
    if (answer) program.Play(fmt::format("click \"NewerCopy > {}\"", answer));
    WaitUntil([] { return !Session().SaveInProgress(); });
  };
  // Changes the local guide and uploads it as somebody else's version. The open session still
  // holds the text "Do it" that it was started with.
  guide.Tasks[0].Steps[0].Description = "Lock it first";
  guide.Comments.push_back(comment("Theirs"));
  Upload(SaveGuide::SaveToZipBytes(guide));

  const auto addComment = [](std::string text) {
    const Guid id = Guide().AddComment(Steps().CurrentStep(), GuideCommentType::Text, std::move(text), {}).CommentId();
    // A comment has to be announced as unsaved as well as added, so that SaveComments knows which
    // ones to send.
    Session().AddUnsavedComment(id);
    return id;
  };
  const Guid mine = addComment("Mine");
  Session().SaveComments();
  WaitUntil([] { return !Session().SaveInProgress(); });
  EXPECT_TRUE(Session().LastSaveSucceeded());
  // Saving comments puts only those into the newer copy: the other person's step text stays, and
  // both comments are there.
  EXPECT_EQ(Stored().Tasks[0].Steps[0].Description, "Lock it first");
  EXPECT_THAT(CommentsOf(Stored()), testing::ElementsAre("Theirs", "Mine"));

  save("Go back");
  EXPECT_FALSE(Session().LastSaveSucceeded());
  // Going back is neither a success nor an error, so the result is empty.
  EXPECT_EQ(Session().LastSaveResult(), "");
  EXPECT_EQ(Stored().Tasks[0].Steps[0].Description, "Lock it first");

  Guide().DeleteComment(mine);
  save("Overwrite");
  // Overwriting replaces the steps by those of this session, but comments are still merged, so
  // "Theirs" survives.
  EXPECT_EQ(Stored().Tasks[0].Steps[0].Description, "Do it");
  EXPECT_THAT(CommentsOf(Stored()), testing::ElementsAre("Theirs"));  // and what was deleted here stays deleted

  // Only a comment is new in the stored copy, and comments can be merged, so no question is asked.
  GuideXML commented = Stored();
  commented.Comments.push_back(comment("Theirs too"));
  Upload(SaveGuide::SaveToZipBytes(commented));
  for (int i = 0; i < 2; ++i) {  // the second save knows it from the first
    save(nullptr);
    EXPECT_THAT(CommentsOf(Stored()), testing::ElementsAre("Theirs", "Theirs too"));
  }

  GuideXML extended = Stored();  // on the platform's own page, which leaves the date of the last save
  extended.Tasks[0].Steps.push_back({.Description = "Added", .StepID = Guid::New()});
  Upload(SaveGuide::SaveToZipBytes(extended));
  save("Go back");
  // The three steps and the added one: after going back, the stored copy is untouched.
  EXPECT_EQ(Stored().Tasks[0].Steps.size(), 4u);

  driver.GetLog().ExpectError("Error: failed to save guide.");
  // Twice a save fails here while its content does reach the platform. The next save must
  // recognise the stored copy as this session's own and not ask, with the part's name unchanged
  // (first round) or changed again since (second).
  for (const bool goesOn : {false, true}) {
    Drive().SetName(goesOn ? "Gear unit" : "Gear");
    program.Platform().SetSwitch("fail-every", "1");
    save(nullptr);
    EXPECT_FALSE(Session().LastSaveSucceeded());
    // Set back before the upload, which needs a working platform too.
    program.Platform().SetSwitch("fail-every", "0");
    GuideDataSaver unanswered(Guide(), "");  // it has arrived, but the answer got lost
    Upload(SaveGuide::SaveToZipBytes(unanswered.GuideXML()));
    if (goesOn) Drive().SetName("Gear drive");
    save(nullptr);
    EXPECT_TRUE(Session().LastSaveSucceeded());
  }

  // Puts the other person's version back, so the next save finds a newer copy and asks.
  Upload(SaveGuide::SaveToZipBytes(guide));
  addComment("Mine too");
  save("Save as new");
  save(nullptr);  // in the new guide
  EXPECT_TRUE(Session().LastSaveSucceeded());
  EXPECT_THAT(Session().LastSaveResult(), testing::StartsWith("Small_"));
  // The listed guide keeps the other person's text when this session moves to a new guide, yet the
  // new comment is added to it as well.
  EXPECT_EQ(Stored().Tasks[0].Steps[0].Description, "Lock it first");
  EXPECT_THAT(CommentsOf(Stored()), testing::ElementsAre("Theirs", "Mine too"));
}

TEST_F(GuideSessionTest, WhoSaveAtTheSameTimeLoseNothing) {
  GuideXML guide = SmallGuide();
  Upload(SaveGuide::SaveToZipBytes(guide));
  program.Play("click \"Work on your own\"\nwait for ModelBrowser 60");
  const auto listed = std::make_shared<brindlow::Guide>();
  listed->Id = kListedGuide;
  listed->Name = "Small";
  listed->ModifiedDate = engine::DateTime::UtcNow();
  // The state in which each of the savers below believes it has opened the guide. It isn't brought
  // up to date between them, so each has to find out for itself what was stored in the meantime.
  const StoredGuide opened{.Listed = listed, .Content = ContentOf(guide)};
  // Reads guide at the time of the call, so the step text in the copy depends on whether the call
  // comes before or after a change to Description.
  const auto with = [&](std::string comment) {
    GuideXML commented = guide;
    commented.Comments = {{.CommentId = Guid::New(), .CommentText = std::move(comment)}};
    return commented;
  };
  const auto wait = [this](auto save) {
    WaitUntil([&] { return save.IsComplete(); });
    EXPECT_TRUE(save.Result().IsSaved);
  };

  // An author is overwritten by somebody who had looked the guide up before.
  guide.Tasks[0].Steps[0].Description = "Lock it first";
  // The copy is made while the text is "Lock it first" and belongs to the job, so setting the text
  // back below doesn't reach it.
  const auto author = engine::StartJob([changed = with("Author"), opened] {
    GuideDataSaver saver(GuideDataManager(changed), "");
    return UploadGuide(saver, {.Opened = opened});
  });
  guide.Tasks[0].Steps[0].Description = "Do it";
  while (Stored().Tasks[0].Steps[0].Description != "Lock it first") continue;
  // Comes only after the author's version has been seen in store, and replaces it with the old
  // text and another comment. The author's job has to notice this, put its text back and keep
  // "Early".
  Upload(SaveGuide::SaveToZipBytes(with("Early")));
  wait(author);
  EXPECT_EQ(Stored().Tasks[0].Steps[0].Description, "Lock it first");
  EXPECT_THAT(CommentsOf(Stored()), testing::UnorderedElementsAre("Author", "Early"));

  // Trainees leave together, with comments of one length.
  program.Platform().SetSwitch("delay", "200");
  const auto leave = [&](const char* comment) {
    return engine::StartJob([changed = with(comment), opened] {
      GuideDataSaver saver(GuideDataManager(changed), "");
      return UploadComments(saver, {changed.Comments[0].CommentId}, opened);
    });
  };
  const auto first = leave("Mine"), second = leave("Ours");
  // With the delay the two uploads overlap. Which one is last is open, so the comments are
  // compared in any order.
  wait(first), wait(second);
  EXPECT_THAT(CommentsOf(Stored()), testing::UnorderedElementsAre("Author", "Early", "Mine", "Ours"));
}

// Puts a proxy between the program and its platform, so that an upload can be held while others
// save. The base class has to be built first, as the proxy needs the address of its platform.
class LateCommentTest : public GuideSessionTest {
 protected:
  LateCommentTest() { SetDefaultPlatform(proxy_.Address()); }

  // While the comment is on its way. Waits until its program has seen that.
  void SaveMeanwhile(const GuideXML& guide) {
    WaitUntil([this] { return proxy_.IsHoldingUpload(); });
    Upload(SaveGuide::SaveToZipBytes(guide));
    brindlow::Guide saved;
    saved.Id = kListedGuide;
    // Fetches the record as the platform now has it, because its date is what tells this save from
    // others.
    saved = **LatestRecordOf(saved).Result;
    // The cache keeps the date of the guide it knows. When that equals the date of the save just
    // made, the program has noticed it, and the next save can follow without hiding this one.
    const auto isSeen = [&] {
      return Managers::Get<FileCacheManager>()->KeptDate(CachedFileType::Guide, kListedGuide) == saved.ModifiedDate;
    };
    driver.WaitFor("a look at what others save", isSeen, 20);
  }

  FaultyProxy proxy_{program.Platform().Address()};
};

TEST_F(LateCommentTest, PutsBackWhatOthersHaveSavedMeanwhile) {
  const auto add = [](GuideXML guide, std::string comment) {
    guide.Comments.push_back({.CommentId = Guid::New(), .CommentText = std::move(comment)});
    return guide;
  };
  // Stands for an author's save: the text changes, all comments go and LastSaved is stamped. add
  // leaves that stamp as it was, as somebody does who only comments.
  const auto edit = [](GuideXML guide, std::string text) {
    guide.Tasks[0].Steps[0].Description = std::move(text);
    guide.Comments.clear();
    guide.Version = {.LastSaved = engine::DateTime::Now()};
    return guide;
  };
  // "Done" takes index 0, so the comment that leave adds is at index 1.
  const GuideXML first = add(SmallGuide(), "Done");
  Upload(SaveGuide::SaveToZipBytes(first));
  program.Play("click \"Work on your own\"\nwait for ModelBrowser 60\nwait until idle\nclock real");
  const auto listed = std::make_shared<brindlow::Guide>();
  listed->Id = kListedGuide;
  const auto leave = [&](std::string text) {
    // Set before the job starts, so that its upload is the one that is held. "Done" is passed as a
    // comment known at the opening, which tells a comment deleted since from one that is new.
    proxy_.SetFault(FaultyProxy::Fault::HeldUpload);
    return engine::StartJob([listed, guide = add(first, std::move(text))] {
      GuideDataSaver saver(GuideDataManager(guide), "");
      return UploadComments(saver, {guide.Comments[1].CommentId},
                            {.Listed = listed, .Comments = {guide.Comments[0].CommentId}});
    });
  };

  auto comment = leave("Mine");
  SaveMeanwhile(edit(first, "Lock it"));
  SaveMeanwhile(add(first, "Theirs"));              // as late, so it has replaced the author's version too
  proxy_.SetFault(FaultyProxy::Fault::BadGateway);  // for the next request: the comment goes on
  WaitUntil([] { return !WebClientManager::Instance()->IsAnswering(); });
  proxy_.SetFault(FaultyProxy::Fault::HeldUpload);
  SaveMeanwhile(edit(first, "Lock it first"));  // while that is put back
  proxy_.SetFault(FaultyProxy::Fault::None);
  WaitUntil([&] { return comment.IsComplete(); });
  EXPECT_TRUE(comment.Result().IsSaved);
  // The author's latest text wins over both the comment's own copy and the earlier "Lock it".
  EXPECT_EQ(Stored().Tasks[0].Steps[0].Description, "Lock it first");
  // "Done" stays away, since the author deleted it. The other two come from people who only
  // commented.
  EXPECT_THAT(CommentsOf(Stored()), testing::UnorderedElementsAre("Mine", "Theirs"));

  auto refused = leave("Refused");
  SaveMeanwhile(edit(first, "Lock it again"));
  program.Platform().SetSwitch("fail-every", "1");
  proxy_.SetFault(FaultyProxy::Fault::None);
  WaitUntil([&] { return refused.IsComplete(); });
  program.Platform().SetSwitch("fail-every", "0");
  EXPECT_FALSE(refused.Result().IsSaved);  // and there was nothing to put back
  // The author's last version has no comments, and the refused one must not have changed that.
  EXPECT_THAT(CommentsOf(Stored()), testing::IsEmpty());
}

TEST_F(GuideSessionTest, AStoredLockHoldsAPartInTheHand) {
  GuideXML guide = SmallGuide();
  // Movement along y and all turning are locked, which leaves x and z free.
  guide.Models[0].Components[0].Constraints = {.lockmY = true,
                                               .lockrX = true,
                                               .lockrY = true,
                                               .lockrZ = true,
                                               .limRxMax = "360",
                                               .limRyMax = "360",
                                               .limRzMax = "360",
                                               .OriginalPosition = "0 0.3 2"};
  Start(guide, Mode::Operator);
  Steps().GoToStep(Guide().Steps()[1]);
  program.Play(R"(
    look at 0 0.6 2
    point at "Bearing cover 3"
    wait 0.3
    hold grip
    move hand by 0.2 0.3 0
    twist 0 0 40
    wait 0.1)");
  // The hand moves by 0.2 in x and 0.3 in y and twists by 40. Measured from the start at (0, 0.3,
  // 2), only the x part may show in the part's position, and none of the twist in its rotation.
  const engine::Vec3 moved = Drive().Owner().Position() - engine::Vec3(0, 0.3f, 2);
  EXPECT_GT(moved.x, 0.1f);
  EXPECT_NEAR(moved.y, 0, 1e-4);
  EXPECT_LT(engine::AngleBetween(Drive().Owner().Rotation(), engine::kNoRotation), 0.1f);
}

TEST_F(GuideSessionTest, AnAuthorSetsAndDeletesAViewpoint) {
  Start(SmallGuide(), Mode::Author);
  GuidesUI::StepPanel()->OnAutoPlaybackButtonPressed();
  program.Play(R"(
    wait 0.5
    click "PlaybackPanel > Set Position"
    wait for "PlaybackPanel > Overwrite"
    picture preview)");
  EXPECT_TRUE(Guide().PlaybackPositionSet(Steps().CurrentStep()));
  program.Play(R"(click "PlaybackPanel > Delete")");
  // Deleting has to remove the record itself. The guide had no viewpoints before, so none may be
  // left.
  EXPECT_TRUE(Guide().PlaybackPositions().empty());
}

TEST_F(GuideSessionTest, AutoPlaybackPerformsTheActionsOfAStep) {
  GuideXML guide = SmallGuide();
  for (const GuideXML::Step& step : guide.Tasks[0].Steps)
    guide.PlaybackPositions.push_back({.StepId = step.StepID, .Position = {{2, 1.6f, -1}}});
  GuideXML::ToolPosition pliers{.StepId = guide.Tasks[0].Steps[1].StepID, .Position = {{0, 1, 2}}};
  GuideXML::GhostPos& ghost = guide.Models[0].Components[0].ComponentPositions[1].GhostPositions[0];
  // Turns the only ghost into one for a tool, so that the second step asks for a selection, a tool
  // and a move, in this order.
  ghost.Type = "Pliers";
  ghost.LinkedToolActivatorId = pliers.Id;
  guide.Tools.push_back({.Name = "Pliers", .ToolInstances = {pliers}});
  Choose(SaveGuide::SaveToZipBytes(guide));
  WaitUntil([] { return GuidesManager::Instance && Session().IsGuideLoaded(); });
  // Switched on before the start, because the run takes its level from it: Level3 is asked for
  // below, and Level1 is what the run gets.
  AutoPlaybackManager::Instance->SetAutoPlaybackModeOn(true);
  Restart(Mode::Operator, GuideDifficulty::Level3);
  EXPECT_TRUE(DifficultyManager::Instance->IsLevel1());
  // The stored viewpoint is at x = 2, and the camera has to have been taken there for the first
  // step.
  EXPECT_NEAR(engine::Camera::Main()->Owner().Position().x, 2, 0.01);

  const auto press = [&](const char* text) {
    // The button names the action that comes next, so waiting for its text also checks the order
    // of the actions.
    WaitUntil([text] { return GuidesUI::StepPanel()->NextStepButtonText() == text; });
    GuidesUI::StepPanel()->OnNextStepPressed();
  };
  // The first press leaves step one. The other three perform the second step.
  for (const char* text : {"Next Step", "Select Part", "Use Tool", "Move Part"}) press(text);
  // The part moves by itself for a while, and the step is done only when it has arrived.
  WaitUntil([] { return Drive().FinalPositionReached(); });
  press("Next Step");
  EXPECT_TRUE(Steps().IsFinalStep());
  EXPECT_TRUE(Failures().empty());
}

}  // namespace
}  // namespace brindlow
