#pragma once

#include <string>

#include "engine/data/DateTime.h"
#include "engine/data/Guid.h"
#include "web/records/ICacheableData.h"
#include "web/records/ModelListingSelectable.h"

namespace brindlow {

// A step-by-step guide as the platform lists it. It runs in a layout of a model.
class Guide : public ModelListingSelectable, public ICacheableData {
  RECORD(Guide);

 public:
  engine::Guid Id;
  std::string Name, Description;
  int64_t FileSize = 0;
  engine::DateTime ModifiedDate;
  std::string Folder;
  engine::Guid FolderId;
  std::string Permission;  // carried, not interpreted
  engine::Guid ProductionLayoutModelId, ProductionLayoutId;
  std::string ProductionLayoutName, ProductionLayoutDesc;

  EModelListingSelectableType SelectableType() const override { return EModelListingSelectableType::Guide; }
  engine::Job<Arrival> DownloadToCache(std::function<void(float)> progressCallback) override;
  void RemoveFromCache() override;
};

}  // namespace brindlow
