/*
 * Turns local layout edits into messages for the relay. Each method picks the server call whose
 * payload fits its arguments, adds the LayoutAction that names the edit and hands both to Send.
 * The order of the values inside the arrays is the wire format, so it must change together with
 * the decoding side. None of these methods touches the fields of the class; even the save
 * information is not kept here, as version_ is set only when a record is received or a state is
 * read.
 */
#include "collaboration/channels/NetworkedLayoutBehaviour.h"

namespace brindlow {

using Bools = std::vector<bool>;
using Ints = std::vector<int>;
using Texts = std::vector<std::string>;
using Vectors = std::vector<engine::Vec3>;

// Wakes the channel first, then makes this object reachable in two ways: as the application's
// layout listener and as the shared layout instance. The instance is a plain pointer, so the last
// object to wake is the one that others find.
void NetworkedLayoutBehaviour::OnWake() {
  Channel::OnWake();
  ApplicationManager::Instance().SetLayoutActionListener(this);
  ISharedLayout::Instance = this;
}

void NetworkedLayoutBehaviour::TableView(bool isOn) {
  Send(&Relay::BoolActionServerRpc, 0, LayoutAction::ToggleTableView, isOn);
}

// Guids travel as text, because the payload has places only for numbers, flags and strings. With
// no additive experiences an empty array is sent, not a missing one.
void NetworkedLayoutBehaviour::ComponentAdd(int instanceId, Guid modelId, bool isComponent,
                                            const std::vector<Guid>& additiveExperiences) {
  Texts experiences;
  for (const Guid& id : additiveExperiences) experiences.push_back(id.ToText());
  Send(&Relay::IntBoolTextTextArrayActionServerRpc, 0, LayoutAction::AddComponent, instanceId, isComponent,
       modelId.ToText(), experiences);
}

void NetworkedLayoutBehaviour::SceneryComponentAdd(int sceneryInstance, int componentInstance,
                                                   const std::string& path) {
  Send(&Relay::IntIntTextActionServerRpc, 0, LayoutAction::AddSceneryComponent, sceneryInstance, componentInstance,
       path);
}

void NetworkedLayoutBehaviour::SubComponentAdd(int rootInstance, int componentInstance, const std::string& path) {
  Send(&Relay::IntIntTextActionServerRpc, 0, LayoutAction::AddSubComponent, rootInstance, componentInstance, path);
}

void NetworkedLayoutBehaviour::ComponentRemove(int instanceId, bool isComponent) {
  Send(&Relay::IntBoolActionServerRpc, 0, LayoutAction::RemoveComponent, instanceId, isComponent);
}

// The two vectors are told apart by position alone: position first, rotation second.
void NetworkedLayoutBehaviour::ComponentTransform(int instanceId, Vec3 position, Vec3 rotation) {
  Send(&Relay::IntVectorArrayActionServerRpc, 0, LayoutAction::TransformComponent, instanceId,
       Vectors{position, rotation});
}

void NetworkedLayoutBehaviour::ComponentLock(int instanceId) {
  Send(&Relay::IntActionServerRpc, 0, LayoutAction::LockComponent, instanceId);
}

void NetworkedLayoutBehaviour::ComponentUnlock(int instanceId) {
  Send(&Relay::IntActionServerRpc, 0, LayoutAction::UnlockComponent, instanceId);
}

void NetworkedLayoutBehaviour::SealerGunLine(int instanceId, const std::vector<Vec3>& points) {
  Send(&Relay::IntVectorArrayActionServerRpc, 0, LayoutAction::SealerGunLine, instanceId, points);
}

// Has the same payload as EraseSealerLine, so only the action tells one line from all lines.
void NetworkedLayoutBehaviour::EraseSealerLines(int instanceId) {
  Send(&Relay::IntActionServerRpc, 0, LayoutAction::EraseSealerLines, instanceId);
}

void NetworkedLayoutBehaviour::EraseSealerLine(int instanceId) {
  Send(&Relay::IntActionServerRpc, 0, LayoutAction::EraseSealerLine, instanceId);
}

// The payload has no place for a second number or a flag, so both ride in the first of three
// vectors. Index 3 switched on is sent as (3, 1, 0), followed by pointA and pointB; switched off,
// it is (3, 0, 0).
void NetworkedLayoutBehaviour::AutoDimension(int instanceId, int index, bool isOn, Vec3 pointA, Vec3 pointB) {
  Send(&Relay::IntVectorArrayActionServerRpc, 0, LayoutAction::AutoDimension, instanceId,
       Vectors{Vec3(index, isOn ? 1 : 0, 0), pointA, pointB});
}

void NetworkedLayoutBehaviour::MissingComponentBounds(int instanceId, Vec3 extents) {
  Send(&Relay::IntVectorActionServerRpc, 0, LayoutAction::MissingComponentBounds, instanceId, extents);
}

void NetworkedLayoutBehaviour::UngroupComponent(int instanceId, const std::string& nodeName) {
  Send(&Relay::IntStringActionServerRpc, 0, LayoutAction::UngroupComponent, instanceId, nodeName);
}

void NetworkedLayoutBehaviour::UngroupComponentUndo(int instanceId, const std::string& nodeName) {
  Send(&Relay::IntStringActionServerRpc, 0, LayoutAction::UngroupComponentUndo, instanceId, nodeName);
}

void NetworkedLayoutBehaviour::PosedComponentAdd(int instanceId, const std::string& posedModelName) {
  Send(&Relay::IntStringActionServerRpc, 0, LayoutAction::AddPoseableComponent, instanceId, posedModelName);
}

void NetworkedLayoutBehaviour::PoseablePoseChange(int instanceId, int poseIndex) {
  Send(&Relay::IntIntActionServerRpc, 0, LayoutAction::ChangePoseablePose, instanceId, poseIndex);
}

// The general call takes bools, ints, texts and vectors in that order, and kinds that aren't
// needed stay empty. Instance 7 reading one point in 10 sends the ints {7, 10}. The cast is needed
// because a braced list of ints refuses an unsigned value; one above the range of int would arrive
// negative.
void NetworkedLayoutBehaviour::PointCloudAdd(int instanceId, Guid id, uint32_t readOneInEveryX) {
  Send(&Relay::AnyActionServerRpc, 0, LayoutAction::AddPointCloud, Bools(),
       Ints{instanceId, static_cast<int>(readOneInEveryX)}, Texts{id.ToText()}, Vectors());
}

void NetworkedLayoutBehaviour::PointCloudRemove(int instanceId) {
  Send(&Relay::AnyActionServerRpc, 0, LayoutAction::RemovePointCloud, Bools(), Ints{instanceId}, Texts(), Vectors());
}

// The output's id must come before the base model's, since both are plain texts in one array.
void NetworkedLayoutBehaviour::SliceComponentAdd(int instanceId, Guid outputId, Guid baseModelId, bool isComponent) {
  Send(&Relay::AnyActionServerRpc, 0, LayoutAction::AddSliceComponent, Bools{isComponent}, Ints{instanceId},
       Texts{outputId.ToText(), baseModelId.ToText()}, Vectors());
}

void NetworkedLayoutBehaviour::ChecklistLoad(bool isInstanceLoad, const std::string& checklistID) {
  Send(&Relay::BoolStringActionServerRpc, 0, LayoutAction::ChecklistLoad, isInstanceLoad, checklistID);
}

void NetworkedLayoutBehaviour::ChecklistStepChanged(int stepIndex) {
  Send(&Relay::IntActionServerRpc, 0, LayoutAction::ChecklistStepChange, stepIndex);
}

void NetworkedLayoutBehaviour::ChecklistStepModify(int stepIndex, int modificationType,
                                                   const std::string& modificationContent) {
  Send(&Relay::IntIntTextActionServerRpc, 0, LayoutAction::ChecklistStepModify, stepIndex, modificationType,
       modificationContent);
}

void NetworkedLayoutBehaviour::GroupComponent(int instanceId, int groupId, Vec3 colour) {
  Send(&Relay::IntIntVectorActionServerRpc, 0, LayoutAction::GroupingComponent, instanceId, groupId, colour);
}

// A project belongs to no instance, so the number in the payload is a filler 0.
void NetworkedLayoutBehaviour::OpenCintooProject(const std::string& cintooProjectID) {
  Send(&Relay::IntStringActionServerRpc, 0, LayoutAction::SetCintooProject, 0, cintooProjectID);
}

// Closing has no action of its own. It goes out as SetCintooProject like an opening, and receivers
// run the same handler for both.
void NetworkedLayoutBehaviour::CloseCintooProject() {
  OpenCintooProject("");
}

// Ints and vectors are left out as nullopt here, where other edits send empty arrays. The texts
// must keep the order name, id, time. The receiving side labels the time as UTC without converting
// it, so it must be in UTC already.
void NetworkedLayoutBehaviour::UpdateLayoutSaveInfo(const std::string& experienceName, const std::string& experienceID,
                                                    const std::string& lastModifiedDateTime, bool hasBeenSaved) {
  Send(&Relay::AnyActionServerRpc, 0, LayoutAction::LayoutSaveInfo, Bools{hasBeenSaved}, std::nullopt,
       Texts{experienceName, experienceID, lastModifiedDateTime}, std::nullopt);
}

}  // namespace brindlow
