#pragma once

namespace brindlow {

// Told when the user goes back to the start screen: to let go of what belongs to the visit.
class IVisitTool {
 public:
  virtual ~IVisitTool() = default;
  virtual void EndVisit() = 0;
};

}  // namespace brindlow
