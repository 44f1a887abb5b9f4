/*
 * Reads a zip archive into memory, checks its scene and later builds it into the running world.
 * The constructor unpacks entry by entry into Content, decoding meshes and pictures under one
 * shared budget of bytes, and then has SceneCheck walk the parsed scene. Add() hands that document
 * to a SceneBuilder whose assets come from Content::GetAsset, which turns the decoded data into
 * engine objects on first demand. The split keeps the making of those objects out of the
 * constructor. Building uses up the content, so it works once.
 */
#include "engine/scene/ScenePackage.h"

#include "engine/core/Log.h"
#include "engine/data/Fields.h"
#include "engine/data/Zip.h"
#include "engine/render/MaterialFile.h"
#include "engine/render/MeshFile.h"
#include "engine/render/MeshShapes.h"
#include "engine/render/Texture.h"
#include "engine/scene/SceneBuilder.h"

namespace engine {
namespace {

// Objects right below the root have depth 1, so 64 levels pass and the 65th throws. This also
// bounds the recursion of the check.
constexpr int kDeepestNesting = 64;
constexpr uint64_t kMostBytes = ZipReader::kMostInMemory;  // of all files together, with their pictures decoded

template <class T>
using ByName = std::map<std::string, T, std::less<>>;

// Throws for anything but objects, the allowed components and their plain fields.
class SceneCheck {
 public:
  SceneCheck(const XmlDocument& document, std::span<const std::string_view> allowed)
      : document_(document), allowed_(allowed) {}

  void Run() const {
    const pugi::xml_node root = document_.Root();
    if (std::string_view(root.name()) != "Scene") document_.Fail(root, "the root is no <Scene>");
    // Elements of scene settings stand beside the objects and are passed over here.
    for (const pugi::xml_node node : root)
      if (IsElement(node) && !SceneSettings::Find(node.name())) CheckObject(node, 1);
  }

 private:
  void CheckObject(pugi::xml_node object, int depth) const {
    if (std::string_view(object.name()) != "Object") Refuse(object, object.name());
    if (depth > kDeepestNesting) document_.Fail(object, "objects are nested too deeply");
    for (const pugi::xml_node child : object) {
      if (!IsElement(child)) continue;
      // A name that is not on the list goes on to CheckObject, which refuses it unless it is
      // "Object". That keeps out other elements that the builder knows.
      if (std::ranges::find(allowed_, child.name()) != allowed_.end())
        CheckComponent(child);
      else
        CheckObject(child, depth + 1);
    }
  }

  void CheckComponent(pugi::xml_node component) const {
    const ComponentClass* componentClass = ComponentClass::Find(component.name());
    // Being on the list is not enough: the name must also belong to a registered class, whose
    // record is needed below.
    if (!componentClass) Refuse(component, component.name());
    const auto check = [&](std::string_view name) {
      const Field* field = componentClass->Record()->Find(name);
      if (field && field->type->kind == FieldKind::Event) Refuse(component, name);
    };
    // A field can be written as an attribute or as a child element, so events are looked for in
    // both.
    for (const pugi::xml_attribute attribute : component.attributes()) check(attribute.name());
    for (const pugi::xml_node child : component) check(child.name());
  }

  [[noreturn]] void Refuse(pugi::xml_node node, std::string_view what) const {
    document_.Fail(node, fmt::format("a scene package may not use \"{}\"", what));
  }

  const XmlDocument& document_;
  std::span<const std::string_view> allowed_;
};

}  // namespace

struct ScenePackage::Content {
  void ReadEntry(const ZipReader& zip, const std::string& name);
  void Spend(uint64_t bytes);
  std::shared_ptr<Object> GetAsset(const std::type_info& type, const std::string& name);
  std::shared_ptr<Object> MakeAsset(const std::type_info& type, const std::string& name);

