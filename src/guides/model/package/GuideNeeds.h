#pragma once

#include "guides/model/package/GuideXML.h"
#include "web/cache/PackageNeeds.h"

namespace brindlow {

// What a guide takes besides its package and its layout.
PackageNeeds NeedsOf(const GuideXML& guide);

}  // namespace brindlow
