#pragma once

#include <memory>
#include <vector>

#include "web/cache/CachedFile.h"

namespace brindlow {

class ServerCacheHandler;

// Entries for the files in the cache's folder that its bookkeeping lacks, as far as the kept listings tell what they
// are. Reads whole listings: for workers.
std::vector<std::shared_ptr<CachedFile>> FindUnlistedFiles(const ServerCacheHandler& cache);

}  // namespace brindlow
