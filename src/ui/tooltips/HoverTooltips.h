// Components that show a tooltip while a ray rests on their object.
#pragma once

#include <string>

#include "engine/core/Component.h"
#include "engine/core/Ref.h"
#include "engine/data/Record.h"
#include "engine/ui/PointerEvent.h"

namespace engine {
class RectTransform;
class Selectable;
class UiText;
}  // namespace engine

namespace brindlow {

// Shows a name and a description in the tooltip of the menus and panels.
class UITooltipBehaviour : public engine::Component,
                           public engine::IPointerEnterHandler,
                           public engine::IPointerExitHandler {
  RECORD(UITooltipBehaviour);

 public:
  const std::string& Name() const { return tooltipName_; }
  void SetName(std::string name) { tooltipName_ = std::move(name); }
  const std::string& Description() const { return tooltipDescription_; }
  void SetDescription(std::string description) { tooltipDescription_ = std::move(description); }
  engine::RectTransform* Rect() const;
  bool TooltipMatchesZRotation() const { return tooltipMatchesZRotation_; }
  void SetTooltipMatchesZRotation(bool matches) { tooltipMatchesZRotation_ = matches; }

  void OnPointerEnter(const engine::PointerEvent& event) override;
  void OnPointerExit(const engine::PointerEvent& event) override;

 protected:
  void OnDisable() override;

 private:
  std::string tooltipName_, tooltipDescription_;
  engine::Ref<engine::RectTransform> thisRect_;
  int fontSize_ = 0;
  bool onHoverFeedback_ = true;
  bool tooltipMatchesZRotation_ = true;
};

// Shows a text that may be cut off on the panel in full.
class TextHoverTooltip : public engine::Component,
                         public engine::IPointerEnterHandler,
                         public engine::IPointerExitHandler {
  RECORD(TextHoverTooltip);

 public:
  void OnPointerEnter(const engine::PointerEvent& event) override;
  void OnPointerExit(const engine::PointerEvent& event) override;

 private:
  engine::Ref<engine::UiText> textToHover_;
  std::string tooltipOther_;
  bool useLinkedTextAsTitle_ = true;  // else it is the description
};

// Shows its text at the ray itself. For older panels; new ones take a UITooltipBehaviour.
// In no scene yet.
class TooltipBehaviour : public engine::Component,
                         public engine::IPointerEnterHandler,
                         public engine::IPointerExitHandler {
  RECORD(TooltipBehaviour);

 public:
  void OnPointerEnter(const engine::PointerEvent& event) override;
  void OnPointerExit(const engine::PointerEvent& event) override;

 protected:
  void OnWake() override;

 private:
  bool isFollowingUser_ = true;
  std::string tipText_;
  engine::Ref<engine::Selectable> selectable_;
};

}  // namespace brindlow
