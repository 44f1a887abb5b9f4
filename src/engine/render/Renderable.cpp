/*
 * Keeps one object's mesh, materials and shadow settings and passes changes on to the RenderScene.
 * The scene's instance is made when the component is first enabled; until then setters only store
 * their values, which OnEnable then hands over together. After that, switching on and off changes
 * just the shown flag. Changes of mesh, materials, overrides and extra passes go through
 * LookChanged, which gives the scene either the plain material list or a merged one.
 */
#include "engine/render/Renderable.h"

#include "engine/core/World.h"
#include "engine/data/Fields.h"
#include "engine/math/Math.h"
#include "engine/render/RenderScene.h"

namespace engine {

FIELDS(Renderable, FIELD(materials_), FIELD(castsShadows_), FIELD(receivesShadows_), FIELD(minimumScreenSize_))

Renderable::Renderable() = default;

// The scene holds plain pointers to the mesh and the material list, so the instance has to go
// here, before the members end.
Renderable::~Renderable() {
  if (record_ != UINT32_MAX) RenderScene::Get().RemoveInstance(record_);
}

void Renderable::OnEnable() {
  RenderScene& scene = RenderScene::Get();
  // Only the first time: setters keep an existing instance up to date even while it is hidden.
  if (record_ == UINT32_MAX) {
    record_ = scene.AddInstance();
    scene.Follow(record_, Owner(), inWorldSpace_);
    World::Get().SetTracked(&Owner(), World::Tracked::Renderer, true);
    scene.SetShadows(record_, castsShadows_, receivesShadows_);
    scene.SetMinimumSize(record_, minimumScreenSize_);
    LookChanged();
  }
  scene.SetShown(record_, true);
}

void Renderable::OnDisable() {
  RenderScene::Get().SetShown(record_, false);
}

// Materials --------------------------------------------------------------------------------------

void Renderable::LookChanged() {
  if (additions_ && additions_->overrides.empty() && additions_->extraPasses.empty()) additions_ = nullptr;
  if (additions_) additions_->Apply(materials_);
  if (record_ != UINT32_MAX)
    RenderScene::Get().SetLook(record_, mesh_.get(), additions_ ? &additions_->drawn : &materials_);
}

void Renderable::SetSharedMaterials(Materials materials) {
  // Stops when no bit is left at i or above, which also keeps materials_[i] in range. With bits
  // 101 and a new list of two whose first entry is unchanged, bit 0 stays and bit 2 goes, leaving
  // 001.
  for (size_t i = 0; i < 32 && privateMaterials_ >> i; ++i)  // a private one that stays in its place stays private
    if (i >= materials.size() || materials[i] != materials_[i]) privateMaterials_ &= ~(1u << i);
  materials_ = std::move(materials);
  LookChanged();
}

void Renderable::SetSharedMaterial(std::shared_ptr<Material> material) {
  if (materials_.empty()) materials_.emplace_back();
  materials_.front() = std::move(material);
  privateMaterials_ &= ~1u;
  LookChanged();
}

std::shared_ptr<Material> Renderable::PrivateMaterial(int index) {
  if (index < 0 || index >= static_cast<int>(materials_.size()) || !materials_[index]) return nullptr;
  const uint32_t bit = index < 32 ? 1u << index : 0;
  if (!(privateMaterials_ & bit)) {
    auto copy = Material::Copy(*materials_[index]);
    copy->SetName(copy->Name() + " (Instance)");
    materials_[index] = std::move(copy);
    privateMaterials_ |= bit;
    LookChanged();
  }
  return materials_[index];
}

// Overrides apply to the shared materials but not to the extra passes. The resize cuts off the
// passes of the last run: with two materials and one pass, three entries become two, then three
// again. Empty places stay empty, so the others keep their numbers.
void Renderable::Additions::Apply(const Materials& shared) {
  drawn.resize(shared.size());
  for (size_t i = 0; i < shared.size(); ++i)
    drawn[i] = shared[i] && !overrides.empty() ? Material::Follow(shared[i], overrides) : shared[i];
  drawn.insert(drawn.end(), extraPasses.begin(), extraPasses.end());
}

Renderable::Additions& Renderable::EnsureAdditions() {
  if (!additions_) additions_ = std::make_unique<Additions>();
  return *additions_;
}

void Renderable::SetOverride(PropertyId property, Vec4 value) {
  auto& values = EnsureAdditions().overrides;
  const auto same =
      std::find_if(values.begin(), values.end(), [&](const auto& entry) { return entry.first == property; });
  if (same == values.end()) {
    values.emplace_back(property, value);
  } else {
    same->second = value;
  }
  LookChanged();
}

void Renderable::ClearOverrides() {
  if (!additions_) return;
  additions_->overrides.clear();
  LookChanged();
}

// The span looks into the vector itself, so it holds only until passes are added or removed.
std::span<const std::shared_ptr<Material>> Renderable::ExtraPasses() const {
  if (!additions_) return {};
  return additions_->extraPasses;
}

void Renderable::AddExtraPass(std::shared_ptr<Material> material) {
  EnsureAdditions().extraPasses.push_back(std::move(material));
  LookChanged();
}

void Renderable::RemoveExtraPass(const std::shared_ptr<Material>& material) {
  if (additions_ && std::erase(additions_->extraPasses, material) > 0) LookChanged();
}

// Place ------------------------------------------------------------------------------------------

Bounds Renderable::LocalBounds() const {
  return mesh_ ? mesh_->LocalBounds() : Bounds::Around(Vec3(0), Vec3(0));
}

Bounds Renderable::WorldBounds() const {
  const Bounds local = LocalBounds();
  if (inWorldSpace_) return local;
  return Transformed(local, Owner().LocalToWorld());
}

void Renderable::SetDrawnMesh(std::shared_ptr<engine::Mesh> mesh) {
  std::swap(mesh_, mesh);  // the old one ends after the scene has let go of it
  LookChanged();
}

void Renderable::SetInWorldSpace(bool on) {
  if (inWorldSpace_ == on) return;
  inWorldSpace_ = on;
  if (record_ == UINT32_MAX) return;
  // Follow takes effect with the next ObjectMoved, which the renderer calls for objects that the
  // World reports under Tracked::Renderer.
  RenderScene::Get().Follow(record_, Owner(), on);
  World::Get().SetTracked(&Owner(), World::Tracked::Renderer, true);
}

void Renderable::SetCastsShadows(bool on) {
  castsShadows_ = on;
  if (record_ != UINT32_MAX) RenderScene::Get().SetShadows(record_, castsShadows_, receivesShadows_);
}

void Renderable::SetReceivesShadows(bool on) {
  receivesShadows_ = on;
  if (record_ != UINT32_MAX) RenderScene::Get().SetShadows(record_, castsShadows_, receivesShadows_);
}

void Renderable::SetMinimumScreenSize(float fraction) {
  minimumScreenSize_ = fraction;
  if (record_ != UINT32_MAX) RenderScene::Get().SetMinimumSize(record_, fraction);
}

}  // namespace engine
