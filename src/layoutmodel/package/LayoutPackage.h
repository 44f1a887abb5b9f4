#pragma once

#include <memory>
#include <optional>
#include <string_view>

#include "layoutmodel/package/Layout.h"
#include "layoutmodel/package/ToolLines.h"
#include "layoutmodel/paths/PathAnalysisDefinition.h"

namespace brindlow {

// What the zip package of a layout holds, and the names of its entries.
struct LayoutPackage {
  static constexpr std::string_view XML_FILENAME_FACTORY_LAYOUT = "layout.xml";
  static constexpr std::string_view XML_FILENAME_DESIGN_REVIEW = "review.xml";
  static constexpr std::string_view XML_FILENAME_PATH_ANALYSIS = "pathAnalysis.xml";
  static constexpr std::string_view XML_FILENAME_TOOL_LINES = "toolLines.xml";
  static constexpr std::string_view DefinitionEntry(bool isDesignReview) {
    return isDesignReview ? XML_FILENAME_DESIGN_REVIEW : XML_FILENAME_FACTORY_LAYOUT;
  }

  std::optional<Layout> ProductionLayout;  // none after a failed read
  std::optional<PathAnalysisDefinitionList> PathAnalysisDefinitions;
  std::shared_ptr<const ToolLines> ToolMeshLines;
};

}  // namespace brindlow
