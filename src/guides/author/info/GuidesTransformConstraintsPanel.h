#pragma once

#include <functional>
#include <string>

#include "engine/core/Ref.h"
#include "manipulation/constraints/TransformConstraintsPanel.h"
#include "ui/widgets/PanelTabs.h"

namespace brindlow {

class GuidesObject;
class IConstrainable;

// The tab with the locks and rotation limits of the displayed object. Every change is stored in the guide at once.
class GuidesTransformConstraintsPanel : public TransformConstraintsPanel, public ITabbedPanel {
  RECORD(GuidesTransformConstraintsPanel);

 public:
  void UpdateActiveConstrainableObject(GuidesObject* object);  // one without a component instance changes nothing
  void UpdateActiveConstrainableObject(IConstrainable* constrainable) override;

  PanelTab* RespectiveTab() const override { return tab_; }
  void SetRespectiveTab(PanelTab* tab) override { tab_ = tab; }
  std::string PanelName() const override { return "Transform Constraints"; }
  void SetPanelActiveState(bool active) override;

  // An object that has a ghost must be able to reach it, so its movement can't be locked.
  void OnLockManipulationInXToggled(bool isOn) override;
  void OnLockManipulationInYToggled(bool isOn) override;
  void OnLockManipulationInZToggled(bool isOn) override;

  void OnLockRotationInXToggled(bool isOn) override;
  void OnLockRotationInYToggled(bool isOn) override;
  void OnLockRotationInZToggled(bool isOn) override;
  void OnRefreshXLimitsPressed() override;
  void OnRefreshYLimitsPressed() override;
  void OnRefreshZLimitsPressed() override;
  void OnRotationLimitXMinSet(float value) override;
  void OnRotationLimitXMaxSet(float value) override;
  void OnRotationLimitYMinSet(float value) override;
  void OnRotationLimitYMaxSet(float value) override;
  void OnRotationLimitZMinSet(float value) override;
  void OnRotationLimitZMaxSet(float value) override;

 private:
  using Change = std::function<void()>;

  void HandleMovementLock(Axis axis, bool isOn, const Change& change);
  void HandleButtonPress(const Change& change);  // a manipulation is ended for it, and then resumed
  void HandleSliderInput(const Change& change);  // a manipulation is ended for good

  engine::Ref<PanelTab> tab_;
  engine::Ref<GuidesObject> displayedObject_;
};

}  // namespace brindlow
