/*
 * Checks the error, message, progress and question panels, first as single objects and then
 * through the program's own managers. Clicks and keys come from the driver, and callbacks write to
 * local variables, so a test sees both which panel is showing and which action has run. Since a
 * panel is used again for one message after another, many tests follow what an earlier message
 * leaves behind: its action, its place on the screen or a key press that was meant for it.
 */
#include "engine/physics/BoxCollider.h"
#include "engine/ui/Canvas.h"
#include "engine/ui/InputField.h"
#include "engine/ui/UiImage.h"
#include "engine/ui/UiInput.h"
#include "engine/ui/UiText.h"
#include "input/gestures/GestureManager.h"
#include "Interface.h"
#include "shell/ApplicationManager.h"
#include "ui/menu/InteractionMenuManager.h"
#include "ui/messages/ErrorPanelViewModel.h"
#include "ui/messages/MessagePanelViewModel.h"
#include "ui/messages/ProgressPanelViewModel.h"
#include "ui/messages/QuestionDialogViewModel.h"
#include "ui/panels/PanelsManager.h"

using namespace brindlow;
using engine::SceneObject;
using testing::ElementsAre;

namespace {

class MessagesTest : public InterfaceTest {
 protected:
  static std::string TextOf(const SceneObject& panel, std::string_view path) {
    return panel.FindChild(path)->Get<engine::UiText>()->Text();
  }
};

TEST_F(MessagesTest, KeysAnswerOnlyADialogInView) {
  SceneObject& panel = Make("ErrorPanel");
  panel.Get<ErrorPanelViewModel>()->ShowError("Title", "Text");
  // The panel stands at a z of 1.5 and the user now looks the other way, so Enter must not close
  // something out of sight.
  driver->LookAt({0, 1.5f, -2});
  driver->PressKey("Enter");
  EXPECT_TRUE(panel.IsActive());
  driver->LookAt(panel.Position());
  driver->PressKey("Enter");
  EXPECT_FALSE(panel.IsActive());
}

TEST_F(MessagesTest, ClosingHidesWhatIsLeftEmpty) {
  SceneObject* holder = engine::World::Get().Create("Holder");
  for (const char* name : {"ErrorPanel", "MessagePanel"}) {
    SceneObject& panel = Make(name);
    panel.SetParent(holder);
    // Showing a panel has to switch on its inactive parent too, or the message would stay
    // invisible.
    holder->SetActive(false);
    auto* error = panel.Get<ErrorPanelViewModel>();
    error ? error->ShowError("Title", "<b>Text</b> & <tag>")
          : panel.Get<MessagePanelViewModel>()->ShowMessage("Title", "<b>Text</b> & <tag>");
    EXPECT_TRUE(panel.IsActiveInHierarchy());
    EXPECT_EQ(TextOf(panel, "Head/Title"), "Title");
    driver->Click("Buttons/Close");
    EXPECT_FALSE(panel.IsActive());
    // Closing an error also hides the holder, in which nothing is showing any more. A message
    // panel hides only itself.
    EXPECT_EQ(holder->IsActive(), error == nullptr) << "message panels leave what is around them";
  }
}

TEST_F(MessagesTest, ACloseActionBelongsToItsMessageAlone) {
  SceneObject& panel = Make("ErrorPanel");
  auto& errors = *panel.Get<ErrorPanelViewModel>();
  std::vector<std::string> done;
  // Makes an action that notes down its text. It keeps only the pointer, which is enough because
  // string literals are passed.
  const auto act = [&](const char* text) { return [&done, text] { done.emplace_back(text); }; };
  const auto close = [&](const char* title) {
    EXPECT_TRUE(panel.IsActive());
    EXPECT_EQ(TextOf(panel, "Head/Title"), title);
    driver->Click("Buttons/Close");
  };

  // The action opens another error on the same panel while that is closing. The new one has to
  // stay open, and closing it must not run this action again.
  errors.ShowError("First", "Text", [&] {
    done.emplace_back("first");
    errors.ShowError("Next", "Text");
  });
  close("First");
  close("Next");
  EXPECT_FALSE(panel.IsActive());
  EXPECT_THAT(done, ElementsAre("first"));

  // A later message doesn't keep an earlier one from being read and acted on.
  errors.ShowError("Lost", "Text", act("lost"));
  // The same title and text again don't queue a second copy: "Lost" returns only once, with the
  // newer action.
  errors.ShowError("Lost", "Text", act("lost again"));
  // This one has no action, so nothing is lost when the next message replaces it, and it doesn't
  // come back.
  errors.ShowError("Plain", "Text");
  errors.ShowError("Refused", "Text", act("refused"));
  // The latest message is read first. Closing "Refused" brings back "Lost", and closing that
  // leaves nothing, so `done` gains "refused" and then "lost again".
  close("Refused");
  close("Lost");
  EXPECT_FALSE(panel.IsActive());
  EXPECT_THAT(done, ElementsAre("first", "refused", "lost again"));

  errors.ShowError("Forgotten", "Text", act("forgotten"));
  // Hiding the panel from outside discards its message together with the action, so after "Later"
  // nothing returns and the count stays at 3.
  panel.SetActive(false);  // with the scene that it was about
  errors.ShowError("Later", "Text");
  close("Later");
  EXPECT_FALSE(panel.IsActive());
  EXPECT_THAT(done, testing::SizeIs(3));
}

TEST_F(MessagesTest, EnterAndEscapeAnswerTheDialogOpenedLast) {
  using Buttons = QuestionDialogViewModel::Buttons;
  auto& question = *Make("QuestionDialog").Get<QuestionDialogViewModel>();
  auto& error = *Make("ErrorPanel").Get<ErrorPanelViewModel>();
  question.Owner().SetActive(false);
  // Escape takes the mildest answer on offer: cancel where there is such a button, otherwise no.
  const std::tuple<Buttons, const char*, const char*> kCases[] = {
      {Buttons::All, "Enter", "yes"}, {Buttons::All, "Escape", "cancel"}, {Buttons::YesNo, "Escape", "no"}};
  for (const auto& [buttons, key, expected] : kCases) {
    std::string answer;
    error.Owner().SetActive(false);
    question.Show(
        "Save?", buttons, [&] { answer = "yes"; }, [&] { answer = "no"; }, [&] { answer = "cancel"; });
    // The error opens after the question, so the first key press closes it and leaves the question
    // unanswered. Only the second press reaches the question.
    error.ShowError("Title", "Text");
    driver->PressKey(key);
    EXPECT_FALSE(error.Owner().IsActive());
    EXPECT_EQ(answer, "");
    driver->PressKey(key);
    EXPECT_EQ(answer, expected);
  }
}

TEST_F(MessagesTest, OnlyAQuestionEndsTypingAndIsNotAnsweredByIt) {
  auto& field = *Make("PanelTextField").Get<engine::InputField>();
  // With several lines allowed, Enter belongs to the text, which makes it a key that could be
  // pressed by accident as a question opens.
  SetField(field, "hasLines", true);
  auto& question = *Make("QuestionDialog").Get<QuestionDialogViewModel>();
  auto& error = *Make("ErrorPanel").Get<ErrorPanelViewModel>();
  question.Owner().SetActive(false);
  error.Owner().SetActive(false);
  std::string answer;
  field.BeginEdit();
  driver->Type("A ");
  error.ShowError("Title", "Text");
  // These letters still arrive, giving "A note": an error message doesn't interrupt typing.
  driver->Type("note");
  question.Show(
      "Overwrite?", QuestionDialogViewModel::Buttons::YesCancel, [&] { answer = "yes"; }, nullptr,
      [&] { answer = "cancel"; });
  driver->PressKey("Enter");  // meant for the next line
  // The question has ended the edit, but Enter counts neither as yes nor as a new line. Escape
  // can't be meant as text and does answer.
  EXPECT_EQ(answer, "");
  driver->PressKey("Escape");
  EXPECT_EQ(answer, "cancel");
  EXPECT_EQ(field.Text(), "A note");

  field.BeginEdit();
  driver->Type("!");
  // With no dialog open, Escape ends the edit itself and keeps what was typed.
  driver->PressKey("Escape");
  EXPECT_EQ(field.Text(), "A note!");
  EXPECT_FALSE(field.IsEditing());
}

TEST_F(MessagesTest, ProgressSweepsEasesAndEnds) {
  SceneObject& panel = Make("ProgressPanel");
  auto& progress = *panel.Get<ProgressPanelViewModel>();
  const auto& bar = *panel.FindChild("Body/Bar/Filled")->Get<engine::UiImage>();
  const SceneObject& sweep = *panel.FindChild("Body/Bar/Indicator");
  const SceneObject& cancel = *panel.FindChild("Buttons/Cancel");

  progress.ShowProgress("Loading");
  // Without an action to run there is nothing to cancel, so the button stays hidden.
  EXPECT_FALSE(cancel.IsActive());
  driver->Wait(0.3f);
  // The sweep stands for work of unknown length and starts only after a delay, between 0.3 and 0.8
  // seconds here. The first real value ends it.
  EXPECT_FALSE(sweep.IsActive());
  driver->Wait(0.5f);
  EXPECT_TRUE(sweep.IsActive());
  progress.SetProgress(0.5f);
  driver->RunFrames(2);
  EXPECT_FALSE(sweep.IsActive());
  // The bar eases towards its value: two frames after 0.5 was set it is still below 0.2, and it
  // arrives in the time waited below.
  EXPECT_LT(bar.FillAmount(), 0.2f);
  driver->Wait(1.5f);
  EXPECT_NEAR(bar.FillAmount(), 0.5f, 0.01f);
  progress.SetProgress(0.999f);
  EXPECT_TRUE(panel.IsActive());
  // Values beyond 1 count as finished too. Finishing closes the panel and clears its message,
  // while 0.999 does not.
  progress.SetProgress(1.5f);
  EXPECT_FALSE(panel.IsActive());
  EXPECT_EQ(progress.Message(), "");

  int cancelled = 0;
  progress.ShowProgress("Loading", [&] { ++cancelled; });
  driver->Click("Cancel");
  EXPECT_EQ(cancelled, 1);
  // Cancelling only asks the work to stop. The panel stays up with a changed message until the
  // work itself reports its end.
  EXPECT_TRUE(panel.IsActive());
  EXPECT_EQ(progress.Message(), "Cancelling...");
}

TEST_F(MessagesTest, ProgressBlocksWhatStandsAroundIt) {
  SceneObject& board = Make("Board");
  SceneObject& button = *engine::Template::Get("PushButton")->Make(board.FindChild("Content"));
  const auto* collider = button.Add<engine::BoxCollider>();
  SceneObject& panel = *engine::Template::Get("ProgressPanel")->Make(&board);
  auto& progress = *panel.Get<ProgressPanelViewModel>();
  SetField<BaseProgressPanelViewModel>(progress, "isBlockingInteraction", true);
  const auto isBlocked = [&] {
    driver->RunFrames(2);
    // The ray starts one unit in front of the button and runs straight at it, so it misses only if
    // the button's collider is switched off.
    const engine::Vec3 at = button.Position() - engine::Vec3(0, 0, 1);
    const bool meetsButton = engine::UiInput::Get().Cast({.ray = {at, {0, 0, 1}}}).object.Get() == &button;
    EXPECT_EQ(meetsButton, collider->IsEnabled());
    return !meetsButton;
  };
  // Moves the panel out of the ray's way, so that a miss comes from the blocking and not from the
  // panel covering the button.
  panel.SetLocalPosition({0, -400, 0});
  progress.ShowProgress("One");
  // Showing twice and finishing once has to free the button. The second call finds the collider
  // already off and must not take that for the state to restore.
  progress.ShowProgress("Two");
  EXPECT_TRUE(isBlocked());
  progress.SetProgress(1);
  EXPECT_FALSE(isBlocked());
  progress.ShowProgress("Three");
  EXPECT_TRUE(isBlocked());
  // Hiding the panel without finishing has to lift the block as well, or the button would stay
  // dead.
  panel.SetActive(false);
  EXPECT_FALSE(isBlocked());
}

TEST_F(MessagesTest, TheProgramsOwnPanelsComeBeforeTheUser) {
  // The user looks to the side, so the message can be seen only if it is brought to where the user
  // looks now.
  driver->LookAt(engine::Vec3(5, 1.6f, 0));
  IErrorDisplay* errors = ApplicationManager::Instance().ErrorDisplay();
  errors->ShowError("Lost", "The server is gone.");
  driver->RunFrames(2);
  EXPECT_TRUE(driver->IsShown("The server is gone."));
  driver->Click("Error/Buttons/Close");
  PanelsManager::Instance->SetPanelsDisplayActiveState(true);
  EXPECT_TRUE(Find("List").IsActiveInHierarchy());
}

TEST_F(MessagesTest, AQuestionAndAMessageCanBothBeAnsweredAlsoWhileSomethingLoads) {
  // Switched back on at the end of the test, because the panels have to work while gestures are
  // off.
  GestureManager::Instance->SetActive(false);
  IErrorDisplay* errors = ApplicationManager::Instance().ErrorDisplay();
  int answers = 0;
  const auto ask = [&] {
    InteractionMenuManager::Instance->QuestionDlg()->Show("Delete it?", QuestionDialogViewModel::Buttons::YesNo,
                                                          [&] { ++answers; });
  };
  const auto tell = [&] { errors->ShowError("Lost", "The server is gone.\nWhat you do now is not shared."); };
  // Both orders are tried. The dialog that came first is answered first, and the other has to stay
  // open and clickable meanwhile.
  for (const bool isQuestionFirst : {true, false}) {
    isQuestionFirst ? ask() : tell();
    isQuestionFirst ? tell() : ask();
    driver->RunFrames(2);
    EXPECT_GT(Find("Question").Position().y, Find("Error").Position().y) << "notices stand above the first";
    driver->Click(isQuestionFirst ? "Question/Buttons/Yes" : "Error/Buttons/Close");
    EXPECT_EQ(Find("Question").IsActiveInHierarchy(), !isQuestionFirst);
    EXPECT_EQ(Find("Error").IsActiveInHierarchy(), isQuestionFirst);
    driver->Click(isQuestionFirst ? "Error/Buttons/Close" : "Question/Buttons/Yes");
  }
  EXPECT_EQ(answers, 2);
  GestureManager::Instance->SetActive(true);
}

TEST_F(MessagesTest, QuestionsShowTheirButtonsAndRunOneAction) {
  SceneObject& panel = Make("QuestionDialog");
  auto& dialog = *panel.Get<QuestionDialogViewModel>();
  std::vector<std::string> answers;
  const auto answer = [&](const char* text) { return [&answers, text] { answers.emplace_back(text); }; };
  dialog.Show("First?", QuestionDialogViewModel::Buttons::All, answer("old yes"), answer("old no"),
              answer("old cancel"));
  // The new question replaces the first, whose three answers are dropped without being run.
  dialog.Show("Sure?", QuestionDialogViewModel::Buttons::NoCancel, answer("yes"), [&] {
    // Closing before the action runs lets an action open the next question on the same dialog
    // without having it closed again.
    EXPECT_FALSE(panel.IsActive()) << "it closes first";
    answers.emplace_back("no");
  });
  EXPECT_FALSE(panel.FindChild("Buttons/Yes")->IsActive());
  EXPECT_TRUE(panel.FindChild("Buttons/Cancel")->IsActive());
  driver->Click("No");
  EXPECT_THAT(answers, ElementsAre("no"));
  dialog.Show("Again?", QuestionDialogViewModel::Buttons::YesCancel, answer("yes"));
  driver->Click("Cancel");
  EXPECT_THAT(answers, ElementsAre("no")) << "no action was given";
  EXPECT_FALSE(panel.IsActive());
  dialog.Show("Leave?", QuestionDialogViewModel::Buttons::All, answer("left"), nullptr, answer("stayed"));
  driver->Click("Yes");
  // The answer has used up the question, so this must not run the "stayed" action as well.
  dialog.Cancel();  // as code does that puts away whatever is asked
  EXPECT_THAT(answers, ElementsAre("no", "left")) << "the question was answered before";
  dialog.Show("Save?", QuestionDialogViewModel::Buttons::All, answer("saved"));
  driver->PointAt("Buttons/Yes");
  // The trigger goes down on one question's Yes and comes up on the Yes of the next. A click needs
  // both on the same question, so neither "saved" nor "deleted" may run.
  driver->Hold(engine::Driver::Button::Trigger);
  dialog.Show("Delete?", QuestionDialogViewModel::Buttons::All, answer("deleted"));
  driver->Release(engine::Driver::Button::Trigger);
  EXPECT_THAT(answers, ElementsAre("no", "left")) << "the press began on another question";
}

}  // namespace
