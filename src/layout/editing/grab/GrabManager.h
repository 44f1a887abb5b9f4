#pragma once

#include <unordered_map>
#include <vector>

#include "engine/core/SceneObject.h"
#include "engine/data/Record.h"
#include "input/ControllerInputType.h"
#include "layout/editing/ILayoutTool.h"
#include "shell/ApplicationManager.h"

namespace brindlow {

class GrabBehaviour;

// The tool of InteractionMode::ComponentGrab. It switches both hands' GrabBehaviours, and keeps what they share: the
// floor indicator, the parents of held components, and the hold on walking.
class GrabManager : public engine::Component, public ILayoutTool {
  RECORD(GrabManager);

 public:
  using GrabMode = brindlow::GrabMode;
  static inline engine::Ref<GrabManager> Instance;

  std::vector<GrabBehaviour*> GrabBehaviours() const;  // right, then left; none once a guide has destroyed them
  GrabBehaviour* GrabBehaviourOf(ControllerHandedness hand) const;
  engine::SceneObject* FloorIndicator() const { return floorIndicator_; }
  bool IsAnyHandHolding() const;

  void EnableGrab(bool grabOverride);  // both skip inactive hands
  void DisableGrab();
  // Releases what the hand holds and records the move. With `isLayoutExit` it also disables grabbing.
  void TerminateGrabForHand(ControllerHandedness hand, bool isLayoutExit);
  void TerminateAllGrabs(bool isLayoutExit);

  void RememberParent(const ComponentInstance& component);  // before the first hand takes it
  void RestoreParent(ComponentInstance& component);         // keeps its world pose

  void EnterMode() override;
  void LeaveMode() override;

 protected:
  void OnWake() override;
  void OnStart() override;
  void OnLateUpdate() override { UpdateWalking(); }
  void OnDestroy() override;

 private:
  struct Place {
    engine::Ref<engine::SceneObject> parent;
    std::optional<int> siblingIndex;  // of a split-off part, whose path may match several siblings
    engine::Vec3 localScale;          // which changing the parent would round
  };

  engine::Routine DelayedGrabModeEnable();
  void UpdateWalking();

  engine::Ref<engine::SceneObject> floorIndicator_;
  std::unordered_map<uint64_t, Place> previousComponentInstancePairing_;  // by the component's key
  engine::RoutineHandle enabling_;
  bool stopsWalking_ = false;
};

}  // namespace brindlow
