#pragma once

#include <optional>
#include <string>
#include <vector>

#include "guides/model/GuideSteps.h"
#include "guides/model/Pairings.h"
#include "guides/model/records/Comment.h"
#include "guides/model/records/Media.h"
#include "guides/model/records/Model.h"
#include "guides/model/records/PlaybackPosition.h"
#include "guides/model/records/PointCloud.h"
#include "guides/model/records/Shape.h"
#include "guides/model/records/Tool.h"
#include "guides/objects/ActivatorType.h"

namespace brindlow {

class GhostParent;
struct Shape;

// The open guide as data: its tasks and steps (see GuideSteps), the records of all that it places, and which scene
// object belongs to which record. An index outside its list, an unknown id, or an object that isn't paired throws
// std::out_of_range; pairing an object twice throws std::logic_error.
class GuideDataManager : public GuideSteps {
 public:
  // Upgrades what older files hold. Touches no scene object, so it may run on a worker; all else is for the main
  // thread. Throws DataError when two tasks or steps have one id. Other damaged records are skipped or mended, which
  // the log tells; see also UnusableRecords.
  explicit GuideDataManager(const GuideXML& dataToRead);

  // What can't be used, a sentence each, for the user.
  const std::vector<std::string>& UnusableRecords() const { return unusableRecords_; }

  const Data::GuideVersion& Version() const { return version_; }
  TEXT_PROPERTY(GuideName)
  TEXT_PROPERTY(GuideDescription)
  PROPERTY(bool, GuideProtected)  // from being overwritten
  PROPERTY(int, PassRate)         // percent

 public:
  const Data::RecordList<Data::Model>& Models() const { return models_; }
  const Data::RecordList<Data::PointCloud>& PointClouds() const { return pointClouds_; }
  const Data::RecordList<Data::Tool>& Tools() const { return tools_; }
  const Data::RecordList<Data::Shape>& Shapes() const { return shapes_; }
  const Data::RecordList<Data::Media>& Media() const { return media_; }

  // Comments ------------------------------------------------------------------------------------------
  std::vector<Data::Comment*> Comments() const;  // a new one takes the place of the one deleted last
  Data::Comment& AddComment(engine::Guid stepId, GuideCommentType type, std::string text, engine::Bytes picture);
  void ReadComments(const std::vector<GuideXML::Comment>& comments);  // adds them to those that are there
  void DeleteComment(engine::Guid commentId);                         // harmless for an unknown id
  GuideCommentType GetCommentType(engine::Guid commentId) const { return CommentOf(commentId).Type(); }
  engine::Guid GetCommentStepId(engine::Guid commentId) const { return CommentOf(commentId).StepId(); }
  const std::string& GetCommentAuthor(engine::Guid commentId) const { return CommentOf(commentId).Author(); }
  const engine::Bytes& GetCommentPicture(engine::Guid commentId) const { return CommentOf(commentId).Picture(); }
  const std::string& GetCommentText(engine::Guid commentId) const { return CommentOf(commentId).CommentText(); }
  engine::DateTime GetCommentDate(engine::Guid commentId) const { return CommentOf(commentId).Date(); }

  // Viewpoints of auto playback -----------------------------------------------------------------------
  const Data::RecordList<Data::PlaybackPosition>& PlaybackPositions() const { return playbackPositions_; }
  bool IsPlaybackAvailable() const { return playbackPositions_.size() == Steps().size(); }
  bool PlaybackPositionSet(engine::Guid stepId) const { return playbackDictionary_.contains(stepId); }
  engine::Vec3 GetPlaybackPosition(engine::Guid stepId) const { return playbackDictionary_.at(stepId)->Position(); }
  engine::Vec3 GetPlaybackRotation(engine::Guid stepId) const { return playbackDictionary_.at(stepId)->Rotation(); }
  void SetPlaybackPosition(engine::Guid stepId, engine::Vec3 position, engine::Vec3 eulerAngles);
  void RemovePlaybackPosition(engine::Guid stepId);

  // Pairing objects with records (GuideDataManagerPairing.cpp) -----------------------------------------------
  // `objectIndex` is the model's or medium's. A shape is found by the object's Name, a group in its parent assembly, a
  // point cloud by its id. False, with a message in the log, when there is no such record.
  bool PairWithData(GuidesObject& guidesObject, int objectIndex, int instanceIndex);
  bool PairWithData(GuideAssemblyNode& node);
  bool PairWithData(ToolActivator& tool, int instanceIndex);

