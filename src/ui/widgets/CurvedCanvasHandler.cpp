/*
 * Ties the choice of input module to this component's enabled state, and does nothing when no
 * switcher exists.
 */
#include "ui/widgets/CurvedCanvasHandler.h"

#include "engine/data/Fields.h"
#include "input/pointer/EventSystemSwitcher.h"

using namespace engine;

namespace brindlow {

COMPONENT(CurvedCanvasHandler)

namespace {

void SwitchInput(EventSystemSwitcher::UIInputModuleType type) {
  if (EventSystemSwitcher* switcher = EventSystemSwitcher::Instance) switcher->SetUIInputModuleType(type);
}

}  // namespace

void CurvedCanvasHandler::OnEnable() {
  SwitchInput(EventSystemSwitcher::UIInputModuleType::CurvedCanvas);
}

// Selects XR whatever was active before enabling, since the earlier module is not remembered.
void CurvedCanvasHandler::OnDisable() {
  SwitchInput(EventSystemSwitcher::UIInputModuleType::XR);
}

}  // namespace brindlow
