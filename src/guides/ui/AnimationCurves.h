#pragma once

#include "engine/core/SceneObject.h"
#include "engine/data/Record.h"
#include "engine/math/AnimationCurve.h"

namespace brindlow {

// The easing curves of the guide scene, over a time from 0 to 1. The two "Reverse" ones fall from 1 to 0; all others
// rise from 0 to 1.
class AnimationCurves : public engine::Component {
  RECORD(AnimationCurves);

 public:
  using Curve = engine::AnimationCurve;
  static inline engine::Ref<AnimationCurves> Instance;

  const Curve& Linear() const { return linear_; }
  const Curve& LinearFlat() const { return linearFlat_; }  // eases in and out
  const Curve& Log() const { return log_; }
  const Curve& ReverseLogCurve() const { return reverseLog_; }
  const Curve& Exp() const { return exp_; }
  const Curve& ReverseExpCurve() const { return reverseExp_; }
  const Curve& FlatNegativeQuadratic() const { return flatNegativeQuadratic_; }

  // No caller yet.
  const Curve& PositiveQuadratic() const { return positiveQuadratic_; }
  const Curve& FlatPositiveQuadratic() const { return flatPositiveQuadratic_; }
  const Curve& NegativeQuadratic() const { return negativeQuadratic_; }

 protected:
  void OnWake() override;

 private:
  Curve linear_, linearFlat_, log_, reverseLog_, exp_, reverseExp_;
  Curve positiveQuadratic_, flatPositiveQuadratic_, negativeQuadratic_, flatNegativeQuadratic_;
};

}  // namespace brindlow
