/*
 * Highlights what the pointer rests on while deletion is enabled, and shows a tooltip for things
 * that must stay. The frame update compares the focused object with the last one and rebuilds the
 * mark on a change, not every frame. The delete action itself comes from the caller and is tied to
 * the trigger.
 */
#include "layout/editing/arrange/DeleteBehaviour.h"

#include "engine/data/Fields.h"
#include "engine/render/Material.h"
#include "layout/editing/PointerTooltip.h"
#include "layoutmodel/components/ComponentInstance.h"
#include "layoutmodel/components/ComponentPicker.h"
#include "layoutmodel/components/SceneryAssembly.h"
#include "layoutmodel/package/LayoutComponent.h"
#include "manipulation/Pointer.h"

namespace brindlow {

COMPONENT(DeleteBehaviour, FIELD(boxDeleteMaterial_).Required())

void DeleteBehaviour::EnableDelete(std::function<void()> deleteAction) {
  if (!std::exchange(hasEvents_, true)) Pointer::Hand()->TriggerPressed.Add(this, std::move(deleteAction));
}

void DeleteBehaviour::DisableDelete() {
  // Destruction ends up here too, when the hand may already be gone.
  if (std::exchange(hasEvents_, false) && Pointer::Hand()) Pointer::Hand()->TriggerPressed.RemoveAll(this);
  Focus(nullptr);
}

void DeleteBehaviour::OnUpdate() {
  if (!hasEvents_) return;
  // Walking counts as focusing nothing, so the mark goes and comes back once navigation ends.
  engine::SceneObject* focused = GestureManager::Instance->IsNavigating() ? nullptr : Pointer::Ray()->FocusedObject();
  if (focused != lastFocused_) Focus(focused);
}

void DeleteBehaviour::Focus(engine::SceneObject* focused) {
  lastFocused_ = focused;
  mark_.reset();
  const PickedComponent picked = ComponentPicker::At(focused);
  if (picked.Scenery && picked.Scenery->InstanceId() == 0)
    return PointerTooltip::Show("The main layout model cannot be deleted!");
  // A component without a record passes this test and is marked.
  if (picked.Record && picked.Record->Type != LayoutComponent::ComponentType::Movable)
    return PointerTooltip::Show(std::string(engine::EnumText(picked.Record->Type)));
  // A part of a scenery gets its instance on demand, on the focused object itself.
  ComponentInstance* marked =
      picked.Scenery ? ComponentInstance::EnsureComponentInstance(*focused, picked.Scenery->Owner()) : picked.Instance;
  if (marked) mark_.emplace(*marked, boxDeleteMaterial_, GrabHighlight::Style::Box);
}

}  // namespace brindlow
