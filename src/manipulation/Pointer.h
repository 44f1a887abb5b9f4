#pragma once

#include <string>

#include "input/gestures/GestureHandler.h"
#include "input/gestures/GestureManager.h"
#include "input/pointer/GazeManager.h"
#include "input/pointer/GazeRayHandler.h"
#include "input/pointer/GazeRayTooltipHandler.h"
#include "input/pointer/SmoothPointerHandler.h"

// Access to the right controller, with which the tools of this module are used. In a scene without a player these
// functions do nothing or give none.
namespace brindlow::Pointer {

using Tooltip = GazeRayTooltipHandler::GazeRayTooltipType;

inline GazeRayHandler* Ray() {
  return GazeManager::Instance ? GazeManager::Instance->PointerRay() : nullptr;
}

// Of the hand that points: at a desk the mouse is the left hand while Ctrl is held, and the right one rests.
inline GazeRayHandler* PointingRay() {
  GazeRayHandler* right = Ray();
  if (!right || right->RayInteractor()->GetSmoothPointerHandler()->IsPointing()) return right;
  return GazeManager::Instance->MenuRay();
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