  Data::Component& CreateNewComponentData(GuidesComponent& component, int modelsIndex);
  Data::Assembly& CreateNewAssemblyData(GuideAssembly& assembly, int modelsIndex);
  Data::AssemblyNode& CreateNewAssemblyNodeData(GuideAssemblyNode& assemblyNode);
  Data::NodeGroup& CreateNewGroupData(AssemblyNodeGroup& group);
  Data::AnimatedModelData& CreateNewAnimatedModelData(AnimatedModel& model, int modelsIndex);
  Data::ShapeInstance& CreateNewShapeData(GuideShape& shapeObject, const Shape& shapeType);
  Data::MediaInstance& CreateNewMediaData(GuidesMediaItem& media, int mediaIndex);
  Data::ToolInstance& CreateNewToolData(ToolActivator& toolActivator, ActivatorType toolType);  // on the current step
  Data::PointCloud& CreateNewPointCloudData(PointCloudObject& pointCloud);
  void RemoveFromData(GuidesObject& guidesObject);  // an assembly takes its nodes and groups along

  // In the order of pairing.
  std::vector<GuidesComponent*> ComponentObjects() const;
  std::vector<GuideAssemblyNode*> NodeObjects() const;
  std::vector<AssemblyNodeGroup*> GroupObjects() const;
  std::vector<AnimatedModel*> AnimatedObjects() const;
  std::vector<GuideShape*> ShapeObjects() const;
  std::vector<ToolActivator*> ToolObjects() const;
  std::vector<GuidesMediaItem*> MediaObjects() const;
  std::vector<GuidesObject*> AllObjects() const;  // those seven lists; no assemblies or point clouds

  // What the records say of their objects (GuideDataManagerQueries.cpp) ----------------------------------------
  std::string GetName(const GuidesObject& guidesObject);
  void SetName(const GuidesObject& guidesObject, std::string name);
  Data::SpritePtr GetSprite(const GuidesObject& guidesObject) const;  // its model's thumbnail, or none

  const std::shared_ptr<CADFile>& GetModelCAD(int modelsIndex) const { return models_.at(modelsIndex)->CADFile(); }
  const std::string& GetModelName(int modelsIndex) const { return models_.at(modelsIndex)->Name(); }
  const Data::SpritePtr& GetModelThumbnail(int modelsIndex) const { return models_.at(modelsIndex)->Thumbnail(); }
  void SetSprite(Data::Model& model, Data::SpritePtr sprite) { model.SetSprite(std::move(sprite)); }

  const Data::RecordList<Data::AssemblyNode>& GetNodes(const GuideAssembly& assembly) const;
  const Data::RecordList<Data::NodeGroup>& GetNodeGroups(const GuideAssembly& assembly) const;
  void FixOutdatedNodeRefs(const GuideAssembly& assembly);  // older files put an extra "0," before each
  engine::Guid GetFirstActiveStepOfAssemblyNode(const GuideAssemblyNode& node) const;
  void AddNodeToGroup(GuideAssemblyNode& node, const AssemblyNodeGroup& group);
  void RemoveNodeFromGroup(GuideAssemblyNode& node, const AssemblyNodeGroup& group);
  void MoveGroupOrigin(const AssemblyNodeGroup& group, const engine::Pose& origin);  // on all steps
  bool HasStepEntries(const GuideAssemblyNode& node) const;  // files may have none for the members of groups

  Data::Shape* GetShapeByName(const std::string& name) const;  // logs an error when there is none
  bool ShapeExistsInData(const std::string& shapeName, Data::Shape*& existingShape) const;
  bool ShapeHasLabel(const GuideShape& shape) const;  // false too when it isn't paired
  const std::string& GetShapeLabel(const GuideShape& shape) const;
  void SetShapeLabel(const GuideShape& shape, std::string text);
  ShapeAnimationType GetShapeAnimationType(const GuideShape& shape) const;
  void SetShapeAnimationType(const GuideShape& shape, ShapeAnimationType type);
  HandType GetShapeHandType(const GuideShape& hand) const;
  void SetShapeHandType(const GuideShape& hand, HandType type);
  engine::Color GetShapeColor(const GuideShape& shape) const;
  void SetShapeColor(const GuideShape& shape, engine::Color colour);
  int GetShapeBlendState(const GuideShape& arrow) const;
  void SetShapeBlendState(const GuideShape& arrow, int blendState);

  engine::Guid GetMediaId(const GuidesMediaItem& item) const { return MediaOf(item).Id(); }
  engine::Guid GetMediaId(int mediaIndex) const { return media_.at(mediaIndex)->Id(); }
  const std::string& GetMediaName(const GuidesMediaItem& item) const { return MediaOf(item).Name(); }
  const std::string& GetMediaName(int mediaIndex) const { return media_.at(mediaIndex)->Name(); }
  bool MediaExistsOnServer(int mediaIndex) const { return media_.at(mediaIndex)->FoundOnServer(); }

