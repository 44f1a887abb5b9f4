#pragma once

#include <functional>
#include <string_view>

#include "engine/core/Object.h"
#include "engine/core/Routine.h"

namespace engine {

class Collider;
class ComponentClass;
class SceneObject;

// A piece of behaviour or data on a scene object, made with SceneObject::Add and owned by it.
//
// The calls below reach only classes that override them; keep them protected and the class not
// final. A class may set `static constexpr int kOrder` (default 0): lower numbers wake and start
// first; and `using Requires = Companions<A, B>`, which are then added too.
class Component : public Object {
 public:
  SceneObject& Owner() const { return *owner_; }
  const ComponentClass& Class() const { return *class_; }

  // A disabled component gets no per-frame calls; its routines and event handlers go on.
  bool IsEnabled() const { return enabled_; }
  void SetEnabled(bool enabled);
  bool IsActiveAndEnabled() const;
  bool HasWoken() const { return woken_; }

  // Runs the routine's first step now. It ends when it is stopped, when the owner becomes inactive,
  // or when the owner or this component is destroyed.
  RoutineHandle StartRoutine(Routine routine);
  void StopAllRoutines();  // those this component started

  // Calls `call` after `first` seconds of game time and then every `interval` seconds, several times in
  // a slow frame, until it is stopped or this component destroyed; also while the owner is inactive.
  RoutineHandle CallEvery(float interval, std::function<void()> call, float first = 0);
  RoutineHandle CallAfter(float seconds, std::function<void()> call);

 protected:
  virtual void OnWake() {}  // once, when the owner is first active, even if disabled
  virtual void OnEnable() {}
  virtual void OnStart() {}         // once, after every wake of the same load, before the first update
  virtual void OnUpdate() {}        // each frame
  virtual void OnLateUpdate() {}    // each frame, after all updates and routines
  virtual void OnBeforeRender() {}  // each frame, after the interface's layout
  virtual void OnDisable() {}
  virtual void OnDestroy() {}  // only if it has woken
  virtual void OnQuit() {}     // the application ends
  virtual void OnTriggerEnter(Collider&) {}
  virtual void OnTriggerExit(Collider&) {}

 private:
  friend class ComponentCalls;
  friend class Lifecycle;
  friend class SceneObject;
  friend class World;
  SceneObject* owner_ = nullptr;
  const ComponentClass* class_ = nullptr;
  uint32_t frameIndex_ = 0;  // place in the lifecycle's list of its class
  bool enabled_ : 1 = true;
  bool running_ : 1 = false;  // between its enable and disable calls
  bool woken_ : 1 = false;
  bool started_ : 1 = false;
  bool dying_ : 1 = false;
};

template <class... Classes>
struct Companions {};

}  // namespace engine
