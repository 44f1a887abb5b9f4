#pragma once

#include "engine/ui/UiText.h"

namespace brindlow {

// The presenter's name is bold and larger than the others.
inline void StyleUserName(engine::UiText& name, bool isHost) {
  name.SetKind(isHost ? engine::TextKind::Strong : engine::TextKind::Body);
  name.SetFontSize(isHost ? 60 : 48);
}

}  // namespace brindlow
