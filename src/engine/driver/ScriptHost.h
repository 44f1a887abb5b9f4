#pragma once

#include <functional>
#include <string>
#include <vector>

namespace engine {

// The process that started the program for a script. It does what the program can't: changes the web platform, starts
// other programs, passes signals between them. Takes the words of a request, and gives an empty text or the reason why
// it failed.
using ScriptHost = std::function<std::string(const std::vector<std::string>& request)>;

// The host at the other end of an inherited packet socket. Each word of a request, and the answer, ends with a 0 byte.
ScriptHost HostAtSocket(int socket);

}  // namespace engine
