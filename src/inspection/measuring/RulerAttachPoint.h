#pragma once

#include "engine/core/Component.h"
#include "engine/data/Record.h"

namespace brindlow {

class RulerLine;

// The measured point. It hangs below the part that it lies on, and takes its ruler along when that is destroyed.
class RulerAttachPoint : public engine::Component {
  RECORD(RulerAttachPoint);

 protected:
  void OnWake() override;
  void OnDestroy() override;

 private:
  engine::Ref<RulerLine> ruler_;
};

}  // namespace brindlow
