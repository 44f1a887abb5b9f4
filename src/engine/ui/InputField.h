#pragma once

#include "engine/ui/Selectable.h"

namespace engine {

class UiText;

enum class ContentType : uint8_t { Standard, IntegerNumber, DecimalNumber, Password };
ENUM_NAMES(ContentType, Standard, IntegerNumber, DecimalNumber, Password)

// A text that the user types, with a keyboard while it is selected, or with a keyboard in the scene, which calls
// SetText. Positions count characters.
class InputField : public Selectable, public IPointerClickHandler, public IDragHandler, public IKeyboardHandler {
  RECORD(InputField);

 public:
  Event<> EditBegun;
  Event<const std::string&> Changed;
  Event<const std::string&> EditEnded;  // it lost the selection, or Enter was pressed; with its text
  Event<> Leaving;                      // Enter or Escape is about to end the edit
  Event<> Submitted;                    // Enter has ended it
  Event<> CaretMoved;                   // by itself, without a change of the text

  const std::string& Text() const { return text_; }
  void SetText(std::string text);  // raises Changed if it changes
  void SetTextQuietly(std::string text);
  engine::ContentType ContentType() const { return contentType_; }
  void SetContentType(engine::ContentType type);
  void SetCharacterLimit(int limit) { characterLimit_ = limit; }  // 0: none
  bool IsReadOnly() const { return readOnly_; }
  void SetReadOnly(bool isReadOnly) { readOnly_ = isReadOnly; }

  UiText* ShownText() const { return shown_; }

  bool IsEditing() const { return isEditing_; }
  void BeginEdit();  // selects it, ready for typing
  void EndEdit();
  int Caret() const { return caret_; }
  int SelectionStart() const { return std::min(caret_, anchor_); }
  int SelectionEnd() const { return std::max(caret_, anchor_); }
  void SetSelection(int anchor, int caret);
  // Those of the typed characters that the content type allows at the position `at` of the other text.
  std::u32string Accepted(std::u32string_view added, const std::u32string& rest, int at) const;

  void OnPointerDown(const PointerEvent& event) override;
  void OnPointerClick(const PointerEvent& event) override;
  void OnDrag(const PointerEvent& event) override;
  bool HasDragThreshold() const override { return false; }
  void OnSelect() override;
  void OnDeselect() override;
  void OnText(std::string_view text) override;
  void OnKey(const KeyPress& press) override;

 protected:
  void OnWake() override;
  void OnEnable() override;
  void OnDisable() override;

 private:
  friend class CaretGraphic;
  void Set(std::string text, bool raises);
  void Replace(int from, int to, std::u32string_view with);
  void MoveCaret(int to, bool selects);
  int WordEdge(int from, int step) const;
  void ShowText();
  void ShowCaret();
  Routine Blink();

  Ref<UiText> shown_;         // in a ClipArea that it scrolls in
  Ref<UiText> placeholder_;   // shown while there is no text
  Ref<UiGraphic> focusMark_;  // shown while editing
  std::string text_;
  engine::ContentType contentType_ = engine::ContentType::Standard;
  bool hasLines_ = false;  // Enter begins a new line
  int characterLimit_ = 0;
  bool readOnly_ = false;

  std::u32string characters_;
  int caret_ = 0;
  int anchor_ = 0;  // the other end of the selection
  bool isEditing_ = false;
  std::string textBefore_;  // for Escape
  Ref<UiGraphic> caretGraphic_;
  bool caretShows_ = false;
  double lastClick_ = -1;
  RoutineHandle blink_;
};

// Draws the caret and the selection of the input field above it; made by the field.
class CaretGraphic : public UiGraphic {
  RECORD(CaretGraphic);

 public:
  CaretGraphic() : UiGraphic(Tone::Accent) { takesPointer_ = false; }
  void Draw(UiPainter& painter, const Rect& rect) override;
};

}  // namespace engine
