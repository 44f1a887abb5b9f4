#pragma once

#include "engine/core/Component.h"
#include "engine/core/Ref.h"
#include "engine/data/Record.h"

namespace brindlow {

// Hosts routines that must outlive whoever starts them.
class CoroutineManager : public engine::Component {
  RECORD(CoroutineManager);

 public:
  static inline engine::Ref<CoroutineManager> Instance;

 protected:
  void OnWake() override { Instance = this; }
};

}  // namespace brindlow
