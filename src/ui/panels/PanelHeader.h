#pragma once

#include "engine/core/Component.h"
#include "engine/core/SceneObject.h"
#include "engine/data/Record.h"
#include "ui/panels/GrabZone.h"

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

}  // namespace brindlow
