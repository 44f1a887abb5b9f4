// The tooltip near the pointing hand, as the layout's tools use it.
#pragma once

#include <string>

namespace brindlow {

class ComponentInstance;
class LayoutComponent;

namespace PointerTooltip {

std::string NameWithType(const ComponentInstance& component, const LayoutComponent& record);  // "Workbench - Locked"
void Show(const std::string& text);
void ShowWithType(const ComponentInstance& component, const LayoutComponent& record);
void Hide();

}  // namespace PointerTooltip
}  // namespace brindlow
