#pragma once

namespace brindlow::TableTop {

// How the tabletop view shows a layout.
inline constexpr float kScale = 0.1f;   // of full size
inline constexpr float kHeight = 0.8f;  // metres above the floor

}  // namespace brindlow::TableTop
