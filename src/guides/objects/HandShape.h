#pragma once

#include "guides/objects/GuideShape.h"

namespace brindlow {

// A hand that is open, grabs or points.
class HandShape : public GuideShape {
  RECORD(HandShape);

 public:
  void InitialiseFromData(const std::string& name, int shapeInstanceIndex) override;

  brindlow::HandType HandType() const { return handType_; }
  void SetHandShape(brindlow::HandType type);

 private:
  brindlow::HandType handType_ = brindlow::HandType::OpenHand;
};

}  // namespace brindlow
