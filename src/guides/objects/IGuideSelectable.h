#pragma once

namespace brindlow {

// Something that a step may ask the operator to point out.
class IGuideSelectable {
 public:
  virtual ~IGuideSelectable() = default;
  virtual bool SelectionRequired() const = 0;
  virtual bool CanBeSelected() const = 0;  // a required selection is still open
  virtual void Select() = 0;
  virtual void SetSelectionRequirement(bool required, bool updateData) = 0;
};

}  // namespace brindlow
