#pragma once

#include <filesystem>
#include <functional>
#include <memory>
#include <string>
#include <string_view>
#include <vector>

#include "engine/core/Event.h"
#include "engine/core/Ref.h"
#include "engine/core/SceneObject.h"
#include "engine/data/Guid.h"
#include "shell/IErrorDisplay.h"
#include "shell/IMetaDataPanel.h"
#include "shell/IProgressIndicator.h"
#include "shell/ISinglePanelManager.h"
#include "shell/IUserConfiguration.h"
#include "shell/PointerInterfaces.h"
#include "shell/Property.h"
#include "shell/UserSettings.h"

namespace engine {
class Texture;
}

namespace brindlow {

class CADFile;
class CommentsViewModel;
class GazeRayTooltipHandler;
class GridSceneryBehaviour;
class IAnimationActionListener;
class IHideShowActionListener;
class ILayoutActionListener;
class IManipulationActionListener;
class IMeasurementActionListener;
class IModelSelection;
class IProductStructureActionListener;
class ISnapshotActionListener;
class ISwapComponentActionListener;
class ISwapMaterialActionListener;
class IUndoActionListener;
class IWaypointsActionListener;
class KeyboardViewModel;
class MediaCaptureManager;
class MeshNodeViewModel;
class PlayerManager;

enum class OperationMode { Configuration, SingleUser, Collaborative };
enum class ViewDirection { Front, Back, Left, Right, Top, Bottom };
enum class GrabMode { LaserSingle, LaserDouble, ProximitySingle, ProximityDouble };

// What the running viewer or session offers to menus and pointers; each may be empty.
struct ViewerActions {
  std::function<void()> ShowSelectMenu;
  std::function<void()> ResetScale;
  std::function<void(MeshNodeViewModel*)> ModelSelect;
  std::function<void(MeshNodeViewModel*, IGazeRay*)> GazeEnter;
  std::function<void(IGazeRay*)> GazeExit;
  std::function<void(ViewDirection)> View;
  std::function<void(bool, engine::Guid, const std::string&)> ShowMetaData;
  std::function<void()> ResetOrientation;
  std::function<void(bool)> SetHideShow;                  // whether the left thumbstick hides and shows parts
  std::function<void(bool, bool)> SetHideOverlayDisplay;  // its controller overlay: shown, force the swap
};

// The hub that all features use: modes, feature flags, the user's settings, the shared panels, the loaded model, and
// callback slots through which features call each other without depending on each other. Exists from its first use to
// the end of the process. Main thread, but for NotifyOstrelConnectionChanged.
class ApplicationManager final : public UserSettings {
 public:
  static constexpr std::string_view XR_PRODUCT_GROUP_NAME = "Brindlow XR";
  static constexpr std::string_view XR_COMMON_FOLDER_NAME = "Brindlow XR Common";

  static ApplicationManager& Instance();

  // Beside the folder of the application's own data, shared with its sister programs.
  static std::filesystem::path CommonXRFolderPath();
  std::string_view Machine() const { return "VR"; }

  // Modes and features ---------------------------------------------------------------------------
  PROPERTY(brindlow::OperationMode, OperationMode, brindlow::OperationMode::Configuration)
  PROPERTY(bool, CanChangeHost, true)  // whether the session's presenter may hand over now
  PROPERTY(bool, UseNullProxy)
  PROPERTY(bool, ShowMultiUserLobby)
  PROPERTY(bool, IsEverythingLoaded)  // the model and its experience; remote edits wait for it
  PROPERTY(bool, IsInPanoramic)
  PROPERTY(bool, IsInPanoramicKioskMode)
  PROPERTY(bool, FoundPanoramaInCache)
  PROPERTY(bool, ShrinkwrapAvailable)
  PROPERTY(bool, ProductStructureViewAvailable)
  PROPERTY(bool, IsSwapMaterialMode)
  PROPERTY(bool, IsShowInfoMode)
  PROPERTY(bool, IsSnapshotTransparencyOff)
  PROPERTY(bool, IsHideSceneryBounds)
  PROPERTY(bool, IsFixedOrigin)
  PROPERTY(GrabMode, PreviousGrabMode)  // chosen last in a layout

