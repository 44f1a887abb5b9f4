/*
 * Plays scripts of clicks, looks and expectations against the running program to follow review
 * comments from placing and typing through upload, listing, editing and deletion. A small table
 * test of component paths comes first and needs no program. The other tests share a fixture that
 * opens a model, or a layout in the derived fixture, before the test body runs. Between scripts
 * the tests reach into the program's singletons, to make the platform refuse requests, to act as
 * another client, or to read back what was really stored. The order of steps matters throughout,
 * because a refusal or a foreign change has to fall exactly between two actions of the user.
 */
#include "../support/CommentedSession.h"
#include "../support/FileMicrophone.h"
#include "../support/WholeProgramTest.h"
#include "engine/core/World.h"
#include "engine/sound/SoundData.h"
#include "layout/editing/LayoutBehaviour.h"
#include "layoutmodel/components/ComponentInstance.h"
#include "layoutmodel/undo/UndoManager.h"
#include "review/comments/CommentsViewModel.h"
#include "review/comments/panel/CommentsPanel.h"
#include "review/comments/placed/StickyNoteComment.h"
#include "shell/UnsavedWork.h"

using namespace brindlow;
using namespace engine;

namespace {

using Manager = CommentsManager;
using Page = CommentsPanel::InterfaceState;

// A path is a list of names that each end in a colon. "0:Frame:Bolt:" gives the name "Bolt" and
// the parent "0:Frame:". Where nothing can be split off, as with "0:", a text without colons, a
// lone colon or an empty string, both functions hand the input back whole. ":Bolt:" is the mixed
// case: its name is found, but the path keeps its last component because no name stands before it.
TEST(CommentPaths, LastNameAndParent) {
  const struct {
    const char *path, *name, *parent;
  } cases[] = {
      {"0:Frame:Bolt:", "Bolt", "0:Frame:"},
      {"12:Mesh:", "Mesh", "12:"},
      {"0:", "0:", "0:"},
      {"Review", "Review", "Review"},
      {":Bolt:", "Bolt", ":Bolt:"},
      {":", ":", ":"},
      {"", "", ""},
  };
  for (const auto& [path, name, parent] : cases) {
    EXPECT_EQ(Manager::ExtractLastName(path), name) << path;
    EXPECT_EQ(Manager::RemoveLastComponentFromPath(path), parent) << path;
  }
}

class CommentsTest : public WholeProgramTest {
 protected:
  // The base has to be set up before a script can be played. Opening() is called here rather than
  // in a constructor, so that the override of a derived fixture is the one that runs. The listener
  // collects the ids of completed uploads for tests that check how often the event came.
  void SetUp() override {
    WholeProgramTest::SetUp();
    program.Play(Opening());
    Workflow().CommentUploadCompleted.Add(&listener, [this](Guid id) { uploads.push_back(id); });
  }
  virtual std::string Opening() const { return kPresentGearDrive; }