  Data::Tool& GetToolDataFromType(ActivatorType activatorType);  // added when the guide has none
  engine::Guid GetToolId(const ToolActivator& activator) const;
  ToolActivator* FindToolActivator(engine::Guid toolActivatorId) const;
  ToolActivator* GetToolActivatorById(engine::Guid toolActivatorId) const;  // logs an error when there is none
  PointCloudObject* LoadedPointCloud(engine::Guid id) const;
  bool PointCloudAlreadyLoaded(engine::Guid id) const { return LoadedPointCloud(id); }

  // An object's state on a step (GuideDataManagerStepState.cpp) ------------------------------------------------
  // Asking about a step on which the object has no entry adds a hidden one at the origin. A kind of object that has no
  // such state gives false or zero, and ignores the setter.
  bool GetActiveState(const GuidesObject& guidesObject, engine::Guid stepId);
  void SetVisibilityStateOnStep(const GuidesObject& guidesObject, bool isVisible, engine::Guid stepId);
  engine::Vec3 GetPosition(const GuidesObject& guidesObject, engine::Guid stepId);
  engine::Vec3 GetRotation(const GuidesObject& guidesObject, engine::Guid stepId);
  engine::Vec3 GetScale(const GuidesObject& guidesObject, engine::Guid stepId);
  // Its last ghost's, else its own; none if the step has neither.
  std::optional<engine::Pose> GetFinalPose(const GhostParent& parent, engine::Guid stepId);
  bool GetAssembledState(const GuidesObject& guidesObject, engine::Guid stepId);  // a top node never is
  void SetAssembledState(const GuidesObject& guidesObject, engine::Guid stepId, bool isAssembled);  // true drops ghosts
  bool GetSelectionRequiredValue(const GuidesObject& guidesObject, engine::Guid stepId);
  void SetSelectionRequired(const GuidesObject& guidesObject, engine::Guid stepId, bool selectionRequired);
  bool GetLinkAutomoversState(const GuideAssemblyNode& node, engine::Guid stepId);
  void SetLinkAutomoversState(const GuideAssemblyNode& node, engine::Guid stepId, bool link);
  // Whether it had to be selected on an earlier step of the same task.
  bool LabelShouldBeShowing(const GuidesObject& guidesObject, engine::Guid stepId);
  int GetNumberOfGhosts(const GhostParent& parent, engine::Guid stepId);
  void SendGhostData(const GhostParent& parent, GuidesGhost& ghost, engine::Guid stepId, int ghostIndex);
  // Whether the step asks for the tool: not while the part that it moves is assembled or in a group.
  bool IsToolRequired(const ToolActivator& activator, engine::Guid stepId);
  std::vector<ToolActivator*> ToolActivatorsOf(const GuidesObject& part, engine::Guid stepId) const;  // of its ghosts
  // Both with the tool activators that are linked to the ghosts, which would be asked for in vain.
  void RemoveGhosts(const GuidesObject& part, engine::Guid stepId);
  void RemoveGhostsOnAllSteps(const GuidesObject& part);

  // Only components, nodes and groups take the pose given; the others are saved where they stand.
  void SaveGuideObjectDataOnStep(GuidesObject& guidesObject, engine::Guid stepId, engine::Vec3 position,
                                 engine::Vec3 eulerAngles);
  void SaveAllObjectsOnCurrentStep();
  void CopyCurrentPositionToGivenStep(GuidesObject& guidesObject, engine::Guid stepId, bool includeVisibility);
  // Ghosts stay, and show again where the part is no longer assembled.
  void CopyAssembledStateToFutureSteps(const GuidesObject& guidesObject, bool isAssembled);
  void CopyAssembledStateToPreviousSteps(const GuidesObject& guidesObject, bool isAssembled);
  void CopyGhostPosition(GhostParent& parent);  // on the next step, if any, it is shown where its last ghost stands
  void AddGhostOnPreviousStep(GhostParent& parent);  // at its present pose; nothing on the first step

