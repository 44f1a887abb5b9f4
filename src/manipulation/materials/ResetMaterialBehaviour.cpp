/*
 * Ties the tooltip to the ray behind the pointer event, so leaving hides it for the ray that left.
 * A click is passed on to the material swap panel, whose instance must exist by then.
 */
#include "manipulation/materials/ResetMaterialBehaviour.h"

#include "engine/data/Fields.h"
#include "manipulation/materials/SwapMaterialsViewModel.h"
#include "manipulation/Pointer.h"

namespace brindlow {

COMPONENT(ResetMaterialBehaviour)

void ResetMaterialBehaviour::OnPointerEnter(const engine::PointerEvent& event) {
  Pointer::ShowTooltip(Pointer::RayOf(event), "Reset material");
}

void ResetMaterialBehaviour::OnPointerExit(const engine::PointerEvent& event) {
  Pointer::HideTooltip(Pointer::RayOf(event));
}

void ResetMaterialBehaviour::OnPointerClick(const engine::PointerEvent&) {
  SwapMaterialsViewModel::Instance->ResetMaterial();
}

}  // namespace brindlow
