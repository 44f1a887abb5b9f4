#pragma once

#include <memory>
#include <stop_token>
#include <vector>

#include "engine/core/Component.h"
#include "engine/data/Record.h"
#include "engine/render/Material.h"
#include "engine/render/Renderable.h"

namespace brindlow {

class OutlinePasses;

// OutlineAll: a band around the object, through what is in front of it. OutlineVisible and OutlineHidden:
// only where it is not hidden, or is. Silhouettes fill the part that is hidden.
enum class OutlineMode { OutlineAll, OutlineVisible, OutlineHidden, OutlineAndSilhouette, SilhouetteOnly };
ENUM_NAMES(OutlineMode, OutlineAll, OutlineVisible, OutlineHidden, OutlineAndSilhouette, SilhouetteOnly)

// Outlines everything visible at and below its object while it is enabled. A large model takes some frames.
class OutlineExt : public engine::Component {
  RECORD(OutlineExt);

  static OutlineExt* AddSwitchedOff(engine::SceneObject& object);

  brindlow::OutlineMode OutlineMode() const { return outlineMode_; }
  void SetOutlineMode(brindlow::OutlineMode mode) { outlineMode_ = mode, UpdateMaterialProperties(); }
  engine::Color OutlineColor() const { return outlineColor_; }
  void SetOutlineColor(engine::Color color) { outlineColor_ = color, UpdateMaterialProperties(); }
  float OutlineWidth() const { return outlineWidth_; }
  void SetOutlineWidth(float width) { outlineWidth_ = width, UpdateMaterialProperties(); }

  void UpdateRenderers();  // after renderers were added or removed below

 protected:
  void OnWake() override;
  void OnEnable() override;
  void OnDisable() override;
  void OnDestroy() override;

 private:
  void UpdateMaterialProperties();
  engine::Routine SmoothMeshes();

  brindlow::OutlineMode outlineMode_ = brindlow::OutlineMode::OutlineAll;
  engine::Color outlineColor_;
  float outlineWidth_ = 2;
  std::shared_ptr<OutlinePasses> passes_;  // made when it wakes
  engine::RoutineHandle smoothing_;
};

}  // namespace brindlow
