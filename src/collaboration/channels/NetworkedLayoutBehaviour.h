/*
 * Joins the sending and the receiving half of the layout channel in one class. Local edits enter
 * through the public overrides and leave as messages; incoming ones reach Receive already decoded,
 * while a user who joins late gets the earlier edits from LoadState. Both receiving paths end at
 * the bound action handler, but a live edit may first queue in waitingEdits_ and a replayed one
 * may hold up the records after it. ClearState drops all that is pending.
 */
#pragma once

#include <map>
#include <set>

#include "collaboration/channels/DetailIds.h"
#include "collaboration/channels/FeatureChannel.h"
#include "layout/editing/ISharedLayout.h"
#include "layoutmodel/LayoutActions.h"
#include "protocol/records/LayoutActionDecoder.h"

namespace brindlow {

// Carries the edits of a layout, its save information and the checklist messages.
class NetworkedLayoutBehaviour
    : public LayoutActionDecoder<FeatureChannel<ILayoutActionListener, ILayoutActionHandler>>,
      public ISharedLayout {
 public:
  NetworkedLayoutBehaviour() : LayoutActionDecoder(NetworkedActionType::Layout) {}

  void TableView(bool isOn) override;
  void ComponentAdd(int instanceId, engine::Guid modelId, bool isComponent,
                    const std::vector<engine::Guid>& additiveExperiences) override;
  void SceneryComponentAdd(int sceneryInstance, int componentInstance, const std::string& path) override;
  void SubComponentAdd(int rootInstance, int componentInstance, const std::string& path) override;
  void ComponentRemove(int instanceId, bool isComponent) override;
  void ComponentTransform(int instanceId, engine::Vec3 position, engine::Vec3 rotation) override;
  void ComponentLock(int instanceId) override;
  void ComponentUnlock(int instanceId) override;
  void SealerGunLine(int instanceId, const std::vector<engine::Vec3>& points) override;
  void EraseSealerLines(int instanceId) override;
  void EraseSealerLine(int instanceId) override;
  void AutoDimension(int instanceId, int index, bool isOn, engine::Vec3 pointA, engine::Vec3 pointB) override;
  void MissingComponentBounds(int instanceId, engine::Vec3 extents) override;
  void UngroupComponent(int instanceId, const std::string& nodeName) override;
  void UngroupComponentUndo(int instanceId, const std::string& nodeName) override;
  void PosedComponentAdd(int instanceId, const std::string& posedModelName) override;
  void PoseablePoseChange(int instanceId, int poseIndex) override;
  void PointCloudAdd(int instanceId, engine::Guid id, uint32_t readOneInEveryX) override;
  void PointCloudRemove(int instanceId) override;
  void SliceComponentAdd(int instanceId, engine::Guid outputId, engine::Guid baseModelId, bool isComponent) override;
  void ChecklistLoad(bool isInstanceLoad, const std::string& checklistID) override;
  void ChecklistStepChanged(int stepIndex) override;
  void ChecklistStepModify(int stepIndex, int modificationType, const std::string& modificationContent) override;
  void GroupComponent(int instanceId, int groupId, engine::Vec3 colour) override;
  void OpenCintooProject(const std::string& cintooProjectID) override;
  void CloseCintooProject() override;
  void UpdateLayoutSaveInfo(const std::string& experienceName, const std::string& experienceID,
                            const std::string& lastModifiedDateTime, bool hasBeenSaved) override;
  // Without a handler nothing can be applied, so this is false even while a state is being
  // processed.
  bool ProcessingState() const override { return HasHandler() && IsProcessingState(); }

  // The call must name Channel: unqualified, it would call this function again without end.
  bool HasAnswer() const override { return Channel::HasAnswer(); }
  const std::optional<LayoutSaveInfo>& Version() const override { return version_; }

  void ClearState() override;
  void SetState(const engine::Bytes& state) override;
  // An edit held behind an ungroup has been received but not applied, so the channel isn't up to
  // date until the queue is empty.
  bool IsUpToDate() const override { return Channel::IsUpToDate() && waitingEdits_.empty(); }

 protected:
  void OnWake() override;
  engine::Task<> LoadState(StateReader& reader) override;
  void OnDestroy() override;
  void Receive(const LayoutEdit& edit) override;
  bool IsReadyForReplay() const override;
  void StateLoaded() override;
  void PhaseChanged() override;
  engine::LogLevel ChunkLogLevel() const override { return engine::LogLevel::Warning; }

 private:
  // NetworkedLayoutBehaviourReceiving.cpp
  void ApplyInTurn(const LayoutEdit& edit);
  engine::Routine ApplyWaitingEdits();
  bool MustWait(const LayoutEdit& edit) const;
  void Apply(const LayoutEdit& edit);
  void ApplyRecord(const LayoutRecord& record);
  engine::Routine AddComponent(layout_record::AddComponent add);
  void SetBounds(const layout_record::Bounds& bounds);
  engine::Task<> ReplayRecord(LayoutRecord record);
  engine::Task<> ReplayAdd(layout_record::AddComponent add);
  engine::Task<> FindDetails();
  engine::Task<> LoadDetails();

  // Taken from the latest save record, live or in the state. It is empty until one names a layout,
  // and again after ClearState.
  std::optional<LayoutSaveInfo> version_;
  DetailIds details_;                    // of the state, still to be loaded
  // The front edit stays in the queue until it has been applied, so a new one can't slip past it.
  std::deque<LayoutEdit> waitingEdits_;  // an ungroup, and all that came after it
  // Ids whose live add is still running. Replayed adds never enter, because the replay waits for
  // each before it reads on.
  std::set<int> outstandingComponentAdds_;
  // Holds one set of extents for an id; AddComponent takes it out when the add ends.
  std::map<int, engine::Vec3> pendingMissingComponentBoundsRequests_;  // wait for outstandingComponentAdds_
};

}  // namespace brindlow
