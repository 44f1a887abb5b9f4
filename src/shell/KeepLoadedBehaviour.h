#pragma once

#include <string>

#include "engine/core/Component.h"
#include "engine/data/Record.h"

namespace engine {
class Scene;
}

namespace brindlow {

// Keeps its object when scenes are loaded.
class KeepLoadedBehaviour : public engine::Component {
  RECORD(KeepLoadedBehaviour);

 public:
  void Unload();  // destroys the object

 protected:
  void OnWake() override;
  void OnStart() override;

 private:
  void OnSceneLoaded(engine::Scene* scene);
  bool removeOnReload_ = true;  // destroyed when the scene that made it is loaded again
  std::string creationScene_;
};

}  // namespace brindlow
