#pragma once

#include "engine/core/Component.h"
#include "engine/core/ComponentClass.h"
#include "engine/core/SceneObject.h"

namespace engine {

// Makes a component's protected calls, for other parts of the engine. What a call throws is logged and ends only that
// call.
class ComponentCalls {
 public:
  static void Wake(Component& c) {
    Guard(c, "OnWake", [&] { c.OnWake(); });
  }
  static void Enable(Component& c) {
    Guard(c, "OnEnable", [&] { c.OnEnable(); });
  }
  static void Start(Component& c) {
    Guard(c, "OnStart", [&] { c.OnStart(); });
  }
  static void Update(Component& c) {
    Guard(c, "OnUpdate", [&] { c.OnUpdate(); });
  }
  static void LateUpdate(Component& c) {
    Guard(c, "OnLateUpdate", [&] { c.OnLateUpdate(); });
  }
  static void BeforeRender(Component& c) {
    Guard(c, "OnBeforeRender", [&] { c.OnBeforeRender(); });
  }
  static void Disable(Component& c) {
    Guard(c, "OnDisable", [&] { c.OnDisable(); });
  }
  static void Destroy(Component& c) {
    Guard(c, "OnDestroy", [&] { c.OnDestroy(); });
  }
  static void Quit(Component& c) {
    Guard(c, "OnQuit", [&] { c.OnQuit(); });
  }

  // To every component of the object that has the call, also to disabled ones.
  static void TriggerEnter(SceneObject& object, Collider& other) {
    Trigger(object, other, &Component::OnTriggerEnter, "OnTriggerEnter");
  }
  static void TriggerExit(SceneObject& object, Collider& other) {
    Trigger(object, other, &Component::OnTriggerExit, "OnTriggerExit");
  }

 private:
  template <class Call>
  static void Guard(const Component& component, const char* name, Call&& call) {
    try {
      call();
    } catch (...) {
      LogFailure(component, name);
    }
  }
  static void Trigger(SceneObject& object, Collider& other, void (Component::*call)(Collider&), const char* name);
  static void LogFailure(const Component& component, const char* call);
};

}  // namespace engine
