#pragma once

#include <memory>

#include "engine/core/SceneObject.h"
#include "engine/data/Record.h"
#include "ui/ToolScope.h"

namespace engine {
class Template;
}

namespace brindlow {

class ComponentInstance;
class ModelRulerManager;

// The distance tool: a press on a model shows its rulers, measured once. Another press on it, or on anything else,
// takes them away.
class AlignmentDistanceBehaviour : public engine::Component {
  RECORD(AlignmentDistanceBehaviour);

 public:
  static inline engine::Ref<AlignmentDistanceBehaviour> Instance;

  void EnableAlignmentDistance();
  void DisableAlignmentDistance();
  void OnToggleValueChanged(bool isOn) { isOn ? EnableAlignmentDistance() : DisableAlignmentDistance(); }
  void TriggerPressed();
  void ToggleModelRulerManager(ModelRulerManager& manager);

  // Called before and after the user edits the model's position: the trigger is released meanwhile, and the pose is
  // published.
  void BeginEditingDimension();

  engine::Template& RulerTemplate() const { return *rulerTemplate_; }

  // No caller yet.
  void EndEditingDimension(ModelRulerManager& manager);  // measures again

 protected:
  void OnWake() override { Instance = this; }
  void OnDisable() override { trigger_.End(); }

 private:
  void ListenToTrigger();
  void HideRulers();

  std::shared_ptr<engine::Template> rulerTemplate_;
  ControllerTooltipsManager::Message triggerTooltipMessage_;

  ToolScope trigger_;
  engine::Ref<ModelRulerManager> currentRulerManager_;
  engine::Ref<ComponentInstance> grabbedInstance_;
  bool isEditingDimension_ = false;
};

}  // namespace brindlow
