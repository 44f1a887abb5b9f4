/*
 * Runs the panel in which a comment for a ghost is typed, and places the one that shows the
 * message. Typing is mirrored into a text element, and Hide copies that text to the current ghost
 * and lets go of it. So the ghost has to be set before the panel is hidden, and both confirming
 * and cancelling end in Hide.
 */
#include "guides/ui/GuideSnapCommentManager.h"

#include "engine/data/Fields.h"
#include "engine/render/Camera.h"
#include "engine/ui/InputField.h"
#include "engine/ui/UiText.h"
#include "guides/model/StepTracker.h"
#include "guides/objects/GuidesGhost.h"
#include "ui/messages/ErrorPanelViewModel.h"

using namespace engine;

namespace brindlow {

COMPONENT(GuideSnapCommentManager, FIELD(panelObject_).Required(), FIELD(snapCommentText_).Required(),
          FIELD(snapCommentInputField_).Required(), FIELD(snapEventPanel_).Required(), METHOD(PlaceSnapMessage),
          METHOD(OnConfirmButtonPressed), METHOD(OnCancelButtonPressed))

void GuideSnapCommentManager::OnWake() {
  Instance = this;
  snapCommentInputField_->Changed.Add(this, [this](const std::string& text) { snapCommentText_->SetText(text); });
  // No ghost is set yet, so this only switches the panel off.
  Hide();
  HideSnapMessage();
  // StepTracker's Instance must exist by the time this wakes.
  StepTracker::Instance->OnUnloadStep.Add(this, &GuideSnapCommentManager::HideSnapMessage);
}

UiText* GuideSnapCommentManager::SnapCommentText() const {
  return snapCommentText_;
}

ErrorPanelViewModel* GuideSnapCommentManager::SnapEventPanel() const {
  return snapEventPanel_;
}

void GuideSnapCommentManager::SetCurrentGhost(GuidesGhost* ghost) {
  currentGhost_ = ghost;
}

void GuideSnapCommentManager::Show(const std::string& currentCommentText) {
  panelObject_->SetActive(true);
  snapCommentInputField_->SetText(currentCommentText);
  const SceneObject& head = Camera::Main()->Owner();
  // Placed once, in front of the head; it doesn't follow when the user looks elsewhere.
  panelObject_->SetPosition(head.Position() + head.Forward());
}

void GuideSnapCommentManager::PlaceSnapMessage() {
  constexpr float kAbove = 0.22f;
  const SceneObject& head = Camera::Main()->Owner();
  // The rise is along the head's own up direction, so it tilts with the view.
  snapEventPanel_->Owner().SetPosition(head.Position() + head.Forward() + head.Up() * kAbove);
}

void GuideSnapCommentManager::HideSnapMessage() {
  snapEventPanel_->Owner().SetActive(false);
}

void GuideSnapCommentManager::Hide() {
  // The exchange empties the reference, so hiding again can't write to the same ghost twice.
  if (GuidesGhost* ghost = std::exchange(currentGhost_, nullptr)) ghost->SetSnapCommentText(snapCommentText_->Text());
  panelObject_->SetActive(false);
}

void GuideSnapCommentManager::OnCancelButtonPressed() {
  // This must come before Hide: the cleared field empties the mirrored text, and Hide then gives
  // the ghost an empty comment.
  snapCommentInputField_->SetText("");
  Hide();
}

}  // namespace brindlow
