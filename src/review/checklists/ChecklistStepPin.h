#pragma once

#include "engine/core/Routine.h"
#include "engine/physics/Collider.h"
#include "engine/render/MeshRenderer.h"
#include "engine/ui/UiImage.h"
#include "engine/ui/UiText.h"
#include "review/checklists/Checklist.h"
#include "shell/PointerInterfaces.h"

namespace brindlow {

class LookAtCamera;

// Marks the place of a step on the model and on the minimap. Its label shows while the pointer rests on it.
class ChecklistStepPin : public engine::Component, public IGazeEnterExitHandler, public ISelectionHandler {
  RECORD(ChecklistStepPin);

 public:
  void SetLinkedStep(Checklist::Step step);  // also takes its pose
  void SetMaterial(const std::shared_ptr<engine::Material>& material);
  void SetColliderEnabled(bool isOn);
  void TeleportToPin();

  void OnGazeEnter(IGazeRay*) override { BeginDisplayingName(); }
  void OnGazeExit(IGazeRay*) override { BeginHidingName(); }
  void OnSelect(IGazeRay*) override;
  std::string GetName() const override { return Owner().Name(); }

 protected:
  void OnEnable() override { BeginHidingName(); }

 private:
  void SetCanvasElements();
  void BeginDisplayingName();
  void BeginHidingName();
  engine::Routine ShowPointerName();

  engine::Ref<engine::SceneObject> pinCanvas_;
  engine::Ref<engine::UiText> stepSummaryText_, stepNumberText_;
  engine::Ref<engine::UiImage> statusColorImage_, statusIconImage_;
  engine::Ref<engine::MeshRenderer> pinRenderer_;
  engine::Ref<LookAtCamera> lookAtCamera_;
  float delayTime_ = 0.5f;

  Checklist::Step linkedStep_;
  engine::RoutineHandle showName_;
};

}  // namespace brindlow
