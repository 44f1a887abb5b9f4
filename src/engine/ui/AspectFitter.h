#pragma once

#include "engine/ui/RectTransform.h"

namespace engine {

enum class AspectMode : uint8_t { FitInParent, EnvelopeParent };
ENUM_NAMES(AspectMode, FitInParent, EnvelopeParent)

// Keeps its rectangle at an aspect ratio: the largest that fits into the parent, or the smallest that covers it.
class AspectFitter : public Component {
  RECORD(AspectFitter);

 public:
  using Requires = Companions<RectTransform>;
  void SetAspectRatio(float ratio);  // width divided by height
  void SetMode(AspectMode mode);

 protected:
  void OnEnable() override { Resize(); }
  void OnLateUpdate() override { Resize(); }  // the parent may have been resized outside of any layout

 private:
  friend class Layout;
  void Resize();

  float aspectRatio_ = 1;
  AspectMode mode_ = AspectMode::FitInParent;
};

}  // namespace engine
