/*
 * Tests checklists from the file format up to the panel in the whole running program. The first
 * tests parse a small template and check the model by itself. The later ones play scripts of
 * clicks against a simulated platform whose requests can be made to fail, then look at the
 * manager's current checklist. Their fixtures build on one another: a session is created first,
 * then the checklist panel is opened. Follower cases feed the manager the messages that a
 * presenter would send, after giving up the presenter's role.
 */
#include "../support/WholeProgramTest.h"
#include "engine/data/Xml.h"
#include "layoutmodel/components/ComponentInstance.h"
#include "model/outline/ActiveOutlineEffects.h"
#include "model/tree/MeshNodeViewModel.h"
#include "review/checklists/ChecklistsManager.h"
#include "review/checklists/LoadChecklistFile.h"
#include "review/checklists/panel/ChecklistOverviewPanel.h"
#include "review/checklists/panel/ChecklistsPanel.h"
#include "review/comments/CommentsViewModel.h"
#include "shell/ApplicationManager.h"
#include "shell/SessionState.h"
#include "shell/ZipUtilities.h"
#include "web/WebClientManager.h"

using namespace brindlow;
using namespace engine;

namespace {

using Change = ChecklistModificationType;

// Parsing alone is not enough: Initialise has to run on the result before a test uses it.
std::shared_ptr<Checklist> Read(std::string_view xml) {
  const auto checklist = std::make_shared<Checklist>(ReadXml<Checklist>(xml));
  checklist->Initialise();
  return checklist;
}

// The first step has a pin position but an empty rotation, and no status. The second links the
// parts 4 and 7, which no test here loads.
constexpr std::string_view kTwoSteps = R"(<ChecklistTemplate><Name>Round</Name><Steps>
  <Step><Summary>Guards</Summary><PinPosition>1,2,3</PinPosition><PinRotation/></Step>
  <Step><StepStatus>Green</StepStatus>
    <LinkedPartsComponentInstanceIDs>4</LinkedPartsComponentInstanceIDs>
    <LinkedPartsComponentInstanceIDs>7</LinkedPartsComponentInstanceIDs></Step>
  </Steps></ChecklistTemplate>)";

TEST(ChecklistFile, KeepsPartsThatAreNotLoaded) {
  const auto checklist = Read(kTwoSteps);
  // Neither part can be found, so linking yields nothing. Saving the ids straight after it must
  // still keep 4 and 7, and must not count as a change.
  checklist->LinkAllStepsComponentInstancesFromIDs();
  checklist->SaveAllStepsLinkedPartComponentInstanceIDs();
  EXPECT_FALSE(checklist->HasUnsavedChanges());

  const auto again = Read(WriteXml(*checklist));
  ASSERT_EQ(again->StepCount(), 2);
  EXPECT_EQ(again->Steps[0]->StepStatus, StepStatus::Undefined);
  // A position without a rotation does not make a pin.
  EXPECT_FALSE(again->Steps[0]->HasPinDefinition());
  EXPECT_EQ(again->Steps[1]->StepStatus, StepStatus::Green);
  EXPECT_EQ(again->Steps[1]->LinkedPartsComponentInstanceIDs, (std::vector{4, 7}));
}

TEST(ChecklistModel, WhatCountsAsAChange) {
  // Modified and unsaved are two separate things: other parts make a checklist unsaved without
  // making it modified. A pin needs six values, though one that is no number is accepted; with
  // five the text is ignored. For parts, order does not matter and x is skipped, so "7,x,4" equals
  // 4 and 7.
  const struct {
    const char* what;
    void (*edit)(ChecklistStep&);
    bool isModified, isUnsaved;
  } cases[] = {
      {"summary", [](ChecklistStep& step) { step.SetSummary("Other"); }, false, false},
      {"status", [](ChecklistStep& step) { step.SetStepStatus(StepStatus::Red); }, true, true},
      {"pin", [](ChecklistStep& step) { step.SetPinTransformFromCSVString("1,2,3,0,x,0"); }, true, true},
      {"short pin", [](ChecklistStep& step) { step.SetPinTransformFromCSVString("1,2,3,0,90"); }, false, false},
      {"same parts", [](ChecklistStep& step) { step.SetLinkedPartsByInstanceIDCSVString("7,x,4"); }, false, false},
      {"other parts", [](ChecklistStep& step) { step.SetLinkedPartsByInstanceIDCSVString("4"); }, false, true},
  };
  for (const auto& [what, edit, isModified, isUnsaved] : cases) {
    // Read anew for each case, since the flags of one edit would otherwise carry over into the
    // next.
    const auto checklist = Read(kTwoSteps);
    edit(*checklist->Steps[1]);
    EXPECT_EQ(checklist->GetChecklistModifiedStatus(), isModified) << what;
    EXPECT_EQ(checklist->HasUnsavedChanges(), isUnsaved) << what;
  }
}

