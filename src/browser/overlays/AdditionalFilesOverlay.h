#pragma once

#include <memory>
#include <vector>

#include "engine/core/Component.h"
#include "engine/core/SceneObject.h"
#include "engine/data/Record.h"
#include "engine/scene/Template.h"
#include "web/records/CADFile.h"

namespace engine {
class ScrollView;
class UiText;
}  // namespace engine

namespace brindlow {

class SelectModelViewModel;
class SortButtonGroup;

// Lies over a browser between choosing a model and loading it: the model's name, size and date, and a sorted list of
// its experiences or outputs. Rows are made from a template and used again for the next model.
class AdditionalFilesOverlay : public engine::Component {
  RECORD(AdditionalFilesOverlay);

 public:
  using AdditionalFiles = std::vector<std::shared_ptr<ModelAdditionalFile>>;

  void Initialise(SelectModelViewModel* browser);
  void Display(std::shared_ptr<CADFile> file);
  void Hide();

  // Each hands the choice to the browser and hides the overlay.
  void OnLoadDefaultPressed() { Choose(currentCADFile_, nullptr); }
  void OnExperienceSelected(std::shared_ptr<Experience> selectedExperience);
  void OnOutputSelected(std::shared_ptr<CADFile> outputFile);  // the record made for the output

  void UpdateAdditionalFileListing();  // after a change of the order or the search text

 protected:
  // Shows the model, which is none when the overlay is hidden, and gives its files that can be chosen.
  virtual AdditionalFiles ShowModel(const std::shared_ptr<CADFile>& file) = 0;
  virtual std::string SearchText() const { return ""; }
  virtual void ShowRows(engine::Template& rowTemplate, engine::SceneObject& parent, const AdditionalFiles& files) = 0;

  SelectModelViewModel* Browser() const;
  const std::shared_ptr<CADFile>& CurrentCADFile() const { return currentCADFile_; }

 private:
  void Choose(std::shared_ptr<CADFile> file, std::shared_ptr<Experience> experience);
  void SetModel(std::shared_ptr<CADFile> file);
  void ShowDate();

  engine::Ref<engine::UiText> modelNameText_, modelSizeText_, modelDateText_;
  engine::Ref<engine::ScrollView> list_;
  std::shared_ptr<engine::Template> rowTemplate_;
  engine::Ref<engine::SceneObject> emptyMessage_;
  engine::Ref<SortButtonGroup> sortButtons_;

  engine::Ref<SelectModelViewModel> linkedSelectModelPanel_;
  std::shared_ptr<CADFile> currentCADFile_;
  AdditionalFiles modelAdditionalFiles_;
};

}  // namespace brindlow
