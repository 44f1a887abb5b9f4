// Every save begins here. Whoever opened their work without a network, or without signing in, connects and signs in
// right where they work, and nothing that is open changes. Both calls block: for workers.
#pragma once

#include <optional>
#include <string>

namespace brindlow {

class WebClientManager;

// Does what is still missing for a save, and asks the user for it. None: the save can go on. Else nothing can be saved,
// and this tells why; empty when the user has declined.
std::optional<std::string> ConnectToSave();

// Switches a client on that is off, if it reaches the platform that the kept files in use come from. Gives an error
// text, else the user works online from then on.
std::string GoOnline(WebClientManager& client);

}  // namespace brindlow
