#pragma once

#include <optional>

#include "engine/core/SceneObject.h"
#include "layout/alignment/swap/SwapComponentConfiguration.h"

namespace engine {
class UiText;
}

namespace brindlow {

class SwapComponentConfigurationManager;

// A row of the list of configurations. Pressing it applies its configuration.
class SwapComponentConfigurationEntry : public engine::Component {
  RECORD(SwapComponentConfigurationEntry);

 public:
  void SetDefaultConfigurationEntry(SwapComponentConfigurationManager& manager);
  void SetConfigurationEntryDetails(SwapComponentConfiguration configuration,
                                    SwapComponentConfigurationManager& manager);
  void LoadConfiguration();

 private:
  engine::Ref<engine::UiText> configurationNameText_;
  engine::Ref<SwapComponentConfigurationManager> swapComponentConfigurationManager_;
  std::optional<SwapComponentConfiguration> swapComponentConfiguration_;  // none: the default one
};

}  // namespace brindlow
