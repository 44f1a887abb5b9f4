/*
 * Turns hex digits written by hand, two to a byte, into bytes for the tests.
 */
#pragma once

#include <string>

#include "engine/data/Bytes.h"

// "01 ff" and "01ff" alike.
inline engine::Bytes FromHex(std::string text) {
  std::erase(text, ' ');
  engine::Bytes bytes;
  for (size_t i = 0; i < text.size(); i += 2)
    bytes.push_back(static_cast<uint8_t>(std::stoi(text.substr(i, 2), nullptr, 16)));
  return bytes;
}
