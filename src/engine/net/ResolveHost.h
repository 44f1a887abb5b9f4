#pragma once

#include <optional>
#include <string>

namespace engine {

// The host's first IPv4 address in dotted form; an IPv4-mapped IPv6 address counts. Blocks: call it on a worker.
std::optional<std::string> ResolveHost(const std::string& hostName);

}  // namespace engine
