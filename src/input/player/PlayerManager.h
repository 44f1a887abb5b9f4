#pragma once

#include "engine/core/Component.h"
#include "engine/core/Ref.h"
#include "engine/data/Record.h"

namespace brindlow {

// Reports to ApplicationManager when the player rig is created and destroyed.
class PlayerManager : public engine::Component {
  RECORD(PlayerManager);

 public:
  static inline engine::Ref<PlayerManager> Instance;

 protected:
  void OnWake() override;
  void OnDestroy() override;
};

}  // namespace brindlow
