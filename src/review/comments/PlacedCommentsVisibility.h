#pragma once

namespace brindlow {

// When the labels of placed comments show. Stored by number in the user's preferences.
enum class PlacedCommentsVisibility { NotVisible = 0, VisibleOnHover = 1, FullyVisible = 2 };

}  // namespace brindlow
