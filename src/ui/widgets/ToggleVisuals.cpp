/*
 * Keeps the pictures of toggles in step with their state. Two of the components listen to Changed
 * and also show the state once on waking, without waiting for a change. The third is driven from
 * outside through SetToggleVisuals, which sets its toggle quietly and picks one of three sprites.
 */
#include "ui/widgets/ToggleVisuals.h"

#include "engine/core/SceneObject.h"
#include "engine/data/Fields.h"
#include "engine/ui/Sprite.h"
#include "engine/ui/UiImage.h"

using namespace engine;

namespace brindlow {

COMPONENT(SpriteSwapToggle, BASE(Toggle), FIELD(toggleOnSprite_), FIELD(toggleOffSprite_), METHOD(SetToggleVisuals))
COMPONENT(ToggleImageBehaviour, FIELD(offImage_), FIELD(onImage_))
COMPONENT(ThreeStateToggleHandler, FIELD(toggle_).Required(), FIELD(toggleOnImage_).Required(),
          FIELD(toggleIntermediateStateSprite_), FIELD(toggleOnSprite_), FIELD(toggleOffSprite_))

void SpriteSwapToggle::OnWake() {
  Changed.Add(this, &SpriteSwapToggle::DoSpriteSwap);
  DoSpriteSwap(IsOn());
}

void SpriteSwapToggle::DoSpriteSwap(bool isOn) {
  if (auto* image = dynamic_cast<UiImage*>(TargetGraphic()))
    image->SetSprite(isOn ? toggleOnSprite_ : toggleOffSprite_);
}

void SpriteSwapToggle::SetToggleVisuals(bool isOn) {
  // Setting the state quietly raises no event, so the sprite has to be swapped here.
  DoSpriteSwap(isOn);
  SetOnQuietly(isOn);
}

void ToggleImageBehaviour::OnWake() {
  toggle_ = Owner().Get<Toggle>();
  if (!toggle_) return;
  toggle_->Changed.Add(this, &ToggleImageBehaviour::ToggleChanged);
  Show(toggle_->IsOn(), 0);
}

void ToggleImageBehaviour::OnEnable() {
  if (toggle_) Show(toggle_->IsOn(), 0);
}

void ToggleImageBehaviour::ToggleChanged(bool isOn) {
  Show(isOn, 0.5f);
}

void ToggleImageBehaviour::Show(bool isOn, float seconds) {
  if (onImage_) onImage_->CrossFadeAlpha(isOn ? 1 : 0, seconds);
  if (offImage_) offImage_->CrossFadeAlpha(isOn ? 0 : 1, seconds);
}

void ThreeStateToggleHandler::SetToggleVisuals(int state) {
  // A state of 5 becomes 2 and -1 becomes 0, which keeps the index below in range.
  toggleState_ = std::clamp(state, 0, 2);
  toggle_->SetOnQuietly(toggleState_ > 0);
  const std::shared_ptr<Sprite>* sprites[] = {&toggleOffSprite_, &toggleIntermediateStateSprite_, &toggleOnSprite_};
  const std::shared_ptr<Sprite>& sprite = *sprites[toggleState_];
  // Off without a sprite keeps the last picture; the other states set theirs even if it is empty.
  if (sprite || toggleState_ > 0) toggleOnImage_->SetSprite(sprite);
}

}  // namespace brindlow
