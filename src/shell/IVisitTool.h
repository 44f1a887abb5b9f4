#pragma once

namespace brindlow {

// For tools that must clean up when the user goes back to the start screen.
class IVisitTool {
 public:
  virtual ~IVisitTool() = default;
  virtual void EndVisit() = 0;
};

}  // namespace brindlow
