#pragma once

#include <memory>

#include "engine/core/SceneObject.h"
#include "layoutmodel/constraints/TransformConstraints.h"
#include "manipulation/MoveStart.h"

namespace brindlow {

// The manipulation box, as a grab moves it.
struct GrabbedBox {
  engine::Ref<engine::SceneObject> root;
  engine::Ref<engine::SceneObject> frame;             // below the root: the centre and axes of the box
  std::shared_ptr<TransformConstraints> constraints;  // may be none
  float increment = 0;                                // of moves, in the world; 0: free

  engine::Vec3 Centre() const { return frame->Position(); }
  void TurnAboutCentre(engine::Quat turn) const;
  engine::Quat Constrained(engine::Quat rootRotation) const;  // within the rotation locks and limits
  bool Allows(engine::Quat turn) const;
};

// What dragging one kind of handle does. The grab point is the point of the pointer ray that touched the handle.
class BoxGrab {
 public:
  BoxGrab(GrabbedBox box, engine::Vec3 grabPoint)
      : box_(std::move(box)), initialGrabPoint_(grabPoint), grabPoint_(grabPoint) {}
  virtual ~BoxGrab() = default;

  void MoveTo(engine::Vec3 grabPoint);  // each frame
  virtual void End() {}

 protected:
  virtual void Drag(engine::Vec3 from, engine::Vec3 to) = 0;

  GrabbedBox box_;
  MoveStart moveStart_;
  const engine::Vec3 initialGrabPoint_;

 private:
  engine::Vec3 grabPoint_;
};

class FreeRotateGrab : public BoxGrab {
 public:
  using BoxGrab::BoxGrab;

 private:
  void Drag(engine::Vec3 from, engine::Vec3 to) override;
};

// A constrained turn leaves the root's position as it is.
class AxisRotateGrab : public BoxGrab {
 public:
  AxisRotateGrab(GrabbedBox box, engine::Vec3 grabPoint, engine::Vec3 axis)
      : BoxGrab(std::move(box), grabPoint), axis_(axis) {}

 private:
  void Drag(engine::Vec3 from, engine::Vec3 to) override;
  engine::Vec3 axis_;
};

// The increment applies to the distance from the start.
class AxisMoveGrab : public BoxGrab {
 public:
  AxisMoveGrab(GrabbedBox box, engine::Vec3 grabPoint, engine::Vec3 axis)
      : BoxGrab(std::move(box), grabPoint), axis_(axis), start_(box_.root->Position()) {}

 private:
  void Drag(engine::Vec3 from, engine::Vec3 to) override;
  engine::Vec3 axis_, start_;
};

// Slides a section plane between the face that its handle is on and the opposite one.
class SectionGrab : public BoxGrab {
 public:
  SectionGrab(GrabbedBox box, engine::Vec3 grabPoint, engine::SceneObject& plane, const engine::SceneObject& handle)
      : BoxGrab(std::move(box), grabPoint), plane_(&plane), toFace_(handle.Position() - box_.Centre()) {}

 private:
  void Drag(engine::Vec3 from, engine::Vec3 to) override;
  engine::Ref<engine::SceneObject> plane_;
  engine::Vec3 toFace_;
};

}  // namespace brindlow
