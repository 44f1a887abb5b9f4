/*
 * Runs the panel that lists a part's data: where it opens, what it says, and whether the mode for
 * picking parts is on. A pick opens it with a waiting notice, which a record, an error or the
 * state without a part later replaces. Each of these goes through ShowStatus, which first clears
 * what was listed before. Placement weighs the panel against the view, the menu and the other
 * panels. The mode follows a search toggle, which is kept in step with a cell of the menu.
 */
#include "inspection/metadata/MetaDataPanelViewModel.h"

#include <algorithm>

#include "engine/app/DesktopView.h"
#include "engine/data/Fields.h"
#include "engine/render/Camera.h"
#include "engine/render/IsPointInView.h"
#include "engine/ui/ScrollView.h"
#include "input/gestures/GestureHandler.h"
#include "input/gestures/GestureManager.h"
#include "inspection/metadata/MetaDataFilteringPanel.h"
#include "inspection/metadata/MetaDataManager.h"
#include "inspection/structure/ProductStructurePanel.h"
#include "shell/ApplicationManager.h"
#include "shell/ExperienceState.h"
#include "shell/SceneObjectExtensions.h"
#include "shell/SessionState.h"
#include "ui/menu/IMiscellaneousRow.h"
#include "ui/menu/InteractionMenuToggle.h"
#include "ui/panels/PanelPlacement.h"
#include "ui/panels/PanelsManager.h"
#include "ui/panels/PanelTransformManager.h"
#include "ui/space/BuriedCanvasHandler.h"

