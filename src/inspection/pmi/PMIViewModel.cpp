/*
 * Turns loaded definitions into scene objects and a tree of linked elements, spread over frames.
 * ShowPMIView stores the definitions, starts the build routine and announces them before anything
 * is built. For each definition the routine makes a parent object, then goes through the parts
 * recursively: dimension meshes first, then groups by type, sub-parts and views. One Build is
 * passed along by reference and carries the time slice, the parent object and the count of skipped
 * items. DefinitionProcessed tells the user interface when a definition can be listed.
 */
#include "inspection/pmi/PMIViewModel.h"

#include "engine/core/Log.h"
#include "engine/core/Tasks.h"
#include "engine/data/Fields.h"
#include "engine/render/MeshRenderer.h"
#include "engine/render/Renderer.h"
#include "engine/scene/Template.h"
#include "inspection/pmi/DimensionMesh.h"
#include "model/ModelScale.h"
#include "model/tree/AssemblyManager.h"

namespace brindlow {

using engine::Log;
using engine::SceneObject;
using engine::Vec3;

COMPONENT(PMIViewModel, FIELD(pmiDefinition_).Required(), FIELD(pmiDimension_).Required(),
          FIELD(fsolMaterial_).Required())

namespace {

// A worker builds the meshes of unusually large dimensions, which would take too long for a frame.
engine::Task<DimensionMesh> MeshOf(std::shared_ptr<const PMIDimension> dimension) {
  constexpr size_t kMostOnMainThread = 10'000;
  size_t items = dimension->DimensionLines.size();
  // Each block counts as one plus its vertices and faces. With 2,000 lines and three blocks of
  // 1,000 vertices and 2,000 faces, that is 2,000 + 3 * 3,001 = 11,003, so a worker builds the
  // mesh.
  for (const PMIFsol& block : dimension->Fsols) items += 1 + block.Vertices.size() + block.Faces.size();
  // Capturing the shared pointer by value keeps the dimension alive while a worker reads it.
  const auto build = [dimension] { return DimensionMesh::Build(*dimension); };
  if (items <= kMostOnMainThread) co_return build();
  co_return co_await engine::StartJob(build);
}

// Makes one group for each distinct type, in order of first appearance: types A, B, A give two
// groups, the first with two dimensions. The map's keys are views of the dimensions' own Type
// strings, which therefore must not change during the loop.
void GroupByType(PMIContainer& owner) {
  std::unordered_map<std::string_view, PMIElement*> groups;
  for (const auto& dimension : owner.Dimensions) {
    PMIElement*& group = groups[dimension->Type];
    if (!group) {
      group = owner.PMISymbolGroupings.emplace_back(std::make_unique<PMIElement>()).get();
      group->SetPMIElementValues(dimension->Type);
      owner.AddChildElement(*group);
    }
    group->AddChildElement(*dimension);
  }
}

void GeneratePMIView3D(PMIView& view, PMIContainer& owner, const std::unordered_map<int, PMIDimension*>& dimensions) {
  view.SetPMIElementValues(view.ViewName);
  // Ids that the owner has no dimension for are left out without a message.
  for (const ViewDimension& listed : view.ViewDimensions)
    if (const auto found = dimensions.find(listed.id); found != dimensions.end()) view.AddChildElement(*found->second);
  owner.AddChildElement(view);
}

}  // namespace

void PMIViewModel::ShowPMIView(Definitions definitions, SceneObject& modelRoot) {
  assert(!definitions.empty());
  // An earlier build holds references into the definitions replaced below, so it has to stop
  // first.
  StopAllRoutines();
  pmiDefinitions_ = std::move(definitions);
  pmiDef_ = pmiDefinitions_.front();
  modelRoot_ = &modelRoot;
  AssemblyManager::Instance().Top();  // dimensions are drawn for the assembled model
  StartRoutine(CreatePMIDefinitionStructure());
  PMIViewModelLoaded();
}

void PMIViewModel::SelectedPMIDefinitionChanged(std::shared_ptr<PMIDefinition> definition) {
  pmiDef_ = std::move(definition);
  CurrentPMIDefinitionChanged(pmiDef_);
}

// Builds the definitions one after another, so that each frame has only one time slice of this work.
engine::Routine PMIViewModel::CreatePMIDefinitionStructure() {
  co_await engine::NextFrame();  // opening the panel has used up this frame
  Build build;
  for (const auto& definition : pmiDefinitions_) {
    Log::Info("Creating PMI Definition Structure");
    build.skipped = 0;
    // A failure ends only this definition: it is logged, and the next one is still built.
    try {
      co_await GeneratePMIDefinition(*definition, build);
    } catch (const std::exception& failure) {
      Log::Warning("The PMI \"{}\" was not built completely: {}", definition->Tag, failure.what());
    }
    if (build.skipped > 0)
      Log::Warning("The PMI \"{}\" has {} damaged lines or faces, which are not drawn", definition->Tag, build.skipped);
    // Set after a failure too, since SinglePMIControlPanel waits for it and would otherwise never
    // list the definition.
    definition->DefinitionProcessed = true;
  }
}

engine::Routine PMIViewModel::GeneratePMIDefinition(PMIDefinition& definition, Build& build) {
  definition.InitialiseRoot();  // before an empty root part is removed
  if (!definition.DefinitionSanitized) definition.SanitizeElement();
  if (!modelRoot_) throw std::runtime_error("its model is gone");
  SceneObject* object = pmiDefinition_->Make(modelRoot_);
  object->SetLocalScale(Vec3(TransformExtensions::GetModelScale(modelRoot_) * definition.RootScale));
  definition.SetPMIElementValues(definition.Tag, object);
  build.definitionObject = object;
  co_await GeneratePMIPart(definition, 1, build);
}

engine::Routine PMIViewModel::GeneratePMIPart(PMIContainer& part, float scale, Build& build) {
  // Comes before the views, which look up their dimensions in the map it returns.
  const DimensionsById dimensions = co_await GeneratePMIDimensionsRoutine(part, scale, build);
  GroupByType(part);
  for (const auto& subPart : part.Parts) {
    subPart->SetPMIElementValues(subPart->Tag);
    part.AddChildElement(*subPart);
    // The sub-part's own scale is passed, not multiplied by this part's, since the dimension
    // objects are all direct children of the definition's object.
    co_await GeneratePMIPart(*subPart, subPart->Scale(), build);
  }
  for (const auto& view : part.Views) {
    GeneratePMIView3D(*view, part, dimensions);
    co_await build.slice;
  }
}

engine::Task<PMIViewModel::DimensionsById> PMIViewModel::GeneratePMIDimensionsRoutine(PMIContainer& owner, float scale,
                                                                                      Build& build) {
  DimensionsById byId;
  for (const auto& dimension : owner.Dimensions) {
    co_await build.slice;
    DimensionMesh mesh = co_await MeshOf(dimension);
    // The object can be destroyed while this routine waits for its slice or for a worker.
    if (!build.definitionObject) throw std::runtime_error("its model is gone");
    build.skipped += mesh.skipped;
    MakeDimensionObject(*dimension, std::move(mesh.data), scale, *build.definitionObject);
    engine::Renderer::CatchUp();  // the upload counts against the slice
    if (!byId.emplace(dimension->ID, dimension.get()).second)
      Log::Warning("The PMI dimension \"{}\" repeats the id {}: views show the first", dimension->Tag, dimension->ID);
  }
  co_return byId;
}

void PMIViewModel::MakeDimensionObject(PMIDimension& dimension, engine::MeshData mesh, float scale,
                                       SceneObject& parent) {
  SceneObject* object = pmiDimension_->Make(&parent);
  // Undoes the part's scale: a scale of 4 gives 0.25.
  object->SetLocalScale(Vec3(1 / scale));
  auto* renderer = object->Get<engine::MeshRenderer>();
  engine::Renderable::Materials materials = renderer->SharedMaterials();
  // Gives each mesh part a material. With one in the template and three parts, two are added;
  // surplus ones are cut off.
  materials.resize(mesh.parts.size(), fsolMaterial_);  // the colours are the vertices'
  renderer->SetSharedMaterials(std::move(materials));
  renderer->SetMesh(std::make_shared<engine::Mesh>(dimension.Tag, std::move(mesh)));
  dimension.SetPMIElementValues(dimension.Tag, object);
}

}  // namespace brindlow