  static CommentsViewModel& Workflow() { return *ApplicationManager::Instance().CommentsVM(); }
  // Takes the first label and does not check that it is alone, so call it only while a single
  // comment stands in the world.
  static BasePlacedComment& OnlyLabel() { return *Manager::Instance->GetAllCommentsInWorld().at(0); }
  // Asks the platform through the web client and blocks for the answer, so it shows what was
  // really stored and not what the panel lists. The result is dereferenced unchecked: call it only
  // after Refuse(false).
  static std::vector<SessionComment> Stored() {
    return *WebClientManager::Instance()->GetCommentsAsync(SessionState::Instance().SessionName(), {}).Result().Result;
  }
  // Waiting first keeps requests that are already under way out of the switch's reach, so only
  // what the test does next is refused or let through. "1" makes each request fail and "0" none.
  void Refuse(bool isRefusing) {
    driver.WaitUntilIdle();
    program.Platform().SetSwitch("fail-every", isRefusing ? "1" : "0");
  }
  void Refresh() {
    CommentsPanel::Instance->RefreshCommentsListing(true);
    driver.WaitUntilGone("CommentsProgress");
  }
  // Needs a comment open on the review page. The text goes into the script without quotes, which
  // is why callers pass a single word. The count of one catches both an edit that never reached
  // the platform and one that was stored twice.
  void EditViewedComment(const std::string& text) {
    program.Play(R"(click "ReviewPage > Edit"
                    fill "ReviewPage > TextContainer/Text" )" +
                 text + R"(
                    click "ReviewPage > Save"
                    wait for ListingPage
                    wait until gone CommentsProgress)");
    EXPECT_EQ(std::ranges::count(Stored(), text, &SessionComment::Text), 1);
  }
  // The label that a listing restores stands where the new one stood.
  void ExpectNoteIsRestoredOn(const std::string& part) {
    // The umlaut and the sharp s make the text prove its encoding too, on the way to the platform
    // and back.
    program.Play("click RecordTab\ninclude pick-for-comment PlaceNote \"" + part + R"("
                    fill NoteField "Größe"
                    click "StickyNote > Accept"
                    expect text NoteAuthor demo)");
    // The point is copied before the label is destroyed. Destroying the object leaves the stored
    // comment alone, so the label found after the refresh can only have been built from the
    // platform's data.
    const Vec3 point = OnlyLabel().GetAttachmentPointPosition();
    World::Get().DestroyNow(&OnlyLabel().Owner());
    Refresh();
    driver.ExpectText("NoteText", "Größe");
    EXPECT_LT(glm::distance(OnlyLabel().GetAttachmentPointPosition(), point), 0.001f);
  }

  const FileMicrophone microphone{ToneAfter(0, 20)};
  Object listener;
  std::vector<Guid> uploads;
};

TEST_F(CommentsTest, ANoteSurvivesRefusalsAndFollowsTheSettings) {
  program.Play(R"(click RecordTab
                  include pick-for-comment PlaceNote "Cover/MESH_Hood"
                  wait 0.1
                  type "Seal"
                  )");
  // With the upload refused, the error must show on the label and the typed text must still be in
  // the field, ready for another try.
  Refuse(true);
  program.Play(R"(click "StickyNote > Accept"
                  expect "LabelError > Upload Comment"
                  click "LabelError > Close"
                  expect text NoteField "Seal")");
  Refuse(false);
  // Called directly instead of clicked, so that the next line runs before a script gives the
  // upload time to finish. At that moment the note still has to count as unsaved work.
  dynamic_cast<StickyNoteComment&>(OnlyLabel()).OnAcceptButtonPressed();
  EXPECT_EQ(UnsavedWork::Instance().Find().size(), 1u);  // it may still be refused
  // Pointing away hides the delete button and pointing at the grip brings it back. The grip's
  // position is remembered in between, to show that hovering alone does not shift the note and
  // that dragging does.
  program.Play(R"(expect text NoteAuthor demo
                  point at 0 50 0
                  expect no "StickyNote > Delete"
                  wait 0.3
                  remember "StickyNote > Grip"
                  point at "StickyNote > Grip"
                  wait for "StickyNote > Delete"
                  wait 0.3
                  expect moved "StickyNote > Grip" by 0 0 0
                  include drag-note -0.8 0.9 1.1
                  expect moved "StickyNote > Grip")");
  // The drag is not accepted yet, so the platform and DisplayOffset still hold the earlier place.
  // Both are kept: the string to see a later change arrive, the vector to see a refused one
  // undone.
  const std::string offset = Stored().at(0).DisplayOffset;
  const Vec3 accepted = *OnlyLabel().DisplayOffset;
  // A refused move must put the note back at the last accepted offset. Only the second drag,
  // accepted while the platform answers, may change the stored one.
  Refuse(true);
  program.Play("click \"StickyNote > Accept\"\nclick \"LabelError > Close\"");
  EXPECT_LT(glm::distance(OnlyLabel().DraggableAnnotationHandler()->Offset(), accepted), 0.001f);
  Refuse(false);
  program.Play(R"(include drag-note -0.8 0.9 1.1
                  click "StickyNote > Accept"
                  wait until idle)");
  EXPECT_NE(Stored().at(0).DisplayOffset, offset);

  // Goes through the display settings: on hover the text shows only while the note is pointed at,
  // and with Never the switch for notes is disabled. A new note can nevertheless be written under
  // Never. It stays visible until it is accepted, then goes from view but is stored, hence two
  // comments at the end.
  program.Play(R"(look at CommentsPanel
                  click LabelSettings
                  click OnHover
                  picture settings
                  expect no NoteText
                  look at "StickyNote/Hover"
                  point at "StickyNote/Hover"
                  expect NoteText
                  point at 0 50 0
                  expect no NoteText
                  look at CommentsPanel
                  switch off ShowNotes
                  expect no StickyNote
                  click Never
                  expect disabled ShowNotes
                  click "CommentsSettings > Back"
                  click RecordTab
                  include pick-for-comment PlaceNote "Motor"
                  wait 0.1
                  type "Hot"
                  expect text NoteField "Hot"
                  click "StickyNote > Accept"
                  wait until gone StickyNote)");
  EXPECT_EQ(Stored().size(), 2u);
}

