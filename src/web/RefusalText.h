#pragma once

#include <string>

#include "web/HttpSession.h"

namespace brindlow {

// Why the platform has refused a request, for people: in its own words, unless these are a web page or none.
std::string RefusalText(const HttpReply& reply);

}  // namespace brindlow
