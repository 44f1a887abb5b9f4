#pragma once

#include <string>

#include "input/gestures/GestureHandler.h"
#include "input/gestures/GestureManager.h"
#include "input/pointer/GazeManager.h"
#include "input/pointer/GazeRayHandler.h"
#include "input/pointer/GazeRayTooltipHandler.h"

// The right controller, which works the tools of this module. All of it is harmless in a scene without a player.
namespace brindlow::Pointer {

using Tooltip = GazeRayTooltipHandler::GazeRayTooltipType;

inline GazeRayHandler* Ray() {
  return GazeManager::Instance ? GazeManager::Instance->PointerRay() : nullptr;
}

inline GazeRayHandler* RayOf(const engine::PointerEvent& event) {  // of either hand
  return GazeManager::Instance ? GazeManager::Instance->GetGazeRayForPointerEventData(event) : nullptr;
}

inline GestureHandler* Hand() {
  return GestureManager::Instance ? GestureManager::Instance->PrimaryControllerGestureHandler() : nullptr;
}

inline GazeRayTooltipHandler* TooltipsOf(const IGazeRay* ray) {
  return GazeManager::Instance && ray ? GazeManager::Instance->GetCorrectGazeRayTooltipHandler(ray) : nullptr;
}

inline void ShowTooltip(const IGazeRay* ray, const std::string& text, Tooltip type = Tooltip::Close) {
  if (GazeRayTooltipHandler* tooltips = TooltipsOf(ray)) tooltips->ShowTooltip(type, text, true);
}

inline void HideTooltip(const IGazeRay* ray, Tooltip type = Tooltip::Close) {
  if (GazeRayTooltipHandler* tooltips = TooltipsOf(ray)) tooltips->HideTooltip(type);
}

}  // namespace brindlow::Pointer
