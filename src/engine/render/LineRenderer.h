#pragma once

#include <span>
#include <vector>

#include "engine/render/Renderable.h"

namespace engine {

// A value that changes along a line, between keys from 0 (its start) to 1.
template <class T>
struct LineKeys {
  struct Key {
    float place;
    T value;
  };
  std::vector<Key> keys;  // ascending

  LineKeys(T value) : keys{{0, value}} {}
  LineKeys(T start, T end) : keys{{0, start}, {1, end}} {}
  explicit LineKeys(std::vector<Key> values) : keys(std::move(values)) {}

  T At(float place) const;
};

// A ribbon through points that always faces the camera. Needs a material, of the "Line" shader.
class LineRenderer : public Renderable {
 public:
  std::span<const Vec3> Points() const { return points_; }
  int PointCount() const { return static_cast<int>(points_.size()); }
  void SetPoints(std::span<const Vec3> points);
  void SetPointCount(int count);  // new ones are at the origin
  void SetPoint(int index, Vec3 point);
  bool UsesWorldSpace() const { return usesWorldSpace_; }  // on at first; off: points move with the owner
  void SetUsesWorldSpace(bool on);
  bool IsLoop() const { return isLoop_; }
  void SetLoop(bool on);

  void SetWidth(LineKeys<float> metres);
  void SetWidths(float start, float end) { SetWidth(LineKeys<float>(start, end)); }
  void SetColor(LineKeys<Color> colors);
  void SetColors(const Color& start, const Color& end) { SetColor(LineKeys<Color>(start, end)); }

 protected:
  void OnEnable() override;
  void OnBeforeRender() override;
  void Changed() { changed_ = true; }
  std::vector<Vec3> points_;

 private:
  struct Arrays;
  void BuildRibbon();

  std::shared_ptr<Arrays> arrays_;  // kept, so that a moving line takes no new memory
  LineKeys<float> width_{0.01f};
  LineKeys<Color> color_{Color{}};
  bool usesWorldSpace_ = true;
  bool isLoop_ = false;
  bool changed_ = true;
};

}  // namespace engine
