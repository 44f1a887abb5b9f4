/*
 * Registers the panel as a component based on TabbedPanel.
 */
#include "guides/author/info/MainSideBarPanel.h"

#include "engine/data/Fields.h"

using namespace engine;

namespace brindlow {

COMPONENT(MainSideBarPanel, BASE(TabbedPanel))

}  // namespace brindlow
