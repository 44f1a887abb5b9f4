/*
 * Shows a model on a tile of its own, with a searchable list of its experiences and outputs.
 * ShowModel resets the search widgets and the tile and returns the list; ShowRows binds a list to
 * rows. A change of the search text updates the listing, and SearchText supplies the text in
 * force.
 */
#include "browser/overlays/SelectedModelOverlay.h"

#include "browser/overlays/AdditionalFileSelectionButton.h"
#include "browser/tiles/ModelButtonViewModel.h"
#include "engine/data/Fields.h"
#include "engine/ui/InputField.h"
#include "web/IsPlatformEnabled.h"
#include "web/records/AdditionalFileKinds.h"

namespace brindlow {

COMPONENT(SelectedModelOverlay, BASE(AdditionalFilesOverlay), FIELD(modelTile_).Required(),
          FIELD(searchInputField_).Required(), FIELD(clearSearchButton_).Required(), FIELD(offlineNote_).Required(),
          METHOD(OnSearchInputFieldValueChanged), METHOD(OnClearSearchButtonPressed))

AdditionalFilesOverlay::AdditionalFiles SelectedModelOverlay::ShowModel(const std::shared_ptr<CADFile>& file) {
  searchInputField_->SetTextQuietly("");
  clearSearchButton_->SetActive(false);
  offlineNote_->SetActive(!IsPlatformEnabled());
  modelTile_->SetLinkedSelectModelViewModel(Browser());
  modelTile_->SetFile(file);
  // Has to follow SetFile, which makes a tile with an entry interactable; here the tile only
  // displays the model.
  modelTile_->SetInteractable(false);
  if (!file) return {};
  file->SetExperienceReferences();
  AdditionalFiles files;
  // Experiences go in first, so 2 experiences and 3 outputs take the indexes 0 to 1 and 2 to 4.
  std::ranges::copy(AdditionalFileKinds::GetUserSelectableExperiences(file->Experiences), std::back_inserter(files));
  std::ranges::copy(AdditionalFileKinds::GetUserSelectableOutputs(file->Outputs), std::back_inserter(files));
  return files;
}

std::string SelectedModelOverlay::SearchText() const {
  return searchInputField_->Text();
}

void SelectedModelOverlay::ShowRows(engine::Template& rowTemplate, engine::SceneObject& parent,
                                    const AdditionalFiles& files) {
  rows_.Show(rowTemplate, parent, files.size(), [&](AdditionalFileSelectionButton& row, size_t i) {
    row.LinkAdditionalFile(this, files[i], CurrentCADFile());
  });
}

void SelectedModelOverlay::OnSearchInputFieldValueChanged() {
  clearSearchButton_->SetActive(!SearchText().empty());
  UpdateAdditionalFileListing();
}

void SelectedModelOverlay::OnClearSearchButtonPressed() {
  searchInputField_->SetText("");
}

}  // namespace brindlow