// Whatever happens around it, until it is sent.
TEST_F(CommentsTest, TheCommentInTheMakingStaysWhole) {
  // Taken now because another model is opened further down, and both comments must still be stored
  // under this one.
  const Guid model = ApplicationManager::Instance().CurrentBaseCADFile()->Id;
  program.Play(R"(click RecordTab
                  include pick-for-comment PlaceNote "Cover/MESH_Hood"
                  wait 0.1
                  type "Seal"
                  include pick-for-comment AttachToPart "Motor")");
  // Hiding the panel in the middle of placing must not end the placing: the hint is still there,
  // and the switch is still on when the panel returns.
  CommentsPanel::Instance->SetPanelIsShowing(false);
  program.Play("expect \"Comment will be placed here\"\nlook at -3 1.5 0.5");
  CommentsPanel::Instance->SetPanelIsShowing(true);
  program.Play(R"(look at CommentsPanel
                  expect on AttachToPart
                  click NewText
                  fill "ReviewPage > TextContainer/Text" "Runs hot"
                  click "CommentsPanel > Minimise")");
  // Checks the two unsent comments together: the attached one, whose text lives in the manager's
  // draft, and the sticky note, whose text is in its own field. The trace names the step after
  // which one of them was lost.
  const auto expectBoth = [this](const char* after) {
    SCOPED_TRACE(after);
    program.Play("expect count AttachedComment 1\nexpect text NoteField Seal");
    EXPECT_EQ(Manager::Instance->Draft()->text, "Runs hot");
  };
  expectBoth("panel put away");
  SessionState::Instance().SetPresenter(false);
  expectBoth("no presenter any more");
  // A selection made elsewhere must not pull the draft along. The check for "Motor" at the end
  // would fail if the draft had moved to the housing.
  Manager::Instance->FollowSelection("0:Gear drive:Gear unit:Housing:");
  CommentsPanel::Instance->ShowPanel();
  Refuse(true);
  program.Play(R"(look at CommentsPanel
                  click "ReviewPage > Upload"
                  click "CommentsError > Close")");
  Refuse(false);
  expectBoth("upload refused");

  SessionState::Instance().SetPresenter(true);
  ApplicationManager::Instance().ShowModelSelection();
  program.Play(R"(include choose-model "Bearing bracket"
                  click "ModelOverlay > Visualisation"
                  include place-model
                  look at -3 1.5 0.5
                  include call-menu
                  include open-panel Comments
                  include close-menu
                  look at CommentsPanel
                  click "ReviewPage > Upload"
                  wait for KindPage
                  look at StickyNote
                  expect text NoteField Seal
                  click "StickyNote > Accept"
                  wait until gone StickyNote)");
  // The order follows the uploads: the panel's comment was sent first, the note accepted after it.
  // Both carry the first model's id although they were sent with the bearing bracket open.
  const auto stored = Stored();
  ASSERT_EQ(stored.size(), 2u);
  for (const SessionComment& comment : stored) EXPECT_EQ(comment.ModelId, model) << comment.Text;
  EXPECT_THAT(stored[0].ComponentInstanceId, testing::HasSubstr("Motor"));
  EXPECT_EQ(stored[0].PlacementType, Manager::COMMENT_ATTACHED_TO_PART);
  EXPECT_THAT(stored[1].ComponentInstanceId, testing::HasSubstr("Hood"));
}

