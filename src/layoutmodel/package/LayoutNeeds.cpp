// What a layout takes besides its package.
#include "engine/data/Xml.h"
#include "layoutmodel/package/LayoutPackage.h"
#include "web/cache/PackageNeeds.h"
#include "web/PlainFiles.h"

namespace brindlow {

namespace {

// The derived types have to be tested first, because a plain LayoutComponent is recognised only by
// being none of them.
PackageNeed NeedOf(const LayoutComponent& component) {
  if (dynamic_cast<const LayoutComponentPointCloud*>(&component))
    return {PackageNeedKind::Scan, component.GUID, {}, component.Name};
  if (const auto* slice = dynamic_cast<const LayoutComponentSliceFile*>(&component))
    return {PackageNeedKind::Output, component.GUID, slice->BaseModelGUID, ""};
  return {PackageNeedKind::Model, component.GUID, {}, ""};
}

void AddNeeds(const engine::Bytes& document, PackageNeeds& needs) {
  for (const std::shared_ptr<LayoutComponent>& component : engine::ReadXml<Layout>(document).Components) {
    // The null test must come before the GUID is read.
    if (!component || component->GUID.IsEmpty()) continue;  // a built-in figure
    needs.push_back(NeedOf(*component));
    // An addition is listed with the model it belongs to. A component with two additions gives
    // three needs.
    for (const engine::Guid id : component->AdditiveExperiences)
      needs.push_back({PackageNeedKind::Addition, id, component->GUID, ""});
  }
}

void AddVideos(const engine::Bytes& document, PackageNeeds& needs) {
  for (const auto& recording : engine::ReadXml<PathAnalysisDefinitionList>(document)) {
    // The list comes straight from the document, so null recordings, a missing video list and null
    // videos all have to be passed over here.
    if (!recording || !recording->PathVideos) continue;
    for (const std::shared_ptr<PathVideo>& video : *recording->PathVideos)
      if (video && !video->PathVideoGUID.IsEmpty())
        needs.push_back({PackageNeedKind::Media, video->PathVideoGUID, {}, kPathVideoSuffix});
  }
}

// Ties the name of a package entry to the function that derives the needs from its bytes. Layouts
// and design reviews share AddNeeds because both have a Layout as their root.
const PackageNeedsReader factoryLayout(LayoutPackage::XML_FILENAME_FACTORY_LAYOUT, AddNeeds);
const PackageNeedsReader designReview(LayoutPackage::XML_FILENAME_DESIGN_REVIEW, AddNeeds);
const PackageNeedsReader recordings(LayoutPackage::XML_FILENAME_PATH_ANALYSIS, AddVideos);

}  // namespace

}  // namespace brindlow
