#pragma once

#include <list>
#include <stop_token>

#include "engine/core/Component.h"
#include "engine/core/Event.h"
#include "engine/data/Record.h"
#include "model/ILoadManager.h"
#include "model/ModelLoadFactory.h"

namespace brindlow {

// The load manager of a scene: files come through the cache, progress goes to the shared display.
class LoadManager : public engine::Component, public ILoadManager {
  RECORD(LoadManager);

  // A model was built and is about to be handed over; whether it is a component.
  engine::Event<const LoadManagerResult&, bool> ModelLoadFinished;
  engine::Event<bool> PointCloudsChanged;  // whether there are any

  // Where the main model is built.
  void SetModelContainer(engine::SceneObject* container) { modelContainer_ = container; }

  bool CanCancel() const override { return !cancelTokens_.empty(); }
  bool IsComplete() const override { return isComplete_; }
  bool IsError() const override { return !error_.empty(); }
  const std::string& Error() const override { return error_; }
  void CancelLoad() override;
  engine::Task<LoadManagerResult> ManageAsync(std::shared_ptr<CADFile> file, bool isComponent) override;
  engine::Task<LoadManagerResult> ManageUngroupAsync(std::string folderPath, std::string binFileName) override;
  void SetModelLayers(engine::SceneObject& modelRoot) override;
  void Clear() override { factory_.Clear(); }

 protected:
  void OnWake() override;
  void OnDestroy() override;

 private:
  class RunningLoad;
  struct LoadRequest {
    std::string name;
    std::shared_ptr<CADFile> file;  // none for a file on this machine
    std::string path;
    bool isComponent;
  };
  engine::Task<LoadManagerResult> Manage(LoadRequest request);
  engine::Task<std::string> Fetch(std::shared_ptr<CADFile> file, std::stop_token cancel);
  engine::Task<LoadManagerResult> Build(LoadRequest request, std::stop_token cancel);
  engine::Task<LoadManagerResult> Finish(LoadRequest request, engine::Ref<engine::SceneObject> container,
                                         CreateModelResult model, std::stop_token cancel);
  void Show(const std::string& stage, float progress);

  engine::Ref<engine::SceneObject> modelContainer_;
  int taskLimit_ = 1;  // downloads at once, and builds at once
  std::list<std::stop_source> cancelTokens_;
  engine::Semaphore downloads_{1};
  ModelLoadFactory factory_;
  bool isComplete_ = true;
  std::string error_;
};

}  // namespace brindlow
