/*
 * Builds the controls from the panel's own interface definition, or logs an error and leaves the
 * work to the base class when that definition lists no options.
 */
#include "scenes/graphics/VRGraphicsSettingsPanel.h"

#include "engine/core/Log.h"
#include "engine/data/Fields.h"

using namespace engine;

namespace brindlow {

COMPONENT(VRGraphicsSettingsPanel, BASE(GraphicsSettingsPanel), FIELD(androidSettingsInterface_))

void VRGraphicsSettingsPanel::CreateUI() {
  if (!androidSettingsInterface_.GraphicsSettingsOptions.empty()) return CreateControls(androidSettingsInterface_);
  Log::Error(
      "Android Graphics Settings Interface is not assigned in the VRGraphicsSettingsPanel, attempting fallback.");
  GraphicsSettingsPanel::CreateUI();
}

}  // namespace brindlow
