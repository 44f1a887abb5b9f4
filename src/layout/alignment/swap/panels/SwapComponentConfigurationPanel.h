#pragma once

#include <memory>
#include <vector>

#include "engine/core/SceneObject.h"
#include "layout/alignment/swap/SwapComponentConfiguration.h"

namespace engine {
class InputField;
class Template;
class UiText;
}  // namespace engine

namespace brindlow {

class SwapComponentConfigurationEntry;
class SwapComponentConfigurationManager;

// The page that lists the configurations, the default one first, and saves what is shown under a name.
class SwapComponentConfigurationPanel : public engine::Component {
  RECORD(SwapComponentConfigurationPanel);

 public:
  void SetSwapConfigurationManager(SwapComponentConfigurationManager& manager);
  void AddConfigurations(std::vector<SwapComponentConfiguration> configurations);
  void ShowUnreadable(size_t count);  // tells how many stored ones are missing from the list

  void ShowSaveConfigurationUI() { SetSavePanelState(true); }
  void SetSavePanelState(bool isShown) { saveConfigurationPanel_->SetActive(isShown); }
  void SaveConfiguration();
  void CancelSaveConfiguration();

 private:
  SwapComponentConfigurationEntry& AddEntry();

  engine::Ref<engine::SceneObject> configurationsContentArea_, saveConfigurationPanel_;
  std::shared_ptr<engine::Template> entryTemplate_;
  engine::Ref<engine::InputField> configurationNameInputField_;
  engine::Ref<engine::UiText> unreadableText_;
  engine::Ref<SwapComponentConfigurationManager> swapConfigurationManager_;
};

}  // namespace brindlow
