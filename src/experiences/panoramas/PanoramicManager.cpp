/*
 * Turns an unpacked panorama package into waypoints and shows them one at a time as the sky. Open
 * reads the package in a job, and PreparePanoramicContent then builds the markers and displays the
 * first usable point. Showing a point takes two routines: display_ decodes the picture and can be
 * replaced, while arrival_ moves the user and swaps the sky and is left to finish. sky_ exists
 * only once a package has been prepared, so it tells DisplayWaypoint whether it may act and
 * OnDestroy whether there is a room to restore.
 */
#include "experiences/panoramas/PanoramicManager.h"

#include "engine/core/Log.h"
#include "engine/core/Tasks.h"
#include "engine/data/DataError.h"
#include "engine/data/Fields.h"
#include "engine/devices/XrOrigin.h"
#include "engine/render/Material.h"
#include "engine/render/Texture.h"
#include "engine/scene/Template.h"
#include "experiences/panoramas/PanoramicVideoManager.h"
#include "experiences/panoramas/PanoramicWaypointIndicator.h"
#include "input/gestures/GestureHandler.h"
#include "input/gestures/GestureManager.h"
#include "input/locomotion/NavigationBehaviour.h"
#include "input/mixedreality/MixedRealityManager.h"
#include "input/player/VQPlayerManager.h"
#include "input/pointer/GazeRayHandler.h"
#include "scenes/waypoints/WaypointsManager.h"
#include "scenes/waypoints/WaypointsPanel.h"
#include "scenes/worldscenes/GridSceneryBehaviour.h"
#include "scenes/worldscenes/WorldSceneViewModel.h"
#include "shell/ApplicationManager.h"
#include "ui/panels/PanelPlacement.h"
#include "ui/panels/PanelsManager.h"
#include "web/cache/PanoramaFolder.h"
#include "web/PreferenceManager.h"
#include "web/ShowProgressOf.h"

