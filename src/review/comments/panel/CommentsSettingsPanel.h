/*
 * Declares an overlay whose controls edit settings that CommentsManager holds, so the panel itself
 * keeps just references to its controls and a start-up flag. The value-changed handlers pass a
 * change on to those settings and to the labels in the world.
 */
#pragma once

#include "engine/core/SceneObject.h"
#include "engine/data/Record.h"
#include "review/comments/PlacedCommentsVisibility.h"

namespace engine {
class CanvasGroup;
class Slider;
class Toggle;
}  // namespace engine

namespace brindlow {

// Lies over the comments panel and sets which labels show, when, and how large.
class CommentsSettingsPanel : public engine::Component {
  RECORD(CommentsSettingsPanel);

 public:
  void SetPanelIsShowing(bool isShowing);
  void OnBackButtonPressed() { SetPanelIsShowing(false); }
  void OnPlacedCommentsScaleSliderValueChanged(float value);
  void OnPlacedCommentsVisibilityToggleValueChanged(bool isOn);
  void OnShowAttachedCommentsToggleValueChanged(bool isOn);
  void OnShowStickyNoteCommentsToggleValueChanged(bool isOn);

 protected:
  // SetPanelIsShowing calls Initialise too, so the order of waking and showing does not matter.
  void OnWake() override { Initialise(); }

 private:
  void Initialise();
  PlacedCommentsVisibility GetPlacedCommentsVisibilityStateFromCurrentToggle() const;
  void EnsureCorrectVisibilityToggleFromState(PlacedCommentsVisibility visibility);
  void UpdatePlacedCommentsVisibility();
  void UpdateUIAvailability();

  engine::Ref<engine::Toggle> visibilityToggleNotVisible_, visibilityToggleVisibleOnHover_,
      visibilityToggleFullyVisible_;
  engine::Ref<engine::Toggle> showAttachedCommentsToggle_, showStickyNoteCommentsToggle_;
  engine::Ref<engine::CanvasGroup> showTogglesCanvasGroup_, sliderCanvasGroup_;
  engine::Ref<engine::Slider> placedCommentsSizeSlider_;
  // Set by the first Initialise and not cleared again, so the controls are filled from the
  // settings once.
  bool hasInitialised_ = false;
};

}  // namespace brindlow
