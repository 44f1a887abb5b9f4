#pragma once

#include <vector>

#include "engine/core/SceneObject.h"
#include "engine/data/Record.h"
#include "engine/ui/PointerEvent.h"

namespace brindlow {

// Shows other objects while a ray is on its own, such as the sliders of a menu cell. With `useLinkedToggle` only
// while the toggle on its object is on.
class ShowOnHoverBehaviour : public engine::Component,
                             public engine::IPointerEnterHandler,
                             public engine::IPointerExitHandler {
  RECORD(ShowOnHoverBehaviour);

 public:
  void HideObjects() { SetShown(false); }

  void OnPointerEnter(const engine::PointerEvent& event) override;
  void OnPointerExit(const engine::PointerEvent& event) override;

 protected:
  void OnWake() override;
  void OnDisable() override;

 private:
  void OnToggleChanged(bool isOn);
  bool IsAllowedByToggle() const;
  void SetShown(bool isShown);

  std::vector<engine::Ref<engine::SceneObject>> objectsToShow_;
  bool useLinkedToggle_ = false;
  bool isMuted_ = false;
  bool isHoveredOver_ = false;
  bool blockNextPointerExit_ = false;
};

}  // namespace brindlow
