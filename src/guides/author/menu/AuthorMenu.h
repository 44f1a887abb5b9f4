#pragma once

#include "engine/core/Ref.h"
#include "guides/author/menu/HandheldMenu.h"

namespace engine {
class SceneObject;
}

namespace brindlow {

// The hand-held menu with which a guide is filled. It is shown in Author mode only.
class AuthorMenu : public HandheldMenu {
  RECORD(AuthorMenu);

 public:
  static constexpr int kOrder = 100;  // its start hides the panels, so they start first
  static inline engine::Ref<AuthorMenu> Instance;

  void SetScale(float scale);  // the user's setting
  void StartGuide();

 protected:
  void OnWake() override;
  void OnStart() override;

 private:
  engine::Ref<engine::SceneObject> keyboardAnchor_;  // for all its text fields
};

}  // namespace brindlow
