/*
 * Edits text that is held twice: as a string in text_, and as characters in characters_, which
 * caret_ and anchor_ index. Keys, typing and pasting change it through Replace, which filters the
 * input; SetText and SetTextQuietly go through Set, which does not. Both paths end in ShowText,
 * which hands the text to the UiText and calls ShowCaret to scroll it and restart the blinking.
 * Being selected begins the edit and losing the selection ends it, by way of isEditing_.
 * CaretGraphic keeps no state and draws from that of the field.
 */
#include "engine/ui/InputField.h"

#include "engine/core/Clock.h"
#include "engine/core/World.h"
#include "engine/data/Fields.h"
#include "engine/ui/UiInput.h"
#include "engine/ui/UiPainter.h"
#include "engine/ui/UiText.h"
#include "engine/ui/UserInterface.h"

namespace engine {

COMPONENT(InputField, BASE(Selectable), FIELD(shown_), FIELD(placeholder_), FIELD(focusMark_), FIELD(text_),
          FIELD(contentType_), FIELD(hasLines_), FIELD(characterLimit_), FIELD(readOnly_), FIELD(Changed),
          FIELD(EditEnded), METHOD(SetText))
COMPONENT(CaretGraphic, BASE(UiGraphic))

namespace {
constexpr float kBlinkSeconds = 0.55f;
constexpr double kDoubleClick = 0.4;  // seconds
constexpr float kCaretWidth = 3;
constexpr char32_t kCover = U'•';
}  // namespace

// The text ----------------------------------------------------------------------------------------

void InputField::SetText(std::string text) {
  Set(std::move(text), true);
}
void InputField::SetTextQuietly(std::string text) {
  Set(std::move(text), false);
}

// Takes the text as it is: content type, character limit and readOnly_ hold back just what comes
// through Replace. An equal text returns at once, so the caret and the selection stay where they
// are.
void InputField::Set(std::string text, bool raises) {
  if (text == text_) return;
  text_ = std::move(text);
  characters_ = ToCharacters(text_);
  caret_ = anchor_ = static_cast<int>(characters_.size());
  ShowText();
  if (raises) Changed(text_);
}

void InputField::SetContentType(engine::ContentType type) {
  // The text already there is not filtered again; the new type counts for later input and for the
  // cover.
  contentType_ = type;
  ShowText();
}

// Refused characters are skipped one by one, and the others still go in: pasting "1a,5" into an
// empty field gives "1.5" for DecimalNumber and "15" for IntegerNumber. `rest` must already lack
// the selection that is being replaced.
std::u32string InputField::Accepted(std::u32string_view added, const std::u32string& rest, int at) const {
  std::u32string accepted;
  for (char32_t c : added) {
    // A pasted line end of two characters, \r\n, leaves one \n.
    if (c == '\r') continue;
    if (c == '\n' ? !hasLines_ : c < 0x20 || c == 0x7F) continue;
    if (contentType_ == engine::ContentType::IntegerNumber || contentType_ == engine::ContentType::DecimalNumber) {
      if (c == ',') c = '.';  // the decimal comma of many keyboards
      // First in the whole result, not just in `added`, because a sign may stand nowhere else.
      const bool isFirst = at == 0 && accepted.empty();
      const bool hasPoint = rest.find('.') != rest.npos || accepted.find('.') != accepted.npos;
      const bool hasSign = rest.starts_with(U'-') || accepted.starts_with(U'-');
      const bool isSign = c == '-' && isFirst && !hasSign;
      const bool isPoint = c == '.' && contentType_ == engine::ContentType::DecimalNumber && !hasPoint;
      if (!(c >= '0' && c <= '9') && !isSign && !isPoint) continue;
      // With "-5" there and the caret at 0, a typed 3 would give "3-5".
      if (isFirst && !isSign && rest.starts_with(U'-')) continue;  // nothing before the sign
    }
    // With a limit of 5 and a rest of 3, two characters are taken and the others are cut off.
    if (characterLimit_ > 0 && static_cast<int>(rest.size() + accepted.size()) >= characterLimit_) break;
    accepted += c;
  }
  return accepted;
}

// Puts `with` in place of the characters from `from` up to, but without, `to`; an empty `with`
// deletes them. The range must lie within the text, in this order.
void InputField::Replace(int from, int to, std::u32string_view with) {
  if (readOnly_ || !IsInteractable()) return;
  std::u32string rest = characters_;
  // The range goes before the filter runs, so that a selected point or sign can be typed over and
  // does not count towards the limit.
  rest.erase(from, to - from);
  const std::u32string added = Accepted(with, rest, from);
  if (added.empty() && from == to) return;
  rest.insert(from, added);
  characters_ = std::move(rest);
  caret_ = anchor_ = from + static_cast<int>(added.size());
  const std::string before = std::exchange(text_, ToText(characters_));
  ShowText();
  // Typing the same character over a selected one moves the caret but is no change.
  if (text_ != before) Changed(text_);
}

// The caret ---------------------------------------------------------------------------------------

void InputField::SetSelection(int anchor, int caret) {
  const int count = static_cast<int>(characters_.size());
  // Clamping here lets callers step past the ends: Left at position 0 asks for -1 and stays at 0.
  anchor_ = std::clamp(anchor, 0, count);
  const int before = std::exchange(caret_, std::clamp(caret, 0, count));
  ShowCaret();
  if (caret_ != before) CaretMoved();
}

void InputField::MoveCaret(int to, bool selects) {
  // With the anchor left in place the selection grows or shrinks; with both ends at `to` it is
  // empty.
  SetSelection(selects ? anchor_ : to, to);
}

// Passes over spaces first and then over one word, in the direction of `step`, 1 or -1. In "ab
// cd" it goes left from 4 to 0, and right from 2 to 6.
int InputField::WordEdge(int from, int step) const {
  const int count = static_cast<int>(characters_.size());
  auto isSpace = [&](int i) { return characters_[i] == ' ' || characters_[i] == '\n'; };
  int at = from;
  // A position lies between two characters, so going left looks at the one before it.
  auto next = [&] { return step > 0 ? at : at - 1; };
  auto inside = [&] { return step > 0 ? at < count : at > 0; };
  while (inside() && isSpace(next())) at += step;
  while (inside() && !isSpace(next())) at += step;
  return at;
}

void InputField::OnKey(const KeyPress& press) {
  const int count = static_cast<int>(characters_.size());
  const bool hasSelection = caret_ != anchor_;
  switch (press.key) {
    case Key::Backspace:
      if (hasSelection) return Replace(SelectionStart(), SelectionEnd(), {});
      return caret_ > 0 ? Replace(press.control ? WordEdge(caret_, -1) : caret_ - 1, caret_, {}) : void();
    case Key::Delete:
      if (hasSelection) return Replace(SelectionStart(), SelectionEnd(), {});
      return caret_ < count ? Replace(caret_, press.control ? WordEdge(caret_, 1) : caret_ + 1, {}) : void();
    case Key::Left:
      // Without Shift, an arrow first drops the selection and goes to its edge on that side,
      // instead of making a step.
      if (hasSelection && !press.shift) return MoveCaret(SelectionStart(), false);
      return MoveCaret(press.control ? WordEdge(caret_, -1) : caret_ - 1, press.shift);
    case Key::Right:
      if (hasSelection && !press.shift) return MoveCaret(SelectionEnd(), false);
      return MoveCaret(press.control ? WordEdge(caret_, 1) : caret_ + 1, press.shift);
    case Key::Up:
    case Key::Down: {
      if (!shown_ || !hasLines_) return MoveCaret(press.key == Key::Up ? 0 : count, press.shift);
      const int line = shown_->LineOf(caret_) + (press.key == Key::Up ? -1 : 1);
      if (line < 0 || line >= shown_->LineCount()) return MoveCaret(line < 0 ? 0 : count, press.shift);
      const UiText::LinePlace place = shown_->Line(line);
      // The new position is found by place, not by counting: the same x, at half the height of the
      // neighbouring line.
      return MoveCaret(shown_->CaretAt({shown_->CaretX(caret_), (place.bottom + place.top) * 0.5f}), press.shift);
    }
    case Key::Home:
    case Key::End: {
      const bool home = press.key == Key::Home;
      if (press.control || !hasLines_ || !shown_) return MoveCaret(home ? 0 : count, press.shift);
      const UiText::LinePlace line = shown_->Line(shown_->LineOf(caret_));
      // A line before the last one ends behind its final character, where the next line begins, so
      // End stops one short of that. The last line ends at `count` and is not shortened.
      const int end = line.end > line.first && line.end < count ? line.end - 1 : line.end;
      return MoveCaret(home ? line.first : end, press.shift);
    }
    case Key::Enter:
      if (hasLines_ && !press.control) return Replace(SelectionStart(), SelectionEnd(), U"\n");
      // Listeners of Leaving still find the field in its edit. EditEnded follows when the
      // selection is lost, and Submitted comes last.
      Leaving();
      EndEdit();
      return Submitted();
    case Key::Escape:
      // Put back before the selection is lost, so that EditEnded reports the restored text.
      if (!hasLines_) SetText(textBefore_);  // several lines are too much to lose at one press
      Leaving();
      return EndEdit();
    case Key::A:
      return press.control ? SetSelection(0, count) : void();
    case Key::C:
    case Key::X:
      // A password is not copied, and X does not delete it either.
      if (!press.control || !hasSelection || contentType_ == engine::ContentType::Password) return;
      UiInput::Get().SetClipboardText(
          ToText(std::u32string_view(characters_).substr(SelectionStart(), SelectionEnd() - SelectionStart())));
      // In a read-only field X still copies, but Replace refuses to delete.
      return press.key == Key::X ? Replace(SelectionStart(), SelectionEnd(), {}) : void();
    case Key::V:
      return press.control ? OnText(UiInput::Get().ClipboardText()) : void();
    default:
      return;
  }
}

void InputField::OnText(std::string_view text) {
  // Typed and pasted text both come this way, so both replace the selection and both are filtered.
  Replace(SelectionStart(), SelectionEnd(), ToCharacters(text));
}

// Editing -----------------------------------------------------------------------------------------

void InputField::BeginEdit() {
  // isEditing_ is set in OnSelect and not here, so that a selection made in another way begins the
  // edit too.
  Select();
}

void InputField::EndEdit() {
  UiInput& input = UiInput::Get();
  // If another control has been selected meanwhile, it must keep the selection.
  if (input.Selected() == &Owner()) input.Select(nullptr);
}

void InputField::OnSelect() {
  Selectable::OnSelect();
  if (!IsInteractable()) return;
  isEditing_ = true;
  textBefore_ = text_;
  // Nobody can see where a password would have to be mended: it is typed anew.
  if (contentType_ == engine::ContentType::Password) SetSelection(0, static_cast<int>(characters_.size()));
  ShowCaret();
  EditBegun();
}

void InputField::OnDeselect() {
  Selectable::OnDeselect();
  // Cleared before ShowCaret, which reads it to hide the caret. A field that was not being edited
  // raises no EditEnded.
  if (!std::exchange(isEditing_, false)) return;
  anchor_ = caret_;
  ShowCaret();
  EditEnded(text_);
}

void InputField::OnPointerDown(const PointerEvent& event) {
  // Read before the base class runs, as that may select the field and begin the edit. The press
  // that begins the edit of a password then leaves it wholly selected, as OnSelect has made it.
  const bool keepsSelection = !isEditing_ && contentType_ == engine::ContentType::Password;
  Selectable::OnPointerDown(event);
  // A press without a canvas, such as the one that HeldState sends, has no place in the text.
  if (shown_ && event.canvas && isEditing_ && !keepsSelection)
    MoveCaret(shown_->CaretAt(event.PointIn(shown_->Owner())), false);
}

void InputField::OnDrag(const PointerEvent& event) {
  // The press has set the anchor, so a drag moves just the other end.
  if (shown_ && event.canvas && isEditing_ && contentType_ != engine::ContentType::Password)
    MoveCaret(shown_->CaretAt(event.PointIn(shown_->Owner())), true);
}

void InputField::OnPointerClick(const PointerEvent& event) {
  // A click without a ray begins the edit and does not count towards a double click.
  if (event.ray == PointerEvent::kNoRay) return IsInteractable() ? BeginEdit() : void();
  // The second of two quick clicks takes the word.
  const double now = Clock::RealNow();
  // lastClick_ begins at -1, so even a click at time 0 is a whole second later and not taken for
  // the second of two.
  if (isEditing_ && contentType_ != engine::ContentType::Password &&
      now - std::exchange(lastClick_, now) < kDoubleClick) {
    // The press has already put the caret into the word. From position 1 in "ab cd" the start is 0
    // and the end 2.
    const int start = WordEdge(caret_, -1);
    SetSelection(start, WordEdge(start, 1));
  }
}

void InputField::OnWake() {
  if (shown_) shown_->SetAlignment(hasLines_ ? Align::TopLeft : Align::Left);  // which its user may change
  // A new size of the window changes how lines wrap and how far the text must scroll.
  if (RectTransform* window = shown_ ? shown_->Rectangle().Parent() : nullptr)
    window->Resized.Add(this, &InputField::ShowCaret);
}

void InputField::OnEnable() {
  Selectable::OnEnable();
  // text_ is a stored field and can be filled without Set, so the characters are made from it
  // here.
  characters_ = ToCharacters(text_);
  caret_ = anchor_ = static_cast<int>(characters_.size());
  ShowText();
}

void InputField::OnDisable() {
  Selectable::OnDisable();
  isEditing_ = false;
}

// What it shows -----------------------------------------------------------------------------------

void InputField::ShowText() {
  if (shown_) {
    // Tags that the user types must show as plain characters, or positions in characters_ would
    // not match those in the shown text.
    shown_->SetHasTags(false);
    shown_->SetWraps(hasLines_);
    shown_->SetCover(contentType_ == engine::ContentType::Password ? kCover : 0);
    shown_->SetText(text_);
  }
  if (placeholder_) placeholder_->Owner().SetActive(text_.empty());
  ShowCaret();
}

void InputField::ShowCaret() {
  if (focusMark_) focusMark_->CrossFadeAlpha(isEditing_ ? 1 : 0, Theme::Get().fadeSeconds);
  if (!shown_ || !HasWoken() || !IsActiveAndEnabled()) return;
  SceneObject& text = shown_->Owner();
  // Made at the first edit. As a child of the text, stretched over it, it scrolls along and can
  // draw at the positions that the text reports.
  if (!caretGraphic_ && isEditing_) {
    SceneObject* object = World::Get().Create("Caret", &text);
    RectOf(*object).Stretch();
    caretGraphic_ = object->Add<CaretGraphic>();
  }
  // The text scrolls so that the caret is seen.
  if (const RectTransform* window = shown_->Rectangle().Parent()) {
    RectTransform& rect = shown_->Rectangle();
    const Rect room = window->LocalRect();
    // A single line is measured with practically endless width, so that it does not wrap.
    const Vec2 needed = shown_->PreferredSize(hasLines_ ? room.Width() : 1e9f);
    // The insets of 0 bring the text back to its left and top edge. The shift below starts afresh
    // from there and does not add up from call to call.
    rect.SetInset(Edge::Left, 0, hasLines_ ? room.Width() : std::max(room.Width(), needed.x + kCaretWidth));
    rect.SetInset(Edge::Top, 0, std::max(room.Height(), needed.y));
    const UiText::LinePlace line = shown_->Line(shown_->LineOf(caret_));
    const Vec2 at(text.LocalPosition());
    const float x = shown_->CaretX(caret_) + at.x;
    const float right = room.max.x - kCaretWidth;
    // With the window's right edge at 200 and the caret at 230, `right` is 197 and the text moves
    // by -33. A caret line below the window is lifted by what is missing. Outside an edit the text
    // stays at its beginning.
    const Vec2 by{x > right && isEditing_ ? right - x : 0,
                  line.bottom + at.y < room.min.y && isEditing_ ? room.min.y - line.bottom - at.y : 0};
    if (by != Vec2(0)) text.SetLocalPosition(text.LocalPosition() + Vec3(by, 0));
  }
  if (!caretGraphic_) return;
  caretShows_ = isEditing_;
  caretGraphic_->MarkChanged();
  // Starting again keeps the caret visible for a full blink time after a move, and keeps two
  // routines from toggling it at once.
  blink_.Stop();
  if (isEditing_) blink_ = StartRoutine(Blink());
}

Routine InputField::Blink() {
  while (isEditing_) {
    co_await RealSeconds(kBlinkSeconds);
    caretShows_ = !caretShows_;
    if (caretGraphic_) caretGraphic_->MarkChanged();
  }
}

void CaretGraphic::Draw(UiPainter& painter, const Rect&) {
  const auto* field = Owner().GetInParents<InputField>();
  const UiText* text = field ? field->ShownText() : nullptr;
  if (!text || !field->IsEditing()) return;
  for (int line = 0; line < text->LineCount(); ++line) {
    const UiText::LinePlace place = text->Line(line);
    // The part of the selection that lies in this line: 3 to 12 in a line from 10 to 20 gives 10
    // to 12. `to` is not part of it, so the box ends at the right side of character to - 1.
    const int from = std::max(field->SelectionStart(), place.first), to = std::min(field->SelectionEnd(), place.end);
    if (from < to)
      painter.Box({{text->CharacterLeft(from), place.bottom}, {text->CharacterRight(to - 1), place.top}},
                  {.fill = Theme::Get().Color(Tone::AccentSoft), .radius = 3});
  }
  const UiText::LinePlace line = text->Line(text->LineOf(field->caret_));
  const float x = text->CaretX(field->caret_);
  engine::Color color = Color();
  if (!field->caretShows_) color.a = 0;
  const float inset = (line.top - line.bottom) * 0.08f;
  painter.Box({{x, line.bottom + inset}, {x + kCaretWidth, line.top - inset}}, {.fill = color});
}

}  // namespace engine
