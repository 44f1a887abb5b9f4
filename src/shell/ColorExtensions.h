#pragma once

#include <optional>
#include <string>
#include <string_view>

#include "engine/math/Types.h"

namespace brindlow::ColorExtensions {

std::string ToRGBAString(engine::Color colour);  // "1,0.5,0.25,1", always four channels

// "#RGB", "#RGBA", "#RRGGBB" or "#RRGGBBAA"; none for anything else.
std::optional<engine::Color> FromHtml(std::string_view text);

engine::Color ModifyAlpha(engine::Color colour, float newAlpha);
engine::Color Lighter(engine::Color colour);  // every channel times 1.75, not clamped

}  // namespace brindlow::ColorExtensions
