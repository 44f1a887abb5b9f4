#pragma once

#include "guides/objects/GuideShape.h"

namespace brindlow {

// A sign, such as a warning triangle.
class SymbolShape : public GuideShape {
  RECORD(SymbolShape);
};

}  // namespace brindlow
