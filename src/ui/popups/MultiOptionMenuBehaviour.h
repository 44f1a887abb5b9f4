#pragma once

#include <vector>

#include "engine/core/Component.h"
#include "engine/core/SceneObject.h"
#include "engine/data/Record.h"
#include "engine/ui/PointerEvent.h"

namespace engine {
class ToggleGroup;
}

namespace brindlow {

class ButtonBehaviour;
class PopupMenuViewModel;

// One button of a menu bar that stands for several: it shows the option in use, and the others in a popup.
class MultiOptionMenuBehaviour : public engine::Component,
                                 public engine::IPointerEnterHandler,
                                 public engine::IPointerExitHandler,
                                 public engine::IPointerClickHandler {
  RECORD(MultiOptionMenuBehaviour);

 public:
  bool Interactable() const { return interactable_; }
  void SetInteractable(bool isInteractable);
  int ActiveOption() const { return activeOption_; }
  void SetOption(int option);           // and runs its action
  void ShowOptionInactive(int option);  // without running its action

  void OnPointerEnter(const engine::PointerEvent& event) override;
  void OnPointerExit(const engine::PointerEvent& event) override;
  void OnPointerClick(const engine::PointerEvent& event) override;

  // No caller yet.
  void SetActiveButton(engine::SceneObject* button);

 protected:
  void OnStart() override;

 private:
  ButtonBehaviour* ButtonOf(int option) const;

  engine::Ref<PopupMenuViewModel> popupMenu_;
  std::vector<engine::Ref<ButtonBehaviour>> buttons_;
  engine::Ref<engine::ToggleGroup> closeTogglesOnMouseOver_;
  bool interactable_ = false;
  int activeOption_ = 0;
};

// Switches the buttons and menus of a bar together.
// In no scene yet.
class MenuGroupBehaviour : public engine::Component {
  RECORD(MenuGroupBehaviour);

 public:
  void SetMenuState(bool isActive);

 protected:
  void OnStart() override;

 private:
  std::vector<engine::Ref<ButtonBehaviour>> menuButtons_;
  std::vector<engine::Ref<MultiOptionMenuBehaviour>> menus_;
};

}  // namespace brindlow
