/*
 * Writes the application's version once, at start, and does nothing when the object has no text.
 */
#include "ui/widgets/VersionNumber.h"

#include "engine/data/Fields.h"
#include "engine/ui/UiText.h"
#include "shell/LogHeader.h"

using namespace engine;

namespace brindlow {

COMPONENT(VersionNumber)

void VersionNumber::OnStart() {
  if (auto* text = Owner().Get<UiText>()) text->SetText(fmt::format("Version: {}", ApplicationVersion()));
}

}  // namespace brindlow
