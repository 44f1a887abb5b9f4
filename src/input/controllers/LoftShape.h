#pragma once

#include <vector>

#include "engine/render/MeshRenderer.h"

namespace brindlow {

// A cross-section of a loft.
struct LoftSection {
  RECORD(LoftSection, "Cut");
  engine::Vec3 at{0};
  engine::Vec2 size{0.03f};  // width and height, across the direction of the loft
  float edge = 2;            // exponent of the outline: 2 is an ellipse, higher values have flatter sides
};

// A smooth closed mesh lofted through cross-sections, such as a controller's grip. With `loop` it closes to a ring.
class LoftShape : public engine::MeshRenderer {
  RECORD(LoftShape);

 protected:
  void OnWake() override;

 private:
  std::vector<LoftSection> cuts_;
  float cap_ = 0.6f;  // how far the ends bulge, as a fraction of their size
  bool loop_ = false;
};

// A ring around its owner's z axis, or an arc of one that is open below.
class RingShape : public engine::MeshRenderer {
  RECORD(RingShape);

 protected:
  void OnWake() override;

 private:
  float radius_ = 0.05f;
  engine::Vec2 size_{0.008f};  // of the band: along the radius and along z
  float edge_ = 2.5f;
  float arc_ = 360;  // degrees
};

}  // namespace brindlow
