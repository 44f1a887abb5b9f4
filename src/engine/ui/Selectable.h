#pragma once

#include "engine/ui/PointerEvent.h"
#include "engine/ui/UiGraphic.h"

namespace engine {

enum class SelectionState : uint8_t { Normal, Highlighted, Pressed, Selected, Disabled };
ENUM_NAMES(SelectionState, Normal, Highlighted, Pressed, Selected, Disabled)

struct ColorBlock {
  RECORD(ColorBlock);
  Color normal{1, 1, 1, 1}, highlighted{1, 1, 1, 1}, pressed{1, 1, 1, 1}, selected{1, 1, 1, 1}, disabled{1, 1, 1, 0.5f};
  float fadeSeconds = 0.1f;
  const Color& For(SelectionState state) const;  // white for an unknown one
};

// The base of everything that is pressed, dragged or typed into: keeps the state and shows it by
// fading its target graphic to that state's colour, in real time.
class Selectable : public Component,
                   public IPointerEnterHandler,
                   public IPointerExitHandler,
                   public IPointerDownHandler,
                   public IPointerUpHandler,
                   public ISelectHandler {
  RECORD(Selectable);

 public:
  using Requires = Companions<RectTransform>;

  bool IsInteractable() const;  // itself, and every canvas group above
  void SetInteractable(bool interactable);
  bool InteractableItself() const { return interactable_; }

  UiGraphic* TargetGraphic() const { return targetGraphic_; }  // the first one on its object when none was chosen
  ControlLook Look() const { return look_; }
  void SetLook(ControlLook look);
  ColorBlock Colors() const;  // the theme's, for the look
  void SetColors(const ColorBlock& colors);

  SelectionState State() const;
  bool IsPointedAt() const { return pointers_ != 0; }
  void Select();  // makes it the selected object
  void RefreshState(bool instant = false);

  // A default event (without a ray) ends the highlight of every ray.
  void OnPointerEnter(const PointerEvent& event) override;
  void OnPointerExit(const PointerEvent& event) override;
  void OnPointerDown(const PointerEvent& event) override;
  void OnPointerUp(const PointerEvent& event) override;
  bool WantsSelection() const override { return takesSelection_; }
  void SetTakesSelection(bool takes) { takesSelection_ = takes; }
  void OnSelect() override;
  void OnDeselect() override;

 protected:
  void OnEnable() override;
  void OnDisable() override;
  // Shows the state; called only when it has changed, and when the control is switched on.
  virtual void DoStateTransition(SelectionState state, bool instant);

 private:
  Ref<UiGraphic> targetGraphic_;
  std::vector<Ref<UiGraphic>> labels_;  // fade while it is disabled
  ControlLook look_ = ControlLook::Plain;
  ColorBlock colors_;
  bool interactable_ = true;
  bool takesSelection_ = true;
  bool isSelected_ = false;
  uint64_t pointers_ = 0;  // a bit for each ray inside
  uint64_t presses_ = 0;   // and for each that holds it pressed
  SelectionState shown_ = SelectionState::Normal;
};

}  // namespace engine
