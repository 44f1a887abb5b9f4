/*
 * Passes requests from menus, pointers and features on to whichever object has registered for
 * them: a callback slot, one of the viewer's actions, the panel manager, or another component's
 * Instance. Each target is looked up at the moment of the call, so a request made while its target
 * is empty is dropped rather than kept for later. The flags and references stored here belong to
 * one instance that outlives every scene, so whatever must not carry over has to be reset
 * explicitly.
 */
#include "shell/ApplicationManager.h"

#include "engine/app/Application.h"
#include "engine/core/Log.h"
#include "engine/core/Tasks.h"
#include "engine/scene/Scenes.h"
#include "shell/DataFolders.h"
#include "shell/IAnimationManager.h"
#include "shell/IInteractionMenu.h"
#include "shell/IMainModel.h"
#include "shell/IPlayerRig.h"
#include "shell/IVisitTool.h"
#include "shell/MainThreadInvoker.h"
#include "shell/UnsavedWork.h"

namespace brindlow {

using engine::SceneObject;

ApplicationManager& ApplicationManager::Instance() {
  static ApplicationManager instance;
  return instance;
}

std::filesystem::path ApplicationManager::CommonXRFolderPath() {
  // A data folder a/b gives a/Brindlow XR Common. The path is only put together here, and the
  // folder is not created.
  return PersistentDataFolder().parent_path() / XR_COMMON_FOLDER_NAME;
}

void ApplicationManager::SetAnimationAvailable(bool isAvailable) {
  // Stored even when there is no animation manager; one that appears later is not told and has to
  // read the flag.
  animationAvailable_ = isAvailable;
  if (IAnimationManager::Instance) IAnimationManager::Instance->SetAnimationAvailable(isAvailable);
}

void ApplicationManager::SetPMIAvailable(bool isAvailable) {
  // Set before the event is raised, so that a handler reading PMIAvailable() already sees the new
  // value.
  pmiAvailable_ = isAvailable;
  PMIAvailableChanged(isAvailable);
}

bool ApplicationManager::CurrentlyInTwoHandedGrabMode() const {
  // Tells which mode was last chosen, not whether a grab is under way.
  return PreviousGrabMode() == GrabMode::LaserDouble || PreviousGrabMode() == GrabMode::ProximityDouble;
}

bool ApplicationManager::CurrentlyInProximityGrabMode() const {
  return PreviousGrabMode() == GrabMode::ProximitySingle || PreviousGrabMode() == GrabMode::ProximityDouble;
}

void ApplicationManager::SetCurrentBaseCADFile(std::shared_ptr<CADFile> file) {
  currentBaseCADFile_ = std::move(file);
  if (IMetaDataPanel::Instance) IMetaDataPanel::Instance->ClearMetaData();
}

void ApplicationManager::SetDefaultLayoutDetails(std::string modelID, std::string experienceName) {
  assert(engine::IsMainThread());
  defaultLayoutModelID_ = std::move(modelID);
  defaultLayoutExperienceName_ = std::move(experienceName);
}

SceneObject* ApplicationManager::PlayerTransform() const {
  return IPlayerRig::Instance ? IPlayerRig::Instance->CurrentVRPlayer() : nullptr;
}

engine::Ref<ISinglePanelManager> ApplicationManager::SetExperienceUIManager(engine::Ref<ISinglePanelManager> manager) {
  // Handing back the old manager lets the caller restore it afterwards.
  return std::exchange(experiencePanels_, manager);
}

void ApplicationManager::AddExperienceUI(SceneObject* panel) {
  if (experiencePanels_) experiencePanels_->AddPanel(panel);
}

void ApplicationManager::ShowPanel(SceneObject* panel) {
  if (experiencePanels_) experiencePanels_->ShowPanel(panel);
}

void ApplicationManager::RemoveExperienceUI(SceneObject* panel) {
  // The panel must not be null here, since its name is read for the warning.
  if (experiencePanels_)
    experiencePanels_->RemovePanel(panel);
  else
    engine::Log::Warning("RemoveExperienceUI({}) - no experience manager!", panel->Name());
}

void ApplicationManager::ShowModelSelection() {
  // Leaves before the interaction menu changes mode, or it would switch to SelectModel with no
  // selection menu shown.
  if (!actions_.ShowSelectMenu) return;
  actions_.ShowSelectMenu();
  if (IInteractionMenu::Instance) IInteractionMenu::Instance->SetInteractionMenuMode(InteractionMenuMode::SelectModel);
}

void ApplicationManager::ResetScale() {
  if (actions_.ResetScale) actions_.ResetScale();
}

void ApplicationManager::ResetOrientation() {
  if (actions_.ResetOrientation) actions_.ResetOrientation();
}

void ApplicationManager::SetView(ViewDirection direction) {
  if (actions_.View) actions_.View(direction);
}

void ApplicationManager::SetHideShow(bool isOn) {
  if (actions_.SetHideShow) actions_.SetHideShow(isOn);
}

void ApplicationManager::SetHideOverlayDisplay(bool isShown, bool forceSwap) {
  if (actions_.SetHideOverlayDisplay) actions_.SetHideOverlayDisplay(isShown, forceSwap);
}

void ApplicationManager::ShowMetaData(engine::Guid id, const std::string& instance) {
  if (actions_.ShowMetaData) actions_.ShowMetaData(true, id, instance);
}

void ApplicationManager::SetShowMetaDataVisibility(bool isShowing) {
  if (!actions_.ShowMetaData) return;
  const engine::Ref<IMainModel> model = IMainModel::Instance;
  // Without a model the action still runs, with an empty id and name, so the display can be hidden
  // then too.
  actions_.ShowMetaData(isShowing, model ? model->Id() : engine::Guid(), model ? model->Name() : std::string());
}

void ApplicationManager::ModelTap(MeshNodeViewModel* node) {
  // Only one of the two gets the tap: a set slot takes it away from the viewer.
  if (OnSelectMeshNode)
    OnSelectMeshNode(node);
  else if (actions_.ModelSelect)
    actions_.ModelSelect(node);
}

void ApplicationManager::ModelGazeEnter(MeshNodeViewModel* node, IGazeRay* ray) {
  if (OnGazeEnterMeshNode)
    OnGazeEnterMeshNode(node, ray);
  else if (actions_.GazeEnter)
    actions_.GazeEnter(node, ray);
}

void ApplicationManager::ModelGazeExit(IGazeRay* ray) {
  // Chosen separately from the enter slot: with only OnGazeEnterMeshNode set, the exit still goes
  // to the viewer. The slot is not told which ray left.
  if (OnGazeExitMeshNode)
    OnGazeExitMeshNode();
  else if (actions_.GazeExit)
    actions_.GazeExit(ray);
}

void ApplicationManager::Home() {
  // Visits end while their scene still exists, those of inactive tools included.
  for (IVisitTool* tool : engine::World::Get().FindAll<IVisitTool>(engine::Reach::InactiveToo)) tool->EndVisit();
  SetShowMultiUserLobby(false);
  engine::Scenes::Load("StartUp");
}

void ApplicationManager::Exit() {
  UnsavedWork::Instance().Leave(UnsavedWork::QuitAfterSaves);
}

void ApplicationManager::ToggleFullscreenMode() {
  engine::Application& application = engine::Application::Get();
  application.SetFullscreen(!application.IsFullscreen());
}

void ApplicationManager::SetInteractionMenuActive(bool isActive) {
  if (IInteractionMenu::Instance) IInteractionMenu::Instance->SetInteractionMenuActiveState(isActive);
}

MeshNodeViewModel* ApplicationManager::GetExternalComponent(const std::string& componentId) const {
  // A plain std::function throws when called empty, unlike the engine's callbacks, hence the
  // check.
  return OnGetExternalComponent ? OnGetExternalComponent(componentId) : nullptr;
}

void ApplicationManager::SetPlayerManagerReadyStatus(bool ready, PlayerManager* playerManager) {
  playerManagerReady_ = ready;
  // Ready without a rig changes only the flag, because handlers take a null rig to mean that it
  // was removed.
  if (!ready || playerManager) OnPlayerManagerReady(playerManager);
}

void ApplicationManager::NotifyOstrelConnectionChanged() {
  MainThreadInvoker::Invoke([this] { OstrelConnectionChanged(); });
}

}  // namespace brindlow
