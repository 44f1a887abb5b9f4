#pragma once

#include <span>
#include <vector>

#include "engine/math/AnimationCurve.h"
#include "engine/math/Gradient.h"
#include "engine/render/DynamicRenderable.h"

namespace engine {

// A ribbon through points that always faces the camera. Needs a material, of the "Line" shader.
class LineRenderer : public DynamicRenderable {
  RECORD(LineRenderer);
  std::span<const Vec3> Points() const { return points_; }
  int PointCount() const { return static_cast<int>(points_.size()); }
  void SetPoints(std::span<const Vec3> points);
  void SetPointCount(int count);  // new ones are at the origin
  void SetPoint(int index, Vec3 point);
  void SetUsesWorldSpace(bool on);  // on at first; off: points move with the owner

  // Both change along the line, from 0 at its start to 1.
  void SetWidth(AnimationCurve metres);
  void SetWidths(float start, float end) { SetWidth(AnimationCurve::Line(0, start, 1, end)); }
  void SetColor(Gradient colors);
  void SetColors(const Color& start, const Color& end) { SetColor({{{0, start}, {1, end}}}); }

  void UpdateMesh() override;

 protected:
  void OnEnable() override;
  void Changed() { changed_ = true; }
  std::vector<Vec3> points_;

 private:
  AnimationCurve width_ = AnimationCurve::Line(0, 0.01f, 1, 0.01f);
  Gradient color_;
  bool usesWorldSpace_ = true;
  bool isLoop_ = false;
  bool changed_ = true;
};

}  // namespace engine
