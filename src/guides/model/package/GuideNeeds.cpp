/*
 * Lists the models, point clouds and media that a guide refers to, from a parsed document or from
 * the bytes of its "guide.xml".
 */
#include "guides/model/package/GuideNeeds.h"

#include "engine/data/Xml.h"

namespace brindlow {

PackageNeeds NeedsOf(const GuideXML& guide) {
  PackageNeeds needs;
  // Models go in with an empty name. Scans and media pass on theirs, or "" when absent.
  for (const GuideXML::Model& model : guide.Models) needs.push_back({PackageNeedKind::Model, model.Id, {}, ""});
  for (const GuideXML::PointCloud& scan : guide.PointClouds)
    needs.push_back({PackageNeedKind::Scan, scan.Id, {}, scan.Name.value_or("")});
  for (const GuideXML::MediaItem& media : guide.Media)
    needs.push_back({PackageNeedKind::Media, media.Id, {}, media.Name.value_or("")});
  return needs;
}

namespace {

void AddNeeds(const engine::Bytes& document, PackageNeeds& needs) {
  // Appends, so needs already in the list stay.
  std::ranges::move(NeedsOf(engine::ReadXml<GuideXML>(document)), std::back_inserter(needs));
}

const PackageNeedsReader reader(GuideXML::kEntryName, AddNeeds);

}  // namespace

}  // namespace brindlow
