/*
 * Switches the panel between its two pages, the listing of models and the tree of one model, and
 * lends both the same colour picker. Initialise subscribes to the events that drive it: models
 * that come and go change the listing, the menu mode and the presenter decide who is host, and the
 * preferences give the default colour. Both page switches close the picker first, so that an edit
 * ends before its row disappears. A picked outline colour shows locally at once, and goes to the
 * ProductStructureManager when the picker closes.
 */
#include "inspection/structure/ProductStructurePanel.h"

#include "engine/data/Fields.h"
#include "engine/data/Preferences.h"
#include "engine/ui/Toggle.h"
#include "engine/ui/UiImage.h"
#include "inspection/hiding/HideShowManager.h"
#include "inspection/metadata/MetaDataPanelViewModel.h"
#include "inspection/structure/ModelListingOverlay.h"
#include "inspection/structure/ProductStructureColorPicker.h"
#include "inspection/structure/ProductStructureManager.h"
#include "inspection/structure/ProductStructureOverlay.h"
#include "model/tree/AssemblyDictionary.h"
#include "shell/ApplicationManager.h"
#include "shell/ColorExtensions.h"
#include "shell/ExperienceState.h"
#include "shell/SessionState.h"
#include "ui/panels/PanelPlacement.h"
#include "web/PreferenceManager.h"

