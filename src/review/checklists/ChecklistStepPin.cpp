#include "review/checklists/ChecklistStepPin.h"

#include "engine/core/Log.h"
#include "engine/data/Fields.h"
#include "engine/math/IsFinite.h"
#include "engine/render/Material.h"
#include "input/locomotion/NavigationBehaviour.h"
#include "input/LookAtCamera.h"
#include "layout/editing/StoredPlaces.h"
#include "review/checklists/ChecklistsManager.h"
#include "scenes/minimap/MinimapElement.h"
#include "shell/StringExtensions.h"

using namespace engine;

namespace brindlow {

COMPONENT(ChecklistStepPin, FIELD(pinCanvas_).Required(), FIELD(stepSummaryText_).Required(),
          FIELD(stepNumberText_).Required(), FIELD(statusColorImage_).Required(), FIELD(statusIconImage_).Required(),
          FIELD(pinRenderer_).Required(), FIELD(lookAtCamera_).Required(), FIELD(delayTime_))

// Files and peers may write NaN or INF.
static Vec3 FiniteVector(const std::string& text) {
  const Vec3 vector = StringExtensions::ToVector3(text);
  return engine::IsFinite(vector) ? vector : Vec3(0);
}

void ChecklistStepPin::SetLinkedStep(Checklist::Step step) {
  linkedStep_ = std::move(step);
  Owner().SetPosition(StoredPlaces::ToWorld(FiniteVector(linkedStep_->PinPosition)));
  Owner().SetAngles(FiniteVector(linkedStep_->PinRotation));
  SetCanvasElements();
  auto* icon = Owner().GetBelow<MinimapElement>(engine::Reach::InactiveToo);
  if (!icon) return;
  icon->SetElementTooltip("Checklist Pin", linkedStep_->GetStepNumberText());
  icon->SetOnSelectedAction([pin = Ref(this)] {
    if (pin) pin->TeleportToPin();
  });
}

void ChecklistStepPin::SetMaterial(const std::shared_ptr<Material>& material) {
  pinRenderer_->SetSharedMaterial(material);
  if (auto* icon = Owner().GetBelow<MinimapElement>(engine::Reach::InactiveToo))
    icon->SetElementColor(material->MainColor());
}

void ChecklistStepPin::SetColliderEnabled(bool isOn) {
  pinRenderer_->Owner().Get<Collider>()->SetEnabled(isOn);
}

void ChecklistStepPin::TeleportToPin() {
  constexpr float kFadeOutSeconds = 0.2f, kFadeInSeconds = 0.5f;
  NavigationBehaviour::Instance->TeleportIntoModel(PlayerPositioningType::HeadPosition, Owner().Position(),
                                                   Owner().Rotation(), kFadeOutSeconds, kFadeInSeconds);
}

void ChecklistStepPin::OnSelect(IGazeRay*) {
  Log::Info("Pin was selected");
  ChecklistsManager::Instance->DisplayChecklistStepDetails(linkedStep_);
}

void ChecklistStepPin::SetCanvasElements() {
  stepSummaryText_->SetText(linkedStep_->Summary);
  stepNumberText_->SetText(linkedStep_->GetStepNumberText());
  ChecklistsManager::Instance->GetStepIndicatorSettings(linkedStep_->StepStatus)
      .ShowOn(*statusColorImage_, *statusIconImage_);
}

void ChecklistStepPin::BeginDisplayingName() {
  SetCanvasElements();
  lookAtCamera_->SetEnabled(true);
  showName_.Stop();
  showName_ = StartRoutine(ShowPointerName());
}

void ChecklistStepPin::BeginHidingName() {
  showName_.Stop();
  lookAtCamera_->SetEnabled(false);
  pinCanvas_->SetActive(false);
}

Routine ChecklistStepPin::ShowPointerName() {
  co_await Seconds(delayTime_);
  pinCanvas_->SetActive(true);
}

}  // namespace brindlow
