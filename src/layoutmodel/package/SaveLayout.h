#pragma once

#include "engine/data/Bytes.h"
#include "layoutmodel/package/LayoutPackage.h"

namespace brindlow::SaveLayout {

// The zip package of a layout; the last two may be none. Any thread. Throws when it can't be written.
engine::Bytes SaveToZipBytes(const Layout& layoutData, bool isDesignReview,
                             const std::optional<PathAnalysisDefinitionList>& pathAnalysisData,
                             const ToolLines* lineData);

}  // namespace brindlow::SaveLayout
