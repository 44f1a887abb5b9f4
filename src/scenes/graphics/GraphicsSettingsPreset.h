#pragma once

#include <string>

#include "engine/data/Record.h"

namespace brindlow {

enum class GraphicsSettingsInterfaceOptionTypeEnum {
  Unknown = 0,
  Preset = 1,
  AntiAliasing = 2,
  SmallMeshScreenPercentage = 3,
  UseShadows = 4,
  ShadowDistance = 5,
  UseSoftShadows = 6,
  SoftShadowsQuality = 7,
  UseVsync = 100,
  MaxFrameRate = 101,
  EyeTextureResolutionScale = 200,
};
ENUM_NAMES(GraphicsSettingsInterfaceOptionTypeEnum, Unknown, Preset, AntiAliasing, SmallMeshScreenPercentage,
           UseShadows, ShadowDistance, UseSoftShadows, SoftShadowsQuality, UseVsync, MaxFrameRate,
           EyeTextureResolutionScale)
using GraphicsOption = GraphicsSettingsInterfaceOptionTypeEnum;

// The values that an authored preset may have for an option.
struct MultipleOfWithinRange {
  float Divisor, MinValue, MaxValue;
  bool Allows(float value) const;
};

// One choice of picture quality. Its fields are those of the custom preset's file, which has no name or index.
struct GraphicsSettingsPreset {
  RECORD(GraphicsSettingsPreset);
  static constexpr int kCustomIndex = 3;
  static constexpr const char* kCustomName = "Custom";
  static constexpr float SmallMeshScreenPercentageIncrement = 0.5f;
  static constexpr float ShadowCastDistanceIncrement = 10;

  bool MeetsConstraints() const;  // authored presets must; the custom file is taken as it is

  std::string Name;
  int Index = -1;                       // 0 Low, 1 Medium, 2 High, 3 Custom
  int AntiAliasing = 0;                 // 0 to 3: off, two, four or eight samples
  float SmallMeshScreenPercentage = 0;  // parts below this percentage of the picture's height are culled
  bool CastShadows = false;
  float ShadowCastDistance = 0;  // metres
  bool UseSoftShadows = true;
  int ShadowQuality = 0;      // 0 to 2
  bool Vsync = true;          // stored, but not applied
  float FrameRateLimit = 60;  // likewise
  float EyeTextureResolutionScale = 1;
};

// A preset in a scene, where it has a name and an index too.
struct AuthoredGraphicsPreset : GraphicsSettingsPreset {
  RECORD(AuthoredGraphicsPreset);
};

}  // namespace brindlow