TEST(ChecklistModel, Names) {
  using Page = ChecklistOverviewPanel;
  const auto checklist = Read(kTwoSteps);
  checklist->TemplateName = "Handover";
  // The last argument says whether the name is still free. An empty name is refused even so.
  EXPECT_EQ(Page::CheckNameValidity(*checklist, "", true), Page::ERROR_MESSAGE_NAME_EMPTY);
  EXPECT_EQ(Page::CheckNameValidity(*checklist, "Taken", false), Page::ERROR_MESSAGE_NAME_NOT_UNIQUE);
  // Letter case is ignored, both against the template's name and, below, against the checklist's
  // own. Its own name is fine although it is reported as taken, because keeping it is no clash.
  EXPECT_EQ(Page::CheckNameValidity(*checklist, "HANDOVER", true), Page::ERROR_MESSAGE_NAME_SAME_AS_TEMPLATE);
  EXPECT_EQ(Page::CheckNameValidity(*checklist, "ROUND", false), "");
}

class ChecklistsSessionTest : public WholeProgramTest {
 protected:
  void SetUp() override {
    WholeProgramTest::SetUp();
    // The session has to exist before any checklist is opened, as saved checklists belong to one.
    program.Play(R"(allow error "AutoSavedSession Complete"
                    include open-lobby
                    switch on DefaultLayout
                    click "Create session"
                    include wait-for-layout
                    click "AddComponentPanel > Minimise")");
  }
};

TEST_F(ChecklistsSessionTest, ThePanelFetchesAMissingListEachTimeItOpens) {
  // The script waits until idle before it makes requests fail, so that the failure hits the
  // fetching of the list and not something still under way. With fail-every 1 each request fails,
  // with 0 none.
  program.Play(R"(allow error "Error acquiring checklists"
                  wait until idle
                  platform switch fail-every 1
                  include open-checklists
                  click "ChecklistError > Close"
                  platform switch fail-every 0
                  click "ChecklistsPanel > Minimise")");
  // Opening the panel again has to repeat the fetch that failed, without any other prompt.
  ChecklistsManager::Instance->Panel()->ShowPanel();
  program.Play("expect \"Templates > Handover of a line\"");
}

class ChecklistsTest : public ChecklistsSessionTest {
 protected:
  void SetUp() override {
    ChecklistsSessionTest::SetUp();
    program.Play("include open-checklists");
  }
  static ChecklistsManager& Manager() { return *ChecklistsManager::Instance; }
  // Needs an open checklist. A wrong index throws here, which fails the test instead of reading
  // beyond the steps.
  static ChecklistStep& Step(int index) { return *Manager().CurrentChecklist()->Steps.at(index); }
  // Hands the manager a message directly, as if the presenter had sent it. Step -1 means the
  // checklist as a whole.
  static void Receive(int step, Change type, const std::string& content = "") {
    Manager().NetworkReceiveChecklistStepModify(step, static_cast<int>(type), content);
  }
};

TEST_F(ChecklistsTest, ALinkedPartAloneIsSavedAndACancelledRecordingAttachesNothing) {
  // Kept as text because the same clicks come again after each save.
  const std::string reopen = R"(click "Templates > Handover of a line"
                                click "OpenChecklist > Open saved"
                                click "SavedPage > Line 2"
                                click "Steps > Papers")";
  const std::string save = "click PageBack\nclick \"SaveChecklist > Save\"\nwait for TemplatePage\n";
  program.Play(R"(click "Templates > Handover of a line"
                  click "OpenChecklist > Start new"
                  include name-checklist "Line 2"
                  )" +
               save + reopen + "\ninclude pick-for-checklist LinkParts \"<default>/Loaded pallet\"");
  ASSERT_EQ(Step(3).LinkedParts().size(), 1u);
  // Held by a reference of its own, because the step is gone once the checklist closes, while its
  // outline still has to be looked up.
  const Ref<MeshNodeViewModel> pallet = Step(3).LinkedParts()[0]->MeshNodeVM();
  EXPECT_TRUE(ActiveOutlineEffects::Contains(pallet.Get()));
  program.Play("click PageBack");
  EXPECT_FALSE(ActiveOutlineEffects::Contains(pallet.Get()));
  // Linking a part was the only edit since the last save, so the outline after reopening proves
  // that it was saved. Having just been opened, the checklist must not count as unsaved.
  program.Play(save + reopen);
  EXPECT_TRUE(ActiveOutlineEffects::Contains(pallet.Get()));
  EXPECT_FALSE(Manager().HasUnsavedChecklist());

  program.Play("click \"StepPage > CommentsTab\"\nclick RecordPicture\nclick \"StartPage > Cancel\"");
  // The recording was cancelled, so an upload that finishes afterwards belongs to something else
  // and must not end up on the step.
  ApplicationManager::Instance().CommentsVM()->NotifyCommentUploadCompleted(Guid::New());
  EXPECT_FALSE(Step(3).HasAttachedSessionComment());
}

