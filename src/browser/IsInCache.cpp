/*
 * Picks the cache query that fits the record's kind, and answers false without a file cache.
 */
#include "browser/IsInCache.h"

#include "shell/Managers.h"
#include "web/cache/FileCacheManager.h"
#include "web/records/AdditionalFileKinds.h"
#include "web/records/PanoramicFile.h"

namespace brindlow {

bool IsInCache(const ModelListingSelectable& record) {
  const std::shared_ptr<FileCacheManager> cache = Managers::Get<FileCacheManager>();
  if (!cache) return false;
  // SelectableType() must agree with the record's real class, because the static_casts below don't
  // check it. Models and experiences are handed over whole, the other kinds by their Id.
  switch (record.SelectableType()) {
    case EModelListingSelectableType::CADFile:
      return cache->GetFileCachedStatus(static_cast<const CADFile&>(record));
    case EModelListingSelectableType::Guide:
      return cache->GetCachedStatus(CachedFileType::Guide, static_cast<const Guide&>(record).Id);
    case EModelListingSelectableType::Panoramic:
      return cache->GetCachedStatus(CachedFileType::Panoramic, static_cast<const PanoramicFile&>(record).Id);
    case EModelListingSelectableType::Experience:
      return cache->GetExperienceCachedStatus(static_cast<const Experience&>(record));
    case EModelListingSelectableType::Output:
      return cache->GetCachedStatus(CachedFileType::Output, static_cast<const Output&>(record).Id);
    // A kind without a case here counts as not cached.
    default:
      return false;
  }
}

}  // namespace brindlow
