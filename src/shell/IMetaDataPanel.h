#pragma once

#include "engine/core/Ref.h"

namespace brindlow {

class IMetaDataPanel {
 public:
  static inline engine::Ref<IMetaDataPanel> Instance;
  virtual ~IMetaDataPanel() = default;
  virtual void ClearMetaData() = 0;
  virtual void MinimisePanel() = 0;  // until the user opens it again
};

}  // namespace brindlow
