#pragma once

#include <functional>
#include <memory>
#include <span>
#include <string>
#include <string_view>
#include <vector>

#include "engine/core/SceneObject.h"

namespace engine {

// A loaded scene: the owner of its root objects. Files are loaded by engine/scene.
class Scene : public Object {
 public:
  const std::string& Name() const { return name_; }
  std::span<SceneObject* const> Roots() const { return {roots_.data(), roots_.size()}; }

 private:
  friend class World;
  friend class SceneObject;
  friend class Lifecycle;
  explicit Scene(std::string name) : name_(std::move(name)) {}
  std::string name_;
  PointerList<SceneObject> roots_;
};

// The phases of a frame, in order.
enum class Phase {
  Calls,    // continuations of background work and queued calls
  Devices,  // device and pointer events
  Physics,  // trigger volumes
  Start,
  Update,
  Routines,
  LateUpdate,
  Layout,  // of the user interface
  BeforeRender,
  Render,
  EndOfFrame,  // routines that wait for it
  Clean,       // deferred destruction, then scene loads that were asked for
};

// All scene objects of the program. One exists at a time; main thread only.
class World {
 public:
  World();
  ~World();
  static World& Get();
  static bool Exists();

  SceneObject* Create(std::string name, SceneObject* parent = nullptr);  // active, at the parent's place
  SceneObject* CreateInactive(std::string name, SceneObject* parent = nullptr);
  // Activates objects that belong together, as those of a loaded scene: the wake calls run in one go, by
  // order number.
  void Activate(std::span<SceneObject* const> objects);

  // At the end of the frame: disable and destroy calls, then every Ref reads none. Harmless twice.
  void Destroy(SceneObject* object);
  void Destroy(Component* component);  // gone from look-ups at once
  void DestroyNow(SceneObject* object);
  void DestroyNow(Component* component);

  // Scenes ------------------------------------------------------------------------------------
  Scene* CreateScene(std::string name);
  // A scene that look-ups, Scenes() and loads leave out, for the objects that templates are copied from.
  Scene* CreateStore(std::string name);
  void Unload(Scene* scene);  // at the end of the frame; not the scene of the kept objects
  Scene* KeptScene() const;
  std::span<Scene* const> Scenes() const;
  Scene* ActiveScene() const;  // where new roots go
  void SetActiveScene(Scene* scene);
  // Moves the object's root to a scene that no load unloads.
  void KeepAcrossLoads(SceneObject* object);

  template <class T>
  T* Find(Reach reach = Reach::ActiveOnly) const {
    T* first = nullptr;
    for (Scene* scene : Scenes())
      for (SceneObject* root : scene->Roots())
        if ((first = root->GetBelow<T>(reach))) return first;
    return nullptr;
  }
  template <class T>
  std::vector<T*> FindAll(Reach reach = Reach::ActiveOnly) const {
    std::vector<T*> all;
    for (Scene* scene : Scenes())
      for (SceneObject* root : scene->Roots())
        root->EachBelow<T>(reach, [&](T* found) {
          all.push_back(found);
          return false;
        });
    return all;
  }
  SceneObject* FindObject(std::string_view name, Reach reach = Reach::ActiveOnly) const;

  // Frames ------------------------------------------------------------------------------------
  // Runs one frame of `seconds` since the last one.
  void RunFrame(double seconds);
  // A step of an engine part in each frame; within a phase, after the world's own work, in order of
  // adding. Removed with its owner.
  void AddStep(Phase phase, Object* owner, std::function<void()> step);
  // Milliseconds that each phase of the last frame took, in the order of Phase.
  std::span<const double> PhaseTimes() const;
  void Quit();  // tells the components; RunFrame then does nothing more

  // Visits every object of `kind` that moved, or changed its layer, since the last call, once, with its
  // world matrix; those that are new to `kind` too. Not those that only moved with their carrier: see CarriedItems.
  // Renderers and colliders mark their objects with SetTracked.
  enum class Tracked : uint8_t { Renderer = 1, Collider = 2 };
  void DrainMoved(Tracked kind, const std::function<void(SceneObject&, const Mat4&)>& visit);
  void SetTracked(SceneObject* object, Tracked kind, bool on);

 private:
  friend class SceneObject;
  friend class Component;
  friend class Lifecycle;
  void RunSteps(Phase phase);
  void UnloadScenes();
  void DestroyRoots(engine::Scene& scene);
  void NoteMoved(SceneObject& object, uint8_t kinds);
  struct State;
  std::unique_ptr<State> state_;
};

}  // namespace engine
