/*
 * Binds a list row to a manager and, unless it is the default row, to a configuration, and passes
 * that configuration to the manager when the row is pressed. One of the two setters has to run
 * before LoadConfiguration, which goes straight through the manager reference.
 */
#include "layout/alignment/swap/panels/SwapComponentConfigurationEntry.h"

#include "engine/data/Fields.h"
#include "engine/ui/UiText.h"
#include "layout/alignment/swap/SwapComponentConfigurationManager.h"

namespace brindlow {

COMPONENT(SwapComponentConfigurationEntry, FIELD(configurationNameText_).Required(), METHOD(LoadConfiguration))

void SwapComponentConfigurationEntry::SetDefaultConfigurationEntry(SwapComponentConfigurationManager& manager) {
  // The stored configuration is left as it is, so a row counts as the default one only while it
  // has never been given details.
  swapComponentConfigurationManager_ = &manager;
  configurationNameText_->SetText("Default Configuration");
}

void SwapComponentConfigurationEntry::SetConfigurationEntryDetails(SwapComponentConfiguration configuration,
                                                                   SwapComponentConfigurationManager& manager) {
  swapComponentConfigurationManager_ = &manager;
  configurationNameText_->SetText(configuration.ConfigurationName.value_or(""));
  // Comes last because the name is read from the same object above. A configuration without a name
  // gets an empty label.
  swapComponentConfiguration_ = std::move(configuration);
}

void SwapComponentConfigurationEntry::LoadConfiguration() {
  if (swapComponentConfiguration_)
    swapComponentConfigurationManager_->LoadConfiguration(*swapComponentConfiguration_);
  else
    swapComponentConfigurationManager_->LoadDefaultConfiguration();
}

}  // namespace brindlow
