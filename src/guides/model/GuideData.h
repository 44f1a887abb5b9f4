#pragma once

#include "guides/model/GuideDataManager.h"
#include "guides/model/GuidesManager.h"

namespace brindlow {

// The steps and objects of the guide that is open. Only while there is one.
inline GuideDataManager& GuideData() {
  return GuidesManager::Instance->DataManager();
}

}  // namespace brindlow
