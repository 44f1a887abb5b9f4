#pragma once

#include <string>
#include <string_view>

// Small operations on texts, ids and dates that the endpoints share.
namespace platform {

std::string Lower(std::string_view ascii);
bool EqualIgnoringCase(std::string_view a, std::string_view b);
std::string_view Trimmed(std::string_view text);

// Percent escapes become bytes; a malformed escape stays as it is. "+" is a blank only where the caller says so.
std::string Unescaped(std::string_view text, bool plusIsBlank = false);
// For the fields whose readers decode HTML once more after reading the XML.
std::string HtmlEncoded(std::string_view text);
std::string Base64(std::string_view bytes);
// A short text that differs when the text does.
std::string Digest(std::string_view text);
bool IsUtf8(std::string_view text);

// In any script: whether text holds part, whatever the letters' case, and a key whose byte order is the order of names.
bool ContainsIgnoringCase(std::string_view text, std::string_view part);
std::string SortKey(std::string_view name);

inline constexpr std::string_view kNoId = "00000000-0000-0000-0000-000000000000";
// The lower-case form of a GUID; empty for anything else, the all-zero GUID included.
std::string Guid(std::string_view text);
std::string NewGuid();
// Lower-case hexadecimal digits of so many random bytes, good enough for secrets.
std::string RandomHex(size_t bytes);

// XML Schema date-times in UTC and whole seconds, so that their text order is their time order.
std::string DateText(long long secondsSince1970);
std::string Now();
// Now, or a second after the date given when that is not in the past: a changed file always gets a new date.
std::string NowAfter(std::string_view date);

}  // namespace platform
