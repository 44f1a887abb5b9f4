#pragma once

#include <vector>

#include "engine/core/Event.h"
#include "engine/core/Layers.h"
#include "engine/core/SceneObject.h"
#include "engine/data/Record.h"

namespace engine {
class Camera;
}

namespace brindlow {

class MeshNodeViewModel;
class MinimapElement;
class MinimapPanel;

enum class MinimapPanType { Up, Down, Left, Right, ResetToOrigin, ResetToPlayer };
enum class MinimapZoomType { In, Out, Reset };

// The minimap's camera and the elements that are shown over its picture. The picture is drawn only on request, so
// whoever changes the scene asks for a new one; icons move every frame. Lives for the whole run.
class MinimapManager : public engine::Component {
  RECORD(MinimapManager);

 public:
  static constexpr int kOrder = -400;  // before its panel
  static inline engine::Ref<MinimapManager> Instance;

  engine::Event<> OnBeforeMinimapRender, OnAfterMinimapRender;

  // These cost nothing while the minimap is unavailable or minimised.
  void UpdateMapRender();
  void UpdateMapRenderAfterFrames(int frames);
  void UpdateMapRenderAfterTime(float seconds);

  void SetMinimapAvailability(bool isAvailable);  // whether the running experience offers it
  // Zooms to show a layout's whole scenery; resetting the zoom then returns to that. The offset is where
  // the scenery's own origin lies in the layout.
  void SetLayoutsSceneryRootSize(const MeshNodeViewModel& sceneryRoot, engine::Vec3 sceneryOffset = {});

  brindlow::MinimapPanel* MinimapPanel() const { return panel_; }
  const engine::Camera& MinimapCamera() const { return *minimapCamera_; }
  float CameraOrthoSize() const;  // half the map's width, in metres of the layout at full size
  float MinimumOrthoCamSize() const { return static_cast<float>(minOrthoSize_); }
  float MaximumOrthoCamSize() const { return static_cast<float>(maxOrthoSize_); }
  float CameraClippingPlaneHeightAboveZero() const { return cutHeight_; }

  // For the panel ---------------------------------------------------------------------------------
  void LinkPanel(brindlow::MinimapPanel& panel);
  void UnlinkPanel() { panel_ = nullptr; }
  void PanCamera(MinimapPanType type, float stepMultiplier = 1);  // a step is an eighth of the map's width
  void ZoomCamera(MinimapZoomType type);
  void ResetCameraZoom() { ZoomCamera(MinimapZoomType::Reset); }
  void SetCameraOrthoSize(float halfSize);
  void SetClippingPlaneHeightAboveZero(float height, bool isFromInterface = false);  // cuts away what is above
  void SetClippingPlaneVisualActiveState(bool isActive);
  void UpdateCamera();  // rescales the icons' places and renders

  // For elements ----------------------------------------------------------------------------------
  void AddNewElement(MinimapElement& element);
  void RemoveElement(MinimapElement& element);
  void SetElementActiveState(MinimapElement& element, bool isActive);
  void UpdateElementIndicator(MinimapElement& element);

 protected:
  void OnWake() override;
  void OnUpdate() override;

 private:
  using Elements = std::vector<engine::Ref<MinimapElement>>;
  Elements* ListOf(const MinimapElement& element);
  void PlaceIcons(const Elements& elements);
  bool IsAvailable() const;
  bool IsMaximised() const;
  void OnTableTopChanged(bool isTableTop);
  void RenderCamera();
  engine::Routine RenderAfterFrames(int frames);

  engine::Ref<engine::Camera> minimapCamera_;
  engine::Ref<engine::SceneObject> clippingPlaneVisualiser_;
  engine::LayerMask layersShown_;
  float initialOrthoSize_ = 20;
  int minOrthoSize_ = 5, maxOrthoSize_ = 80;
  float zoomStep_ = 5;

  engine::Ref<MinimapElement> playerElement_;
  Elements userElements_, pinElements_, waypointElements_;
  engine::Ref<brindlow::MinimapPanel> panel_;
  float defaultOrthoSize_ = 0;
  float cutHeight_ = 0;
  float groundHeight_ = 0;              // of the place where people stand at full size, above the layout's floor
  float mapScale_ = 1;                  // of what the map shows: a layout may stand on the table top
  bool staticUpdateRequested_ = false;  // waypoints don't move: their icons are placed only on request
};

}  // namespace brindlow
