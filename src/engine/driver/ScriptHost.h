#pragma once

#include <functional>
#include <string>
#include <vector>

namespace engine {

// Whoever runs the program for a script, and does what lies outside of it: changes the web platform, starts other
// programs, passes signals between them. Takes a request's words. Answers with an empty text, or why it is not so.
using ScriptHost = std::function<std::string(const std::vector<std::string>& request)>;

// The host at the other end of an inherited packet socket. Each word of a request, and the answer, ends with a 0 byte.
ScriptHost HostAtSocket(int socket);

}  // namespace engine
