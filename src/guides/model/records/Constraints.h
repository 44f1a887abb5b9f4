#pragma once

#include <array>

#include "guides/model/package/GuideXML.h"
#include "layoutmodel/constraints/TransformConstraints.h"

namespace brindlow::Data {

// The stored movement limits of a component or assembly node.
class Constraints {
 public:
  explicit Constraints(const GuideXML::Constraints& read);  // without a parent
  explicit Constraints(const TransformConstraints& constraints);

  TransformConstraints GetConstraints() const;  // of several limited axes only the last keeps its limits
  GuideXML::Constraints ToXML() const;

  // No caller yet.
  void SetParentTransform(engine::SceneObject* parent) { parent_ = parent; }

 private:
  engine::Ref<engine::SceneObject> parent_;
  engine::Pose original_, localOriginal_;
  std::array<bool, 3> translationLocks_{}, rotationLocks_{};
  std::array<TransformConstraints::Range, 3> rotationLimits_{};
};

}  // namespace brindlow::Data
