#pragma once

#include <vector>

#include "manipulation/materials/MaterialValues.h"
#include "manipulation/SwapMaterialActions.h"
#include "shell/InteractionMenuMode.h"
#include "ui/panels/BasePanelBehaviour.h"

namespace engine {
class Toggle;
class UiMaterialBall;
class UiText;
}  // namespace engine

namespace brindlow {

class InteractionMenuToggle;

// The material swap panel: the user fills the paintbrush from presets or a library of their own, and chooses which
// parts a pick repaints. It lives as long as the program.
class SwapMaterialsViewModel : public BasePanelBehaviour {
  RECORD(SwapMaterialsViewModel);

 public:
  enum class MaterialPanelMode { None, PresetMaterials, CustomMaterials, CustomConfigurations };
  enum class CustomMaterialPanelMode { CustomMaterial, CreateMaterial, None };
  enum class PresetCategory { Metals, NonMetals, Matte, Gloss, None };
  using MaterialSelectionMode = brindlow::MaterialSelectionMode;
  using MaterialPtr = std::shared_ptr<engine::Material>;
  static inline engine::Ref<SwapMaterialsViewModel> Instance;

  static bool IsOfferedIn(InteractionMenuMode mode);
  void Initialise();
  void ResetUI();  // back to the choice of a collection, with an empty paintbrush
  void Show(bool show);
  void DestroyPanel() override;

  // The paintbrush -------------------------------------------------------------------------------------
  const MaterialPtr& GetCurrentPaintbrushMaterial() const { return currentPaintbrushMaterial_; }
  void SelectMaterial(MaterialPtr material);  // also switches painting on
  void UpdateMaterial(MaterialPtr material);  // only shows it on the preview sphere
  MaterialSelectionMode GetMaterialSelectionMode() const { return materialSelectionMode_; }
  void ChangeMaterialSelectionMode(MaterialSelectionMode mode) { materialSelectionMode_ = mode; }
  void OnSelectedModeToggled(bool isOn) { OnModeToggled(isOn, MaterialSelectionMode::Selected); }
  void OnSiblingsModeToggled(bool isOn) { OnModeToggled(isOn, MaterialSelectionMode::Siblings); }
  void OnDefaultModeToggled(bool isOn) { OnModeToggled(isOn, MaterialSelectionMode::Default); }
  void SetMaterialSwapEnabled(bool state);  // whether picking a part paints it, and tooltips say so

  void ResetMaterial();
  void ResetMaterials();  // asks first
  void Undo();
  void Redo();

  // Pages --------------------------------------------------------------------------------------------
  void ChangePanelMode(MaterialPanelMode mode);
  void ChangePresetCategory(PresetCategory category);
  void ChangeCustomMenu(CustomMaterialPanelMode index);
  void OnPresetMaterialsButtonPressed() { ChangePanelMode(MaterialPanelMode::PresetMaterials); }
  void OnCustomMaterialsButtonPressed() { ChangePanelMode(MaterialPanelMode::CustomMaterials); }
  void OnCustomConfigurationsButtonPressed() { ChangePanelMode(MaterialPanelMode::CustomConfigurations); }
  void OnBackButtonPressed() { ChangePanelMode(MaterialPanelMode::None); }

  // Painting is one of the menu's tools that exclude each other.
  void EstablishActionGroupLinking(const std::string& activeActionKey);
  void DisbandActionGroupLinking(const std::string& activeActionKey);

 private:
  using ObjectRef = engine::Ref<engine::SceneObject>;

  void OnMenuModeChanged(InteractionMenuMode newMenuMode);
  void OnMenuToggleChanged(bool isOn);
  void OnModeToggled(bool isOn, MaterialSelectionMode mode);
  void ShowPaintbrush();

  engine::Ref<engine::Toggle> materialSwapToggle_;
  engine::Ref<InteractionMenuToggle> interactionMenuToggle_;
  engine::Ref<engine::UiMaterialBall> selectedMaterial_;
  engine::Ref<engine::UiText> headerText_, materialText_;
  ObjectRef noMaterialText_, backButton_, mainHeaderButtons_;
  ObjectRef materialContainer_;  // of the preset swatches
  ObjectRef presetMaterialsTabs_, customMaterialsTabs_;
  ObjectRef presetMaterialsPanel_, customMaterialsPanel_, createMaterialsPanel_, customConfigurationsPanel_;
  std::vector<ObjectRef> categoryOnGraphics_;  // in the order of PresetCategory
  ObjectRef customLibraryOnGraphic_, createMaterialOnGraphic_;
  std::vector<MaterialValues> metals_, nonMetals_, matte_, gloss_;

  MaterialPtr currentPaintbrushMaterial_;
  MaterialSelectionMode materialSelectionMode_ = MaterialSelectionMode::Selected;
  MaterialPanelMode materialPanelMode_ = MaterialPanelMode::None;
  CustomMaterialPanelMode customMaterialPanelMode_ = CustomMaterialPanelMode::None;
  PresetCategory currentPresetCategory_ = PresetCategory::None;
};
ENUM_NAMES(SwapMaterialsViewModel::CustomMaterialPanelMode, CustomMaterial, CreateMaterial, None)
ENUM_NAMES(SwapMaterialsViewModel::PresetCategory, Metals, NonMetals, Matte, Gloss, None)

}  // namespace brindlow
