#pragma once

#include <string>

#include "engine/data/Record.h"

namespace brindlow {

// The name of a value as words: "Bobbing And Rotating" for BobbingAndRotating.
template <class Enum>
std::string EnumCaption(Enum value) {
  std::string caption;
  for (const char letter : engine::EnumText(value)) {
    if (letter >= 'A' && letter <= 'Z' && !caption.empty()) caption += ' ';
    caption += letter;
  }
  return caption;
}

}  // namespace brindlow
