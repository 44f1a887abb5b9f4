/*
 * Holds materials as lists of values that start from a shader's defaults, together with the table
 * of shaders and the global values. Names become indices, so properties, keywords and globals
 * share one numbering. A change to a material ends in Changed, which reports its slot to
 * RenderScene and makes followers take over their leader's state and lay their own values on top.
 * The tables of names, shaders and globals are created on first use and not destroyed, so ids and
 * shader pointers stay valid.
 */
#include "engine/render/Material.h"

#include <deque>
#include <unordered_map>

#include "engine/core/Log.h"
#include "engine/render/RenderScene.h"
#include "engine/render/Texture.h"

namespace engine {

// Names -----------------------------------------------------------------------------------------

namespace {

// Maps names to indices and back. The keys of `indices` are views into the strings in `names`, so
// those strings must stay where they are; a vector would move short ones when it grows.
struct Names {
  std::unordered_map<std::string_view, int> indices;
  std::deque<std::string> names;  // does not move them

  int Find(std::string_view name) {
    const auto found = indices.find(name);
    if (found != indices.end()) return found->second;
    const int index = static_cast<int>(names.size());
    indices.emplace(names.emplace_back(name), index);
    return index;
  }
  Names() {
    constexpr std::string_view kAliases[][2] = {{"_Color", "_BaseColor"},
                                                {"_MainTex", "_BaseMap"},
                                                {"_Tex", "_BaseMap"},
                                                {"_MainTex_ST", "_BaseMap_ST"},
                                                {"_Glossiness", "_Smoothness"}};
    // Find runs before the alias is stored, so both share an index: "_BaseColor" gets 0 and
    // "_Color" maps to 0 as well. An alias gets no entry in `names`, so
    // PropertyId("_Color").Name() gives "_BaseColor".
    for (const auto& [alias, name] : kAliases) indices.emplace(alias, Find(name));
  }
};

Names& AllNames() {
  static auto* names = new Names;
  return *names;
}

}  // namespace

PropertyId::PropertyId(std::string_view name) : index_(AllNames().Find(name)) {}
const std::string& PropertyId::Name() const {
  return AllNames().names[index_];
}

// Shaders ---------------------------------------------------------------------------------------

class ShaderTable {
 public:
  static const ShaderTable& Get() {
    static const auto* table = new ShaderTable;
    return *table;
  }

  const Shader* Find(std::string_view name) const {
    for (const Shader& shader : shaders_)
      if (shader.name_ == name) return &shader;
    return nullptr;
  }
  // Uses the enum's value as a position, which holds as long as the constructor adds the shaders
  // in that order.
  const Shader& Fault() const { return shaders_[static_cast<size_t>(ShaderKind::Fault)]; }

 private:
  using Defaults = std::vector<Shader::Default>;

