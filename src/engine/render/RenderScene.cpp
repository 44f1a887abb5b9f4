/*
 * Turns instances, each a mesh with materials at a place, into draws, gathered in groups that
 * share a DrawKey and have arrays for culling beside them. Setters write places, spheres and
 * layers at once, while a new mesh, material list or mirroring only lists the instance as stale;
 * UpdateDraws later takes in the material news and rebuilds the stale ones. Objects, meshes,
 * instances and items are linked by indices, with kNone as the end, so the links stay valid when
 * the arrays move. Changed objects stay listed until ForgetChanges.
 */
#include "engine/render/RenderScene.h"

#include "engine/core/SceneObject.h"
#include "engine/render/Material.h"
#include "engine/render/Mesh.h"

namespace engine {

RenderScene& RenderScene::Get() {
  static auto* scene = new RenderScene;  // never destroyed: assets held by static objects end after it
  return *scene;
}

// Instances -------------------------------------------------------------------------------------

uint32_t RenderScene::AddInstance() {
  if (instances_.capacity() == 0) {  // address space only; growing by copying would cost a frame
    constexpr size_t kUsualMost = 1 << 17;
    instances_.reserve(kUsualMost);
    objects_.reserve(kUsualMost);
    firstOfObject_.reserve(4 * kUsualMost);
    meshStates_.reserve(kUsualMost);
  }
  uint32_t index;
  if (freeInstances_.empty()) {
    index = static_cast<uint32_t>(instances_.size());
    instances_.emplace_back();
    objects_.emplace_back();
  } else {
    index = freeInstances_.back();
    freeInstances_.pop_back();
    // Without these flags the Mark methods would list the index a second time.
    const bool isLookStale = instances_[index].isLookStale, isPlaceChanged = instances_[index].isPlaceChanged;
    instances_[index] = {};
    instances_[index].isLookStale = isLookStale;  // still listed
    instances_[index].isPlaceChanged = isPlaceChanged;
    objects_[index] = {};
  }
  MarkPlaceChanged(index);
  return index;
}

// Takes the instance out of its groups and out of the lists of its mesh and its object. The mesh
// must still exist, as its slot is asked for. The index may stay in staleLooks_; Rebuild then
// finds no mesh and adds nothing.
void RenderScene::RemoveInstance(uint32_t index) {
  Instance& instance = instances_[index];
  RemoveDraws(instance);
  LinkToMesh(index, nullptr);
  instance.materials = nullptr;
  instance.isShown = false;
  carried_.Remove(index);
  if (instance.object != kNone) {
    // `link` points to whatever holds the current index, the head of the list or a neighbour's
    // nextOfObject, so the first entry needs no special case. The instance must be in the list for
    // the loop to end.
    uint32_t* link = &firstOfObject_[instance.object];
    while (*link != index) link = &instances_[*link].nextOfObject;
    *link = instance.nextOfObject;
    instance.object = instance.nextOfObject = kNone;
  }
  freeInstances_.push_back(index);
}

void RenderScene::Follow(uint32_t index, const SceneObject& object, bool inWorldSpace) {
  Instance& instance = instances_[index];
  instance.inWorldSpace = inWorldSpace;
  // Joins the object's list only once; later calls just change inWorldSpace. Instances in world
  // space are listed too, because they still take the object's layer.
  if (instance.object == kNone) {
    instance.object = static_cast<uint32_t>(object.Key());
    if (instance.object >= firstOfObject_.size()) firstOfObject_.resize(instance.object + 1, kNone);
    instance.nextOfObject = firstOfObject_[instance.object];
    firstOfObject_[instance.object] = index;
  }
  if (!inWorldSpace) return;
  // Vertices are already in world space, so the place is the identity and no carrier may move it.
  SetPlace(index, Mat4(1));
  carried_.Remove(index);
}

void RenderScene::ObjectMoved(const SceneObject& object, const Mat4& toWorld) {
  const auto slot = static_cast<uint32_t>(object.Key());
  if (slot >= firstOfObject_.size()) return;
  for (uint32_t index = firstOfObject_[slot]; index != kNone; index = instances_[index].nextOfObject) {
    SetLayer(index, object.Layer());
    if (instances_[index].inWorldSpace) continue;
    SetPlace(index, toWorld);
    carried_.Put(index, object, {});
  }
}

void RenderScene::FollowCarriers() {
  carried_.FollowCarriers([this](uint32_t index, std::monostate, const Mat4& toWorld) { SetPlace(index, toWorld); });
}

// The materials are kept by pointer and read in Rebuild, so the list must live until another one
// is set or the instance is removed.
void RenderScene::SetLook(uint32_t index, const Mesh* mesh, const Materials* materials) {
  LinkToMesh(index, mesh);
  instances_[index].materials = materials;
  MarkLookStale(index);
}

void RenderScene::SetPlace(uint32_t index, const Mat4& toWorld) {
  ObjectData& data = objects_[index];
  // glm stores columns, the record stores rows. The fourth row of such a matrix is 0, 0, 0, 1 and
  // is left out.
  for (int row = 0; row < 3; ++row)
    data.rows[row] = Vec4(toWorld[0][row], toWorld[1][row], toWorld[2][row], toWorld[3][row]);
  MarkPlaceChanged(index);
  // A negative determinant, as from a scale of (-1, 1, 1), turns the triangles' winding round.
  // Such draws belong in another group, so the look must be rebuilt.
  const bool isMirrored = glm::determinant(Mat3(toWorld)) < 0;
  if (instances_[index].isMirrored != isMirrored) MarkLookStale(index);
  instances_[index].isMirrored = isMirrored;
  // Reads the rows written above, and WriteCullData copies its result, so this order matters.
  MeasureSphere(instances_[index], index);
  WriteCullData(instances_[index]);
}

void RenderScene::SetShown(uint32_t index, bool shown) {
  // A hidden instance keeps its draws; WriteCullData just gives them no layers.
  instances_[index].isShown = shown;
  WriteCullData(instances_[index]);
}

void RenderScene::SetLayer(uint32_t index, int layer) {
  if (instances_[index].layer == layer) return;
  instances_[index].layer = static_cast<uint8_t>(layer);
  // The layer must be 0 to 31 to have a bit here.
  objects_[index].layers = 1u << layer;
  MarkPlaceChanged(index);
  WriteCullData(instances_[index]);
}

void RenderScene::SetShadows(uint32_t index, bool casts, bool receives) {
  instances_[index].castsShadows = casts;
  objects_[index].receivesShadows = receives;
  MarkPlaceChanged(index);
  WriteCullData(instances_[index]);
}

void RenderScene::SetMinimumSize(uint32_t index, float fraction) {
  instances_[index].minimumSize = fraction;
  WriteCullData(instances_[index]);
}

void RenderScene::MarkPlaceChanged(uint32_t index) {
  // The flag keeps each index in the list once, however often it changes in a frame.
  if (instances_[index].isPlaceChanged) return;
  instances_[index].isPlaceChanged = true;
  changedObjects_.push_back(index);
}

void RenderScene::MarkLookStale(uint32_t index) {
  if (instances_[index].isLookStale) return;
  instances_[index].isLookStale = true;
  staleLooks_.push_back(index);
}

void RenderScene::MeasureSphere(Instance& instance, uint32_t index) {
  const Vec4* rows = objects_[index].rows;
  const Vec4 centre(instance.meshCentre, 1);
  instance.centre = {glm::dot(rows[0], centre), glm::dot(rows[1], centre), glm::dot(rows[2], centre)};
  float longest = 0;
  for (int axis = 0; axis < 3; ++axis) {
    const Vec3 column(rows[0][axis], rows[1][axis], rows[2][axis]);
    // Compares squared lengths and takes one root at the end. A scale of (2, 1, 1) gives 4, so a
    // mesh radius of 0.5 becomes 1.
    longest = std::max(longest, glm::dot(column, column));
  }
  instance.radius = instance.meshRadius * std::sqrt(longest);
}

void RenderScene::WriteCullData(const Instance& instance) {
  if (instance.firstItem == kNone) return;
  // Without layer bits, no layer mask can match the draw, neither for the picture nor for shadows.
  const uint32_t layers = instance.isShown ? 1u << instance.layer : 0;
  // An instance has one item for each draw, perhaps in several groups, and each has its own copy
  // of these values.
  for (uint32_t item = instance.firstItem; item != kNone; item = items_[item].next) {
    CullData& cull = groups_[items_[item].group].cull;
    const uint32_t i = items_[item].index;
    cull.x[i] = instance.centre.x;
    cull.y[i] = instance.centre.y;
    cull.z[i] = instance.centre.z;
    cull.radius[i] = instance.radius;
    cull.minimumSize[i] = instance.minimumSize;
    cull.layers[i] = layers;
    cull.shadowLayers[i] = instance.castsShadows ? layers : 0;
  }
}

// Meshes ----------------------------------------------------------------------------------------

RenderScene::MeshState& RenderScene::StateOfMesh(uint32_t mesh) {
  // The reference holds only until a higher slot enlarges the array.
  if (mesh >= meshStates_.size()) meshStates_.resize(mesh + 1);
  return meshStates_[mesh];
}

void RenderScene::LinkToMesh(uint32_t index, const Mesh* mesh) {
  Instance& instance = instances_[index];
  if (instance.mesh == mesh) return;
  if (instance.mesh) {
    // Without a previous one, the instance is the head of the mesh's list, so the mesh's state
    // must point past it. The links go both ways so that leaving needs no search.
    if (instance.previousOfMesh == kNone) {
      StateOfMesh(instance.mesh->RenderSlot()).firstInstance = instance.nextOfMesh;
    } else {
      instances_[instance.previousOfMesh].nextOfMesh = instance.nextOfMesh;
    }
    if (instance.nextOfMesh != kNone) instances_[instance.nextOfMesh].previousOfMesh = instance.previousOfMesh;
    instance.previousOfMesh = instance.nextOfMesh = kNone;
  }
  instance.mesh = mesh;
  if (!mesh) return;
  MeshState& state = StateOfMesh(mesh->RenderSlot());
  instance.nextOfMesh = state.firstInstance;
  if (state.firstInstance != kNone) instances_[state.firstInstance].previousOfMesh = index;
  state.firstInstance = index;
}

void RenderScene::MeshChanged(const Mesh& mesh) {
  meshes.Changed(mesh.RenderSlot());
  // The parts and bounds may differ now; Rebuild reads them again.
  for (uint32_t i = StateOfMesh(mesh.RenderSlot()).firstInstance; i != kNone; i = instances_[i].nextOfMesh)
    MarkLookStale(i);
}

void RenderScene::SetMeshPlace(uint32_t mesh, const MeshPlace& place) {
  MeshState& state = StateOfMesh(mesh);
  state.place = place;
  // Draws contain the place's offsets, so they have to be made anew. While the mesh isn't there,
  // Rebuild leaves its instances without draws.
  for (uint32_t i = state.firstInstance; i != kNone; i = instances_[i].nextOfMesh) MarkLookStale(i);
}

// Materials -------------------------------------------------------------------------------------

void RenderScene::TakeMaterialNews() {
  if (materials.Size() > materialStates_.size()) {
    // Half as much again, so that new materials don't enlarge the arrays each time. Both are
    // indexed by slot and must keep the same size.
    materialStates_.resize(materials.Size() * 3 / 2);
    materialData_.resize(materialStates_.size());
  }
  // A later material in this slot mustn't inherit the key and groups.
  const auto onRemoved = [&](uint32_t slot) { materialStates_[slot] = {}; };
  const auto onChanged = [&](uint32_t slot, const Material& material) {
    MaterialState& state = materialStates_[slot];
    materialData_[slot] = DataOf(material);
    changedMaterials_.push_back(slot);
    const DrawKey key = KeyOf(material);
    // With the same key, as after a change of plain values, the draws can stay in their groups.
    if (key == state.key) return;
    // Must be found out before the groups are wiped below.
    const bool isDrawn =
        std::any_of(std::begin(state.groups), std::end(state.groups), [](uint32_t g) { return g != kNone; });
    state.key = key;
    std::fill(std::begin(state.groups), std::end(state.groups), kNone);
    if (isDrawn) regrouped_.push_back(slot);
  };
  materials.TakeNews(onRemoved, onChanged);
  if (!regrouped_.empty()) RegroupDraws(regrouped_);
  regrouped_.clear();
}

// Materials that changed the settings they need: their draws move to other groups.
void RenderScene::RegroupDraws(const std::vector<uint32_t>& changed) {
  std::vector<bool> isChanged(materialStates_.size());
  for (uint32_t material : changed) isChanged[material] = true;
  const size_t groupCount = groups_.size();
  // Collects first and moves afterwards, because moving swaps entries in the arrays walked here
  // and GroupFor may add groups.
  std::vector<uint32_t> moving;
  for (size_t group = 0; group < groupCount; ++group) {
    for (size_t i = 0; i < groups_[group].draws.size(); ++i)
      if (isChanged[groups_[group].draws[i].material]) moving.push_back(groups_[group].items[i]);
  }
  for (uint32_t item : moving) {
    const DrawGroup& from = groups_[items_[item].group];
    // A copy, since TakeFromGroup overwrites its place. `from` isn't used after GroupFor either,
    // which may enlarge groups_.
    const Draw draw = from.draws[items_[item].index];
    const uint32_t to = GroupFor(draw.material, from.key.topology, from.key.isMirrored);
    if (to == items_[item].group) continue;
    TakeFromGroup(item);
    PutInGroup(item, to, draw);
    // PutInGroup leaves the new culling entry unfilled.
    WriteCullData(instances_[draw.instance]);
  }
}

uint32_t RenderScene::GroupFor(uint32_t material, gpu::Topology topology, bool isMirrored) {
  MaterialState& state = materialStates_[material];
  // Each material remembers its group for every topology, plain and mirrored: topology 1 mirrored
  // is place 3. The search below runs only on the first request.
  uint32_t& group = state.groups[static_cast<int>(topology) * 2 + isMirrored];
  if (group != kNone) return group;
  DrawKey key = state.key;
  key.topology = topology;
  key.isMirrored = isMirrored;
  const auto found = std::find_if(groups_.begin(), groups_.end(), [&](const DrawGroup& g) { return g.key == key; });
  // If nothing was found, this is the current count, which is the index that the group added next
  // gets.
  group = static_cast<uint32_t>(found - groups_.begin());
  if (found == groups_.end()) groups_.emplace_back().key = key;
  return group;
}

// Draws -----------------------------------------------------------------------------------------

void RenderScene::PutInGroup(uint32_t item, uint32_t group, const Draw& draw) {
  // draws, items and the culling arrays run in parallel: one index means the same draw in each.
  // The caller has to fill the culling entry with WriteCullData.
  DrawGroup& to = groups_[group];
  items_[item].group = group;
  items_[item].index = static_cast<uint32_t>(to.draws.size());
  to.cull.Add();
  to.draws.push_back(draw);
  to.items.push_back(item);
  ++to.added;
}

// Fills the gap with the last entry: taking index 2 of 5 moves entry 4 to 2, and its item must
// learn the new index. If the last one itself is taken, nothing has moved.
void RenderScene::TakeFromGroup(uint32_t item) {
  DrawGroup& from = groups_[items_[item].group];
  const uint32_t index = items_[item].index;
  from.cull.RemoveBySwap(index);
  from.draws[index] = from.draws.back();
  from.draws.pop_back();
  from.items[index] = from.items.back();
  from.items.pop_back();
  if (index < from.items.size()) items_[from.items[index]].index = index;
}

void RenderScene::AddDraw(uint32_t instance, uint32_t material, gpu::Topology topology, uint32_t firstIndex,
                          uint32_t indexCount) {
  if (indexCount == 0) return;
  // Free items form a list through the same `next` that links an instance's items while in use.
  uint32_t item = freeItem_;
  if (item == kNone) {
    item = static_cast<uint32_t>(items_.size());
    items_.emplace_back();
  } else {
    freeItem_ = items_[item].next;
  }
  const MeshPlace& place = StateOfMesh(instances_[instance].mesh->RenderSlot()).place;
  // Parts count indices from the start of their mesh; the draw needs them from the start of the
  // shared store.
  PutInGroup(item, GroupFor(material, topology, instances_[instance].isMirrored),
             {place.firstIndex + firstIndex, indexCount, place.baseVertex, instance, material});
  items_[item].next = instances_[instance].firstItem;
  instances_[instance].firstItem = item;
}

void RenderScene::RemoveDraws(Instance& instance) {
  for (uint32_t item = instance.firstItem; item != kNone;) {
    // Read first, because the free list overwrites it.
    const uint32_t next = items_[item].next;
    TakeFromGroup(item);
    items_[item].next = freeItem_;
    freeItem_ = item;
    item = next;
  }
  instance.firstItem = kNone;
}

void RenderScene::Rebuild(uint32_t index) {
  Instance& instance = instances_[index];
  instance.isLookStale = false;
  // Comes before the early returns, so that an instance without a mesh or materials ends up with
  // no draws.
  RemoveDraws(instance);
  if (!instance.mesh || !instance.materials) return;
  const MeshPlace& place = StateOfMesh(instance.mesh->RenderSlot()).place;
  if (!place.isThere) return;  // comes back when it is
  const std::span<const MeshPart> parts = instance.mesh->Parts();
  const Materials& materials = *instance.materials;
  for (size_t i = 0; i < materials.size(); ++i) {
    if (!materials[i]) continue;
    const uint32_t material = materials[i]->RenderSlot();
    // Material i draws part i, and materials beyond the parts draw the whole mesh once more: 2
    // parts with 3 materials make 4 draws. Parts without a material aren't drawn.
    if (i < parts.size()) {
      AddDraw(index, material, static_cast<gpu::Topology>(parts[i].topology), parts[i].firstIndex, parts[i].indexCount);
    } else {
      for (const MeshPart& part : parts)
        AddDraw(index, material, static_cast<gpu::Topology>(part.topology), part.firstIndex, part.indexCount);
    }
  }
  if (objects_[index].outlineNormals != place.outlineNormals) {
    objects_[index].outlineNormals = place.outlineNormals;
    MarkPlaceChanged(index);
  }
  instance.meshCentre = instance.mesh->LocalBounds().Centre();
  instance.meshRadius = glm::length(instance.mesh->LocalBounds().Extents());
  // Needed even if the instance hasn't moved: the mesh may have other bounds, and the draws added
  // above have empty culling entries.
  MeasureSphere(instance, index);
  WriteCullData(instance);
}

// Equal meshes side by side are drawn by one command. Worth it only after many were added.
void RenderScene::SortIfWorthwhile(DrawGroup& group) {
  const size_t count = group.draws.size();
  // Of 1000 draws 256 must be new, of 10000 it takes 1250.
  if (group.added < 256 || group.added < count / 8) return;
  group.added = 0;
  // The scratch arrays are kept: fresh memory of this size costs more in page faults than the sorting does.
  static std::vector<uint64_t> order;  // the first index in the upper half, the draw's old place in the lower
  order.resize(count);
  // The old place in the lower half also settles ties, so draws of equal meshes keep their order.
  for (size_t i = 0; i < count; ++i) order[i] = uint64_t{group.draws[i].firstIndex} << 32 | i;
  std::ranges::sort(order);
  const auto arrange = [&](auto& values) {
    // One scratch array for each type of vector, shared by all groups, so sorting must stay on one
    // thread.
    static std::remove_reference_t<decltype(values)> old;
    old.resize(values.size());
    std::ranges::copy(values, old.begin());
    // The cast keeps the lower half, the old place.
    for (size_t i = 0; i < count; ++i) values[i] = old[static_cast<uint32_t>(order[i])];
  };
  CullData& cull = group.cull;
  // Every array that runs parallel to the draws has to be arranged here, or its entries would
  // belong to other draws.
  for (auto* numbers : {&cull.x, &cull.y, &cull.z, &cull.radius, &cull.minimumSize}) arrange(*numbers);
  arrange(cull.layers);
  arrange(cull.shadowLayers);
  arrange(group.draws);
  arrange(group.items);
  for (size_t i = 0; i < count; ++i) items_[group.items[i]].index = static_cast<uint32_t>(i);
}

namespace {

// Enlarges arrays before they are full, a few in each frame. Arrays that fill up side by side would otherwise all be
// copied to fresh memory in the same frame.
class EarlyGrowth {
 public:
  template <class T>
  void Consider(std::vector<T>& values) {
    // Begins at three fifths full: with a capacity of 4096, from 2458 values on. The budget is
    // checked before copying, so one large array may exceed it, and the next ones then wait for
    // another frame.
    if (values.size() < kFewest || values.size() * 5 < values.capacity() * 3 || copied_ > kBytesPerFrame) return;
    copied_ += values.size() * sizeof(T);
    values.reserve(values.capacity() * 2);
  }