TEST_F(CommentsTest, AnUnsentNoteGoesWithItsModel) {
  program.Play(R"(click RecordTab
                  include pick-for-comment PlaceNote "Cover/MESH_Hood"
                  wait 0.1
                  type "Seal")");
  // Measures in the hood's own coordinates and looks the hood up anew on each call. The model is
  // placed again from another standpoint, so world positions could not be compared, but the place
  // on the hood must stay the same.
  const auto placeOnHood = [this] {
    return driver.Require("Cover/MESH_Hood").ToLocal(OnlyLabel().GetAttachmentPointPosition());
  };
  const Vec3 place = placeOnHood();
  ApplicationManager::Instance().ShowModelSelection();
  program.Play(R"(stand at 3 0 2
                  look at 10 1.6 2
                  include choose-model "Gear drive GU 250"
                  click "ModelOverlay > Visualisation"
                  include place-model
                  wait until idle
                  expect text NoteField Seal)");
  EXPECT_LT(glm::distance(placeOnHood(), place), 0.001f);
}

TEST_F(CommentsTest, OneThatIsSavedAfterALostConnectionIsFoundAgain) {
  // Errors are allowed before the sessions are killed, since losing the connection is expected to
  // log some. The unsent text is saved from the question that follows, and must turn up among the
  // saved views of a new session.
  program.Play(R"(click RecordTab
                  click NewText
                  fill "ReviewPage > TextContainer/Text" "Runs hot"
                  allow error "*"
                  platform switch kill-sessions 1
                  wait for "Server Error" 60
                  click "Error > Close"
                  click "SaveQuestion > Buttons/Save"
                  wait for "Create session" 60
                  wait until idle
                  click SavedTab
                  expect "SavedView > Teamwork_*")");
}

TEST_F(CommentsTest, EachCommentArrivesOnceThroughAPlatformThatOftenFails) {
  driver.GetLog().AllowError("Error getting comment");
  program.Play("click RecordTab");
  // Failing every third request lets the refusals fall on different steps of the work, on listings
  // as well as on uploads.
  program.Platform().SetSwitch("fail-every", "3");
  constexpr int kCount = 5;
  for (int i = 0; i < kCount; ++i) {
    program.Play(fmt::format(R"(include pick-for-comment AttachToPart "Motor"
                                look at CommentsPanel
                                click NewText
                                type "Text {}")",
                             i));
    // A refused upload leaves the comment in the making, so the loop closes the error and sends it
    // again until the workflow lets go of it. Repeating is what could store a comment twice, which
    // the count of five below would reveal.
    while (Workflow().IsMakingComment()) {
      program.Play("click \"ReviewPage > Upload\"\nwait until gone CommentsProgress");
      if (Workflow().IsMakingComment()) program.Play("click \"CommentsError > Close\"");
    }
  }
  // The platform has to answer reliably again before the checks, which compare three views: what
  // is stored, what is placed in the world and what is still waiting to be sent.
  program.Platform().SetSwitch("fail-every", "0");
  program.Play("wait 6\nwait until idle");  // a refresh that failed unseen is repeated
  EXPECT_EQ(Stored().size(), static_cast<size_t>(kCount));
  EXPECT_EQ(Manager::Instance->PlacedComments().size(), static_cast<size_t>(kCount));
  EXPECT_THAT(Manager::Instance->UnsubmittedComments(), testing::IsEmpty());
}

