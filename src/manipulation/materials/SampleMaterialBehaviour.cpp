/*
 * Shows a material as a ball with its name and passes a copy to the swap panel when picked. The
 * ball alone holds the material: the label, the tooltip and Pick all read it from there.
 */
#include "manipulation/materials/SampleMaterialBehaviour.h"

#include "engine/data/Fields.h"
#include "manipulation/materials/SwapMaterialsViewModel.h"
#include "manipulation/Pointer.h"

namespace brindlow {

COMPONENT(SampleMaterialBehaviour, FIELD(ball_).Required(), FIELD(label_).Required(), METHOD(Pick))

std::string SampleMaterialBehaviour::Title() const {
  return !Material() || Material()->Name().empty() ? "Unnamed Material" : Material()->Name();
}

void SampleMaterialBehaviour::SetMaterial(std::shared_ptr<engine::Material> material) {
  ball_->SetMaterial(std::move(material));
  label_->SetHasTags(false);
  // Title reads the ball, so the material has to be set before this.
  label_->SetText(Title());
  Owner().SetActive(true);
}

void SampleMaterialBehaviour::Disable() {
  ball_->SetMaterial(nullptr);
  Owner().SetActive(false);
}

void SampleMaterialBehaviour::Pick() {
  // An empty swatch does nothing. The copy keeps changes to the paintbrush's material away from
  // the swatch.
  if (Material()) SwapMaterialsViewModel::Instance->SelectMaterial(engine::Material::Copy(*Material()));
}

void SampleMaterialBehaviour::OnPointerEnter(const engine::PointerEvent& event) {
  Pointer::ShowTooltip(Pointer::RayOf(event), Title(), Pointer::Tooltip::Far);
}

void SampleMaterialBehaviour::OnPointerExit(const engine::PointerEvent& event) {
  Pointer::HideTooltip(Pointer::RayOf(event), Pointer::Tooltip::Far);
}

}  // namespace brindlow
