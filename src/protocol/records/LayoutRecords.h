// The edits of the layout channel, and the form of each in the channel's state. Rotations are Euler angles in degrees.
#pragma once

#include "protocol/ActionIds.h"
#include "protocol/StateReader.h"
#include "protocol/StateWriter.h"

namespace brindlow::layout_record {

using engine::Guid;
using engine::Vec3;

struct TableView {
  // The decoder compares the incoming action id with this same constant, so the record and its
  // action share one number.
  static constexpr auto kType = LayoutAction::ToggleTableView;
  bool isOn;
  STATE_FIELDS(isOn)
};

// The decoder fills these structs by position in braces. Reordering members changes what each
// argument means, and where neighbours have the same type the compiler does not object.
struct AddComponent {
  static constexpr auto kType = LayoutAction::AddComponent;
  int instance;
  Guid model;
  bool isComponent;
  std::vector<Guid> additiveExperiences;
  STATE_FIELDS(instance, model, isComponent, additiveExperiences)
};

// The model is named by a text and not by a Guid as in AddComponent, so the decoder passes it on
// without parsing it.
struct AddFigure {
  static constexpr auto kType = LayoutAction::AddPoseableComponent;
  int instance;
  std::string modelName;
  STATE_FIELDS(instance, modelName)
};

struct AddPointCloud {
  static constexpr auto kType = LayoutAction::AddPointCloud;
  int instance;
  Guid cloud;
  // It comes from the second int of the action, after the instance.
  int readOneInEvery;
  STATE_FIELDS(instance, cloud, readOneInEvery)
};

struct AddSlice {
  static constexpr auto kType = LayoutAction::AddSliceComponent;
  int instance;
  bool isComponent;
  // Filled from the first and second id of the action, in this order.
  Guid output, baseModel;
  STATE_FIELDS(instance, isComponent, output, baseModel)
};

struct Remove {
  static constexpr auto kType = LayoutAction::RemoveComponent;
  int instance;
  bool isComponent;
  STATE_FIELDS(instance, isComponent)
};

// A part of the model `root` becomes the component `instance`.
template <LayoutAction kKind>
struct SplitOff {
  // The kind is a template argument so that SceneryPart and ComponentPart, with equal members,
  // stay separate types, which the variant can tell apart.
  static constexpr auto kType = kKind;
  // The first int of the action is the root and the second the new instance, so 4 and 9 split a
  // part off model 4 as component 9.
  int root, instance;
  std::string path;
  STATE_FIELDS(root, instance, path)
};
using SceneryPart = SplitOff<LayoutAction::AddSceneryComponent>;
using ComponentPart = SplitOff<LayoutAction::AddSubComponent>;

struct Transform {
  static constexpr auto kType = LayoutAction::TransformComponent;
  int instance;
  // The decoder lets only finite values through to these two.
  Vec3 position, rotation;
  STATE_FIELDS(instance, position, rotation)
};

// Only servers write it, and clients skip it.
struct ContainerTransform {
  // LayoutActionDecoder has no branch for this action, so it never reaches Receive from there.
  // Unlike Transform it names no instance and has a scale.
  static constexpr auto kType = LayoutAction::TransformComponentContainer;
  Vec3 position, rotation, scale;
  STATE_FIELDS(position, rotation, scale)
};

// Lock and Unlock carry the same single member, so only the type, and with it kType, says which of
// the two a record means.
template <LayoutAction kKind>
struct LockChange {
  static constexpr auto kType = kKind;
  int instance;
  STATE_FIELDS(instance)
};
using Lock = LockChange<LayoutAction::LockComponent>;
using Unlock = LockChange<LayoutAction::UnlockComponent>;

struct Bounds {
  static constexpr auto kType = LayoutAction::MissingComponentBounds;
  int instance;
  Vec3 extents;
  STATE_FIELDS(instance, extents)
};

// In a state it stands before its component's SceneryPart, with which it is applied.
struct Ungroup {
  static constexpr auto kType = LayoutAction::UngroupComponent;
  int instance;
  // The relayed action adds one name at a time, but a record can hold several.
  std::vector<std::string> nodeNames;
  STATE_FIELDS(instance, nodeNames)
};

struct FigurePose {
  static constexpr auto kType = LayoutAction::ChangePoseablePose;
  int instance, pose;
  STATE_FIELDS(instance, pose)
};

struct Grouping {
  static constexpr auto kType = LayoutAction::GroupingComponent;
  int instance, group;
  Vec3 colour;
  STATE_FIELDS(instance, group, colour)
};

// Two vectors of header, the first with the number of points in x, and then the points.
struct LineSegment {
  // With five vectors, Write puts 5 - 2 = 3 into x of the first and keeps its y and z. Read takes
  // that vector, sees 3 and goes on until it again has 3 + 2 = 5.
  static constexpr auto kType = LayoutAction::SealerGunLine;
  static constexpr size_t kHeaderSize = 2;
  int line;
  std::vector<Vec3> vectors;

