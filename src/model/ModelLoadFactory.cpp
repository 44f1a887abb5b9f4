/*
 * Brings a model file into a container in stages: reading, building meshes, creating objects and
 * rendering. CreateModelFromFileAsync waits for a turn, GetModel reads and builds the file or
 * waits for the request that is already doing so, and CreateModel places the shared result below
 * the container. Progress goes to the caller's handler, and SharedModel also keeps its latest
 * state for those who wait. A failed stage travels up as StageFailure and becomes a result with a
 * message.
 */
#include "model/ModelLoadFactory.h"

#include "engine/core/Log.h"

namespace brindlow {

using engine::Log;
using engine::Task;

namespace {

// Ends a request. Its text names the stage, and is shown to the user.
struct StageFailure : std::runtime_error {
  using runtime_error::runtime_error;
};

// Logs a std::exception that ends the work and throws a StageFailure in its place, with a text
// such as "Load failed (reason)". The name is kept as a pointer, so it has to outlive the task.
template <class T>
Task<T> Stage(const char* name, Task<T> work) {
  try {
    co_return co_await work;
  } catch (const std::exception& failure) {
    Log::Error("[Load] {} failed: {}", name, failure.what());
    throw StageFailure(fmt::format("{} failed ({})", name, failure.what()));
  }
}

CreateModelResult Failure(std::string message) {
  CreateModelResult result;
  result.errorMessage = std::move(message);
  return result;
}

}  // namespace

// What all placements of a file share. The first request for the file makes it, while others wait.
struct ModelLoadFactory::SharedModel {
  bool isInWork = true;
  EProgressStage stage = EProgressStage::Loading;
  int percent = 0;
  // Stays empty after a cancellation, which tells those who wait to start over instead of failing
  // too.
  std::string error;
  LoadModelFileResult file;
  std::shared_ptr<const BuildModelResult> objects;  // none after a failure
};

// Leaves nothing behind of a model that could not be made: the next request begins anew.
struct ModelLoadFactory::Making {
  // Runs however the making ends. The entry goes only if it is still this model, as Clear may have
  // emptied the map and a newer request may have put its own there.
  ~Making() {
    model->isInWork = false;
    if (model->objects || !factory) return;
    const auto known = factory->models_.find(fileName);
    if (known != factory->models_.end() && known->second == model) factory->models_.erase(known);
  }
  engine::Ref<ModelLoadFactory> factory;
  std::string fileName;
  std::shared_ptr<SharedModel> model;
};

void ModelLoadFactory::Initialise(ModelMaterials materials, MeshObjectSettings settings, int taskLimit) {
  materials_ = std::move(materials);
  settings_ = std::move(settings);
  settings_.pointCloudMaterial = materials_.PointCloudMaterial;
  semaphore_.emplace(taskLimit);
}

Task<CreateModelResult> ModelLoadFactory::CreateModelFromFileAsync(engine::Ref<engine::SceneObject> container,
                                                                   ModelFileRequest request, std::stop_token cancel,
                                                                   ProgressHandler progress) {
  // The semaphore comes from Initialise as well, so a request made before that has to end here,
  // ahead of its use.
  if (!materials_.OpaqueMaterial || !materials_.TransparentMaterial || !materials_.PointCloudMaterial)
    co_return Failure("Load failed (materials have not been initialised)");
  std::error_code ignored;
  if (!std::filesystem::is_regular_file(request.fileName, ignored))
    co_return Failure("Load failed (file not found: " + request.fileName + ")");
  // Stands outside the try, so a cancellation while waiting leaves as an exception. The turn is
  // held until the coroutine ends.
  const auto turn = co_await semaphore_->Take(cancel);
  Log::Info("[Load] Loading Model: {}", request.fileName);
  CreateModelResult result;
  try {
    result = co_await CreateModel(container, request, cancel, progress);
  } catch (const StageFailure& failure) {
    result = Failure(failure.what());
    if (!cancel.stop_requested()) models_.erase(request.fileName);  // the next request looks at the file again
  }
  Log::Info("[Load] Completed loading: {}", request.fileName);
  co_return result;
}

Task<CreateModelResult> ModelLoadFactory::CreateModel(engine::Ref<engine::SceneObject> container,
                                                      ModelFileRequest request, std::stop_token cancel,
                                                      ProgressHandler progress) {
  const std::shared_ptr<const SharedModel> model = co_await GetModel(request, cancel, progress);
  co_await engine::NextFrame();
  // The container may have been destroyed during the waits above.
  if (!container) co_return Failure("Build failed (there is no place for the model any more)");
  const auto tell = [&progress](EProgressStage stage) {
    return [stage, &progress](int percent) { progress(stage, percent); };
  };
  AssemblyBuilder builder(container, settings_);
  BuildAssemblyResult built =
      co_await Stage("Build", builder.BuildAssemblyAsync(model->file.Details(), model->file.Assembly(), model->objects,
                                                         cancel, tell(EProgressStage::Creating)));
  co_await engine::NextFrame();
  co_await Stage("Render", builder.RenderAssemblyAsync(cancel, tell(EProgressStage::Rendering)));

  CreateModelResult result;
  result.hasCompletedSuccessfully = true;
  result.modelRoot = container;
  // Counts the shared meshes, while the next figure is of this placement: one mesh of 100
  // triangles placed three times gives 100 and 300.
  result.trianglesDefined = model->objects->Triangles();
  result.trianglesInstanced = built.trianglesInstanced;
  result.unitScale = built.unitScale;
  result.modelDiameter = built.modelDiameter;
  result.assemblyDefinition = model->file.Assembly();
  result.nodeBounds = std::move(built.nodeBounds);
  co_return result;
}

Task<std::shared_ptr<const ModelLoadFactory::SharedModel>> ModelLoadFactory::GetModel(ModelFileRequest request,
                                                                                      std::stop_token cancel,
                                                                                      ProgressHandler progress) {
  // Looks the file up anew in each round, since the map may change during the waits and an
  // iterator kept over them could be invalid.
  for (auto known = models_.find(request.fileName); known != models_.end(); known = models_.find(request.fileName)) {
    const std::shared_ptr<SharedModel> model = known->second;
    while (model->isInWork) {
      progress(model->stage, model->percent);
      co_await engine::RealSeconds(0.1);
      // Ends this wait alone; the request that makes the model goes on.
      if (cancel.stop_requested()) throw StageFailure("Load failed (cancelled)");
    }
    if (model->objects) co_return model;
    if (!model->error.empty()) throw StageFailure(model->error);
    // The first request for this file was cancelled: this one starts over.
  }
  const auto model = std::make_shared<SharedModel>();
  // Nothing is awaited between the failed lookup and this line, so two requests can't both become
  // the maker.
  models_[request.fileName] = model;
  // Outlives the catch below, so the error is set before isInWork turns false and those who wait
  // read it.
  const Making making{this, request.fileName, model};
  try {
    co_await ReadAndBuild(model, request, cancel, progress);
  } catch (const StageFailure& failure) {
    if (!cancel.stop_requested()) model->error = failure.what();
    throw;
  }
  co_return model;
}

Task<> ModelLoadFactory::ReadAndBuild(std::shared_ptr<SharedModel> model, ModelFileRequest request,
                                      std::stop_token cancel, ProgressHandler progress) {
  const auto tell = [&](EProgressStage stage) {
    return [stage, &model, &progress](int percent) {
      model->stage = stage;
      model->percent = percent;
      progress(stage, percent);
    };
  };
  LoadModelFile file(request.fileName);
  model->file =
      co_await Stage("Load", file.LoadModelAsync(request.isDoubleSided, cancel, tell(EProgressStage::Loading)));
  if (model->file.Assembly()->RootName().empty()) throw StageFailure("Load failed (assembly not valid)");
  co_await engine::NextFrame();
  ModelBuilder builder(materials_);
  // Set last, since its presence is what marks the model as made.
  model->objects = co_await Stage("Build", builder.BuildModelAsync(model->file.Details(), request.ignoreSpecular,
                                                                   cancel, tell(EProgressStage::Building)));
}

// Models in use stay alive through their users; loads under way are no longer tracked.
void ModelLoadFactory::Clear() {
  // A request after this reads its file again, even if earlier placements remain.
  models_.clear();
  if (settings_.pointCloudListener) settings_.pointCloudListener(false);
}

}  // namespace brindlow
