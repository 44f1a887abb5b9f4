/*
 * Hands one of the listed smoothing settings to the pointers. It registers itself on waking,
 * applies the application's chosen index at the start, and can be given another index later
 * through IPointerSmoothing.
 */
#include "input/pointer/SmoothPointerManager.h"

#include "engine/core/Log.h"
#include "engine/data/Fields.h"
#include "input/pointer/SmoothPointerHandler.h"
#include "shell/ApplicationManager.h"

namespace brindlow {

FIELDS(PointerSmoothingSettings, FIELD(UseSmoothing), FIELD(PositionSmoothing), FIELD(RotationSmoothing))
COMPONENT(SmoothPointerManager, FIELD(smoothPointerHandlers_).Required(),
          FIELD(pointerSmoothingSettingList_).Required())

void SmoothPointerManager::OnWake() {
  Instance = this;
  IPointerSmoothing::Instance = this;
}

void SmoothPointerManager::OnStart() {
  SetPointerSmoothingSetting(ApplicationManager::Instance().PointerSmoothingSettingIndex());
}

void SmoothPointerManager::SetPointerSmoothingSetting(int index) {
  // Without entries, the last index would be -1, and std::clamp must not get an upper bound below
  // the lower.
  if (pointerSmoothingSettingList_.empty()) return engine::Log::Error("[Input] No pointer smoothing to choose from");
  const int last = static_cast<int>(pointerSmoothingSettingList_.size()) - 1;
  // With four settings, index 7 picks the last and -1 the first.
  for (const engine::Ref<SmoothPointerHandler>& handler : smoothPointerHandlers_)
    if (handler) handler->SetPointerSmoothingSetting(pointerSmoothingSettingList_[std::clamp(index, 0, last)]);
}

}  // namespace brindlow