TEST_F(ChecklistsTest, AStepWaitsForItsPictureThroughARefusalAndLosesADeletedPart) {
  // Adds a second step and records from there, so a picture on the first step would show that the
  // wrong one was chosen. The second click on RecordPicture, with a recording under way, brings up
  // the error that is then closed.
  program.Play(R"(click Adhoc
                  click "OpenChecklist > Start new"
                  include name-checklist Round
                  include edit-text ChecklistName "Late round"
                  wait until gone ChecklistProgress
                  click "Steps > Checklist Step"
                  click AddNextStep
                  expect text StepNumber "Step 2 / 2"
                  click "StepPage > CommentsTab"
                  click RecordPicture
                  click RecordPicture
                  click "ChecklistError > Close"
                  point at 0 50 0
                  wait 0.5
                  press trigger
                  wait for "ReviewPage > Upload")");
  ApplicationManager::Instance().CommentsVM()->NotifyCommentUploadCompleted(Guid::New());  // another comment
  EXPECT_FALSE(Step(1).HasAttachedSessionComment());
  // The first upload is refused and the second goes through. The step has to keep waiting in
  // between, or the picture would be uploaded without being attached.
  program.Play(R"(wait until idle
                  platform switch fail-every 1
                  click "ReviewPage > Upload"
                  click "CommentsError > Close"
                  platform switch fail-every 0
                  click "ReviewPage > Upload"
                  expect enabled ViewComment
                  wait until gone CommentsProgress
                  click "CommentsPanel > Minimise")");
  EXPECT_EQ(Manager().CurrentChecklist()->Name, "Late round");
  EXPECT_FALSE(Step(0).HasAttachedSessionComment());
  // With the upload done, nothing may hold back a change of presenter any longer.
  EXPECT_TRUE(ApplicationManager::Instance().CanChangeHost());

  program.Play(R"(click "StepPage > DetailsTab"
                  click "StepSummary > Edit"
                  wait 0.3
                  type " in aisle 3")");
  // Refreshes the step while its summary is being typed. The text in the field must survive that,
  // and it reaches the step once the tab is changed.
  Manager().StepEdited(Manager().CurrentChecklist()->Steps[1]);  // as after an upload
  program.Play(R"(expect text "StepSummary > Field" "*in aisle 3"
                  click "StepPage > CommentsTab")");
  EXPECT_TRUE(Step(1).Summary.ends_with("in aisle 3"));

  const std::optional<Guid> picture = Guid::Parse(Step(1).AttachedSessionCommentGUID);
  // Deletes the picture behind the panel's back, so that ViewComment meets an id that no longer
  // leads anywhere.
  ASSERT_EQ(WebClientManager::Instance()->DeleteCommentAsync(*picture).Result(), "");
  // Of the two linked parts, one is deleted from the layout, and its row has to go by itself. The
  // other is removed with Unlink, which leaves none.
  program.Play(R"(click ViewComment
                  expect "ChecklistError > *It has been deleted*"
                  click "ChecklistError > Close"
                  click PartsTab
                  include pick-for-checklist LinkParts "<default>/Tool trolley"
                  include pick-for-checklist LinkParts "<default>/Loaded pallet"
                  expect count ChecklistPartRow 2
                  look at 0 1.5 -3
                  include toggle-menu
                  include layout-cell Manipulate Delete
                  include close-menu
                  look at "<default>/Loaded pallet"
                  point at "<default>/Loaded pallet"
                  press trigger
                  expect count ChecklistPartRow 1
                  look at ChecklistsPanel
                  click Unlink
                  expect NoParts)");
}

