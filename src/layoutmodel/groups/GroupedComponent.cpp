/*
 * Maintains the indicator box of one group member: takes over the box, finds its renderer and
 * passes size, visibility and material on. SetGroupingIndicator has to come first, since the other
 * setters here silently do nothing without a box or renderer.
 */
#include "layoutmodel/groups/GroupedComponent.h"

#include "engine/core/World.h"
#include "engine/render/Renderable.h"

namespace brindlow {

namespace {

constexpr float kClearance = 0.002f;  // the member's own sides would flicker through a box of its exact size

}  // namespace

void GroupedComponent::SetGroupingIndicator(engine::SceneObject* indicator) {
  if (groupingIndicator_) engine::World::Get().Destroy(groupingIndicator_);
  // Destruction waits for the end of the frame, so the old box is switched off now.
  if (meshRenderer_) meshRenderer_->SetEnabled(false);
  groupingIndicator_ = indicator;
  meshRenderer_ = indicator ? indicator->GetBelow<engine::Renderable>(engine::Reach::InactiveToo) : nullptr;
}

void GroupedComponent::SetGroupingIndicatorVisibility(bool isVisible) {
  if (meshRenderer_ && groupedComponentVisible_) meshRenderer_->SetEnabled(isVisible);
}

bool GroupedComponent::IsGroupingIndicatorVisible() const {
  return meshRenderer_ && meshRenderer_->IsActiveAndEnabled();
}

void GroupedComponent::SetDimensions(engine::Vec3 size) {
  if (groupingIndicator_) groupingIndicator_->SetLocalScale(size + kClearance);
}

void GroupedComponent::SetRendererMaterial(std::shared_ptr<engine::Material> material) {
  if (meshRenderer_) meshRenderer_->SetSharedMaterial(std::move(material));
}

engine::Color GroupedComponent::GetCurrentMaterialColour() const {
  const std::shared_ptr<engine::Material> material = meshRenderer_ ? meshRenderer_->SharedMaterial() : nullptr;
  return material ? material->MainColor() : engine::Color();
}

void GroupedComponent::OnDestroy() {
  // Runs while the member still has its index and owner, which the manager needs to unlist it.
  if (onDestroyAction_) onDestroyAction_(*this);
  SetGroupingIndicator(nullptr);
}

}  // namespace brindlow
