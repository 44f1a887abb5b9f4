/*
 * Keeps the pages of swatches in step with the stored library. A change goes to library_ first,
 * then SaveAndShow redraws the current page from a fresh list and writes the file. ShowPage fills
 * the swatches and sets the page controls, and it closes the options panel, so the options don't
 * outlast the page they were opened from. Opening them copies the swatch's values into selected_,
 * and renaming, editing and deleting start from that copy.
 */
#include "manipulation/materials/CustomMaterialsBehaviour.h"

#include "engine/core/Log.h"
#include "engine/data/Fields.h"
#include "manipulation/materials/MaterialCreationBehaviour.h"
#include "manipulation/materials/SwapMaterialsViewModel.h"
#include "shell/Managers.h"
#include "web/cache/FileCacheManager.h"

namespace brindlow {

COMPONENT(CustomMaterialsBehaviour, FIELD(materialEntries_), FIELD(noMaterialsText_).Required(),
          FIELD(customOptionsPanel_).Required(), FIELD(nameTakenText_).Required(), FIELD(pageText_).Required(),
          FIELD(optionsTitle_).Required(), FIELD(previousPageButton_).Required(), FIELD(nextPageButton_).Required(),
          FIELD(confirmRenameButton_).Required(), FIELD(renameField_).Required(),
          FIELD(materialCreationBehaviour_).Required(), METHOD(NextPage), METHOD(PreviousPage),
          METHOD(OpenCustomOptionsPanel), METHOD(HideCustomMaterialPanel), METHOD(OnRenameTextChanged),
          METHOD(RenameCustomMaterial), METHOD(EditCustomMaterial), METHOD(DeleteCustomMaterial))

void CustomMaterialsBehaviour::LoadCustomMaterials() {
  if (const auto cache = Managers::Get<FileCacheManager>()) library_.Load(cache->CustomMaterialsFileFullPath());
  // One page holds as many materials as there are swatches. The size has to be set before ShowPage
  // cuts out the first page.
  pager_.SetPageSize(static_cast<int>(materialEntries_.size()));
  ShowPage(0);
}

bool CustomMaterialsBehaviour::SaveAndShow() {
  ShowPage(pager_.Page());
  return library_.Save();
}

CustomMaterialsBehaviour::Outcome CustomMaterialsBehaviour::AddCustomMaterial(const MaterialValues& material) {
  if (!HasWoken()) LoadCustomMaterials();  // otherwise saving would drop the stored materials
  const bool wasTaken = library_.Store(material);
  if (wasTaken) {
    engine::Log::Warning("Material name {} already present within dictionary, overwriting existing", material.name);
    SwapMaterialsViewModel& panel = *SwapMaterialsViewModel::Instance;
    const auto& paintbrush = panel.GetCurrentPaintbrushMaterial();
    // The paintbrush still holds a material made from the old values, so a brush of this name is
    // selected again with the new ones.
    if (paintbrush && paintbrush->Name() == material.name) panel.SelectMaterial(material.Make());
  }
  // The page is redrawn even when writing fails: the material then stays in the library in memory,
  // and NotSaved takes precedence over Overwritten.
  if (!SaveAndShow()) return Outcome::NotSaved;
  return wasTaken ? Outcome::Overwritten : Outcome::Added;
}

void CustomMaterialsBehaviour::ShowPage(int index) {
  HideCustomMaterialPanel();
  const std::vector<MaterialValues> materials = library_.Materials();
  pager_.SetPage(index);
  pager_.SetCount(static_cast<int>(materials.size()));
  const auto shown = pager_.PageOf(materials);
  // With 8 swatches and 3 materials to show, swatches 0 to 2 are filled and 3 to 7 are hidden.
  for (size_t i = 0; i < materialEntries_.size(); ++i) {
    if (i < shown.size())
      materialEntries_[i]->SetMaterial(shown[i].Make());
    else
      materialEntries_[i]->Disable();
  }
  noMaterialsText_->SetActive(shown.empty());
  previousPageButton_->SetInteractable(pager_.HasPrevious());
  nextPageButton_->SetInteractable(pager_.HasNext());
  // Pages count from 0 but are shown from 1. The lower limit of 1 keeps an empty library from
  // showing a total of 0.
  pageText_->SetText(fmt::format("{} / {}", pager_.Page() + 1, std::max(pager_.PageCount(), 1)));
}

// Options -----------------------------------------------------------------------------------------

void CustomMaterialsBehaviour::OpenCustomOptionsPanel(int swatch) {
  // The swatch must be a filled one, since Disable takes the material away.
  selected_ = MaterialValues::Of(*materialEntries_.at(swatch)->Material());
  optionsTitle_->SetHasTags(false);
  optionsTitle_->SetText(selected_.name);
  customOptionsPanel_->SetActive(true);
  renameField_->SetTextQuietly("");
  // Brings the warning and the confirm button in line with the emptied field.
  OnRenameTextChanged();
}

void CustomMaterialsBehaviour::HideCustomMaterialPanel() {
  customOptionsPanel_->SetActive(false);
}

void CustomMaterialsBehaviour::OnRenameTextChanged() {
  // Cleaned in the same way as in RenameCustomMaterial, so the button and the renaming judge the
  // same text. The material's present name counts as taken too.
  const std::string name = CustomMaterialLibrary::CleanName(renameField_->Text());
  nameTakenText_->SetActive(library_.Contains(name));
  confirmRenameButton_->SetInteractable(!name.empty() && !library_.Contains(name));
}

void CustomMaterialsBehaviour::RenameCustomMaterial() {
  if (library_.Rename(selected_.name, CustomMaterialLibrary::CleanName(renameField_->Text()))) SaveAndShow();
}

void CustomMaterialsBehaviour::EditCustomMaterial() {
  // Only fills the editor's controls. The library changes when the user saves there: the same name
  // overwrites the entry, another name adds one.
  SwapMaterialsViewModel::Instance->ChangeCustomMenu(SwapMaterialsViewModel::CustomMaterialPanelMode::CreateMaterial);
  materialCreationBehaviour_->EditCustomMaterial(selected_);
}

void CustomMaterialsBehaviour::DeleteCustomMaterial() {
  library_.Remove(selected_.name);
  // Also closes the options, as selected_ now names a material that is gone.
  SaveAndShow();
}

}  // namespace brindlow
