/*
 * Drives two small displays. The circular one has two states, a filled ring or a spinner, and each
 * show method switches one image on and the other off, so the spinner's active flag is what
 * OnUpdate goes by. The bar leaves its movement to ProgressMotion, which it advances every frame.
 */
#include "ui/messages/ProgressDisplays.h"

#include "engine/core/Clock.h"
#include "engine/data/Fields.h"
#include "engine/ui/UiImage.h"
#include "engine/ui/UiText.h"

using namespace engine;

namespace brindlow {

COMPONENT(CircularProgressDisplay, FIELD(text_).Required(), FIELD(progressFill01Image_).Required(),
          FIELD(indeterminateSpinner_).Required(), FIELD(rotationSpeed_))
COMPONENT(ProgressBarDisplay, FIELD(progressBar_).Required(), FIELD(indeterminateIndicator_), METHOD(SetProgress))

void CircularProgressDisplay::OnWake() {
  ShowProgressIndeterminate("");
}

void CircularProgressDisplay::ShowProgress01(float value, const std::string& message) {
  Owner().SetActive(true);
  SetMessage(message);
  progressFill01Image_->Owner().SetActive(true);
  progressFill01Image_->SetFillAmount(value);
  indeterminateSpinner_->Owner().SetActive(false);
}

void CircularProgressDisplay::ShowProgressIndeterminate(const std::string& message) {
  Owner().SetActive(true);
  SetMessage(message);
  indeterminateSpinner_->Owner().SetLocalRotation(kNoRotation);
  indeterminateSpinner_->Owner().SetActive(true);
  progressFill01Image_->Owner().SetActive(false);
}

void CircularProgressDisplay::SetMessage(const std::string& message) {
  text_->SetText(message);
  // An empty message switches the text object off, and the next one that isn't empty brings it
  // back.
  text_->Owner().SetActive(!message.empty());
}

void CircularProgressDisplay::Hide() {
  Owner().SetActive(false);
  indeterminateSpinner_->Owner().SetActive(false);
  progressFill01Image_->Owner().SetActive(false);
}

void CircularProgressDisplay::OnUpdate() {
  SceneObject& spinner = indeterminateSpinner_->Owner();
  if (!spinner.IsActive()) return;
  Vec3 angles = spinner.LocalAngles();
  // Scaled by the frame's time, so the speed doesn't depend on the frame rate: at 5 degrees a
  // second a step of 0.02 s turns it by 0.1 degrees.
  angles.z -= rotationSpeed_ * Clock::Step();
  spinner.SetLocalAngles(angles);
}

void ProgressBarDisplay::SetProgress(float progress) {
  // Advance sets the fill anew each frame, so the value must be stored too; with a stored 0 the
  // next update would empty the bar.
  motion_.progress = progress;
  progressBar_->SetFillAmount(progress);
}

void ProgressBarDisplay::OnUpdate() {
  motion_.Advance(*progressBar_, indeterminateIndicator_);
}

}  // namespace brindlow
