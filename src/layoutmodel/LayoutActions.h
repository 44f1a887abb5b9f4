// How layout edits travel in a session. Poses are local; rotations are Euler angles in degrees.
#pragma once

#include <cstdint>
#include <string>
#include <vector>

#include "engine/core/Routine.h"
#include "engine/data/Guid.h"
#include "engine/math/Types.h"

namespace brindlow {

// Applies the presenter's edits; implemented by layout editing.
class ILayoutActionHandler {
 public:
  // Implementations apply an edit without publishing it. Calling ILayoutActionListener from here
  // would send a received edit back into the session.
  virtual ~ILayoutActionHandler() = default;

  virtual void SetActiveState(bool isActive) = 0;
  virtual void HandleActionTableMode(bool isOn) = 0;
  // True when the model was found and its load is queued.
  virtual engine::Task<bool> ComponentAdd(int instance, engine::Guid modelId, bool isComponent,
                                          std::vector<engine::Guid> additiveExperiences) = 0;
  // `meshName` can be a whole path: for a split-off part, the sending side hands over
  // ComponentInstance::FullPath.
  virtual void SceneryComponentAdd(int sceneryInstance, int componentInstance, const std::string& meshName) = 0;
  virtual void SubComponentAdd(int rootInstance, int componentInstance, const std::string& meshName) = 0;
  virtual void ComponentRemove(int instance, bool isComponent) = 0;
  // Unlike the listener's method of the same name, this one also takes `isAnimating`, which
  // ComponentInstance::SetTransform takes too.
  virtual void ComponentTransform(int instance, engine::Vec3 position, engine::Vec3 rotation, bool isAnimating) = 0;
  virtual void SealerGunLine(int instanceId, const std::vector<engine::Vec3>& points) = 0;
  virtual void EraseSealerLines(int instance) = 0;
  // Neither this nor EraseSealerLines carries a line index; the id is all that a receiver has to
  // go by.
  virtual void EraseSealerLine(int instance) = 0;
  virtual void ComponentLock(int instance) = 0;
  virtual void ComponentUnlock(int instance) = 0;
  // `properties`: the ruler's index in x, 1 or 0 for on or off in y.
  virtual void AutoDimension(int instance, engine::Vec3 properties, engine::Vec3 pointA, engine::Vec3 pointB) = 0;
  virtual void MissingComponentBounds(int instance, engine::Vec3 extents) = 0;
  // The node is named by the same pair of id and name here and in the undo, so both must use the
  // identical name.
  virtual void UngroupComponent(int instance, const std::string& nodeName) = 0;
  virtual void UngroupComponentUndo(int instance, const std::string& nodeName) = 0;
  virtual void PoseableComponentAdd(int instance, const std::string& poseableModelName) = 0;
  virtual void PoseablePoseChange(int instance, int poseIndex) = 0;
  virtual void PointCloudAdd(int instanceId, engine::Guid id, uint32_t readOneInEvery) = 0;
  virtual void PointCloudRemove(int instanceId) = 0;
  // May still be running after the call returns. Taking the ids by value keeps them valid across a
  // suspension. In contrast to ComponentAdd, the task has no result that tells whether the model
  // was found.
  virtual engine::Task<> SliceComponentAdd(int instanceId, engine::Guid outputId, engine::Guid baseModelId,
                                           bool isComponent) = 0;
  virtual void GroupingComponent(int instance, int groupIndex, engine::Vec3 colour) = 0;
  virtual void SetCintooProject(const std::string& cintooProjectID) = 0;
};

// Sends local edits to the other users: ApplicationManager::LayoutActionListener, none outside a session.
class ILayoutActionListener {
 public:
  virtual ~ILayoutActionListener() = default;

  // A raw pointer does not keep the handler alive, so the handler must last as long as it is
  // registered.
  virtual void SetActionHandler(ILayoutActionHandler* handler) = 0;
  virtual void TableView(bool isOn) = 0;
  // Carries no pose; where the component stands has to be sent separately with ComponentTransform.
  // The sender's id travels along, so that later messages can name the same component.
  virtual void ComponentAdd(int instanceId, engine::Guid modelId, bool isComponent,
                            const std::vector<engine::Guid>& additiveExperiences) = 0;
  // ComponentInstance::AnnounceSplit sends this for a part of a scenery, with the scenery's id
  // first, then the part's new id and its full path.
  virtual void SceneryComponentAdd(int sceneryInstance, int componentInstance, const std::string& path) = 0;
  // The counterpart for parts outside a scenery. `rootInstance` is the id of the uppermost
  // ComponentInstance above the part, not of the nearest one.
  virtual void SubComponentAdd(int rootInstance, int componentInstance, const std::string& path) = 0;
  virtual void ComponentRemove(int instanceId, bool isComponent) = 0;
  // The pose is relative to the component's original parent, even while a hand holds it.
  // ComponentInstance::UPDATE_TIME spaces the messages of a held component by 0.5 s, so two
  // seconds of holding give about four.
  virtual void ComponentTransform(int instanceId, engine::Vec3 position, engine::Vec3 rotation) = 0;
  virtual void ComponentLock(int instanceId) = 0;
  virtual void ComponentUnlock(int instanceId) = 0;
  virtual void SealerGunLine(int instanceId, const std::vector<engine::Vec3>& points) = 0;
  virtual void EraseSealerLines(int instanceId) = 0;
  virtual void EraseSealerLine(int instanceId) = 0;
  // Index and switch are separate here but packed into one vector for the handler: ruler 2
  // switched on arrives there as x = 2, y = 1.
  virtual void AutoDimension(int instanceId, int index, bool isOn, engine::Vec3 pointA, engine::Vec3 pointB) = 0;
  virtual void MissingComponentBounds(int instanceId, engine::Vec3 extents) = 0;
  virtual void UngroupComponent(int instanceId, const std::string& nodeName) = 0;
  virtual void UngroupComponentUndo(int instanceId, const std::string& nodeName) = 0;
  virtual void PosedComponentAdd(int instanceId, const std::string& posedModelName) = 0;
  virtual void PoseablePoseChange(int instanceId, int poseIndex) = 0;
  virtual void PointCloudAdd(int instanceId, engine::Guid id, uint32_t readOneInEveryX) = 0;
  virtual void PointCloudRemove(int instanceId) = 0;
  virtual void SliceComponentAdd(int instanceId, engine::Guid outputId, engine::Guid baseModelId, bool isComponent) = 0;
  // The checklist messages have no counterpart in ILayoutActionHandler, and neither has
  // UpdateLayoutSaveInfo.
  virtual void ChecklistLoad(bool isInstanceLoad, const std::string& checklistID) = 0;
  virtual void ChecklistStepChanged(int stepIndex) = 0;
  virtual void ChecklistStepModify(int stepIndex, int modificationType, const std::string& modificationContent) = 0;
  virtual void GroupComponent(int instanceId, int groupId, engine::Vec3 colour) = 0;
  virtual void OpenCintooProject(const std::string& cintooProjectID) = 0;
  virtual void CloseCintooProject() = 0;
  virtual void UpdateLayoutSaveInfo(const std::string& experienceName, const std::string& experienceID,
                                    const std::string& lastModifiedDateTime, bool hasBeenSaved) = 0;
  virtual bool ProcessingState() const = 0;  // a late joiner's state is being replayed
};

}  // namespace brindlow
