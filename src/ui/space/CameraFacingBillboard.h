#pragma once

#include "engine/core/Component.h"
#include "engine/core/SceneObject.h"
#include "engine/data/Record.h"

namespace brindlow {

// Turns its panel to the user, upright.
class CameraFacingBillboard : public engine::Component {
  RECORD(CameraFacingBillboard);

 public:
  // Faces as if it stood at another object's place.
  void SetUseAlternateTransform(bool use) { useAlternateTransform_ = use; }

  // No caller yet.
  bool UseAlternateTransform() const { return useAlternateTransform_; }

 protected:
  void OnLateUpdate() override;

 private:
  bool useAlternateTransform_ = false;
  engine::Ref<engine::SceneObject> alternateTransform_;
};

}  // namespace brindlow
