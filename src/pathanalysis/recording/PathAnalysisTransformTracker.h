#pragma once

#include <functional>
#include <memory>
#include <string>

#include "engine/core/SceneObject.h"
#include "engine/data/Record.h"
#include "layoutmodel/paths/Path.h"

namespace brindlow {

class AnalysisTargetComponent;
class PathRecorder;

// Marks an object whose movement is to be recorded, and names it.
class PathAnalysisTransformTracker : public engine::Component {
  RECORD(PathAnalysisTransformTracker);

 public:
  void Initialise(TrackedObjectType type);  // announces it to the recording manager
  // The key of the object's path. A component without an instance id is given one.
  static std::string GetNameFromType(engine::SceneObject& object, TrackedObjectType type);

  const std::string& Name() const { return name_; }
  TrackedObjectType ObjectType() const { return type_; }
  engine::Vec3 Position() const { return Owner().Position(); }
  engine::Quat Rotation() const { return Owner().Rotation(); }
  std::shared_ptr<PathRecorder> LinkedRecorder() const { return linkedRecorder_.lock(); }
  void SetLinkedRecorder(const std::shared_ptr<PathRecorder>& recorder) { linkedRecorder_ = recorder; }

  void SetLinkedCMATargetComponent(AnalysisTargetComponent* target);  // also links the target to this
  bool ShouldRemoveOnComponentTrackingEnd() const;                    // not on a motion analysis's current target

  virtual void Remove();  // ends the recording and destroys the tracker; a second call does nothing
  bool IsRemoved() const { return isRemoved_; }

  // The check is called in each frame until it holds; then the callback runs, once.
  void SetCompletionCheckPassedCallback(std::function<void()> callback);
  void StartCompletionChecking();

  // No caller yet.
  void SetCompletionCheckFunction(std::function<bool()> check, bool startCheckingNow);

 private:
  engine::Routine PerformCompletionCheckEveryFrame();

  std::string name_;
  TrackedObjectType type_ = TrackedObjectType::User;
  engine::Ref<AnalysisTargetComponent> linkedCMATargetComponent_;
  std::weak_ptr<PathRecorder> linkedRecorder_;
  std::function<void()> completionCheckPassedCallback_;
  std::function<bool()> completionCheckFunction_;
  engine::RoutineHandle completionCheckRoutine_;
  bool completionCheckHasPassed_ = false;
  bool isRemoved_ = false;
};

}  // namespace brindlow
