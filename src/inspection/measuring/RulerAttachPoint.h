#pragma once

#include "engine/core/Component.h"
#include "engine/data/Record.h"

namespace brindlow {

class RulerLine;

// The measured point, a child of the part that it lies on. When the part is destroyed, it removes its ruler.
class RulerAttachPoint : public engine::Component {
  RECORD(RulerAttachPoint);

 protected:
  void OnWake() override;
  void OnDestroy() override;

 private:
  engine::Ref<RulerLine> ruler_;
};

}  // namespace brindlow
