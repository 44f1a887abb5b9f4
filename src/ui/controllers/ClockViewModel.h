#pragma once

#include "engine/core/SceneObject.h"
#include "engine/data/Record.h"

namespace engine {
class UiText;
}

namespace brindlow {

// Shows the date and the time of day.
class ClockViewModel : public engine::Component {
  RECORD(ClockViewModel);

 protected:
  void OnUpdate() override;

 private:
  engine::Ref<engine::UiText> dateText_, timeText_;
  int64_t shownMinute_ = -1;
};

}  // namespace brindlow
