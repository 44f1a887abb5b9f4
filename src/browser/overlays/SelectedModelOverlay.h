#pragma once

#include "browser/overlays/AdditionalFilesOverlay.h"
#include "ui/lists/RowList.h"

namespace engine {
class InputField;
}

namespace brindlow {

class AdditionalFileSelectionButton;
class ModelButtonViewModel;

// The main browser's overlay: opens the model alone, one of its experiences or one of its outputs.
class SelectedModelOverlay : public AdditionalFilesOverlay {
  RECORD(SelectedModelOverlay);

 public:
  void OnSearchInputFieldValueChanged();
  void OnClearSearchButtonPressed();

 protected:
  AdditionalFiles ShowModel(const std::shared_ptr<CADFile>& file) override;
  std::string SearchText() const override;
  void ShowRows(engine::Template& rowTemplate, engine::SceneObject& parent, const AdditionalFiles& files) override;

 private:
  engine::Ref<ModelButtonViewModel> modelTile_;
  engine::Ref<engine::InputField> searchInputField_;
  engine::Ref<engine::SceneObject> clearSearchButton_, offlineNote_;
  RowList<AdditionalFileSelectionButton> rows_;
};

}  // namespace brindlow
