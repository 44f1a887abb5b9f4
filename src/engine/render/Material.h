#pragma once

#include <cstdint>
#include <memory>
#include <string>
#include <string_view>
#include <vector>

#include "engine/core/Object.h"
#include "engine/math/Types.h"

namespace engine {

class Texture;

// The name of a material property or keyword, looked up once. Names that mean the same are equal:
// _Color and _BaseColor, _MainTex and _BaseMap, _Glossiness and _Smoothness. Main thread.
class PropertyId {
 public:
  PropertyId(std::string_view name);
  PropertyId(const char* name) : PropertyId(std::string_view(name)) {}
  PropertyId(const std::string& name) : PropertyId(std::string_view(name)) {}
  int Index() const { return index_; }
  const std::string& Name() const;
  friend bool operator==(PropertyId, PropertyId) = default;

 private:
  int index_;
};

// The way a material is drawn; fixes which properties it has. Found by name:
//   "Lit"              metallic-roughness surface, opaque or transparent
//   "Unlit"            plain colour or picture
//   "Vertex Colours"   lit, the vertices' colours times the material's
//   "Point Cloud"      round points of _Size metres in their own colours
//   "Line"             ribbons that face the camera (LineRenderer)
//   "Particle"         small pictures that face the camera
//   "Ghost"            transparent with a bright rim (Fresnel), pulsing by _PulseSpeed
//   "Grid"             lines every _GridSize metres that fade out with distance
//   "Outline Mask", "Outline Fill"
//   "Projection"       on a box of size 1: paints the surfaces within it, from above
//   "Skybox/Panoramic", "Skybox/Gradient"
class Shader {
 public:
  static const Shader* Find(std::string_view name);  // none when there is no such shader
  const std::string& Name() const { return name_; }
  int Id() const { return id_; }
  bool Has(PropertyId property) const;

 private:
  friend class ShaderTable;
  friend class Material;
  struct Default {
    PropertyId property;
    Vec4 value;
    bool isTexture;
  };
  std::string name_;
  int id_ = 0;
  int renderOrder_ = 2000;
  std::vector<Default> defaults_;
};

// Named properties that define the look of surfaces. Shared by any number of renderers, which show its changes in the
// next picture. Setting a property that the shader lacks does nothing.
class Material : public Object {
 public:
  explicit Material(const Shader& shader, std::string name = {});
  explicit Material(std::string_view shader, std::string name = {});  // unknown: logged, and drawn in magenta
  explicit Material(const Material& source);                          // a copy of the same name
  ~Material() override;
  static std::shared_ptr<Material> Copy(const Material& source) { return std::make_shared<Material>(source); }
  // A copy that takes every later change of its leader too, except for the values given here. Callers who ask
  // for the same may get the same copy: don't change it.
  using Values = std::vector<std::pair<PropertyId, Vec4>>;
  static std::shared_ptr<Material> Follow(const std::shared_ptr<Material>& leader, const Values& own);

  // Ready templates to copy from: white, smoothness 0.5.
  static std::shared_ptr<Material> Opaque(const Color& color = {}, float metallic = 0, float smoothness = 0.5f);
  static std::shared_ptr<Material> SeeThrough(const Color& color, float metallic = 0, float smoothness = 0.8f);

  const std::string& Name() const { return name_; }
  void SetName(std::string name) { name_ = std::move(name); }
  const engine::Shader& Shader() const { return *shader_; }
  void SetShader(const engine::Shader& shader);  // keeps the values of common properties

  bool Has(PropertyId property) const;
  float GetFloat(PropertyId property) const;  // 0 when the shader lacks it
  Color GetColor(PropertyId property) const;
  Vec4 GetVector(PropertyId property) const;
  std::shared_ptr<Texture> GetTexture(PropertyId property) const;
  void SetFloat(PropertyId property, float value);
  void SetInt(PropertyId property, int value) { SetFloat(property, static_cast<float>(value)); }
  int GetInt(PropertyId property) const { return static_cast<int>(GetFloat(property)); }
  void SetColor(PropertyId property, const Color& color);
  void SetVector(PropertyId property, Vec4 value);
  void SetTexture(PropertyId property, std::shared_ptr<Texture> texture);
  void CopyCommonProperties(const Material& source);

  Color MainColor() const { return GetColor("_BaseColor"); }
  void SetMainColor(const Color& color) { SetColor("_BaseColor", color); }
  std::shared_ptr<Texture> MainTexture() const { return GetTexture("_BaseMap"); }
  void SetMainTexture(std::shared_ptr<Texture> texture) { SetTexture("_BaseMap", std::move(texture)); }
  void SetMainTextureScale(Vec2 scale);
  Vec2 MainTextureScale() const;
  void SetMainTextureOffset(Vec2 offset);
  Vec2 MainTextureOffset() const;

  void EnableKeyword(PropertyId keyword);
  void DisableKeyword(PropertyId keyword);
  bool IsKeywordEnabled(PropertyId keyword) const;

  // Lower ones are drawn first. Above 2500: after the opaque ones, far ones first.
  int RenderOrder() const { return renderOrder_; }
  void SetRenderOrder(int order);

  uint32_t RenderSlot() const { return slot_; }  // the renderer's number for it

 private:
  struct Property {
    PropertyId id;
    Vec4 value{0};
    std::shared_ptr<Texture> texture;
  };
  const Property* FindProperty(PropertyId property) const;
  Property* FindProperty(PropertyId property);
  void Changed();
  void TakeFromLeader();
  friend class RenderScene;

  std::string name_;
  const engine::Shader* shader_;
  std::vector<Property> properties_;
  std::vector<PropertyId> keywords_;
  int renderOrder_ = 2000;
  std::vector<Material*> followers_;
  std::shared_ptr<Material> leader_;
  std::weak_ptr<Material> self_;  // of a follower
  Values ownValues_;
  uint32_t slot_;
};

// Values for all shaders, as the section box, plane and sphere, which cut what is drawn with
// materials whose _PerformSectioning is 1:
//   keywords CLIP_BOX, CLIP_PLANE, CLIP_SPHERE; vectors _SectionCentre, _SectionDirX/Y/Z,
//   _SectionScale (the box's full lengths), _SectionPoint, _SectionPlane, _SectionPlane2; _Radius.
class ShaderGlobals {
 public:
  static void SetVector(PropertyId property, Vec4 value);
  static void SetFloat(PropertyId property, float value) { SetVector(property, Vec4(value)); }
  static Vec4 GetVector(PropertyId property);  // zero before it was set
  static float GetFloat(PropertyId property) { return GetVector(property).x; }
  static void EnableKeyword(PropertyId keyword);
  static void DisableKeyword(PropertyId keyword);
  static bool IsKeywordEnabled(PropertyId keyword);
};

}  // namespace engine
