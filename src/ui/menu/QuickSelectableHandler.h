#pragma once

#include <memory>
#include <string>

#include "engine/core/SceneObject.h"
#include "engine/data/Record.h"
#include "engine/ui/Canvas.h"
#include "engine/ui/PointerEvent.h"

namespace engine {
class Button;
class Sprite;
class Toggle;
class UiImage;
class UiText;
}  // namespace engine

namespace brindlow {

class InteractionMenuButton;
class InteractionMenuRow;
class InteractionMenuSelectable;
class InteractionMenuToggle;

enum class QuickSelectableType { None, Button, Toggle, ExclusiveToggle };

// The quick slot: the first cell of a row, which stays while the row is folded. It shows the row's icon and name,
// or mirrors the cell that was used last, which is dimmed in the row meanwhile.
class QuickSelectableHandler : public engine::Component,
                               public engine::IPointerEnterHandler,
                               public engine::IPointerExitHandler,
                               public engine::IPointerClickHandler {
  RECORD(QuickSelectableHandler);

 public:
  using Requires = engine::Companions<engine::RectTransform, engine::CanvasGroup>;
  static constexpr int kOrder = -10;  // starts before the rows and the features that use them

  void LinkMenuRow(InteractionMenuRow* row);

  InteractionMenuSelectable* CurrentLinkedQuickSelectable() const;
  void SetLinkedSelectable(InteractionMenuSelectable* selectable);
  void SetQuickButton(InteractionMenuButton* button);
  void SetQuickToggle(InteractionMenuToggle* toggle);
  void SetNoQuickAction();  // or the initial one, where the slot has one
  void RowSelectableDisabled(const InteractionMenuSelectable* selectable);
  void OnNewQuickSelectable();  // gives the mirrored cell back to the row

  void SetDefaultName(std::string name);
  void SetSprite(std::shared_ptr<engine::Sprite> sprite);
  void SetExclusiveToggleState(bool isOn);
  void SetInteractableState(bool isInteractable);  // switching off also switches a mirrored toggle off
  void SetRectSize(engine::Vec2 size);
  void SetColors(const engine::Color& background, const engine::Color& icon, const engine::Color& outline);

  void OnQuickButtonPressed();
  void OnQuickToggleValueChanged(bool isOn);
  void OnExclusiveToggleValueChanged(bool isOn);

  void OnPointerEnter(const engine::PointerEvent& event) override;
  void OnPointerExit(const engine::PointerEvent& event) override;
  void OnPointerClick(const engine::PointerEvent& event) override;

  // No caller yet.
  InteractionMenuRow* LinkedMenuRow() const;
  QuickSelectableType CurrentQuickSelectableType() const;
  void ClearAll();  // removes every listener of the slot's button and toggle

 protected:
  void OnWake() override { RememberDefaults(); }
  void OnStart() override;

 private:
  void RememberDefaults();
  void Mirror(InteractionMenuSelectable& selectable);
  void CopySecondaryIcon(const InteractionMenuSelectable* selectable);
  void KeepRowUnfolded(bool isOn);
  bool IsInteractable() const { return Owner().Get<engine::CanvasGroup>()->IsInteractable(); }

  engine::Ref<InteractionMenuSelectable> initialSelectableToCopy_;
  engine::Ref<engine::UiImage> iconImage_, iconImageSecondary_, toggleOutlineImage_, backgroundImage_;
  engine::Ref<engine::UiText> nameText_;
  engine::Ref<engine::Button> button_;
  engine::Ref<engine::Toggle> toggle_, exclusiveToggle_;
  bool hasTooltip_ = false;
  std::string tooltipName_, tooltipDescription_;
  engine::Ref<InteractionMenuButton> currentLinkedQuickButton_;
  engine::Ref<InteractionMenuToggle> currentLinkedQuickToggle_;
  std::shared_ptr<engine::Sprite> noQuickActionIcon_;
  std::string noQuickActionName_;
  engine::Ref<InteractionMenuRow> linkedMenuRow_;
  bool hasDefaults_ = false;
};

}  // namespace brindlow
