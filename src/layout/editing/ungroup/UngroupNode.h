#pragma once

#include <optional>

#include "engine/core/SceneObject.h"
#include "layout/editing/ungroup/LoadUngroupFile.h"

namespace brindlow {

class ComponentInstance;
class UngroupBehaviour;

// On a node of a scenery that can be replaced by a detailed model.
class UngroupNode : public engine::Component {
 public:
  enum class Cause {
    User,    // recorded for undo, and published
    Repeat,  // a redo, or the presenter's ungroup
  };

  void Initialise(brindlow::UngroupBehaviour& behaviour, brindlow::UngroupObject entry);
  void SetBoundsState(bool isHovered, engine::SceneObject& hoveredNode);
  void RequestNodeUngroup(Cause cause);
  void UndoUngroup();  // also withdraws a detail that is still loading

  void AwaitReplacement(int instanceId) { replacementId_ = instanceId; }
  void LinkUngroupedReplacement(engine::SceneObject& model);       // which takes the node's place
  bool IsUngrouped() const { return replacementId_.has_value(); }  // from the request on
  std::optional<int> ReplacementId() const { return replacementId_; }

  const brindlow::UngroupObject& UngroupObject() const { return ungroupObject_; }
  ComponentInstance* BoundingBoxComponentInstance() const { return boundingBoxCompInst_; }

 private:
  engine::Pose BlockPose() const;

  engine::Ref<brindlow::UngroupBehaviour> ungroupBehaviour_;
  brindlow::UngroupObject ungroupObject_;
  engine::Ref<ComponentInstance> boundingBoxCompInst_;
  std::optional<int> replacementId_;
};

}  // namespace brindlow
