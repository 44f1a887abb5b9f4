#pragma once

#include "engine/data/Guid.h"
#include "review/checklists/ChecklistStep.h"

namespace brindlow {

// The steps that a session's presenter works through. Templates and saved instances have the same file format.
class Checklist : public std::enable_shared_from_this<Checklist> {
  RECORD(Checklist, "ChecklistTemplate");

 public:
  using Step = std::shared_ptr<ChecklistStep>;

  std::string Name, Summary, Description;
  std::vector<Step> Steps;

  // Not in the file.
  engine::Guid CheckedOutInstanceID;  // the saved instance on the platform; empty for a new ad-hoc checklist
  std::string TemplateName, InitialName;

  Checklist() = default;

  // These three need a checklist that a shared_ptr owns.
  void Initialise();
  void InitialiseAsAdhoc();
  void InitialiseAsHost(std::string templateName);

  int StepCount() const { return static_cast<int>(Steps.size()); }
  int IndexOf(const ChecklistStep& step) const;  // -1 when absent

  // These report a change to ChecklistsManager.
  void SetName(const std::string& text);
  void SetSummary(const std::string& text);
  void SetDescription(const std::string& text);

  bool GetChecklistModifiedStatus() const;  // since it was opened: its name, or a step's status, pin or comments
  bool HasUnsavedChanges() const;           // the same, and the steps' linked parts

  void SaveAllStepsLinkedPartComponentInstanceIDs();
  void LinkAllStepsComponentInstancesFromIDs();
  void NotifyComponentInstanceAvailable(int instanceId);

  // No caller yet.
  void RemoveNullLinkedPartsFromAllSteps();
};

}  // namespace brindlow
