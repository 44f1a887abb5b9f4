/*
 * Shows and hides the tooltip at the pointer. Show and Hide use the same tooltip type, so one
 * takes down what the other put up, and both do nothing while there is no tooltip handler.
 */
#include "layout/editing/PointerTooltip.h"

#include <fmt/format.h>

#include "input/pointer/GazeRayTooltipHandler.h"
#include "layoutmodel/components/ComponentInstance.h"
#include "layoutmodel/package/LayoutComponent.h"
#include "shell/ApplicationManager.h"
#include "web/records/CADFile.h"

namespace brindlow::PointerTooltip {

constexpr auto kClose = GazeRayTooltipHandler::GazeRayTooltipType::Close;

void Show(const std::string& text) {
  if (GazeRayTooltipHandler* tooltips = ApplicationManager::Instance().PointerTooltip())
    tooltips->ShowTooltip(kClose, text, true);
}

std::string NameWithType(const ComponentInstance& component, const LayoutComponent& record) {
  // The file's name goes first; the record's own is used when the component has no file.
  return fmt::format("{} - {}", component.CADFile() ? component.CADFile()->Name : record.Name,
                     engine::EnumText(record.Type));
}

void ShowWithType(const ComponentInstance& component, const LayoutComponent& record) {
  Show(NameWithType(component, record));
}

void Hide() {
  if (GazeRayTooltipHandler* tooltips = ApplicationManager::Instance().PointerTooltip()) tooltips->HideTooltip(kClose);
}

}  // namespace brindlow::PointerTooltip
