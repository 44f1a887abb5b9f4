// Fetches what belongs to a kept file, so that it opens without the platform. These block: for workers.
#pragma once

#include "web/cache/FileCacheManager.h"

namespace brindlow {

// What the kept package of a layout or guide names. Fails when some of it can't be had now; what the platform doesn't
// have either is no longer asked for.
Arrival FetchNeeds(FileCacheManager& cache, CachedFileType type, engine::Guid id, const ProgressCallback& report);

// The packages that open with a model by themselves, as its waypoints.
Arrival FetchAccompanying(FileCacheManager& cache, const CADFile& model);

}  // namespace brindlow