  // False for a bare header, and also after Read has met a count below 1 or a NaN, since it then
  // stops with the first vector alone.
  bool HasPoints() const { return vectors.size() > kHeaderSize; }
  void Write(StateWriter& writer) const;  // of one with points
  // Replaces the vectors held before. The count is passed to CheckCount before the loop that
  // relies on it, and the line number is read as 16 bits.
  void Read(StateReader& reader);
};

struct ChecklistLoad {
  static constexpr auto kType = LayoutAction::ChecklistLoad;
  bool isInstanceLoad;
  std::string checklistId;
  STATE_FIELDS(isInstanceLoad, checklistId)
};

struct ChecklistStep {
  static constexpr auto kType = LayoutAction::ChecklistStepChange;
  int step;
  STATE_FIELDS(step)
};

struct ChecklistModification {
  static constexpr auto kType = LayoutAction::ChecklistStepModify;
  // Values of type. The decoder passes the second int on as it comes, so a receiver can also meet
  // other numbers.
  static constexpr int kStepAdded = 3, kStepRemoved = 4;
  int step, type;
  std::string content;
  STATE_FIELDS(step, type, content)
};

struct SaveInfo {
  static constexpr auto kType = LayoutAction::LayoutSaveInfo;
  // Three texts in the order in which the action sends them; the id stays a text and is not parsed
  // as a Guid.
  std::string name, id, time;
  bool hasBeenSaved;
  STATE_FIELDS(name, id, time, hasBeenSaved)
};

struct ScanProject {
  static constexpr auto kType = LayoutAction::SetCintooProject;
  std::string projectId;  // empty: none
  STATE_FIELDS(projectId)
};

// Edits that have no record in a state.
struct AutoDimension {
  // This struct and the four after it have no kType and no STATE_FIELDS, and are therefore
  // alternatives of LayoutEdit and not of LayoutRecord.
  int instance;
  Vec3 properties, pointA, pointB;
};
struct UndoUngroup {
  // Takes back a single node name, where Ungroup holds a list.
  int instance;
  std::string nodeName;
};
struct EraseLines {
  // Receives the int that the action carries; in EraseLine the int is the line to erase.
  int unused;
};
struct EraseLine {
  int line;
};
struct RemovePointCloud {
  int instance;
};

}  // namespace brindlow::layout_record

namespace brindlow {

using LayoutRecord =
    std::variant<layout_record::TableView, layout_record::AddComponent, layout_record::AddFigure,
                 layout_record::AddPointCloud, layout_record::AddSlice, layout_record::Remove,
                 layout_record::SceneryPart, layout_record::ComponentPart, layout_record::Transform,
                 layout_record::ContainerTransform, layout_record::Lock, layout_record::Unlock, layout_record::Bounds,
                 layout_record::Ungroup, layout_record::FigurePose, layout_record::Grouping, layout_record::LineSegment,
                 layout_record::ChecklistLoad, layout_record::ChecklistStep, layout_record::ChecklistModification,
                 layout_record::SaveInfo, layout_record::ScanProject>;

using LayoutEdit = std::variant<LayoutRecord, layout_record::AutoDimension, layout_record::UndoUngroup,
                                layout_record::EraseLines, layout_record::EraseLine, layout_record::RemovePointCloud>;

}  // namespace brindlow
