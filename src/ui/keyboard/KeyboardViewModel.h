#pragma once

#include <string>
#include <vector>

#include "engine/core/Component.h"
#include "engine/core/Event.h"
#include "engine/core/SceneObject.h"
#include "engine/data/Record.h"
#include "engine/ui/PointerEvent.h"

namespace engine {
class Button;
class InputField;
class RectTransform;
}  // namespace engine

namespace brindlow {

class InputPanelViewModel;
class LetterViewModel;
class SymbolViewModel;

// The keyboard in the scene. It writes into one input field at a time, each change at once; the computer's
// own keyboard can type into the same field meanwhile.
class KeyboardViewModel : public engine::Component, public engine::ISelectHandler {
  RECORD(KeyboardViewModel);

 public:
  static engine::Event<KeyboardViewModel*>& KeyboardInvoked();  // each time it is shown
  engine::Event<KeyboardViewModel*> KeyboardClosed;

  bool IsShowing() const { return isShowing_; }
  engine::InputField* InputField() const { return targetText_; }

  void ShowKeyboard(engine::InputField* target, engine::SceneObject* anchorOverride);  // below the field, or the anchor
  void Close();
  static void CloseForCapture();                              // the program's keyboard: it must not be in the picture
  void SetSuggestions(std::vector<std::string> suggestions);  // the latest last; until it closes
  void RefreshInputText();                                    // from the field

  // Its keys.
  void Clear();
  void UseSuggestion(int index);
  void KeyPress(char32_t character);
  void ControlPress(int keyCode);
  void ShiftToggle();
  void CapsToggle();

  // Pressing the keyboard must not take the selection from the input field.
  bool WantsSelection() const override { return false; }
  void OnSelect() override {}
  void OnDeselect() override {}

 protected:
  void OnWake() override;
  void OnUpdate() override;

 private:
  void Bind(engine::InputField* target);
  void Place(engine::SceneObject* anchorOverride);
  void ResetSuggestions();
  void ShiftPanel(float metres);
  engine::Routine SettleLayout();
  void WriteToTarget();
  void ShowCaretInTarget();
  void TargetChanged(const std::string& text);
  void TargetCaretMoved();
  void Insert(std::u32string_view characters);
  bool EraseSelection();
  void RefreshSuggestions();
  void SetLetterCase(bool isUpper);

  engine::Ref<engine::RectTransform> canvasRectTransform_;
  engine::Ref<InputPanelViewModel> textField_;
  bool isTrackingTarget_ = false;
  engine::Ref<engine::SceneObject> suggestionPanel_;
  engine::Ref<engine::SceneObject> capsLockOnIndicator_;
  bool transformControlledExternally_ = false;
  engine::Ref<engine::SceneObject> fullKeyboard_, numericKeyboard_, numericDecimalButton_;

  std::vector<std::string> suggestions_;
  std::vector<engine::Ref<LetterViewModel>> letterKeys_;
  std::vector<engine::Ref<SymbolViewModel>> symbolKeys_;
  std::vector<engine::Ref<engine::Button>> suggestionButtons_;
  bool isCapsLock_ = false;
  bool isShifted_ = false;
  bool hasSuggestions_ = false;  // the panel has moved down for them
  engine::Ref<engine::InputField> targetText_;
  engine::Ref<engine::SceneObject> targetTrans_;
  bool isFollowing_ = false;
  bool isShowing_ = false;
};

}  // namespace brindlow
