/*
 * Holds a checklist's texts and steps, and tells whether they differ from what was opened. The
 * initialising methods all end in Initialise, which records the starting name and gives each step
 * a pointer to its checklist. Later calls about linked parts are passed on to every step, and
 * setters notify the manager when there is one.
 */
#include "review/checklists/Checklist.h"

#include "engine/data/Fields.h"
#include "review/checklists/ChecklistsManager.h"

using namespace engine;

namespace brindlow {

FIELDS(Checklist, FIELD(Name), FIELD(Summary), FIELD(Description), FIELD(Steps).Items("Step"))

void Checklist::Initialise() {
  InitialName = Name;
  // The other methods call through the step pointers without a null test, so the empty ones must
  // go first.
  std::erase(Steps, nullptr);  // a file may mark a step as nil
  for (const Step& step : Steps) step->Initialise(shared_from_this());
}

void Checklist::InitialiseAsAdhoc() {
  Name = "New Ad-Hoc Checklist";
  Summary = "No Checklist Summary";
  Description = "No Checklist Description";
  Steps.clear();
  // Comes last, because Initialise takes the name set above as InitialName; a new ad-hoc checklist
  // therefore does not count as renamed.
  InitialiseAsHost("Ad-Hoc Checklist");
}

void Checklist::InitialiseAsHost(std::string templateName) {
  TemplateName = std::move(templateName);
  Initialise();
}

int Checklist::IndexOf(const ChecklistStep& step) const {
  // Compares addresses, so an equal copy of a step is not found.
  const auto found = std::ranges::find(Steps, &step, &Step::get);
  return found == Steps.end() ? -1 : static_cast<int>(found - Steps.begin());
}

void Checklist::SetName(const std::string& text) {
  // The new name is in place before the manager hears of it, and setting the same text again
  // notifies nobody.
  if (std::exchange(Name, text) != text && ChecklistsManager::Instance)
    ChecklistsManager::Instance->NotifyChecklistNameEdited();
}

void Checklist::SetSummary(const std::string& text) {
  if (std::exchange(Summary, text) != text && ChecklistsManager::Instance)
    ChecklistsManager::Instance->NotifyChecklistSummaryEdited();
}

void Checklist::SetDescription(const std::string& text) {
  if (std::exchange(Description, text) != text && ChecklistsManager::Instance)
    ChecklistsManager::Instance->NotifyChecklistDescriptionEdited();
}

bool Checklist::GetChecklistModifiedStatus() const {
  // Compares with the starting name, so renaming from A to B and back to A counts as unmodified.
  return Name != InitialName || std::ranges::any_of(Steps, &ChecklistStep::GetStepModifiedStatus);
}

bool Checklist::HasUnsavedChanges() const {
  return GetChecklistModifiedStatus() || std::ranges::any_of(Steps, &ChecklistStep::HaveLinkedPartsChanged);
}

void Checklist::SaveAllStepsLinkedPartComponentInstanceIDs() {
  for (const Step& step : Steps) step->SaveLinkedPartComponentInstanceIDs();
}

void Checklist::LinkAllStepsComponentInstancesFromIDs() {
  for (const Step& step : Steps) step->LinkComponentInstanceFromIDs();
}

void Checklist::NotifyComponentInstanceAvailable(int instanceId) {
  for (const Step& step : Steps) step->NotifyComponentInstanceAvailable(instanceId);
}

void Checklist::RemoveNullLinkedPartsFromAllSteps() {
  for (const Step& step : Steps) step->RemoveNullParts();
}

}  // namespace brindlow
