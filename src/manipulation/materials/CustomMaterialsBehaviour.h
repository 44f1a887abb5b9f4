#pragma once

#include "engine/ui/InputField.h"
#include "manipulation/materials/CustomMaterialLibrary.h"
#include "manipulation/materials/SampleMaterialBehaviour.h"
#include "ui/feedback/ButtonBehaviour.h"
#include "ui/lists/Pager.h"

namespace brindlow {

class MaterialCreationBehaviour;

// The library page of the material swap panel: the user's materials in pages of swatches, each with options to
// rename, edit or delete it. Every change is saved at once.
class CustomMaterialsBehaviour : public engine::Component {
  RECORD(CustomMaterialsBehaviour);

 public:
  enum class Outcome { Added, Overwritten, NotSaved };

  void LoadCustomMaterials();
  Outcome AddCustomMaterial(const MaterialValues& material);

  void ShowPage(int index);
  void NextPage() { ShowPage(pager_.Page() + 1); }
  void PreviousPage() { ShowPage(pager_.Page() - 1); }

  // The options of one swatch --------------------------------------------------------------------------
  void OpenCustomOptionsPanel(int swatch);
  void HideCustomMaterialPanel();
  void OnRenameTextChanged();
  void RenameCustomMaterial();
  void EditCustomMaterial();
  void DeleteCustomMaterial();

 protected:
  void OnWake() override { LoadCustomMaterials(); }
  void OnDisable() override { HideCustomMaterialPanel(); }

 private:
  bool SaveAndShow();

  std::vector<engine::Ref<SampleMaterialBehaviour>> materialEntries_;
  engine::Ref<engine::SceneObject> noMaterialsText_, customOptionsPanel_, nameTakenText_;
  engine::Ref<engine::UiText> pageText_, optionsTitle_;
  engine::Ref<ButtonBehaviour> previousPageButton_, nextPageButton_, confirmRenameButton_;
  engine::Ref<engine::InputField> renameField_;
  engine::Ref<MaterialCreationBehaviour> materialCreationBehaviour_;

  CustomMaterialLibrary library_;
  Pager pager_;
  MaterialValues selected_;  // whose options are open
};

}  // namespace brindlow
