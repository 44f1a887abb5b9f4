/*
 * Shows one model with its additional files and passes the user's choice to the browser. Display
 * and Hide both go through SetModel, which fills or empties the texts, asks the derived class for
 * the files and rebuilds the rows. UpdateAdditionalFileListing filters and sorts from the stored
 * files, so it can run alone when the search or order changes. Every choice ends in Choose, which
 * hides the overlay before loading. Initialise must come first, as Choose needs the browser.
 */
#include "browser/overlays/AdditionalFilesOverlay.h"

#include "browser/KeptCopy.h"
#include "browser/listing/ListedName.h"
#include "browser/listing/ListingManager.h"
#include "browser/SelectModelViewModel.h"
#include "browser/SortButtonGroup.h"
#include "engine/core/Log.h"
#include "engine/data/Fields.h"
#include "engine/ui/ScrollView.h"
#include "engine/ui/UiText.h"
#include "shell/DisplayText.h"

namespace brindlow {

FIELDS(AdditionalFilesOverlay, FIELD(modelNameText_).Required(), FIELD(modelSizeText_).Required(),
       FIELD(modelDateText_).Required(), FIELD(list_).Required(), FIELD(rowTemplate_), FIELD(emptyMessage_).Required(),
       FIELD(sortButtons_).Required(), METHOD(Hide), METHOD(OnLoadDefaultPressed), METHOD(UpdateAdditionalFileListing))

void AdditionalFilesOverlay::Initialise(SelectModelViewModel* browser) {
  // Only the first call registers the handler, so a later call with another browser does not add
  // it twice.
  if (!linkedSelectModelPanel_)
    ListingManager::Instance().CachedFilesChanged.Add(this, &AdditionalFilesOverlay::ShowDate);
  linkedSelectModelPanel_ = browser;
}

SelectModelViewModel* AdditionalFilesOverlay::Browser() const {
  return linkedSelectModelPanel_;
}

void AdditionalFilesOverlay::Display(std::shared_ptr<CADFile> file) {
  Owner().SetActive(true);
  SetModel(std::move(file));
}

void AdditionalFilesOverlay::Hide() {
  // With no model set, the texts and rows are not emptied again.
  if (currentCADFile_) SetModel(nullptr);
  Owner().SetActive(false);
}

void AdditionalFilesOverlay::SetModel(std::shared_ptr<CADFile> file) {
  currentCADFile_ = file;
  modelNameText_->SetText(file ? DisplayName(file->Name) : "");
  modelSizeText_->SetText(file ? LongExtensions::ToSizeString(file->FileSize) : "");
  ShowDate();
  modelAdditionalFiles_ = ShowModel(file);
  // Outputs take over the model's date, for their rows and for sorting. As `file` is read here,
  // ShowModel must give no outputs when it gets no model.
  for (const std::shared_ptr<ModelAdditionalFile>& additional : modelAdditionalFiles_)
    if (additional->SelectableType() == EModelListingSelectableType::Output)
      additional->ModifiedDate = file->ModifiedDate;
  UpdateAdditionalFileListing();
}

void AdditionalFilesOverlay::ShowDate() {
  modelDateText_->SetText(currentCADFile_ ? DateWithKeptCopy(*currentCADFile_, currentCADFile_->ModifiedDate) : "");
}

void AdditionalFilesOverlay::UpdateAdditionalFileListing() {
  // Filters a copy, so files that drop out return when the search text changes again.
  AdditionalFiles files = modelAdditionalFiles_;
  std::erase_if(files, [term = SearchText()](const auto& file) {
    // Compares with the name as displayed, not as stored, so the search matches what the user sees
    // in the row.
    return !engine::ContainsIgnoringCase(DisplayName(file->Name), term);
  });
  // Stable, so files that compare as equal keep the order in which ShowModel gave them.
  std::ranges::stable_sort(files, [sortType = sortButtons_->SortType()](const auto& x, const auto& y) {
    return CompareBySortType(sortType, *x, *y) < 0;
  });
  ShowRows(*rowTemplate_, list_->Content()->Owner(), files);
  emptyMessage_->SetActive(files.empty());
  list_->SetVerticalPosition(1);
}

void AdditionalFilesOverlay::OnExperienceSelected(std::shared_ptr<Experience> selectedExperience) {
  engine::Log::Info("OnExperienceSelected for experience with name = {}", selectedExperience->Name);
  Choose(currentCADFile_, std::move(selectedExperience));
}

void AdditionalFilesOverlay::OnOutputSelected(std::shared_ptr<CADFile> outputFile) {
  engine::Log::Info("OnOutputSelected for output with name = {}", outputFile->Name);
  Choose(std::move(outputFile), nullptr);
}

void AdditionalFilesOverlay::Choose(std::shared_ptr<CADFile> file, std::shared_ptr<Experience> experience) {
  // Hiding resets currentCADFile_. The parameters are taken by value, so the chosen records
  // outlive that and can still be loaded afterwards.
  Hide();
  // There is no file when the default is pressed without a model; the overlay then only closes.
  if (file) Browser()->LoadModel(std::move(file), std::move(experience));
}

}  // namespace brindlow
