#pragma once

#include <functional>
#include <memory>
#include <optional>
#include <vector>

#include "engine/core/Event.h"
#include "engine/core/SceneObject.h"
#include "engine/data/DateTime.h"
#include "engine/data/Guid.h"
#include "scenes/waypoints/WaypointsActions.h"
#include "scenes/waypoints/WaypointsDefinition.h"
#include "scenes/waypoints/WaypointsXmlPieces.h"
#include "shell/UnsavedWork.h"

namespace engine {
class Template;
}

namespace brindlow {

class CADFile;
class Experience;
class WaypointsPanel;

enum class WaypointsAvailabilityState { HasExperience, NoExperience, FeatureDisabled, ExperienceError, Undefined };

// Owns the current model's waypoints: loads, edits and saves them, keeps their markers and rows in step, and shares
// them in a session, where only the presenter edits. <Waypoints/> brings it into a scene, with its panel.
class WaypointsManager : public engine::Component, public IWaypointsActionHandler {
  RECORD(WaypointsManager);

 public:
  using Action = std::function<void()>;
  static inline engine::Ref<WaypointsManager> Instance;

  engine::Event<bool> CanEditStatusChange;
  // Marker i shows waypoint i. A panorama replaces them with its own before it calls ProcessWaypoints.
  std::vector<engine::Ref<WaypointIndicator>> WaypointIndicators;

  bool CanEdit() const;
  brindlow::WaypointsPanel* WaypointsPanel() const;
  const WaypointList& ShownWaypoints() const;
  engine::SceneObject& WaypointsParent();  // the space of the stored positions

  // Loading -----------------------------------------------------------------------------------------
  void ProcessWaypoints();  // finds and loads those of the current model, or shows the override list
  void LoadWaypointsExperience(const CADFile& file, size_t experienceIndex);
  WaypointsAvailabilityState WaypointsAvailability() const { return availability_; }
  void SetWaypointsAvailableState(WaypointsAvailabilityState state);
  // A panorama's points, shown in place of the model's. Nobody edits meanwhile.
  bool HasOverrideWaypoints() const { return overrideWaypoints_.has_value(); }
  const std::optional<WaypointList>& OverrideWaypoints() const { return overrideWaypoints_; }
  void SetOverrideWaypoints(std::optional<WaypointList> waypoints);

  // Using and editing ---------------------------------------------------------------------------------
  bool WaypointsVisible() const { return waypointsVisible_; }
  void SetWaypointsVisibility(bool isVisible);
  void TeleportToWaypoint(const Waypoint& waypoint);
  engine::Vec3 UserPosition(WaypointType type);  // of the head or the feet, as a waypoint stores it
  void AddNewWaypoint(WaypointType type);        // where the user is
  void DeleteWaypoint(std::shared_ptr<Waypoint> waypoint);
  void EditWaypoint(std::shared_ptr<Waypoint> waypoint);  // opens the edit view
  void NotifyWaypointEdit(const Waypoint& waypoint);
  void ResetWaypointsExperience(const Action& onComplete);  // back to the list as last loaded or saved
  void SaveWaypointsExperience(Action onSaved);             // does nothing while a save is running

  // From the presenter --------------------------------------------------------------------------------
  void SetActiveState(bool isActive) override;
  void RecieveWaypointsSavedNotification() override;
  void RecieveWaypointsXMLString(const std::string& xml) override;
  void RecieveWaypointsXMLStringSegment(int total, int index, const std::string& piece) override;

 protected:
  void OnWake() override;
  void OnStart() override;
  void OnDestroy() override;

 private:
  void Initialise();
  engine::Routine MonitorLoad(engine::Guid modelId, std::shared_ptr<Experience> experience);
  void OnLoadComplete(WaypointsDefinition definition, engine::DateTime storedDate);
  void OnLoadFailed(const std::string& error);
  bool IsAsStored() const;
  void RegisterUnsavedWork();
  engine::Routine MonitorBackgroundSave(Action onSaved);
  engine::Task<SaveOutcome> Save();
  engine::Task<SaveOutcome> SaveToLeave();
  bool IsLayoutFullSize();  // not on a table top, nor on the way there or back
  void CreateWaypointIndicators();
  void OnListChanged(bool hasUnsavedChanges);
  void SendWaypoints();
  engine::Routine LearnStoredDate();
  bool AcceptsFromSession(const std::string& text) const;

  engine::Ref<brindlow::WaypointsPanel> waypointsPanel_;
  std::shared_ptr<engine::Template> markerTemplate_;
  engine::Ref<engine::SceneObject> layoutRoot_;  // carries the markers; none outside a layout

  WaypointsDefinition current_;
  std::optional<WaypointsDefinition> resetTo_;  // as last loaded or saved; none until then
  engine::DateTime storedDate_;  // the platform's, of the list that this one began with; none if that isn't known
  std::optional<WaypointList> overrideWaypoints_;
  engine::Ref<engine::SceneObject> waypointsParent_;
  float floor_ = 0;  // that people stand on at full size, local to the parent; noted when the layout shrinks
  engine::Ref<IWaypointsActionListener> listener_;
  WaypointsXmlPieces receivedPieces_;
  engine::RoutineHandle load_, save_, dateLookUp_;
  WaypointsAvailabilityState availability_ = WaypointsAvailabilityState::Undefined;
  uint64_t revision_ = 0;  // counts the changes of the list
  bool hasPresentersList_ = false;
  bool isLoading_ = false;
  bool waypointsVisible_ = true;
  bool hasInitialised_ = false;
};

}  // namespace brindlow
