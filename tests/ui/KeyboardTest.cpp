/*
 * Checks the on-screen keyboard by pressing its keys through the view model and reading the result
 * in the edited field, in the keyboard's echo of the text and on the key captions. A test first
 * calls `Open`, which sets the content type and sends the field the click that brings up the
 * keyboard; the key presses then edit that field. Some tests also type through the driver, because
 * a physical keyboard and this one have to share one caret and one text.
 */
#include "../engine/core/LoggedLines.h"
#include "engine/ui/InputField.h"
#include "engine/ui/Selectable.h"
#include "engine/ui/UiImage.h"
#include "engine/ui/UiText.h"
#include "Interface.h"
#include "shell/ApplicationManager.h"
#include "ui/keyboard/InputFieldSelectBehaviour.h"
#include "ui/keyboard/InputPanelViewModel.h"
#include "ui/keyboard/KeyboardKeys.h"
#include "ui/keyboard/KeyboardViewModel.h"

using namespace brindlow;
using engine::ContentType;
using engine::SceneObject;
using testing::ElementsAre;
using Key = ControlViewModel;

namespace {

class KeyboardTest : public InterfaceTest {
 protected:
  // The base constructor has already started the program, so the keyboard can be fetched here.
  // `echo` is looked up below `keyboard`, so `keyboard` must stay declared before it.
  KeyboardTest()
      : keyboard(*ApplicationManager::Instance().KeyboardVM()),
        field(*Make("PanelTextField").Get<engine::InputField>()),
        echo(*keyboard.Owner().FindChild("Panel/Echo")->Get<InputPanelViewModel>()) {}

  void Open(ContentType type = ContentType::Standard) {
    field.SetContentType(type);
    field.Owner().Get<InputFieldSelectBehaviour>()->OnPointerClick({});
  }
  // Goes to the view model one code point at a time, past the driver, so it stands for presses on
  // the keyboard's own keys.
  void Type(std::u32string_view text) {
    for (const char32_t character : text) keyboard.KeyPress(character);
  }
  std::string KeyText(const char* path) const {
    return keyboard.Owner().FindChild(path)->GetBelow<engine::UiText>()->Text();
  }

