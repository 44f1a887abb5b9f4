#pragma once

#include "engine/math/Types.h"

namespace brindlow {

// The plane in which a drawn stroke lies. It follows from the points alone, so a ribbon looks the same to everybody and
// after it has been stored. A stroke that is nearly straight doesn't tell its plane: it stands upright, so that people
// see its face, or lies flat if it is drawn on the floor.
class StrokePlane {
 public:
  void Add(engine::Vec3 point);  // in the space of the layout, whose floor is near height 0
  engine::Vec3 Normal() const;   // either way round

 private:
  int count_ = 0;
  glm::dvec3 first_{0}, sum_{0};
  glm::dmat3 products_{0};
};

}  // namespace brindlow
