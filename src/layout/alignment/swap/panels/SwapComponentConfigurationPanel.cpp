/*
 * Fills a list with a row for the default and for each configuration, and runs the form that saves
 * under a typed name. The manager has to be set first: that call adds the default row, and both
 * the later rows and the save use the stored reference. Rows are only appended here, so calling
 * either filler again adds to what is already listed.
 */
#include "layout/alignment/swap/panels/SwapComponentConfigurationPanel.h"

#include "engine/data/Fields.h"
#include "engine/scene/Template.h"
#include "engine/ui/InputField.h"
#include "engine/ui/UiText.h"
#include "layout/alignment/swap/panels/SwapComponentConfigurationEntry.h"
#include "layout/alignment/swap/SwapComponentConfigurationManager.h"

namespace brindlow {

COMPONENT(SwapComponentConfigurationPanel, FIELD(configurationsContentArea_).Required(),
          FIELD(entryTemplate_).Required(), FIELD(saveConfigurationPanel_).Required(),
          FIELD(configurationNameInputField_).Required(), FIELD(unreadableText_).Required(),
          METHOD(ShowSaveConfigurationUI), METHOD(SaveConfiguration), METHOD(CancelSaveConfiguration))

SwapComponentConfigurationEntry& SwapComponentConfigurationPanel::AddEntry() {
  // The template has to carry a SwapComponentConfigurationEntry, as the result of Get is
  // dereferenced at once.
  return *entryTemplate_->Make(configurationsContentArea_)->Get<SwapComponentConfigurationEntry>();
}

void SwapComponentConfigurationPanel::SetSwapConfigurationManager(SwapComponentConfigurationManager& manager) {
  swapConfigurationManager_ = &manager;
  AddEntry().SetDefaultConfigurationEntry(manager);
}

void SwapComponentConfigurationPanel::AddConfigurations(std::vector<SwapComponentConfiguration> configurations) {
  // The vector belongs to this method, so its elements can be moved into the rows instead of
  // copied.
  for (SwapComponentConfiguration& configuration : configurations)
    AddEntry().SetConfigurationEntryDetails(std::move(configuration), *swapConfigurationManager_);
}

void SwapComponentConfigurationPanel::ShowUnreadable(size_t count) {
  unreadableText_->Owner().SetActive(count > 0);
  // Zero takes the plural branch too, but its text stays hidden because the object was switched
  // off above.
  unreadableText_->SetText(count == 1
                               ? "One saved configuration can't be read and is missing here."
                               : fmt::format("{} saved configurations can't be read and are missing here.", count));
}

void SwapComponentConfigurationPanel::SaveConfiguration() {
  swapConfigurationManager_->SaveConfiguration(configurationNameInputField_->Text());
  // Closes the form by the cancel path, which empties the field, so the name has to be read before
  // this.
  CancelSaveConfiguration();
}

void SwapComponentConfigurationPanel::CancelSaveConfiguration() {
  configurationNameInputField_->SetText("");
  SetSavePanelState(false);
}

}  // namespace brindlow
