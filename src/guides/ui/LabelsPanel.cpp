/*
 * Lets the user pick a model and then a level of its tree, and pages through the labels made for
 * that choice. Model events add and remove the buttons of the model list; pressing one fills the
 * level list, and pressing a level has the label manager generate the labels. The manager holds
 * the labels, the page and the maximum, while the panel holds the selection, so RefreshUI rebuilds
 * the texts and buttons from the manager's state. Opening one list closes the other.
 */
#include "guides/ui/LabelsPanel.h"

#include <fmt/format.h>

#include "engine/core/World.h"
#include "engine/data/Fields.h"
#include "engine/data/Text.h"
#include "engine/scene/Template.h"
#include "engine/ui/Button.h"
#include "engine/ui/InputField.h"
#include "engine/ui/UiImage.h"
#include "engine/ui/UiText.h"
#include "guides/model/GuidesManager.h"
#include "guides/objects/GuideObjectEvents.h"
#include "guides/objects/GuidesObject.h"
#include "guides/objects/LabelManager.h"
#include "guides/ui/StepPanel.h"
#include "shell/SceneObjectExtensions.h"

using namespace engine;

namespace brindlow {

COMPONENT(LabelsPanel, BASE(GuidesBasePanel), FIELD(modelButtonPrefab_).Required(),
          FIELD(levelButtonPrefab_).Required(), FIELD(modelContainer_).Required(), FIELD(levelContainer_).Required(),
          FIELD(modelOverlay_).Required(), FIELD(levelOverlay_).Required(), FIELD(selectedModelText_).Required(),
          FIELD(selectedLevelText_).Required(), FIELD(labelsShowingText_).Required(),
          FIELD(maximumLabelsText_).Required(), FIELD(selectedModelThumbnail_).Required(),
          FIELD(hideAllButton_).Required(), FIELD(expandButton_).Required(), FIELD(nextButton_).Required(),
          FIELD(previousButton_).Required(), FIELD(maximumLabelsInput_).Required(), METHOD(SetLabelsPanelActive),
          METHOD(ToggleModelList), METHOD(ToggleLevelList), METHOD(ExpandAllLabels), METHOD(DestroyLabels),
          METHOD(NextButtonClicked), METHOD(PreviousButtonClicked), METHOD(OnLabelTextClicked))

namespace {

LabelManager& Labels() {
  return *LabelManager::Instance;
}

// Without a model or a thumbnail the image is switched off, so no empty picture is left standing.
void ShowThumbnail(UiImage& image, GuidesObject* model) {
  const std::shared_ptr<Sprite> thumbnail = model ? model->Thumbnail() : nullptr;
  image.SetSprite(thumbnail);
  image.Owner().SetActive(thumbnail != nullptr);
}

}  // namespace

void LabelsPanel::OnStart() {
  GuideObjectEvents::ModelAdded.Add(this, &LabelsPanel::CreateModelButton);
  GuideObjectEvents::Deleting.Add(this, &LabelsPanel::ModelDeleted);
  GuidesManager::Instance->OnReturnToTitle.Add(this, &LabelsPanel::ClearPanel);
  Labels().ModelLabelsChanged.Add(this, &LabelsPanel::RefreshUI);
  maximumLabelsInput_->EditEnded.Add(this, &LabelsPanel::SetMaximumLabels);
  SetSettingsPanelActive(false);
  ShowSelectedModel(nullptr);
  Initialise();
}

void LabelsPanel::SetLabelsPanelActive(bool active) {
  if (active) {
    RefreshUI();
    MoveToSpawnPosition();
  }
  SetPanelIsShowing(active);
}

void LabelsPanel::RefreshUI() {
  const LabelManager& labels = Labels();
  const bool areShowing = labels.ModelLabelsShowing();
  maximumLabelsText_->SetText(fmt::format("Maximum Labels: {}", labels.MaximumLabels()));
  expandButton_->SetActive(areShowing);
  hideAllButton_->SetActive(areShowing);
  const size_t count = labels.LabelsThisLevel().size();
  // Page 0 starts at index 0, and the last page may be partly filled: page 2 with a maximum of 10
  // and 25 labels gives first 20 and last min(30, 25) = 25.
  const size_t first = static_cast<size_t>(labels.CurrentPage()) * labels.MaximumLabels();
  const size_t last = std::min(first + labels.MaximumLabels(), count);
  labelsShowingText_->SetText(areShowing ? fmt::format("Showing labels \n {} - {} / {}", first, last, count)
                                         : INFO_TEXT);
  previousButton_->SetActive(labels.MaxPages() > 1);
  nextButton_->SetActive(labels.MaxPages() > 1);
}

// Models ----------------------------------------------------------------------------------------------

void LabelsPanel::CreateModelButton(GuidesObject& model) {
  SceneObject* button = modelButtonPrefab_->Make(modelContainer_);
  button->FindChild("Text")->Get<UiText>()->SetText(model.Name());
  ShowThumbnail(*button->FindChild("Thumbnail")->Get<UiImage>(), &model);
  // The handler is registered on the model and not on the panel, so it checks that the panel still
  // exists before using it.
  button->Get<Button>()->Clicked.Add(&model, [panel = Ref<LabelsPanel>(this), &model] {
    if (panel) panel->ModelButtonClicked(model);
  });
  modelButtons_[model.Key()] = button;
  StepPanel::RewriteLoadedStep();  // its labels button is there only while there are models
}

void LabelsPanel::ModelDeleted(GuidesObject& model) {
  // Takes the entry out of the map and returns it in one step. A model without a button, for
  // example after ClearPanel, gives an empty handle and changes nothing else.
  const auto entry = modelButtons_.extract(model.Key());
  if (!entry) return;
  if (SceneObject* button = entry.mapped()) World::Get().Destroy(button);
  // Deleting another model leaves the selection and its labels alone.
  if (selectedModel_.Get() == &model) {
    Labels().DestroyLabels();
    ShowSelectedModel(nullptr);
  }
  if (modelButtons_.empty()) SetPanelIsShowing(false);
  StepPanel::RewriteLoadedStep();
}

void LabelsPanel::ClearPanel() {
  TransformExtensions::RemoveContents(modelContainer_);
  modelButtons_.clear();
  ShowSelectedModel(nullptr);
}

void LabelsPanel::ToggleModelList() {
  levelOverlay_->SetActive(false);
  modelOverlay_->SetActive(!modelOverlay_->IsActive());
}

void LabelsPanel::ModelButtonClicked(GuidesObject& model) {
  // The old labels go first, so that the refresh inside ShowSelectedModel no longer counts them.
  Labels().DestroyLabels();
  ShowSelectedModel(&model);
  // Has to follow ShowSelectedModel, which empties the level list and would remove the new
  // buttons.
  PopulateLevelPanel(model.MaxTreeLevel());
}

void LabelsPanel::ShowSelectedModel(GuidesObject* model) {
  selectedModel_ = model;
  selectedModelText_->SetText(model ? model->Name() : UNSELECTED_TEXT);
  ShowThumbnail(*selectedModelThumbnail_, model);
  selectedLevelText_->SetText(UNSELECTED_TEXT);
  TransformExtensions::RemoveContents(levelContainer_);
  modelOverlay_->SetActive(false);
  levelOverlay_->SetActive(false);
  RefreshUI();
}

// Levels ----------------------------------------------------------------------------------------------

void LabelsPanel::ToggleLevelList() {
  // There are no levels to offer before a model is chosen, so the press opens or closes the model
  // list instead.
  if (!selectedModel_) return ToggleModelList();
  modelOverlay_->SetActive(false);
  levelOverlay_->SetActive(!levelOverlay_->IsActive());
}

void LabelsPanel::PopulateLevelPanel(int numberOfLevels) {
  // Makes one button more than there are levels. For a model with 3 levels, buttons 1 to 3 stand
  // for the levels and the fourth for all leaf nodes; its number 4, one past the deepest level, is
  // what the label manager receives.
  for (int level = 1; level <= numberOfLevels + 1; ++level) {
    SceneObject* button = levelButtonPrefab_->Make(levelContainer_);
    const std::string text = level > numberOfLevels ? "All Leaf Nodes" : fmt::format("Level {}", level);
    button->FindChild("Text")->Get<UiText>()->SetText(text);
    button->Get<Button>()->Clicked.Add(this, [this, level] { LevelButtonClicked(level); });
  }
}

void LabelsPanel::LevelButtonClicked(int level) {
  if (!selectedModel_) return;
  Labels().GenerateLabelsForGuidesObject(*selectedModel_, level);
  selectedLevelText_->SetText(fmt::format("Level {}", level));
  levelOverlay_->SetActive(false);
  RefreshUI();
}

// The labels ------------------------------------------------------------------------------------------

void LabelsPanel::ExpandAllLabels() {
  Labels().ExpandLabels();
}

void LabelsPanel::DestroyLabels() {
  Labels().DestroyLabels();
  selectedLevelText_->SetText(UNSELECTED_TEXT);
}

void LabelsPanel::NextButtonClicked() {
  Labels().NextPage();
  RefreshUI();
}

void LabelsPanel::PreviousButtonClicked() {
  Labels().PreviousPage();
  RefreshUI();
}

void LabelsPanel::SetSettingsPanelActive(bool active) {
  maximumLabelsInput_->Owner().SetActive(active);
}

void LabelsPanel::OnLabelTextClicked() {
  maximumLabelsInput_->SetTextQuietly({});
  SetSettingsPanelActive(true);
}

void LabelsPanel::SetMaximumLabels(const std::string& keyboardInput) {
  // Input that doesn't parse as a number keeps the old maximum, but the input field is hidden all
  // the same.
  if (const auto number = ParseInt(keyboardInput)) Labels().SetMaximumLabels(*number);
  SetSettingsPanelActive(false);
  if (Labels().ModelLabelsShowing()) {
    // A page number means other labels once the maximum changes. With 25 labels, page 2 starts at
    // 20 for a maximum of 10, but at 40 for a maximum of 20, which is past the end.
    Labels().GoToFirstPage();
    Labels().SetLabelsActiveState(true);
  }
  RefreshUI();
}

}  // namespace brindlow
