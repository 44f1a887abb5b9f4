#pragma once

#include "engine/core/Event.h"
#include "engine/ui/Toggle.h"
#include "ui/menu/InteractionMenuSelectable.h"

namespace brindlow {

// How a toggle shows that it is on: by an outline, another icon, another text, or two of these.
enum class ToggleType { Outline, SpriteSwap, StringSwap, BothSwap, SpriteSwapOutline };
ENUM_NAMES(ToggleType, Outline, SpriteSwap, StringSwap, BothSwap, SpriteSwapOutline)

// A menu cell that is on or off. Template: MenuToggle.
class InteractionMenuToggle : public InteractionMenuSelectable {
  RECORD(InteractionMenuToggle);

 public:
  // After the other toggles of its group have gone off: one tool has ended before the next begins.
  engine::Event<bool> Changed;

  engine::Toggle* LinkedToggle() const { return Owner().Get<engine::Toggle>(); }
  bool IsOn() const { return LinkedToggle() && LinkedToggle()->IsOn(); }
  // Raises Changed if it changes. A toggle that ignores resets passes over an ignorable request.
  void SetToggleState(bool isOn, bool isIgnorable);
  void SetCanIgnoreResetRequests(bool canIgnore) { canIgnoreResetRequests_ = canIgnore; }
  bool SetToggleOffWhenRowTurnedOff() const { return setToggleOffWhenRowTurnedOff_; }

  // Of the menu's group of toggles that exclude each other; empty for none.
  const std::string& GroupKey() const { return interactionToggleGroupKey_; }
  void SetInteractionToggleGroupKey(std::string key) { interactionToggleGroupKey_ = std::move(key); }

  brindlow::ToggleType ToggleType() const { return toggleType_; }
  bool HasOutline() const;
  bool SwapsSprite() const;
  bool SwapsString() const;
  const std::shared_ptr<engine::Sprite>& GetSpriteForCurrentToggleState() const;
  const std::string& GetStringForCurrentToggleState() const;

  void SetInteractable(bool isInteractable) override;
  void SetColors(const ColorPalette& palette) override;
  void SetOutlineColor(const engine::Color& colour);

  void OnInteractionMenuToggleValueChanged(bool isOn);

  // No caller yet.
  const std::shared_ptr<engine::Sprite>& ToggleOnSprite() const { return toggleOnSprite_; }
  const std::shared_ptr<engine::Sprite>& ToggleOffSprite() const { return toggleOffSprite_; }

 protected:
  void OnInitialise() override;

 private:
  void ShowState();
  void TellRow(bool isOn, bool isRequested);

  brindlow::ToggleType toggleType_ = brindlow::ToggleType::Outline;
  std::string interactionToggleGroupKey_;
  bool setToggleOffWhenRowTurnedOff_ = true;
  std::shared_ptr<engine::Sprite> toggleOnSprite_, toggleOffSprite_;
  engine::Ref<engine::UiText> stringSwapText_;  // the label, or a text of its own
  std::string toggleOnString_, toggleOffString_;
  engine::Ref<engine::UiImage> outlineImage_;  // the toggle's mark
  bool canIgnoreResetRequests_ = false;
  bool isChangeRequested_ = false;  // by SetToggleState, not by a click
};

}  // namespace brindlow
