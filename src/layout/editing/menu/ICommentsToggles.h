#pragma once

#include <string>

#include "engine/core/Ref.h"

namespace brindlow {

// The toggles of the comments panel, which exclude the tools of a layout. There is an Instance only in a session.
class ICommentsToggles {
 public:
  static inline engine::Ref<ICommentsToggles> Instance;
  virtual ~ICommentsToggles() = default;
  virtual void EstablishActionGroupLinking(const std::string& key) = 0;
};

}  // namespace brindlow
