#pragma once

#include <string>
#include <string_view>

// The three ways in which the web platform expects values to be escaped. All work on UTF-8 bytes.
namespace brindlow::Escaping {

std::string Data(std::string_view text);       // all but letters, digits and -._~
std::string Uri(std::string_view text);        // reserved characters such as : / ? & = + @ pass too
std::string FormValue(std::string_view text);  // a blank becomes "+"

// For names that stand in a path or query as they are: only what would end or change the address.
std::string Name(std::string_view text);

// A whole address as people write it: only what may not stand in one, such as blanks and quotes.
std::string Address(std::string_view text);

}  // namespace brindlow::Escaping
