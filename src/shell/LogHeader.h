#pragma once

#include <string>
#include <string_view>

namespace brindlow {

// Describes the installation at the beginning of its log: versions, machine, command line, environment, the proxy for
// the platform's address. Secrets are masked.
std::string LogHeader(std::string_view commandLine, std::string_view platform, bool ignoresProxy);

// The value as the log may show it: "***" for a name such as API_TOKEN, and addresses without the user
// information in them.
std::string MaskedValue(std::string_view name, std::string_view value);
std::string MaskedCommandLine(std::string_view commandLine);  // with "***" behind options such as --api-token

std::string_view ApplicationVersion();  // "26.1.0": year, release, revision

}  // namespace brindlow