namespace brindlow {

COMPONENT(MetaDataPanelViewModel, BASE(BasePanelBehaviour), FIELD(nameText_).Required(),
          FIELD(noMetaDataMessage_).Required(), FIELD(notInInfoModeMessagePanel_).Required(),
          FIELD(metaDataFilteringButton_).Required(), FIELD(interactionMenuToggle_).Required(),
          FIELD(metaDataSearchToggle_).Required(), FIELD(list_).Required(), FIELD(categoryRowTemplate_).Required(),
          FIELD(itemRowTemplate_).Required(), FIELD(metaDataFilteringPanel_).Required(), METHOD(SetMetaDataEnabled),
          METHOD(OnFilteringButtonPressed))

namespace {

// Without a main camera the panel counts as near.
bool IsFarFromUser(const engine::SceneObject& panel) {
  constexpr float kReach = 7.5f;  // metres
  const engine::Camera* head = engine::Camera::Main();
  return head && glm::distance(head->Owner().Position(), panel.Position()) > kReach;
}

// The offset turns with the eyes. For eyes at (0, 1.6, 0) that are not rotated, the place is
// (0.61, 1.79, 1.14), about 1.31 from them.
engine::Vec3 RightOfView(const engine::SceneObject& eyes) {
  constexpr engine::Vec3 kFromEyes(0.61f, 0.19f, 1.14f);  // just before panels that open beside the view
  return eyes.Position() + eyes.Rotation() * kFromEyes;
}

// Whether neither the menu nor another panel would overlap it there, as the eyes see them.
bool IsRightOfViewFree(const BasePanelBehaviour& opening) {
  constexpr float kColumnX = -235, kColumnWidth = 152;  // of the menu, on its canvas; the rows fold up again
  const engine::Camera* head = engine::Camera::Main();
  // With no view to judge by, the panel is not moved from where it opens.
  if (!head) return false;
  const engine::Vec3 eyes = head->Owner().Position(), toPlace = RightOfView(head->Owner()) - eyes;
  // Brings the other thing along its line of sight to the distance of the place, and shrinks or
  // enlarges its width to match. A thing 0.4 wide at twice the distance has scale 0.5 and counts
  // as 0.2 wide; if the opening panel is 0.3 wide, the centres must be more than (0.3 + 0.2) / 2 =
  // 0.25 apart. Heights are not considered.
  const auto isClear = [&](const engine::Vec3& place, float width) {
    const engine::Vec3 toThing = place - eyes;
    const float scale = glm::length(toPlace) / glm::length(toThing);
    return glm::distance(toThing * scale, toPlace) > (opening.Width() + width * scale) / 2;
  };
  const InteractionMenuManager& menu = *InteractionMenuManager::Instance;
  const engine::SceneObject& canvas = *menu.CanvasTransform();
  // The column is given in canvas units, so its centre and its width are both converted to world
  // units before the test.
  if (menu.InteractionMenuActive() && !isClear(canvas.ToWorld({kColumnX, 0, 0}), kColumnWidth * canvas.WorldScale().x))
    return false;
  return std::ranges::all_of(PanelsManager::Instance->AllAvailablePanels(), [&](const BasePanelBehaviour* panel) {
    // The opening panel is left out, or it could be found in its own way.
    const bool isThere = panel != &opening && panel->IsShowing() && panel->FullPanelRectTransform();
    return !isThere || isClear(panel->Owner().Position(), panel->Width());
  });
}

bool IsTriggerTakenByTool() {
  const GestureManager* gestures = GestureManager::Instance;
  const GestureHandler* hand = gestures ? gestures->PrimaryControllerGestureHandler() : nullptr;
  // Also false when there is no gesture manager or no primary hand.
  return hand && hand->TriggerPressedHasSubscriptions();
}

}  // namespace

void MetaDataPanelViewModel::Initialise() {
  // A second run would subscribe to the menu's events twice.
  if (HasPanelInitialised()) return;
  Instance = this;
  IMetaDataPanel::Instance = this;
  InitialisePanel();
  SetSummonPanelAction([this] { FindPlace(); });
  interactionMenuToggle_->SetIsExternallyManaged(true);  // its row lists its cells anew also without a change of mode
  InteractionMenuManager& menu = *InteractionMenuManager::Instance;
  menu.MenuModeChanged.Add(this, &MetaDataPanelViewModel::OnMenuModeChanged);
  // The event tells only of later changes, so the current mode is applied by hand.
  OnMenuModeChanged(menu.InteractionMenuMode());
  // The cell drives the search toggle. The way back is in SetMetaDataEnabled, which sets the cell
  // quietly.
  interactionMenuToggle_->Changed.Add(metaDataSearchToggle_.Get(), &engine::Toggle::SetOn);
  ClearMetaData();
}

void MetaDataPanelViewModel::OnMenuModeChanged(InteractionMenuMode mode) {
  const bool isAvailable =
      mode != InteractionMenuMode::SingleUserGuides && mode != InteractionMenuMode::PanoramicImages;
  if (isAvailable != IsAvailable()) SetPanelIsAvailable(isAvailable);
  // Entering one of the two excluded modes ends the picking of parts, and leaving it does not
  // switch the picking on again.
  if (!isAvailable) metaDataSearchToggle_->SetOn(false);
  interactionMenuToggle_->SetSelectableActiveState(isAvailable);
}

void MetaDataPanelViewModel::OnUpdate() {
  const bool canPick = ApplicationManager::Instance().IsShowInfoMode() && !IsTriggerTakenByTool();
  // Once a record has been displayed the hint stays away, even while the next one loads, until
  // ShowNoPart resets the flag.
  notInInfoModeMessagePanel_->SetActive(!hasValidMetadataRequest_ && !canPick);
}

void MetaDataPanelViewModel::MinimisePanel() {
  BasePanelBehaviour::MinimisePanel();
  // MetaDataManager polls this flag and gives up a load whose panel was closed.
  wasClosed_ = true;
}

// What it shows -----------------------------------------------------------------------------------

// Also summons the menu, before placing the panel, so that neither hides the other.
void MetaDataPanelViewModel::ShowPanel(const std::string& name, MetaDataManager& manager) {
  InteractionMenuManager& menu = *InteractionMenuManager::Instance;
  if (!menu.Owner().IsActiveInHierarchy()) {
    menu.SetMenuActive(true, true);
    SceneObjectExtensions::EnsureActive(&Owner());
    PanelTransformManager::Instance->FollowMenu();
  }
  // A panel that shows but is out of reach, say 8 metres away, counts as not here, so it is opened
  // again.
  const bool isHere = IsShowing() && !IsFarFromUser(Owner());
  // In a layout "Add component" stands at the right of the view.
  const bool isOutOfPlace = isHere ? !engine::IsPointInView(Owner().Position())
                                   : !ExperienceState::Instance().IsLayoutOpen() && IsRightOfViewFree(*this);
  if (!isHere) ShowPanel();
  // A locked panel within reach stays put even when it is out of view. The lock does not hold back
  // one that has just been opened.
  if (isOutOfPlace && !(isHere && IsLocked())) BringIntoView();
  // Serves as the title if the record brings no name of its own.
  name_ = name;
  metaDataManager_ = &manager;
  ShowStatus("Downloading data...", "");
  // A flag left over from the last closing would make the manager drop the new load at its first
  // poll.
  wasClosed_ = false;
}

// Beside the menu, and beside the tree from which it may have been opened.
void MetaDataPanelViewModel::FindPlace() {
  if (!IsShowing()) return;  // also called when the panel closes
  ProductStructurePanel* tree = ProductStructurePanel::Instance;
  // The tree moves first, so that this panel can step aside for the place where the tree ends up.
  // A locked tree stays, and only this panel gives way.
  if (tree && tree->IsShowing() && !tree->IsLocked()) StepAsideForMenu(*tree);
  StepAsideForMenu(*this);
  if (tree) StepAsideFor(*this, *tree);
}

// At the right of the view: the next part that is picked is likely to be near the last one.
void MetaDataPanelViewModel::BringIntoView() {
  const engine::Camera* head = engine::Camera::Main();
  if (!head) return;
  const engine::SceneObject& eyes = head->Owner();
  // The order counts: position, then rotation, then the corrections that start from them. The
  // point to look at lies as far beyond the panel as the eyes are before it: with the eyes at z =
  // 0 and the panel at z = 1, it is at z = 2.
  BuriedCanvasHandler::PlacePanel(Owner(), [&] {
    Owner().SetPosition(RightOfView(eyes));
    // Else it turns to them only at the frame's end, or not at all while it is locked.
    Owner().LookAt(2.0f * Owner().Position() - eyes.Position());
    if (engine::DesktopView::IsInUse()) engine::DesktopView::KeepInside(Owner(), *FullPanelRectTransform());
    if (ProductStructurePanel* tree = ProductStructurePanel::Instance) StepAsideFor(*this, *tree);
  });
}

void MetaDataPanelViewModel::DisplayData(const ItemData& data) {
  const std::string& title = data.name.empty() ? name_ : data.name;
  // Must come before the rows are added and the button is shown, because it clears the rows and
  // hides the button.
  ShowStatus(title, data.categories.empty() ? "No Data Available for\n" + title : "");
  hasValidMetadataRequest_ = true;
  // Depends on the categories, not on their fields: the filter keeps categories whose fields are
  // all hidden, so the button remains for showing them again.
  metaDataFilteringButton_->SetActive(!data.categories.empty());
  engine::SceneObject& parent = list_->Content()->Owner();
  for (const ItemCategory& category : data.categories) {
    CategoryPanelViewModel& heading = rows_.AddCategory(*categoryRowTemplate_, parent);
    heading.SetCategoryName(category.name);
    // Tells the user why a heading has no rows beneath it.
    heading.EnableAllRowsHiddenMessage(category.items.empty());
    for (const ItemDataPair& field : category.items)
      rows_.AddField(*itemRowTemplate_, parent).SetData(field.name, field.item);
  }
  list_->SetVerticalPosition(1);
}

void MetaDataPanelViewModel::ShowError(const std::string& error) {
  ShowStatus(error, "");
}

void MetaDataPanelViewModel::ShowNoPart() {
  ShowStatus("No Part Selected", "Select a Part using the 'Info' mode to view associated MetaData");
  // Unlike an error, this state lets the hint about "Info" mode appear again.
  hasValidMetadataRequest_ = false;
}

void MetaDataPanelViewModel::ClearMetaData() {
  // The user's choices go too: a field that was hidden is listed when it is next met.
  metaDataFilteringPanel_->ClearFilteringDictionary();
  ShowNoPart();
}

// Hides the filter button, because filtering would show the rows of the previous part again.
void MetaDataPanelViewModel::ShowStatus(const std::string& title, const std::string& message) {
  rows_.Clear();
  // Closes the filter page without its callback, which would list the former record over this
  // status. As that callback itself leads back here through DisplayData, calling it would also
  // never end.
  metaDataFilteringPanel_->HidePanel();
  metaDataFilteringButton_->SetActive(false);
  nameText_->SetText(title);
  noMetaDataMessage_->SetText(message);
  noMetaDataMessage_->Owner().SetActive(!message.empty());
}

void MetaDataPanelViewModel::OnFilteringButtonPressed() {
  // On Done the manager filters the complete record anew, so fields that were switched on again
  // return without a download.
  metaDataFilteringPanel_->DisplayPanel([manager = metaDataManager_] {
    if (manager) manager->RefilterAndDisplayCurrentData();
  });
}

// "Info" mode -------------------------------------------------------------------------------------

void MetaDataPanelViewModel::SetMetaDataEnabled(bool isOn) {
  ApplicationManager::Instance().SetShowMetaDataMode(isOn);
  // They differ when the search toggle was changed by something other than the cell, for instance
  // by ToggleMetaDataOnPointer.
  if (interactionMenuToggle_->IsOn() != isOn) {
    // Set without an event, because the cell's event opens or closes the panel.
    interactionMenuToggle_->LinkedToggle()->SetOnQuietly(isOn);
    const std::string& group = interactionMenuToggle_->GroupKey();
    // The quiet change raises no event, so the cell's group is told explicitly.
    if (!group.empty()) InteractionMenuManager::Instance->OnGroupedTogglePressed(group, interactionMenuToggle_, isOn);
  }

  IMiscellaneousRow* row = IMiscellaneousRow::Instance;
  if (!row) return;
  // Removed in both cases, so switching on repeatedly leaves a single subscription and switching
  // off leaves none.
  row->PointerValueChanged.RemoveAll(this);
  if (!isOn) return;
  // For a follower, the pointer goes off when this mode comes on. The subscription below covers
  // the opposite case.
  if (SessionState::Instance().IsFollower()) row->SetPointerState(false);
  row->PointerValueChanged.Add(this, &MetaDataPanelViewModel::ToggleMetaDataOnPointer);
}

void MetaDataPanelViewModel::ToggleMetaDataOnPointer(bool isPointerOn) {
  // Switching the pointer off does not bring the mode back.
  if (isPointerOn) metaDataSearchToggle_->SetOn(false);
}

void MetaDataPanelViewModel::EstablishActionGroupLinking(const std::string& key) {
  InteractionMenuManager::Instance->AddToInteractionToggleGroup(key, interactionMenuToggle_.Get());
}

void MetaDataPanelViewModel::DisbandActionGroupLinking(const std::string& key) {
  // Takes the same key as EstablishActionGroupLinking, whose effect it undoes.
  InteractionMenuManager::Instance->RemoveFromInteractionToggleGroup(key, interactionMenuToggle_.Get());
}

}  // namespace brindlow
