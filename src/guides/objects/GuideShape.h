#pragma once

#include <optional>

#include "guides/objects/GuidesObject.h"
#include "guides/objects/ShapeType.h"
#include "ui/space/ModelBackstop.h"

namespace engine {
class Animator;
}

namespace brindlow {

struct Shape;

// An annotation from the shape library, with an optional label. Its child "ActiveTransform" is placed and switched on
// each step. Animations move an object below that, so they never get into the stored pose. Only an author's ray meets
// it.
class GuideShape : public GuidesObject {
  RECORD(GuideShape);

 public:
  virtual void InitialiseFromData(const std::string& name, int shapeInstanceIndex);
  virtual void InitialiseAsNew(const std::string& name, const Shape& shape);  // in front of the user

  ShapeType Type() const { return shapeType_; }
  void SetName(const std::string&) override {}  // it has its library name

  ShapeAnimationType CurrentAnimation() const { return currentAnimation_; }
  void SetAnimation(ShapeAnimationType animation);  // of arrows and symbols; others ignore it

  bool HasLabel();
  std::string Label();
  void SetLabelText(const std::string& text);                      // only stores it
  void SetLabelActiveState(bool active, const std::string& text);  // an empty text keeps the stored one

  void SetActiveState(bool active) override;
  void LoadAStep(engine::Guid stepId) override;
  void UnloadAStep(engine::Guid stepId) override;
  void SaveData(engine::Guid stepId) override { SavePose(stepId); }

  // No caller yet.
  void DisableAnimation() { SetAnimation(ShapeAnimationType::None); }

 protected:
  void OnEnable() override;
  void OnDisable() override;

  engine::Ref<engine::Animator> animator_;  // none for areas

 private:
  void Initialise(const std::string& name);
  bool CanBeAnimated() const { return shapeType_ == ShapeType::Arrow || shapeType_ == ShapeType::Symbol; }
  void RestartAnimation();
  void GrabStateChanged(bool isGrabbed, GuideShape* shape);
  void FollowMode();

  ShapeType shapeType_ = ShapeType::Symbol;
  ShapeAnimationType currentAnimation_ = ShapeAnimationType::None;
  bool isGrabbed_ = false;
  bool isLabelShown_ = false;
  std::optional<ModelBackstop> backstop_;  // while rays pass it
};

}  // namespace brindlow
