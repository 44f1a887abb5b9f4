#pragma once

#include <string>
#include <string_view>

#include "web/HttpSession.h"

namespace brindlow {

// Why the platform has refused a request, for people: in its own words, unless these are a web page or none. Then
// `unauthorized` tells what a 401 means.
std::string RefusalText(const HttpReply& reply, std::string_view unauthorized = "Your sign-in is no longer valid.");

}  // namespace brindlow
