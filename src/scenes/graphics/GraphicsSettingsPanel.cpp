/*
 * Builds the graphics panel from its interface definition and keeps it in step with the settings
 * manager. Each control sends its edits to the manager's working copy, and UpdateUI then reads
 * every value back, so the controls hold no settings of their own. Applying comes back through the
 * manager's preset event. Leaving with pending changes goes through a prompt, whose apply and
 * discard answers both end in Resolve, which closes the panel and runs a waiting action.
 */
#include "scenes/graphics/GraphicsSettingsPanel.h"

#include "engine/core/Log.h"
#include "engine/data/Fields.h"
#include "scenes/graphics/GraphicsSettingsManager.h"
#include "scenes/graphics/GraphicsSettingsSelection.h"
#include "scenes/graphics/GraphicsSettingsSlider.h"
#include "scenes/graphics/GraphicsSettingsToggle.h"

using namespace engine;

namespace brindlow {

COMPONENT(GraphicsSettingsPanel, FIELD(uiToShowOnClose_), FIELD(settingsInterface_), FIELD(settingsCard_).Required(),
          FIELD(controlsContent_).Required(), FIELD(selectionControl_).Required(), FIELD(toggleControl_).Required(),
          FIELD(sliderControl_).Required(), FIELD(discardButtonCanvasGroup_).Required(),
          FIELD(applyButtonCanvasGroup_).Required(), FIELD(pendingPromptPanel_).Required(),
          METHOD(OnApplyButtonPressed), METHOD(OnDiscardButtonPressed), METHOD(OnBackButtonPressed))

using ControlType = GraphicsSettingsInterfaceControlTypeEnum;

void GraphicsSettingsPanel::OnWake() {
  graphicsSettingsManager_ = GraphicsSettingsManager::Instance;
  // Without a manager there are no controls and no pending changes, so Back simply closes the
  // panel.
  if (!graphicsSettingsManager_) return;
  graphicsSettingsManager_->OnGraphicsPresetChanged.Add(this, &GraphicsSettingsPanel::UpdateUI);
  CreateUI();
}

// Controls --------------------------------------------------------------------------------------

void GraphicsSettingsPanel::CreateUI() {
  if (settingsInterface_.GraphicsSettingsOptions.empty()) Log::Error("Settings Interface Missing");
  for (const auto& control : settingsInterface_.GraphicsSettingsOptions) CreateUIElement(*control);
}

// Makes a control from its template and binds it to the manager's method for its kind of value.
// The method's parameter type sets Value, which is bool for a toggle, int for a selection and
// float for a slider.
template <class Control, class Value>
Control* GraphicsSettingsPanel::MakeControl(Template& source,
                                            bool (GraphicsSettingsManager::*edit)(GraphicsOption, Value)) {
  auto* control = source.Make(controlsContent_)->Get<Control>();
  control->OnValueChanged.Add(this, [this, edit](GraphicsOption option, Value value) {
    (*graphicsSettingsManager_.*edit)(option, value);
    // One edit can affect more than its own control: it may turn the selected preset into Custom,
    // or choosing a preset may change every value. That is why all controls are refreshed and the
    // method's result isn't needed.
    UpdateUI();
  });
  return control;
}

GraphicsSettingsControl* GraphicsSettingsPanel::CreateUIElement(const GraphicsSettingsInterfaceControl& definition) {
  GraphicsSettingsControl* control = nullptr;
  switch (definition.ControlType()) {
    case ControlType::Selection:
      control =
          MakeControl<GraphicsSettingsSelection>(*selectionControl_, &GraphicsSettingsManager::OnSelectionValueChanged);
      break;
    case ControlType::Slider:
      control = MakeControl<GraphicsSettingsSlider>(*sliderControl_, &GraphicsSettingsManager::OnSliderValueChanged);
      break;
    case ControlType::Toggle:
      control = CreateToggle(static_cast<const GraphicsSettingsInterfaceControlToggle&>(definition));
      break;
    case ControlType::Unknown:
      Log::Error("Unknown Settings Interface Control Type Detected");
      return nullptr;
  }
  control->Owner().SetName(std::string(EnumText(definition.ControlOptionEnum)));
  // For a toggle, this runs after its sub-options have been created and added.
  control->SetUI(definition, graphicsSettingsManager_->PresetHelper());
  // Keyed by option, so a second definition of the same option would replace the first here, and
  // the first control would no longer be refreshed.
  controlOptionsDictionary_[definition.ControlOptionEnum] = control;
  return control;
}

GraphicsSettingsControl* GraphicsSettingsPanel::CreateToggle(const GraphicsSettingsInterfaceControlToggle& definition) {
  auto* toggle = MakeControl<GraphicsSettingsToggle>(*toggleControl_, &GraphicsSettingsManager::OnToggleValueChanged);
  // The sub-options for off are created before those for on. They go through CreateUIElement, so
  // they may be toggles with sub-options themselves; one of unknown type returns null and is left
  // out.
  for (const bool requiresOn : {false, true})
    for (const auto& option : requiresOn ? definition.OnSubOptions : definition.OffSubOptions)
      if (GraphicsSettingsControl* control = CreateUIElement(*option)) toggle->AddSubMenuControl(*control, requiresOn);
  return toggle;
}

void GraphicsSettingsPanel::UpdateUI() {
  for (const auto& [option, control] : controlOptionsDictionary_) ShowValue(*control);
  discardButtonCanvasGroup_->SetInteractable(PendingChanges());
  applyButtonCanvasGroup_->SetInteractable(PendingChanges());
}

void GraphicsSettingsPanel::ShowValue(GraphicsSettingsControl& control) {
  const GraphicsOption option = control.ControlOptionType();
  const auto value = graphicsSettingsManager_->GetValueFromPreset(option);
  // An option without a value in the preset leaves its control as it is.
  if (!value) return;
  if (auto* toggle = dynamic_cast<GraphicsSettingsToggle*>(&control)) {
    // std::get throws if the value has another type, so a definition must pair its kind of control
    // with a fitting option: bool here, int for a selection and float for a slider.
    toggle->SetToggleValue(std::get<bool>(*value));
  } else if (auto* selection = dynamic_cast<GraphicsSettingsSelection*>(&control)) {
    selection->SetSelectionValue(std::get<int>(*value));
  } else if (auto* slider = dynamic_cast<GraphicsSettingsSlider*>(&control)) {
    slider->SetSliderValue(std::get<float>(*value));
    slider->SetTextValue(graphicsSettingsManager_->GetSliderText(option));
  }
}

// Applying and leaving --------------------------------------------------------------------------

bool GraphicsSettingsPanel::PendingChanges() const {
  return graphicsSettingsManager_ && !graphicsSettingsManager_->CurrentSelectionMatchesInUse();
}

void GraphicsSettingsPanel::OnApplyButtonPressed() {
  // No UpdateUI is needed here, because applying raises OnGraphicsPresetChanged, to which the
  // panel is subscribed.
  graphicsSettingsManager_->ApplyCurrentConfiguration();
}

void GraphicsSettingsPanel::OnDiscardButtonPressed() {
  graphicsSettingsManager_->ResetToInUseConfiguration();
  // Resetting the working copy raises no event, so the controls are refreshed by hand.
  UpdateUI();
}

void GraphicsSettingsPanel::OnBackButtonPressed() {
  if (PendingChanges())
    ShowPrompt(true);
  else
    CloseUI();
}

void GraphicsSettingsPanel::RequirePendingChangesAction(std::function<void()> action) {
  // While one action waits for the user's answer, a further one is dropped, not queued.
  if (onPendingChangesResolved_) return;
  onPendingChangesResolved_ = std::move(action);
  ShowPrompt(false);
}

void GraphicsSettingsPanel::ShowPrompt(bool offersBack) {
  GraphicsSettingsPendingChangesPromptPanel::Actions actions;
  actions.onApply = [this] {
    OnApplyButtonPressed();
    Resolve();
  };
  actions.onDiscard = [this] {
    OnDiscardButtonPressed();
    Resolve();
  };
  // Without onBack, as when an action is waiting, the prompt gets only apply and discard.
  if (offersBack) actions.onBack = [this] { settingsCard_->SetActive(true); };
  settingsCard_->SetActive(false);
  pendingPromptPanel_->ShowPendingChanges(graphicsSettingsManager_->GetPendingPresetChanges(), std::move(actions));
}

void GraphicsSettingsPanel::Resolve() {
  // Taken out first, because CloseUI clears the member. The action runs last, when the panel is
  // already closed, and can itself ask for a new one.
  const std::function<void()> action = std::exchange(onPendingChangesResolved_, nullptr);
  CloseUI();
  if (action) action();
}

void GraphicsSettingsPanel::CloseUI() {
  // Closing by any other way than Resolve drops a waiting action without running it.
  onPendingChangesResolved_ = nullptr;
  pendingPromptPanel_->Hide();
  // The prompt may have hidden the card, so it is shown again for the next time the panel opens.
  settingsCard_->SetActive(true);
  Owner().SetActive(false);
  if (uiToShowOnClose_) uiToShowOnClose_->SetActive(true);
  OnClosed();
}

}  // namespace brindlow
