/*
 * Binds the layout records to their XML fields and translates the text in `source` to and from an
 * enum.
 */
#include "layoutmodel/package/Layout.h"

#include "engine/data/Fields.h"
#include "engine/data/Text.h"

namespace brindlow {

FIELDS(LayoutTeleportArea, FIELD(cornerA).Attr(), FIELD(cornerB).Attr())
FIELDS(LayoutTeleportPoint, FIELD(Position).Attr())
FIELDS(LayoutTeleport, FIELD(area).Flat("area"), FIELD(point).Flat("point"))
FIELDS(LayoutCintooComponent, FIELD(CintooProjectID))
FIELDS(Layout, FIELD(name), FIELD(description), FIELD(source).WriteEmpty(), FIELD(image), FIELD(teleport),
       FIELD(BaseDisassembledParts).OmitEmpty(), FIELD(Components).Flat("Component"), FIELD(CintooComponent))

LayoutSourceType Layout::GetLayoutSourceType() const {
  // Only the file's text is lowered, so the constants must be lower case themselves.
  // "XR_Client_Save" matches; an empty or foreign text gives UnknownSource.
  const std::string lower = engine::ToLower(source);
  if (lower == XR_CLIENT_SAVE) return LayoutSourceType::XRClientSave;
  if (lower == EXTRACT_TOP_LEVEL_UTILITY) return LayoutSourceType::ExtractTopLevelUtility;
  return LayoutSourceType::UnknownSource;
}

void Layout::SetLayoutSourceType(LayoutSourceType type) {
  // Any value but the two named ones writes "unknown_source", so setting back what was read from a
  // foreign text replaces that text.
  source = type == LayoutSourceType::XRClientSave             ? XR_CLIENT_SAVE
           : type == LayoutSourceType::ExtractTopLevelUtility ? EXTRACT_TOP_LEVEL_UTILITY
                                                              : UNKNOWN_SOURCE;
}

}  // namespace brindlow
