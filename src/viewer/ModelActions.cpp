/*
 * Connects pointing, selecting and the left controller's buttons with the managers that hide
 * parts, swap materials and show data. Install gives the application a set of callbacks into this
 * object and the stage's view, and OnDestroy takes them back. The buttons are bound only while
 * hiding and showing is available. Whether the user follows someone else's session is asked when
 * an action arrives and not when it is bound, so a change of role takes effect at once.
 */
#include "viewer/ModelActions.h"

#include "engine/data/Fields.h"
#include "engine/render/Renderable.h"
#include "input/gestures/GestureHandler.h"
#include "input/gestures/GestureManager.h"
#include "input/hints/ControllerTooltipsManager.h"
#include "input/pointer/GazeRayHandler.h"
#include "input/pointer/GazeRayTooltip.h"
#include "input/pointer/GazeRayTooltipHandler.h"
#include "inspection/hiding/HideShowManager.h"
#include "inspection/metadata/MetaDataManager.h"
#include "manipulation/materials/SwapMaterialManager.h"
#include "manipulation/Pointer.h"
#include "model/MeshVisibility.h"
#include "model/tree/AssemblyDictionary.h"
#include "model/tree/AssemblyManager.h"
#include "model/tree/MeshNodeViewModel.h"
#include "shell/ApplicationManager.h"
#include "shell/ExperienceState.h"
#include "shell/Managers.h"
#include "shell/SessionState.h"
#include "ui/controllers/ControllerOverlayManager.h"
#include "ui/controllers/ControllerOverlayViewModel.h"
#include "viewer/CADModelViewModel.h"
#include "viewer/ModelStage.h"
#include "web/cache/FileCacheManager.h"
#include "web/records/CADFile.h"

