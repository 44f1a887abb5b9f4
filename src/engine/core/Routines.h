#pragma once

#include <cstdint>

#include "engine/core/Routine.h"

namespace engine {

class Component;
class SceneObject;

// Runs all started routines. The world calls it in its phases.
class Routines {
 public:
  enum class Until { OwnerInactive, OwnerDestroyed };
  static RoutineHandle Start(Routine routine, Component* owner, Until until);
  static bool IsRunning(uint64_t key);
  static void Stop(uint64_t key);
  static void StopOf(const Component& component);
  static void StopOf(const SceneObject& object);
  static void StopInactive(const SceneObject& object);  // those that end when it becomes inactive
  static void StopOrphans();                            // member functions of dead objects, whoever started them
  static void StopAll();

  static void BeginFrame();
  static void RunWoken();
  static void RunFrame();
  static void RunEndOfFrame();

  static void Wake(uint64_t key);  // it resumes in the next RunWoken, which is also called between routines
  static uint64_t KeyOf(RoutineHandle handle) { return handle.key_; }

 private:
  friend struct detail::Wait;
  friend struct detail::UntilWait;
  struct Record;
  struct State;
  static State& TheState();
  static Record* Find(uint64_t key);
  template <class Test>
  static void StopOn(const SceneObject& object, Test test);
  static void Run(Record& record);
  static void End(Record& record);
  static bool IsOrphan(const Record& record);
  static bool TestHolds(Record& record);
  static void LogFailure(const Record& record);
};

}  // namespace engine
