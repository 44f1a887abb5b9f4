#pragma once

#include <map>

#include "scenes/graphics/GraphicsSettingsControl.h"
#include "scenes/graphics/GraphicsSettingsPendingChangesPromptPanel.h"
#include "ui/menu/IOverlayPage.h"

namespace brindlow {

class GraphicsSettingsManager;

// Where the user chooses a graphics preset and edits its options. Nothing takes effect before Apply; leaving with
// changes pending asks first. Its controls are made from an interface definition when it is first shown.
class GraphicsSettingsPanel : public engine::Component, public IOverlayPage {
  RECORD(GraphicsSettingsPanel);

 public:
  bool PendingChanges() const override;
  void RequirePendingChangesAction(std::function<void()> action) override;  // ignored while another waits
  void CloseUI() override;  // pending changes stay pending; an action that waits is dropped
  void UpdateUI();

  void OnApplyButtonPressed();
  void OnDiscardButtonPressed();
  void OnBackButtonPressed();

 protected:
  void OnWake() override;
  void OnEnable() override { UpdateUI(); }  // another graphics panel may have edited the working copy

 private:
  void CreateUI();
  GraphicsSettingsControl* CreateUIElement(const GraphicsSettingsInterfaceControl& definition);
  GraphicsSettingsControl* CreateToggle(const GraphicsSettingsInterfaceControlToggle& definition);
  template <class Control, class Value>
  Control* MakeControl(engine::Template& source, bool (GraphicsSettingsManager::*edit)(GraphicsOption, Value));
  void ShowValue(GraphicsSettingsControl& control);
  void ShowPrompt(bool offersBack);
  void Resolve();

  engine::Ref<engine::SceneObject> uiToShowOnClose_, settingsCard_, controlsContent_;
  GraphicsSettingsInterface settingsInterface_;
  std::shared_ptr<engine::Template> selectionControl_, toggleControl_, sliderControl_;
  engine::Ref<engine::CanvasGroup> discardButtonCanvasGroup_, applyButtonCanvasGroup_;
  engine::Ref<GraphicsSettingsPendingChangesPromptPanel> pendingPromptPanel_;

  engine::Ref<GraphicsSettingsManager> graphicsSettingsManager_;
  std::map<GraphicsOption, engine::Ref<GraphicsSettingsControl>> controlOptionsDictionary_;
  std::function<void()> onPendingChangesResolved_;
};

using VRGraphicsSettingsPanel = GraphicsSettingsPanel;

}  // namespace brindlow
