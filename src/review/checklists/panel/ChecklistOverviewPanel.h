/*
 * Declares the overview page, which edits a checklist it shares with its caller. Initialise has to
 * run before the page can react to edits or step changes, and DisplayOverview before the refresh
 * methods, which use the checklist without a null check. Whether a name is still required is held
 * here and can be asked from outside.
 */
#pragma once

#include "engine/core/Routine.h"
#include "engine/ui/ScrollView.h"
#include "review/checklists/panel/ChecklistStepPreviewRow.h"
#include "ui/lists/RowList.h"

namespace brindlow {

class InputFieldEditGroup;
class InputFieldSelectBehaviour;

// The page with a checklist's texts and steps. A new checklist must first be given a name of its own.
class ChecklistOverviewPanel : public engine::Component {
  RECORD(ChecklistOverviewPanel);

 public:
  static constexpr const char* ERROR_MESSAGE_NAME_EMPTY = "The Checklist name must not be empty, please enter a name";
  static constexpr const char* ERROR_MESSAGE_NAME_NOT_UNIQUE =
      "This Checklist name has already been used to save a Checklist Instance, please use a different name";
  static constexpr const char* ERROR_MESSAGE_NAME_SAME_AS_TEMPLATE =
      "This Checklist name can not be the same as the original Checklist Template, please use a different name";

  // Why the checklist can't have this name; empty when it can.
  static std::string_view CheckNameValidity(const Checklist& checklist, const std::string& name, bool isUnique);

  // Needs ChecklistsManager::Instance to exist, as it subscribes to the manager's events.
  void Initialise();
  void DisplayOverview(std::shared_ptr<Checklist> checklist, bool isHostNewInstance);
  void RefreshTextDisplays();
  void RefreshPreviewRows();
  // True from the display of a host's new instance until a valid name is accepted or another
  // checklist is displayed without that demand.
  bool ChecklistNewNameRequired() const { return newNameRequired_; }

  void OnForceNewNameAcceptButtonPressed();
  void OnAdhocAddNewStepButtonPressed();

 private:
  void UpdateInputFieldEditGroupEditStates();
  void SetNewNameRequired(bool isRequired);
  void OnChecklistNameChangeApplied(const std::string& name);
  engine::Routine SelectInputFieldAfterFrame();
  engine::Routine ScrollToBottomAfterDelay();

  engine::Ref<InputFieldEditGroup> checklistNameEditGroup_, checklistSummaryEditGroup_, checklistDescriptionEditGroup_;
  engine::Ref<engine::ScrollView> scrollArea_;
  engine::Ref<engine::SceneObject> contentGroup_, stepPreviewContainer_, adhocAddNewStepButton_, forceNewNameGroup_;
  engine::Ref<InputFieldSelectBehaviour> forceNewNameInputField_;
  std::shared_ptr<engine::Template> rowTemplate_;

  // Null until the first DisplayOverview. Edits change this shared object directly, so other
  // holders see them too.
  std::shared_ptr<Checklist> checklist_;
  RowList<ChecklistStepPreviewRow> instantiatedPreviewRows_;
  // Changed only in SetNewNameRequired, which switches the two groups along with it; setting it
  // elsewhere would let the flag and the page disagree.
  bool newNameRequired_ = false;
};

}  // namespace brindlow
