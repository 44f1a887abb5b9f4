// What dresses a panel: a header to grab it by, plates behind it, and its size.
#pragma once

#include <memory>

#include "engine/core/Component.h"
#include "engine/core/SceneObject.h"
#include "engine/data/Record.h"
#include "ui/panels/GrabZone.h"

namespace engine {
class RectTransform;
class Template;
}  // namespace engine

namespace brindlow {

// The header strip of a panel without a title bar.
class PanelHeader : public engine::Component {
  RECORD(PanelHeader);

 public:
  engine::SceneObject* PanelRoot() const { return panelRoot_; }

 protected:
  void OnStart() override;

 private:
  void FitGrabZone();

  engine::Ref<engine::SceneObject> panelRoot_;
  bool resizeable_ = true;
  int bboxOffsetY_ = 0;
  int extraButtonSpace_ = 0;
  int colliderXOvverride_ = 0;
  GrabZone interactionZone_;
};

// Gives a panel a body: a plate behind all of it, and one behind its title bar, which stands forward.
class PanelBackingPlateBehaviour : public engine::Component {
  RECORD(PanelBackingPlateBehaviour);

 public:
  engine::SceneObject* FullPanelBacking() const { return full_; }
  engine::SceneObject* TitlePanelBacking() const { return title_; }
  void ForcePanelBlackingPlateUpdate();

 protected:
  void OnWake() override;

 private:
  engine::SceneObject* Make(engine::RectTransform& rect, const char* name);
  void Fit(engine::SceneObject& plate, const engine::RectTransform& rect, float depth) const;
  void UpdateFullPlate();
  void UpdateTitlePlate();

  std::shared_ptr<engine::Template> plate_;  // one unit wide, high and deep
  engine::Ref<engine::RectTransform> fullPanelRect_;
  float fullPanelPlateDepth_ = 10;
  engine::Ref<engine::RectTransform> titlePanelRect_;
  float titlePanelPlateDepth_ = 5;
  float inset_ = 0;  // how much smaller a plate is on each side, for faces with round corners
  engine::Ref<engine::SceneObject> full_, title_;
};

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
