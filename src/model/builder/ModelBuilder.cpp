/*
 * Builds the engine objects of a model in two phases. A job first walks all objects, collects the
 * non-empty ones and each distinct material, adds up their sizes and decodes the pictures in
 * parallel. The coroutine then reserves room for the geometry and makes one mesh or material per
 * index through the task processor, filling the result it returns. The preparation points into the
 * details, so these must stay alive and unchanged until the end.
 */
#include "model/builder/ModelBuilder.h"

#include <unordered_set>

#include "engine/core/Tasks.h"
#include "engine/render/Renderer.h"
#include "model/builder/MaterialMaps.h"

namespace brindlow {
namespace {

using engine::Material;

constexpr size_t kManyVertices = 100'000;

// One material to make. The definition belongs to the details; maps stays empty until the parallel
// step of Prepare fills it.
struct UsedMaterial {
  std::string name;
  const MaterialDefinition* definition;
  std::vector<MaterialMap> maps;
};

// What the main thread is to make.
struct Preparation {
  std::vector<const ModelObject*> meshes;
  std::vector<UsedMaterial> materials;
  size_t vertexCount = 0, indexCount = 0;
  int64_t triangleCount = 0;
};

// Names must differ within one model only, so two models may each have a mesh of the same name.
// Objects without geometry count too, as this runs before they are filtered out.
void CheckNames(std::string_view modelName, const ModelData& model) {
  if (model.objects.size() < 2) return;
  std::unordered_set<std::string_view> names;
  for (const ModelObject& object : model.objects)
    if (!names.insert(object.name).second)
      throw std::runtime_error(fmt::format("The model '{}' has two meshes named '{}'", modelName, object.name));
}

Preparation Prepare(const IObjectDetailManager& details, const std::stop_token& cancel) {
  Preparation preparation;
  std::unordered_set<std::string_view> known;
  for (const std::string_view modelName : details.ModelNames()) {
    const ModelData& model = details.GetModel(modelName);
    CheckNames(modelName, model);
    for (const ModelObject& object : model.objects) {
      if (object.IsEmpty()) continue;
      preparation.meshes.push_back(&object);
      preparation.vertexCount += object.data.vertices.size();
      preparation.indexCount += object.data.indices.size();
      // Three indices make a triangle: 36 indices add 12, which the doubling below turns into 24.
      // Objects without faces add to the buffer sizes only.
      if (object.HasFaces()) preparation.triangleCount += static_cast<int64_t>(object.data.indices.size() / 3);
      // The insert succeeds for the first object with this name, so a material shared by many
      // meshes is made once.
      const bool isNew =
          !object.material.empty() && details.TotalMaterials() > 0 && known.insert(object.material).second;
      if (isNew)
        preparation.materials.push_back({object.material, &details.GetMaterialDefinition(object.material), {}});
    }
  }
  if (details.IsDoubleSided()) preparation.triangleCount *= 2;
  // Each call writes to the maps of its own entry and the vector no longer grows, so no lock is
  // needed. Entries reached after a cancel keep empty maps.
  engine::ParallelFor(preparation.materials.size(), 1, [&](size_t i) {
    if (!cancel.stop_requested()) preparation.materials[i].maps = DecodeMaps(*preparation.materials[i].definition);
  });
  return preparation;
}

float Luminance(const engine::Color& color) {
  return 0.299f * color.r + 0.587f * color.g + 0.114f * color.b;
}

void SetSurface(const MaterialDefinition& definition, bool ignoreSpecular, Material& material) {
  material.SetColor("_BaseColor", definition.diffuse);
  if (definition.HasShininess())
    material.SetFloat(material.Has("_Shininess") ? "_Shininess" : "_Smoothness", definition.shininess);
  if (definition.HasSpecular() && !ignoreSpecular) {
    // Without a specular colour in the shader its brightness becomes the metallic value: (1, 0.5,
    // 0) gives 0.299 + 0.2935 = 0.5925.
    if (material.Has("_SpecColor"))
      material.SetColor("_SpecColor", definition.specular);
    else
      material.SetFloat("_Metallic", Luminance(definition.specular));
  }
  if (definition.HasEmissive()) {
    material.SetColor("_EmissionColor", definition.emissive);
    material.EnableKeyword("_EMISSION");
  }
  // Has to come after the specular and shininess steps, since it replaces the values they may have
  // set.
  if (definition.HasMapFileType("Texture")) {
    material.SetFloat("_Metallic", 0);
    material.SetFloat("_Smoothness", 0);
  }
}

}  // namespace

std::shared_ptr<engine::Mesh> BuildModelResult::GetMesh(const ModelObject& object) const {
  // The key is the address, so the object must be the one held by the details; a copy with the
  // same content finds nothing.
  const auto found = meshes_.find(&object);
  return found == meshes_.end() ? nullptr : found->second;
}

const std::shared_ptr<Material>& BuildModelResult::GetMaterial(const std::string& name) const {
  const auto found = materials_.find(name);
  return found == materials_.end() ? fallbackMaterial_ : found->second;
}

std::shared_ptr<Material> ModelBuilder::CreateMaterial(const std::string& name,
                                                       const MaterialDefinition& definition) const {
  auto material = Material::Copy(definition.HasAlpha() ? *templates_.TransparentMaterial : *templates_.OpaqueMaterial);
  material->SetName(name);
  return material;
}

engine::Task<std::shared_ptr<const BuildModelResult>> ModelBuilder::BuildModelAsync(
    std::shared_ptr<IObjectDetailManager> details, bool ignoreSpecular, std::stop_token cancel, Progress progress) {
  // The job holds its own reference to the details, which keeps them alive while the worker reads
  // them.
  const auto prepare = [details, cancel] { return Prepare(*details, cancel); };
  Preparation preparation = co_await engine::StartJob(prepare, cancel);

  if (auto* renderer = engine::Renderer::Get()) {
    renderer->ReserveGeometry(preparation.vertexCount, preparation.indexCount);
    if (preparation.vertexCount > kManyVertices) co_await engine::NextFrame();  // reserving took this frame's time
  }

  auto result = std::make_shared<BuildModelResult>();
  result->triangleCount_ = preparation.triangleCount;
  result->meshes_.reserve(preparation.meshes.size());
  const int cull = details->IsDoubleSided() ? 0 : 2;
  // Indices run through the meshes first and then the materials: with 3 meshes and 2 materials, 3
  // is the first material and 4 the last.
  const auto make = [&](size_t i) {
    if (i < preparation.meshes.size()) {
      const ModelObject& object = *preparation.meshes[i];
      result->meshes_.emplace(&object, std::make_shared<engine::Mesh>(object.name, object.data));
      return;
    }
    UsedMaterial& used = preparation.materials[i - preparation.meshes.size()];
    const std::shared_ptr<Material> material = CreateMaterial(used.name, *used.definition);
    SetSurface(*used.definition, ignoreSpecular, *material);
    // Moves the pictures out of the preparation, so an index must not be made twice.
    ApplyMaps(std::move(used.maps), *material);
    material->SetInt("_Cull", cull);
    result->materials_.emplace(used.name, material);
  };
  MainThreadTaskProcessor processor(preparation.meshes.size() + preparation.materials.size(), make);
  co_await processor.ProcessTasksAsync(progress, cancel);

  // Made for every model, even one without materials, as GetMaterial returns it for each name it
  // does not find.
  result->fallbackMaterial_ = Material::Copy(*templates_.OpaqueMaterial);
  result->fallbackMaterial_->SetName(BuildModelResult::FALLBACK_MATERIAL);
  result->fallbackMaterial_->SetInt("_Cull", cull);
  co_return result;
}

}  // namespace brindlow
