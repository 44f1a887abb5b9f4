#pragma once

#include "engine/core/Component.h"
#include "engine/core/Ref.h"
#include "engine/data/Record.h"

namespace brindlow {

// Remembers whether flat or curved canvases are in use. Rays hit both kinds in either mode; with curved ones, a
// collider on a curved canvas also counts as the canvas.
class EventSystemSwitcher : public engine::Component {
  RECORD(EventSystemSwitcher);

 public:
  static constexpr int kOrder = -500;
  enum class UIInputModuleType { Unknown, XR, CurvedCanvas };

  static inline engine::Ref<EventSystemSwitcher> Instance;

  UIInputModuleType CurrentUIInputModuleType() const { return currentUIInputModuleType_; }
  void SetUIInputModuleType(UIInputModuleType type) { currentUIInputModuleType_ = type; }

  // No caller yet.
  void ChangeInputModuleType();

 protected:
  void OnStart() override;

 private:
  UIInputModuleType currentUIInputModuleType_ = UIInputModuleType::Unknown;
};
ENUM_NAMES(EventSystemSwitcher::UIInputModuleType, Unknown, XR, CurvedCanvas)

}  // namespace brindlow
