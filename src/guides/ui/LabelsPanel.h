#pragma once

#include <map>
#include <memory>
#include <string>

#include "guides/ui/GuidesBasePanel.h"

namespace engine {
class InputField;
class Template;
class UiImage;
class UiText;
}  // namespace engine

namespace brindlow {

class GuidesObject;

// Lets the user choose a model of the guide and a level of its tree, whose parts the LabelManager then names, a page at
// a time.
class LabelsPanel : public GuidesBasePanel {
  RECORD(LabelsPanel);

 public:
  static constexpr const char* INFO_TEXT = "Select a model and tree level to view labels.";
  static constexpr const char* UNSELECTED_TEXT = "Click to select";
  static inline engine::Ref<LabelsPanel> Instance;

  bool ShowLabelPanelButton() const { return !modelButtons_.empty(); }
  void ShowPanel() override { SetLabelsPanelActive(true); }
  void SetLabelsPanelActive(bool active);
  void RefreshUI();

  // Its controls.
  void ToggleModelList();
  void ToggleLevelList();
  void ExpandAllLabels();
  void DestroyLabels();
  void NextButtonClicked();
  void PreviousButtonClicked();
  void OnLabelTextClicked();
  void SetSettingsPanelActive(bool active);
  void SetMaximumLabels(const std::string& keyboardInput);  // anything but a whole number from 1 on is ignored

 protected:
  void OnWake() override { Instance = this; }
  void OnStart() override;

 private:
  void CreateModelButton(GuidesObject& model);
  void ModelDeleted(GuidesObject& model);
  void ModelButtonClicked(GuidesObject& model);
  void ShowSelectedModel(GuidesObject* model);
  void PopulateLevelPanel(int numberOfLevels);
  void LevelButtonClicked(int level);
  void ClearPanel();

  std::shared_ptr<engine::Template> modelButtonPrefab_, levelButtonPrefab_;
  engine::Ref<engine::SceneObject> modelContainer_, levelContainer_, modelOverlay_, levelOverlay_;
  engine::Ref<engine::UiText> selectedModelText_, selectedLevelText_, labelsShowingText_, maximumLabelsText_;
  engine::Ref<engine::UiImage> selectedModelThumbnail_;
  engine::Ref<engine::SceneObject> hideAllButton_, expandButton_, nextButton_, previousButton_;
  engine::Ref<engine::InputField> maximumLabelsInput_;

  engine::Ref<GuidesObject> selectedModel_;
  std::map<uint64_t, engine::Ref<engine::SceneObject>> modelButtons_;  // by the model's key
};

}  // namespace brindlow
