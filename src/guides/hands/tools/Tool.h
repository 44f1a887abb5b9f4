#pragma once

#include <memory>
#include <vector>

#include "engine/core/SceneObject.h"
#include "engine/data/Record.h"
#include "guides/objects/ActivatorType.h"

namespace engine {
class Material;
class Sprite;
}  // namespace engine

namespace brindlow {

class ToolActivator;
class Toolbox;

// A hand tool, which takes the place of the right controller. When its tip touches an activator that asks for it, it
// leaves the hand, does its work there and returns; then the activator counts as done. At a desk, holding the trigger
// on an activator counts as touching it.
class Tool : public engine::Component {
  RECORD(Tool);

 public:
  static constexpr const char* INCORRECT_TOOL_TEXT = "Wrong tool! Try again.";

  GuidesTool ToolType() const { return toolType_; }
  const std::shared_ptr<engine::Sprite>& ToolSprite() const { return toolSprite_; }
  engine::SceneObject* ToolObj() const { return toolObj_; }
  engine::SceneObject* RayOrigin() const { return rayOrigin_; }  // its working tip
  Toolbox* ToolBox() const;
  ToolActivator* Activator() const { return activator_; }  // touched last

  void SetEquippedState(bool equipped);  // for the toolbox. A running animation goes on unseen

  static ToolActivator* PointedActivator();  // what a click at a desk touches, if anything
  void Activate(ToolActivator& activator);
  bool AnimationPlaying() const { return animation_.IsRunning(); }
  void CancelAnimation();  // it returns to the hand, and activates nothing

  // No caller yet.
  bool Equipped() const { return equipped_; }

 protected:
  struct Offset {  // of the tool object in the hand; metres and degrees
    engine::Vec3 position, angles;
  };
  struct Handling {
    float castRadius;
    Offset steamVR, others;
  };
  struct Approach {
    float moveSpeed;    // metres a second
    float rotateSpeed;  // degrees a frame
    float arrivalDistance = 0.01f;
    float rotationTolerance = 0.01f;  // see Approximately
  };

  virtual Handling GetHandling() const = 0;
  virtual void StartCasting();
  // The tool's work at the activator, up to its fading out. The tool object is out of the hand meanwhile.
  virtual engine::Routine ManageAnimation(ActivatorType type, engine::Pose place) = 0;
  virtual void OnReturned() {}  // it is back in the hand, and has begun to fade in

  void OnStart() override;
  void OnDestroy() override;

  engine::Routine FlyTo(engine::Pose place, Approach approach);
  void MoveTo(const engine::Pose& target, float moveSpeed, float rotateSpeed);  // one frame's step
  static bool Approximately(engine::Quat a, engine::Quat b, float acceptableRange);
  engine::Routine FadeToolIn();
  engine::Routine FadeToolOut();
  void ResetMaterialTransparency();

 private:
  void ApplyOffset();
  void SetControllerVisualsActiveState(bool active) const;
  engine::Routine Cast(float radius);
  std::vector<engine::Ref<ToolActivator>> TouchedActivators(float radius) const;
  engine::Routine StartAnimation(engine::Ref<ToolActivator> activator);
  void ReturnToHand();
  void BeginFadeIn();
  void SetOpacity(float opacity);

  // Set in the scene.
  GuidesTool toolType_{};
  std::shared_ptr<engine::Sprite> toolSprite_;
  engine::Ref<engine::SceneObject> toolObj_, rayOrigin_;
  engine::Vec3 grip_{0};  // the point of the tool object that lies in the palm

  std::vector<std::shared_ptr<engine::Material>> materials_;  // its own copies, which fade
  engine::Ref<ToolActivator> activator_;
  engine::RoutineHandle cast_, animation_, fade_;
  bool equipped_ = false;
};

}  // namespace brindlow
