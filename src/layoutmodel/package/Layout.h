#pragma once

#include <optional>
#include <string>
#include <string_view>
#include <vector>

#include "layoutmodel/package/LayoutComponent.h"

namespace brindlow {

enum class LayoutSourceType { UnknownSource, XRClientSave, ExtractTopLevelUtility };

struct LayoutTeleportArea {
  RECORD(LayoutTeleportArea);
  std::optional<std::string> cornerA, cornerB;
};

struct LayoutTeleportPoint {
  RECORD(LayoutTeleportPoint);
  std::optional<std::string> Position;
};

// Used by other programs only. A save writes it back unchanged.
struct LayoutTeleport {
  RECORD(LayoutTeleport);
  std::vector<LayoutTeleportArea> area;
  std::vector<LayoutTeleportPoint> point;
};

struct LayoutCintooComponent {
  RECORD(LayoutCintooComponent);
  std::optional<std::string> CintooProjectID;
};

// The definition of a production layout, factory layout or design review: the root of its XML document.
struct Layout {
  RECORD(Layout, "layout");
  static constexpr std::string_view UNKNOWN_SOURCE = "unknown_source";
  static constexpr std::string_view XR_CLIENT_SAVE = "xr_client_save";
  static constexpr std::string_view EXTRACT_TOP_LEVEL_UTILITY = "extract_top_level_utility";

  LayoutSourceType GetLayoutSourceType() const;
  void SetLayoutSourceType(LayoutSourceType type);

  std::optional<std::string> name, description;
  std::string source;  // the program that wrote it
  std::optional<std::string> image;
  std::optional<LayoutTeleport> teleport;
  std::vector<DisassembledSceneryStruct> BaseDisassembledParts;
  LayoutComponents Components;
  std::optional<LayoutCintooComponent> CintooComponent;
};

}  // namespace brindlow
