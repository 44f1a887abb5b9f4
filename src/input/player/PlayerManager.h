#pragma once

#include "engine/core/Component.h"
#include "engine/core/Ref.h"
#include "engine/data/Record.h"

namespace brindlow {

// Tells the application's hub when the player rig is there and when it goes.
class PlayerManager : public engine::Component {
  RECORD(PlayerManager);

 public:
  static inline engine::Ref<PlayerManager> Instance;

 protected:
  void OnWake() override;
  void OnDestroy() override;
};

}  // namespace brindlow
