/*
 * Releases the scroll bar on its object after each change of the bar's value, and listens to the
 * bar only while it is enabled.
 */
#include "ui/widgets/ScrollBarFix.h"

#include "engine/data/Fields.h"
#include "engine/ui/ScrollBar.h"

using namespace engine;

namespace brindlow {

COMPONENT(ScrollBarFix)

void ScrollBarFix::OnEnable() {
  if (auto* bar = Owner().Get<ScrollBar>()) bar->Changed.Add(this, &ScrollBarFix::BarChanged);
}

void ScrollBarFix::OnDisable() {
  if (auto* bar = Owner().Get<ScrollBar>()) bar->Changed.RemoveAll(this);
}

void ScrollBarFix::BarChanged(float) {
  Owner().Get<ScrollBar>()->OnPointerUp({});
}

}  // namespace brindlow
