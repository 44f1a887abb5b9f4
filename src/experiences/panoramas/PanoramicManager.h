#pragma once

#include <filesystem>
#include <memory>
#include <optional>
#include <vector>

#include "engine/core/SceneObject.h"
#include "engine/data/Record.h"
#include "experiences/panoramas/PanoramicWaypoint.h"
#include "input/mixedreality/SkyOverride.h"
#include "scenes/waypoints/IWaypointSource.h"

namespace engine {
class Image;
class Template;
}  // namespace engine

namespace brindlow {

class PanoramicVideoManager;
class WorldSceneViewModel;

// Runs the scene ExperiencePanorama. Each point of the package becomes a waypoint with a marker; choosing one shows its
// picture or video as the sky and moves the user there. When the scene closes, the user and the room are put back.
// Mixed reality is off meanwhile.
class PanoramicManager : public engine::Component, public IWaypointSource {
  RECORD(PanoramicManager);
  static inline engine::Ref<PanoramicManager> Instance;

  void ProcessPanoramicPackage(std::filesystem::path package);  // unpacks it and shows its first usable point
  void ConvertToWaypoints() override;
  // A picture is decoded in the background; the last point that was asked for wins. A faulty point does nothing.
  void DisplayWaypoint(const Waypoint& point) override;

  static void ShowError(const std::string& message);
  static void FailToOpen(const std::string& message);  // also returns to the model browser, and ends kiosk mode

 protected:
  void OnWake() override;
  void OnDestroy() override;

 private:
  engine::Routine Open(std::filesystem::path package);
  void PreparePanoramicContent(const std::vector<PanoramicPoint>& points);
  void SetWorldSceneToDefaultGrid();
  engine::Routine SummonPanels();
  engine::Routine DisplayPanoramicContent(PanoramicPoint point);
  engine::Routine Arrive(PanoramicPoint point, engine::Image image);
  void ShowImage(const PanoramicPoint& point, engine::Image image);
  void TeleportToWaypoint();  // the one under the pointer
  void RestoreUser() const;
  void RestoreRoom();

  std::shared_ptr<engine::Template> panoramicWaypointIndicator_;
  engine::Ref<PanoramicVideoManager> panoramicVideoManager_;
  engine::Vec3 waypointsPanelOffset_{0.66f, 0, 1.2f};  // from the eyes: clear of the menu's unfolded rows

  engine::Ref<WorldSceneViewModel> worldSceneVM_;
  WaypointList convertedWaypoints_;
  std::optional<SkyOverride> sky_;  // holds the one picture that is in memory
  engine::RoutineHandle display_, arrival_;
  bool wasInMixedReality_ = false;
};

}  // namespace brindlow
