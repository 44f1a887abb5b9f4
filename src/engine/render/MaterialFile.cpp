// Materials written as files: assets/materials/<name>.xml. In scenes: materials="Steel".
#include "engine/render/MaterialFile.h"

#include "engine/core/Log.h"
#include "engine/core/Tasks.h"
#include "engine/data/Fields.h"
#include "engine/data/Xml.h"
#include "engine/render/Texture.h"
#include "engine/scene/Assets.h"

namespace engine {
namespace {

struct Number {
  RECORD(Number);
  std::string name;
  float value = 0;
};
FIELDS(Number, FIELD(name).Attr(), FIELD(value).Attr())

struct Shade {
  RECORD(Shade, "Color");
  std::string name;
  float red = 1, green = 1, blue = 1, alpha = 1;
};
FIELDS(Shade, FIELD(name).Attr(), FIELD(red).Attr(), FIELD(green).Attr(), FIELD(blue).Attr(), FIELD(alpha).Attr())

struct Picture {
  RECORD(Picture);
  std::string name;
  std::string file;
};
FIELDS(Picture, FIELD(name).Attr(), FIELD(file).Attr())

struct MaterialFile {
  // The form of a whole material file. seeThrough picks the template to start from; the lists then
  // overwrite single values of it.
  RECORD(MaterialFile, "Material");
  std::string shader = "Lit";
  bool seeThrough = false;
  std::vector<Number> numbers;
  std::vector<Shade> colors;
  std::vector<Picture> pictures;
  std::vector<std::string> keywords;
};
FIELDS(MaterialFile, FIELD(shader).Attr(), FIELD(seeThrough).Attr(), FIELD(numbers).Flat("Number"),
       FIELD(colors).Flat("Color"), FIELD(pictures).Flat("Picture"), FIELD(keywords).Flat("Keyword"))

std::filesystem::path FileOf(const std::string& name) {
  return Assets::Folder() / "materials" / (name + ".xml");
}

// Decoding a sky takes longer than a frame: its texture is grey until a worker has done it.
std::shared_ptr<Texture> FindPicture(const std::string& name) {
  constexpr uintmax_t kLargeFile = 64'000;
  const std::filesystem::path file = Assets::Folder() / name;
  std::error_code error;
  // When the size can't be read, file_size gives the largest uintmax_t, which would pass for a
  // large file. Testing the error as well sends a missing file to Assets::Get instead of to a
  // worker.
  if (std::filesystem::file_size(file, error) < kLargeFile || error) return Assets::Get<Texture>(name);
  auto texture = std::make_shared<Texture>(file.stem().string(), Image(1, 1, {128, 128, 128, 255}));
  // The job holds the texture weakly, so that it can be freed while the picture is still being
  // decoded; the result is then dropped.
  StartJob([file, target = std::weak_ptr(texture)] {
    std::string fault;
    auto image = std::make_shared<Image>(Image::Load(file, &fault));
    if (image->IsEmpty()) Log::Error("[Render] The picture {} can't be shown: {}", file.string(), fault);
    // The worker only decodes; the texture is touched on the main thread. The image sits in a
    // shared pointer so that both closures can hold it without copying its pixels.
    OnMainThread([target, image] {
      if (const auto texture = target.lock()) texture->SetImage(std::move(*image));
    });
  });
  return texture;
}

std::shared_ptr<Material> Load(const std::string& name) {
  return ReadMaterial(name, ReadFile(FileOf(name)), FindPicture);
}

// Finds what is wrong with a material without building it: first the file, then the shader, then
// its properties and pictures. Gives the first fault found, or an empty string.
std::string FindFault(const std::string& name) {
  std::error_code error;
  if (!std::filesystem::is_regular_file(FileOf(name), error))
    return fmt::format("there is no file materials/{}.xml", name);
  const auto file = ReadXmlFile<MaterialFile>(FileOf(name));
  const Shader* shader = Shader::Find(file.shader);
  if (!shader) return fmt::format("there is no shader \"{}\"", file.shader);
  std::string fault;
  const auto check = [&](const std::string& property) {
    if (fault.empty() && !shader->Has(property)) fault = fmt::format("\"{}\" has no {}", file.shader, property);
  };
  for (const Number& number : file.numbers) check(number.name);
  for (const Shade& color : file.colors) check(color.name);
  for (const Picture& picture : file.pictures) {
    check(picture.name);
    // The initialiser runs before the condition, so a picture is looked up even when a fault is
    // already known; the older fault still wins.
    if (const std::string why = Assets::Fault(typeid(Texture), picture.file); fault.empty() && !why.empty())
      fault = fmt::format("\"{}\": {}", picture.file, why);
  }
  return fault;
}

ASSET(Material, Load, FindFault, "materials");

}  // namespace

std::shared_ptr<Material> ReadMaterial(const std::string& name, std::string_view text, const FindTexture& findTexture) {
  const auto file = ReadXml<MaterialFile>(text, {.source = name});
  // SeeThrough brings the values of a transparent surface, but also a shader of its own, which the
  // next step sets to the file's.
  std::shared_ptr<Material> material =
      file.seeThrough ? Material::SeeThrough({}) : std::make_shared<Material>(file.shader);
  // Must come before the values below: setting a property that the current shader lacks does
  // nothing, so a value meant for the file's shader could be lost. An unknown name leaves the
  // shader that the material was built with.
  if (const Shader* shader = Shader::Find(file.shader)) material->SetShader(*shader);
  material->SetName(name);
  for (const Number& number : file.numbers) material->SetFloat(number.name, number.value);
  for (const Shade& color : file.colors)
    material->SetColor(color.name, {color.red, color.green, color.blue, color.alpha});
  for (const Picture& picture : file.pictures) material->SetTexture(picture.name, findTexture(picture.file));
  for (const std::string& keyword : file.keywords) material->EnableKeyword(keyword);
  return material;
}

}  // namespace engine
