/*
 * Gives an object its outline from two materials of its own, which an OutlinePasses puts on the
 * renderers. Enabling and disabling only tell that object to show or hide them, while the setters
 * store a value and copy all of them into the materials. Independently of this, a routine started
 * on waking collects the meshes below the object, computes averaged normals for them in a
 * background job and stores these in the meshes. A mesh shared by several outlines is worked on by
 * one of them at a time.
 */
#include "model/outline/OutlineExt.h"

#include <unordered_map>
#include <unordered_set>

#include "engine/core/SceneObject.h"
#include "engine/core/Tasks.h"
#include "engine/data/Fields.h"
#include "engine/render/MeshRenderer.h"
#include "engine/scene/Assets.h"
#include "model/outline/OutlinePasses.h"
#include "model/outline/SmoothNormals.h"
#include "shell/FrameBudget.h"

namespace brindlow {

using engine::Material;
using engine::Mesh;

namespace {

constexpr double kSliceMilliseconds = 1;
constexpr size_t kVerticesPerFrame = 100'000;  // a mesh with new normals is uploaded again when it is next drawn
constexpr size_t kVerticesPerRenderer = 50;    // and the draws of its renderers are rebuilt, at about this cost each

// How materials compare depths: LessOrEqual where the object is not hidden, Greater where it is.
enum DepthTest { LessOrEqual = 4, Greater = 5, Always = 8 };
struct ModeLook {
  DepthTest mask, fill;
  bool hasBand;
};
// Indexed by the value of OutlineMode, so the rows must keep the order of that enum. OutlineHidden
// is 2 and gets {Always, Greater, true}: the fill appears only where something lies in front.
constexpr ModeLook kLooks[] = {{Always, Always, true},
                               {Always, LessOrEqual, true},
                               {Always, Greater, true},
                               {LessOrEqual, Always, true},
                               {LessOrEqual, Greater, false}};

// Each outline sets its own colour, width and depth tests, which on the shared asset would change
// all the others.
std::shared_ptr<Material> OwnCopy(const char* name) {
  auto copy = Material::Copy(*engine::Assets::Get<Material>(name));
  copy->SetName(std::string(name) + " (Instance)");
  return copy;
}

// Meshes that are being smoothed. One whose smoothing was interrupted leaves the list, and is smoothed when it is next
// outlined.
class MeshesInWork {
 public:
  MeshesInWork() = default;
  MeshesInWork(const MeshesInWork&) = delete;
  ~MeshesInWork() {
    for (const auto& mesh : meshes) All().erase(mesh.get());
  }
  // The insertion is tested last, so that a mesh enters the shared set only together with this
  // object's list; the destructor erases just what is in that list.
  bool Add(const std::shared_ptr<Mesh>& mesh) {  // false when it needs no work
    if (!mesh || !mesh->OutlineNormals().empty() || !All().insert(mesh.get()).second) return false;
    meshes.push_back(mesh);
    return true;
  }
  std::vector<std::shared_ptr<Mesh>> meshes;

 private:
  static std::unordered_set<const Mesh*>& All() {
    static std::unordered_set<const Mesh*> all;
    return all;
  }
};

}  // namespace

COMPONENT(OutlineExt, FIELD(outlineMode_), FIELD(outlineColor_), FIELD(outlineWidth_))

OutlineExt* OutlineExt::AddSwitchedOff(engine::SceneObject& object) {
  if (auto* existing = object.Get<OutlineExt>()) return existing;
  auto* added = object.Add<OutlineExt>();
  added->SetEnabled(false);
  return added;
}

void OutlineExt::OnWake() {
  passes_ = std::make_shared<OutlinePasses>(Owner(), OwnCopy("OutlineMask"), OwnCopy("OutlineFill"));
  // Setters called before waking only stored their values, as there were no materials yet; this
  // hands them over.
  UpdateMaterialProperties();
  smoothing_ = engine::StartRoutine(SmoothMeshes());
}

void OutlineExt::OnEnable() {
  passes_->SetShown(true);
}
void OutlineExt::OnDisable() {
  passes_->SetShown(false);
}
void OutlineExt::OnDestroy() {
  smoothing_.Stop();
}

void OutlineExt::UpdateMaterialProperties() {
  if (!passes_) return;
  const ModeLook& look = kLooks[static_cast<int>(outlineMode_)];
  passes_->Mask().SetInt("_ZTest", look.mask);
  passes_->Fill().SetInt("_ZTest", look.fill);
  passes_->Fill().SetColor("_OutlineColor", outlineColor_);
  // Without a band the material's width is 0, but the field keeps its value, so a later change of
  // mode brings the band back.
  passes_->Fill().SetFloat("_OutlineWidth", look.hasBand ? outlineWidth_ : 0);
}

void OutlineExt::UpdateRenderers() {
  if (passes_) passes_->FindRenderersAgain();
}

engine::Routine OutlineExt::SmoothMeshes() {
  struct Arrays {
    std::shared_ptr<const void> owner;
    std::span<const engine::Vertex> vertices;
  };
  MeshesInWork work;
  std::vector<Arrays> arrays;
  std::unordered_map<const Mesh*, size_t> renderersOf;
  engine::TimeSlice slice(kSliceMilliseconds);
  for (std::vector<engine::Ref<engine::SceneObject>> pending{&Owner()}; !pending.empty();) {
    const engine::SceneObject* object = pending.back();
    pending.pop_back();
    // An object may be destroyed while the walk is suspended.
    if (!object) continue;
    // Children are queued before the layer is checked, so an object on another layer doesn't
    // exclude those below it.
    pending.insert(pending.end(), object->Children().begin(), object->Children().end());
    const auto* renderer = OutlinePasses::AppliesTo(*object) ? object->Get<engine::MeshRenderer>() : nullptr;
    // Counts each renderer, also when its mesh was added before, because the cost of the upload
    // below depends on their number.
    if (renderer) ++renderersOf[renderer->Mesh().get()];
    if (renderer && work.Add(renderer->Mesh()))
      arrays.push_back({renderer->Mesh()->DataOwner(), renderer->Mesh()->Vertices()});
    co_await slice;
  }
  // The job gets only the vertex arrays and their owners. Entry i of the result belongs to
  // work.meshes[i], since both lists grew together.
  const auto smooth = [arrays = std::move(arrays)] {
    std::vector<std::vector<engine::PackedDirection>> normals(arrays.size());
    engine::ParallelFor(arrays.size(), 1, [&](size_t i) { normals[i] = SmoothNormals(arrays[i].vertices); });
    return normals;
  };
  auto normals = co_await engine::StartJob(smooth);
  FrameBudget uploads(kVerticesPerFrame);
  for (size_t i = 0; i < normals.size(); ++i) {
    // Read before the move empties the normals. A mesh of 20,000 vertices on 100 renderers costs
    // 20,000 + 100 * 50 = 25,000, a quarter of a frame's budget.
    const size_t cost = normals[i].size() + renderersOf[work.meshes[i].get()] * kVerticesPerRenderer;
    work.meshes[i]->SetOutlineNormals(std::move(normals[i]));
    if (!uploads.Spend(cost)) co_await engine::NextFrame();
  }
}

}  // namespace brindlow
