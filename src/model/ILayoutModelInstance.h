#pragma once

namespace brindlow {

// On the top object of a model that a layout placed.
class ILayoutModelInstance {
 public:
  virtual ~ILayoutModelInstance() = default;
  virtual int InstanceId() const = 0;
  virtual bool IsScenery() const = 0;  // the layout's fixed surroundings rather than a component
};

}  // namespace brindlow
