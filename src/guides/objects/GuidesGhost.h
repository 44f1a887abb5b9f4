#pragma once

#include "guides/objects/GhostType.h"
#include "guides/objects/GuidesObject.h"

namespace brindlow {

class GhostVisuals;

// A transparent copy of a part at a pose that the part must reach on this step. From training level 3 on it is there
// but not drawn, except for an author. Only an author's ray meets it. Made and destroyed by its parent, whose step
// record stores it.
class GuidesGhost : public GuidesObject {
 public:
  void Initialise(GhostParent& parent);
  void ShowAsNew();
  void ShowFromData(engine::Vec3 position, engine::Vec3 angles, bool required, brindlow::GhostType type,
                    const std::string& snapText, bool hasLinkedActivator, engine::Guid linkedActivatorId);

  GhostParent* Parent() const { return parent_; }
  int GhostIndex() const;  // on its parent's path; -1 when it is not on it
  bool IsLastGhost() const;

  brindlow::GhostType GhostType() const { return ghostType_; }
  void SetType(brindlow::GhostType type, bool deleteActivator);  // a tool gets a new activator in front of the user
  ToolActivator* PairedActivator() const { return pairedActivator_; }
  engine::Guid LinkedActivatorId() const;  // also of one that could not be made, so that a save keeps the link
  bool IsRequired() const { return isRequired_; }
  void SetRequired(bool required) { isRequired_ = required; }
  const std::string& SnapCommentText() const { return snapCommentText_; }
  void SetSnapCommentText(std::string text) { snapCommentText_ = std::move(text); }

  void SetActiveState(bool active) override;  // an inactive ghost has left the path
  void SetRenderersEnabledState(bool enabled);
  void SetVisualsActive(bool active);  // the glow, and the trail from the place before it
  void LoadAStep(engine::Guid) override {}
  void UnloadAStep(engine::Guid) override {}
  void SaveData(engine::Guid) override {}
  void Delete() override;

 protected:
  void OnDestroy() override;

 private:
  static bool AreDrawn();
  void TakeInitialPose();
  void JoinPath();
  void GrabStateChanged(bool isGrabbed, GuidesGhost* grabbed);

  engine::Ref<GhostParent> parent_;
  brindlow::GhostType ghostType_ = brindlow::GhostType::Normal;
  engine::Ref<ToolActivator> pairedActivator_;
  engine::Guid missingActivatorId_;
  bool isRequired_ = false;
  engine::Ref<GhostVisuals> visuals_;
  std::string snapCommentText_;
};

}  // namespace brindlow
