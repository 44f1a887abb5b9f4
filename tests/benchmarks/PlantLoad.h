/*
 * Loads the plant through a LoadManager in a world of its own, so that a benchmark can time the
 * load frame by frame. The constructor makes sure there is a file cache, builds the scene and
 * starts the load as a routine. Nothing proceeds until frames are run, which Finish and Cancel do
 * until the routine ends. The routine writes its outcome into result_, so Model may be called only
 * after Finish has returned.
 */
#pragma once

#include <thread>

#include "engine/core/Log.h"
#include "engine/core/World.h"
#include "model/LoadManager.h"
#include "model/tree/AssemblyDictionary.h"
#include "PlantFile.h"
#include "shell/ApplicationManager.h"
#include "shell/Managers.h"
#include "web/cache/FileCacheManager.h"

namespace brindlow {

// The main thread's own time: what else the machine does is left out.
inline double WorkMilliseconds() {
  timespec time{};
  clock_gettime(CLOCK_THREAD_CPUTIME_ID, &time);
  return static_cast<double>(time.tv_sec) * 1e3 + static_cast<double>(time.tv_nsec) / 1e6;
}

// The file is in the cache already.
class PlantCache : public FileCacheManager {
 public:
  PlantCache() : FileCacheManager(std::filesystem::temp_directory_path()) {}
  FilePath RequestCADModel(engine::Guid, engine::DateTime, ProgressCallback, bool) override { return bench::kPlant; }
};

// A scene with a load manager, and the load of one model in it.
class PlantLoad : public engine::Object, public IProgressIndicator {
 public:
  PlantLoad() {
    engine::Log::SetConsole(false);
    // A cache that is registered already stays, so a second load in the same process uses the
    // first one's.
    if (!Managers::Has<FileCacheManager>()) Managers::Add<FileCacheManager>(std::make_shared<PlantCache>());
    ApplicationManager::Instance().SetProgressIndicator(this);
    world_.Create("Models")->Add<AssemblyDictionary>();
    // The loader is inactive until its container is set, so that LoadManager does not become
    // active without one.
    engine::SceneObject* loader = world_.CreateInactive("Loader");
    manager_ = loader->Add<LoadManager>();
    manager_->SetModelContainer(world_.Create("Model"));
    loader->SetActive(true);
    Frame();
    // The routine keeps the address of result_, so this object must stay in place while the load
    // runs.
    routine_ = engine::StartRoutine(Run(manager_, &result_));
  }

  bool IsRunning() const { return routine_.IsRunning(); }
  double Frame() {  // milliseconds of work
    const double start = WorkMilliseconds();
    world_.RunFrame(0.01);
    const double taken = WorkMilliseconds() - start;
    std::this_thread::sleep_for(std::chrono::microseconds(500));  // as for a display
    return taken;
  }
  double Finish() {  // the longest frame
    double longest = 0;
    while (IsRunning()) longest = std::max(longest, Frame());
    // A failed load ends the benchmark, so no figure is reported for it.
    if (result_.IsError) throw std::runtime_error(result_.Error);
    return longest;
  }
  double Cancel() {  // seconds until it has ended
    const engine::Stopwatch watch;
    // This only asks for the end; frames have to go on until the routine has reached it.
    manager_->CancelLoad();
    while (IsRunning()) Frame();
    return watch.Seconds();
  }

  engine::SceneObject& Model() const { return *result_.ModelContainer; }

  std::string Message() const override { return message_; }
  float Progress() const { return progress_; }
  void ShowProgress(const std::string& message, std::function<void()>, bool) override { message_ = message; }
  void SetProgress(float value, bool) override { progress_ = value; }

 private:
  static engine::Routine Run(LoadManager* manager, LoadManagerResult* result) {
    auto file = std::make_shared<CADFile>();
    file->Name = "Plant";
    *result = co_await manager->ManageAsync(file, false);
    if (!result->IsError) manager->SetModelLayers(*result->ModelContainer);
  }

  std::string message_;
  float progress_ = 0;
  engine::World world_;
  LoadManager* manager_;
  LoadManagerResult result_;
  engine::RoutineHandle routine_;
};

}  // namespace brindlow
