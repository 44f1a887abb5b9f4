#pragma once

#include "engine/core/Component.h"
#include "engine/core/SceneObject.h"
#include "engine/data/Record.h"
#include "shell/InteractionMenuMode.h"

namespace engine {
class Scene;
class UiText;
}  // namespace engine

namespace brindlow {

class InteractionMenuManager;

// Frames a second and triangles, where the site's administrator wants them shown.
class FPSViewModel : public engine::Component {
  RECORD(FPSViewModel);

 public:
  bool Show();  // whether it was hidden
  bool Hide();  // whether it was shown
  void SetInteractionMenuManager(InteractionMenuManager* menu);
  void RefreshVisiblity();  // by the preference
  void ResetValues();

  static std::string TriangleText(int triangles);  // "9999", "10.0k", "1.2M"

 protected:
  void OnWake() override;
  void OnUpdate() override;

 private:
  void SceneLoaded(engine::Scene*);
  void MenuModeChanged(InteractionMenuMode mode);
  void OverlayMenuChanged(bool isOpen);
  void ShowTriangles();

  engine::Ref<engine::SceneObject> triangleValuesCanvas_;
  engine::Ref<engine::UiText> triangleValues_;
  engine::Ref<engine::SceneObject> fpsValuesCanvas_;
  engine::Ref<engine::UiText> fpsValues_;
  float updateInterval_ = 0.5f;
  engine::Ref<InteractionMenuManager> interactionMenuManager_;
  int frames_ = 0;
  float time_ = 0;
  float fps_ = 0;
  float min_ = 1000;
  float max_ = 0;
  int triangles_ = 0;  // as shown
};

}  // namespace brindlow
