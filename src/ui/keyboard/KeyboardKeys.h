// The keys of the keyboard in the scene: buttons that tell what they type.
#pragma once

#include <functional>
#include <string>

#include "engine/core/Component.h"
#include "engine/core/Ref.h"
#include "engine/data/Record.h"
#include "engine/ui/PointerEvent.h"

namespace engine {
class Button;
class UiText;
}  // namespace engine

namespace brindlow {

// Base of the keys. Sound and typing take separate paths: pointer events play the sounds, while
// the button's Clicked event calls Press.
class KeyboardKey : public engine::Component, public engine::IPointerEnterHandler, public engine::IPointerClickHandler {
  RECORD(KeyboardKey);

 public:
  void OnPointerEnter(const engine::PointerEvent& event) override;
  void OnPointerClick(const engine::PointerEvent& event) override;

 protected:
  void OnWake() override;
  void OnEnable() override;
  void OnDisable() override;
  // Asked before both sounds; a key that returns false is silent but is still bound to its button.
  virtual bool Sounds() const { return true; }
  virtual void Press() = 0;

  engine::Ref<engine::Button> button_;  // on its object
};

// Types the character that it shows.
class CharacterKey : public KeyboardKey {
  RECORD(CharacterKey);

 public:
  // Replaces any earlier callback; until one is set, a press does nothing.
  void SetCallback(std::function<void(char32_t)> callback) { callback_ = std::move(callback); }

 protected:
  void Press() override;

  // What Press types; derived classes keep it equal to their active label.
  std::string letter_;

 private:
  std::function<void(char32_t)> callback_;
};

class LetterViewModel : public CharacterKey {
  RECORD(LetterViewModel);

 public:
  // Can be called before the key has woken; it then wakes the key itself.
  void SetCase(bool isUpper);

 protected:
  void OnWake() override;
  bool Sounds() const override;

 private:
  engine::Ref<engine::UiText> text_;
};

// Has a second label where shift gives another character.
class SymbolViewModel : public CharacterKey {
  RECORD(SymbolViewModel);

 public:
  // Does nothing on a key with a single label.
  void SetShift(bool isShifted);

 protected:
  void OnWake() override;

 private:
  // textShift_ stays null unless the key has exactly two labels.
  engine::Ref<engine::UiText> textMain_, textShift_;
};

class ControlViewModel : public KeyboardKey {
  RECORD(ControlViewModel);

 public:
  // Keys hold these as plain numbers in their keyCode_ field, so a changed value would no longer
  // match the keys set up with the old one.
  enum Code {
    Backspace = 8,
    Return = 13,
    Space = 32,
    Delete = 127,
    RightArrow = 275,
    LeftArrow = 276,
    Home = 278,
    End = 279,
    F1 = 282,  // ".com"
    CapsLock = 301,
    RightShift = 303,
    LeftShift = 304,
  };
  void SetCallback(std::function<void(int)> callback) { callback_ = std::move(callback); }

 protected:
  void Press() override;

 private:
  int keyCode_ = 0;
  std::function<void(int)> callback_;
};

}  // namespace brindlow
