#pragma once

namespace brindlow {

// The row of that panel which shows a part: 0 off, 1 some, 2 on.
class IProductStructureRow {
 public:
  virtual ~IProductStructureRow() = default;
  virtual void SetToggleVisuals(int state) = 0;
};

}  // namespace brindlow
