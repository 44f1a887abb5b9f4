#pragma once

#include <functional>
#include <map>
#include <memory>
#include <string>

#include "engine/core/Event.h"
#include "engine/data/Record.h"
#include "input/pointer/GazeManager.h"
#include "layout/editing/ILayoutTool.h"
#include "layout/editing/RemoteActions.h"
#include "layoutmodel/ILayoutEdits.h"
#include "layoutmodel/LayoutActions.h"
#include "layoutmodel/LayoutState.h"
#include "scenes/pointclouds/ILayoutPointClouds.h"
#include "shell/ApplicationManager.h"
#include "shell/UnsavedWork.h"
#include "ui/controllers/ILayoutGrabMode.h"
#include "ui/IModelSelection.h"
#include "ui/ToolScope.h"

namespace engine {
class Sprite;
class Toggle;
class UiImage;
}  // namespace engine

namespace brindlow {

class ComponentManager;
class InteractionMenuLayoutManager;
class InteractionMenuToggle;
class LayoutComponent;
class ProductionLayoutManager;
class SceneryAssembly;
class SelectionBehaviour;

// The controller of the layout scene: it keeps the one active interaction mode, carries out the user's edits and
// those that arrive in a session, and runs the undo gestures, the table top and the prompt before leaving.
class LayoutBehaviour : public engine::Component,
                        public ILayoutEdits,
                        public ILayoutGrabMode,
                        public ILayoutPointClouds {
  RECORD(LayoutBehaviour);

 public:
  using Requires = engine::Companions<RemoteActions>;
  static inline engine::Ref<LayoutBehaviour> Instance;
  using Message = std::shared_ptr<ControllerTooltipMessage>;
  using OnComplete = IModelSelection::OnComplete;
  using FocusSource = GazeManager::FocusedObjectSource;

  engine::Event<InteractionMode> InteractionModeChanged;
  engine::Event<bool> OnTabletopModeChanged;
  engine::Event<bool> OnGrabTogglePressed, OnManipulationBoxTogglePressed;
  engine::Event<bool> OnGrabModeLaserManipulationTogglePressed, OnGrabModeProximityManipulationTogglePressed;
  engine::Event<int, bool> OnComponentLockedStateChanged;  // instance id, whether it is locked now

  // The scene (LayoutBehaviour.cpp) ---------------------------------------------------------------------
  bool IsActive() const { return isActive_; }  // this user may edit: false for a follower in a session
  void SetActiveState(bool isActive);

  void Undo();
  void Redo();
  void UndoAll();            // asks first
  void UndoRedo(bool isOn);  // whether the left thumbstick and grip do these
  void HideShow(bool isOn);  // whether they hide and show parts instead

  bool IsTableTop() const { return isTableMode_; }
  void TableView(bool isOn);  // and tells the other users
  void SetTableView(bool isOn);

  void SaveLayout();
  void SaveAsNewLayout();
  // `closeAction` runs once nothing is unsaved, see UnsavedWork.
  void ShowClosePrompt(std::function<void()> closeAction);

  void AddComponent(bool isOn);  // shows or hides the component browser
  void Info(bool isOn);
  void MeasureUnits(bool isOn);  // inches
  void IncrementMode(bool isOn) { incrementMove_ = isOn; }
  void SetIncrementModeOn();

  // Modes (LayoutBehaviourInteractionModes.cpp) -------------------------------------------------------
  InteractionMode CurrentInteractionMode() const { return activeInteraction_; }
  bool InteractionActive() const { return activeInteraction_ != InteractionMode::None; }
  // Ignored when the mode is on already, or when another one is to be switched off than the active one.
  void SetInteractionMode(InteractionMode mode, bool isOn);
  void SetTool(InteractionMode mode, engine::Ref<ILayoutTool> tool) { tools_[mode] = tool; }

  // For the menu's toggles.
  void DeleteMode(bool isOn) { SetInteractionMode(InteractionMode::ComponentDelete, isOn); }
  void LockMode(bool isOn) { SetInteractionMode(InteractionMode::ComponentLock, isOn); }
  void PositionMode(bool isOn) { SetInteractionMode(InteractionMode::SceneryPosition, isOn); }
  void ReorientMode(bool isOn) { SetInteractionMode(InteractionMode::Reorient, isOn); }
  void UngroupMode(bool isOn) { SetInteractionMode(InteractionMode::Ungroup, isOn); }
  void ToolMode(bool isOn) { SetInteractionMode(InteractionMode::ToolEquipped, isOn); }
  void GroupMode(bool isOn) { SetInteractionMode(InteractionMode::ComponentGrouping, isOn); }
  void CopyPasteMode(bool isOn) { SetInteractionMode(InteractionMode::CopyPaste, isOn); }
  void ChecklistPinMode(bool isOn) { SetInteractionMode(InteractionMode::ChecklistPin, isOn); }
  void ChecklistPartNodeSelect(bool isOn) { SetInteractionMode(InteractionMode::ChecklistPartNodeSelect, isOn); }
  void ComponentManipulationAnalysisPartSelect(bool isOn) { SetInteractionMode(InteractionMode::CMASelectPart, isOn); }
  void OrthogonalAnimationMovePartSelect(bool isOn) { SetInteractionMode(InteractionMode::OrthogAnimSelectPart, isOn); }
  void ManipulationBoxMode(bool isOn);
  void ManipulationBoxComponentSelectionMode(bool isOn) override;
  void ManipulationBoxRootSelectionMode(bool isOn);
  InteractionMenuToggle* ManipulationBoxModeToggle() const;

  void DisplayLockedComponents(bool boundsVisible);
  bool LockedComponentBoundsVisibile() const override { return lockedComponentsVisible_; }
  std::shared_ptr<engine::Material> LockedComponentMaterial() const override { return boxLockedMaterial_; }
  void ShowUnlockPrompt(ComponentInstance& component) override;

  // Laser or proximity, one hand or two (LayoutBehaviourGrabModes.cpp) --------------------------------
  bool IsInComponentGrabMode() const override { return activeInteraction_ == InteractionMode::ComponentGrab; }
  void GrabModeEnabled(bool isOn);
  static GrabMode GetGrabMode(FocusSource grabType, bool twoHanded);
  const std::shared_ptr<engine::Sprite>& GetSpriteForGrabMode(GrabMode mode) const;
  void SetGrabMode(GrabMode mode);  // shows its icon, and stores it for the next layout
  void ChangeGrabSelectionMode(FocusSource source);
  void GrabPointerSelectionMode(bool isOn, bool sendAction);
  void GrabProximitySelectionMode(bool isOn, bool sendAction);
  void OnLaserManipulationToggleValueChanged(bool isOn) { GrabPointerSelectionMode(isOn, true); }
  void OnProximityManipulationToggleValueChanged(bool isOn) { GrabProximitySelectionMode(isOn, true); }
  void GrabTwoHandedSelectionMode(bool isOn);
  void DisplayTwoHandedGrabMode(bool isOn);
  void MultiSelectMode(bool isOn);
  void GrabGhostSnapToggleValueChanged(bool shouldSnap);
  InteractionMenuToggle* GrabModeToggle() const;
  engine::Toggle* GrabModeLaserManipulationToggle() const { return grabModeLaserManipulationToggle_; }
  engine::Toggle* GrabModeProximityManipulationToggle() const { return grabModeProximityManipulationToggle_; }
  engine::Toggle* GrabModeTwoHandedToggle() const { return grabModeTwoHandedToggle_; }
  engine::SceneObject* TwoHandedGrabAnchor() const { return twoHandedGrabAnchor_; }

  // The user's edits: applied, recorded for undo and published (LayoutBehaviourEdits.cpp) -----------------------------
  void LoadSelectedComponent(std::shared_ptr<CADFile> file, std::shared_ptr<Experience> experience, bool enableGrab,
                             OnComplete onCompleteAction);
  // The same, but a scenery file also becomes a component.
  void LoadCopiedComponent(std::shared_ptr<CADFile> file, std::shared_ptr<Experience> experience, bool enableGrab,
                           OnComplete onCompleteAction);
  void DeleteComponent();  // the one under the pointer; a scenery after a question
  // Only a movable component is deleted, or with `pointCloud` a locked one.
  void DeleteComponentByInstance(ComponentInstance* instance, bool posedModel, bool pointCloud);
  void RemoveFocusedScenery(SceneryAssembly& scenery);
  void LoadPointCloud(std::shared_ptr<CADFile> file, uint32_t readOneInEvery) override;  // LayoutBehaviourScans.cpp
  bool HasPointCloud(const CADFile& file) const override { return !PointCloudsOf(file).empty(); }
  void RemovePointCloud(const CADFile& file) override;
  engine::Vec3 SceneryOffset() const override;
  void DeletePointCloud(int instanceId);
  void UserLockComponent();  // locks or unlocks the one under the pointer

  // What undo records do: applied and published, but not recorded (LayoutBehaviourEdits.cpp) --------------------------
  void ComponentAdded(int instanceId, engine::Guid modelId, bool isComponent, engine::Vec3 position,
                      engine::Quat rotation, const std::vector<engine::Guid>& additiveExperiences) override;
  void PosedComponentAdded(int instanceId, const std::string& poseableName, engine::Vec3 position,
                           engine::Quat rotation) override;
  // Brings a deleted model back under this record. A component gets `pose`, if given, in place of the record's.
  void RestoreComponent(std::shared_ptr<LayoutComponent> record, std::optional<engine::Pose> pose = {});
  void ComponentDeleted(int instanceId, bool isComponent) override;
  void AddPointCloudUndoHandler(int instanceId, engine::Guid id, uint32_t readOneInEvery) override;
  void ComponentLocked(int instanceId) override;
  void ComponentUnlocked(int instanceId) override;
  void ComponentGroupUnlock(int groupID);
  void UndoUngroup(int instanceId, const std::string& nodeName) override;
  void RedoUngroup(int instanceId, const std::string& nodeName) override;
  bool IsUngroupNodeLoading(int instanceId, const std::string& nodeName) const override;
  bool IsLoadingDetail() const override;

  // Only applied (LayoutBehaviourEdits.cpp) --------------------------------------------------------------------
  void RemoveComponent(int instanceId, bool isComponent);  // also one that is still loading
  void LockComponent(int instanceId) { SetLocked(instanceId, true); }
  void UnlockComponent(int instanceId) { SetLocked(instanceId, false); }

  void ComponentRemove(int instance, bool isComponent) override { RemoveComponent(instance, isComponent); }
  void ComponentLock(int instance) override { remote_->ComponentLock(instance); }
  void ComponentUnlock(int instance) override { remote_->ComponentUnlock(instance); }
  void PointCloudRemove(int instanceId) override { DeletePointCloud(instanceId); }
  RemoteActions& Remote() const { return *remote_; }  // what the presenter sends
  bool IsProcessingActions() const { return !remote_->IsEmpty(); }

  // No caller yet.
  bool IncrementMove() const { return incrementMove_; }
  void ActivateGrabMode(bool isOn) { SetInteractionMode(InteractionMode::ComponentGrab, isOn); }
  const Message& GrabModeGripTooltipMessage() const { return grabModeGripTooltipMessage_; }
  bool UnprocessedRequests() const;  // or a late joiner's state is being replayed

 protected:
  void OnWake() override;
  void OnStart() override;
  void OnUpdate() override;
  void OnDestroy() override;

 private:
  struct Choice {  // of a model to add
    std::shared_ptr<CADFile> file;
    std::shared_ptr<Experience> experience;
    bool enableGrab;
    OnComplete onComplete;
    bool loadAsComponent;
  };

  static ILayoutActionListener* Listener() { return ApplicationManager::Instance().LayoutActionListener(); }
  void OnLayoutLoaded();
  std::vector<int> PointCloudsOf(const CADFile& file) const;  // ids
  void RemoveScanForGood(int instanceId);
  void ShowUndoHints(bool asDefaults);
  void UpdateSaveButtons();
  engine::Routine AnimateTableView(bool isOn);
  std::optional<UnsavedItem> FindUnsavedLayout(UnsavedWork::WayOut wayOut) const;
  void CloseSelection();

  ILayoutTool* ToolOf(InteractionMode mode) const;
  void EnterMode(InteractionMode mode);
  void LeaveMode(InteractionMode mode);
  void ShowModeHints(InteractionMode mode);
  void SelectPart(const char* modeName);
  void InitialisePreviousGrabMode(GrabMode mode);
  void SetFocusSource(FocusSource source);
  bool IsTwoHanded() const;

  void LoadComponent(Choice choice);
  void AddFigure(const Choice& choice);
  void AddModel(const Choice& choice);
  void RefreshBrowser();
  void ShowLockState(int instanceId);

  void SetLocked(int instanceId, bool isLocked);

  // Set in the scene.
  engine::Ref<ComponentManager> registry_;
  engine::Ref<ProductionLayoutManager> layoutManager_;
  engine::Ref<InteractionMenuLayoutManager> layoutMenuManager_;
  engine::Ref<SelectionBehaviour> selectionBehaviour_;
  std::shared_ptr<engine::Material> boxLockedMaterial_;
  engine::Ref<engine::SceneObject> twoHandedGrabAnchor_;
  engine::Ref<engine::UiImage> twoHandedGrabToggleImage_;
  engine::Ref<engine::Toggle> grabModeLaserManipulationToggle_, grabModeProximityManipulationToggle_,
      grabModeTwoHandedToggle_;
  std::shared_ptr<engine::Sprite> laserSingleSprite_, laserDoubleSprite_, proximitySingleSprite_,
      proximityDoubleSprite_;
  Message grabModeTriggerTooltipMessage_, grabModeGripTooltipMessage_, groupingTooltipMessage_,
      copyPasteTriggerTooltipMessage_, copyPasteGripTooltipMessage_, resetOrientationTooltipMessage_,
      lockModeTooltipMessage_, deleteModeTooltipMessage_, loadDetailUngroupModeTooltipMessage_,
      checklistPinModeTooltipMessage_, undoRedoTooltipMessage_, undoAllTooltipMessage_;

  InteractionMode activeInteraction_ = InteractionMode::None;
  std::map<InteractionMode, engine::Ref<ILayoutTool>> tools_;
  ToolScope modeHints_, leftHandGrab_;
  engine::Ref<RemoteActions> remote_;
  engine::RoutineHandle tableTransition_;
  bool isActive_ = true;
  bool isTableMode_ = false;
  bool undoActive_ = true;
  bool lockedComponentsVisible_ = false;
  bool incrementMove_ = false;
};

}  // namespace brindlow
