#pragma once

#include <vector>

#include "engine/core/Component.h"
#include "engine/core/Ref.h"
#include "engine/data/Record.h"
#include "input/pointer/PointerSmoothingSettings.h"
#include "shell/IPointerSmoothing.h"

namespace brindlow {

class SmoothPointerHandler;

// The choices of pointer smoothing: off, low, medium, high.
class SmoothPointerManager : public engine::Component, public IPointerSmoothing {
  RECORD(SmoothPointerManager);

 public:
  static inline engine::Ref<SmoothPointerManager> Instance;

  void SetPointerSmoothingSetting(int index) override;  // clamped to the existing choices

 protected:
  void OnWake() override;
  void OnStart() override;

 private:
  std::vector<engine::Ref<SmoothPointerHandler>> smoothPointerHandlers_;
  std::vector<PointerSmoothingSettings> pointerSmoothingSettingList_;
};

}  // namespace brindlow
