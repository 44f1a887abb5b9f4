#pragma once

#include <functional>

#include "engine/core/Component.h"
#include "engine/core/Ref.h"
#include "engine/data/Record.h"
#include "engine/math/Types.h"

namespace engine {
class UiGraphic;
}

namespace brindlow {

// Fades the whole view to a colour. Fades may overlap; the last to write wins. Usable after OnStart.
class CameraFadeManager : public engine::Component {
  RECORD(CameraFadeManager);

 public:
  static inline engine::Ref<CameraFadeManager> Instance;

  void FadeToColorOverTime(engine::Color targetColor, float seconds, std::function<void()> onCompleted = {});
  void StartFade(engine::Color fadeTo);  // at once, or after 0.1 s to a fully clear colour
  engine::Color CurrentColor() const;

  // No caller yet.
  void StartTeleportFade();  // to black and back, in 0.2 s

 protected:
  void OnStart() override;

 private:
  engine::Routine Fade(engine::Color target, float seconds, std::function<void()> onCompleted);
  void SetColor(engine::Color color);

  engine::Ref<engine::UiGraphic> fadePlane_;  // close before the eyes, over everything else
};

}  // namespace brindlow
