/*
 * Makes one row for each predefined address that ApplicationManager holds and relays the user's
 * choice: a press makes the row raise Selected with the entry it has stored, and the panel raises
 * ConfigURLSelected in turn.
 */
#include "start/ConfigURLSelectionPanel.h"

#include "engine/data/Fields.h"
#include "engine/ui/UiText.h"
#include "shell/ApplicationManager.h"

namespace brindlow {

COMPONENT(ConfigURLListingRow, FIELD(descriptionLabel_).Required(), FIELD(urlLabel_).Required(),
          METHOD(OnButtonPressed))
COMPONENT(ConfigURLSelectionPanel, FIELD(rowTemplate_).Required(), FIELD(rowParent_).Required(),
          FIELD(titleLabel_).Required())

void ConfigURLListingRow::SetText(const ConfigurationFileURL& url) {
  // Stored first, since HasLinkedContent below judges the stored entry.
  url_ = url;
  descriptionLabel_->SetText(url.Description.empty() ? "No description found for URL" : url.Description);
  if (HasLinkedContent()) urlLabel_->SetText(url.Name);
}

void ConfigURLListingRow::OnButtonPressed() {
  if (HasLinkedContent()) Selected(url_);
}

void ConfigURLSelectionPanel::OnWake() {
  const ApplicationManager& hub = ApplicationManager::Instance();
  // Without a title in the configuration, the label keeps the text it has.
  if (!hub.PreDefinedURLsTitle().empty()) titleLabel_->SetText(hub.PreDefinedURLsTitle());
  for (const ConfigurationFileURL& url : hub.PreDefinedURLs()) {
    // An entry without an address would give a row whose button does nothing.
    if (url.Name.empty()) continue;
    auto* row = rowTemplate_->Make(rowParent_)->Get<ConfigURLListingRow>();
    row->SetText(url);
    row->Selected.Add(this, [this](const ConfigurationFileURL& selected) { ConfigURLSelected(selected); });
  }
}

}  // namespace brindlow
