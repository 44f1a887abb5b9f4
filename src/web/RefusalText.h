// What people read when the web platform has not done what was asked. Every call's text is made here: a web page, a
// library's message or a number would tell them nothing.
#pragma once

#include <exception>
#include <string>
#include <string_view>

#include "web/HttpSession.h"

namespace brindlow {

inline constexpr const char* kWorkingOffline = "You are working offline.";

// Why the platform has refused a request: in its own words, unless these are a web page, a proxy's, long or none.
// `unauthorized` tells what a 401 without words means.
std::string RefusalText(const HttpReply& reply, std::string_view unauthorized = "Your sign-in is no longer valid.");

// Why no reply came, or why it can't be used.
std::string RefusalText(const std::exception& failure);

// Whether a proxy answered, since the server behind it can't be reached.
bool IsGatewayFailure(int status);

// Whether a text is a web page, as a proxy or the log-in page of a network sends in place of the platform's reply.
bool IsWebPage(std::string_view text);

}  // namespace brindlow
