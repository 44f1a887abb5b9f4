#include "engine/render/Renderable.h"

#include "engine/core/World.h"
#include "engine/data/Fields.h"
#include "engine/math/Math.h"
#include "engine/render/RenderScene.h"

namespace engine {

FIELDS(Renderable, FIELD(materials_), FIELD(castsShadows_), FIELD(receivesShadows_), FIELD(minimumScreenSize_))

Renderable::Renderable() = default;

Renderable::~Renderable() {
  if (record_ != UINT32_MAX) RenderScene::Get().RemoveInstance(record_);
}

void Renderable::OnEnable() {
  RenderScene& scene = RenderScene::Get();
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
  if (overrides_) overrides_->Apply(materials_);
  if (record_ != UINT32_MAX)
    RenderScene::Get().SetLook(record_, mesh_.get(), overrides_ ? &overrides_->materials : &materials_);
}

void Renderable::SetSharedMaterials(Materials materials) {
  materials_ = std::move(materials);
  privateMaterials_ = 0;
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

void Renderable::Overrides::Apply(const Materials& from) {
  materials.clear();
  for (const std::shared_ptr<Material>& source : from)
    materials.push_back(source ? Material::Follow(source, values) : nullptr);
}

void Renderable::SetOverride(PropertyId property, Vec4 value) {
  if (!overrides_) overrides_ = std::make_unique<Overrides>();
  auto& values = overrides_->values;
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
  if (!overrides_) return;
  const std::unique_ptr<Overrides> old = std::move(overrides_);  // until the scene has let go of it
  LookChanged();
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
