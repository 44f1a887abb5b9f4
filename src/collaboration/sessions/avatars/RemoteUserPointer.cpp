/*
 * Picks the look of another user's pointer on waking and then places it by the poses received.
 * SetTransform just sets a target, which the update eases towards.
 */
#include "collaboration/sessions/avatars/RemoteUserPointer.h"

#include "collaboration/sessions/pointers/StretchLaser.h"
#include "engine/data/Fields.h"
#include "engine/render/Renderable.h"
#include "web/PreferenceManager.h"

namespace brindlow {

COMPONENT(RemoteUserPointer, FIELD(beam_).Required(), FIELD(cursor_).Required(), FIELD(pointerStart_).Required(),
          FIELD(pointerEnd_).Required())

void RemoteUserPointer::OnWake() {
  const bool isFull = PreferenceManager::Instance().ShowFullLaserPointer();
  // Beam and end stubs exclude each other.
  beam_->SetActive(isFull);
  pointerStart_->SetActive(!isFull);
  pointerEnd_->SetActive(!isFull);
}

void RemoteUserPointer::SetMaterial(const std::shared_ptr<engine::Material>& material) {
  // Either the beam or the stubs are inactive and would otherwise miss the material.
  for (auto* renderer : Owner().GetAllBelow<engine::Renderable>(engine::Reach::InactiveToo))
    renderer->SetSharedMaterial(material);
}

void RemoteUserPointer::SetTransform(bool transmit, engine::Vec3 position, engine::Vec3 rotation, float length) {
  pose_.SetTarget(position, rotation);
  // A hidden pointer starts at the new pose instead of gliding in from its last one. The test must
  // precede SetActive, which overwrites the state it reads.
  if (!Owner().IsActive()) pose_.Jump(Owner());
  Owner().SetActive(transmit);
  StretchLaser(*beam_, *cursor_, length);
}

}  // namespace brindlow
