#pragma once

#include <string>

#include "engine/core/Component.h"
#include "engine/core/Ref.h"
#include "engine/data/Record.h"
#include "engine/ui/PointerEvent.h"

namespace engine {
class UiText;
}

namespace brindlow {

class HorizontalTextScroller;

enum class CintooTagType { None, TagGroup, Tag };

// One property of a tag of the scan service. A long text scrolls while a ray rests on it.
class CintooTagPropertyRow : public engine::Component,
                             public engine::IPointerEnterHandler,
                             public engine::IPointerExitHandler {
  RECORD(CintooTagPropertyRow);

 public:
  void SetTagDetails(const std::string& type, const std::string& value);
  void OnHoverStateChanged(bool isHovering);

  void OnPointerEnter(const engine::PointerEvent&) override { OnHoverStateChanged(true); }
  void OnPointerExit(const engine::PointerEvent&) override { OnHoverStateChanged(false); }

 private:
  engine::Ref<engine::UiText> text_;
  engine::Ref<HorizontalTextScroller> textScroller_;
};

}  // namespace brindlow