  bool hasScenesFolder = false;
  int sceneCount = 0;
  std::string sceneFile, sceneText;
  // Declared after sceneText, and so destroyed before it.
  std::unique_ptr<XmlDocument> scene;  // points into sceneText
  ByName<std::string> materials;
  ByName<MeshData> meshes;
  ByName<Image> pictures;
  uint64_t bytesLeft = kMostBytes;
  std::map<std::pair<std::string, std::string>, std::shared_ptr<Object>> assets;  // by class and name
};

void ScenePackage::Content::Spend(uint64_t bytes) {
  // Compared before subtracting, as the unsigned rest would wrap around to a huge one.
  if (bytes > bytesLeft) throw DataError("the package is too large");
  bytesLeft -= bytes;
}

// Sorts an entry by its folder and ending; what fits no branch is skipped unread.
void ScenePackage::Content::ReadEntry(const ZipReader& zip, const std::string& name) {
  const auto read = [&] {
    // What is left of the budget is also the limit for this one file.
    Bytes bytes = zip.Read(name, bytesLeft).value();
    Spend(bytes.size());
    return bytes;
  };
  if (name.starts_with("scenes/")) {
    hasScenesFolder = true;
    // Each scene file is counted, but only the first is read: the count is 0 for it and at least 1
    // for those that follow.
    if (!name.ends_with(".xml") || sceneCount++ > 0) return;
    sceneFile = name;
    sceneText = AsText(read());
  } else if (name.starts_with("materials/") && name.ends_with(".xml")) {
    const std::string& text = materials[name] = AsText(read());
    // Parsed for its errors alone. The document is dropped and the text kept, from which MakeAsset
    // builds the material.
    XmlDocument(text, name);
  } else if (name.starts_with("meshes/") && name.ends_with(".obj")) {
    MeshData& mesh = meshes[name] = ReadObj(std::string(AsText(read())));
    mesh.Check();
    if (!mesh.fault.empty()) throw DataError(mesh.fault);
  } else if (name.starts_with("pictures/") && !name.ends_with('/')) {
    std::string fault;
    const Image& picture = pictures[name] = Image::Decode(read(), &fault);
    if (picture.IsEmpty()) throw DataError(fault);
    // A picture is paid for twice, as the file it was and as the pixels it became.
    Spend(picture.Pixels().size_bytes());
  }
}

std::shared_ptr<Object> ScenePackage::Content::GetAsset(const std::type_info& type, const std::string& name) {
  // The reference stays valid while MakeAsset runs, although a material adds its textures to the
  // same map: a std::map doesn't move its entries.
  std::shared_ptr<Object>& asset = assets[{type.name(), name}];
  if (!asset) asset = MakeAsset(type, name);
  if (!asset) throw DataError(fmt::format("the package has no {} \"{}\"", ClassName(type), name));
  return asset;
}

// Meshes and pictures are moved out of Content, so each can be made just once; GetAsset has to
// keep the result for later requests. Null means that there is no such asset.
std::shared_ptr<Object> ScenePackage::Content::MakeAsset(const std::type_info& type, const std::string& name) {
  if (type == typeid(Mesh)) {
    // Ready shapes come before the package's meshes. Meshes and pictures go by their full path in
    // the archive, but materials by their bare name: "Stone" is materials/Stone.xml.
    if (std::optional<MeshData> shape = shapes::ByName(name)) return std::make_shared<Mesh>(name, *std::move(shape));
    if (auto mesh = meshes.extract(name)) return std::make_shared<Mesh>(name, std::move(mesh.mapped()));
  } else if (type == typeid(Texture)) {
    if (auto picture = pictures.extract(name)) return std::make_shared<Texture>(name, std::move(picture.mapped()));
  } else if (const auto text = materials.find("materials/" + name + ".xml");
             type == typeid(Material) && text != materials.end()) {
    // Textures go through GetAsset, so materials that name the same picture share one texture, and
    // a missing picture throws.
    return ReadMaterial(name, text->second, [this](const std::string& file) {
      return std::static_pointer_cast<Texture>(GetAsset(typeid(Texture), file));
    });
  }
  return nullptr;
}

ScenePackage::ScenePackage(const std::filesystem::path& file, std::span<const std::string_view> allowedComponents)
    : content_(std::make_unique<Content>()) {
  const ZipReader zip(file);
  for (const ZipEntry& entry : zip.Entries()) {
    try {
      content_->ReadEntry(zip, entry.name);
    } catch (const DataError& error) {
      // Thrown anew to name the entry and the package, which the inner error may not know.
      throw DataError(fmt::format("{} in {}: {}", entry.name, file.filename().string(), error.what()));
    }
  }
  // A package without a scene is valid, but Add() must not be called on it.
  if (content_->sceneCount == 0) return;
  content_->scene =
      std::make_unique<XmlDocument>(content_->sceneText, (file.filename() / content_->sceneFile).string());
  SceneCheck(*content_->scene, allowedComponents).Run();
}

// Defined here because unique_ptr can only delete Content where the type is complete.
ScenePackage::~ScenePackage() = default;

bool ScenePackage::IsScenePackage() const {
  return content_->hasScenesFolder;
}

int ScenePackage::SceneCount() const {
  return content_->sceneCount;
}

ScenePackage::Added ScenePackage::Add() {
  assert(content_->scene);
  World& world = World::Get();
  Scene* const before = world.ActiveScene();
  // With its folder in the name, it is never taken for one of the program's own scenes.
  Scene* const scene = world.CreateScene(content_->scene->Source());
  // The builder isn't told of a scene, so the new one is made the active one while it builds. The
  // previous one is put back before the roots wake.
  world.SetActiveScene(scene);
  Issues issues;
  SceneBuilder builder(*content_->scene, issues, ScenePurpose::Use);
  builder.SetAssetSource(std::bind_front(&Content::GetAsset, content_.get()));
  const std::vector<SceneObject*> roots = builder.BuildScene();
  for (const Issue& issue : issues) Log::Error("[Scene] {}", issue.ToText());
  world.SetActiveScene(before);
  world.Activate(roots);
  // From here on only the objects hold the assets. Without its document the package can't be added
  // again, which the assert at the top relies on.
  content_->assets.clear();
  content_->scene = nullptr;
  return {scene, {roots.begin(), roots.end()}};
}

}  // namespace engine
