/*
 * Tracks an experience manager for each model instance id, and derives from that map whether the
 * PMI panel is available. Changes to the map are followed by UpdatePMIPanelAvailablity, which
 * tells ApplicationManager; the PMIAvailableChanged event leads to SetPMIAvailable, which passes
 * the value to the panel. Initialise has to come before the rest, as it prepares the panel and
 * subscribes to that event.
 */
#include "inspection/pmi/PMIManager.h"

#include "engine/core/Log.h"
#include "engine/data/Fields.h"
#include "engine/scene/Template.h"
#include "inspection/pmi/PMIExperienceManager.h"
#include "inspection/pmi/PMIInterfacePanel.h"
#include "shell/ApplicationManager.h"

namespace brindlow {

COMPONENT(PMIManager, FIELD(pmiInterfacePanel_).Required(), FIELD(experienceTemplate_).Required())

void PMIManager::Initialise() {
  // A second call returns here, so the handler isn't added twice.
  if (std::exchange(hasInitialised_, true)) return;
  Instance = this;
  pmiInterfacePanel_->Initialise();
  ApplicationManager::Instance().PMIAvailableChanged.Add(this, &PMIManager::SetPMIAvailable);
  UpdatePMIPanelAvailablity();
}

void PMIManager::ManageNewPMIExperience(int instanceId, engine::SceneObject& modelTransform,
                                        std::shared_ptr<CADFile> modelFile,
                                        std::vector<std::shared_ptr<Experience>> pmiExperiences) {
  if (pmiExperienceManagers_.contains(instanceId)) {
    engine::Log::Error("The PMI of instance {} is tracked already", instanceId);
    return;
  }
  auto* experience = experienceTemplate_->Make(&Owner())->Get<PMIExperienceManager>();
  experience->Initialise(*pmiInterfacePanel_);
  pmiExperienceManagers_[instanceId] = experience;
  experience->LoadPMIExperiences(modelTransform, std::move(modelFile), std::move(pmiExperiences));
  UpdatePMIPanelAvailablity();
  // Comes after the availability update, and happens once until ClearPMIPanels resets the flag.
  if (!std::exchange(hasDoneFirstTimePopup_, true)) pmiInterfacePanel_->SetPanelIsShowing(true);
}

void PMIManager::RemoveTrackedPMIExperience(int instanceId) {
  // The entry leaves the map before its object is destroyed. An unknown id gives an empty node,
  // and then only the availability is updated.
  if (const auto tracked = pmiExperienceManagers_.extract(instanceId); tracked && tracked.mapped())
    tracked.mapped()->DestroyExperience();
  UpdatePMIPanelAvailablity();
}

void PMIManager::RemoveTrackedPMIExperience(const PMIExperienceManager& experienceManager) {
  // Returning at once matters, because the call removes the entry that the loop stands on.
  for (const auto& [instanceId, tracked] : pmiExperienceManagers_)
    if (tracked.Get() == &experienceManager) return RemoveTrackedPMIExperience(instanceId);
}

void PMIManager::ClearPMIPanels() {
  // The loop runs over the old map, while the member is already empty.
  for (const auto& [instanceId, tracked] : std::exchange(pmiExperienceManagers_, {}))
    if (tracked) tracked->DestroyExperience();
  UpdatePMIPanelAvailablity();
  hasDoneFirstTimePopup_ = false;
}

void PMIManager::SetPMIAvailable(bool isAvailable) {
  if (pmiInterfacePanel_) pmiInterfacePanel_->SetPanelIsAvailable(isAvailable);  // false also hides the panel
}

void PMIManager::UpdatePMIPanelAvailablity() {
  ApplicationManager::Instance().SetPMIAvailable(!pmiExperienceManagers_.empty());
}

}  // namespace brindlow
