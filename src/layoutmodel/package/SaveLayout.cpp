/*
 * Packs a layout into a zip in memory, with the definition first, under the entry name for its
 * kind. The optional parts get an entry only when they are given, so a later load finds them
 * absent, not empty.
 */
#include "layoutmodel/package/SaveLayout.h"

#include "shell/ZipUtilities.h"

namespace brindlow::SaveLayout {

engine::Bytes SaveToZipBytes(const Layout& layoutData, bool isDesignReview,
                             const std::optional<PathAnalysisDefinitionList>& pathAnalysisData,
                             const ToolLines* lineData) {
  engine::ZipWriter zip;
  ZipUtilities::AddXml(zip, LayoutPackage::DefinitionEntry(isDesignReview), layoutData);
  if (pathAnalysisData) ZipUtilities::AddXml(zip, LayoutPackage::XML_FILENAME_PATH_ANALYSIS, *pathAnalysisData);
  if (lineData) ZipUtilities::AddXml(zip, LayoutPackage::XML_FILENAME_TOOL_LINES, *lineData);
  return zip.Finish();
}

}  // namespace brindlow::SaveLayout
