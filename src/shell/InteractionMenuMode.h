#pragma once

namespace brindlow {

// What the user is doing, as far as the menu and the panels care.
enum class InteractionMenuMode {
  NoInteraction,
  SelectModel,
  SingleUserVisualisation,
  SingleUserExperience,
  SingleUserLayouts,
  SingleUserGuides,
  MultiUserHost,
  MultiUserHostLayouts,
  MultiUserClient,
  MultiUserConnecting,
  PanoramicImages,
};

}  // namespace brindlow
