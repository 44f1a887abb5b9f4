#pragma once

#include <functional>
#include <map>
#include <memory>
#include <optional>
#include <stop_token>
#include <string>

#include "engine/core/Routine.h"
#include "engine/core/Tasks.h"
#include "engine/data/Record.h"
#include "model/builder/AssemblyBuilder.h"
#include "model/builder/ModelBuilder.h"
#include "model/file/LoadModelFile.h"
#include "model/ModelMaterials.h"

namespace brindlow {

enum class EProgressStage { None, Loading, Building, Creating, Rendering };
ENUM_NAMES(EProgressStage, None, Loading, Building, Creating, Rendering)

// A model to load. The options of the first request for a file apply to all of its placements.
struct ModelFileRequest {
  std::string fileName;
  bool isDoubleSided = false;
  bool ignoreSpecular = false;
};

struct CreateModelResult {
  bool hasCompletedSuccessfully = false;
  std::string errorMessage;                    // for the user; empty on success
  engine::Ref<engine::SceneObject> modelRoot;  // the container
  int64_t trianglesDefined = 0;                // each mesh counted once
  int64_t trianglesInstanced = 0;              // as placed
  float unitScale = 0;                         // metres in a file unit
  float modelDiameter = 0;                     // metres
  std::shared_ptr<IAssemblyDefinition> assemblyDefinition;
  std::vector<NodeBounds> nodeBounds;
};

// Turns a model file into scene objects below a container. A file is read, and its meshes and materials
// are built, once until Clear, however often it is placed. Main thread.
class ModelLoadFactory : public engine::Object {
 public:
  using ProgressHandler = std::function<void(EProgressStage stage, int percent)>;

  // `taskLimit`: how many requests are worked on at once; the others wait in order.
  void Initialise(ModelMaterials materials, MeshObjectSettings settings, int taskLimit);

  // A failure is reported in the result, and leaves nothing in the container. Throws engine::Cancelled only when
  // cancelled before its turn came.
  engine::Task<CreateModelResult> CreateModelFromFileAsync(engine::Ref<engine::SceneObject> container,
                                                           ModelFileRequest request, std::stop_token cancel,
                                                           ProgressHandler progress);
  void Clear();

 private:
  struct SharedModel;
  struct Making;
  engine::Task<std::shared_ptr<const SharedModel>> GetModel(ModelFileRequest request, std::stop_token cancel,
                                                            ProgressHandler progress);
  engine::Task<> ReadAndBuild(std::shared_ptr<SharedModel> model, ModelFileRequest request, std::stop_token cancel,
                              ProgressHandler progress);
  engine::Task<CreateModelResult> CreateModel(engine::Ref<engine::SceneObject> container, ModelFileRequest request,
                                              std::stop_token cancel, ProgressHandler progress);

  std::map<std::string, std::shared_ptr<SharedModel>> models_;  // by file name
  ModelMaterials materials_;
  MeshObjectSettings settings_;
  std::optional<engine::Semaphore> semaphore_;
};

}  // namespace brindlow
