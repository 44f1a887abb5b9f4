/*
 * Turns the switching of menu cells into calls on the alignment manager, which does the aligning
 * itself. Waking puts the row and its toggle groups into the menu, and destruction takes the row
 * and the two groups of its own out again. Face mode is the centre: AutomaticAlignmentMode begins
 * and ends it, and in between the two surface modes choose what a click nominates, and the clear
 * and confirm handlers act on the nominations. A change of presenter or the unloading of the
 * layout ends alignment too.
 */
#include "layout/alignment/AlignmentUIManager.h"

#include <algorithm>

#include "engine/data/Fields.h"
#include "layout/alignment/AlignmentManager.h"
#include "layout/alignment/MenuRowLayoutAlignment.h"
#include "layout/editing/menu/InteractionMenuLayoutManager.h"
#include "layoutmodel/LayoutState.h"
#include "shell/SessionState.h"
#include "ui/menu/InteractionMenuToggle.h"

namespace brindlow {

COMPONENT(AlignmentUIManager, FIELD(alignmentManager_).Required(), FIELD(alignmentMenuRow_).Required(),
          FIELD(alignmentToggleGroup_), FIELD(faceModeToggles_), FIELD(lineUpToggles_),
          FIELD(faceModeSelectablesToManage_), FIELD(stepsCell_), FIELD(faceNominatePrimaryToggle_).Required(),
          FIELD(primaryTooltipMessage_), FIELD(secondaryTooltipMessage_), METHOD(ToggleAlignment),
          METHOD(AutomaticAlignmentMode), METHOD(AlignmentSurfaceMode), METHOD(AlignableSurfaceMode),
          METHOD(ClearAlignment), METHOD(ConfirmAlignment))

namespace {

constexpr int kRowPosition = 3;  // below Manipulate, Arrange and Measure
constexpr const char* kFaceModeKey = "AlignmentFaceMode";
constexpr const char* kLineUpKey = "AlignmentLineUp";

// Entries may be null, as the cells are references that can be left unset or outlive their
// objects.
void SwitchOff(const std::vector<engine::Ref<InteractionMenuToggle>>& toggles) {
  for (InteractionMenuToggle* toggle : toggles)
    if (toggle) toggle->SetToggleState(false, false);
}

}  // namespace

void AlignmentUIManager::OnWake() {
  InteractionMenuManager& menu = *InteractionMenuManager::Instance;
  menu.AddMenuRowAtPosition(alignmentMenuRow_, kRowPosition);
  // These tools join the group that the layout's other tools use, whereas the face mode and
  // line-up cells get groups of their own, so choosing between them does not switch the tool off.
  menu.AddToInteractionToggleGroup(InteractionMenuLayoutManager::Instance->LayoutActiveActionToggleGroupKey(),
                                   alignmentToggleGroup_);
  menu.AddToInteractionToggleGroup(kFaceModeKey, faceModeToggles_);
  menu.AddToInteractionToggleGroup(kLineUpKey, lineUpToggles_);
  ShowFaceModeCells(false);
  SessionState::Instance().PresenterChanged.Add(this, [this](bool) { DisableAlignment(); });
  LayoutState::Instance().Unloading.Add(this, &AlignmentUIManager::DisableAlignment);
}

// The menu manager may be gone before this object when a scene closes, hence the check of it and
// of each key before a group is removed.
void AlignmentUIManager::OnDestroy() {
  hint_.End();
  if (alignmentMenuRow_) alignmentMenuRow_->RemoveRow(true);
  InteractionMenuManager* menu = InteractionMenuManager::Instance;
  for (const char* key : {kFaceModeKey, kLineUpKey})
    if (menu && menu->HasInteractionToggleGroup(key)) menu->RemoveInteractionToggleGroup(key);
}

void AlignmentUIManager::ToggleAlignment(bool isOn) {
  if (!isOn) SwitchOff(alignmentToggleGroup_);
}

void AlignmentUIManager::DisableAlignment() {
  if (alignmentManager_) alignmentManager_->EndAlignment();
}

void AlignmentUIManager::AutomaticAlignmentMode(bool isOn) {
  if (!alignmentManager_) return;  // the scene is closing
  ShowFaceModeCells(isOn);
  // Alignment begins before the first nominating cell is switched on, so that step starts in an
  // active alignment with the target face as the first thing to pick.
  if (isOn) {
    alignmentManager_->BeginAlignment();
    return faceNominatePrimaryToggle_->SetToggleState(true, false);
  }
  // A confirmation still running is stopped first, because its completion would switch the primary
  // nominating cell on again after the mode was left.
  confirming_.Stop();
  SwitchOff(faceModeToggles_);
  // When the user goes from face mode to another tool of the row, that tool is already on and
  // LeaveFaceMode keeps the exclusive toggle. When no tool is on, the row is no longer in use and
  // EndAlignment releases the toggle as well.
  const bool isOtherToolChosen = std::ranges::any_of(
      alignmentToggleGroup_, [](const InteractionMenuToggle* tool) { return tool && tool->IsOn(); });
  isOtherToolChosen ? alignmentManager_->LeaveFaceMode() : alignmentManager_->EndAlignment();
}

void AlignmentUIManager::ShowFaceModeCells(bool areShown) {
  for (engine::SceneObject* cell : faceModeSelectablesToManage_)
    if (cell) cell->SetActive(areShown);
  if (stepsCell_) stepsCell_->SetActive(!areShown);
}

void AlignmentUIManager::AlignmentSurfaceMode(bool isOn) {
  if (!alignmentManager_) return;
  isOn ? alignmentManager_->ToggleNominateAlignmentSurface() : alignmentManager_->ToggleOffAlignmentSurfacesMode();
  ShowHint(isOn ? primaryTooltipMessage_ : nullptr);
}

void AlignmentUIManager::AlignableSurfaceMode(bool isOn) {
  if (!alignmentManager_) return;
  isOn ? alignmentManager_->ToggleNominateAlignableSurface() : alignmentManager_->ToggleOffAlignmentSurfacesMode();
  ShowHint(isOn ? secondaryTooltipMessage_ : nullptr);
}

// The hint shown before is ended first in either case, so an empty message just takes it away.
void AlignmentUIManager::ShowHint(const ControllerTooltipsManager::Message& message) {
  hint_.End();
  if (message) hint_.ShowHint(ControllerHandedness::Right, ControllerTooltipType::Trigger, message);
}

void AlignmentUIManager::ClearAlignment() {
  alignmentManager_->ClearAlignment();
}

void AlignmentUIManager::ConfirmAlignment() {
  // A second press while models are still being aligned is ignored, so one set of nominations is
  // not confirmed twice at once.
  if (confirming_.IsRunning()) return;
  // On completion the primary cell is switched on again, ready for the next target.
  confirming_ = StartRoutine(
      alignmentManager_->ConfirmAlignment([this] { faceNominatePrimaryToggle_->SetToggleState(true, false); }));
}

}  // namespace brindlow
