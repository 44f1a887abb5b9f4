#pragma once

#include "engine/ui/Selectable.h"

namespace engine {

class ToggleGroup;

// On or off; a click changes it. In a group, switching one on switches the others off.
class Toggle : public Selectable, public IPointerClickHandler {
  RECORD(Toggle);

 public:
  Event<bool> Changed;

  bool IsOn() const { return isOn_; }
  void SetOn(bool on);         // raises Changed if it changes
  void SetOnQuietly(bool on);  // never does
  ToggleGroup* Group() const { return group_; }
  void SetGroup(ToggleGroup* group);

  void OnPointerClick(const PointerEvent& event) override;

 protected:
  void OnEnable() override;
  void OnDisable() override;

 private:
  friend class ToggleGroup;
  void Set(bool on, bool raises);
  void ShowMark(bool instant);
  Ref<UiGraphic> mark_;  // shown while it is on
  Ref<ToggleGroup> group_;
  bool isOn_ = false;
};

// At most one of its active toggles is on.
class ToggleGroup : public Component {
  RECORD(ToggleGroup);

 public:
  bool AllowsAllOff() const { return allowsAllOff_; }
  void SetAllowsAllOff(bool allows) { allowsAllOff_ = allows; }
  std::vector<Toggle*> ActiveToggles() const;  // those that are on
  bool AnyOn() const { return !ActiveToggles().empty(); }

 private:
  friend class Toggle;
  void TurnOthersOff(const Toggle& on, bool raises);
  std::vector<Ref<Toggle>> toggles_;  // active ones
  bool allowsAllOff_ = false;
};

}  // namespace engine
