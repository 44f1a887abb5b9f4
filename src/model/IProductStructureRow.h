#pragma once

namespace brindlow {

// A part's row in the product structure panel. `state`: 0 hidden, 1 partly visible, 2 visible.
class IProductStructureRow {
 public:
  virtual ~IProductStructureRow() = default;
  virtual void SetToggleVisuals(int state) = 0;
};

}  // namespace brindlow
