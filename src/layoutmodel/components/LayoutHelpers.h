#pragma once

#include <memory>

namespace brindlow {

class ComponentManager;
class ComponentInstance;
class LayoutComponent;

namespace LayoutHelpers {

// Whether the component, or a member of its group, is locked or rigid. One without a record is not.
bool DetermineComponentLockedStatus(const ComponentInstance* instance, const ComponentManager& registry,
                                    std::shared_ptr<LayoutComponent>& record);

}  // namespace LayoutHelpers
}  // namespace brindlow
