/*
 * Holds the links between a map icon, the element it stands for and its optional edge arrow,
 * together with a flag for whether the icon lies within the frame. Place doesn't touch that flag;
 * it is set from outside.
 */
#pragma once

#include "engine/core/SceneObject.h"
#include "engine/data/Record.h"

namespace engine {
class UiImage;
}

namespace brindlow {

class MinimapElement;
class MinimapOutOfFrameIndicator;
class UITooltipBehaviour;

// An element's icon on the minimap.
class MinimapElementIndicator : public engine::Component {
  RECORD(MinimapElementIndicator);

 public:
  void Initialise(MinimapElement& element);
  void RefreshGraphics();
  // The offset is local to the parent, at depth 0, and the angle turns the icon about the forward
  // axis.
  void Place(engine::Vec2 fromCentre, float degrees);
  void Destroy();  // with its edge arrow
  void OnIconPressed();

  MinimapElement* LinkedElement() const { return linkedElement_; }
  MinimapOutOfFrameIndicator* OutOfFrameIndicator() const { return outOfFrameIndicator_; }
  void SetOutOfFrameIndicator(MinimapOutOfFrameIndicator* arrow);
  bool IsInFrame() const { return isInFrame_; }
  void SetIndicatorIsInFrame(bool isInFrame) { isInFrame_ = isInFrame; }
  engine::Color Color() const;
  engine::Color SecondaryColor() const;

 protected:
  void OnEnable() override { EvaluateArrow(); }
  void OnDisable() override { EvaluateArrow(); }

 private:
  void EvaluateArrow();

  engine::Ref<engine::UiImage> iconImage_, outlineImage_, secondaryColorImage_;
  engine::Ref<UITooltipBehaviour> tooltip_;
  engine::Ref<MinimapElement> linkedElement_;
  engine::Ref<MinimapOutOfFrameIndicator> outOfFrameIndicator_;
  // Until it is told otherwise, an icon counts as being in the frame.
  bool isInFrame_ = true;
};

}  // namespace brindlow
