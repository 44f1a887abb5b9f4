#pragma once

#include "engine/core/Component.h"
#include "engine/core/SceneObject.h"
#include "engine/data/Record.h"

namespace engine {
class RectTransform;
}

namespace brindlow {

class PanelBackingPlateBehaviour;

// Keeps a panel as large as its content, be it a rectangle or the picture of a screen.
class PanelResizeBehaviour : public engine::Component {
  RECORD(PanelResizeBehaviour);

 public:
  static constexpr float PanelResolutionScalar = 20;

 protected:
  void OnWake() override;
  void OnUpdate() override;

 private:
  void FollowScreen();
  void FollowContent();

  float headerBarHeight_ = 200;
  engine::Ref<engine::RectTransform> contentRect_;
  engine::Ref<engine::RectTransform> container_;
  bool usingResolutionScalar_ = true;
  engine::Ref<PanelBackingPlateBehaviour> panelBackingPlate_;
  engine::Ref<engine::RectTransform> headerPanel_;
  engine::Ref<engine::SceneObject> screenContent_;  // only where a screen is shown
  engine::Ref<engine::RectTransform> thisRect_;
};

}  // namespace brindlow
