/*
 * Turns a set of reason bits into the enabled state of a mesh's renderer and collider. Set changes
 * the bits, adds the component with the first reason and destroys it with the last. Follow derives
 * both states anew from the bits, the states found at first and the see-through style.
 */
#include "model/MeshVisibility.h"

#include "engine/core/World.h"
#include "engine/data/Fields.h"
#include "engine/physics/Collider.h"
#include "engine/render/Renderable.h"
#include "model/ModelMaterials.h"

namespace brindlow {

using engine::Renderable;
using engine::SceneObject;

// isOriginal_ is left out, so a copy made from these fields has it false and OnWake can tell.
COMPONENT(MeshVisibility, FIELD(reasons_), FIELD(isDrawn_), FIELD(isMet_))

namespace {

constexpr int kHidesNearby = MeshVisibility::Person | MeshVisibility::GuideStep | MeshVisibility::Scenery;
constexpr int kStopsDrawing = kHidesNearby | MeshVisibility::Room | MeshVisibility::Unused;
constexpr int kLetsRaysPass =
    MeshVisibility::Person | MeshVisibility::GuideStep | MeshVisibility::Animation | MeshVisibility::Carried;

}  // namespace

void MeshVisibility::Set(SceneObject& mesh, Reason reason, bool isHidden) {
  auto* visibility = mesh.Get<MeshVisibility>();
  if (!visibility) {
    if (!isHidden) return;
    const auto* renderer = mesh.Get<Renderable>();
    const auto* collider = mesh.Get<engine::Collider>();
    visibility = mesh.Add<MeshVisibility>();
    // The state before any reason is kept, so a renderer that was off stays off once all reasons
    // are gone.
    visibility->isDrawn_ = !renderer || renderer->IsEnabled();
    visibility->isMet_ = !collider || collider->IsEnabled();
  }
  if (!std::exchange(visibility->isOriginal_, true)) visibility->reasons_ = 0;
  const int before = visibility->reasons_, reasons = isHidden ? before | reason : before & ~reason;
  if (reasons == before) return;
  visibility->reasons_ = reasons;
  visibility->Follow();
  // Follow has put the mesh back by now; visibility must not be used after this.
  if (reasons == 0) mesh.World().DestroyNow(visibility);
  // Only a change between none and some of these reasons is told: Room to Room with Person (4 to
  // 5) is, Person to Person with GuideStep (1 to 3) is not.
  if (!(before & kHidesNearby) == !(reasons & kHidesNearby)) return;
  if (auto* standIn = mesh.Get<IMeshStandIn>()) standIn->OnDrawnNearbyChanged();
}

bool MeshVisibility::IsHidden(const SceneObject& mesh, Reason reason) {
  const auto* visibility = mesh.Get<MeshVisibility>();
  return visibility && (visibility->reasons_ & reason);
}

bool MeshVisibility::IsDrawnNearby(const SceneObject& mesh) {
  return !IsHidden(mesh, static_cast<Reason>(kHidesNearby));
}

void MeshVisibility::Expose(SceneObject& mesh, int despiteReasons) {
  auto* visibility = mesh.Get<MeshVisibility>();
  if (!visibility) return;
  visibility->exposedDespite_ = despiteReasons;
  visibility->Follow();
}

void MeshVisibility::UpdateStyle(SceneObject& mesh) {
  if (auto* visibility = mesh.Get<MeshVisibility>()) visibility->Follow();
}

void MeshVisibility::Follow() {
  const int counting = reasons_ & ~exposedDespite_;
  const bool isClear = isSeeThrough_ && (counting & Person);
  if (auto* renderer = Owner().Get<Renderable>()) {
    // With see-through on, Person alone (1) keeps the mesh drawn, while Person with Room (5) still
    // turns it off through the 4.
    renderer->SetEnabled(isDrawn_ && !(counting & (isClear ? kStopsDrawing & ~Person : kStopsDrawing)));
    if (isClear && !seeThrough_) {
      seeThrough_ = std::make_unique<MaterialOverride>(MaterialOverride::Stage::SeeThrough,
                                                       ModelMaterials::Current().TransparentMaterial);
      seeThrough_->Apply(*renderer);
    }
  }
  if (!isClear) seeThrough_ = nullptr;
  // Takes reasons_ and not counting, so a mesh exposed for a picture still lets rays pass.
  if (auto* collider = Owner().Get<engine::Collider>()) collider->SetEnabled(isMet_ && !(reasons_ & kLetsRaysPass));
}

// What hides a mesh doesn't know of its copy, and so could never show it again.
void MeshVisibility::OnWake() {
  if (isOriginal_ || reasons_ == 0) return;
  reasons_ = 0;
  Follow();
}

}  // namespace brindlow
