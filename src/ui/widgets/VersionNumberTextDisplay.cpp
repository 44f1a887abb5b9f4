/*
 * Writes the application's version once, at start; the second component registered here adds no
 * behaviour and inherits this through its base.
 */
#include "ui/widgets/VersionNumberTextDisplay.h"

#include "engine/data/Fields.h"
#include "engine/ui/UiText.h"
#include "shell/LogHeader.h"

using namespace engine;

namespace brindlow {

COMPONENT(VersionNumberTextDisplay)
COMPONENT(VersionNumber, BASE(VersionNumberTextDisplay))

void VersionNumberTextDisplay::OnStart() {
  if (auto* text = Owner().Get<UiText>()) text->SetText(fmt::format("Version: {}", ApplicationVersion()));
}

}  // namespace brindlow