  ShaderTable() {
    const Defaults blending = {{"_Mode", Vec4(0), false},     {"_SrcBlend", Vec4(1), false},
                               {"_DstBlend", Vec4(0), false}, {"_ZWrite", Vec4(1), false},
                               {"_Cull", Vec4(2), false},     {"_AlphaClip", Vec4(0), false},
                               {"_Cutoff", Vec4(0.5), false}, {"_PerformSectioning", Vec4(0), false}};
    const Defaults color = {
        {"_BaseColor", Vec4(1), false}, {"_BaseMap", Vec4(0), true}, {"_BaseMap_ST", {1, 1, 0, 0}, false}};
    const Defaults lit = {{"_Metallic", Vec4(0), false},
                          {"_Smoothness", Vec4(0.5), false},
                          {"_EmissionColor", {0, 0, 0, 1}, false},
                          {"_EmissionMap", Vec4(0), true},
                          {"_BumpMap", Vec4(0), true},
                          {"_BumpScale", Vec4(1), false},
                          {"_MetallicGlossMap", Vec4(0), true},
                          {"_OcclusionMap", Vec4(0), true},
                          {"_OcclusionStrength", Vec4(1), false}};
    const Defaults sky = {{"_BaseColor", Vec4(1), false}, {"_Exposure", Vec4(1), false}, {"_Rotation", Vec4(0), false}};
    const Defaults clearing = {{"_ClearRadius", Vec4(0), false}};  // metres around the eye in which nothing is drawn
    // Takes a copy, so the list passed in keeps its values. Turns _DstBlend from 0 to 10, _ZWrite
    // from 1 to 0 and _Cull from 2 to 0; the rest, such as _SrcBlend, stay.
    const auto overlaid = [](Defaults defaults) {
      for (Shader::Default& value : defaults) {
        if (value.property == PropertyId("_DstBlend")) value.value = Vec4(10);
        if (value.property == PropertyId("_ZWrite")) value.value = Vec4(0);
        if (value.property == PropertyId("_Cull")) value.value = Vec4(0);
      }
      return defaults;
    };
    // Duplicates are kept, and Material::FindProperty stops at the first match, so a property
    // listed twice would show its earlier default.
    const auto join = [](std::initializer_list<Defaults> lists) {
      Defaults all;
      for (const Defaults& list : lists) all.insert(all.end(), list.begin(), list.end());
      return all;
    };
    // In the order of ShaderKind.
    Add("Lit", 2000, join({color, lit, blending, clearing}));
    Add("Unlit", 2000, join({color, blending}));
    Add("Vertex Colours", 2000, join({color, lit, blending}));
    const Defaults points = {{"_Size", Vec4(0.01f), false}, {"_Shading", Vec4(0), false}};  // 1: they look like spheres
    Add("Point Cloud", 2000, join({color, blending, clearing, points}));
    Add("Line", 3000, join({color, overlaid(blending), clearing}));
    Add("Particle", 3000, join({color, overlaid(blending)}));
    Add("Ghost", 3000,
        join({color,
              overlaid(blending),
              {{"_EmissionColor", {0, 0, 0, 1}, false}, {"_PulseSpeed", Vec4(0.5f), false}}}));
    // After the sky, into which it fades.
    Defaults fading = overlaid(blending);
    // Sets _ZWrite back to 1 after `overlaid` cleared it; _DstBlend stays 10 and _Cull 0.
    for (Shader::Default& value : fading)
      if (value.property == PropertyId("_ZWrite")) value.value = Vec4(1);
    Add("Grid", 2510,
        join({color,
              fading,
              {{"_BackColor", {0, 0, 0, 0}, false},
               {"_GridSize", Vec4(1), false},
               {"_LineWidth", Vec4(0.015f), false},
               {"_FadeDistance", Vec4(60), false}}}));
    Add("Outline Mask", 3100, {{"_ZTest", Vec4(8), false}});
    Add("Outline Fill", 3110,
        {{"_ZTest", Vec4(8), false}, {"_OutlineColor", Vec4(1), false}, {"_OutlineWidth", Vec4(2), false}});
    Add("Projection", 2600, join({color, overlaid(blending)}));
    Add("Skybox/Panoramic", 2500, join({sky, {{"_BaseMap", Vec4(0), true}}}));
    Add("Skybox/Gradient", 2500,
        join({sky,
              {{"_SkyColor", Vec4(1), false}, {"_HorizonColor", Vec4(1), false}, {"_GroundColor", Vec4(1), false}}}));
    Add("Fault", 2000, join({color, blending}));
    // Catches a shader too many or too few, but not two in the wrong order.
    assert(shaders_.size() == static_cast<size_t>(ShaderKind::Count));
  }

  void Add(std::string name, int renderOrder, Defaults defaults) {
    Shader& shader = shaders_.emplace_back();
    shader.name_ = std::move(name);
    shader.id_ = static_cast<int>(shaders_.size()) - 1;
    shader.renderOrder_ = renderOrder;
    shader.defaults_ = std::move(defaults);
  }

