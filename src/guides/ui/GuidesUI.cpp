#include "guides/ui/GuidesUI.h"

#include "engine/data/Fields.h"
#include "engine/math/Math.h"
#include "engine/render/Camera.h"
#include "engine/ui/Canvas.h"
#include "guides/author/media/MediaPanel.h"
#include "guides/author/menu/AuthorMenuManager.h"
#include "guides/author/settings/SettingsPanel.h"
#include "guides/hands/TooltipHandler.h"
#include "guides/model/StepTracker.h"
#include "guides/objects/TetherSphere.h"
#include "guides/ui/comments/GuidesCommentsPanel.h"
#include "guides/ui/GuideEndPanel.h"
#include "guides/ui/GuidesAnimationInterfacePanel.h"
#include "guides/ui/GuideStartPanel.h"
#include "guides/ui/OutlinePanelViewModel.h"
#include "guides/ui/QuitGuidePanel.h"
#include "guides/ui/StepPanel.h"
#include "ui/menu/InteractionMenuManager.h"

using namespace engine;

namespace brindlow {

FIELDS(GuidesUI, FIELD(guidesCanvasGroup_).Required(), FIELD(stepPanel_).Required(), FIELD(outlinePanelVM_).Required(),
       FIELD(startPanel_).Required(), FIELD(endPanel_).Required(), FIELD(quitPanel_).Required(),
       FIELD(animationInterfacePanel_).Required(), FIELD(commentsPanel_), FIELD(labelsPanel_))

StepPanel* GuidesUI::StepPanel() {
  return Instance ? Instance->stepPanel_.Get() : nullptr;
}
OutlinePanelViewModel* GuidesUI::OutlinePanel() {
  return Instance ? Instance->outlinePanelVM_.Get() : nullptr;
}
GuideStartPanel* GuidesUI::GuideStartPanel() {
  return Instance ? Instance->startPanel_.Get() : nullptr;
}
GuideEndPanel* GuidesUI::GuideEndPanel() {
  return Instance ? Instance->endPanel_.Get() : nullptr;
}
QuitGuidePanel* GuidesUI::QuitPanel() {
  return Instance ? Instance->quitPanel_.Get() : nullptr;
}
GuidesAnimationInterfacePanel* GuidesUI::AnimInterfacePanel() {
  return Instance ? Instance->animationInterfacePanel_.Get() : nullptr;
}
MediaPanel* GuidesUI::MediaPanel() {
  return brindlow::MediaPanel::Instance;
}
GuidesCommentsPanel* GuidesUI::CommentsPanel() {
  return Instance ? Instance->commentsPanel_.Get() : nullptr;
}
GuidesBasePanel* GuidesUI::LabelsPanel() {
  return Instance ? Instance->labelsPanel_.Get() : nullptr;
}
SettingsPanel* GuidesUI::SettingsPanel() {
  return brindlow::SettingsPanel::Instance;
}

void GuidesUI::OnWake() {
  if (!Instance) Instance = this;
}

// This menu mode also hides the menu and the layout's panel for adding components.
void GuidesUI::OnStart() {
  if (InteractionMenuManager* menu = InteractionMenuManager::Instance)
    menu->SetInteractionMenuMode(InteractionMenuMode::SingleUserGuides);
  if (!hasInitialised_) guidesCanvasGroup_->Owner().SetActive(false);
}

void GuidesUI::Initialise() {
  hasInitialised_ = true;
  ShowGuideStartPanel();
}

void GuidesUI::ShowGuideStartPanel() {
  StepTracker::Instance->Reset();
  TooltipHandler::HideTooltip();
  AuthorMenuManager::Instance->SetAuthorMenuActive(false);
  TetherSphere::Instance->SetTetherSphereActiveState(false);
  outlinePanelVM_->RefreshOutlinePanel();
  outlinePanelVM_->SetOutlinePanelActive(false);
  stepPanel_->SetStepPanelActive(false);
  endPanel_->SetGuideCompletePanelActive(false);
  startPanel_->SetStartPanelActive(true);
  startPanel_->HideProgressPanel();
  stepPanel_->SetNextStepButtonFunction([] { StepTracker::Instance->NextStep(); }, "Next Step", true);
  guidesCanvasGroup_->Owner().SetActive(true);
}

void GuidesUI::PlacePopUp(SceneObject& panel, std::function<void()> close) {
  constexpr float kRoom = 0.6f;  // metres between two panels side by side
  const Vec3 eyes = Camera::Main()->Owner().Position(), place = PanelSpawnPosition();
  std::erase_if(popUps_, [&](const PopUp& known) {
    return !known.panel || !known.panel->IsActive() || known.panel.Get() == &panel;
  });
  for (const PopUp& other : std::vector(popUps_)) {
    const Vec3 aside = Normalized(other.panel->Position() - eyes) - Normalized(place - eyes);
    if (glm::length(aside) * glm::distance(place, eyes) < kRoom) other.close();
  }
  popUps_.push_back({&panel, std::move(close)});
  panel.SetPosition(place);
}

void GuidesUI::StartGuide() {
  outlinePanelVM_->SetOutlinePanelActive(false);
  startPanel_->SetStartPanelActive(false);
  endPanel_->SetGuideCompletePanelActive(false);
  stepPanel_->SetStepPanelActive(true);
  outlinePanelVM_->InitialiseOnGuideStart();
}

void GuidesUI::ShowGuideCompletePanel() {
  TooltipHandler::HideTooltip();
  StepTracker::Instance->OnUnloadStep();
  TetherSphere::Instance->SetTetherSphereActiveState(false);
  stepPanel_->SetStepPanelActive(false);
  startPanel_->SetStartPanelActive(false);
  endPanel_->SetGuideCompletePanelActive(true);
}

}  // namespace brindlow