  // An object's state on all steps (GuideDataManagerStepState.cpp) ---------------------------------------------
  engine::Vec3 GetCADPosition(const GuidesObject& guidesObject) const;  // of a node: assembled, local to its parent
  engine::Vec3 GetCADRotation(const GuidesObject& guidesObject) const;
  void SaveCADPositionValues(const GuidesObject& guidesObject, engine::Vec3 position, engine::Vec3 eulerAngles);
  bool IsLoadedInCADPosition(const GuidesObject& guidesObject) const;
  engine::Vec3 GetAssembledLocalPosition(const GuideAssemblyNode& node) const;
  engine::Vec3 GetAssembledLocalRotation(const GuideAssemblyNode& node) const;
  void SaveConstraints(GuidesObject& guidesObject);
  std::optional<TransformConstraints> GetConstraints(const GuidesObject& guidesObject) const;
  // Whether playing it hides the scenery. Guides store it for each step; authors set it for all steps at once.
  bool GetHideScenerySettingForAnimations(const AnimatedModel& model) const;
  void SetHideScenerySettingForAnimations(const AnimatedModel& model, bool hideScenery);

  // No caller yet.
  engine::Guid GetMediaIdFromMediaItem(const GuidesMediaItem& item) const { return GetMediaId(item); }
  bool MediaIsImage(const GuidesMediaItem& item) const { return MediaOf(item).IsImage(); }
  bool MediaIsImage(int mediaIndex) const { return media_.at(mediaIndex)->IsImage(); }
  bool MediaIsVideo(const GuidesMediaItem& item) const { return MediaOf(item).IsVideo(); }
  bool GetLockValue(const GuidesComponent& component, engine::Guid stepId);
  bool GetLockValue(const GuideShape& shape, engine::Guid stepId);
  void SetLockValueOnStep(const GuidesComponent& component, bool lockValue, engine::Guid stepId);
  bool GetGloveRequiredValue(const GuidesObject& guidesObject, engine::Guid stepId) const;  // components only
  void SetGloveRequiredValue(const GuidesObject& guidesObject, bool gloveRequired);

 private:
  void ReadModel(const GuideXML::Model& read);
  void ReadTools(const std::vector<GuideXML::Tool>& tools);
  void ReadPlaybackPositions(const std::vector<GuideXML::PlaybackPosition>& positions);
  const Data::Comment& CommentOf(engine::Guid commentId) const { return *comments_[commentPlaces_.at(commentId)]; }
  const Data::Media& MediaOf(const GuidesMediaItem& item) const;
  bool PairGroup(AssemblyNodeGroup& group, int instanceIndex);
  bool PairShape(GuideShape& shapeObject, int instanceIndex);
  bool PairPointCloud(PointCloudObject& pointCloud);
  void RemoveAssembly(const GuidesObject& assembly);
  Data::AnimatedModelData* FindAnimatedModel(const AnimatedModel& model) const;

  // Each is none for the kinds of object that have no such record.
  Data::PartRecord* PartRecordOf(const GuidesObject& guidesObject) const;
  Data::SteppedRecord* SteppedRecordOf(const GuidesObject& guidesObject) const;
  const Data::StepData* ReadEntry(const GuidesObject& guidesObject, engine::Guid stepId);
  Data::StepData& EditEntry(const GuidesObject& guidesObject, engine::Guid stepId);
  void CopyAssembledState(const GuidesObject& guidesObject, bool isAssembled, const std::vector<engine::Guid>& steps);

  Data::GuideVersion version_;
  std::vector<std::string> unusableRecords_;
  Data::RecordList<Data::Model> models_;
  Data::RecordList<Data::PointCloud> pointClouds_;
  Data::RecordList<Data::Tool> tools_;
  Data::RecordList<Data::Shape> shapes_;
  Data::RecordList<Data::Media> media_;
  Data::RecordList<Data::PlaybackPosition> playbackPositions_;
  std::unordered_map<engine::Guid, Data::PlaybackPosition*> playbackDictionary_;  // by step
  Data::RecordList<Data::Comment> comments_;                                      // none where one was deleted
  std::unordered_map<engine::Guid, size_t> commentPlaces_;
  std::vector<size_t> freeCommentPlaces_;

  Pairings<GuidesComponent, Data::Component> componentDictionary_;
  Pairings<GuideAssembly, Data::Assembly> assemblyDictionary_;
  Pairings<GuideAssemblyNode, Data::AssemblyNode> nodesDictionary_;
  Pairings<PointCloudObject, Data::PointCloud> pointCloudDictionary_;
  Pairings<AssemblyNodeGroup, Data::NodeGroup> groupsDictionary_;
  Pairings<AnimatedModel, Data::AnimatedModelData> animatedModelDictionary_;
  Pairings<GuideShape, Data::ShapeInstance> shapeDictionary_;
  Pairings<ToolActivator, Data::ToolInstance> toolDictionary_;
  Pairings<GuidesMediaItem, Data::MediaInstance> mediaDictionary_;
};

}  // namespace brindlow
