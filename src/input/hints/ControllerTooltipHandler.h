#pragma once

#include <vector>

#include "engine/core/Component.h"
#include "engine/core/Event.h"
#include "engine/core/SceneObject.h"
#include "engine/data/Record.h"
#include "input/ControllerInputType.h"

namespace brindlow {

class ControllerTooltip;
class ControllerTransformRig;

// The five tooltips of one controller's model. They show while the user looks at it.
class ControllerTooltipHandler : public engine::Component {
  RECORD(ControllerTooltipHandler);

 public:
  engine::Event<bool> TooltipsContainerActiveStateChanged;

  ControllerTooltip* Trigger() const { return tooltipTrigger_; }
  ControllerTooltip* Grip() const { return tooltipGrip_; }
  ControllerTooltip* DirectionalInput() const { return tooltipDirectionalInput_; }
  ControllerTooltip* MenuButton() const { return tooltipMenuButton_; }
  ControllerTooltip* AdditionalButton() const { return tooltipAdditionalButton_; }

  void Initialise(ControllerTransformRig* rig);     // once
  void SetNavigationHint(ControllerTooltip* hint);  // placed like the thumbstick's own tooltip
  void CorrectControllerTooltipState(bool controllerActive);
  bool TooltipContainerActive() const;
  void SetTooltipsContainerActiveState(bool isActive);
  void SetTooltipsActiveState(bool isActive);

  // Connects a tooltip's line with an attachment point of the model.
  static void AttemptTooltipOriginLink(ControllerTooltip* tooltip, engine::SceneObject* target,
                                       bool disableIfLinkFails);

 protected:
  void OnDisable() override;
  void OnTriggerEnter(engine::Collider& other) override;
  void OnTriggerExit(engine::Collider& other) override;

 private:
  void LinkControllerTooltips();
  void SetLookedAt(const engine::Collider& by, bool isLookedAt);

  engine::Ref<engine::SceneObject> tooltipsContainer_;
  ControllerHandedness controllerHandedness_ = ControllerHandedness::Unknown;
  engine::Ref<ControllerTooltip> tooltipTrigger_, tooltipGrip_, tooltipDirectionalInput_, tooltipMenuButton_,
      tooltipAdditionalButton_;
  engine::Ref<ControllerTransformRig> controllerTransformRig_;
  std::vector<engine::Ref<ControllerTooltip>> allTooltips_;
  bool hasInitialised_ = false;
  bool tooltipsActive_ = false;   // looked at
  bool controllerActive_ = true;  // the controller is shown, not a hand
};

}  // namespace brindlow
