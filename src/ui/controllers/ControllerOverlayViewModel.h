#pragma once

#include <memory>
#include <string>
#include <vector>

#include "engine/core/SceneObject.h"
#include "engine/data/Record.h"

namespace engine {
class Sprite;
class UiImage;
}  // namespace engine

namespace brindlow {

class KelvaneControllerHandler;

enum class ControllerType { Pointer, Menu };  // the right controller, the left one
ENUM_NAMES(ControllerType, Pointer, Menu)

enum class TouchpadSplit { Horizontal, Full };  // an upper and a lower half, or one region
ENUM_NAMES(TouchpadSplit, Horizontal, Full)

enum class GripOn { Never, Always, WithUpper, WithLower };  // when the grip shows, and whose colour it follows
ENUM_NAMES(GripOn, Never, Always, WithUpper, WithLower)

// A named overlay set: the icons for thumbstick and grip while a tool uses them.
struct OverlayData {
  RECORD(OverlayData);
  std::string overlayName;
  TouchpadSplit split = TouchpadSplit::Horizontal;
  std::shared_ptr<engine::Sprite> upperFull, lower, grip;
  GripOn gripOn = GripOn::Never;
};

// Icons on one controller that show what thumbstick and grip do now, each enabled or greyed out. The sets are defined
// in assets/templates/menu/ControllerOverlay.xml.
class ControllerOverlayViewModel : public engine::Component {
  RECORD(ControllerOverlayViewModel);

 public:
  // The first set that is shown keeps the overlay until it is released (`isActive` false) or a swap is forced. All
  // regions begin greyed out. An unknown name hides the overlay.
  void SetOverlayDataSet(const std::string& overlayName, bool isActive, bool forceSwap = false);
  const std::string& ActiveOverlay() const;  // empty for none

  // These enable or grey out a region with a fade; without a set they do nothing.
  void SetUpperState(bool isEnabled);
  void SetLowerState(bool isEnabled);
  void SetTouchpadState(bool isEnabled);  // of a set that is not split
  void SetGripState(bool isEnabled);
  bool IsLowerEnabled() const { return lower_.isEnabled; }

  void Disable();  // greys out everything at once
  void Enable() { SetEnabled(true); }
  void SetOverlayVisibilityState(bool isVisible);  // shows only while a set is active
  void SetConcealed(bool isConcealed);             // while a panorama is taken; the set stays active
  bool ControllerModelEnabled() const;

  // No caller yet.
  bool IsUpperEnabled() const { return upper_.isEnabled; }

 protected:
  void OnWake() override;
  void OnBeforeRender() override;

 private:
  enum class Region { Upper, Lower, Touchpad, Grip };
  struct Channel {
    bool isEnabled = false;
    float progress = 0;
    engine::Color from, to;
    engine::RoutineHandle fade;
  };

  KelvaneControllerHandler* Controller() const;
  const OverlayData* ActiveSet() const { return activeSet_ < 0 ? nullptr : &overlayData_[activeSet_]; }
  void ShowSet(const OverlayData& set);
  void SetGripShown(bool isShown);
  void SetVisible(bool isVisible);
  bool SetState(Region region, bool isEnabled);
  engine::Routine Fade(Region region);
  Channel& ChannelOf(Region region);
  engine::Color ColourOf(Region region) const;
  void Paint(Region region, const engine::Color& colour);
  void StopFades();
  void OnOverlayMenuActiveStateChanged(bool isOpen);

  ControllerType controllerType_ = ControllerType::Pointer;
  engine::Ref<engine::UiImage> fullRenderer_, upperRenderer_, lowerRenderer_, leftGripRenderer_, rightGripRenderer_;
  engine::Ref<engine::SceneObject> divider_;  // between the halves
  engine::Color enabledColour_{1, 1, 1, 1};
  engine::Color disabledColour_{0.78f, 0.78f, 0.78f, 0.1f};
  float changeSpeed_ = 2;  // fades a second
  std::vector<OverlayData> overlayData_;

  int activeSet_ = -1;
  Channel upper_, lower_, touchpad_, grip_;
  bool isOverlayMenuOpen_ = false;
  bool isConcealed_ = false;
  bool isWanted_ = false;  // it shows unless it is concealed or the overlay menu is open
};

}  // namespace brindlow
