#pragma once

#include <optional>
#include <string_view>

#include "engine/math/Types.h"

namespace engine {

// "#RRGGBB" or "#RRGGBBAA" in any letter case; none for anything else.
std::optional<Color> ParseHexColor(std::string_view text);

}  // namespace engine
