/*
 * Sets the object's anchored position to zero once, at the end of a frame so that layout comes
 * first.
 */
#include "ui/widgets/BoxSliderHandleFixer.h"

#include "engine/data/Fields.h"
#include "engine/ui/RectTransform.h"

using namespace engine;

namespace brindlow {

COMPONENT(BoxSliderHandleFixer)

void BoxSliderHandleFixer::OnStart() {
  StartRoutine(Centre());
}

Routine BoxSliderHandleFixer::Centre() {
  co_await EndOfFrame();
  RectOf(Owner()).SetAnchoredPosition({0, 0});
}

}  // namespace brindlow
