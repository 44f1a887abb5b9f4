/*
 * Trims a text and cuts it at a limit of characters or lines.
 */
#include "ui/text/ShortText.h"

#include "engine/data/Text.h"

namespace brindlow {

std::string ShortText(std::string_view text, size_t mostCharacters, size_t mostLines) {
  text = engine::Trim(text);
  size_t characters = 0, lines = 1;
  for (size_t i = 0; i < text.size(); ++i) {
    // Skipping these bytes counts whole characters and keeps a cut from splitting one.
    const bool isInsideCharacter = (text[i] & 0xC0) == 0x80;  // of UTF-8
    if (isInsideCharacter) continue;
    lines += text[i] == '\n';
    if (++characters > mostCharacters || lines > mostLines) return std::string(engine::Trim(text.substr(0, i))) + "…";
  }
  return std::string(text);
}

}  // namespace brindlow
