// The little that the start screens ask of features built on top of them. Those with an `Instance` set it
// when they wake; until then the start goes without.
#pragma once

#include "engine/core/Ref.h"
#include "engine/math/Types.h"

namespace brindlow {

struct ShareLinkSessionData;

// Walking, flying and teleporting.
class INavigation {
 public:
  static inline engine::Ref<INavigation> Instance;
  virtual ~INavigation() = default;
  virtual void SetNavigationBounds(const engine::Bounds& bounds) = 0;  // where the person may go
  virtual void StartNavigation() = 0;
};

class IMinimap {
 public:
  static inline engine::Ref<IMinimap> Instance;
  virtual ~IMinimap() = default;
  virtual void SetMinimapAvailability(bool isAvailable) = 0;
};

// Loads the scene colours from the file cache.
class ISceneColours {
 public:
  static inline engine::Ref<ISceneColours> Instance;
  virtual ~ISceneColours() = default;
  virtual void Initialise() = 0;
};

// Where people create, join and open collaborative sessions.
class ILobby {
 public:
  virtual ~ILobby() = default;
  virtual void OpenSessionFromShareLink(const ShareLinkSessionData& session) = 0;
};

class ISettingsPanel {
 public:
  virtual ~ISettingsPanel() = default;
  virtual void Show() = 0;
};

}  // namespace brindlow
