/*
 * Ties a scene object to its node in the assembly, and handles gaze and taps, bounds, the label's
 * place and the scaling of the model. The node is looked up on first need through the assembly,
 * which has to be set before. Bounds are handed in, copied from another component or measured from
 * what is drawn, and FitBoundingBox derives a scale from them. The scaling methods act on the
 * parent given to SetParent.
 */
#include "model/tree/MeshNodeViewModel.h"

#include "engine/core/Log.h"
#include "engine/math/Math.h"
#include "engine/render/Camera.h"
#include "engine/render/MeshRenderer.h"
#include "model/builder/NodeBounds.h"
#include "model/ModelLayers.h"
#include "model/tree/CADAssembly.h"
#include "shell/ApplicationManager.h"
#include "shell/ExperienceState.h"
#include "web/records/CADFile.h"

namespace brindlow {

using engine::Bounds;
using engine::Reach;
using engine::Renderable;
using engine::SceneObject;
using engine::Vec3;

namespace {

constexpr double kScaleSeconds = 0.5;

Bounds Scaled(const Bounds& box, float factor) {
  return Bounds::Around(box.Centre(), box.Size() * factor);
}

// Of what is drawn at and below the object. Empty when there is nothing.
Bounds BoundsBelow(const SceneObject& object, bool onlyModels) {
  Bounds all;
  object.EachBelow<Renderable>(Reach::ActiveOnly, [&](Renderable* renderer) {
    const Bounds box = renderer->WorldBounds();
    // A box of no size is left out, since growing by it would still stretch the total to that
    // point.
    if (!onlyModels || (IsModelLayer(renderer->Owner().Layer()) && !engine::AreEqual(box.Size(), Vec3(0))))
      all.Grow(box);
    return false;
  });
  return all;
}

}  // namespace

MeshNodeViewModel* MeshNodeViewModel::OfMesh(const SceneObject& mesh) {
  return mesh.Get<engine::MeshRenderer>() && mesh.Parent() ? mesh.Parent()->Get<MeshNodeViewModel>() : nullptr;
}

// Names and structure -----------------------------------------------------------------------------

std::vector<int> MeshNodeViewModel::NodeRef() const {
  return node_ ? node_->NodeRef() : std::vector<int>();
}

// The first assembly stays; a second is logged and ignored.
void MeshNodeViewModel::SetAssembly(CADAssembly* assembly) {
  if (assembly_)
    engine::Log::Error("Did you mean to do this?");
  else
    assembly_ = assembly;
}

CADNode* MeshNodeViewModel::AssemblyNode() {
  // SetNodeVM points the node at this component and hands the node back through SetAssemblyNode.
  if (!node_ && assembly_ && !isManikin_)
    if (CADNode* node = assembly_->GetNode(&Owner())) node->SetNodeVM(*this);
  return node_;
}

std::string MeshNodeViewModel::Name() const {
  return node_ ? node_->CADName() : Owner().Name();
}

std::string MeshNodeViewModel::GetName() const {
  return Owner().Name();
}

OutlineExt* MeshNodeViewModel::Outline() {
  // A part shares the outline of its node, so asking either gives the same one. A manikin isn't
  // looked up in the assembly and keeps its own.
  if (!isManikin_) return AssemblyNode() ? node_->Outline() : nullptr;
  if (!outline_) outline_ = OutlineExt::AddSwitchedOff(Owner());
  return outline_;
}

bool MeshNodeViewModel::IsRendererLeafNode() const {
  return Owner().Get<Renderable>() != nullptr;
}

int MeshNodeViewModel::TreeLevel() const {
  if (treeLevel_ < 0) engine::Log::Error("{}: Tree level has not been set!", Owner().Name());
  return std::max(treeLevel_, 0);
}

int MeshNodeViewModel::GetLevel(const SceneObject& top) {
  // The first answer is kept, whatever `top` a later call names. The top itself is 0 and a child
  // of its child 2.
  if (treeLevel_ >= 0) return treeLevel_;
  treeLevel_ = 0;
  for (const SceneObject* object = &Owner(); object && object != &top; object = object->Parent()) ++treeLevel_;
  return treeLevel_;
}

void MeshNodeViewModel::OnGazeEnter(IGazeRay* ray) {
  ApplicationManager::Instance().ModelGazeEnter(this, ray);
}

void MeshNodeViewModel::OnGazeExit(IGazeRay* ray) {
  ApplicationManager::Instance().ModelGazeExit(ray);
}

void MeshNodeViewModel::OnSelect(IGazeRay*) {
  if (Owner().ChildCount() > 0) ApplicationManager::Instance().ModelTap(this);
}

// Visibility ----------------------------------------------------------------------------------

void MeshNodeViewModel::SetHiddenState(bool isHidden, bool recursively) {
  isHidden_ = isHidden;
  if (!recursively) return;
  Owner().EachBelow<MeshNodeViewModel>(Reach::ActiveOnly, [=](MeshNodeViewModel* node) {
    node->isHidden_ = isHidden;
    return false;
  });
}

// Size ----------------------------------------------------------------------------------------

void MeshNodeViewModel::SetBounds(const BoundsData& bounds) {
  meshBounds_ = bounds.meshBounds;
  rendererBounds_ = bounds.rendererBounds;
  centreR_ = bounds.centre;
  globalScale_ = bounds.scale;
}

void MeshNodeViewModel::RecalculateBounds() {
  boundsRecalculated_ = true;
  Bounds box;
  if (const auto* renderer = Owner().Get<Renderable>()) {
    // A world box lies along the world's axes and grows when the mesh is turned: a unit square at
    // 45 degrees measures about 1.41 across. So the turn is taken off for the measurement and then
    // put back.
    const engine::Quat turn = Owner().LocalRotation();
    Owner().SetRotation(engine::kNoRotation);
    box = renderer->WorldBounds();
    Owner().SetLocalRotation(turn);
  } else {
    box = BoundsBelow(Owner(), true);
  }
  if (box.IsEmpty() || engine::AreEqual(box.Size(), Vec3(0))) return;
  // Brings the size back to a scale of 1, going by x alone: 0.5 at scale 0.1 becomes 5. The centre
  // stays as measured.
  meshBounds_ = rendererBounds_ = Scaled(box, 1 / Owner().WorldScale().x);
}

void MeshNodeViewModel::SelfGenerateBounds() {
  isManikin_ = true;
  const float toFullSize = ExperienceState::Instance().IsTableTop() ? 10 : 1;
  const Bounds box = BoundsBelow(Owner(), false);
  meshBounds_ = rendererBounds_ = box.IsEmpty() ? Bounds{Vec3(0), Vec3(0)} : Scaled(box, toFullSize);
}

void MeshNodeViewModel::Clone(const MeshNodeViewModel& source, float scale) {
  centreR_ = source.centreR_;
  viewRotation_ = source.viewRotation_;
  instanceName_ = source.instanceName_;
  // Scaled together with the bounds, so that FitBoundingBox gets the same diameter: 4 / 2 is 2,
  // and at half scale 2 / 1 is 2 as well.
  globalScale_ = source.globalScale_ * scale;
  meshBounds_ = {source.meshBounds_.min * scale, source.meshBounds_.max * scale};
  rendererBounds_ = {source.rendererBounds_.min * scale, source.rendererBounds_.max * scale};
  assembly_ = source.assembly_;
}

Vec3 MeshNodeViewModel::LabelPoint() {
  // Searched once and kept in local coordinates, so the point follows the object when it moves.
  if (!labelPoint_) labelPoint_ = Owner().ToLocal(FindLabelPoint());
  return Owner().ToWorld(*labelPoint_);
}

// Looks at about ten vertices of each mesh.
Vec3 MeshNodeViewModel::FindLabelPoint() const {
  const engine::Camera* camera = engine::Camera::Main();
  const Vec3 viewer = camera ? camera->Owner().Position() : Vec3(0);
  Vec3 best = Owner().Position();
  float nearest = std::numeric_limits<float>::max();
  Owner().EachBelow<engine::MeshRenderer>(Reach::ActiveOnly, [&](engine::MeshRenderer* renderer) {
    if (!IsModelLayer(renderer->Owner().Layer()) || !renderer->Mesh()) return false;
    const Vec3 localViewer = renderer->Owner().ToLocal(viewer);
    const auto vertices = renderer->Mesh()->Vertices();
    // 234 vertices give a step of 23, so 11 of them are looked at. The lower limit of 1 is for
    // small meshes: with 4 vertices the quotient rounds to 0, and the loop would never end.
    const auto step = static_cast<size_t>(std::max(engine::RoundToInt(static_cast<double>(vertices.size()) / 10), 1));
    for (size_t i = 0; i < vertices.size(); i += step) {
      const Vec3 away = vertices[i].position - localViewer;
      if (glm::dot(away, away) >= nearest) continue;
      nearest = glm::dot(away, away);
      best = renderer->Owner().ToWorld(vertices[i].position);
    }
    return false;
  });
  return best;
}

// Place ---------------------------------------------------------------------------------------

void MeshNodeViewModel::SetParent(SceneObject* parent, bool isWorldSpace) {
  // Read before the parent changes, as the world scale depends on it.
  const Vec3 worldScale = Owner().WorldScale();
  Owner().SetParent(parent, isWorldSpace ? engine::KeepPose::World : engine::KeepPose::Local);
  if (!isWorldSpace) Owner().SetLocalScale(worldScale);
  parent_ = parent;
  initialScale_ = Owner().LocalScale();
}

void MeshNodeViewModel::FitBoundingBox(bool animate) {
  const Bounds& box = meshBounds_.Extents().x > 0 ? meshBounds_ : rendererBounds_;
  const float diameter = glm::length(box.Size()) / globalScale_;
  // Written so that NaN, which 0 / 0 gives, is turned down too.
  if (!(diameter > 0) || !parent_) return;
  // Makes the diagonal 1 in size: a diameter of 5 at a local scale of 2 gives the parent 0.1, and
  // 5 * 2 * 0.1 is 1.
  targetScale_ = 1.0f / (diameter * Owner().LocalScale());
  if (animate && parent_->IsActiveInHierarchy())
    StartRoutine(AnimateScale(parent_->LocalScale()));
  else
    parent_->SetLocalScale(targetScale_);
}

void MeshNodeViewModel::FullScale() {
  const auto& file = ApplicationManager::Instance().CurrentBaseCADFile();
  targetScale_ = Vec3(file ? file->UnitScale : 1);
  if (parent_) parent_->SetLocalScale(targetScale_);
}

void MeshNodeViewModel::FitToOriginalScale(float boxScale) {
  if (!parent_) return;
  targetScale_ = Vec3(boxScale);
  if (!engine::AreEqual(parent_->LocalScale(), targetScale_)) StartRoutine(AnimateScale(parent_->LocalScale()));
}

engine::Routine MeshNodeViewModel::AnimateScale(Vec3 from) {
  const double start = engine::Clock::Now();
  for (double done = 0; done < 1;) {
    co_await engine::NextFrame();
    if (!parent_) co_return;
    done = (engine::Clock::Now() - start) / kScaleSeconds;
    // The target is read anew in each frame, so one set meanwhile is still reached. The last step
    // writes it exactly instead of a blended value.
    parent_->SetLocalScale(done < 1 ? engine::Slerp(from, targetScale_, static_cast<float>(done)) : targetScale_);
  }
}

}  // namespace brindlow
