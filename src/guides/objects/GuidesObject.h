#pragma once

#include <memory>
#include <string>
#include <vector>

#include "engine/core/SceneObject.h"
#include "engine/data/Guid.h"
#include "engine/data/Record.h"
#include "guides/model/IStepMonitor.h"
#include "model/outline/IOutlinable.h"

namespace engine {
class Sprite;
}

namespace brindlow {

class AnimatedModel;
class AssemblyNodeGroup;
class ComponentInstance;
class GhostParent;
class GuideAssembly;
class GuideAssemblyNode;
class GuideDataManager;
class GuideShape;
class GuidesComponent;
class GuidesGhost;
class GuidesMediaItem;
class MeshNodeViewModel;
class PointCloudObject;
class ToolActivator;

// Flags. An object has exactly one; All is for filters.
enum class GuideObjectType {
  Component = 1,
  Assembly = 2,
  AssemblyNode = 4,
  AssemblyNodeGroup = 8,
  Ghost = 16,
  Shape = 32,
  ToolActivator = 64,
  MediaItem = 128,
  AnimatedModel = 256,
  PointCloud = 512,
  All = -1
};
ENUM_NAMES(GuideObjectType, Component, Assembly, AssemblyNode, AssemblyNodeGroup, Ghost, Shape, ToolActivator,
           MediaItem, AnimatedModel, PointCloud, All)

// Something that a guide places and drives step by step. Its state on each step lives in its record in the
// GuideDataManager: read when a step loads, and written back when an author leaves the step.
class GuidesObject : public engine::Component, public IStepMonitor, public IOutlinable {
  RECORD(GuidesObject);

 public:
  std::string Name() const override { return name_; }
  virtual void SetName(const std::string& name);  // also in its record
  GuideObjectType ObjectType() const { return objectType_; }
  engine::SceneObject* ActiveTransform() const { return activeTransform_; }  // what is moved, shown and saved
  virtual void SetActiveTransform(engine::SceneObject* transform) { activeTransform_ = transform; }
  bool IsCurrentlyActive() const { return isCurrentlyActive_; }  // shown on this step
  ComponentInstance* CompInstance() const { return compInstance_; }
  engine::Quat OriginalRotation() const { return originalRotation_; }
  // Parts and groups are photographed when first asked; GuideObjectEvents::Changed tells when the picture is there.
  virtual std::shared_ptr<engine::Sprite> Thumbnail() { return thumbnail_; }
  OutlineExt* Outline() override;
  engine::Bounds Bounds() const;  // in the world; empty when it has nothing to draw

  void GetMaxTreeLevel(const engine::SceneObject& top);  // finds the next two
  int MaxTreeLevel() const { return maxTreeLevel_; }
  const std::vector<engine::Ref<MeshNodeViewModel>>& Nodes() const { return meshNodes_; }

  // Steps ---------------------------------------------------------------------------------------------
  virtual void SetActiveState(bool active) = 0;
  virtual void SaveData(engine::Guid stepId) = 0;  // in Author mode only
  void StopMonitoringSteps();

  // Authoring -----------------------------------------------------------------------------------------
  void SetVisibilityStateOnStep(bool isVisible, engine::Guid stepId);  // shows at once on the current step
  void CopyCurrentPositionToGivenStep(engine::Guid stepId, bool includeVisibility);
  virtual void CopyToPreviousSteps();
  virtual void CopyToFutureSteps();
  virtual void HideInPreviousSteps();
  virtual void HideInFutureSteps();
  virtual void RestoreOrientation();
  void PlaceInFrontOfUser(float distance, float belowEyes = 0);
  void RemoveFromData();
  bool HasRecord() const { return hasRecord_; }  // false from its deletion until it is destroyed
  virtual void Delete();                         // its record at once, its scene object at the end of the frame

  // Kinds: a conversion to the wrong one logs an error and gives none ------------------------------------
  template <class T>
  bool IsType() const {
    return !HasExpired() && dynamic_cast<const T*>(this);
  }
  bool IsComponent() const { return objectType_ == GuideObjectType::Component; }
  bool IsAssembly() const;
  bool IsAssemblyNode() const { return objectType_ == GuideObjectType::AssemblyNode; }
  bool IsGroup() const { return objectType_ == GuideObjectType::AssemblyNodeGroup; }
  bool IsGhostParent() const { return IsComponent() || IsAssemblyNode() || IsGroup(); }
  bool IsGhost() const { return objectType_ == GuideObjectType::Ghost; }
  bool IsShape() const { return objectType_ == GuideObjectType::Shape; }
  bool IsToolActivator() const { return objectType_ == GuideObjectType::ToolActivator; }
  bool IsMedia() const { return objectType_ == GuideObjectType::MediaItem; }
  bool IsAnimatedModel() const { return objectType_ == GuideObjectType::AnimatedModel; }
  bool IsPointCloud() const { return objectType_ == GuideObjectType::PointCloud; }
  GuidesComponent* AsComponent();
  GuideAssembly* AsAssembly();
  GuideAssemblyNode* AsAssemblyNode();
  AssemblyNodeGroup* AsGroup();
  GhostParent* AsGhostParent();
  GuidesGhost* AsGhost();
  GuideShape* AsShape();
  ToolActivator* AsToolActivator();
  GuidesMediaItem* AsMedia();
  AnimatedModel* AsAnimatedModel();
  PointCloudObject* AsPointCloud();

 protected:
  static GuideDataManager& DataManager();  // of the running guide
  static bool IsAuthorMode();
  static engine::Guid CurrentStep();

  void OnDestroy() override;  // stops monitoring steps and ends its automatic outline

  // Sets the type and the active transform, whose rotation is from now on the original one.
  void InitialiseAs(GuideObjectType type, engine::SceneObject& activeTransform);
  void StartMonitoringSteps();
  void LoadPose(engine::Guid stepId);
  void LoadScale(engine::Guid stepId);
  void SavePose(engine::Guid stepId);  // with all that the step's entry holds; in Author mode only
  static float ViewingDistance(const engine::Bounds& bounds);  // from which all of this world box is seen

  std::string name_;
  GuideObjectType objectType_{};
  engine::Ref<engine::SceneObject> activeTransform_;
  bool isCurrentlyActive_ = false;
  engine::Ref<ComponentInstance> compInstance_;
  std::shared_ptr<engine::Sprite> thumbnail_;
  engine::Quat originalRotation_ = engine::kNoRotation;

 private:
  template <class T>
  T* As(bool isThatKind, const char* complaint);

  int maxTreeLevel_ = 0;
  std::vector<engine::Ref<MeshNodeViewModel>> meshNodes_;
  engine::Ref<OutlineExt> outline_;
  bool isMonitoringSteps_ = false;
  bool hasRecord_ = true;
};

}  // namespace brindlow
