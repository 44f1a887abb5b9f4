#pragma once

#include <memory>
#include <string>
#include <string_view>

#include "engine/core/Event.h"
#include "engine/core/World.h"

namespace engine {

// The state of a requested load. Copies refer to the same one.
class SceneLoad {
 public:
  bool IsDone() const { return state_ && state_->isDone; }  // also after a failure
  bool HasFailed() const { return state_ && state_->hasFailed; }
  Scene* Loaded() const { return state_ ? state_->scene.Get() : nullptr; }  // none before the end, or after a failure

 private:
  friend class Scenes;
  struct State {
    bool isDone = false, hasFailed = false;
    Ref<Scene> scene;
  };
  std::shared_ptr<State> state_;
};

// Loads the files below assets/scenes by name: "Visualisation" is assets/scenes/Visualisation.xml.
// Loads happen in order, after the calls of the frame they are ready in. A file that can't be read is
// logged, and the scenes stay as they are. Main thread.
class Scenes {
 public:
  static SceneLoad Load(std::string name);  // in place of all others but the kept objects; becomes the active one
  static SceneLoad Add(std::string name);
  // Reads the file on a worker first; frames go on meanwhile. A scene that is still to be added when a load takes the
  // others' place is dropped: its load has failed.
  static SceneLoad LoadInBackground(std::string name);
  static SceneLoad AddInBackground(std::string name);

  static Scene* Find(std::string_view name);  // none when it is not loaded
  static void Unload(std::string_view name);  // at the end of the frame

  // After all of the scene has woken.
  static Event<Scene*>& Loaded();

 private:
  static SceneLoad Ask(std::string name, bool isAlone, bool inBackground);
};

}  // namespace engine
