/*
 * Flattens the model's tree once into a depth-first list and works out each stage as a plan with
 * one entry per node before it touches the scene. ShowStage plans, hides, resets poses, moves
 * parts and then shows; ShowHome and ShowAll apply a default plan, where everything is active and
 * without a look. Plans and instances_ hold indices into nodes_, so that list must not change
 * after construction. The applying steps pause between objects and skip those that are gone by
 * then.
 */
#include "experiences/snapshots/StagedModel.h"

#include "engine/core/Layers.h"
#include "model/tree/MeshNodeViewModel.h"
#include "shell/ApplicationManager.h"

namespace brindlow {

using engine::Quat;
using engine::SceneObject;
using engine::Task;
using engine::TimeSlice;

namespace {

// Short, as renderer and physics need several times as long again for the changes of a slice.
constexpr double kSliceMilliseconds = 2;

}  // namespace

StagedModel::StagedModel(SceneObject& root, std::shared_ptr<engine::Material> transparentMaterial)
    : transparent_(MaterialOverride::Stage::SeeThrough, std::move(transparentMaterial)) {
  AddNodes(root, 0);
}

void StagedModel::AddNodes(SceneObject& object, size_t parent) {
  // Kept as an index, since the recursion below grows nodes_ and would invalidate a reference. A
  // node at 3 with two leaves gets them at 4 and 5 and an end of 6, so [3, 6) is its whole
  // subtree.
  const size_t index = nodes_.size();
  // The root never counts as a part, whatever components it has. So it can't be looked up, moved
  // or planned inactive.
  const auto* part = index > 0 ? object.Get<MeshNodeViewModel>() : nullptr;
  nodes_.push_back({.object = &object,
                    .renderer = object.Get<engine::Renderable>(),
                    .parent = parent,
                    .isPart = part != nullptr,
                    .pose = {object.LocalPosition(), object.LocalRotation()},
                    .scale = object.LocalScale()});
  // If two parts share a name, emplace keeps the first one in tree order.
  if (part) instances_.emplace(part->InstanceName(), index);
  for (SceneObject* child : object.Children()) AddNodes(*child, index);
  nodes_[index].end = nodes_.size();
}

// Takes the name as it is, unlike FindNode, so callers must pass one that
// PrepareNameForInstanceLookup has prepared.
SceneObject* StagedModel::FindPart(const std::string& instancePath) const {
  const auto found = instances_.find(instancePath);
  return found == instances_.end() ? nullptr : nodes_[found->second].object.Get();
}

std::optional<size_t> StagedModel::FindNode(const SnapshotInstance& instance) const {
  const auto found = instances_.find(SnapshotData::PrepareNameForInstanceLookup(instance.name));
  return found == instances_.end() ? std::nullopt : std::optional(found->second);
}

// Changes ---------------------------------------------------------------------------------------------

Task<> StagedModel::ShowStage(const SnapshotEntry* stage) {
  TimeSlice slice(kSliceMilliseconds);
  // The stage decides anew what shows, so a later SetAllHidden(false) must not bring back children
  // hidden before it.
  hidden_.clear();
  Plan plan(nodes_.size());
  // Parts start hidden until an instance needs them. Meshes start active, because an inactive part
  // above already keeps them from being seen.
  for (size_t i = 0; i < nodes_.size(); ++i) plan[i].isActive = !nodes_[i].isPart;
  std::vector<Move> moves;
  for (const SnapshotInstance& instance : stage->instances) {
    co_await slice;
    const std::optional<size_t> part = FindNode(instance);
    if (!part) continue;
    PlanShown(plan, *part);
    PlanLook(plan, *part, instance);
    // Only noted here, as ResetPoses would undo a move made now. The pointer leads into the stage.
    if (!instance.orientation.empty() || !instance.translation.empty()) moves.push_back({*part, &instance});
  }
  // After all instances, so that the transparent look replaces a material planned for the same
  // part.
  for (const SnapshotInstance& instance : stage->transparentInstances) {
    co_await slice;
    if (const std::optional<size_t> part = FindNode(instance)) PlanTransparent(plan, *part);
  }

  // This order keeps the work out of sight: what leaves is gone before poses jump back, and what
  // is new appears only once it is in place.
  co_await Hide(&plan, &slice);
  co_await ResetPoses(&slice);
  for (const Move& move : moves) {
    Apply(move);
    co_await slice;
  }
  co_await Show(&plan, &slice);
}

Task<> StagedModel::ShowHome() {
  TimeSlice slice(kSliceMilliseconds);
  // No Hide is needed, because nothing in a default plan is inactive.
  const Plan plan(nodes_.size());
  co_await ResetPoses(&slice);
  co_await Show(&plan, &slice);
}

Task<> StagedModel::ShowAll() {
  TimeSlice slice(kSliceMilliseconds);
  const Plan plan(nodes_.size());
  co_await Show(&plan, &slice);
}

void StagedModel::SetAllHidden(bool isHidden) {
  if (!Root()) return;
  // Only children that are active now are noted, so those that the stage had hidden stay hidden
  // afterwards. A second call with true finds none active and leaves the list as it was.
  if (isHidden) {
    for (SceneObject* child : Root()->Children())
      if (child->IsActive()) hidden_.emplace_back(child);
  }
  for (SceneObject* child : hidden_)
    if (child) child->SetActive(!isHidden);
  if (!isHidden) hidden_.clear();
}

// Planning --------------------------------------------------------------------------------------------

void StagedModel::PlanShown(Plan& plan, size_t part) const {
  // Opens the assemblies above, or the part would stay unseen. The walk ends at the root at the
  // latest, which starts active.
  for (size_t above = nodes_[part].parent; !plan[above].isActive; above = nodes_[above].parent)
    plan[above].isActive = true;
  for (size_t i = part; i < nodes_[part].end; ++i) plan[i].isActive = true;
}

void StagedModel::PlanLook(Plan& plan, size_t part, const SnapshotInstance& instance) {
  // Without a material the look is null, which clears one that an earlier instance planned for an
  // assembly above. If a material is given but yields no override, the planned look stays.
  MaterialOverride* look = instance.material ? materials_.OverrideFor(instance) : nullptr;
  if (instance.material && !look) return;
  for (size_t i = part; i < nodes_[part].end;) {
    const Node& node = nodes_[i];
    const bool isForeign = look && node.renderer && node.object->Layer() != engine::kCadModelLayer;
    if (!isForeign) plan[i].look = look;
    // A foreign node is skipped with all that is below it: one at 5 with an end of 8 leads on to
    // 8. Clearing a look reaches these nodes too.
    i = isForeign ? node.end : i + 1;
  }
}

// Activates nothing: a part that no instance shows stays hidden even if it is listed as
// transparent.
void StagedModel::PlanTransparent(Plan& plan, size_t part) {
  const ApplicationManager& hub = ApplicationManager::Instance();
  if (hub.IsSnapshotTransparencyOff()) {
    // Steps over direct children only, as their subtrees vanish with them. For a part at 3 with
    // children [4, 7) and [7, 9), it visits 4 and 7. The part itself stays active.
    for (size_t child = part + 1; child < nodes_[part].end; child = nodes_[child].end) plan[child].isActive = false;
    return;
  }
  const bool hasProxies = hub.IsTransitionMode();  // the boxes of room transition lie on the default layer
  for (size_t i = part; i < nodes_[part].end; ++i)
    if (nodes_[i].renderer && !(hasProxies && nodes_[i].object->Layer() == engine::kDefaultLayer))
      plan[i].look = &transparent_;
}

// Applying --------------------------------------------------------------------------------------------

// From the leaves up, while Show goes from the root down: no single call then switches a whole assembly.
Task<> StagedModel::Hide(const Plan* plan, TimeSlice* slice) {
  // With four nodes this visits 3, 2 and 1, but never the root at 0.
  for (size_t i = nodes_.size(); i-- > 1;) {
    SceneObject* object = nodes_[i].object;
    if ((*plan)[i].isActive || !object || !object->IsActive()) continue;
    object->SetActive(false);
    co_await *slice;
  }
}

Task<> StagedModel::ResetPoses(TimeSlice* slice) {
  for (const Node& node : nodes_) {
    SceneObject* parent = nodes_[node.parent].object;
    if (!node.isPart || !node.object || !parent) continue;
    // A part that was moved elsewhere in the tree returns to its parent first, since the stored
    // pose and scale are relative to that one.
    if (node.object->Parent() != parent) node.object->SetParent(parent, engine::KeepPose::Local);
    node.object->SetLocalPose(node.pose.position, node.pose.rotation);
    node.object->SetLocalScale(node.scale);
    co_await *slice;
  }
}

// The file's turn and offset are along the model's axes, and the turn is about the model's origin.
void StagedModel::Apply(const Move& move) {
  // Works on the present world pose, so a part's move comes on top of one already made by an
  // assembly above it. The offset is added after the turn and isn't turned by it. An offset of 250
  // at a world scale of 0.5 gives 250 * 0.001 * 0.5 = 0.125.
  constexpr float kMillimetre = 0.001f;
  SceneObject* part = nodes_[move.node].object;
  if (!part || !Root()) return;
  const engine::Vec3 origin = Root()->Position();
  const Quat axes = Root()->Rotation();
  if (!move.instance->orientation.empty()) {
    // Goes from world to model axes, turns there and goes back. Without this, a turned model would
    // have its parts turned about the world's axes.
    const Quat turn = axes * move.instance->Orientation() * glm::inverse(axes);
    part->SetPose(origin + turn * (part->Position() - origin), turn * part->Rotation());
  }
  if (!move.instance->translation.empty())
    part->SetPosition(part->Position() + axes * move.instance->Translation() * kMillimetre * part->WorldScale().x);
}

Task<> StagedModel::Show(const Plan* plan, TimeSlice* slice) {
  for (size_t i = 0; i < nodes_.size(); ++i) {
    Node& node = nodes_[i];
    const Wanted& wanted = (*plan)[i];
    // The look changes before the object is activated, so a part doesn't appear in its former
    // material. There is no pause between the swap and the note in node.look, so a stopped change
    // leaves that note correct.
    if (node.renderer && node.look != wanted.look) {
      if (node.look) node.look->Remove(*node.renderer);
      if (wanted.look) wanted.look->Apply(*node.renderer);
      node.look = wanted.look;
    }
    if (node.object && wanted.isActive) node.object->SetActive(true);
    co_await *slice;
  }
}

}  // namespace brindlow