TEST_F(CommentsTest, OthersCommentsShowWhileOneIsMadeAndPartByPart) {
  program.Play("click RecordTab\nclick NewText\ntype Mine");
  // Stored behind the panel's back, on a mesh below the motor. The panel learns of it only through
  // the notification below, sent under another client's id.
  StoreComment({.componentInstance = "0:Gear drive:Motor:MESH_Housing:",
                .type = "TextFile",
                .text = "Live wire",
                .displayOffset = "-1,1,0",
                .PlacementType = Manager::COMMENT_STICKY_NOTE});
  constexpr ClientId kAnother = 99;
  CommentsPanel::Instance->NotifyCommentsChanged(kAnother, true);
  // The foreign note appears without disturbing the text being typed. With the filter on, the
  // motor counts one comment although it sits on the motor's child, the housing's body counts
  // none, and switching the filter off brings the one back.
  program.Play(R"(expect text NoteText "Live wire"
                  expect text "ReviewPage > TextContainer/Text" Mine
                  click "ReviewPage > Discard"
                  click ReviewTab
                  switch on OfPart
                  look at Motor
                  point at Motor
                  expect HasComments
                  press trigger
                  expect text "ListingPage > Title" "Motor (1*"
                  point at "Housing/MESH_Body"
                  expect no HasComments
                  press trigger
                  expect text "ListingPage > Title" "* (0*"
                  look at CommentsPanel
                  picture part
                  switch off OfPart
                  expect text "ListingPage > Title" "* (1*")");
}

TEST_F(CommentsTest, AVideoIsKeptUntilThePlatformHasIt) {
  Workflow().VideoComment();
  program.Play(R"(video size 320 180
                  point at 0 50 0
                  wait 0.5
                  press trigger
                  wait for "Recording Video..."
                  wait 0.3
                  click StopRecording
                  wait for "ReviewPage > Upload" 60)");
  // The path is copied while the draft exists, so the file can still be looked for after the
  // upload has ended.
  const std::filesystem::path file = Manager::Instance->VideoDataFilePath();
  Refresh();  // a listing arrives meanwhile
  // A refused upload must keep the recording, report no completion and keep the host from being
  // changed. Once the upload succeeds all three turn round: one id is reported, the file is gone
  // and the host may change.
  Refuse(true);
  program.Play("click \"ReviewPage > Upload\"\nclick \"CommentsError > Close\"");
  EXPECT_TRUE(std::filesystem::exists(file));
  EXPECT_TRUE(uploads.empty());
  EXPECT_FALSE(ApplicationManager::Instance().CanChangeHost());

  Refuse(false);
  program.Play("click \"ReviewPage > Upload\"\nwait until gone CommentsProgress");
  EXPECT_THAT(uploads, testing::ElementsAre(Stored().at(0).Id));
  EXPECT_FALSE(std::filesystem::exists(file));
  EXPECT_TRUE(ApplicationManager::Instance().CanChangeHost());
  program.Play(R"(click ReviewTab
                  expect text "ListingPage > Title" "* (1*"
                  wait until gone CommentsProgress
                  click "No Linked Component"
                  click "ReviewPage > Video/Start"
                  picture video
                  expect no "ReviewPage > Failure")");
  // Only the text is edited, so opening the comment again must still offer its video.
  EditViewedComment("Leaks");
  program.Play(R"(click "No Linked Component"
                  wait for "ReviewPage > Video")");
}

TEST_F(CommentsTest, CancellingAtOnceLeavesTheTriggerAlone) {
  // Starting and cancelling happen with no script step between them, so the picture taking is
  // called off before it is under way. The wait gives anything delayed time to appear. The trigger
  // must then reach the part selection, seen by the highlight going from 1 to 0.
  Workflow().PictureComment();
  CommentsPanel::Instance->CancelRecordingCreation();
  program.Play(R"(wait 0.5
                  include pick-for-comment SelectPart "Housing/MESH_Body"
                  expect material "Housing/MESH_Body" CommentHighlight 1
                  press trigger
                  expect material "Housing/MESH_Body" CommentHighlight 0)");
}

