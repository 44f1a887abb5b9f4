// Shows other objects while a ray is on its own, such as the buttons of a row.
#pragma once

#include <vector>

#include "engine/core/Component.h"
#include "engine/core/SceneObject.h"
#include "engine/data/Record.h"
#include "engine/ui/PointerEvent.h"

namespace brindlow {

class EnableOtherOnHover : public engine::Component,
                           public engine::IPointerEnterHandler,
                           public engine::IPointerExitHandler {
  RECORD(EnableOtherOnHover);

 public:
  void SetManagedObjectsStates(bool isActive);
  // Muted, it still knows whether a ray is on it, but shows nothing.
  void SetMuteHoverOverResponse(bool isMuted) { muteHoverOverResponse_ = isMuted; }

  void OnPointerEnter(const engine::PointerEvent& event) override;
  void OnPointerExit(const engine::PointerEvent& event) override;

  // No caller yet.
  bool MuteHoverOverResponse() const { return muteHoverOverResponse_; }

 protected:
  void OnWake() override;
  void OnDestroy() override;
  virtual void HoverChanged();
  bool IsHoveredOver() const { return isHoveredOver_; }

 private:
  std::vector<engine::Ref<engine::SceneObject>> objectsToEnableOnHover_;
  std::vector<engine::Ref<engine::Component>> componentsToEnableOnHover_;
  bool invertedBehaviour_ = false;
  bool isHoveredOver_ = false;
  bool muteHoverOverResponse_ = false;
};

// Also while its object is dragged.
// In no scene yet.
class EnableOtherOnHoverOrDrag : public EnableOtherOnHover, public engine::IDragHandler {
  RECORD(EnableOtherOnHoverOrDrag);

 public:
  void OnBeginDrag(const engine::PointerEvent& event) override;
  void OnEndDrag(const engine::PointerEvent& event) override;
  bool HasDragThreshold() const override { return false; }

 protected:
  void HoverChanged() override;

 private:
  bool isDragging_ = false;
};

}  // namespace brindlow