  bool AnimationAvailable() const { return animationAvailable_; }
  void SetAnimationAvailable(bool isAvailable);
  bool PMIAvailable() const { return pmiAvailable_; }
  void SetPMIAvailable(bool isAvailable);
  engine::Event<bool> PMIAvailableChanged;  // raised by every SetPMIAvailable
  // Second names of the properties above.
  void SetSwapMaterialMode(bool isOn) { SetIsSwapMaterialMode(isOn); }
  void SetShowMetaDataMode(bool isOn) { SetIsShowInfoMode(isOn); }
  void SetFixedModelOrigin(bool isFixed) { SetIsFixedOrigin(isFixed); }
  void HideSceneryBounds(bool isHidden) { SetIsHideSceneryBounds(isHidden); }
  bool CurrentlyInTwoHandedGrabMode() const;
  bool CurrentlyInProximityGrabMode() const;

  // Shared objects: set by their owners, none while there is no such object -------------------------
  PROPERTY(engine::Ref<IErrorDisplay>, ErrorDisplay)
  PROPERTY(engine::Ref<IProgressIndicator>, ProgressIndicator)
  PROPERTY(engine::Ref<IModelSelection>, ModelSelectionMenu)
  PROPERTY(engine::Ref<IMetaDataPanel>, MetaDataDisplay)
  PROPERTY(engine::Ref<KeyboardViewModel>, KeyboardVM)
  PROPERTY(engine::Ref<GazeRayTooltipHandler>, PointerTooltip)  // at the right controller's ray
  PROPERTY(engine::Ref<GazeRayTooltipHandler>, MenuTooltip)     // at the left one's
  PROPERTY(engine::Ref<CommentsViewModel>, CommentsVM)
  PROPERTY(engine::Ref<brindlow::MediaCaptureManager>, MediaCaptureManager)
  PROPERTY(engine::Ref<brindlow::GridSceneryBehaviour>, GridSceneryBehaviour)
  PROPERTY(engine::Ref<engine::SceneObject>, ModelRoot)
  PROPERTY(std::shared_ptr<engine::Texture>, CompanyLogo)
  PROPERTY(std::vector<engine::Ref<engine::SceneObject>>, WorldCursors)

  const std::shared_ptr<CADFile>& CurrentBaseCADFile() const { return currentBaseCADFile_; }
  void SetCurrentBaseCADFile(std::shared_ptr<CADFile> file);  // also clears the metadata panel
  const std::string& DefaultLayoutModelID() const { return defaultLayoutModelID_; }
  const std::string& DefaultLayoutExperienceName() const { return defaultLayoutExperienceName_; }
  bool HasDefaultLayout() const { return !defaultLayoutModelID_.empty() && !defaultLayoutExperienceName_.empty(); }
  void SetDefaultLayoutDetails(std::string modelID, std::string experienceName);
  engine::SceneObject* PlayerTransform() const;

  // Experience panels -------------------------------------------------------------------------------
  // Gives the manager that was set before.
  engine::Ref<ISinglePanelManager> SetExperienceUIManager(engine::Ref<ISinglePanelManager> manager);
  void AddExperienceUI(engine::SceneObject* panel);
  void ShowPanel(engine::SceneObject* panel);

  // The viewer's actions ------------------------------------------------------------------------------
  void SetActions(ViewerActions actions) { actions_ = std::move(actions); }
  void ShowModelSelection();
  void ResetScale();
  void ResetOrientation();
  void SetView(ViewDirection direction);
  void SetHideShow(bool isOn);
  void SetHideOverlayDisplay(bool isShown, bool forceSwap);
  void ShowMetaData(engine::Guid id, const std::string& instance);
  void SetShowMetaDataVisibility(bool isShowing);
  // Each goes to its slot below when that is set, else to the viewer's action.
  void ModelTap(MeshNodeViewModel* node);
  void ModelGazeEnter(MeshNodeViewModel* node, IGazeRay* ray);
  void ModelGazeExit(IGazeRay* ray);

  // Back to the start screen; connection and cache are kept.
  void Home();
  // Signs out and ends the program.
  void Exit();
  engine::Event<> Exiting;  // before the program ends

  void SetInteractionMenuActive(bool isActive);
  void ToggleFullscreenMode();

  // Slots with one owner each: calling an empty one does nothing --------------------------------------
  engine::Callback<float> OnModelLoaded;  // the model's diameter in metres
  engine::Callback<MeshNodeViewModel*> OnSelectMeshNode;
  engine::Callback<MeshNodeViewModel*, IGazeRay*> OnGazeEnterMeshNode;
  engine::Callback<> OnGazeExitMeshNode;
  std::function<MeshNodeViewModel*(const std::string&)> OnGetExternalComponent;
  engine::Callback<const std::string&> OnComponentSelected;  // instance name
  engine::Callback<> OnShowComponent, OnShowAllComponents;
  engine::Callback<> OnShowMenu, OnHideMenu, OnStartAuthoringMode;
  engine::Callback<std::function<void()>> OnChooseModel;  // runs the action once the user may leave
  engine::Callback<bool> OnChangeShrinkwrapMode, OnChangeSwapMaterialMode;
  engine::Callback<bool> OnChangeCommentsPartSelectMode, OnChangeCommentsPartAttachMode, OnChangeCommentsStickyNoteMode;

