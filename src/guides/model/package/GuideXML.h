#pragma once

#include <cstdint>
#include <optional>
#include <string>
#include <vector>

#include "engine/data/Bytes.h"
#include "engine/data/DateTime.h"
#include "engine/data/Guid.h"
#include "engine/data/Record.h"
#include "guides/model/package/GuidesHelpers.h"

namespace brindlow {

// GuideXML::Constraints. Nested, with its default values, std::optional could not construct it.
struct GuideXMLConstraints {
  RECORD(GuideXMLConstraints);
  bool lockmX = false, lockmY = false, lockmZ = false;
  bool lockrX = false, lockrY = false, lockrZ = false;
  std::string limRxMin, limRxMax, limRyMin, limRyMax, limRzMin, limRzMax;
  std::string OriginalPosition, OriginalRotation, OriginalLocalPosition, OriginalLocalRotation;
};

// The document "guide.xml" of a guide package, one record for each kind of element. Poses are world values, rotations
// Euler angles in degrees. Elements of older files that mean nothing today have no field.
struct GuideXML {
  RECORD(GuideXML, "Guide");

  static constexpr const char* kEntryName = "guide.xml";
  using Text = std::optional<std::string>;  // none: the element is absent

  struct GuideVersion {
    RECORD(GuideVersion);
    Text VersionNumber;
    engine::DateTime LastSaved;
  };

  struct Step {
    RECORD(Step);
    Text Description;
    VectorText TetherPosition;
    engine::Guid TaskID, StepID;
    Text Alignment;
    bool IsCritical = false;
  };

  struct Task {
    RECORD(Task);
    Text Description;
    engine::Guid TaskID;
    std::vector<Step> Steps;
  };

  struct GhostPos {
    RECORD(GhostPos);
    VectorText Pos, Rot;
    std::string Type = "Normal";
    Text SnapEvent;
    BoolText Required{true};
    engine::Guid LinkedToolActivatorId;
  };

  // A component or shape on one step.
  struct Position {
    RECORD(Position);
    engine::Guid StepId;
    VectorText StartPos, StartRot, Scale;
    BoolText Visible, IsLocked, SelectionRequirement;
    std::vector<GhostPos> GhostPositions;
  };

  // An assembly node or node group on one step.
  struct NodePosition {
    RECORD(NodePosition);
    engine::Guid StepId;
    BoolText IsHidden;
    VectorText Position, Rotation;
    BoolText SelectionRequirement;
    bool IsAssembled = false;
    bool LinkAutomovers = false;
    std::vector<GhostPos> GhostPositions;
    std::string StepRef;  // older files: "task index,step index" in place of StepId
  };

  using Constraints = GuideXMLConstraints;

  struct Component {
    RECORD(Component);
    Text Name;
    BoolText RequiresGlove{false};
    VectorText CADPosition, CADRotation;
    std::optional<GuideXML::Constraints> Constraints;
    std::vector<Position> ComponentPositions;
  };

  struct AssemblyNode {
    RECORD(AssemblyNode);
    std::string ChildRef;
    Text Name;
    VectorText OriginalPosition, OriginalRotation;  // assembled, local to the parent node
    engine::Guid AssembleStepId;                    // older files: assembled on all steps after this one
    BoolText RequiresGlove{false};
    Text Group;
    std::optional<GuideXML::Constraints> Constraints;
    std::vector<NodePosition> Positions;
    std::string AssembleStepRef;  // still older form of AssembleStepId
  };

  struct NodeGroup {
    RECORD(NodeGroup);
    Text GroupName;
    std::vector<std::string> Nodes;
    std::vector<NodePosition> Positions;
  };

  struct Assembly {
    RECORD(Assembly);
    std::vector<AssemblyNode> Nodes;
    std::vector<NodeGroup> NodeGroups;
  };

  struct AnimatedModel {
    RECORD(AnimatedModel);
    struct AMPosition {
      RECORD(AMPosition);
      engine::Guid StepId;
      VectorText Pos, Rot;
      BoolText HideScenery, IsActive;
    };
    Text Name;
    std::vector<AMPosition> Positions;
  };

  struct Model {
    RECORD(Model);
    engine::Guid Id;
    Text Name;
    std::vector<Component> Components;
    std::vector<Assembly> Assemblies;
    std::vector<AnimatedModel> AnimatedModels;
  };

  struct PointCloud {
    RECORD(PointCloud);
    Text Name;
    engine::Guid Id;
    float RoundColorToNearest = 0;
    uint32_t ReadOneLineInEvery = 0;
  };

  struct MediaPosition {
    RECORD(MediaPosition);
    engine::Guid StepId;
    VectorText Position, Scale;
    BoolText Visible;
  };

  struct MediaInstance {
    RECORD(MediaInstance);
    std::vector<MediaPosition> Positions;
  };

  struct MediaItem {
    RECORD(MediaItem);
    engine::Guid Id;
    Text Name;
    std::vector<MediaInstance> Instances;
  };

  struct ShapeInstance {
    RECORD(ShapeInstance);
    std::string AnimationType;  // of a hand: its HandType
    std::string BlendState, Color;
    Text Label;
    std::vector<Position> ShapePositions;
  };

  struct Shape {
    RECORD(Shape);
    std::string Name, Type;
    std::vector<ShapeInstance> Instances;
  };

  struct ToolPosition {
    RECORD(ToolPosition);
    engine::Guid Id = engine::Guid::New();
    engine::Guid StepId;
    VectorText Position, Rotation;
  };

  struct Tool {
    RECORD(Tool);
    std::string Name;
    std::vector<ToolPosition> ToolInstances;
  };

  struct Comment {
    RECORD(Comment);
    engine::Guid CommentId, StepId;
    Text Author;
    std::string Type;
    engine::DateTime Date;
    engine::Bytes CommentPicture;
    Text CommentText;
  };

  struct PlaybackPosition {
    RECORD(PlaybackPosition);
    engine::Guid StepId;
    VectorText Position, Rotation;
  };

  std::optional<GuideVersion> Version;
  Text Name, Description;
  BoolText ProtectGuide;
  int PassRate = 0;
  std::vector<Task> Tasks;
  std::vector<Model> Models;
  std::vector<PointCloud> PointClouds;
  std::vector<MediaItem> Media;
  std::vector<Shape> Shapes;
  std::vector<Tool> Tools;
  std::vector<Comment> Comments;
  std::vector<PlaybackPosition> PlaybackPositions;
};

}  // namespace brindlow
