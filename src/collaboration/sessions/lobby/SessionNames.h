// Rules for the names that are typed in the lobby.
#pragma once

#include <optional>
#include <string>
#include <string_view>

namespace brindlow::SessionNames {

// Why the name can't be used; none when it can. `label` begins the sentence: "User Name".
std::optional<std::string> ValidateCustomName(std::string_view name, std::string_view label);

std::string AddDate(const std::string& name);     // "Teamwork_05Mar2026"; an empty name stays empty
std::string RemoveDate(const std::string& name);  // knows the months by their English abbreviations

}  // namespace brindlow::SessionNames
