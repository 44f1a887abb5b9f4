/*
 * Tests bounding spheres four at a time against layers, frustum planes and a least size, and lists
 * the numbers of those that pass in rising order. FindVisible and FindShadowCasters differ just in
 * the layer masks they hand to Find. The arrays of CullData run in parallel and grow and shrink
 * together, so one number means the same part in all of them. SetPlanes must have filled every
 * plane set that view.sets counts before a search.
 */
#include "engine/render/Culling.h"

#include <emmintrin.h>

namespace engine {

// The new part's masks are 0, so searches skip it until its values are filled in.
void CullData::Add() {
  for (auto* numbers : {&x, &y, &z, &radius, &minimumSize}) numbers->push_back(0);
  layers.push_back(0);
  shadowLayers.push_back(0);
}

// The last part moves to `index`, so whoever keeps its old number must change it.
void CullData::RemoveBySwap(size_t index) {
  for (auto* numbers : {&x, &y, &z, &radius, &minimumSize}) {
    (*numbers)[index] = numbers->back();
    numbers->pop_back();
  }
  for (auto* masks : {&layers, &shadowLayers}) {
    (*masks)[index] = masks->back();
    masks->pop_back();
  }
}

void ViewVolume::SetPlanes(int set, const Mat4& m) {
  // GLM stores columns; transposing makes whole rows easy to add. Each sum is one clip condition:
  // rows[3] + rows[0] stands for w + x >= 0, and rows[2] alone for z >= 0, the far side.
  const Mat4 rows = glm::transpose(m);
  const Vec4 found[6] = {rows[3] + rows[0], rows[3] - rows[0], rows[3] + rows[1],
                         rows[3] - rows[1], rows[3] - rows[2], rows[2]};
  for (int i = 0; i < 6; ++i) {
    const float length = glm::length(Vec3(found[i]));
    // An endless view has no far plane.
    planes[set][i] = length > 1e-12f ? found[i] / length : Vec4(0, 0, 0, 1);
  }
}

namespace {

struct Lanes {
  __m128 x, y, z, radius;
};

__m128 IsInside(const Lanes& part, const Vec4 (&planes)[6]) {
  // A sphere goes only when its centre lies further behind a plane than its radius: with radius 2,
  // -1.5 stays and -2.5 goes. Near the frustum's corners some spheres outside may still pass.
  const __m128 limit = _mm_sub_ps(_mm_setzero_ps(), part.radius);
  __m128 inside = _mm_castsi128_ps(_mm_set1_epi32(-1));
  for (const Vec4& plane : planes) {
    __m128 distance = _mm_add_ps(_mm_mul_ps(part.x, _mm_set1_ps(plane.x)), _mm_set1_ps(plane.w));
    distance = _mm_add_ps(distance, _mm_mul_ps(part.y, _mm_set1_ps(plane.y)));
    distance = _mm_add_ps(distance, _mm_mul_ps(part.z, _mm_set1_ps(plane.z)));
    inside = _mm_and_ps(inside, _mm_cmpge_ps(distance, limit));
  }
  return inside;
}

__m128 IsLargeEnough(const Lanes& part, const ViewVolume& view, __m128 minimum) {
  const __m128 size = _mm_mul_ps(part.radius, _mm_set1_ps(view.sizeScale));
  minimum = _mm_max_ps(minimum, _mm_set1_ps(view.minimumSize));
  if (view.isOrthographic) return _mm_cmpge_ps(size, minimum);
  const __m128 x = _mm_sub_ps(part.x, _mm_set1_ps(view.eye.x));
  const __m128 y = _mm_sub_ps(part.y, _mm_set1_ps(view.eye.y));
  const __m128 z = _mm_sub_ps(part.z, _mm_set1_ps(view.eye.z));
  const __m128 distance = _mm_add_ps(_mm_add_ps(_mm_mul_ps(x, x), _mm_mul_ps(y, y)), _mm_mul_ps(z, z));
  // Both sides are squared, which saves a root and a division and also works at distance 0. With
  // radius 1, scale 2 and minimum 0.01, a part passes up to distance 200: 4 >= 40000 * 0.0001.
  return _mm_cmpge_ps(_mm_mul_ps(size, size), _mm_mul_ps(distance, _mm_mul_ps(minimum, minimum)));
}

size_t Find(const CullData& parts, const std::vector<uint32_t>& layers, const ViewVolume& view, uint32_t* visible) {
  const size_t count = parts.Size();
  uint32_t* next = visible;
  for (size_t i = 0; i < count; i += 4) {
    alignas(16) float numbers[5][4] = {};
    alignas(16) uint32_t masks[4] = {};
    Lanes part;
    __m128 minimum;
    __m128i mask;
    if (i + 4 <= count) {
      part = {_mm_loadu_ps(&parts.x[i]), _mm_loadu_ps(&parts.y[i]), _mm_loadu_ps(&parts.z[i]),
              _mm_loadu_ps(&parts.radius[i])};
      minimum = _mm_loadu_ps(&parts.minimumSize[i]);
      mask = _mm_loadu_si128(reinterpret_cast<const __m128i*>(&layers[i]));
    } else {
      // Loading four values here would read past the arrays. Lanes beyond the end keep mask 0 and
      // so count as switched off.
      for (size_t lane = 0; i + lane < count; ++lane) {
        numbers[0][lane] = parts.x[i + lane], numbers[1][lane] = parts.y[i + lane];
        numbers[2][lane] = parts.z[i + lane], numbers[3][lane] = parts.radius[i + lane];
        numbers[4][lane] = parts.minimumSize[i + lane];
        masks[lane] = layers[i + lane];
      }
      part = {_mm_load_ps(numbers[0]), _mm_load_ps(numbers[1]), _mm_load_ps(numbers[2]), _mm_load_ps(numbers[3])};
      minimum = _mm_load_ps(numbers[4]);
      mask = _mm_load_si128(reinterpret_cast<const __m128i*>(masks));
    }
    mask = _mm_and_si128(mask, _mm_set1_epi32(static_cast<int>(view.layers)));
    const int off = _mm_movemask_ps(_mm_castsi128_ps(_mm_cmpeq_epi32(mask, _mm_setzero_si128())));
    if (off == 15) continue;
    __m128 seen = IsInside(part, view.planes[0]);
    if (view.sets == 2) seen = _mm_or_ps(seen, IsInside(part, view.planes[1]));
    const int on = _mm_movemask_ps(_mm_and_ps(seen, IsLargeEnough(part, view, minimum))) & ~off;
    // Every lane is written, but `next` moves on only for a hit, which avoids branches. For i = 8
    // with lanes 0 and 2 on, 10 overwrites 9 and the result is 8, 10. The stray writes after the
    // last hit are why `visible` needs spare room.
    for (int lane = 0; lane < 4; ++lane) {
      *next = static_cast<uint32_t>(i) + lane;
      next += on >> lane & 1;
    }
  }
  return next - visible;
}

}  // namespace

size_t FindVisible(const CullData& parts, const ViewVolume& view, uint32_t* visible) {
  return Find(parts, parts.layers, view, visible);
}

size_t FindShadowCasters(const CullData& parts, const ViewVolume& view, uint32_t* visible) {
  return Find(parts, parts.shadowLayers, view, visible);
}

}  // namespace engine