  std::deque<Shader> shaders_;
};

const Shader* Shader::Find(std::string_view name) {
  return ShaderTable::Get().Find(name);
}

bool Shader::Has(PropertyId property) const {
  return std::any_of(defaults_.begin(), defaults_.end(),
                     [&](const Default& value) { return value.property == property; });
}

// Materials -------------------------------------------------------------------------------------

namespace {

// An unknown name is logged and answered with the Fault shader, so a material made by name still
// gets a shader to point to.
const Shader& FindOrFault(std::string_view name) {
  if (const Shader* shader = Shader::Find(name)) return *shader;
  Log::Error("[Render] There is no shader \"{}\"", name);
  return ShaderTable::Get().Fault();
}

Vec4 ToVector(const Color& color) {
  return {color.r, color.g, color.b, color.a};
}

}  // namespace

Material::Material(const engine::Shader& shader, std::string name)
    : name_(std::move(name)), shader_(&shader), renderOrder_(shader.renderOrder_) {
  for (const Shader::Default& value : shader.defaults_) properties_.push_back({value.property, value.value, nullptr});
  slot_ = RenderScene::Get().materials.Add(this);
}

Material::Material(std::string_view shader, std::string name) : Material(FindOrFault(shader), std::move(name)) {}

// Copies the look but not the ties: the new material has a slot of its own, no leader, no
// followers and no own values, so later changes to the source don't reach it.
Material::Material(const Material& source)
    : name_(source.name_),
      shader_(source.shader_),
      properties_(source.properties_),
      keywords_(source.keywords_),
      renderOrder_(source.renderOrder_) {
  slot_ = RenderScene::Get().materials.Add(this);
}

// Followers share ownership of their leader, so a leader outlives them. It holds plain pointers to
// them, which is why a follower must take itself off the list here.
Material::~Material() {
  if (leader_) std::erase(leader_->followers_, this);
  RenderScene::Get().materials.Remove(slot_);
}

// Returns a material that mirrors the leader except for the values in `own`. An equal request
// among the last 16 followers gets the same object back, so callers may share it; a change made to
// it directly shows for all of them and is overwritten when the leader next changes.
std::shared_ptr<Material> Material::Follow(const std::shared_ptr<Material>& leader, const Values& own) {
  constexpr size_t kRecentFollowers = 16;  // thousands of parts get the same values one after another
  const auto& followers = leader->followers_;
  // Walks back from the newest: with 20 followers, i runs from 19 down to 4. Without followers the
  // first test is 0 > 0, so the loop ends before i is used.
  for (size_t i = followers.size(); i-- > followers.size() - std::min(followers.size(), kRecentFollowers);)
    if (followers[i]->ownValues_ == own) return followers[i]->self_.lock();
  auto follower = Copy(*leader);
  follower->self_ = follower;
  follower->ownValues_ = own;
  leader->followers_.push_back(follower.get());
  follower->leader_ = leader;
  // Reads leader_ and ownValues_, so both must be set by now.
  follower->TakeFromLeader();
  return follower;
}

void Material::TakeFromLeader() {
  shader_ = leader_->shader_;
  properties_ = leader_->properties_;
  keywords_ = leader_->keywords_;
  renderOrder_ = leader_->renderOrder_;
  // An own value for a property that the shader lacks is skipped but stays in ownValues_, so it
  // takes effect once the leader gets a shader that has it. Textures come from the leader.
  for (const auto& [id, value] : ownValues_)
    if (Property* property = FindProperty(id)) property->value = value;
  Changed();
}

std::shared_ptr<Material> Material::Opaque(const Color& color, float metallic, float smoothness) {
  auto material = std::make_shared<Material>("Lit", "Opaque");
  material->SetMainColor(color);
  material->SetFloat("_Metallic", metallic);
  material->SetFloat("_Smoothness", smoothness);
  return material;
}

// Starts as Opaque and then changes the blending, with the same _SrcBlend, _DstBlend and _ZWrite
// as the overlaid shaders; _Cull keeps Lit's 2. Order 3000 places it after the sky at 2500.
std::shared_ptr<Material> Material::SeeThrough(const Color& color, float metallic, float smoothness) {
  auto material = Opaque(color, metallic, smoothness);
  material->SetName("See-through");
  material->SetInt("_Mode", 3);
  material->SetInt("_SrcBlend", 1);
  material->SetInt("_DstBlend", 10);
  material->SetInt("_ZWrite", 0);
  material->SetRenderOrder(3000);
  return material;
}

// Values and textures of properties that both shaders have carry over; the rest are dropped, so
// going from Lit to Unlit and back resets _Metallic to 0. Keywords stay.
void Material::SetShader(const engine::Shader& shader) {
  if (shader_ == &shader) return;
  const std::vector<Property> old = std::move(properties_);
  properties_.clear();
  for (const Shader::Default& value : shader.defaults_) {
    const auto same = std::find_if(old.begin(), old.end(), [&](const Property& p) { return p.id == value.property; });
    properties_.push_back(same != old.end() ? *same : Property{value.property, value.value, nullptr});
  }
  // Must come before shader_ is replaced. An order still at the old default follows the new
  // shader, such as 2000 to 3000 from Lit to Line; one set to 2100 stays.
  if (renderOrder_ == shader_->renderOrder_) renderOrder_ = shader.renderOrder_;
  shader_ = &shader;
  Changed();
}

void Material::Changed() {
  RenderScene::Get().materials.Changed(slot_);
  // TakeFromLeader calls Changed in turn, so a change runs down through followers of followers.
  // Follow ties newly made materials to a leader, so this doesn't run in a circle.
  for (Material* follower : followers_) follower->TakeFromLeader();
}

const Material::Property* Material::FindProperty(PropertyId id) const {
  for (const Property& property : properties_)
    if (property.id == id) return &property;
  return nullptr;
}

Material::Property* Material::FindProperty(PropertyId id) {
  return const_cast<Property*>(std::as_const(*this).FindProperty(id));
}

bool Material::Has(PropertyId property) const {
  return FindProperty(property) != nullptr;
}

// A missing property reads as 0, the same as one set to 0; Has tells them apart.
Vec4 Material::GetVector(PropertyId id) const {
  const Property* property = FindProperty(id);
  return property ? property->value : Vec4(0);
}

float Material::GetFloat(PropertyId property) const {
  return GetVector(property).x;
}

Color Material::GetColor(PropertyId property) const {
  const Vec4 value = GetVector(property);
  return {value.r, value.g, value.b, value.a};
}

std::shared_ptr<Texture> Material::GetTexture(PropertyId id) const {
  const Property* property = FindProperty(id);
  return property ? property->texture : nullptr;
}

// A property that the shader lacks is ignored without a message. An equal value returns early too,
// which spares updating the followers.
void Material::SetVector(PropertyId id, Vec4 value) {
  Property* property = FindProperty(id);
  if (!property || property->value == value) return;
  property->value = value;
  Changed();
}

void Material::SetFloat(PropertyId property, float value) {
  SetVector(property, Vec4(value));
}
void Material::SetColor(PropertyId property, const Color& color) {
  SetVector(property, ToVector(color));
}

void Material::SetTexture(PropertyId id, std::shared_ptr<Texture> texture) {
  Property* property = FindProperty(id);
  if (!property || property->texture == texture) return;
  property->texture = std::move(texture);
  Changed();
}

// Keeps this material's shader, keywords and render order. Writes the properties directly and
// calls Changed once, so followers update a single time instead of once per property.
void Material::CopyCommonProperties(const Material& source) {
  for (Property& property : properties_) {
    const Property* from = source.FindProperty(property.id);
    if (!from) continue;
    property.value = from->value;
    property.texture = from->texture;
  }
  Changed();
}

// _BaseMap_ST holds the scale in x and y and the offset in z and w, so the other half is read back
// first: a scale of (2, 3) on the default gives (2, 3, 0, 0).
void Material::SetMainTextureScale(Vec2 scale) {
  SetVector("_BaseMap_ST", Vec4(scale, MainTextureOffset()));
}
void Material::SetMainTextureOffset(Vec2 offset) {
  SetVector("_BaseMap_ST", Vec4(MainTextureScale(), offset));
}
Vec2 Material::MainTextureScale() const {
  // Without the property the scale must be 1, where GetVector would give 0.
  return Has("_BaseMap_ST") ? Vec2(GetVector("_BaseMap_ST")) : Vec2(1);
}
Vec2 Material::MainTextureOffset() const {
  const Vec4 value = GetVector("_BaseMap_ST");
  return {value.z, value.w};
}

void Material::EnableKeyword(PropertyId keyword) {
  if (IsKeywordEnabled(keyword)) return;
  keywords_.push_back(keyword);
  Changed();
}

void Material::DisableKeyword(PropertyId keyword) {
  if (std::erase(keywords_, keyword) > 0) Changed();
}

bool Material::IsKeywordEnabled(PropertyId keyword) const {
  return std::find(keywords_.begin(), keywords_.end(), keyword) != keywords_.end();
}

void Material::SetRenderOrder(int order) {
  if (renderOrder_ == order) return;
  renderOrder_ = order;
  Changed();
}

// Globals ---------------------------------------------------------------------------------------

namespace {

// Both lists are indexed by PropertyId::Index and grow when something is set: setting index 12 in
// an empty list makes 13 entries, the others 0 or off.
struct Globals {
  std::vector<Vec4> values;  // by the property's index
  std::vector<bool> keywords;
};

Globals& AllGlobals() {
  static auto* globals = new Globals;
  return *globals;
}

void SetKeyword(PropertyId keyword, bool on) {
  auto& keywords = AllGlobals().keywords;
  if (static_cast<size_t>(keyword.Index()) >= keywords.size()) keywords.resize(keyword.Index() + 1);
  keywords[keyword.Index()] = on;
}

}  // namespace

void ShaderGlobals::SetVector(PropertyId property, Vec4 value) {
  auto& values = AllGlobals().values;
  if (static_cast<size_t>(property.Index()) >= values.size()) values.resize(property.Index() + 1, Vec4(0));
  values[property.Index()] = value;
}

// Reading doesn't grow the list; an index past its end gives 0, as does one that was not set.
Vec4 ShaderGlobals::GetVector(PropertyId property) {
  const auto& values = AllGlobals().values;
  return static_cast<size_t>(property.Index()) < values.size() ? values[property.Index()] : Vec4(0);
}

void ShaderGlobals::EnableKeyword(PropertyId keyword) {
  SetKeyword(keyword, true);
}
void ShaderGlobals::DisableKeyword(PropertyId keyword) {
  SetKeyword(keyword, false);
}

bool ShaderGlobals::IsKeywordEnabled(PropertyId keyword) {
  const auto& keywords = AllGlobals().keywords;
  return static_cast<size_t>(keyword.Index()) < keywords.size() && keywords[keyword.Index()];
}

}  // namespace engine