TEST_F(ChecklistsTest, AFailedOrDiscardedCheckoutLeavesNothingBehind) {
  const std::string start = "click \"Templates > Handover of a line\"\nclick \"OpenChecklist > Start new\"\n";
  // With fail-every 1 the very first request fails, the one that fetches the checklist. With 2
  // that one succeeds and the checkout after it fails. The third start goes through and is
  // discarded. After all three, no saved instance may be found.
  program.Play(R"(allow error "Failed to acquire checklist"
                  wait until idle
                  platform switch fail-every 1
                  )" +
               start + R"(expect "ChecklistError > Failed to acquire checklist"
                  click "ChecklistError > Close"
                  platform switch fail-every 2
                  )" +
               start + R"(expect "ChecklistError > Failed to Checkout Checklist"
                  click "ChecklistError > Close"
                  platform switch fail-every 0
                  )" +
               start + R"(include name-checklist "Line 2"
                  click PageBack
                  click "SaveChecklist > Don't save"
                  click "Templates > Handover of a line"
                  click "OpenChecklist > Open saved"
                  expect "ChecklistError > No Instances Found")");
  EXPECT_FALSE(Manager().CurrentChecklist());
}

TEST_F(ChecklistsTest, AVersionThatSomebodyElseHasSavedSinceIsNotReplacedUnasked) {
  // Waits for the progress sign to go, since the saved version can be found again only after its
  // upload.
  const std::string reopen = R"(wait for TemplatePage
                                wait until gone ChecklistProgress
                                click "Templates > Handover of a line"
                                click "OpenChecklist > Open saved"
                                wait for "SavedPage > Line 2"
                                )";
  program.Play(R"(click "Templates > Handover of a line"
                  click "OpenChecklist > Start new"
                  include name-checklist "Line 2"
                  click PageBack
                  click "SaveChecklist > Save"
                  )" +
               reopen + "click \"SavedPage > Line 2\"\nwait for Steps");
  // Plays the other person by uploading straight through the web client. The open checklist knows
  // nothing of it and is now based on an older version.
  const ChecklistUpload others{
      .SessionName = SessionState::Instance().SessionName(),
      .ZipData = ZipUtilities::SaveToZipBytes(*Manager().CurrentChecklist(), LoadChecklistFile::kInstanceEntry)};
  const Guid id = Manager().CurrentChecklist()->CheckedOutInstanceID;
  ASSERT_EQ(WebClientManager::Instance()->UploadChecklistAsync(others, id, false).Result(), "");

  // Saving asks first. Going back keeps the checklist open with its new name, and the second
  // attempt saves it as another instance, whose name starts with "Mine_", instead of replacing the
  // other person's.
  program.Play(R"(include edit-text ChecklistName "Mine"
                  wait until gone ChecklistProgress
                  click PageBack
                  click "SaveChecklist > Save"
                  click "NewerCopy > Go back"
                  expect text ChecklistName "Mine"
                  click PageBack
                  click "SaveChecklist > Save"
                  click "NewerCopy > Save as new"
                  )" +
               reopen + "expect \"SavedPage > Mine_*\"");

  // The copy that is kept here is older than the one that the list tells of.
  driver.GetLog().ExpectError("Failed to acquire checklist");
  // With the download failing, the kept copy must not be opened in its place; nobody would notice
  // that it is out of date.
  program.Play(R"(wait until idle
                  platform switch fail-status 502
                  platform switch fail-every 1
                  click "SavedPage > Line 2"
                  expect "ChecklistError > Failed to acquire checklist"
                  expect no Steps)");
}

TEST_F(ChecklistsTest, AnUnreadablePackageOpensNothing) {
  const std::string session = SessionState::Instance().SessionName();
  WebClientManager& web = *WebClientManager::Instance();
  const Guid template_ = *Guid::Parse("b21d1008-0000-4000-8000-000000000001");
  const Reply<Guid> instance = web.CheckoutNewTemplateInstanceAsync(template_, "Broken", "", session).Result();
  ASSERT_TRUE(instance) << instance.Error;
  // A hundred zero bytes are not a zip file. The checkout before this is genuine, so the instance
  // is listed and fails only when it is opened.
  const ChecklistUpload upload{.SessionName = session, .ZipData = Bytes(100)};
  ASSERT_EQ(web.UploadChecklistAsync(upload, *instance.Result, false).Result(), "");
  // After the error the list is still there, and a new checklist can be started as usual.
  program.Play(R"(click "Templates > Handover of a line"
                  click "OpenChecklist > Open saved"
                  click "SavedPage > Broken"
                  expect "ChecklistError > Failed to process the checklist data:*"
                  click "ChecklistError > Close"
                  expect "SavedPage > Broken"
                  click PageBack
                  click Adhoc
                  click "OpenChecklist > Start new"
                  fill NewName Round
                  key Enter
                  expect "Steps > Checklist Step")");
}

