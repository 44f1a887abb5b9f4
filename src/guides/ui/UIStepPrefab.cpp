/*
 * Shows a step's number, text and failure flag, and goes to the step on a click. Initialise stores
 * the id and number that UpdateStep and the click read, so it has to run first.
 */
#include "guides/ui/UIStepPrefab.h"

#include "engine/data/Fields.h"
#include "engine/ui/Button.h"
#include "engine/ui/UiText.h"
#include "guides/model/DifficultyManager.h"
#include "guides/model/GuideDataManager.h"
#include "guides/model/GuidesManager.h"
#include "guides/model/playback/AutoPlaybackManager.h"
#include "guides/model/StepTracker.h"
#include "guides/ui/GuideEndPanel.h"
#include "guides/ui/GuidesUI.h"
#include "guides/ui/StepPanel.h"

using namespace engine;

namespace brindlow {

COMPONENT(UIStepPrefab, FIELD(stepNumber_).Required(), FIELD(stepDesc_).Required(), FIELD(errorFlag_).Required())

void UIStepPrefab::Initialise(Guid stepId, int stepNumber) {
  stepId_ = stepId;
  number_ = stepNumber;
  stepNumber_->SetText(std::to_string(stepNumber));
  UpdateStep();
  Button& button = *Owner().Get<Button>();
  // Without this, a second Initialise would leave two handlers, and one click would go to the step
  // twice.
  button.Clicked.RemoveAll(this);
  button.Clicked.Add(this, [this] { GoToStep(stepId_); });
  // Reads the playback state at this moment only; UpdateStep doesn't refresh it.
  button.SetInteractable(!AutoPlaybackManager::IsOn());
}

void UIStepPrefab::UpdateStep() {
  const GuidesManager& session = *GuidesManager::Instance;
  // On level 4 a user who isn't the author sees just "Step 3" for number 3.
  const bool hidesText = DifficultyManager::Instance->IsLevel4() && !session.IsAuthorMode();
  stepDesc_->SetText(hidesText ? fmt::format("Step {}", number_) : session.DataManager().GetStepDescription(stepId_));
}

bool UIStepPrefab::IsStepFailed() const {
  return errorFlag_->IsActive();
}

void UIStepPrefab::StepIsFailed(bool failed) {
  errorFlag_->SetActive(failed);
}

void UIStepPrefab::GoToStep(Guid stepId) {
  StepTracker::Instance->GoToStep(stepId);
  GuidesUI::StepPanel()->SetStepPanelActive(true);
  // The end panel may still be open if the guide was already completed.
  GuidesUI::GuideEndPanel()->SetGuideCompletePanelActive(false);
}

}  // namespace brindlow
