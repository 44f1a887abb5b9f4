#pragma once

#include <string>

#include "browser/tiles/ModelButtonIconTooltip.h"

namespace engine {
class UiText;
}

namespace brindlow {

// A badge with a number, "3", that reads "3 Experiences" while a ray rests on it.
class ModelButtonTextTooltip : public ModelButtonIconTooltip {
  RECORD(ModelButtonTextTooltip);

 public:
  void SetCountText(int count, const std::string& text, int limit);  // above a limit of 99: "99+"

 private:
  engine::Ref<engine::UiText> baseText_, expandedText_;
};

}  // namespace brindlow