namespace brindlow {

using engine::Color;

// The code below uses the Required fields without testing them, apart from the picker in
// OnDisable. A field added without Required needs its own check.
COMPONENT(ProductStructurePanel, BASE(BasePanelBehaviour), FIELD(modelListingOverlay_).Required(),
          FIELD(productStructureOverlay_).Required(), FIELD(colorPicker_).Required(),
          FIELD(defaultColorPickerButton_).Required(), FIELD(defaultColorPickerImage_).Required(),
          FIELD(seeThroughToggle_).Required(), METHOD(ShowModelListing), METHOD(DefaultColorPickerPressed),
          METHOD(OnSeeThroughToggled))

namespace {
// Key of the user's own default colour, read as HTML colour text. It takes precedence over the
// site's colour.
constexpr std::string_view kStoredDefaultColour = "DefaultHighlightColor";
// The default when the preferences give no site colour.
constexpr Color kCyan{0, 1, 1, 1};
}  // namespace

// The guard keeps a second call, such as the one from OnStart after an earlier explicit one, from
// subscribing every handler twice.
void ProductStructurePanel::Initialise() {
  if (HasPanelInitialised()) return;
  if (!Instance) Instance = this;
  InitialisePanel();
  SetSummonPanelAction([this] {
    // The data opens in the same place only if the right of the view is taken. Then it just steps back, as panels do.
    constexpr float kSamePlace = 0.25f;
    StepAsideForMenu(*this);
    MetaDataPanelViewModel* data = MetaDataPanelViewModel::Instance;
    // Measured after StepAsideForMenu, so the distance counts from where this panel stands by
    // then. A locked data panel is left out.
    if (data && !data->IsLocked() && glm::distance(data->Owner().Position(), Owner().Position()) > kSamePlace)
      StepAsideFor(*data, *this);
  });
  productStructureOverlay_->Initialise(*this);
  modelListingOverlay_->Initialise(*this);
  // Stays unavailable until OnMenuModeChanged reports a mode that offers the panel.
  SetPanelIsAvailable(false);

  PreferenceManager::Instance().OnPreferencesChanged.Add(this, &ProductStructurePanel::OnPreferenceManagerChanged);
  // Called directly as well, to take in preferences that were there before the subscription.
  OnPreferenceManagerChanged();
  InteractionMenuManager::Instance->MenuModeChanged.Add(this, &ProductStructurePanel::OnMenuModeChanged);
  // The event's flag is ignored, because UpdateHostState asks the SessionState itself and combines
  // the answer with the menu mode.
  SessionState::Instance().PresenterChanged.Add(this, [this](bool) { UpdateHostState(); });
  AssemblyDictionary::Added.Add(this, &ProductStructurePanel::AddModelButton);
  AssemblyDictionary::Removed.Add(this, &ProductStructurePanel::RemoveModelButton);
  AssemblyDictionary::Cleared.Add(this, [this] { ClearPanel(true); });
  HideShowManager::Changed.Add(this, &ProductStructurePanel::ShowHideMode);
}

void ProductStructurePanel::OnDisable() {
  if (colorPicker_) CloseColourPicker();
}

// Pages -------------------------------------------------------------------------------------------

void ProductStructurePanel::ShowModelListing() {
  CloseColourPicker();
  productStructureOverlay_->Owner().SetActive(false);
  modelListingOverlay_->Owner().SetActive(true);
}

// The tree gets its model before its page is switched on, so the page does not come up with the
// previous one.
void ProductStructurePanel::ShowInfoForAssembly(CADAssembly& assembly) {
  CloseColourPicker();
  modelListingOverlay_->Owner().SetActive(false);
  productStructureOverlay_->ShowInfoForAssembly(assembly);
  productStructureOverlay_->Owner().SetActive(true);
}

void ProductStructurePanel::EnsureNodeIsVisible(CADNode& node) {
  productStructureOverlay_->EnsureNodeIsVisible(node);
}

// Exactly one model outside a layout opens as a tree. None, several, or even a single one within a
// layout lead to the listing.
void ProductStructurePanel::ResetPanel() {
  productStructureOverlay_->ClearPanel();
  const AssemblyDictionary* dictionary = AssemblyDictionary::Instance;
  if (dictionary && !ExperienceState::Instance().IsLayoutOpen())
    if (const auto assemblies = dictionary->Assemblies(); assemblies.size() == 1)
      return ShowInfoForAssembly(*assemblies.front());
  ShowModelListing();
}

// Without the flag the listing keeps its entries and only the tree is emptied. The open page does
// not change either way.
void ProductStructurePanel::ClearPanel(bool forceClearModels) {
  CloseColourPicker();
  if (forceClearModels) modelListingOverlay_->RemoveAllEntries();
  productStructureOverlay_->ClearPanel();
}

void ProductStructurePanel::AddModelButton(CADAssembly& assembly) {
  modelListingOverlay_->AddCADAssemblyEntry(assembly);
  // Counted after the entry is added: a count of 1 resets the panel, while a model that brings it
  // to 2 leaves the user on the open page.
  if (modelListingOverlay_->ModelButtonsCount() == 1) ResetPanel();
}

void ProductStructurePanel::RemoveModelButton(CADAssembly& assembly) {
  modelListingOverlay_->RemoveCADAssemblyEntry(assembly);
  // Removing a model that is not in the tree must not take the user away from the page. If it is
  // the one shown, the tree is emptied, as it would otherwise go on listing a model that the
  // dictionary has dropped.
  if (productStructureOverlay_->CurrentAssembly() != &assembly) return;
  productStructureOverlay_->ClearPanel();
  ShowModelListing();
}

// Who may do what ---------------------------------------------------------------------------------

void ProductStructurePanel::OnMenuModeChanged(InteractionMenuMode mode) {
  using enum InteractionMenuMode;
  // Must be set before UpdateHostState, which reads it.
  isInCollaboration_ = IsInSession(mode);
  SetPanelIsAvailable(isInCollaboration_ || mode == SingleUserVisualisation || mode == SingleUserExperience ||
                      mode == SingleUserLayouts);
  UpdateHostState();
}

void ProductStructurePanel::UpdateHostState() {
  // A user alone is host; in a session only the presenter is. This is set before the picker
  // closes, so that somebody who has just lost the role no longer shares a colour from the closing
  // picker, and before the pages refresh, since their rows read HostState.
  isHost_ = !isInCollaboration_ || SessionState::Instance().IsPresenter();
  defaultColorPickerButton_->SetActive(isHost_);
  CloseColourPicker();
  productStructureOverlay_->Refresh();
  modelListingOverlay_->Refresh();
}

void ProductStructurePanel::OnSeeThroughToggled(bool isOn) {
  if (HideShowManager::Instance) HideShowManager::Instance->SetHideMode(isOn);
}

void ProductStructurePanel::ShowHideMode() {
  // Set quietly, because an event from the toggle would run OnSeeThroughToggled and set the mode
  // again in the middle of its own change.
  seeThroughToggle_->SetOnQuietly(HideShowManager::Instance && HideShowManager::Instance->IsTransparent());
}

// Outlines and their colours ----------------------------------------------------------------------

void ProductStructurePanel::SetOutlined(CADNode& node, bool isOn) {
  node.SetOutlineEffectActive(isOn);
  if (ProductStructureManager::Instance) ProductStructureManager::Instance->NetworkOutlineStateChange(node, isOn);
}

void ProductStructurePanel::EditOutlineColour(OutlineEdit edit, const engine::SceneObject& row) {
  // Runs for each change of colour. The nodes are held as references and tested each time, because
  // a model can go while the picker is open.
  const auto preview = [nodes = edit.nodes, switchesOn = edit.switchesOn](Color colour) mutable {
    for (CADNode* node : nodes) {
      if (node) node->SetOutlineEffectColor(colour, true);
      if (node && switchesOn) SetOutlined(*node, true);
    }
    // The outlines are switched on, and shared, with the first change only. For three nodes and
    // ten changes that makes 30 colour settings but 3 calls of SetOutlined. Without a change
    // nothing is outlined.
    switchesOn = false;
  };
  // Ignores how the picker was closed, so a changed outline colour is shared even if a page switch
  // ends the edit.
  const auto share = [this, nodes = edit.nodes](bool) {
    if (!isHost_ || !colorPicker_->ColorChanged() || !ProductStructureManager::Instance) return;
    for (const CADNode* node : nodes)
      if (node) ProductStructureManager::Instance->NetworkOutlineColourChange(*node, colorPicker_->CurrentColor());
  };
  colorPicker_->ShowColorPicker(
      {.beside = &row, .initial = edit.initial, .onValueChanged = preview, .onClosed = share});
}

void ProductStructurePanel::CloseColourPicker() {
  // False means that the user did not press the close button. HideDefaultColorPicker then drops an
  // edit of the default colour.
  colorPicker_->CloseColorPicker(false);
}

void ProductStructurePanel::DefaultColorPickerPressed() {
  colorPicker_->ShowColorPicker({.beside = defaultColorPickerButton_,
                                 .initial = ApplicationManager::Instance().DefaultHighlightColor(),
                                 .isForDefaultColour = true,
                                 .onClosed = std::bind_front(&ProductStructurePanel::HideDefaultColorPicker, this)});
}

void ProductStructurePanel::HideDefaultColorPicker(bool panelCloseButtonPressed) {
  // A new default is kept only if the host confirms it with the close button and has changed it.
  // The image is redrawn in any case, from the colour that is in force.
  if (panelCloseButtonPressed && isHost_ && colorPicker_->ColorChanged())
    ApplicationManager::Instance().SetDefaultHighlightColor(colorPicker_->CurrentColor(), true);
  ShowDefaultColour();
}

void ProductStructurePanel::OnPreferenceManagerChanged() {
  const Color siteColour = PreferenceManager::Instance().DefaultHighlightColour().value_or(kCyan);
  colorPicker_->SetServerDefaultColor(siteColour);
  const engine::Preferences& stored = engine::Preferences::Instance();
  // The user's stored colour comes first, then the site's, then cyan. Stored text that gives no
  // colour leaves the present default as it is.
  const std::optional<Color> chosen =
      stored.Has(kStoredDefaultColour) ? ColorExtensions::FromHtml(stored.GetText(kStoredDefaultColour)) : siteColour;
  if (chosen) ApplicationManager::Instance().SetDefaultHighlightColor(*chosen, false);
  ShowDefaultColour();
}

void ProductStructurePanel::ShowDefaultColour() {
  defaultColorPickerImage_->SetColor(ApplicationManager::Instance().DefaultHighlightColor());
}

}  // namespace brindlow
