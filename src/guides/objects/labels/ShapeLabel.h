#pragma once

#include "guides/objects/labels/BaseLabel.h"

namespace brindlow {

class GuideShape;

// Carries the text of a shape, and fades in with it.
class ShapeLabel : public BaseLabel {
  RECORD(ShapeLabel);

 public:
  void Initialise(GuideShape& parentShape);
  // On, it follows the shape; off, only its line does.
  void SetMaintainPositionForShapeLabel(bool isOn) { maintainPositionOnShapeLabel_ = isOn; }

  // No caller yet.
  GuideShape* PairedShape() const;

 protected:
  bool IsObjectShown() const override;
  bool FollowsObject() const override { return maintainPositionOnShapeLabel_; }
  void OnUpdate() override;

 private:
  engine::Ref<GuideShape> pairedShape_;
  bool maintainPositionOnShapeLabel_ = false;
};

}  // namespace brindlow
