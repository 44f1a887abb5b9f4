#pragma once

#include "engine/ui/InputField.h"
#include "review/checklists/Checklist.h"

namespace brindlow {

// One of the tabs of the step page.
class ChecklistStepPanelPage : public engine::Component {
  RECORD(ChecklistStepPanelPage);

 public:
  void SetStep(Checklist::Step step);
  virtual void UpdateInterfaceForStep() = 0;  // after the step was set or edited
  void SetActive(bool isActive);

 protected:
  static void ShowUnlessEdited(engine::InputField& field, const std::string& text);

  Checklist::Step currentStep_;

 private:
  engine::Ref<engine::SceneObject> tabGraphic_;
};

}  // namespace brindlow
