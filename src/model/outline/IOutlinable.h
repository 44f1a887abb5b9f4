#pragma once

#include <string>

namespace brindlow {

class OutlineExt;

// Something that can be outlined: a part, or an object of a guide. Implemented by classes derived from
// engine::Object.
class IOutlinable {
 public:
  virtual ~IOutlinable() = default;
  virtual std::string Name() const = 0;
  virtual OutlineExt* Outline() = 0;  // made on first use, switched off; none without a place in the scene
};

}  // namespace brindlow
