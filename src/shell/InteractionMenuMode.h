#pragma once

namespace brindlow {

// The user's current activity, by which the menu and the panels choose what they offer.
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

constexpr bool IsInSession(InteractionMenuMode mode) {
  using enum InteractionMenuMode;
  return mode == MultiUserHost || mode == MultiUserHostLayouts || mode == MultiUserClient;
}

}  // namespace brindlow