namespace brindlow {

namespace fs = std::filesystem;
using engine::Log;

COMPONENT(PanoramicManager, FIELD(panoramicWaypointIndicator_).Required(), FIELD(panoramicVideoManager_).Required(),
          FIELD(waypointsPanelOffset_))

namespace {

ApplicationManager& Hub() {
  return ApplicationManager::Instance();
}

WaypointsPanel* ListPanel() {
  return WaypointsManager::Instance ? WaypointsManager::Instance->WaypointsPanel() : nullptr;
}

// Moves the free panels along with the user: the waypoint list and the minimap must stay within reach. Locked panels
// follow the menu.
void CarryPanels(engine::Vec3 way) {
  if (!PanelsManager::Instance) return;
  for (BasePanelBehaviour* panel : PanelsManager::Instance->AllAvailablePanels())
    if (!panel->IsLocked()) panel->Owner().SetPosition(panel->Owner().Position() + way);
}

void SetMixedReality(bool isOn) {
  if (MixedRealityManager::Instance) MixedRealityManager::Instance->SetMixedRealityState(isOn);
}

// Runs inside a job, so a bad package is reported by throwing; Open catches it when it asks for
// the result.
std::vector<PanoramicPoint> ReadPackage(const fs::path& package) {
  const std::optional<fs::path> list = ExtractPanorama(package);
  if (!list) throw engine::DataError("The package holds no point list.");
  return ReadPointList(*list, PanoramaFolderOf(package));
}

}  // namespace

void PanoramicManager::ShowError(const std::string& message) {
  if (IErrorDisplay* errors = Hub().ErrorDisplay()) errors->ShowError("Panorama", message);
}

// Static, so that the download step can also report a failure when there is no instance of this
// manager.
void PanoramicManager::FailToOpen(const std::string& message) {
  Hub().SetIsInPanoramicKioskMode(false);
  Hub().ShowModelSelection();
  ShowError(message);
}

void PanoramicManager::OnWake() {
  // A second instance removes itself before it registers anything, and OnDestroy recognises it by
  // Instance pointing elsewhere.
  if (Instance) return Owner().World().Destroy(this);
  Instance = this;
  IWaypointSource::Instance = this;
  worldSceneVM_ = Owner().World().Find<WorldSceneViewModel>();
}

// Opening ---------------------------------------------------------------------------------------------

void PanoramicManager::ProcessPanoramicPackage(fs::path package) {
  Log::Warning("Full Panoramic Package Path = {}", package.string());
  StartRoutine(Open(std::move(package)));
}

engine::Routine PanoramicManager::Open(fs::path package) {
  auto reading = engine::StartJob([package] { return ReadPackage(package); });
  const WorkInProgress work{.isComplete = [reading] { return reading.IsComplete(); }};
  co_await ShowProgressOf(work, Hub().ProgressIndicator(), "Opening " + package.stem().string());
  std::vector<PanoramicPoint> points;
  try {
    // Result rethrows what the job threw. Leaving here means that neither the sky nor mixed
    // reality has been touched yet.
    points = reading.Result();
  } catch (const std::exception& failure) {
    co_return FailToOpen(fmt::format("{} can't be opened:\n{}", package.filename().string(), failure.what()));
  }
  // Passthrough draws no sky, and a world scene that arrived later would take the panorama's place.
  wasInMixedReality_ = MixedRealityManager::IsOn();
  SetMixedReality(false);
  while (worldSceneVM_ && worldSceneVM_->IsLoadingScene()) co_await engine::NextFrame();
  PreparePanoramicContent(points);
}

// Must run before any point can be displayed, as it creates sky_.
void PanoramicManager::PreparePanoramicContent(const std::vector<PanoramicPoint>& points) {
  // The subscription ends with this component.
  if (GestureManager::Instance)
    GestureManager::Instance->PrimaryControllerGestureHandler()->TriggerPressed.Add(
        this, &PanoramicManager::TeleportToWaypoint);
  SetWorldSceneToDefaultGrid();
  if (GridSceneryBehaviour* room = Hub().GridSceneryBehaviour()) room->HideGridScene();
  sky_.emplace();

  std::vector<engine::Ref<WaypointIndicator>> markers;
  for (const PanoramicPoint& point : points) {
    // Faulty points get a waypoint and a marker too, which keeps both lists in step with the
    // points: index 3 is the same point in all three.
    convertedWaypoints_.push_back(std::make_shared<PanoramicWaypoint>(point));
    markers.emplace_back(panoramicWaypointIndicator_->Make(&Owner())->Get<WaypointIndicator>());
  }
  if (WaypointsManager::Instance) WaypointsManager::Instance->WaypointIndicators = std::move(markers);
  // Comes after the markers are handed over and before the first display, which SummonPanels
  // allows for by waiting a frame.
  ConvertToWaypoints();

  // If points 0 and 1 are faulty, this finds point 2 and its offset picks waypoint 2. When none is
  // usable the scene stays open with an error.
  const auto first = std::ranges::find(points, true, &PanoramicPoint::SuccessfullyRead);
  if (first != points.end())
    DisplayWaypoint(*convertedWaypoints_[first - points.begin()]);
  else
    ShowError("The point list names no picture or video that the package holds.");
}

void PanoramicManager::SetWorldSceneToDefaultGrid() {
  // Applies a default set of colours, and only if a world scene is active.
  if (worldSceneVM_ && worldSceneVM_->ActiveWorldScene())
    worldSceneVM_->SetCurrentSceneColours(std::make_shared<SceneColoursDefinition>(), true);
}

void PanoramicManager::ConvertToWaypoints() {
  WaypointsManager* waypoints = WaypointsManager::Instance;
  if (!waypoints) return;
  waypoints->SetOverrideWaypoints(convertedWaypoints_);
  waypoints->ProcessWaypoints();
  StartRoutine(SummonPanels());
}

// Once the user has arrived at the first point.
engine::Routine PanoramicManager::SummonPanels() {
  constexpr double kDelaySeconds = 0.6;
  // PreparePanoramicContent sets display_ only after this routine has been started; without the
  // extra frame there would be no display to wait for.
  co_await engine::NextFrame();
  co_await engine::Finished(display_);
  co_await engine::Seconds(kDelaySeconds);
  WaypointsPanel* panel = ListPanel();
  if (InteractionMenuManager::Instance) InteractionMenuManager::Instance->SummonMenuInFrontOfUser();
  // The preference governs just the list; the menu has been summoned by now in either case.
  if (!panel || !PreferenceManager::Instance().Show360ViewerListingByDefault()) co_return;
  panel->ShowPanel();
  PlaceFromEyes(*panel, waypointsPanelOffset_);
}

// Showing a point ---------------------------------------------------------------------------------------

void PanoramicManager::TeleportToWaypoint() {
  const GazeRayHandler* ray = GazeManager::Instance ? GazeManager::Instance->PointerRay() : nullptr;
  // A trigger press on a panel belongs to the panel, so it must not also teleport to a marker
  // behind it.
  if (!ray || ray->IsOnUI() || !ray->FocusedObject()) return;
  // The ray may hit a child of the marker, hence the search through the parents.
  if (const auto* marker = ray->FocusedObject()->GetInParents<PanoramicWaypointIndicator>())
    if (marker->PointDefinition()) DisplayWaypoint(*marker->PointDefinition());
}

void PanoramicManager::DisplayWaypoint(const Waypoint& point) {
  const auto* own = dynamic_cast<const PanoramicWaypoint*>(&point);
  // Skips waypoints of another kind, points that could not be read, and requests made before the
  // package is prepared.
  if (!own || !own->Point.SuccessfullyRead || !sky_) return;
  // Stops the earlier request while it decodes or waits. An arrival that has begun is a routine of
  // its own and carries on.
  display_.Stop();
  display_ = StartRoutine(DisplayPanoramicContent(own->Point));
}

engine::Routine PanoramicManager::DisplayPanoramicContent(PanoramicPoint point) {
  engine::Image image;
  if (point.Type == PanoramicPoint::MediaType::Image) {
    const auto decode = [file = point.FilePath] { return engine::Image::Load(file); };
    image = co_await engine::StartJob(decode);
  }
  // Waits for the arrival under way. If B and then C are chosen while A arrives, B is stopped here
  // or while decoding, and C follows A.
  if (arrival_.IsRunning()) co_await engine::Finished(arrival_);
  arrival_ = StartRoutine(Arrive(std::move(point), std::move(image)));
  // Keeps display_ running until the user has arrived, which is what SummonPanels waits for.
  co_await engine::Finished(arrival_);
}

// Never cut short: a teleport that is asked for during another is dropped, which would show a point at the wrong place.
engine::Routine PanoramicManager::Arrive(PanoramicPoint point, engine::Image image) {
  constexpr float kFadeOutSeconds = 0.1f, kFadeInSeconds = 0.2f;
  // Readability is noted now because the image is moved away further down. A video counts as
  // readable without a check.
  const bool isVideo = point.Type == PanoramicPoint::MediaType::Video, isReadable = isVideo || !image.IsEmpty();
  // Measured before the teleport changes the feet position. From (1, 0, 1) to a point at (4, 0, 3)
  // the way is (3, 0, 2), and the unlocked panels are shifted by the same amount.
  const engine::Vec3 way = point.Position - VQPlayerManager::Instance->GetPosition(PlayerPositioningType::FeetPosition);
  if (NavigationBehaviour::Instance)
    NavigationBehaviour::Instance->TeleportToPoint(PlayerPositioningType::FeetPosition, point.Position, std::nullopt,
                                                   kFadeOutSeconds, kFadeInSeconds);
  co_await engine::Seconds(kFadeOutSeconds);  // the sky changes behind the fade
  CarryPanels(way);
  if (isVideo) {
    sky_->Show(panoramicVideoManager_->VideoPlaybackMaterial());
    panoramicVideoManager_->Begin(point.FilePath);
  } else {
    ShowImage(point, std::move(image));
  }
  co_await engine::Seconds(kFadeInSeconds);
  // Where the user has arrived.
  if (isVideo) panoramicVideoManager_->ShowPanel();
  // The user is moved even if the picture can't be read, and the error comes after the fade so
  // that it appears at the new place.
  if (!isReadable)
    ShowError(fmt::format("The picture {} can't be read.", fs::path(point.FilePath).filename().string()));
}

// Expects a decoded image; an empty one shows no material, so the previous point's picture doesn't
// remain.
void PanoramicManager::ShowImage(const PanoramicPoint& point, engine::Image image) {
  // Closes the video that an earlier point may have started, since a picture now takes over the
  // sky.
  panoramicVideoManager_->Close();
  if (image.IsEmpty()) return sky_->Show(nullptr);
  const auto material = std::make_shared<engine::Material>("Skybox/Panoramic", point.Name);
  // Of the three angles, only z turns the picture.
  material->SetFloat("_Rotation", point.Rotation.z);
  material->SetMainTexture(std::make_shared<engine::Texture>(point.Name, std::move(image)));
  sky_->Show(material);
}

// Closing ---------------------------------------------------------------------------------------------

void PanoramicManager::OnDestroy() {
  // A duplicate that OnWake turned away must not undo the room of the instance in use.
  if (Instance && Instance.Get() != this) return;
  // Read before mixed reality is switched off below. The saved flag covers a prepared panorama,
  // and the current state covers a scene that closes before Open got that far.
  const bool wantsMixedReality = wasInMixedReality_ || MixedRealityManager::IsOn();
  if (sky_) {
    SetMixedReality(false);  // the room's sky would cover the passthrough
    RestoreUser();
    RestoreRoom();
  }
  SetMixedReality(wantsMixedReality);
  if (WaypointsManager::Instance) WaypointsManager::Instance->SetOverrideWaypoints(std::nullopt);
  // Reached even when no package was prepared, so the application never stays marked as in a
  // panorama after this closes.
  Hub().SetIsInPanoramic(false);
}

void PanoramicManager::RestoreUser() const {
  engine::XrOrigin::PlaceUser({0, 0, 0});
  if (InteractionMenuManager::Instance) InteractionMenuManager::Instance->SummonMenuInFrontOfUser();
}

// The override is released before the first world scene loads, so that the scene's own sky can
// take its place.
void PanoramicManager::RestoreRoom() {
  sky_.reset();
  if (worldSceneVM_) worldSceneVM_->LoadFirstScene();
  if (GridSceneryBehaviour* room = Hub().GridSceneryBehaviour()) room->SetFloorColliderActive(true);
}

}  // namespace brindlow
