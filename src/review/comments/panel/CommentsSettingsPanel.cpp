/*
 * Turns the settings controls into stored comment settings and applies them to the labels in the
 * world. The settings sit behind static accessors of CommentsManager: the panel reads them once to
 * set its controls, and its handlers write them afterwards. A change of visibility or kind is
 * stored first and then pushed to the labels, because the push reads the stored values back.
 */
#include "review/comments/panel/CommentsSettingsPanel.h"

#include "engine/data/Fields.h"
#include "engine/ui/Canvas.h"
#include "engine/ui/Slider.h"
#include "engine/ui/Toggle.h"
#include "review/comments/CommentsManager.h"
#include "review/comments/placed/BasePlacedComment.h"

using namespace engine;

namespace brindlow {

COMPONENT(CommentsSettingsPanel, FIELD(visibilityToggleNotVisible_).Required(),
          FIELD(visibilityToggleVisibleOnHover_).Required(), FIELD(visibilityToggleFullyVisible_).Required(),
          FIELD(showTogglesCanvasGroup_).Required(), FIELD(showAttachedCommentsToggle_).Required(),
          FIELD(showStickyNoteCommentsToggle_).Required(), FIELD(sliderCanvasGroup_).Required(),
          FIELD(placedCommentsSizeSlider_).Required(), METHOD(OnBackButtonPressed),
          METHOD(OnPlacedCommentsScaleSliderValueChanged), METHOD(OnPlacedCommentsVisibilityToggleValueChanged),
          METHOD(OnShowAttachedCommentsToggleValueChanged), METHOD(OnShowStickyNoteCommentsToggleValueChanged))

namespace {

using Manager = CommentsManager;

// Empty while there is no manager, so the loops below do nothing, yet the settings can still be
// stored.
std::vector<BasePlacedComment*> AllLabels() {
  return Manager::Instance ? Manager::Instance->GetAllCommentsInWorld() : std::vector<BasePlacedComment*>();
}

}  // namespace

// The body runs once, whether waking or the first SetPanelIsShowing comes first. The quiet setters
// fill in the stored values without setting off the handlers below, which would write them back.
void CommentsSettingsPanel::Initialise() {
  if (std::exchange(hasInitialised_, true)) return;
  placedCommentsSizeSlider_->SetValueQuietly(Manager::PlacedCommentsScale());
  showAttachedCommentsToggle_->SetOnQuietly(Manager::ShowAttachedCommentsSetting());
  showStickyNoteCommentsToggle_->SetOnQuietly(Manager::ShowStickyNoteCommentsSetting());
  EnsureCorrectVisibilityToggleFromState(Manager::PlacedCommentsVisibilitySetting());
  UpdateUIAvailability();
}

void CommentsSettingsPanel::SetPanelIsShowing(bool isShowing) {
  Initialise();
  Owner().SetActive(isShowing);
}

// The stored scale is what a label created later takes up in its own Initialise.
void CommentsSettingsPanel::OnPlacedCommentsScaleSliderValueChanged(float value) {
  for (BasePlacedComment* label : AllLabels()) label->SetCanvasScale(value);
  Manager::SetPlacedCommentsScale(
      std::clamp(value, Manager::MINIMUM_PLACED_COMMENTS_SCALE, Manager::MAXIMUM_PLACED_COMMENTS_SCALE));
}

void CommentsSettingsPanel::OnPlacedCommentsVisibilityToggleValueChanged(bool isOn) {
  // Only a toggle that is switched on stores a choice; the one it replaces reports off and must
  // not store anything.
  if (isOn) {
    Manager::SetPlacedCommentsVisibilitySetting(GetPlacedCommentsVisibilityStateFromCurrentToggle());
    UpdatePlacedCommentsVisibility();
  }
  UpdateUIAvailability();
}

void CommentsSettingsPanel::OnShowAttachedCommentsToggleValueChanged(bool isOn) {
  Manager::SetShowAttachedCommentsSetting(isOn);
  UpdatePlacedCommentsVisibility();
}

void CommentsSettingsPanel::OnShowStickyNoteCommentsToggleValueChanged(bool isOn) {
  Manager::SetShowStickyNoteCommentsSetting(isOn);
  UpdatePlacedCommentsVisibility();
}

PlacedCommentsVisibility CommentsSettingsPanel::GetPlacedCommentsVisibilityStateFromCurrentToggle() const {
  using enum PlacedCommentsVisibility;
  // The fully visible toggle is not asked: with the other two off, the result is FullyVisible.
  if (visibilityToggleNotVisible_->IsOn()) return NotVisible;
  return visibilityToggleVisibleOnHover_->IsOn() ? VisibleOnHover : FullyVisible;
}

void CommentsSettingsPanel::EnsureCorrectVisibilityToggleFromState(PlacedCommentsVisibility visibility) {
  using enum PlacedCommentsVisibility;
  visibilityToggleNotVisible_->SetOnQuietly(visibility == NotVisible);
  visibilityToggleVisibleOnHover_->SetOnQuietly(visibility == VisibleOnHover);
  visibilityToggleFullyVisible_->SetOnQuietly(visibility == FullyVisible);
}

// Each label answers for its own kind, so one pass can show some labels and hide others. A label
// without a linked comment overrides both arguments and stays fully visible.
void CommentsSettingsPanel::UpdatePlacedCommentsVisibility() {
  const PlacedCommentsVisibility visibility = Manager::PlacedCommentsVisibilitySetting();
  for (BasePlacedComment* label : AllLabels()) label->SetCommentVisibility(visibility, label->IsKindShown());
}

// Under NotVisible the kind and size controls would change nothing on the labels of stored
// comments, so both groups are locked and dimmed.
void CommentsSettingsPanel::UpdateUIAvailability() {
  const bool isAvailable = Manager::PlacedCommentsVisibilitySetting() != PlacedCommentsVisibility::NotVisible;
  for (CanvasGroup* group : {showTogglesCanvasGroup_.Get(), sliderCanvasGroup_.Get()}) {
    group->SetInteractable(isAvailable);
    group->SetAlpha(isAvailable ? 1 : 0.3f);
  }
}

}  // namespace brindlow
