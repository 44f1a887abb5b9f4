#pragma once

#include <memory>

namespace brindlow {

class ComponentInstance;
class ControllerTooltipMessage;

// The feature behind an InteractionMode. It registers with LayoutBehaviour::SetTool, which leaves the previous mode
// before it enters the next.
class ILayoutTool {
 public:
  virtual ~ILayoutTool() = default;

  virtual void EnterMode() {}
  virtual void LeaveMode() {}

  // Only in the two part-selection modes: the hint for the trigger, and the component that it was pressed on.
  virtual std::shared_ptr<ControllerTooltipMessage> PartSelectTooltipMessage() const { return nullptr; }
  virtual void ComponentPartSelected(ComponentInstance&) {}
};

}  // namespace brindlow