  void ModelLoaded(float modelDiameter) { OnModelLoaded(modelDiameter); }
  void ComponentSelected(const std::string& instanceName) { OnComponentSelected(instanceName); }
  void ComponentShow() { OnShowComponent(); }
  void ComponentShowAll() { OnShowAllComponents(); }
  void ShowMenu() { OnShowMenu(); }
  void HideMenu() { OnHideMenu(); }
  void StartAuthoringMode() { OnStartAuthoringMode(); }
  bool HasChooseModelCheck() const { return static_cast<bool>(OnChooseModel); }
  void ChooseModelCheck(std::function<void()> closeAction) { OnChooseModel(std::move(closeAction)); }
  void SetShrinkwrapMode(bool isOn) { OnChangeShrinkwrapMode(isOn); }
  void SetSwapMaterialVisibility(bool isOn) { OnChangeSwapMaterialMode(isOn); }
  void SetCommentsPartSelectMode(bool isOn) { OnChangeCommentsPartSelectMode(isOn); }
  void SetCommentsPartAttachMode(bool isOn) { OnChangeCommentsPartAttachMode(isOn); }
  void SetCommentsStickyNoteMode(bool isOn) { OnChangeCommentsStickyNoteMode(isOn); }
  MeshNodeViewModel* GetExternalComponent(const std::string& componentId) const;

  // The player rig: raised with the rig when it is ready, and with none when it is removed -------------
  engine::Event<PlayerManager*> OnPlayerManagerReady;
  void SetPlayerManagerReadyStatus(bool ready, PlayerManager* playerManager);

  // Collaboration: a feature tells its listener of each local edit ---------------------------------------
  PROPERTY(engine::Ref<ILayoutActionListener>, LayoutActionListener)
  PROPERTY(engine::Ref<ISnapshotActionListener>, SnapshotActionListener)
  PROPERTY(engine::Ref<IMeasurementActionListener>, MeasurementActionListener)
  PROPERTY(engine::Ref<IHideShowActionListener>, HideShowActionListener)
  PROPERTY(engine::Ref<IAnimationActionListener>, AnimationActionListener)
  PROPERTY(engine::Ref<IManipulationActionListener>, ManipulationActionListener)
  PROPERTY(engine::Ref<ISwapMaterialActionListener>, SwapMaterialActionListener)
  PROPERTY(engine::Ref<IWaypointsActionListener>, WaypointsActionListener)
  PROPERTY(engine::Ref<IUndoActionListener>, UndoActionListener)
  PROPERTY(engine::Ref<ISwapComponentActionListener>, SwapComponentActionListener)
  PROPERTY(engine::Ref<IProductStructureActionListener>, ProductStructureActionListener)

  // The connection to the web platform changed. Any thread; handlers run on the main thread.
  engine::Event<> OstrelConnectionChanged;
  void NotifyOstrelConnectionChanged();

  // No caller yet ------------------------------------------------------------------------------------------
  bool IsFullScale() const { return true; }
  bool PlayerManagerReady() const { return playerManagerReady_; }
  void RemoveExperienceUI(engine::SceneObject* panel);
  engine::Callback<> OnIsolate;
  void Isolate() { OnIsolate(); }
  // Hiding parts by selecting them; the tool in use is HideShowManager.
  PROPERTY(bool, IsSelectToHide)
  // A second way of hiding parts in a session, by their instance names; the one in use is IHideShowActionListener.
  engine::Callback<const std::string&> OnComponentHidden, OnComponentShown;
  engine::Callback<> OnComponentAllShown;
  void ComponentHidden(const std::string& instanceName) { OnComponentHidden(instanceName); }
  void ComponentShown(const std::string& instanceName) { OnComponentShown(instanceName); }
  void ComponentAllShown() { OnComponentAllShown(); }

 private:
  ApplicationManager() = default;

  bool animationAvailable_ = false;
  bool pmiAvailable_ = false;
  bool playerManagerReady_ = false;
  std::shared_ptr<CADFile> currentBaseCADFile_;
  std::string defaultLayoutModelID_;
  std::string defaultLayoutExperienceName_;
  engine::Ref<ISinglePanelManager> experiencePanels_;
  ViewerActions actions_;
};

}  // namespace brindlow
