#pragma once

#include "engine/core/SceneObject.h"
#include "engine/data/Record.h"
#include "web/records/PlatformRecords.h"

namespace engine {
class LineRenderer;
class UiText;
}  // namespace engine

namespace brindlow {

// Shows where the author of the viewed comment stood, and what they pointed at. It follows the model's root without
// being its child, so that it outlives the model.
class AvatarViewModel : public engine::Component {
  RECORD(AvatarViewModel);

 public:
  void Show(const SessionComment& comment);
  void Hide();
  void SetVisualsEnabledState(bool isEnabled);  // only while it stands for a comment
  const std::string& UserName() const;
  engine::SceneObject* AvatarTransform() const { return avatarModel_; }

 protected:
  void OnUpdate() override;

 private:
  void FollowModel();

  engine::Ref<engine::SceneObject> avatarModel_, centrePoint_;
  engine::Ref<engine::UiText> userName_;
  engine::Ref<engine::LineRenderer> lineRenderer_;
  float offset_ = 0.4f;  // metres; it hides when the viewer is nearer
  engine::Vec3 modelPosition_{0};
  engine::Guid commentId_;
  bool displayingForComment_ = false;
};

}  // namespace brindlow
