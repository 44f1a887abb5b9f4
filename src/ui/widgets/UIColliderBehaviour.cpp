/*
 * Copies the rectangle's size to the box collider when enabled, and on each update if monitoring
 * is on. The collider is switched on and off along with the component.
 */
#include "ui/widgets/UIColliderBehaviour.h"

#include "engine/data/Fields.h"
#include "engine/math/Math.h"

namespace brindlow {

COMPONENT(UIColliderBehaviour, FIELD(monitorForSizeChangesOnUpdate_))

void UIColliderBehaviour::ReSize() {
  const engine::Vec3 size(Owner().Get<engine::RectTransform>()->Size(), 1);
  auto* collider = Owner().Get<engine::BoxCollider>();
  // The comparison keeps monitoring from setting the same size on each update.
  if (size.x > 0 && size.y > 0 && !engine::AreEqual(size, collider->Size())) collider->SetSize(size);
}

void UIColliderBehaviour::SetCollidable(bool isCollidable) {
  if (auto* collider = Owner().Get<engine::BoxCollider>()) collider->SetEnabled(isCollidable);
}

void UIColliderBehaviour::OnEnable() {
  ReSize();
  SetCollidable(true);
}

void UIColliderBehaviour::OnUpdate() {
  if (monitorForSizeChangesOnUpdate_) ReSize();
}

}  // namespace brindlow
