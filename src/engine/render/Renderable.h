#pragma once

#include <cstdint>
#include <memory>
#include <span>
#include <vector>

#include "engine/core/Component.h"
#include "engine/data/Record.h"
#include "engine/render/Material.h"
#include "engine/render/Mesh.h"

namespace engine {

// The base of all components that draw a mesh: at the owner's place, with a list of materials. Switching it on and off
// is cheap, even for thousands at a time.
class Renderable : public Component {
  RECORD(Renderable);
  using Materials = std::vector<std::shared_ptr<Material>>;

  // The first material draws the mesh's first part, the second its second, and so on; each one beyond
  // the last part draws the whole mesh again. Parts left without one are not drawn.
  const Materials& SharedMaterials() const { return materials_; }
  void SetSharedMaterials(Materials materials);
  std::shared_ptr<Material> SharedMaterial() const { return materials_.empty() ? nullptr : materials_.front(); }
  void SetSharedMaterial(std::shared_ptr<Material> material);  // the first one; the others stay
  // A copy for this renderer alone, made at the first call; its name ends in " (Instance)".
  std::shared_ptr<Material> PrivateMaterial(int index = 0);  // none when there is no such material

  // Values that hold for this renderer only, over those of its materials.
  void SetOverride(PropertyId property, Vec4 value);
  void ClearOverrides();

  // Further passes over the whole mesh, such as an outline's. They are no part of SharedMaterials, so changing those
  // leaves them in place, and a copy of the object is without them.
  std::span<const std::shared_ptr<Material>> ExtraPasses() const;
  void AddExtraPass(std::shared_ptr<Material> material);
  void RemoveExtraPass(const std::shared_ptr<Material>& material);

  virtual Bounds LocalBounds() const;
  Bounds WorldBounds() const;  // right at once after any change, also while switched off

  void SetCastsShadows(bool on);
  void SetReceivesShadows(bool on);

  // Not drawn while its height is less than this part of the picture's. 0: the quality settings' value
  // alone counts, which is the least for all.
  void SetMinimumScreenSize(float fraction);

  ~Renderable() override;

 protected:
  Renderable();
  void OnEnable() override;
  void OnDisable() override;
  void SetDrawnMesh(std::shared_ptr<engine::Mesh> mesh);
  const std::shared_ptr<engine::Mesh>& DrawnMesh() const { return mesh_; }
  void SetInWorldSpace(bool on);  // the mesh's positions are the world's, whatever the owner's place

  std::shared_ptr<engine::Mesh> mesh_;

 private:
  friend class RenderScene;
  struct Additions {  // to the shared materials; most renderers have none
    Material::Values overrides;
    Materials extraPasses;
    Materials drawn;
    void Apply(const Materials& shared);
  };
  Additions& EnsureAdditions();
  void LookChanged();

  Materials materials_;
  std::unique_ptr<Additions> additions_;
  float minimumScreenSize_ = 0;
  uint32_t record_ = UINT32_MAX;
  uint32_t privateMaterials_ = 0;  // a bit for each
  bool castsShadows_ = true;
  bool receivesShadows_ = true;
  bool inWorldSpace_ = false;
};

}  // namespace engine
