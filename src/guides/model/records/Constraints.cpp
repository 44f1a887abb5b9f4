/*
 * Converts movement limits between three forms: the texts of the guide file, the arrays stored
 * here, and a live TransformConstraints. The locks and limits lie in arrays with one slot for each
 * axis, while the original pose is kept twice, once plain and once local. Saving doesn't write the
 * arrays directly but rebuilds the live form first, so both ways out pass through GetConstraints.
 */
#include "guides/model/records/Constraints.h"

namespace brindlow::Data {

using namespace GuidesHelpers;
using Axis = TransformConstraints::Axis;

// The slots are filled in the order X, Y, Z, and TransformConstraints::Index must number the axes
// the same way, or limits would move to another axis.
Constraints::Constraints(const GuideXML::Constraints& read)
    : original_{GetV3(read.OriginalPosition), GetQuaternion(read.OriginalRotation)},
      localOriginal_{GetV3(read.OriginalLocalPosition), GetQuaternion(read.OriginalLocalRotation)},
      translationLocks_{read.lockmX, read.lockmY, read.lockmZ},
      rotationLocks_{read.lockrX, read.lockrY, read.lockrZ},
      rotationLimits_{{{GetFloat(read.limRxMin), GetFloat(read.limRxMax)},
                       {GetFloat(read.limRyMin), GetFloat(read.limRyMax)},
                       {GetFloat(read.limRzMin), GetFloat(read.limRzMax)}}} {}

Constraints::Constraints(const TransformConstraints& constraints)
    : parent_(constraints.Parent()),
      original_{constraints.OriginalPosition(), constraints.OriginalRotation()},
      localOriginal_{constraints.LocalOriginalPosition(), constraints.LocalOriginalRotation()} {
  // Index picks the slot, so the order of kAxes doesn't matter here, unlike in GetConstraints.
  for (const Axis axis : TransformConstraints::kAxes) {
    const int i = TransformConstraints::Index(axis);
    translationLocks_[i] = constraints.LockManipulationIn(axis);
    rotationLocks_[i] = constraints.LockRotationIn(axis);
    rotationLimits_[i] = constraints.LocalRange(axis);
  }
}

TransformConstraints Constraints::GetConstraints() const {
  TransformConstraints constraints(original_.position, original_.rotation, parent_, localOriginal_.position,
                                   localOriginal_.rotation);
  constraints.LockManipulation(translationLocks_[0], translationLocks_[1], translationLocks_[2]);
  constraints.LockRotation(rotationLocks_[0], rotationLocks_[1], rotationLocks_[2]);
  // The order of kAxes decides which limits survive. With X limited to -30 to 30 and Z to 0 to 90,
  // and Z later in kAxes, the result keeps only the range of Z.
  for (const Axis axis : TransformConstraints::kAxes) {
    const TransformConstraints::Range range = rotationLimits_[TransformConstraints::Index(axis)];
    constraints.SetMinLimit(axis, range.min);
    constraints.SetMaxLimit(axis, range.max);
  }
  return constraints;
}

GuideXML::Constraints Constraints::ToXML() const {
  // Written from the rebuilt constraints, so the file holds what really applies: a limit that was
  // dropped in GetConstraints isn't saved, though rotationLimits_ still has it.
  const TransformConstraints rebuilt = GetConstraints();
  return {.lockmX = rebuilt.LockManipulationInX(),
          .lockmY = rebuilt.LockManipulationInY(),
          .lockmZ = rebuilt.LockManipulationInZ(),
          .lockrX = rebuilt.LockRotationInX(),
          .lockrY = rebuilt.LockRotationInY(),
          .lockrZ = rebuilt.LockRotationInZ(),
          .limRxMin = GetString(rebuilt.LocalMinXRotation()),
          .limRxMax = GetString(rebuilt.LocalMaxXRotation()),
          .limRyMin = GetString(rebuilt.LocalMinYRotation()),
          .limRyMax = GetString(rebuilt.LocalMaxYRotation()),
          .limRzMin = GetString(rebuilt.LocalMinZRotation()),
          .limRzMax = GetString(rebuilt.LocalMaxZRotation()),
          .OriginalPosition = GetString(rebuilt.OriginalPosition()),
          .OriginalRotation = GetString(rebuilt.OriginalRotation()),
          .OriginalLocalPosition = GetString(rebuilt.LocalOriginalPosition()),
          .OriginalLocalRotation = GetString(rebuilt.LocalOriginalRotation())};
}

}  // namespace brindlow::Data
