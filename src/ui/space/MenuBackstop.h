#pragma once

#include "engine/core/Component.h"
#include "engine/data/Record.h"
#include "engine/math/Types.h"

namespace brindlow {

// A wall that neither people nor rays notice, but behind which no menu is to open: a square of 1 m in its object's xy
// plane.
class MenuBackstop : public engine::Component {
  RECORD(MenuBackstop);

 public:
  // How far along the line, from 0 to 1, the first of them stands; 1 when there is none.
  static float FirstBetween(engine::Vec3 from, engine::Vec3 to);

 protected:
  void OnEnable() override;
  void OnDisable() override;

 private:
  float Cut(engine::Vec3 from, engine::Vec3 to) const;
};

}  // namespace brindlow
