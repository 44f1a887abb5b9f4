/*
 * Declares the panel that stands between the map's camera and its user. The manager calls in when
 * elements or the camera change, and the handlers of buttons and slider call back out to it;
 * Initialise links the two and OnDestroy unlinks them. The display state follows the panel being
 * enabled and disabled, while the interface state chooses which page of controls is open.
 * Availability is a separate flag that neither of these changes.
 */
#pragma once

#include <memory>
#include <unordered_map>

#include "ui/panels/BasePanelBehaviour.h"

namespace engine {
class Slider;
class Template;
class Texture;
class UiTexture;
}  // namespace engine

namespace brindlow {

class ButtonBehaviour;
class MinimapElement;
class MinimapElementIndicator;
class MinimapManager;

enum class MinimapDisplayState { Maximised, Minimised, Disabled };  // only the first renders and moves icons
enum class MinimapInterfaceState { Layers, MapControl, MapOnly };

// The floating panel with the minimap's picture, an icon for each element, and the map's controls.
class MinimapPanel : public BasePanelBehaviour {
  RECORD(MinimapPanel);

 public:
  void Initialise();  // once; the panel is then hidden and unavailable

  // Empty until Initialise has created the texture.
  const std::shared_ptr<engine::Texture>& TargetRenderTexture() const { return renderTexture_; }
  MinimapDisplayState CurrentDisplayState() const { return displayState_; }
  bool PanelAvailable() const { return panelAvailable_; }
  void SetMinimapAvailability(bool isAvailable);
  // Records the state and, for Maximised, asks for a picture a few frames later; it doesn't itself
  // show or hide the panel.
  void SetPanelDisplayState(MinimapDisplayState state);
  void SetInterfaceState(MinimapInterfaceState state);

  // For the manager -------------------------------------------------------------------------------
  void UpdateIconPositionScaling();
  // Relies on the scaling from the last UpdateIconPositionScaling. Besides placing the icon it may
  // create it, update its edge arrow and, for the player, pan the camera.
  void UpdateElementIndicatorPosition(MinimapElement& element);
  void UpdateElementIndicatorGraphics(MinimapElement& element);
  void SetElementIndicatorActiveState(const MinimapElement& element, bool isActive);
  void RemoveElement(const MinimapElement& element);
  MinimapElementIndicator* IndicatorOf(const MinimapElement& element) const;  // none until it was first needed
  void UpdateCameraDepthSliderValues();
  void UpdateInterface();
  void UpdateZoomCameraInterface();
  void UpdateAllInterfaceElements();

  // Controls --------------------------------------------------------------------------------------
  void OnMapControlButtonPressed() { SetInterfaceState(MinimapInterfaceState::MapControl); }
  void OnLayersButtonPressed() { SetInterfaceState(MinimapInterfaceState::Layers); }
  // After a pan by hand the map stops following the user, until it is recentred on them.
  void OnPanHorizontalPressed(int direction);
  void OnPanVerticalPressed(int direction);
  void OnRecentreOnOriginPressed();
  void OnRecentreOnUserPressed();
  void OnZoomPressed(int direction);
  void OnZoomResetPressed();
  void OnRefreshPressed();
  void OnDepthSliderValueChanged(float height);
  void OnDepthSliderPressed();
  void OnDepthSliderReleased();

 protected:
  // Enabling the panel is what maximises the map, so opening it by any route also requests a fresh
  // picture.
  void OnEnable() override { SetPanelDisplayState(MinimapDisplayState::Maximised); }
  void OnDisable() override;
  void OnDestroy() override;

 private:
  void FindPlace();
  MinimapElementIndicator& Track(MinimapElement& element);
  engine::SceneObject* GroupOf(const MinimapElement& element) const;
  void UpdateEdgeArrow(MinimapElementIndicator& indicator);
  // Takes the player's place in interface units from the map's centre, and pans when it lies
  // outside the area.
  void KeepOnMap(engine::Vec2 place);

  engine::Ref<engine::UiTexture> mapImage_;
  engine::Ref<engine::RectTransform> mapElementsArea_;
  engine::Ref<engine::SceneObject> iconParent_;
  // One parent for each kind of icon, so that a whole kind can be shown or hidden together. Types
  // without a group of their own go under iconParent_.
  engine::Ref<engine::SceneObject> playerGroup_, usersGroup_, markersGroup_, waypointsGroup_, outOfFrameGroup_;
  std::shared_ptr<engine::Template> iconTemplate_, edgeArrowTemplate_;
  engine::Ref<ButtonBehaviour> layersButton_, mapControlButton_, zoomInButton_, zoomOutButton_;
  engine::Ref<engine::SceneObject> layersInterface_, mapControlInterface_, otherUsersToggle_, markersToggle_;
  engine::Ref<engine::Slider> depthSlider_;

  engine::Ref<MinimapManager> manager_;
  // An entry lasts until RemoveElement, even while its icon is inactive, so an element that comes
  // back keeps the same icon.
  std::unordered_map<uint64_t, engine::Ref<MinimapElementIndicator>> trackedElements_;  // by the element's key
  std::shared_ptr<engine::Texture> renderTexture_;
  MinimapDisplayState displayState_ = MinimapDisplayState::Minimised;
  MinimapInterfaceState interfaceState_ = MinimapInterfaceState::MapOnly;
  float iconScaling_ = 1;  // interface units per metre
  // Set by panning by hand or recentring on the origin, cleared by recentring on the user. While
  // it is set, KeepOnMap isn't called.
  bool panOverridden_ = false;
  bool panelAvailable_ = false;
};

}  // namespace brindlow
