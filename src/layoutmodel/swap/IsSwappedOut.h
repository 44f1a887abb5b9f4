#pragma once

#include "layoutmodel/components/ComponentInstance.h"
#include "layoutmodel/swap/AlternativeComponentModel.h"
#include "layoutmodel/swap/OriginalComponentModel.h"

namespace brindlow {

// Of a component and its swap alternatives only one is shown. True for the others.
inline bool IsSwappedOut(const ComponentInstance& component) {
  if (const AlternativeComponentModel* alternative = component.AlternativeComponentModel())
    return !alternative->IsCurrentlyVisible;
  return component.OriginalComponentModel() && component.OriginalComponentModel()->IsCurrentlySwapped();
}

}  // namespace brindlow
