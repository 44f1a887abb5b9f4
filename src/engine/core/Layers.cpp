/*
 * Turns layer masks into text and back by way of the table of layer names; bits that have no name
 * there are left out of the text.
 */
#include "engine/core/Layers.h"

namespace engine {

bool FromText(std::string_view text, LayerMask& mask) {
  if (text == "All" || text == "None") {
    mask = text == "All" ? UINT32_MAX : 0;
    return true;
  }
  // Collected apart from `mask`, which so keeps its old value when a name is unknown. "UI, User"
  // gives bits 5 and 14, which is 0x4020.
  uint32_t bits = 0;
  while (true) {
    size_t comma = std::min(text.find(','), text.size());
    std::string_view name = text.substr(0, comma);
    name.remove_prefix(std::min(name.find_first_not_of(' '), name.size()));
    // For a blank name the search gives npos, and npos + 1 is 0: the name is empty and counts as
    // unknown.
    name = name.substr(0, name.find_last_not_of(' ') + 1);
    int layer = LayerNumber(name);
    if (layer < 0) return false;
    bits |= 1u << layer;
    if (comma == text.size()) break;
    text.remove_prefix(comma + 1);
  }
  mask = bits;
  return true;
}

void AppendText(std::string& text, LayerMask mask) {
  if (mask.bits == UINT32_MAX || mask.bits == 0) {
    text += mask.bits ? "All" : "None";
    return;
  }
  std::string_view separator;
  for (const LayerName& layer : kLayerNames) {
    if (!mask.Has(layer.number)) continue;
    text.append(separator).append(layer.name);
    separator = ",";
  }
}

}  // namespace engine
