#pragma once

#include <functional>
#include <set>
#include <vector>

#include "engine/core/Component.h"
#include "engine/core/SceneObject.h"
#include "engine/data/Record.h"
#include "engine/ui/PointerEvent.h"

namespace engine {
class CanvasGroup;
}

namespace brindlow {

class ButtonBehaviour;

// The options of a menu: fades in while its menu button or itself is pointed at. A popup can belong to
// another one, which stays open with it.
class PopupMenuViewModel : public engine::Component,
                           public engine::IPointerEnterHandler,
                           public engine::IPointerExitHandler {
  RECORD(PopupMenuViewModel);

 public:
  std::function<void(int)> OnSetOption;

  void Show(int activeOption);
  void Hide(bool isForced);  // unless forced, only when nobody points at it
  void SetOption(int option);
  void StayOpen();
  void CanClose();

  void OnPointerEnter(const engine::PointerEvent& event) override;
  void OnPointerExit(const engine::PointerEvent& event) override;

  // No caller yet.
  void SetButtonState(ButtonBehaviour* button, bool isActive);

 protected:
  void OnWake() override;
  void OnEnable() override;
  void OnDisable() override;

 private:
  void FadeIn();
  void FadeOut();
  void Leave();
  void StartFading();
  engine::Routine Fade();

  engine::Ref<engine::SceneObject> optionButtons_;
  engine::Ref<PopupMenuViewModel> parentMenu_;
  bool hasActiveButtons_ = true;  // the chosen option can't be pressed
  engine::Ref<engine::CanvasGroup> canvasGroup_;
  int activeOption_ = 0;
  bool mouseOverActivator_ = false;  // a ray is on what opened it
  bool isMouseOver_ = false;
  bool isShowing_ = false;  // fading in
  bool isHiding_ = false;   // fading out
  bool isAnimating_ = false;
  std::vector<engine::Ref<ButtonBehaviour>> buttons_;
  std::set<uint64_t> inactiveButtons_;  // by their keys
};

}  // namespace brindlow
