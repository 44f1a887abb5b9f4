#pragma once

#include "engine/core/Component.h"
#include "engine/core/Ref.h"
#include "engine/data/Record.h"
#include "inspection/metadata/LoadMetadata.h"

namespace brindlow {

class MetaDataPanelViewModel;

// Asks for the data of a picked part and has the metadata panel show it. Only the part picked last is shown.
class MetaDataManager : public engine::Component {
  RECORD(MetaDataManager);

  void ShowData(const std::string& name, LoadMetadata::Request requestData);
  void Close();
  void RefilterAndDisplayCurrentData();

 private:
  engine::Routine LoadData(std::shared_ptr<LoadMetadata> request);
  void ManageNewMetaData(ItemData data);

  engine::Ref<MetaDataPanelViewModel> metaDataDisplay_;
  std::shared_ptr<LoadMetadata> requestData_;
  std::optional<ItemData> currentData_;  // unfiltered
};

}  // namespace brindlow
