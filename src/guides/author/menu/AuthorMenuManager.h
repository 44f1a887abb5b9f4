#pragma once

#include "engine/core/SceneObject.h"
#include "engine/data/Record.h"

namespace brindlow {

class AuthorMenu;
class MediaPanel;

// Switches the author menu on and off as the guide starts and changes its mode. The template AuthorTools makes both.
class AuthorMenuManager : public engine::Component {
  RECORD(AuthorMenuManager);

 public:
  static inline engine::Ref<AuthorMenuManager> Instance;

  // For an author's command that must go on while the menu or its panel is hidden. It ends with the guide's scene.
  static engine::RoutineHandle Run(engine::Routine routine) { return Instance->StartRoutine(std::move(routine)); }

  void SetAuthorMenuActive(bool active);
  void SetSuspended(bool isSuspended);  // while the overlay menu is open; its panels stay as they are

 protected:
  void OnWake() override;

 private:
  void OnGuideStarted();

  engine::Ref<AuthorMenu> authorMenu_;
  engine::Ref<MediaPanel> mediaPanel_;
  bool isOn_ = false;
};

}  // namespace brindlow
