// What a guide takes besides its package and its layout.
#include "engine/data/Xml.h"
#include "guides/model/package/GuideXML.h"
#include "web/cache/PackageNeeds.h"

namespace brindlow {

namespace {

void AddNeeds(const engine::Bytes& document, PackageNeeds& needs) {
  const auto guide = engine::ReadXml<GuideXML>(document);
  for (const GuideXML::Model& model : guide.Models) needs.push_back({PackageNeedKind::Model, model.Id, {}, ""});
  for (const GuideXML::PointCloud& scan : guide.PointClouds)
    needs.push_back({PackageNeedKind::Scan, scan.Id, {}, scan.Name.value_or("")});
  for (const GuideXML::MediaItem& media : guide.Media)
    needs.push_back({PackageNeedKind::Media, media.Id, {}, media.Name.value_or("")});
}

const PackageNeedsReader reader(GuideXML::kEntryName, AddNeeds);

}  // namespace

}  // namespace brindlow
