/*
 * Proposes a name, checks what the user makes of it and hands the result to the caller's callback.
 * Show stores the callbacks and opens the panel; Confirm and Cancel both end in Close, which hides
 * it and answers once. A set saveAsNewCallback_ marks a question as open.
 */
#include "layout/editing/panels/LayoutSaveCustomNamePanel.h"

#include <fmt/chrono.h>

#include "engine/data/Fields.h"
#include "engine/ui/InputField.h"
#include "engine/ui/UiText.h"
#include "layoutmodel/package/SaveExperienceManager.h"
#include "shell/SceneObjectExtensions.h"
#include "shell/StringExtensions.h"
#include "ui/messages/ErrorPanelViewModel.h"
#include "web/records/AdditionalFileKinds.h"

namespace brindlow {

COMPONENT(LayoutSaveCustomNamePanel, FIELD(cancelButton_).Required(), FIELD(forcedSaveText_).Required(),
          FIELD(saveAsText_).Required(), FIELD(customNameInputField_).Required(), FIELD(errorPanelVM_),
          FIELD(PanelShowCallback), METHOD(Confirm), METHOD(Cancel))

void LayoutSaveCustomNamePanel::Show(bool isForLayoutExit, Answer saveAsNewCallback, bool forceSave,
                                     std::function<void()> onCancel) {
  // The earlier caller gets its empty answer before its callbacks are overwritten below.
  if (saveAsNewCallback_) Cancel();
  isForLayoutExit_ = isForLayoutExit;
  saveAsNewCallback_ = std::move(saveAsNewCallback);
  onCancel_ = std::move(onCancel);
  cancelButton_->SetActive(!forceSave);
  forcedSaveText_->SetActive(forceSave);

  const ExperienceType type = SaveExperienceManager::Instance->CurrentExperienceType();
  // The stamp is local time to the second, so names proposed within the same second are alike.
  const std::string now = fmt::format("{:%d%b%y-%H%M%S}", fmt::localtime(std::time(nullptr)));
  // For other experience types the name stays empty, and Confirm rejects it until something is
  // typed.
  std::string kind, name;
  if (type == ExperienceType::Layout || type == ExperienceType::FactoryLayout) {
    kind = "Factory Layout";
    name = "Layout_" + now;
  } else if (type == ExperienceType::DesignReview) {
    kind = "Design Review";
    name = "DesignReview_" + now;
  }
  saveAsText_->SetText(fmt::format("Enter {} Name:", kind));
  customNameInputField_->SetText(name);
  SceneObjectExtensions::EnsureActive(&Owner());
  PanelShowCallback();
}

bool LayoutSaveCustomNamePanel::ValidateCustomName(const std::string& customName, std::string& invalidReason) {
  // Characters are tested one at a time so that the message can quote the first bad one.
  const auto invalid = std::ranges::find_if(customName, [](const char& c) {
    return !StringExtensions::IsValidFileName({&c, 1});
  });
  invalidReason.clear();
  // The first failing test gives the reason. The last one builds a temporary Experience with this
  // name to ask whether users could select it; if not, the name is reserved.
  if (customName.empty())
    invalidReason = "Custom Name can not be empty";
  else if (invalid != customName.end())
    invalidReason = fmt::format("Custom Name can not contain the \"{}\" character", *invalid);
  else if (!Experience({}, customName, std::string(AdditionalFileKinds::ExpNameFactoryLayout), {}, "")
                .IsUserSelectable())
    invalidReason = fmt::format("Custom Name can not be \"{}\", which is kept for other data", customName);
  return invalidReason.empty();
}

void LayoutSaveCustomNamePanel::Confirm() {
  const std::string name = customNameInputField_->Text();
  std::string reason;
  if (ValidateCustomName(name, reason)) return Close(name);
  if (errorPanelVM_) errorPanelVM_->ShowError("Save As", reason);
}

void LayoutSaveCustomNamePanel::Cancel() {
  // Taken out before Close, whose answer may call Show again and store a new onCancel_.
  const std::function<void()> onCancel = std::exchange(onCancel_, nullptr);
  Close("");
  if (onCancel) onCancel();
}

void LayoutSaveCustomNamePanel::Close(const std::string& name) {
  SceneObjectExtensions::DeactivateParentHierarchy(&Owner());
  // Emptied before the call, so an answer that reopens the panel does not find its own question
  // still open and cancel it.
  if (const Answer answer = std::exchange(saveAsNewCallback_, nullptr)) answer(name, isForLayoutExit_);
}

}  // namespace brindlow
