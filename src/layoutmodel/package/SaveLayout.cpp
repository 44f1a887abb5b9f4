#include "layoutmodel/package/SaveLayout.h"

#include "engine/data/Xml.h"
#include "engine/data/Zip.h"

namespace brindlow::SaveLayout {

engine::Bytes SaveToZipBytes(const Layout& layoutData, bool isDesignReview,
                             const std::optional<PathAnalysisDefinitionList>& pathAnalysisData,
                             const ToolLines* lineData) {
  engine::ZipWriter zip;
  const auto add = [&zip](std::string_view entry, const auto& document) {
    zip.Add(std::string(entry), engine::WriteXml(document, {.byteOrderMark = true}));
  };
  add(LayoutPackage::DefinitionEntry(isDesignReview), layoutData);
  if (pathAnalysisData) add(LayoutPackage::XML_FILENAME_PATH_ANALYSIS, *pathAnalysisData);
  if (lineData) add(LayoutPackage::XML_FILENAME_TOOL_LINES, *lineData);
  return zip.Finish();
}

}  // namespace brindlow::SaveLayout
