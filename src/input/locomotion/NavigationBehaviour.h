#pragma once

#include <memory>
#include <optional>

#include "engine/core/Event.h"
#include "engine/core/SceneObject.h"
#include "engine/data/Record.h"
#include "input/player/PlayerPositioningType.h"

namespace engine {
class SoundSource;
}

namespace brindlow {

class ControllerTooltipMessage;
class GestureHandler;
class GestureManager;
class MixedRealityManager;
class TeleportationManager;

// The rig's locomotion: walking, flying, teleporting or rotating with the primary thumbstick, and snap turns.
// The primary menu button cycles the modes. Nothing moves until a scene calls StartNavigation.
class NavigationBehaviour : public engine::Component {
  RECORD(NavigationBehaviour);

 public:
  static constexpr int kOrder = -470;  // moves the rig before the rays are cast
  enum class NavigationMode { Walk, Fly, Teleport, Rotate };

  static inline engine::Ref<NavigationBehaviour> Instance;

  engine::Event<bool> TeleportModeChange;
  engine::Event<engine::Bounds> NavigationBoundsChanged;
  engine::Event<> OnTeleportPerformed;  // after the user's own teleports and requested ones alike
  engine::Event<bool> TeleportIsAllowedStateChanged;

  void StartNavigation();  // in the mode last used
  void StopNavigation();
  void ResetNavigationMode();  // to Walk; stopped navigation resumes in the mode it had
  NavigationMode Mode() const { return navigationMode_; }
  bool IsNavigationActive() const { return isActive_; }
  bool IsTeleportActive() const { return isActive_ && navigationMode_ == NavigationMode::Teleport; }
  bool IsPerformingTeleportSelection() const { return teleportModeActive_; }           // the arc is shown
  static bool IsTeleportModeOn() { return Instance && Instance->IsTeleportActive(); }  // false without a rig

  // Where the rig origin may go: only the world origin until a scene sets it. Whoever is outside the new bounds a frame
  // later is brought inside behind a fade.
  const engine::Bounds& MovementBounds() const { return movementBounds_; }
  void SetNavigationBounds(const engine::Bounds& bounds);

  bool TeleportIsAllowed() const;
  void SetTeleportIsAllowed(bool isAllowed);
  // Behind a fade; see TeleportationManager::PerformTeleport.
  void TeleportToPoint(PlayerPositioningType positioningType, engine::Vec3 position,
                       std::optional<engine::Quat> rotation = {}, std::optional<float> fadeOutTime = {},
                       std::optional<float> fadeInTime = {}, bool matchOrientation = false);
  // The same, to a place in the model. While that stands on the table top, the user stays on the floor beneath it.
  void TeleportIntoModel(PlayerPositioningType positioningType, engine::Vec3 position,
                         std::optional<engine::Quat> rotation, float fadeOutTime, float fadeInTime,
                         bool matchOrientation = false);

  // A scan's mesh view locks the mode to Teleport, and lets the grip set the height of arrival.
  void OnTurboMeshStateChanged(bool turboMeshState);

 protected:
  void OnWake() override;
  void OnStart() override;
  void OnUpdate() override;

 private:
  GestureHandler& Primary() const;
  void NextNavigationMode();
  NavigationMode GetNextNavigationMode() const;
  void SetNavitationMode(NavigationMode mode);
  void ShowModeHints() const;
  void NoticeThumbInput();
  void OnMixedRealityModeChanged(bool usingMixedReality);

  void ThumbstickValueChanged(engine::Vec2 value) { thumbstickValue_ = value; }
  void ThumbstickClickStarted();
  void ThumbstickClickStopped();
  void ThumbstickTouchStarted();
  void ThumbstickTouchStopped();
  void GripValueChanged(bool state);
  void SetTeleportMode(bool isOn);
  void IgnorePress() {}

  void WalkOrFly();
  engine::Vec3 MovePlayer(engine::Vec3 move) const;
  engine::Vec3 LowestPosition() const;
  engine::Routine ReturnInside();
  void RiseToFloor();
  void Rotate();
  void SnapTurnRight();
  void SnapTurnLeft();
  void SnapTurn(float degrees);
  engine::Routine TurnBehindFade(float degrees);

  engine::Ref<engine::SceneObject> xrOrigin_, hmdTransform_;
  engine::Ref<GestureManager> gestureManager_;
  engine::Ref<TeleportationManager> teleportationManager_;
  std::shared_ptr<ControllerTooltipMessage> walkMessage_, flyMessage_, teleportMessage_, rotateMessage_;
  engine::Ref<engine::SoundSource> snapTurnAudioSource_;
  engine::Ref<MixedRealityManager> mixedRealityManager_;

  engine::Bounds movementBounds_{engine::Vec3(0), engine::Vec3(0)};
  engine::RoutineHandle snapTurn_, returnInside_;
  engine::Vec3 velocity_{0};
  engine::Vec2 thumbstickValue_{0};
  bool isActive_ = false;
  bool thumbstickClicked_ = false;
  bool gripState_ = false;
  bool teleportModeActive_ = false;
  bool cintooTurboMeshState_ = false;
  NavigationMode navigationMode_ = NavigationMode::Walk;
  bool hasThumbInput_ = true;  // else the controller can't move the user
};

using NavigationMode = NavigationBehaviour::NavigationMode;

}  // namespace brindlow
