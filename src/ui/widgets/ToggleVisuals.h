// Toggles that show their state by pictures.
#pragma once

#include <memory>

#include "engine/data/Record.h"
#include "engine/ui/Toggle.h"

namespace engine {
class Sprite;
class UiImage;
}  // namespace engine

namespace brindlow {

// Its target graphic is an image with a picture for each state.
class SpriteSwapToggle : public engine::Toggle {
  RECORD(SpriteSwapToggle);

 public:
  void DoSpriteSwap(bool isOn);
  void SetToggleVisuals(bool isOn);  // also changes the state, without raising an event

 protected:
  void OnWake() override;

 private:
  std::shared_ptr<engine::Sprite> toggleOnSprite_, toggleOffSprite_;
};

// Fades between two graphics.
class ToggleImageBehaviour : public engine::Component {
  RECORD(ToggleImageBehaviour);

 protected:
  void OnWake() override;
  void OnEnable() override;

 private:
  void Show(bool isOn, float seconds);
  void ToggleChanged(bool isOn);
  engine::Ref<engine::UiGraphic> offImage_, onImage_;
  engine::Ref<engine::Toggle> toggle_;
};

// Off, partly on, and on: for rows of a tree of which only some parts are.
class ThreeStateToggleHandler : public engine::Component {
  RECORD(ThreeStateToggleHandler);

 public:
  void SetToggleVisuals(int state);  // raises no event
  void SetToggleVisuals(bool isOn) { SetToggleVisuals(isOn ? 2 : 0); }

  // No caller yet.
  int ToggleState() const { return toggleState_; }  // 0, 1 or 2

 private:
  engine::Ref<engine::Toggle> toggle_;
  engine::Ref<engine::UiImage> toggleOnImage_;
  std::shared_ptr<engine::Sprite> toggleIntermediateStateSprite_, toggleOnSprite_, toggleOffSprite_;
  int toggleState_ = 0;
};

}  // namespace brindlow
