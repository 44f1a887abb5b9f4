#pragma once

#include "engine/core/Component.h"
#include "engine/core/Ref.h"
#include "engine/data/Record.h"
#include "layout/editing/ILayoutTool.h"

namespace brindlow {

class CADFile;

enum class ResetComponentMode { ResetOrientation, ResetPosition, ResetOrientationAndPosition };

// The tool of InteractionMode::Reorient: the trigger stands the component under the pointer upright as its model is
// meant to stand, puts it back where it was loaded, or both. Each reset that changes something is one undo record.
class ResetComponentManager : public engine::Component, public ILayoutTool {
  RECORD(ResetComponentManager);

 public:
  static inline engine::Ref<ResetComponentManager> Instance;

  ResetComponentMode Mode() const { return mode_; }
  void SetMode(ResetComponentMode mode) { mode_ = mode; }
  void SetToListenForGesture();
  void NoLongerListenForGesture();
  void ReorientComponent();  // may end later: the platform is asked for a model that is not known yet

  void EnterMode() override { SetToListenForGesture(); }
  void LeaveMode() override { NoLongerListenForGesture(); }

 protected:
  void OnWake() override { Instance = this; }
  void OnStart() override;

 private:
  bool Turns() const { return mode_ != ResetComponentMode::ResetPosition; }
  bool Moves() const { return mode_ != ResetComponentMode::ResetOrientation; }
  bool DiffersFromLoadedPose(const ComponentInstance& component) const;
  void ResetSceneryPart(ComponentInstance& part) const;
  engine::Routine ResetWhenModelIsKnown(engine::Ref<ComponentInstance> component);
  void ResetComponent(ComponentInstance& component, const CADFile* model) const;

  ResetComponentMode mode_ = ResetComponentMode::ResetOrientation;
};

}  // namespace brindlow
