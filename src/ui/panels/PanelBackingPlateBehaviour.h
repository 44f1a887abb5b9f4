#pragma once

#include <memory>

#include "engine/core/Component.h"
#include "engine/core/SceneObject.h"
#include "engine/data/Record.h"

namespace engine {
class RectTransform;
class Template;
}  // namespace engine

namespace brindlow {

// Gives a panel a body: a plate behind all of it, and one behind its title bar, which stands forward.
class PanelBackingPlateBehaviour : public engine::Component {
  RECORD(PanelBackingPlateBehaviour);

 public:
  engine::SceneObject* FullPanelBacking() const { return full_; }
  void ForcePanelBlackingPlateUpdate();

  // No caller yet.
  engine::SceneObject* TitlePanelBacking() const { return title_; }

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

}  // namespace brindlow