  void Consider(DrawGroup& group) {
    CullData& cull = group.cull;
    for (auto* numbers : {&cull.x, &cull.y, &cull.z, &cull.radius, &cull.minimumSize}) Consider(*numbers);
    Consider(cull.layers);
    Consider(cull.shadowLayers);
    Consider(group.draws);
    Consider(group.items);
  }

 private:
  static constexpr size_t kFewest = 2048, kBytesPerFrame = 100'000;
  size_t copied_ = 0;
};

}  // namespace

void RenderScene::UpdateDraws() {
  // Material news comes first, since Rebuild picks groups by the materials' keys.
  if (materials.HasNews()) TakeMaterialNews();
  // Rebuild must not mark looks stale, or this list would grow while it is walked.
  for (uint32_t index : staleLooks_) Rebuild(index);
  staleLooks_.clear();
  EarlyGrowth growth;
  growth.Consider(items_);
  for (DrawGroup& group : groups_) growth.Consider(group);
}

void RenderScene::CatchUp() {
  UpdateDraws();
  // Makes the next Update skip its sorting.
  isFrameBusy_ = true;
}

void RenderScene::Update() {
  UpdateDraws();
  if (std::exchange(isFrameBusy_, false)) return;

  size_t sorted = 0;
  for (DrawGroup& group : groups_) {
    constexpr size_t kMostSortedPerFrame = 8192;  // further groups wait for the next frame
    // Checked before each group, so a single large one is still sorted whole. Of three groups with
    // 5000 draws each, two are sorted and the third waits.
    if (sorted > kMostSortedPerFrame) break;
    const bool hadNews = group.added > 0;
    SortIfWorthwhile(group);
    // A count that fell to 0 shows that the group was really sorted.
    if (hadNews && group.added == 0) sorted += group.draws.size();
  }
}

void RenderScene::ForgetChanges() {
  // Flags and list must be cleared together: with a flag left set, further changes of that
  // instance would never be listed.
  for (uint32_t index : changedObjects_) instances_[index].isPlaceChanged = false;
  changedObjects_.clear();
  changedMaterials_.clear();
}

void RenderScene::MarkAllChanged() {
  for (uint32_t i = 0; i < instances_.size(); ++i) MarkPlaceChanged(i);
  // Resetting the place also marks the mesh's instances stale, so their draws are made again from
  // whatever place is set next.
  for (uint32_t i = 0; i < meshStates_.size(); ++i)
    if (meshStates_[i].place.isThere) SetMeshPlace(i, {});
  meshes.MarkAllChanged();
  textures.MarkAllChanged();
  materials.MarkAllChanged();
  canvases.MarkAllChanged();
}

}  // namespace engine
