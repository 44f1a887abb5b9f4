/*
 * Holds the current input module type; one that is already set survives the start, and Unknown
 * becomes CurvedCanvas.
 */
#include "input/pointer/EventSystemSwitcher.h"

#include "engine/data/Fields.h"

namespace brindlow {

COMPONENT(EventSystemSwitcher, FIELD(currentUIInputModuleType_))

void EventSystemSwitcher::OnStart() {
  Instance = this;
  if (currentUIInputModuleType_ == UIInputModuleType::Unknown) SetUIInputModuleType(UIInputModuleType::CurvedCanvas);
}

// Swaps the two modes; from Unknown it goes to XR.
void EventSystemSwitcher::ChangeInputModuleType() {
  SetUIInputModuleType(currentUIInputModuleType_ == UIInputModuleType::XR ? UIInputModuleType::CurvedCanvas
                                                                          : UIInputModuleType::XR);
}

}  // namespace brindlow