  KeyboardViewModel& keyboard;
  engine::InputField& field;
  InputPanelViewModel& echo;
};

TEST_F(KeyboardTest, ShowsTheLayoutForTheKindOfContent) {
  const struct {
    ContentType type;
    bool isNumeric, hasPoint;
  } kinds[] = {{ContentType::Standard, false, false},
               {ContentType::Password, false, false},
               {ContentType::IntegerNumber, true, false},
               {ContentType::DecimalNumber, true, true}};
  for (const auto& kind : kinds) {
    Open(kind.type);
    const SceneObject& panel = *keyboard.Owner().Child(0);
    EXPECT_EQ(panel.FindChild("Numeric")->IsActive(), kind.isNumeric);
    EXPECT_EQ(panel.FindChild("Full")->IsActive(), !kind.isNumeric);
    // The point key lies inside the numeric layout, so its state in the hierarchy is what counts:
    // with the full layout showing, it is hidden whatever its own flag says.
    EXPECT_EQ(panel.FindChild("Numeric/Fourth/Point")->IsActiveInHierarchy(), kind.hasPoint);
    keyboard.Close();
  }
}

TEST_F(KeyboardTest, EditsAtTheCaret) {
  field.SetText("Pümp");
  Open();
  // The caret starts at the end. One step left puts it between m and p, Backspace turns "Pümp"
  // into "Püp", and typing m restores the word.
  keyboard.ControlPress(Key::LeftArrow);
  keyboard.ControlPress(Key::Backspace);
  Type(U"m");
  keyboard.ControlPress(Key::Home);
  // At the start of the text, Backspace and LeftArrow have nothing to act on and must change
  // nothing, so "1" and the space land in front of the P.
  keyboard.ControlPress(Key::Backspace);
  keyboard.ControlPress(Key::LeftArrow);
  Type(U"1");
  keyboard.ControlPress(Key::Space);
  keyboard.ControlPress(Key::End);
  keyboard.ControlPress(Key::Delete);
  keyboard.ControlPress(Key::RightArrow);
  keyboard.ControlPress(Key::F1);
  keyboard.ControlPress(12345);
  EXPECT_EQ(field.Text(), "1 Pümp.com");
  // The caret counts characters, not bytes: "1 Pümp.com" has ten, with ü as one of them.
  EXPECT_EQ(echo.CaretPosition(), 10);
  keyboard.Clear();
  EXPECT_EQ(field.Text(), "");

  field.SetCharacterLimit(3);
  Type(U"abcd");
  EXPECT_EQ(field.Text(), "abc");
}

TEST_F(KeyboardTest, SharesCaretAndSelectionWithTheField) {
  field.SetText("Valve 7");
  Open();
  // Positions 0 to 5 mark "Valve", so the P replaces it and leaves " 7". An equal start and end,
  // as in (1, 1) below, mark nothing and only place the caret.
  field.SetSelection(0, 5);
  Type(U"P");
  EXPECT_EQ(field.Text(), "P 7") << "what is marked is replaced";
  field.SetSelection(1, 1);
  Type(U"-");
  EXPECT_EQ(field.Text(), "P- 7");
  keyboard.ControlPress(Key::End);
  driver->Type("0");
  EXPECT_EQ(echo.Text(), "P- 70");
  // In "P- 70" the range 2 to 5 is the space and both digits; one Backspace removes the whole
  // selection instead of a single character.
  field.SetSelection(2, 5);
  keyboard.ControlPress(Key::Backspace);
  EXPECT_EQ(field.Text(), "P-");
}

TEST_F(KeyboardTest, NumbersStayNumbers) {
  Open(ContentType::DecimalNumber);
  // The second minus comes after other characters and the second point after a first one, so both
  // are dropped and the rest joins up to -2.51.
  Type(U"-2.-5.1");
  EXPECT_EQ(field.Text(), "-2.51");
}

TEST_F(KeyboardTest, ShiftIsForOneCharacterAndCapsLockStays) {
  Open();
  const char* letter = "Panel/Full/Second/LetterKey";
  keyboard.ShiftToggle();
  EXPECT_EQ(KeyText(letter), "Q");
  Type(U"Q");
  EXPECT_EQ(KeyText(letter), "q");
  keyboard.CapsToggle();
  EXPECT_EQ(KeyText(letter), "Q");
  // Shift reverses Caps Lock for one character: the caption turns to q, and typing brings back Q.
  // Caps Lock itself outlasts closing and opening.
  keyboard.ShiftToggle();
  EXPECT_EQ(KeyText(letter), "q");
  Type(U"q");
  keyboard.Close();
  Open();
  EXPECT_EQ(KeyText(letter), "Q");
  EXPECT_EQ(field.Text(), "Qq");
}

TEST_F(KeyboardTest, PasswordsStartEmptyAndShowStars) {
  field.SetText("old secret");
  Open(ContentType::Password);
  EXPECT_EQ(echo.Text(), "");
  Type(U"ab");
  const auto& shown = *echo.Owner().FindChild("Window/Text")->Get<engine::UiText>();
  EXPECT_EQ(shown.Text(), "**");
  // Character 1 is the second star, so the caret is placed by the stars that are shown and not by
  // the letters that the field holds.
  EXPECT_FLOAT_EQ(echo.CaretXPos(), shown.CharacterRight(1));
  EXPECT_EQ(field.Text(), "ab");
}

TEST_F(KeyboardTest, SuggestsTheLatestThatBeginLikeTheText) {
  const SceneObject& row = *keyboard.Owner().FindChild("Panel/Suggestions");
  const auto shown = [&row] {
    std::vector<std::string> texts;
    for (const SceneObject* button : row.Children())
      if (button->IsActive()) texts.push_back(button->GetBelow<engine::UiText>(engine::Reach::InactiveToo)->Text());
    return texts;
  };
  // The handler runs as the keyboard opens, which is how the owner of a field supplies its
  // suggestions. They are given oldest first and shown in reverse.
  KeyboardViewModel::KeyboardInvoked().Add(&field, [&](KeyboardViewModel* shownKeyboard) {
    shownKeyboard->SetSuggestions({"alpha", "beta", "alps"});
  });
  Open();
  const float lowered = keyboard.Owner().Child(0)->Position().y;
  EXPECT_THAT(shown(), ElementsAre("alps", "beta", "alpha"));
  Type(U"al");
  EXPECT_THAT(shown(), ElementsAre("alps", "alpha"));
  // The index counts the buttons as shown after filtering: with "alps" at 0, index 1 is "alpha".
  keyboard.UseSuggestion(1);
  EXPECT_EQ(field.Text(), "alpha");
  Type(U"x");
  // "alphax" begins none of the suggestions. The notice takes the place of the first button, which
  // therefore must not be pressable.
  EXPECT_THAT(shown(), ElementsAre("No Matches"));
  EXPECT_FALSE(row.Child(0)->Get<engine::Selectable>()->IsInteractable());
  keyboard.SetSuggestions({});
  EXPECT_FALSE(row.IsActive());
  EXPECT_FLOAT_EQ(keyboard.Owner().Child(0)->Position().y, lowered) << "it moves back at the next opening";
}

TEST_F(KeyboardTest, EndsTheEditOnceAndGoesAlongToTheNextField) {
  std::vector<std::string> ended;
  int closed = 0;
  field.EditEnded.Add(&field, [&](const std::string& text) { ended.push_back(text); });
  keyboard.KeyboardClosed.Add(&field, [&](KeyboardViewModel*) { ++closed; });
  SceneObject& other = Make("PanelTextField", {0, 1, 1.5f});
  driver->RunFrames(1);
  Open();
  other.Get<InputFieldSelectBehaviour>()->OnPointerClick({});
  EXPECT_EQ(keyboard.InputField(), other.Get<engine::InputField>());
  // Moving to the other field ends the first edit exactly once, with the text still empty.
  EXPECT_THAT(ended, ElementsAre(""));
  for (engine::InputField* next : {&field, other.Get<engine::InputField>()}) {
    next->BeginEdit();  // as Tab does
    EXPECT_EQ(keyboard.InputField(), next);
  }
  other.SetActive(false);
  EXPECT_FALSE(keyboard.IsShowing());
  ended.clear();
  closed = 0;
  Open();
  Type(U"7");
  keyboard.ControlPress(Key::Return);
  EXPECT_THAT(ended, ElementsAre("7"));

  // The edit is begun twice, by the field and by the click, yet Enter has to report its end only
  // once. Return closed the keyboard before and Enter closes it now, hence the count of 2.
  field.BeginEdit();
  Open();
  driver->Type("8");
  EXPECT_EQ(echo.Text(), "78");
  driver->PressKey("Enter");
  EXPECT_FALSE(keyboard.IsShowing());
  EXPECT_THAT(ended, ElementsAre("7", "78"));
  EXPECT_EQ(closed, 2);

  Open();
  // Created after `Open`, so that the lines compared are those from disabling the field.
  const LoggedLines log;
  field.Owner().SetActive(false);
  EXPECT_FALSE(keyboard.IsShowing());
  EXPECT_THAT(log.lines, ElementsAre("InputFieldSelectBehaviour on PanelTextField has been disabled, closing linked "
                                     "keyboard now"));
}

}  // namespace
