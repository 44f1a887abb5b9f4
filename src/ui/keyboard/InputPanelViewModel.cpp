/*
 * Keeps the typed text as single characters with a caret index, and shows it in one scrolling
 * line. Each edit changes text_ and caretPosition_, then calls Display and after that
 * UpdateCursor, which measures the characters now shown. TextCursor draws the caret and makes it
 * blink.
 */
#include "ui/keyboard/InputPanelViewModel.h"

#include "engine/core/Clock.h"
#include "engine/core/SceneObject.h"
#include "engine/data/Fields.h"
#include "engine/ui/UiImage.h"
#include "engine/ui/UiText.h"

using namespace engine;

namespace brindlow {

COMPONENT(TextCursor, FIELD(blinksPerSecond_))
COMPONENT(InputPanelViewModel, FIELD(textComponent_).Required(), FIELD(cursor_).Required())

void TextCursor::OnWake() {
  image_ = Owner().Get<UiImage>();
  rect_ = Owner().Get<RectTransform>();
  // SetPosition changes x alone and keeps this height.
  anchorY_ = rect_->AnchoredPosition().y;
}

void TextCursor::SetPosition(float x) {
  if (!rect_) return;
  rect_->SetAnchoredPosition({x, anchorY_});
  // Hidden with a due time of 0, the caret is switched on by the next OnUpdate and then stays for
  // a full interval, so it is visible right after each move.
  image_->SetEnabled(false);
  blinkTime_ = 0;
}

void TextCursor::OnUpdate() {
  if (Clock::RealNow() < blinkTime_) return;
  image_->SetEnabled(!image_->IsEnabled());
  blinkTime_ = Clock::RealNow() + blinksPerSecond_;
}

std::string InputPanelViewModel::Text() const {
  return ToText(text_);
}

void InputPanelViewModel::Display() {
  // One asterisk for each character, so that caret indices fit both the shown and the real text.
  // The newline replacement keeps the count too.
  std::u32string shown = isPasswordMode_ ? std::u32string(text_.size(), U'*') : text_;
  std::ranges::replace(shown, U'\n', U' ');
  if (shown.empty()) shown = U" ";  // gives the caret a position
  textComponent_->SetText(ToText(shown));
}

void InputPanelViewModel::SetText(const std::string& text) {
  text_ = ToCharacters(text);
  caretPosition_ = static_cast<int>(text_.size());
  Display();
  UpdateCursor();
}

void InputPanelViewModel::Insert(char32_t character) {
  Insert(ToText(std::u32string(1, character)));
}

void InputPanelViewModel::Insert(const std::string& text) {
  const std::u32string added = ToCharacters(text);
  text_.insert(caretPosition_, added);
  caretPosition_ += static_cast<int>(added.size());
  Display();
  UpdateCursor();
}

void InputPanelViewModel::Erase(int from, int to) {
  // Removes the characters from `from` up to but not including `to`; needs 0 <= from <= to <= the
  // text's length.
  text_.erase(from, to - from);
  caretPosition_ = from;
  Display();
  UpdateCursor();
}

void InputPanelViewModel::Backspace() {
  if (caretPosition_ > 0) Erase(caretPosition_ - 1, caretPosition_);
}

void InputPanelViewModel::Delete() {
  if (caretPosition_ < static_cast<int>(text_.size())) Erase(caretPosition_, caretPosition_ + 1);
}

void InputPanelViewModel::MoveTo(int caret) {
  // Lets MoveLeft and MoveRight ask for a place beyond the ends. At an end nothing changes, and
  // the blinking goes on undisturbed.
  caret = std::clamp(caret, 0, static_cast<int>(text_.size()));
  if (caret == caretPosition_) return;
  caretPosition_ = caret;
  UpdateCursor();
}

void InputPanelViewModel::UpdateCursor() {
  // Between two characters the caret stands midway across their gap: a right edge at 10 and a left
  // edge at 12 give 11. An empty text is shown as a space, so character 0 exists.
  const UiText& shown = *textComponent_;
  const int count = shown.CharacterCount();
  if (caretPosition_ == 0)
    caretXPos_ = shown.CharacterLeft(0);
  else if (caretPosition_ >= count)
    caretXPos_ = shown.CharacterRight(count - 1);
  else
    caretXPos_ = (shown.CharacterRight(caretPosition_ - 1) + shown.CharacterLeft(caretPosition_)) * 0.5f;
  KeepCaretInView();
  cursor_->SetPosition(caretXPos_);
}

// A text that is longer than its window scrolls.
void InputPanelViewModel::KeepCaretInView() {
  RectTransform& rect = textComponent_->Rectangle();
  const RectTransform* window = rect.Parent();
  if (!window) return;
  constexpr float kMargin = 8;
  const Rect room = window->LocalRect();
  Vec3 place = rect.Owner().LocalPosition();
  // With a window from -100 to 100 and a text from -100 to 150, a caret at 150 passes the limit of
  // 92, so the text moves by -58.
  const float x = place.x + caretXPos_;
  if (x > room.max.x - kMargin)
    place.x -= x - (room.max.x - kMargin);
  else if (x < room.min.x)
    place.x += room.min.x - x;
  const float end = place.x + textComponent_->CharacterRight(textComponent_->CharacterCount() - 1);
  // After erasing, pulls the text right to fill the space freed at its end.
  if (end < room.max.x - kMargin) place.x += room.max.x - kMargin - end;
  const float start = place.x + textComponent_->CharacterLeft(0);
  // Comes last so that it wins for a short text, which then starts at the left edge.
  if (start > room.min.x) place.x -= start - room.min.x;
  if (place != rect.Owner().LocalPosition()) rect.Owner().SetLocalPosition(place);
}

}  // namespace brindlow
