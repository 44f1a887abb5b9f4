// Loads a model file as the application does, without a window, and prints what it holds as JSON.
#include <fstream>
#include <set>

#include "engine/core/Log.h"
#include "engine/core/World.h"
#include "engine/data/Fields.h"
#include "engine/data/Json.h"
#include "engine/render/MeshRenderer.h"
#include "model/tree/AssemblyManager.h"
#include "model/tree/MeshNodeViewModel.h"
#include "ModelLoading.h"

using namespace brindlow;

namespace {

struct ModelInfo {
  RECORD(ModelInfo);
  int version = 0;
  std::string rootName;
  int nodes = 0;  // without the root
  int meshes = 0;
  int placedMeshes = 0;
  int64_t triangles = 0;
  float diameter = 0;  // metres
  std::vector<std::string> paths;
};
FIELDS(ModelInfo, FIELD(version), FIELD(rootName), FIELD(nodes), FIELD(meshes), FIELD(placedMeshes), FIELD(triangles),
       FIELD(diameter), FIELD(paths))

struct Failure {
  RECORD(Failure);
  std::string error;
};
FIELDS(Failure, FIELD(error))

void CountMeshes(const engine::SceneObject& container, ModelInfo& info) {
  // Compares meshes by address, so a shared one counts once: a bolt mesh placed eight times adds
  // one to meshes and eight to placedMeshes.
  std::set<const engine::Mesh*> meshes;
  for (const auto* renderer : container.GetAllBelow<engine::MeshRenderer>()) {
    meshes.insert(renderer->Mesh().get());
    ++info.placedMeshes;
  }
  info.meshes = static_cast<int>(meshes.size());
}

// The nodes are taken by value because a coroutine can outlast the call that started it, and a
// reference might then dangle. The container is a plain pointer and must live until the routine
// ends.
engine::Routine NameParts(engine::SceneObject* container, std::vector<NodeBounds> nodes) {
  engine::TimeSlice slice(100);
  // Each node gets its view model and bounds before the assembly is handed over in the next step.
  for (const NodeBounds& node : nodes) node.object->Add<MeshNodeViewModel>()->SetBounds(node.bounds);
  co_await AssemblyManager::Instance().ManageAssembly(container, nullptr, &slice);
}

ModelInfo Describe(const std::string& fileName) {
  // Local to this function, so the container goes with it; what is returned holds its own copies.
  engine::World world;
  engine::SceneObject* container = world.Create("Container");
  const CreateModelResult model = LoadModel(fileName, *container);
  ModelInfo info;
  // The first byte of the file is reported as its version, from 0 to 255, or -1 if nothing can be
  // read.
  info.version = std::ifstream(fileName, std::ios::binary).get();
  info.rootName = model.assemblyDefinition->RootName();
  // Takes off the root; an empty list gives 0 instead of -1.
  info.nodes = std::max(static_cast<int>(model.nodeBounds.size()) - 1, 0);
  info.triangles = model.trianglesInstanced;
  info.diameter = model.modelDiameter;
  CountMeshes(*container, info);
  // The names are complete once the routine has ended, so frames are run until then and the paths
  // are read afterwards.
  const engine::RoutineHandle naming = engine::StartRoutine(NameParts(container, model.nodeBounds));
  while (naming.IsRunning()) world.RunFrame(0.01);
  for (const MeshTree* part : AssemblyManager::Instance().ListInstances()) info.paths.push_back(part->InstanceName());
  return info;
}

}  // namespace

int main(int count, char** arguments) {
  if (count != 2) {
    fmt::print(stderr, "usage: model-info FILE\n");
    return 1;
  }
  // The result goes to standard output, where log lines would break the JSON.
  engine::Log::SetConsole(false);
  try {
    fmt::print("{}\n", engine::WriteJson(Describe(arguments[1]), 2));
    return 0;
  } catch (const std::exception& failure) {
    // A failure is printed as JSON on the same stream, so a caller can parse either outcome and
    // tell them apart by the exit code.
    fmt::print("{}\n", engine::WriteJson(Failure{failure.what()}, 2));
    return 1;
  }
}
