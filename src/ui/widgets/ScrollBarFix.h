#pragma once

#include "engine/core/Component.h"
#include "engine/data/Record.h"

namespace brindlow {

// Never lets a ray's drag leave the scroll bar on its object pressed.
// In no scene yet.
class ScrollBarFix : public engine::Component {
  RECORD(ScrollBarFix);

 protected:
  void OnEnable() override;
  void OnDisable() override;

 private:
  void BarChanged(float);
};

}  // namespace brindlow
