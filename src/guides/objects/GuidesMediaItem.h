#pragma once

#include <memory>

#include "guides/objects/GuidesObject.h"

namespace engine {
class RectTransform;
class Sprite;
}  // namespace engine

namespace brindlow {

class GuidesImagePanel;
class GuidesVideoPanel;

// One placement of a picture or video in a guide. Its panel is shown, placed and scaled for each step.
class GuidesMediaItem : public GuidesObject {
 public:
  // Both throw std::runtime_error when the file can't be shown, and leave the guide's data as it was.
  engine::Routine InitialiseFromData(int mediaIndex, int instanceIndex);
  engine::Routine InitialiseAsNew(int mediaIndex);

  bool IsImage() const { return image_ != nullptr; }
  const std::shared_ptr<engine::Sprite>& Image() const { return image_; }
  void Maximise();

  void SetActiveState(bool isActive) override;
  void LoadAStep(engine::Guid stepId) override;
  void UnloadAStep(engine::Guid stepId) override;
  void SaveData(engine::Guid stepId) override;

  // No caller yet.
  engine::RectTransform* MediaRect() const;

 private:
  engine::Routine CreatePanel(int mediaIndex);
  engine::Routine CreateImagePanel(int mediaIndex);
  engine::Routine CreateVideoPanel(int mediaIndex);

  std::shared_ptr<engine::Sprite> image_;
  engine::Ref<GuidesImagePanel> imagePanel_;
  engine::Ref<GuidesVideoPanel> videoPanel_;
};

}  // namespace brindlow