namespace brindlow {

using engine::SceneObject;

COMPONENT(ModelActions, FIELD(stage_).Required(), FIELD(hideShowManager_).Required(),
          FIELD(dataPanelManager_).Required(), FIELD(hideShowTooltipMessage_).Required(),
          FIELD(showAllTooltipMessage_).Required())

namespace {

constexpr const char* kHideShowOverlay = "HideShow";
constexpr auto kCloseTooltip = GazeRayTooltipHandler::GazeRayTooltipType::Close;

bool IsFollower() {
  return SessionState::Instance().IsFollower();
}

GestureHandler* LeftHand() {
  // Null without a gesture manager, so callers have to check.
  return GestureManager::Instance ? GestureManager::Instance->SecondaryControllerGestureHandler() : nullptr;
}

// None while the left controller shows another tool's overlay, or none at all.
ControllerOverlayViewModel* HideShowOverlay() {
  ControllerOverlayViewModel* overlay = ControllerOverlayManager::OtherController();
  return overlay && overlay->ActiveOverlay() == kHideShowOverlay ? overlay : nullptr;
}

bool IsOnUI(const IGazeRay* ray) {
  // A ray of another kind, or none at all, counts as not being on a control.
  const auto* handler = dynamic_cast<const GazeRayHandler*>(ray);
  return handler && handler->IsOnUI();
}

// Rays also meet the place of a tool that a guide's trainee has to find by themselves.
bool IsDrawn(const MeshNodeViewModel& part) {
  // One enabled renderer among the active objects is enough. A renderer that is switched off still
  // counts if MeshVisibility hides it for Room, so such a part can be pointed at.
  return part.Owner().EachBelow<engine::Renderable>(engine::Reach::ActiveOnly, [](const engine::Renderable* renderer) {
    return renderer->IsEnabled() || MeshVisibility::IsHidden(renderer->Owner(), MeshVisibility::Room);
  });
}

// In a layout each component and scenery has its own model id.
engine::Guid ModelIdOf(const MeshNodeViewModel& part) {
  const CADAssembly* assembly = ExperienceState::Instance().IsLayoutOpen() ? part.Assembly() : nullptr;
  if (assembly && assembly->CADFile()) return assembly->CADFile()->Id;
  // Outside a layout the assembly manager's id comes first, and the current file's id stands in
  // when that is empty. An empty result means that neither had one.
  if (const engine::Guid id = AssemblyManager::Instance().Id(); id != engine::Guid()) return id;
  const auto& file = ApplicationManager::Instance().CurrentBaseCADFile();
  return file ? file->Id : engine::Guid();
}

}  // namespace

void ModelActions::Install(std::function<void()> showModelSelection) {
  // The lambdas below hold this pointer until OnDestroy clears the actions, so the stage's view
  // has to live that long.
  CADModelViewModel* view = &stage_->ModelView();
  // Gets a copy, because the function is moved into the application's actions just after this.
  view->SetActions(showModelSelection);
  ApplicationManager::Instance().SetActions({
      .ShowSelectMenu = std::move(showModelSelection),
      .ResetScale = [view] { view->ResetScale(); },
      .ModelSelect = std::bind_front(&ModelActions::ModelSelect, this),
      .GazeEnter = std::bind_front(&ModelActions::ModelGazeEnter, this),
      .GazeExit = std::bind_front(&ModelActions::ModelGazeExit, this),
      .View = [view](ViewDirection direction) { view->SetView(direction); },
      .ShowMetaData = std::bind_front(&ModelActions::ShowMetaData, this),
      .ResetOrientation = [view] { view->ResetOrientation(); },
      .SetHideShow = std::bind_front(&ModelActions::SetHideShow, this),
      .SetHideOverlayDisplay = std::bind_front(&ModelActions::SetHideOverlayDisplay, this),
  });
  stage_->Clearing.Add(this, &ModelActions::ForgetModel);
  HideShowManager::Changed.Add(this, &ModelActions::ShowWhetherPartsAreHidden);
}

void ModelActions::OnDestroy() {
  // The callbacks hold this object and must not be called once it is gone.
  ApplicationManager::Instance().SetActions({});
  HidePartNames();
  SetHideShow(false);  // the controllers outlive the scene
}

// Runs when the stage clears its model; the panel and the tooltip would otherwise go on naming a
// part of it.
void ModelActions::ForgetModel() {
  ShowMetaData(false, {}, {});
  HidePartNames();
  hideShowManager_->Reset();
}

// Pointing and selecting --------------------------------------------------------------------------------

void ModelActions::ModelGazeEnter(MeshNodeViewModel* part, IGazeRay* ray) {
  if (IsFollower() || !part || !IsDrawn(*part)) return;
  // The upper state tells that the ray is on a part, which is what pressing the upper side of the
  // touchpad hides.
  if (ControllerOverlayViewModel* overlay = HideShowOverlay()) overlay->SetUpperState(true);
  if (GazeRayTooltipHandler* tooltips = Pointer::TooltipsOf(ray))
    tooltips->ShowTooltipForMNVM(kCloseTooltip, *part, true);
}

void ModelActions::ModelGazeExit(IGazeRay* ray) {
  if (ControllerOverlayViewModel* overlay = HideShowOverlay()) overlay->SetUpperState(false);
  GazeRayTooltipHandler* tooltips = Pointer::TooltipsOf(ray);
  // The ray entered a control before it left this part, in the same frame: keep the tooltip that the control has set.
  if (!tooltips || (IsOnUI(ray) && tooltips->CloseTooltip()->WasAskedForInThisFrame())) return;
  tooltips->HideTooltip(kCloseTooltip);
}

// A part that is destroyed under a ray raises no exit event.
void ModelActions::HidePartNames() {
  const GazeManager* rays = GazeManager::Instance;
  if (!rays) return;
  for (GazeRayHandler* ray : {rays->PointerRay(), rays->MenuRay()})
    if (ray) ModelGazeExit(ray);
}

void ModelActions::ModelSelect(MeshNodeViewModel* part) {
  if (!part) return;
  const ApplicationManager& application = ApplicationManager::Instance();
  // The modes are tried in this order, and a selection does one thing at most. A follower is
  // turned away from the first two but can still reach the data panel.
  if (application.IsSelectToHide() && !IsFollower()) {
    // While selecting to hide, a selection without this overlay does nothing and doesn't go on to
    // the other modes.
    if (HideShowOverlay()) Hide(part->Owner());
  } else if (application.IsSwapMaterialMode() && !IsFollower()) {
    SwapMaterialManager::Instance->SelectComponent(*part, nullptr);
  } else if (application.IsShowInfoMode()) {
    const MeshNodeViewModel* whole = MeshNodeViewModel::OfMesh(part->Owner());  // of a mesh that a tool has pointed at
    ShowMetaData(true, ModelIdOf(*part), (whole ? whole : part)->Owner().Name());
  }
}

void ModelActions::ShowMetaData(bool isShowing, engine::Guid id, const std::string& instance) {
  if (!isShowing) return dataPanelManager_->Close();
  // The id and the name are copied into the request, since it may run after this call has
  // returned. The cache is looked up only then, and a missing one is thrown from the request.
  dataPanelManager_->ShowData(instance, [id, instance] {
    const auto cache = Managers::Get<FileCacheManager>();
    if (!cache) throw std::runtime_error("No file cache is registered.");
    return cache->RequestItemDataAsync(id, instance);
  });
}

// Hiding and showing ------------------------------------------------------------------------------------

void ModelActions::SetHideShow(bool isAvailable) {
  // A repeated call ends here, so the buttons are never bound twice and the overlay isn't set
  // again.
  if (isAvailable == std::exchange(hasHideShowEvents_, isAvailable)) return;
  if (isAvailable)
    BindHideShow();
  else
    UnbindHideShow();
  SetHideOverlayDisplay(isAvailable, isAvailable && SessionState::Instance().IsInSession());
}

void ModelActions::BindHideShow() {
  ApplicationManager& application = ApplicationManager::Instance();
  application.OnShowComponent.Set(this, [this] { ShowLast(); });
  application.OnShowAllComponents.Set(this, [this] { ShowAll(); });
  GestureHandler* hand = LeftHand();
  // Without a left controller only the buttons are left out; the application's two events are
  // already set.
  if (!hand) return;
  hand->TouchUpPressed.Add(this, &ModelActions::HideComponent);
  // Showing goes through the application, whose events are set above, while hiding acts directly
  // on the part under the ray.
  hand->TouchDownPressed.Add(this, [] { ApplicationManager::Instance().ComponentShow(); });
  hand->GripPressed.Add(this, [] { ApplicationManager::Instance().ComponentShowAll(); });
}

// The application's two events are emptied altogether, but the buttons lose only the handlers that
// belong to this object, so those of others stay.
void ModelActions::UnbindHideShow() {
  ApplicationManager::Instance().OnShowComponent.Clear();
  ApplicationManager::Instance().OnShowAllComponents.Clear();
  if (GestureHandler* hand = LeftHand())
    for (ButtonEvent* button : {&hand->TouchUpPressed, &hand->TouchDownPressed, &hand->GripPressed})
      button->RemoveAll(this);
}

void ModelActions::SetHideOverlayDisplay(bool isShown, bool forceSwap) {
  if (ControllerOverlayViewModel* overlay = ControllerOverlayManager::OtherController())
    overlay->SetOverlayDataSet(kHideShowOverlay, isShown, forceSwap);
  // Has to follow the change of overlay, because the lower state is written only while the hide
  // and show overlay is the active one.
  ShowWhetherPartsAreHidden();
  ControllerTooltipsManager* hints = ControllerTooltipsManager::Instance;
  if (!hints) return;
  constexpr auto kLeft = ControllerHandedness::Left;
  if (isShown) {
    hints->SetControllerTooltipMessage(kLeft, ControllerTooltipType::DirectionalInput, hideShowTooltipMessage_, false);
    hints->SetControllerTooltipMessage(kLeft, ControllerTooltipType::Grip, showAllTooltipMessage_, false);
  } else {
    hints->RestoreDefaultControllerTooltipMessage(kLeft, ControllerTooltipType::DirectionalInput);
    hints->RestoreDefaultControllerTooltipMessage(kLeft, ControllerTooltipType::Grip);
  }
}

void ModelActions::HideComponent() {
  const SceneObject* focused = Pointer::PointingRay()->FocusedObject();
  if (IsFollower() || !focused) return;
  // The ray meets a mesh, so the part that it belongs to is looked up first; a mesh without one is
  // left alone.
  if (const MeshNodeViewModel* part = MeshNodeViewModel::OfMesh(*focused)) Hide(part->Owner());
}

void ModelActions::Hide(SceneObject& part) {
  HideShowComponentBySceneObject(part, true);
  // Plays the exit by hand, so the tooltip and the overlay's upper state don't stay on for a part
  // that is no longer shown.
  ModelGazeExit(Pointer::PointingRay());
}

// Doesn't ask whether the user is a follower, unlike HideComponent and ModelSelect; that is left
// to the caller.
void ModelActions::HideShowComponentBySceneObject(SceneObject& part, bool hide) {
  if (hide)
    hideShowManager_->Hide(part, true);
  else
    hideShowManager_->Show(part, true);
}

// The check stands here and not at the button, so it holds however the application's event was
// raised. The same goes for ShowAll.
void ModelActions::ShowLast() {
  if (!IsFollower()) hideShowManager_->Show();
}

void ModelActions::ShowAll() {
  if (!IsFollower()) hideShowManager_->ShowAll();
}

// Called on each change of the hidden parts and after the overlay was set. The lower state is on
// while there is something to show again, and off without a manager.
void ModelActions::ShowWhetherPartsAreHidden() {
  if (ControllerOverlayViewModel* overlay = HideShowOverlay())
    overlay->SetLowerState(hideShowManager_ && hideShowManager_->CanShow());
}

}  // namespace brindlow