TEST_F(ChecklistsTest, AFollowerAppliesWhatCameDuringTheLoadInOrder) {
  SessionState::Instance().SetPresenter(false);
  // False goes with the id of a template, true with that of a saved instance. The load has just
  // begun, so the three messages below arrive before there is a checklist to apply them to.
  Manager().NetworkReceiveChecklistLoad(false, "b21d1008-0000-4000-8000-000000000001");
  Receive(0, Change::StepTextComment, "On the guards");
  Manager().NetworkReceiveChecklistStepChange(4);
  Receive(0, Change::ChecklistStepAdded);
  program.Play("wait for \"Step 5 / 5\"");
  // The template has four steps. The comment was applied to step 0 first and the new step then
  // inserted in front, which moved it to step 1. In the wrong order it would be on the new step.
  EXPECT_EQ(Step(0).Comment, "");
  EXPECT_EQ(Step(1).Comment, "On the guards");

  program.Play("allow error \"Can not add step\"\nallow error \"not a valid StepStatus\"");
  // With five steps, neither -1 nor 6 is a place for a new one, and a summary for index 5 has no
  // step to go to. The status 7 is refused as well. All of these must leave the checklist as it
  // is.
  Receive(-1, Change::ChecklistStepAdded);
  Receive(6, Change::ChecklistStepAdded);
  Receive(5, Change::StepSummary, "Beyond the end");
  Receive(0, Change::StepStatus, "7");
  program.Play("expect log \"Can not add step at index: 6\"\nexpect log \"not a valid StepStatus\"");
  EXPECT_EQ(Manager().CurrentChecklist()->StepCount(), 5);
  EXPECT_EQ(Step(0).StepStatus, StepStatus::Undefined);
}

TEST_F(ChecklistsTest, TheChecklistOfAPresenterWhoWasLostGoesOn) {
  const std::string template_ = "b21d1008-0000-4000-8000-000000000001";
  // Follows a presenter's checklist and then takes over the role, as happens when that presenter
  // is lost. The load has to be complete before the role changes, hence the wait until idle.
  const auto loseAnother = [&](bool hasName) {
    SessionState::Instance().SetPresenter(false);
    Manager().NetworkReceiveChecklistLoad(false, template_);
    if (hasName) Receive(-1, Change::ChecklistNameChanged, "Line 2");
    if (hasName) Receive(0, Change::StepTextComment, "Needs rework");
    program.Play("wait for Steps\nwait until idle");
    SessionState::Instance().SetPresenter(true);
  };
  // Without a name or any entry there is nothing worth keeping, so the new presenter is back on
  // the template page.
  loseAnother(false);
  program.Play("wait for TemplatePage");  // nothing was filled in yet

  loseAnother(true);
  // The new presenter can save what the lost one had entered: the comment is still there after
  // reopening.
  program.Play(R"(wait until idle
                  expect "Steps > Guards closed"
                  click PageBack
                  click "SaveChecklist > Save"
                  wait for TemplatePage
                  wait until gone ChecklistProgress
                  click "Templates > Handover of a line"
                  click "OpenChecklist > Open saved"
                  click "SavedPage > Line 2"
                  wait for Steps)");
  EXPECT_EQ(Step(0).Comment, "Needs rework");

  // A saved one goes back into its instance.
  const Guid instance = Manager().CurrentChecklist()->CheckedOutInstanceID;
  // Leaves the role while requests fail, so the instance cannot be loaded at first. The load has
  // to be tried again once they succeed, and the comment that arrived in the meantime must still
  // be applied.
  SessionState::Instance().SetPresenter(false);
  program.Platform().SetSwitch("fail-every", "1");
  Manager().NetworkReceiveChecklistLoad(true, instance.ToText());
  Receive(0, Change::StepTextComment, "Done");
  program.Play("wait 2\nplatform switch fail-every 0\nwait for Steps\nwait until idle");
  SessionState::Instance().SetPresenter(true);
  program.Play(R"(wait until idle
                  click PageBack
                  click "SaveChecklist > Save"
                  wait for TemplatePage
                  wait until gone ChecklistProgress)");
  WebClientManager& web = *WebClientManager::Instance();
  const std::string session = SessionState::Instance().SessionName();
  const auto saved = web.GetChecklistInstancesAsync(session).Result();
  // Saving has to reuse the instance that was loaded; a second one would mean that it had been
  // saved as a copy.
  EXPECT_EQ(saved.Result->size(), 1u);
  const auto sessions = web.GetSavedSessionsAsync(true).Result();  // only there can it be found again
  EXPECT_EQ(std::ranges::count(*sessions.Result, session, &SessionData::name), 1);
}

}  // namespace
