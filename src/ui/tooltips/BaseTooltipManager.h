/*
 * Base for tooltip managers that share one panel. Controls call a show method when a pointer
 * enters and HideTooltip when it leaves, while the subclasses decide how the manager is published
 * and where the panel goes. A request can come as plain strings with a target, or as a
 * UITooltipBehaviour that carries its own text and settings.
 */
#pragma once

#include <string>

#include "engine/core/Component.h"
#include "engine/core/SceneObject.h"
#include "engine/data/Record.h"
#include "input/pointer/TooltipTimer.h"

namespace engine {
class CanvasGroup;
class RectTransform;
class UiText;
}  // namespace engine

namespace brindlow {

class InteractionMenuSelectable;
class UITooltipBehaviour;

// A tooltip beside a control. It appears after a short delay and disappears by itself.
class BaseTooltipManager : public engine::Component {
  RECORD(BaseTooltipManager);

 public:
  static constexpr int kOrder = -340;

  // An override must still call this version. Both subclasses set their static Instance first and
  // then do so.
  virtual void Initialise();                                            // once
  void ShowTooltipOnSelectable(InteractionMenuSelectable* selectable);  // disappears when that is disabled
  void ShowTooltip(const std::string& name, const std::string& description, engine::RectTransform* target);
  void ShowTooltip(UITooltipBehaviour* element, int fontSize);  // 0: the usual sizes
  void HideTooltip();
  // Lets an element find out whether the tooltip is its own before it hides it on being disabled.
  UITooltipBehaviour* CurrentTooltipBehaviour() const { return currentTooltipBehaviour_; }

 protected:
  void OnWake() override;
  void OnUpdate() override;
  void OnLateUpdate() override;
  void OnDisable() override;
  // The curved manager replaces this placement but falls back to it when the target has no root
  // canvas.
  virtual void PlaceAt(const engine::RectTransform& target);  // at its lower left corner
  // Dereferences the reference directly, so the panel must be set before a subclass places it.
  engine::SceneObject& Panel() const { return *tooltipPanel_; }

 private:
  void SetTooltip(const std::string& name, const std::string& description, engine::RectTransform* target, int fontSize,
                  bool matchesZRotation);
  void SetDefaultSizes();
  void Place();
  engine::Routine Reveal();

  engine::Ref<engine::SceneObject> tooltipPanel_;
  engine::Ref<engine::UiText> tooltipNameText_, tooltipDescriptionText_;
  float waitToTurnTooltipOn_ = 0.5f;
  float waitToTurnTooltipOff_ = 5;
  int defaultNameSize_ = 24;
  int defaultDescriptionSize_ = 16;
  engine::Ref<InteractionMenuSelectable> currentTargetSelectable_;
  engine::Ref<engine::RectTransform> currentTargetRectTransform_;
  engine::Ref<engine::CanvasGroup> canvasGroup_;
  TooltipTimer timer_;
  bool matchTargetZRotation_ = true;
  engine::Ref<UITooltipBehaviour> currentTooltipBehaviour_;
  bool hasInitialised_ = false;
};

}  // namespace brindlow
