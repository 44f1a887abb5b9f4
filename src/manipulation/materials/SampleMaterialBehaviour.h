#pragma once

#include "engine/ui/PointerEvent.h"
#include "engine/ui/UiMaterialBall.h"
#include "engine/ui/UiText.h"

namespace brindlow {

// A swatch: a click puts a copy of its material into the paintbrush.
class SampleMaterialBehaviour : public engine::Component,
                                public engine::IPointerEnterHandler,
                                public engine::IPointerExitHandler {
  RECORD(SampleMaterialBehaviour);

 public:
  const std::shared_ptr<engine::Material>& Material() const { return ball_->Material(); }
  void SetMaterial(std::shared_ptr<engine::Material> material);  // also shows the swatch
  void Disable();
  void Pick();

  void OnPointerEnter(const engine::PointerEvent& event) override;
  void OnPointerExit(const engine::PointerEvent& event) override;

 private:
  std::string Title() const;

  engine::Ref<engine::UiMaterialBall> ball_;
  engine::Ref<engine::UiText> label_;
};

}  // namespace brindlow
