#pragma once

namespace brindlow {

struct ShareLinkSessionData;

// Where people create, join and open collaborative sessions.
class ILobby {
 public:
  virtual ~ILobby() = default;
  virtual void OpenSessionFromShareLink(const ShareLinkSessionData& session) = 0;
};

}  // namespace brindlow
