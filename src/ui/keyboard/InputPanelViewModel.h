// The line on the keyboard that shows the typed text, and its caret.
#pragma once

#include <string>

#include "engine/core/Component.h"
#include "engine/core/Ref.h"
#include "engine/data/Record.h"

namespace engine {
class RectTransform;
class UiImage;
class UiText;
}  // namespace engine

namespace brindlow {

class TextCursor : public engine::Component {
  RECORD(TextCursor);

 public:
  void SetPosition(float x);

 protected:
  void OnWake() override;
  void OnUpdate() override;

 private:
  float blinksPerSecond_ = 0.6f;  // despite its name, the seconds between two changes
  engine::Ref<engine::UiImage> image_;
  engine::Ref<engine::RectTransform> rect_;
  double blinkTime_ = 0;
  float anchorY_ = 0;
};

class InputPanelViewModel : public engine::Component {
  RECORD(InputPanelViewModel);

 public:
  std::string Text() const;
  void SetText(const std::string& text);  // the caret goes to its end
  void Insert(char32_t character);
  void Insert(const std::string& text);
  void Erase(int from, int to);
  void Backspace();
  void Delete();
  void MoveLeft() { MoveTo(caretPosition_ - 1); }
  void MoveRight() { MoveTo(caretPosition_ + 1); }
  void MoveTextStart() { MoveTo(0); }
  void MoveTextEnd() { MoveTo(static_cast<int>(text_.size())); }
  int CaretPosition() const { return caretPosition_; }  // characters before it
  void MoveTo(int caret);
  void UpdateCursor();
  float CaretXPos() const { return caretXPos_; }

  bool IsPasswordMode() const { return isPasswordMode_; }
  void SetIsPasswordMode(bool isPassword) { isPasswordMode_ = isPassword; }

 private:
  void Display();
  void KeepCaretInView();

  engine::Ref<engine::UiText> textComponent_;
  engine::Ref<TextCursor> cursor_;
  float caretXPos_ = 0;
  std::u32string text_;
  int caretPosition_ = 0;
  bool isPasswordMode_ = false;
};

}  // namespace brindlow
