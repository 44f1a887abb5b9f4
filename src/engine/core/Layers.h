#pragma once

#include <concepts>
#include <cstdint>
#include <string>
#include <string_view>

namespace engine {

// The layers of scene objects by number. Cameras, lights and physics queries choose by them.
inline constexpr int kDefaultLayer = 0;
inline constexpr int kIgnoreRaycastLayer = 2;  // no ray hits what lies on it
inline constexpr int kUiLayer = 5;
inline constexpr int kCadModelLayer = 9;
inline constexpr int kHiddenLayer = 18;      // seen only by cameras that ask for it
inline constexpr int kWindowOnlyLayer = 23;  // left out of the pictures and videos that users take

struct LayerName {
  int number;  // 0 to 31
  std::string_view name;
};
inline constexpr LayerName kLayerNames[] = {
    {kDefaultLayer, "Default"},
    {kIgnoreRaycastLayer, "Ignore Raycast"},
    {kUiLayer, "UI"},
    {kCadModelLayer, "CADModel"},
    {10, "Outlinable"},
    {11, "NodePhoto"},
    {12, "IgnoreTransitioning"},
    {13, "UserSurrounds"},
    {14, "User"},
    {15, "DynamicWalls"},
    {16, "PointerPin"},
    {17, "SceneGeometry"},
    {kHiddenLayer, "Hidden"},
    {19, "IgnoreDirectionalLight"},
    {20, "TransitionCell"},
    {21, "UserInner"},
    {22, "Measurement"},
    {kWindowOnlyLayer, "WindowOnly"},
};

// -1 when no layer has the name.
constexpr int LayerNumber(std::string_view name) {
  for (const LayerName& layer : kLayerNames)
    if (layer.name == name) return layer.number;
  return -1;
}

// A set of layers; all of them unless said otherwise. In files: names parted by commas, "All" or "None".
struct LayerMask {
  uint32_t bits = UINT32_MAX;

  constexpr LayerMask() = default;
  constexpr LayerMask(uint32_t layerBits) : bits(layerBits) {}
  static constexpr LayerMask Of(std::same_as<int> auto... layers) { return {(0u | ... | (1u << layers))}; }

  constexpr bool Has(int layer) const { return bits >> layer & 1; }
  constexpr operator uint32_t() const { return bits; }
};

bool FromText(std::string_view text, LayerMask& mask);  // false when a name is unknown
void AppendText(std::string& text, LayerMask mask);

}  // namespace engine
