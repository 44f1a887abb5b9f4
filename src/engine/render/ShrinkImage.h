#pragma once

#include "engine/render/Image.h"

namespace engine {

// The picture shrunk by a whole factor until no side is longer than that. Any thread.
Image ShrinkImage(Image picture, int longestSide);

}  // namespace engine
