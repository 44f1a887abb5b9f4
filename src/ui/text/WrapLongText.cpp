/*
 * Wraps a label only if its text is too wide.
 */
#include "ui/text/WrapLongText.h"

#include "engine/ui/Layout.h"
#include "engine/ui/UiText.h"

namespace brindlow {

void WrapLongText(engine::UiText& label, float widest) {
  // Wrapping is off for measuring, to get the full line's width.
  label.SetWraps(false);
  const bool isLong = label.PreferredSize(widest).x > widest;
  label.SetWraps(isLong);
  label.Owner().GetOrAdd<engine::LayoutElement>()->SetPreferred({isLong ? widest : -1, -1});
}

}  // namespace brindlow
