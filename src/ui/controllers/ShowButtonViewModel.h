#pragma once

#include "engine/core/SceneObject.h"
#include "engine/data/Record.h"
#include "shell/PointerInterfaces.h"

namespace brindlow {

// A button that shows its background and border only while a ray is on it.
// In no scene yet.
class ShowButtonViewModel : public engine::Component, public IGazeEnterExitHandler {
  RECORD(ShowButtonViewModel);

 public:
  void OnGazeEnter(IGazeRay*) override { SetShown(true); }
  void OnGazeExit(IGazeRay*) override { SetShown(false); }
  std::string GetName() const override { return Owner().Name(); }

 protected:
  void OnStart() override { SetShown(false); }

 private:
  void SetShown(bool isShown);
  engine::Ref<engine::SceneObject> backPanel_, border_;
};

}  // namespace brindlow