TEST_F(CommentsTest, ListsAndOpensWhatOtherClientsStored) {
  const SoundData sound{.rate = Sound::kRate, .samples = ToneAfter(0, 5)};
  // Five comments are stored but the title counts four, because the unknown type "Checklist" is
  // left out of the list. "0:Gone:" names no part of the model and is listed as deleted, while
  // "0:" is the root and gets its name.
  StoreComment({.type = "Voice", .data = sound.EncodeWav()});
  StoreComment({.type = "ImageFile", .PlacementType = "NotLinked"});  // without its file
  StoreComment({.componentInstance = "0:Gone:", .type = "Text", .text = "Old", .PlacementType = "SelectedPart"});
  StoreComment({.componentInstance = "0:", .type = "Text", .text = "Heavy", .PlacementType = "SelectedPart"});
  StoreComment({.type = "Checklist"});
  Refresh();
  // Two entries have no component, and their captions differ only in capitals. "No Linked
  // Component" is the image stored as "NotLinked", whose download fails for want of a file; "No
  // linked component" is the voice comment stored without a placement.
  program.Play(R"(expect text "ListingPage > Title" "* (4*"
                  expect "Selected component deleted"
                  expect "Selected component: Gearbox"
                  click "No Linked Component"
                  expect "CommentsError > Comment Download"
                  expect no CommentsProgress
                  click "CommentsError > Close"
                  click "No linked component"
                  click "ReviewPage > Audio/Play"
                  expect enabled "ReviewPage > Audio/Stop")");
  // Still five afterwards: the edit replaced a comment instead of adding one, and the type that is
  // not listed was left on the platform.
  EditViewedComment("Hums");
  EXPECT_EQ(Stored().size(), 5u);
}

TEST_F(CommentsTest, AnEditOfADeletedCommentIsRefused) {
  const Guid id = StoreComment({.type = "TextFile", .text = "Old", .PlacementType = "NotLinked"});
  Refresh();
  program.Play("click \"No Linked Component\"\nwait for \"ReviewPage > Edit\"");
  // The call returns an error text, so an empty string means that the comment is gone. It is
  // deleted while open on the review page, and the notification must not close that page.
  ASSERT_EQ(WebClientManager::Instance()->DeleteCommentAsync(id).Result(), "");
  constexpr ClientId kAnother = 99;
  CommentsPanel::Instance->NotifyCommentsChanged(kAnother, true);
  // The refused text stays editable. Answering No to the question keeps it on the page, and only
  // Yes drops it and leads to the now empty list.
  program.Play(R"(click "ReviewPage > Edit"
                  type New
                  click "ReviewPage > Save"
                  expect "CommentsError > Upload Comment"
                  click "CommentsError > Close"
                  click "ReviewPage > Back"
                  click "CommentsQuestion > No"
                  expect text "ReviewPage > TextContainer/Text" *New
                  click "ReviewPage > Back"
                  click "CommentsQuestion > Yes"
                  expect "No comments yet*")");
}

TEST_F(CommentsTest, TheQuestionWhetherToDiscardClosesWithTheComment) {
  StoreComment({.type = "TextFile", .text = "Old", .PlacementType = "NotLinked"});
  Refresh();
  // Back with a changed text raises the question, and Save is then pressed with the question still
  // open. Leaving the comment this way must take the question along.
  program.Play(R"(click "No Linked Component"
                  click "ReviewPage > Edit"
                  fill "ReviewPage > TextContainer/Text" New
                  click "ReviewPage > Back"
                  click "ReviewPage > Save"
                  wait for ListingPage
                  expect no CommentsQuestion)");
  // The same for a new comment, ended once by discarding and once by sending. The button is a
  // std::string so that it can be joined to the literals around it.
  for (const std::string button : {"Discard", "Upload"})
    program.Play(R"(click RecordTab
                    click NewText
                    fill "ReviewPage > TextContainer/Text" Loose
                    click ReviewTab
                    click "ReviewPage > )" +
                 button + R"("
                    wait for KindPage
                    expect no CommentsQuestion
                    click ReviewTab)");
}

TEST_F(CommentsTest, ATextThatAnotherHasChangedIsNotReplacedUnasked) {
  CommentData comment{.type = "TextFile", .text = "Old", .PlacementType = "NotLinked"};
  // Keeping the id makes later uploads replace this comment instead of adding another. Session and
  // model are filled in by hand because changeTo sends the data straight through the web client.
  comment.commentId = StoreComment(comment);
  comment.sessionName = SessionState::Instance().SessionName();
  comment.modelId = ApplicationManager::Instance().CurrentBaseCADFile()->Id;
  Refresh();
  // Plays the other client: it stores a new text and, unless told not to, has the panel list
  // again. A failed assertion in here leaves only the lambda, and the test goes on.
  const auto changeTo = [&](const char* text, bool isListedAgain = true) {
    comment.text = text;
    ASSERT_EQ(WebClientManager::Instance()->UploadCommentAsync(comment, {}, true).Result().Error, "");
    constexpr ClientId kAnother = 99;
    if (isListedAgain) CommentsPanel::Instance->NotifyCommentsChanged(kAnother, true);
  };
  program.Play("click \"No Linked Component\"\nwait for \"ReviewPage > Edit\"");
  // Nothing is being edited yet, so the open page simply takes over the new text.
  changeTo("Loose");
  program.Play(R"(expect text "ReviewPage > TextContainer/Text" Loose
                  click "ReviewPage > Edit"
                  fill "ReviewPage > TextContainer/Text" "Loose on the left")");
  // Now an edit is under way. The page keeps its own text, and saving asks first and shows the
  // other's. No returns to the edit with nothing sent; a second save with Yes replaces the stored
  // text.
  changeTo("Loose on the right");
  program.Play(R"(wait until idle
                  click "ReviewPage > Save"
                  expect text CommentsQuestion "*Loose on the right*"
                  picture newer-text
                  click "CommentsQuestion > No"
                  expect text "ReviewPage > TextContainer/Text" "Loose on the left"
                  click "ReviewPage > Save"
                  click "CommentsQuestion > Yes"
                  wait for ListingPage)");
  EXPECT_EQ(Stored().at(0).Text, "Loose on the left");

  // Waiting lets listings still under way finish, so that none of them picks up "Tight". The panel
  // then shows the outdated text, and the conflict can only be noticed when saving.
  driver.WaitUntilIdle();
  changeTo("Tight", false);  // as when the platform was away just then
  program.Play(R"(click "No Linked Component"
                  expect text "ReviewPage > TextContainer/Text" "Loose on the left"
                  click "ReviewPage > Edit"
                  fill "ReviewPage > TextContainer/Text" "Loose on both sides"
                  click "ReviewPage > Save"
                  expect text CommentsQuestion "*Tight*")");
}

TEST_F(CommentsTest, APictureIsEditedUnfoldedAndDeletedOnItsLabel) {
  program.Play(R"(click RecordTab
                  include pick-for-comment AttachToPart Motor
                  look at CommentsPanel
                  click NewPicture
                  look at Motor
                  point at 0 50 0
                  wait 0.5
                  press trigger
                  look at CommentsPanel
                  click "ReviewPage > Upload"
                  wait for "AttachedComment > OpenInPanel"
                  click ReviewTab
                  wait until gone CommentsProgress
                  click "Entries > demo"
                  wait for "ReviewPage > ImageContainer")");
  // Kept to show that editing the text leaves the stored position as it was.
  const SessionComment before = Stored().at(0);
  EditViewedComment("Loose");
  EXPECT_EQ(Stored().at(0).ModelPosition, before.ModelPosition);
  program.Play(R"(look at "AttachedComment > Grip"
                  click "AttachedComment > Unfold"
                  wait for "AttachedComment > ImageContainer"
                  wait until gone LabelProgress
                  expect text "AttachedComment > TextContainer/Text" Loose
                  click "AttachedComment > Unfold")");

  // A refused deletion must leave the label in place, as the second click on its delete button
  // needs it. The accepted one removes both the label and the stored comment.
  Refuse(true);
  program.Play(R"(click "AttachedComment > Delete"
                  expect "LabelError > Delete Error"
                  click "LabelError > Close")");
  Refuse(false);
  program.Play(R"(click "AttachedComment > Delete"
                  expect no AttachedComment)");
  EXPECT_THAT(Stored(), testing::IsEmpty());
}

TEST_F(CommentsTest, TheAuthorIsShownAndAPartWithCommentsIsMarked) {
  // The author's figure is absent while the viewer still stands where the comment was written, and
  // appears after a step aside. Later the mark for comments must show on the commented body and
  // not on the motor.
  program.Play(R"(click RecordTab
                  include pick-for-comment SelectPart "Housing/MESH_Body"
                  look at CommentsPanel
                  click NewText
                  type Cracked
                  click "ReviewPage > Upload"
                  wait until gone CommentsProgress
                  click ReviewTab
                  wait until gone CommentsProgress
                  click "Entries > demo"
                  expect no "CommentAuthor/Figure"
                  stand at 1.5 0 -1.5
                  look at "CommentAuthor/Figure/Visor"
                  stand at 0 0 0
                  look at CommentsPanel
                  click RecordTab
                  switch on SelectPart
                  look at "Housing/MESH_Body"
                  point at "Housing/MESH_Body"
                  expect HasComments
                  point at Motor
                  expect no HasComments)");
}

TEST_F(CommentsTest, AViewedLabelOutlivesTheNextPlacing) {
  ExpectNoteIsRestoredOn("Motor");
  // Switching the placing off removes the label that was being placed. The sticky note opened from
  // the list before must not go with it, so exactly one remains.
  program.Play(R"(look at CommentsPanel
                  click ReviewTab
                  click "Entries > demo"
                  click RecordTab
                  include pick-for-comment AttachToPart "Housing/MESH_Body"
                  expect "Comment will be placed here"
                  look at CommentsPanel
                  switch off AttachToPart
                  expect no AttachedComment
                  expect count StickyNote 1)");
}

// Runs the fixture's setup on a layout of several components instead of a single model, by
// replacing only the opening script.
class LayoutCommentsTest : public CommentsTest {
  std::string Opening() const override {
    return R"(allow error "AutoSavedSession Complete"
              include open-lobby
              click "Create session"
              wait for ModelBrowser 60
              look at 0 1.6 10
              include choose-layout "Second assembly line"
              click "AddComponentPanel > Minimise"
              stand at 11 0 -1.5
              include open-comments -30)";
  }
};

TEST_F(LayoutCommentsTest, ANoteStaysOnItsComponent) {
  ExpectNoteIsRestoredOn("<default>/Conveyor");
  const SceneObject* point = OnlyLabel().DraggableAnnotationHandler()->AnnotationLineStart();
  bool isOnConveyor = false;
  // Walks up from the start of the label's line to the root, since the point may hang several
  // levels below the conveyor.
  for (const SceneObject* above = point; above; above = above->Parent()) isOnConveyor |= above->Name() == "Conveyor";
  EXPECT_TRUE(isOnConveyor) << Stored().at(0).ComponentInstanceId;

  // The instance is fetched before the deletion, after which neither it nor the point may be used.
  // The label must go with its component and return with the undo; both are waited for, with the
  // labels asked for anew on each check.
  auto* conveyor = point->GetInParents<ComponentInstance>();
  LayoutBehaviour::Instance->DeleteComponentByInstance(conveyor, false, false);
  const auto hasLabel = [] { return !Manager::Instance->GetAllCommentsInWorld().empty(); };
  driver.WaitFor("the label to go", [&] { return !hasLabel(); });
  UndoManager::Instance().Undo();
  driver.WaitFor("the label to come back", hasLabel);
}

}  // namespace
