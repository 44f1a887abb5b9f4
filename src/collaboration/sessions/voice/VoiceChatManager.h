#pragma once

#include "engine/core/SceneObject.h"
#include "engine/data/Record.h"

namespace engine {
class NetworkManager;
}

namespace brindlow {

// Activates the session's voice chat once this client is connected.
class VoiceChatManager : public engine::Component {
  RECORD(VoiceChatManager);

 protected:
  void OnStart() override { StartRoutine(ActivateWhenConnected()); }

 private:
  engine::Routine ActivateWhenConnected();

  engine::Ref<engine::NetworkManager> network_;
  engine::Ref<engine::SceneObject> voiceChatSetup_;
};

}  // namespace brindlow
