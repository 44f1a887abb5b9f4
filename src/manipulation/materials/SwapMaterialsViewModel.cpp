/*
 * Runs the material panel: it holds the paintbrush material and the selection mode that
 * SwapMaterialManager asks for, and passes reset, undo and redo on to it. SelectMaterial fills the
 * paintbrush and turns the swap toggle on, while the menu's mode and toggle decide whether the
 * panel shows and when swapping ends. The pages depend on two shared values, materialPanelMode_
 * and customMaterialPanelMode_, which ChangePanelMode and ChangeCustomMenu turn into active and
 * inactive objects.
 */
#include "manipulation/materials/SwapMaterialsViewModel.h"

#include "engine/data/Fields.h"
#include "engine/ui/Toggle.h"
#include "manipulation/materials/SampleMaterialBehaviour.h"
#include "manipulation/materials/SwapMaterialManager.h"
#include "shell/ApplicationManager.h"
#include "ui/menu/InteractionMenuManager.h"
#include "ui/menu/InteractionMenuToggle.h"
#include "ui/messages/QuestionDialogViewModel.h"
#include "ui/panels/PanelPlacement.h"

namespace brindlow {

// Single references marked Required() are used below without a null check. interactionMenuToggle_
// isn't marked, so each use tests it first.
COMPONENT(SwapMaterialsViewModel, BASE(BasePanelBehaviour), FIELD(materialSwapToggle_).Required(),
          FIELD(interactionMenuToggle_), FIELD(selectedMaterial_).Required(), FIELD(headerText_).Required(),
          FIELD(materialText_).Required(), FIELD(noMaterialText_).Required(), FIELD(backButton_).Required(),
          FIELD(mainHeaderButtons_).Required(), FIELD(materialContainer_).Required(),
          FIELD(presetMaterialsTabs_).Required(), FIELD(customMaterialsTabs_).Required(),
          FIELD(presetMaterialsPanel_).Required(), FIELD(customMaterialsPanel_).Required(),
          FIELD(createMaterialsPanel_).Required(), FIELD(customConfigurationsPanel_).Required(),
          FIELD(categoryOnGraphics_), FIELD(customLibraryOnGraphic_).Required(),
          FIELD(createMaterialOnGraphic_).Required(), FIELD(metals_), FIELD(nonMetals_), FIELD(matte_), FIELD(gloss_),
          METHOD(Show), METHOD(OnSelectedModeToggled), METHOD(OnSiblingsModeToggled), METHOD(OnDefaultModeToggled),
          METHOD(SetMaterialSwapEnabled), METHOD(ResetMaterial), METHOD(ResetMaterials), METHOD(Undo), METHOD(Redo),
          METHOD(ChangePresetCategory), METHOD(ChangeCustomMenu), METHOD(OnPresetMaterialsButtonPressed),
          METHOD(OnCustomMaterialsButtonPressed), METHOD(OnCustomConfigurationsButtonPressed),
          METHOD(OnBackButtonPressed))

void SwapMaterialsViewModel::Initialise() {
  Instance = this;
  InitialisePanel();
  OpenBesideMenu(*this);
  InteractionMenuManager& menu = *InteractionMenuManager::Instance;
  menu.MenuModeChanged.Add(this, &SwapMaterialsViewModel::OnMenuModeChanged);
  // Called once by hand for the mode the menu is already in; the event added above tells of later
  // changes.
  OnMenuModeChanged(menu.InteractionMenuMode());
  if (interactionMenuToggle_) interactionMenuToggle_->Changed.Add(this, &SwapMaterialsViewModel::OnMenuToggleChanged);
  materialText_->SetHasTags(false);
  ResetUI();
}

void SwapMaterialsViewModel::DestroyPanel() {
  // The menu manager may already be gone when the panel is destroyed.
  if (InteractionMenuManager::Instance) InteractionMenuManager::Instance->MenuModeChanged.RemoveAll(this);
  BasePanelBehaviour::DestroyPanel();
}

void SwapMaterialsViewModel::ResetUI() {
  currentPaintbrushMaterial_ = nullptr;
  ShowPaintbrush();
  materialSwapToggle_->SetOn(false);
  ChangePresetCategory(PresetCategory::NonMetals);
  // Only stored here; ChangePanelMode below ends in ChangeCustomMenu, which applies it.
  customMaterialPanelMode_ = CustomMaterialPanelMode::CustomMaterial;
  ChangePanelMode(MaterialPanelMode::None);
}

// The menu ----------------------------------------------------------------------------------------

bool SwapMaterialsViewModel::IsOfferedIn(InteractionMenuMode mode) {
  using enum InteractionMenuMode;
  return mode == SingleUserVisualisation || mode == SingleUserLayouts || mode == MultiUserHost ||
         mode == MultiUserHostLayouts;
}

void SwapMaterialsViewModel::OnMenuModeChanged(InteractionMenuMode mode) {
  const bool isAvailable = IsOfferedIn(mode);
  if (isAvailable != IsAvailable()) SetPanelIsAvailable(isAvailable);
  // Runs even if the availability is unchanged, so swapping can't stay on in a mode that doesn't
  // offer it.
  if (!isAvailable) materialSwapToggle_->SetOn(false);
}

// Show(false) does nothing; hiding goes through MinimisePanel in OnMenuToggleChanged.
void SwapMaterialsViewModel::Show(bool show) {
  if (show && IsAvailable() && !IsShowing()) ShowPanel();
}

void SwapMaterialsViewModel::OnMenuToggleChanged(bool isOn) {
  Show(isOn);
  if (!isOn && IsShowing()) MinimisePanel();
  // Turning the menu toggle off ends swapping in any case. Turning it on starts swapping only with
  // a filled paintbrush; with an empty one the panel just opens, and SelectMaterial starts it
  // later.
  if (!isOn || currentPaintbrushMaterial_) materialSwapToggle_->SetOn(isOn);
}

void SwapMaterialsViewModel::EstablishActionGroupLinking(const std::string& activeActionKey) {
  if (interactionMenuToggle_)
    InteractionMenuManager::Instance->AddToInteractionToggleGroup(activeActionKey, interactionMenuToggle_.Get());
}

void SwapMaterialsViewModel::DisbandActionGroupLinking(const std::string& activeActionKey) {
  if (interactionMenuToggle_)
    InteractionMenuManager::Instance->RemoveFromInteractionToggleGroup(activeActionKey, interactionMenuToggle_.Get());
}

// The paintbrush ------------------------------------------------------------------------------------

void SwapMaterialsViewModel::SelectMaterial(MaterialPtr material) {
  currentPaintbrushMaterial_ = std::move(material);
  ShowPaintbrush();
  // Last, so that swapping starts with the new material already in the paintbrush.
  materialSwapToggle_->SetOn(true);
}

// Changes only the name and sample on show, not currentPaintbrushMaterial_, so the manager can
// display another material for a while. The name is read before the pointer is moved away.
void SwapMaterialsViewModel::UpdateMaterial(MaterialPtr material) {
  materialText_->SetText(material ? material->Name() : "");
  selectedMaterial_->SetMaterial(std::move(material));
}

void SwapMaterialsViewModel::ShowPaintbrush() {
  UpdateMaterial(currentPaintbrushMaterial_);
  materialText_->Owner().SetActive(currentPaintbrushMaterial_ != nullptr);
  // With an empty paintbrush this text takes the place of the name, so exactly one of the two is
  // active.
  noMaterialText_->SetActive(currentPaintbrushMaterial_ == nullptr);
}

void SwapMaterialsViewModel::OnModeToggled(bool isOn, MaterialSelectionMode mode) {
  // Going from one mode to another also reports the toggle that goes off, and that call must not
  // set its mode again.
  if (isOn) ChangeMaterialSelectionMode(mode);
}

void SwapMaterialsViewModel::SetMaterialSwapEnabled(bool state) {
  ApplicationManager::Instance().SetSwapMaterialMode(state);
  if (state && interactionMenuToggle_) interactionMenuToggle_->SetToggleState(true, false);  // ends the other tools
  ApplicationManager::Instance().SetSwapMaterialVisibility(state);
}

void SwapMaterialsViewModel::ResetMaterial() {
  if (SwapMaterialManager::Instance) SwapMaterialManager::Instance->ResetMaterial();
}

void SwapMaterialsViewModel::ResetMaterials() {
  const auto resetAll = [] {
    // Tested when the question is answered, not when it is asked, as the manager may have gone in
    // between.
    if (SwapMaterialManager::Instance) SwapMaterialManager::Instance->ResetAllMaterials();
  };
  InteractionMenuManager::Instance->QuestionDlg()->Show("Do you want to take all paint away?",
                                                        QuestionDialogViewModel::Buttons::YesNo, resetAll);
}

void SwapMaterialsViewModel::Undo() {
  if (SwapMaterialManager::Instance) SwapMaterialManager::Instance->Undo();
}

void SwapMaterialsViewModel::Redo() {
  if (SwapMaterialManager::Instance) SwapMaterialManager::Instance->Redo();
}

// Pages -------------------------------------------------------------------------------------------

void SwapMaterialsViewModel::ChangePanelMode(MaterialPanelMode mode) {
  using enum MaterialPanelMode;
  // Indexed by the enum's value, so a new MaterialPanelMode needs its header at the same position.
  constexpr const char* kHeaders[] = {"Select a Material Collection", "Pre-Set Materials", "Custom Materials",
                                      "Custom Configurations"};
  materialPanelMode_ = mode;
  headerText_->SetText(kHeaders[static_cast<int>(mode)]);
  backButton_->SetActive(mode != None);
  mainHeaderButtons_->SetActive(mode == None);
  presetMaterialsTabs_->SetActive(mode == PresetMaterials);
  presetMaterialsPanel_->SetActive(mode == PresetMaterials);
  customMaterialsTabs_->SetActive(mode == CustomMaterials);
  customConfigurationsPanel_->SetActive(mode == CustomConfigurations);
  // Must follow the change of materialPanelMode_, which it reads to decide whether the custom
  // pages show at all.
  ChangeCustomMenu(customMaterialPanelMode_);
}

void SwapMaterialsViewModel::ChangeCustomMenu(CustomMaterialPanelMode index) {
  // Kept even while another page is open, so returning to the custom materials shows the part of
  // it used last.
  customMaterialPanelMode_ = index;
  const bool isCustom = materialPanelMode_ == MaterialPanelMode::CustomMaterials;
  for (const ObjectRef& object : {customMaterialsPanel_, customLibraryOnGraphic_})
    object->SetActive(isCustom && index == CustomMaterialPanelMode::CustomMaterial);
  for (const ObjectRef& object : {createMaterialsPanel_, createMaterialOnGraphic_})
    object->SetActive(isCustom && index == CustomMaterialPanelMode::CreateMaterial);
}

void SwapMaterialsViewModel::ChangePresetCategory(PresetCategory category) {
  // Choosing the current category again leaves the swatches as they are.
  if (std::exchange(currentPresetCategory_, category) == category) return;
  const auto index = static_cast<size_t>(category);
  for (size_t i = 0; i < categoryOnGraphics_.size(); ++i) categoryOnGraphics_[i]->SetActive(i == index);
  // None has no list of presets, so it has to leave before the lookup below.
  if (category == PresetCategory::None) return;

  // The order of the lists must match the values of PresetCategory.
  const std::vector<MaterialValues>& presets = *std::array{&metals_, &nonMetals_, &matte_, &gloss_}[index];
  // Includes inactive swatches, so that ones switched off for a short list can be filled again for
  // a longer one.
  const auto swatches = materialContainer_->GetAllBelow<SampleMaterialBehaviour>(engine::Reach::InactiveToo);
  for (size_t i = 0; i < swatches.size(); ++i) {
    // With 3 presets and 5 swatches, 0 to 2 get a material and 3 and 4 are disabled. Presets
    // beyond the last swatch aren't shown.
    if (i < presets.size())
      swatches[i]->SetMaterial(presets[i].Make());
    else
      swatches[i]->Disable();
  }
}

}  // namespace brindlow
