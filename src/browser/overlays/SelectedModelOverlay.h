#pragma once

#include "browser/overlays/AdditionalFilesOverlay.h"

namespace engine {
class InputField;
}

namespace brindlow {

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
  void LinkRow(engine::SceneObject& row, const std::shared_ptr<ModelAdditionalFile>& file) override;

 private:
  engine::Ref<ModelButtonViewModel> modelTile_;
  engine::Ref<engine::InputField> searchInputField_;
  engine::Ref<engine::SceneObject> clearSearchButton_;
};

}  // namespace brindlow
