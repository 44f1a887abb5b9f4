/*
 * Runs the keyboard in the scene for one input field at a time. Key presses edit the keyboard's
 * own line, textField_, and WriteToTarget copies the result and the caret to the field; changes
 * made in the field itself come back through TargetChanged and TargetCaretMoved. ShowKeyboard
 * binds the field before anything else, since placing, layout and password mode depend on it.
 * Close ends the editing and reports it. Suggestions are filtered by the typed text after each
 * change.
 */
#include "ui/keyboard/KeyboardViewModel.h"

#include <ranges>

#include "engine/app/DesktopView.h"
#include "engine/data/Fields.h"
#include "engine/data/Text.h"
#include "engine/ui/Button.h"
#include "engine/ui/Canvas.h"
#include "engine/ui/InputField.h"
#include "engine/ui/Layout.h"
#include "engine/ui/UiText.h"
#include "shell/ApplicationManager.h"
#include "shell/SceneObjectExtensions.h"
#include "ui/keyboard/InputPanelViewModel.h"
#include "ui/keyboard/KeyboardKeys.h"
#include "ui/space/BuriedCanvasHandler.h"

using namespace engine;

namespace brindlow {

COMPONENT(KeyboardViewModel, FIELD(canvasRectTransform_).Required(), FIELD(textField_).Required(),
          FIELD(isTrackingTarget_), FIELD(suggestionPanel_), FIELD(capsLockOnIndicator_).Required(),
          FIELD(transformControlledExternally_), FIELD(fullKeyboard_).Required(), FIELD(numericKeyboard_).Required(),
          FIELD(numericDecimalButton_).Required(), METHOD(Close), METHOD(Clear), METHOD(UseSuggestion))

namespace {
constexpr float kSuggestionShift = 0.015f;  // metres
constexpr float kHeightInWindow = 0.29f;    // at a desk
constexpr const char* kNoMatches = "No Matches";
}  // namespace

Event<KeyboardViewModel*>& KeyboardViewModel::KeyboardInvoked() {
  // One event shared by all keyboards, created at the first call, so it can be used before a
  // keyboard exists.
  static Event<KeyboardViewModel*> event;
  return event;
}

void KeyboardViewModel::OnWake() {
  // Inactive keys count too, since the full and the numeric layout are not shown together.
  for (CharacterKey* key : Owner().GetAllBelow<CharacterKey>(Reach::InactiveToo)) {
    // The callback holds a Ref that is checked at each press, as a bare pointer would dangle if
    // the key outlived the keyboard.
    key->SetCallback([keyboard = Ref(this)](char32_t character) {
      if (keyboard) keyboard->KeyPress(character);
    });
    if (auto* letter = dynamic_cast<LetterViewModel*>(key)) letterKeys_.emplace_back(letter);
    if (auto* symbol = dynamic_cast<SymbolViewModel*>(key)) symbolKeys_.emplace_back(symbol);
  }
  for (ControlViewModel* key : Owner().GetAllBelow<ControlViewModel>(Reach::InactiveToo))
    key->SetCallback([keyboard = Ref(this)](int code) {
      if (keyboard) keyboard->ControlPress(code);
    });
  if (suggestionPanel_)
    for (Button* button : suggestionPanel_->GetAllBelow<Button>(Reach::InactiveToo))
      suggestionButtons_.emplace_back(button);
}

// Opening and closing -----------------------------------------------------------------------------

void KeyboardViewModel::ShowKeyboard(engine::InputField* target, SceneObject* anchorOverride) {
  // Sets the password mode and targetText_, which the next steps read. The target must not be
  // null.
  Bind(target);
  Place(anchorOverride);
  SceneObjectExtensions::EnsureActive(&Owner());
  isShowing_ = true;
  // A stored password is not copied, so typing starts from an empty line and the first edit
  // replaces the whole password.
  textField_->SetText(textField_->IsPasswordMode() ? "" : target->Text());
  ResetSuggestions();
  // Raised after the reset, so that suggestions set by a listener are kept.
  KeyboardInvoked()(this);
  StartRoutine(SettleLayout());
}

void KeyboardViewModel::Bind(engine::InputField* target) {
  // Lets go of the previous field, which would otherwise go on writing into this keyboard. When
  // the same field is bound again, this prevents double calls.
  if (targetText_) {
    targetText_->Changed.Remove(this, &KeyboardViewModel::TargetChanged);
    targetText_->CaretMoved.Remove(this, &KeyboardViewModel::TargetCaretMoved);
    targetText_->Leaving.Remove(this, &KeyboardViewModel::Close);
  }
  targetText_ = target;
  target->Changed.Add(this, &KeyboardViewModel::TargetChanged);
  target->CaretMoved.Add(this, &KeyboardViewModel::TargetCaretMoved);
  target->Leaving.Add(this, &KeyboardViewModel::Close);

  const ContentType type = target->ContentType();
  textField_->SetIsPasswordMode(type == ContentType::Password);
  const bool isNumeric = type == ContentType::IntegerNumber || type == ContentType::DecimalNumber;
  // Exactly one of the two layouts is active; the decimal key is on for decimal numbers alone.
  numericKeyboard_->SetActive(isNumeric);
  fullKeyboard_->SetActive(!isNumeric);
  numericDecimalButton_->SetActive(type == ContentType::DecimalNumber);
}

void KeyboardViewModel::Place(SceneObject* anchorOverride) {
  // Cleared first, so a keyboard placed from outside does not go on following an earlier target.
  isFollowing_ = false;
  if (transformControlledExternally_) return;
  targetTrans_ = anchorOverride ? anchorOverride : &targetText_->Owner();
  isFollowing_ = isTrackingTarget_;
  const auto place = [&] {
    Owner().SetLocalScale(anchorOverride ? anchorOverride->LocalScale() : Vec3(1));
    // A following keyboard gets its pose from OnUpdate, exactly at the target. Otherwise it is put
    // once, 0.4 below the target and 0.1 back along its forward axis.
    if (!isFollowing_)
      Owner().SetPose(targetTrans_->Position() - targetTrans_->Up() * 0.4f - targetTrans_->Forward() * 0.1f,
                      targetTrans_->Rotation());
  };
  BuriedCanvasHandler::PlacePanel(Owner(), place);  // as large as the panel beside it
}

void KeyboardViewModel::OnUpdate() {
  const bool isDocked = DesktopView::IsInUse() && !transformControlledExternally_;
  if (isDocked && (!targetText_ || !targetText_->IsEditing())) return Close();  // it would cover what is clicked next
  canvasRectTransform_->Owner().Get<engine::Canvas>()->SetOnTop(isDocked);  // a lifted controller would cover its edge
  // At a desk docking takes precedence over following.
  if (isDocked) return DesktopView::DockAtBottom(Owner(), *canvasRectTransform_, kHeightInWindow);
  if (isFollowing_ && targetTrans_) Owner().SetPose(targetTrans_->Position(), targetTrans_->Rotation());
}

Routine KeyboardViewModel::SettleLayout() {
  // The caret was first placed before the newly shown panel had its layout; once that is rebuilt,
  // its position is measured again.
  co_await EndOfFrame();
  co_await EndOfFrame();
  Layout::RebuildNow(*canvasRectTransform_);
  textField_->UpdateCursor();
}

void KeyboardViewModel::Close() {
  Owner().SetActive(false);
  // Cleared before the field is told, so that its listeners find the keyboard closed and
  // TargetChanged ignores late changes.
  isShowing_ = false;
  // The field's EditEnded listeners get the text either way: through EndEdit while it is being
  // edited, or raised directly here.
  if (engine::InputField* target = targetText_) {
    if (target->IsEditing())
      target->EndEdit();  // which raises its event
    else
      target->EditEnded(target->Text());
  }
  KeyboardClosed(this);
}

void KeyboardViewModel::CloseForCapture() {
  KeyboardViewModel* keyboard = ApplicationManager::Instance().KeyboardVM();
  // A closed keyboard is left alone, since Close would raise the end events again.
  if (keyboard && keyboard->IsShowing()) keyboard->Close();
}

// Typing ------------------------------------------------------------------------------------------

void KeyboardViewModel::RefreshInputText() {
  if (targetText_) textField_->SetText(targetText_->Text());
}

void KeyboardViewModel::WriteToTarget() {
  // The field may report this as a change; TargetChanged then finds equal texts and returns, which
  // stops the echo.
  if (targetText_) targetText_->SetText(textField_->Text());
  ShowCaretInTarget();
  RefreshSuggestions();
}

void KeyboardViewModel::ShowCaretInTarget() {
  // A selection with equal ends is a plain caret.
  if (targetText_) targetText_->SetSelection(textField_->CaretPosition(), textField_->CaretPosition());
}

// Typed with the computer's keyboard, or set by code.
void KeyboardViewModel::TargetChanged(const std::string& text) {
  if (!isShowing_ || text == textField_->Text()) return;
  textField_->SetText(text);
  // SetText has put the caret at the end, so it is moved back to where the field has it.
  textField_->MoveTo(targetText_->Caret());
  RefreshSuggestions();
}

// Mirrors the caret in the keyboard's own field, unless their texts differ, as they do for a stored password.
void KeyboardViewModel::TargetCaretMoved() {
  if (isShowing_ && targetText_->Text() == textField_->Text()) textField_->MoveTo(targetText_->Caret());
}

void KeyboardViewModel::Insert(std::u32string_view characters) {
  // Goes first, because Accepted must judge the text and caret as they are without the selection.
  EraseSelection();
  std::u32string accepted(characters);
  // The field decides which characters it takes; without a field all are inserted.
  if (targetText_)
    accepted = targetText_->Accepted(characters, ToCharacters(textField_->Text()), textField_->CaretPosition());
  textField_->Insert(ToText(accepted));
}

// Erases the field's selected text; false when there is none.
bool KeyboardViewModel::EraseSelection() {
  const engine::InputField* target = targetText_;
  // The selection's indices count in the field's text, so they are of use here only while both
  // texts are equal. They differ, for example, after opening on a stored password.
  if (!target || target->SelectionStart() == target->SelectionEnd() || target->Text() != textField_->Text())
    return false;
  textField_->Erase(target->SelectionStart(), target->SelectionEnd());
  return true;
}

void KeyboardViewModel::KeyPress(char32_t character) {
  Insert({&character, 1});
  // Shift lasts for one character, and is released after that character has gone in.
  if (isShifted_) ShiftToggle();
  WriteToTarget();
}

void KeyboardViewModel::ControlPress(int keyCode) {
  // Cases that return leave the text as it is or have dealt with it; those that break have edited
  // the line and go on to WriteToTarget.
  switch (keyCode) {
    case ControlViewModel::Return:
      return Close();
    case ControlViewModel::CapsLock:
      return CapsToggle();
    case ControlViewModel::LeftShift:
    case ControlViewModel::RightShift:
      return ShiftToggle();
    case ControlViewModel::LeftArrow:
      textField_->MoveLeft();
      return ShowCaretInTarget();
    case ControlViewModel::RightArrow:
      textField_->MoveRight();
      return ShowCaretInTarget();
    case ControlViewModel::Home:
      textField_->MoveTextStart();
      return ShowCaretInTarget();
    case ControlViewModel::End:
      textField_->MoveTextEnd();
      return ShowCaretInTarget();
    case ControlViewModel::Backspace:
      // With a selection, the key erases that and no further character.
      if (!EraseSelection()) textField_->Backspace();
      break;
    case ControlViewModel::Delete:
      if (!EraseSelection()) textField_->Delete();
      break;
    case ControlViewModel::Space:
      // Goes through Insert, so it replaces a selection and passes the field's rules like a typed
      // character.
      Insert(U" ");
      break;
    case ControlViewModel::F1:
      Insert(U".com");
      break;
    default:
      return;
  }
  WriteToTarget();
}

void KeyboardViewModel::Clear() {
  textField_->SetText("");
  WriteToTarget();
}

void KeyboardViewModel::SetLetterCase(bool isUpper) {
  for (LetterViewModel* key : letterKeys_)
    if (key) key->SetCase(isUpper);
}

void KeyboardViewModel::ShiftToggle() {
  isShifted_ = !isShifted_;
  for (SymbolViewModel* key : symbolKeys_)
    if (key) key->SetShift(isShifted_);
  // Shift reverses caps lock: with both on, letters are lower case.
  SetLetterCase(isShifted_ != isCapsLock_);
}

void KeyboardViewModel::CapsToggle() {
  isCapsLock_ = !isCapsLock_;
  capsLockOnIndicator_->SetActive(isCapsLock_);
  SetLetterCase(isCapsLock_);
}

// Suggestions -------------------------------------------------------------------------------------

void KeyboardViewModel::ShiftPanel(float metres) {
  SceneObject* panel = Owner().Child(0);
  panel->SetPosition(panel->Position() + Vec3(0, metres, 0));
}

void KeyboardViewModel::ResetSuggestions() {
  // Moves the panel back up only if it had been lowered, so repeated resets do not make it drift.
  if (std::exchange(hasSuggestions_, false)) ShiftPanel(kSuggestionShift);
  suggestions_.clear();
  if (suggestionPanel_) suggestionPanel_->SetActive(false);
}

void KeyboardViewModel::SetSuggestions(std::vector<std::string> suggestions) {
  suggestions_ = std::move(suggestions);
  if (!suggestionPanel_) return;
  suggestionPanel_->SetActive(!suggestions_.empty());
  if (suggestions_.empty()) return;
  RefreshSuggestions();
  // Lowers the panel once, however often new suggestions arrive while it is down.
  if (!std::exchange(hasSuggestions_, true)) ShiftPanel(-kSuggestionShift);
}

void KeyboardViewModel::RefreshSuggestions() {
  if (suggestions_.empty() || suggestionButtons_.empty()) return;
  const std::string typed = textField_->Text();
  const std::u32string typedCharacters = ToCharacters(typed);
  std::vector<const std::string*> matches;
  // Walks from the back, so later entries win when there are more matches than buttons. With "ab"
  // typed, two buttons and the list "abc", "xab", "abd", the buttons show "abd" and "abc".
  for (const std::string& suggestion : std::views::reverse(suggestions_)) {
    if (matches.size() == suggestionButtons_.size()) break;
    // Cut to the typed length in characters, which makes the comparison one of prefixes; an empty
    // line matches all suggestions.
    const std::u32string start = ToCharacters(suggestion).substr(0, typedCharacters.size());
    if (start == typedCharacters || Compare(ToText(start), typed) == 0) matches.push_back(&suggestion);
  }
  for (size_t i = 0; i < suggestionButtons_.size(); ++i) {
    Button& button = *suggestionButtons_[i];
    // The first button stays visible without matches, to carry the message.
    button.Owner().SetActive(i < std::max<size_t>(matches.size(), 1));
    if (i < matches.size()) button.Owner().GetBelow<UiText>(Reach::InactiveToo)->SetText(*matches[i]);
  }
  // Keeps the message from being chosen as text.
  suggestionButtons_[0]->SetInteractable(!matches.empty());
  if (matches.empty()) suggestionButtons_[0]->Owner().GetBelow<UiText>(Reach::InactiveToo)->SetText(kNoMatches);
}

void KeyboardViewModel::UseSuggestion(int index) {
  if (index < 0 || index >= static_cast<int>(suggestionButtons_.size())) return;
  // Reads the button's label, as the matches are not stored, and replaces the whole line, not just
  // the part typed so far.
  textField_->SetText(suggestionButtons_[index]->Owner().GetBelow<UiText>(Reach::InactiveToo)->Text());
  WriteToTarget();
}

}  // namespace brindlow
