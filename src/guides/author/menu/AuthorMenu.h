#pragma once

#include <vector>

#include "engine/core/SceneObject.h"
#include "engine/data/Record.h"
#include "engine/math/Types.h"
#include "engine/ui/Theme.h"

namespace brindlow {

class IHandheldMenuPanel;

// The menu with which a guide is filled, in Author mode only. The left controller carries it, and it shows one of its
// panels at a time. At a desk it faces the eyes and stays inside the window.
class AuthorMenu : public engine::Component {
  RECORD(AuthorMenu);

 public:
  static constexpr int kOrder = 100;  // its start hides the panels, so they start first
  static inline engine::Ref<AuthorMenu> Instance;

  void StartGuide();
  void SetScale(float scale);                     // the user's setting
  void ShowPanel(IHandheldMenuPanel& menuPanel);  // shows the menu too
  void SetMenuActive(bool active);
  IHandheldMenuPanel* ActivePanel() const { return activePanel_; }

  engine::Color DefaultPanelButtonColor() const { return engine::Theme::Get().Color(defaultPanelButtonTone_); }
  engine::Color SelectedPanelButtonColor() const { return engine::Theme::Get().Color(selectedPanelButtonTone_); }

 protected:
  void OnWake() override;
  void OnStart() override;
  void OnEnable() override;
  void OnDisable() override;

 private:
  engine::Routine AttachToHand();
  void FitIntoWindow();

  engine::Vec3 positionOffset_{0.05f, 0.01f, 0.01f};  // metres along the menu's own axes
  engine::Vec3 rotationOffset_{60, 0, 0};             // degrees
  std::vector<engine::Ref<IHandheldMenuPanel>> menuPanels_;
  engine::Ref<IHandheldMenuPanel> defaultPanel_, activePanel_;
  engine::Tone defaultPanelButtonTone_ = engine::Tone::Clear;
  engine::Tone selectedPanelButtonTone_ = engine::Tone::Accent;
  engine::Ref<engine::SceneObject> menuHand_;        // the secondary controller, unless it is given
  engine::Ref<engine::SceneObject> keyboardAnchor_;  // for all its text fields
  engine::RoutineHandle placement_;
};

using HandheldMenu = AuthorMenu;

}  // namespace brindlow
