#include "model/outline/OutlineExt.h"

#include <unordered_set>

#include "engine/core/SceneObject.h"
#include "engine/core/Tasks.h"
#include "engine/data/Fields.h"
#include "engine/render/MeshRenderer.h"
#include "engine/scene/Assets.h"
#include "model/ModelLayers.h"
#include "model/outline/SmoothNormals.h"

namespace brindlow {

using engine::Material;
using engine::Mesh;
using engine::Reach;

namespace {

constexpr int kOutlinableLayer = engine::LayerNumber("Outlinable");
constexpr int kNodePhotoLayer = engine::LayerNumber("NodePhoto");

bool IsOutlined(const engine::SceneObject& object) {
  const int layer = object.Layer();
  return IsModelLayer(layer) || layer == kOutlinableLayer || layer == kNodePhotoLayer;
}

// How materials compare depths: LessOrEqual where the object is not hidden, Greater where it is.
enum DepthTest { LessOrEqual = 4, Greater = 5, Always = 8 };
struct ModeLook {
  DepthTest mask, fill;
  bool hasBand;
};
constexpr ModeLook kLooks[] = {{Always, Always, true},
                               {Always, LessOrEqual, true},
                               {Always, Greater, true},
                               {LessOrEqual, Always, true},
                               {LessOrEqual, Greater, false}};

std::shared_ptr<Material> OwnCopy(const char* name) {
  auto copy = Material::Copy(*engine::Assets::Get<Material>(name));
  copy->SetName(std::string(name) + " (Instance)");
  return copy;
}

// Meshes that are being smoothed. Those whose smoothing ended early come off the list, and are smoothed
// when they are outlined the next time.
class MeshesInWork {
 public:
  MeshesInWork() = default;
  MeshesInWork(const MeshesInWork&) = delete;
  ~MeshesInWork() {
    for (const auto& mesh : meshes) All().erase(mesh.get());
  }
  void Add(const std::shared_ptr<Mesh>& mesh) {
    if (mesh && mesh->OutlineNormals().empty() && All().insert(mesh.get()).second) meshes.push_back(mesh);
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
  maskMaterial_ = OwnCopy("OutlineMask");
  fillMaterial_ = OwnCopy("OutlineFill");
  UpdateMaterialProperties();
  FindRenderers();
  smoothing_ = engine::StartRoutine(SmoothMeshes());
}

void OutlineExt::OnEnable() {
  AddMaterials();
}
void OutlineExt::OnDisable() {
  RemoveMaterials();
}
void OutlineExt::OnDestroy() {
  smoothing_.Stop();
}

void OutlineExt::UpdateMaterialProperties() {
  if (!fillMaterial_) return;
  const ModeLook& look = kLooks[static_cast<int>(outlineMode_)];
  maskMaterial_->SetInt("_ZTest", look.mask);
  fillMaterial_->SetInt("_ZTest", look.fill);
  fillMaterial_->SetColor("_OutlineColor", outlineColor_);
  fillMaterial_->SetFloat("_OutlineWidth", look.hasBand ? outlineWidth_ : 0);
}

void OutlineExt::UpdateRenderers() {
  if (!HasWoken()) return;
  if (IsActiveAndEnabled()) RemoveMaterials();
  FindRenderers();
  if (IsActiveAndEnabled()) AddMaterials();
}

void OutlineExt::FindRenderers() {
  renderers_.clear();
  Owner().EachBelow<engine::Renderable>(Reach::ActiveOnly, [this](engine::Renderable* renderer) {
    renderers_.push_back(renderer);
    return false;
  });
}

void OutlineExt::AddMaterials() {
  for (engine::Renderable* renderer : renderers_) {
    if (!renderer || !IsOutlined(renderer->Owner())) continue;
    renderer->AddExtraPass(maskMaterial_);
    renderer->AddExtraPass(fillMaterial_);
  }
}

void OutlineExt::RemoveMaterials() {
  for (engine::Renderable* renderer : renderers_) {
    if (!renderer) continue;
    renderer->RemoveExtraPass(maskMaterial_);
    renderer->RemoveExtraPass(fillMaterial_);
  }
}

engine::Routine OutlineExt::SmoothMeshes() {
  MeshesInWork work;
  Owner().EachBelow<engine::MeshRenderer>(Reach::InactiveToo, [&work](engine::MeshRenderer* renderer) {
    if (IsOutlined(renderer->Owner())) work.Add(renderer->Mesh());
    return false;
  });
  struct Arrays {
    std::shared_ptr<const void> owner;
    std::span<const engine::Vertex> vertices;
  };
  std::vector<Arrays> arrays;
  for (const auto& mesh : work.meshes) arrays.push_back({mesh->DataOwner(), mesh->Vertices()});
  const auto smooth = [arrays] {
    std::vector<std::vector<engine::PackedDirection>> normals(arrays.size());
    engine::ParallelFor(arrays.size(), 1, [&](size_t i) { normals[i] = SmoothNormals(arrays[i].vertices); });
    return normals;
  };
  auto normals = co_await engine::StartJob(smooth);
  engine::TimeSlice slice(4);
  for (size_t i = 0; i < normals.size(); ++i) {
    work.meshes[i]->SetOutlineNormals(std::move(normals[i]));
    co_await slice;
  }
}

}  // namespace brindlow
