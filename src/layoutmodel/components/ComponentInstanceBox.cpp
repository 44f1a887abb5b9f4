// The bounding box of a component: a unit cube, its child, scaled to enclose the model and shown on request.
#include "engine/core/World.h"
#include "engine/math/Math.h"
#include "engine/render/MeshRenderer.h"
#include "engine/render/MeshShapes.h"
#include "layoutmodel/components/ComponentInstance.h"
#include "model/ModelLayers.h"
#include "model/tree/MeshNodeViewModel.h"
#include "shell/ExperienceState.h"

namespace brindlow {

using engine::Quat;
using engine::SceneObject;
using engine::Vec3;

namespace {

// The size test needs zero on every axis, so a flat size such as (2, 0, 1) doesn't meet it.
bool HasNoSize(const engine::Bounds& box) {
  return box.IsEmpty() || engine::AreEqual(box.Size(), Vec3(0));
}

// The box around what is drawn at and below the object, in the frame that `toFrame` leads to from the world. The
// meshes of models count; only where there are none, as in a figure, does everything else.
engine::Bounds MeasureRenderers(const SceneObject& object, const engine::Mat4& toFrame) {
  // Both groups are filled in one walk, and the choice between them is made at the end, when it is
  // known whether a model's mesh was found.
  engine::Bounds models, others;
  object.EachBelow<engine::Renderable>(engine::Reach::ActiveOnly, [&](engine::Renderable* renderer) {
    const engine::Bounds own = renderer->LocalBounds();
    // The box hangs below the component it measures. Once shown it would be measured too, and its
    // margin would be added again at each new fit.
    if (!own.IsEmpty() && renderer->Owner().Name() != ComponentInstance::BOX_NAME)
      (IsModelLayer(renderer->Owner().Layer()) ? models : others)
          .Grow(engine::Transformed(own, toFrame * renderer->Owner().LocalToWorld()));
    return false;
  });
  return models.IsEmpty() ? others : models;
}

}  // namespace

void ComponentInstance::BuildCustomBounds() {
  // The box is made once and stays inactive until ShowBoundingBox, so repeated calls cost nothing.
  if (box_) return;
  box_ = engine::World::Get().CreateInactive(std::string(BOX_NAME), &Owner());
  auto* renderer = box_->Add<engine::MeshRenderer>();
  renderer->SetMesh(engine::shapes::SharedBox());
  renderer->SetCastsShadows(false);
}

// BuildBounds returns early without a node, or when the bounds are built, and may then leave no
// box. The second call makes sure that there is one to dereference.
SceneObject& ComponentInstance::EnsureBox() {
  if (!box_) BuildBounds(false);
  BuildCustomBounds();
  return *box_;
}

void ComponentInstance::BuildBounds(bool overrideBounds) {
  MeshNodeViewModel* node = MeshNodeVM();
  if (!node || (boundsBuilt_ && !overrideBounds)) return;
  // The box must exist before FitBoxToRenderers runs: that calls EnsureBox, which would otherwise
  // come back here while boundsBuilt_ is still false, without end.
  BuildCustomBounds();
  box_->SetActive(false);
  if (HasNoSize(node->RendererBounds())) {
    node->SelfGenerateBounds();
    // FitBoxToRenderers leaves the box alone when nothing is drawn, so the zero set here is what
    // bounds_ then reads back.
    box_->SetLocalScale(Vec3(0));
    FitBoxToRenderers(engine::kNoRotation, 0);
    bounds_ = box_->LocalScale();
  } else {
    // bounds_ stays without the margin and only the box gets it. A size of (2, 1, 1) at a node
    // scale of 0.5 gives bounds_ of (1, 0.5, 0.5); for scenery the scale isn't applied.
    bounds_ = node->RendererBounds().Size() * (Scenery() ? 1 : node->Owner().LocalScale().x);
    box_->SetLocalPosition(overrideBounds ? node->RendererBounds().Centre() : Vec3(0));
    box_->SetLocalScale(bounds_ + kBoxMargin);
  }
  originalBounds_ = bounds_;
  originalBoundsCentreOffset_ = node->CentreR();
  boundsBuilt_ = true;
}

// Measures the renderers, because a node's stored bounds are those of the loaded model and ignore later moves and
// turns.
void ComponentInstance::FitBoxToRenderers(Quat boxRotation, float margin) {
  SceneObject& box = EnsureBox();
  // Leads from the world to the component's frame and then undoes the box's rotation, so that the
  // measured bounds line up with the axes of the box.
  const engine::Mat4 toBox = glm::mat4_cast(glm::inverse(boxRotation)) * Owner().WorldToLocal();
  const engine::Bounds measured = MeasureRenderers(Owner(), toBox);
  if (measured.IsEmpty()) return;
  // The centre was measured in the turned frame and has to be turned back. With a half turn about
  // the up axis, a measured centre of (1, 0, 0) becomes the local position (-1, 0, 0).
  box.SetLocalPose(boxRotation * measured.Centre(), boxRotation);
  // The margin is added once to each axis, so half of it lies on either side.
  box.SetLocalScale(measured.Size() + margin);
}

void ComponentInstance::RecalculateBounds() {
  MeshNodeViewModel* node = MeshNodeVM();
  if (!node) return;
  const bool isUnmeasured = HasNoSize(node->RendererBounds());
  if (isUnmeasured) node->SelfGenerateBounds();
  // A single mesh keeps its own axes; the box of an assembly follows the world's.
  const bool isOwnAxes = isUnmeasured || Owner().Get<engine::Renderable>();
  // The inverse of the component's rotation, used as the box's local rotation, cancels it out,
  // which leaves the box unturned in the world.
  FitBoxToRenderers(isOwnAxes ? engine::kNoRotation : glm::inverse(Owner().Rotation()), isUnmeasured ? 0 : kBoxMargin);
  // Read back from the box, so a margin given to the fit is included here. FitBoxToRenderers has
  // made sure that box_ exists.
  bounds_ = box_->LocalScale();
  originalBoundsCentreOffset_ = isOwnAxes ? box_->LocalPosition() : node->CentreR();
  boundsBuilt_ = true;
}

void ComponentInstance::SetBoundingBoxCentre(Vec3 position, float scale) {
  SceneObject& box = EnsureBox();
  // The size is divided by the scale: 4 becomes 2 for a scale of 2. Zero leaves the size as it is.
  if (scale != 0) box.SetLocalScale(box.LocalScale() / scale);
  box.SetLocalPosition(position);
}

void ComponentInstance::SetBoundingBoxRotation(Quat rotation) {
  SceneObject& box = EnsureBox();
  // The centre swings about the component's origin along with the turn, starting from where it
  // lies now.
  box.SetLocalPose(rotation * box.LocalPosition(), rotation);
}

void ComponentInstance::SetBoundingBoxGlobalPosition(Vec3 position) {
  EnsureBox().SetPosition(position);
}

void ComponentInstance::SetBoundingBoxGlobalRotation(Quat rotation) {
  EnsureBox().SetRotation(rotation);
}

// The centre is in world space, but the scale is local to the component and becomes bounds_
// unchanged.
void ComponentInstance::SetBoundingBox(Vec3 worldCentre, Vec3 scale) {
  EnsureBox().SetPosition(worldCentre);
  box_->SetLocalScale(scale);
  bounds_ = scale;
}

void ComponentInstance::SetBoundingBox(const engine::Bounds& overrideBounds) {
  const float scale = MeshNodeVM() ? MeshNodeVM()->Owner().LocalScale().x : 1;
  SetBoundingBox(overrideBounds.Centre(), overrideBounds.Size() / scale);
  box_->SetRotation(engine::kNoRotation);
}

void ComponentInstance::ShowBoundingBox(std::shared_ptr<engine::Material> boxMaterial) {
  const ExperienceState& experience = ExperienceState::Instance();
  // While a guide runs, guidesLayoutModel_ keeps the box hidden for everybody, guidesLockOn_ only
  // outside author mode.
  if (experience.IsGuideRunning() && (guidesLayoutModel_ || (guidesLockOn_ && !experience.IsAuthorMode()))) return;
  if (!box_) return;
  box_->Get<engine::MeshRenderer>()->SetSharedMaterial(std::move(boxMaterial));
  box_->SetActive(true);
}

void ComponentInstance::HideBoundingBox() {
  if (box_) box_->SetActive(false);
}

// Takes a point of the unit cube, whose sides lie at -0.5 and 0.5. Without a box, every point
// falls on the component's position, and so do the centres and corners derived from it.
Vec3 ComponentInstance::BoxToWorld(Vec3 point) const {
  return box_ ? box_->ToWorld(point) : Owner().Position();
}

Vec3 ComponentInstance::BoxCentre() const {
  return box_ ? box_->LocalPosition() : Vec3(0);
}

Vec3 ComponentInstance::WorldCentre() const {
  return BoxToWorld(Vec3(0));
}

Vec3 ComponentInstance::WorldBottomLeftCorner() const {
  return BoxToWorld(Vec3(-0.5f));
}

engine::Bounds ComponentInstance::BoundingBoxMeshBounds() const {
  return box_ ? box_->Get<engine::MeshRenderer>()->WorldBounds() : engine::Bounds::Around(WorldCentre(), Vec3(0));
}

Vec3 ComponentInstance::GetLowerCentre() const {
  // Starts with one face and compares the other five by their height in the world, so the result
  // also holds for a box that is turned or lies on its side.
  Vec3 lowest = BoxToWorld(engine::kRight / 2.0f);
  for (const Vec3 face : {engine::kUp, engine::kForward, -engine::kRight, -engine::kUp, -engine::kForward})
    if (const Vec3 centre = BoxToWorld(face / 2.0f); centre.y < lowest.y) lowest = centre;
  // Lifted slightly, so that the point lies just above the face and not in it.
  return lowest + Vec3(0, 0.001f, 0);
}

}  // namespace brindlow
