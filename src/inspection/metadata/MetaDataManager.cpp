/*
 * Takes a picked part from request to display: it starts the load, opens the panel and looks at
 * both once a frame until the load completes or the panel is closed. A newer pick cancels the one
 * before. The record is kept unfiltered, so that a changed filter can be applied without another
 * request.
 */
#include "inspection/metadata/MetaDataManager.h"

#include "engine/core/Log.h"
#include "engine/data/Fields.h"
#include "inspection/metadata/MetaDataFilteringPanel.h"
#include "inspection/metadata/MetaDataPanelViewModel.h"
#include "shell/ApplicationManager.h"

namespace brindlow {

COMPONENT(MetaDataManager)

void MetaDataManager::ShowData(const std::string& name, LoadMetadata::Request requestData) {
  metaDataDisplay_ = dynamic_cast<MetaDataPanelViewModel*>(ApplicationManager::Instance().MetaDataDisplay().Get());
  if (!metaDataDisplay_) return;
  if (requestData_) requestData_->CancelLoad();
  requestData_ = std::make_shared<LoadMetadata>(std::move(requestData));
  requestData_->LoadInBackgroundAsync();
  // Has to come before the routine starts, because it resets the closed flag that the routine
  // polls.
  metaDataDisplay_->ShowPanel(name, *this);
  StartRoutine(LoadData(requestData_));
}

void MetaDataManager::Close() {
  if (IMetaDataPanel* panel = ApplicationManager::Instance().MetaDataDisplay()) panel->MinimisePanel();
}

engine::Routine MetaDataManager::LoadData(std::shared_ptr<LoadMetadata> request) {
  do {
    co_await engine::NextFrame();
    // Checked after each wait, since a newer pick may have come meanwhile. requestData_ then
    // belongs to that pick and must be left alone.
    if (request->WasCancelled() || !metaDataDisplay_) co_return;
  } while (!request->IsComplete() && !metaDataDisplay_->WasClosed());

  requestData_ = nullptr;
  // Closing wins over a load that completed in the same frame.
  if (metaDataDisplay_->WasClosed()) {
    request->CancelLoad();
    metaDataDisplay_->ShowNoPart();  // shown if the panel is opened from the list of panels
  } else if (request->IsError()) {
    metaDataDisplay_->ShowError("Error: " + request->Error());
  } else {
    // The record is present here, because an empty answer was turned into an error by the load.
    ManageNewMetaData(*request->Metadata());
  }
}

void MetaDataManager::ManageNewMetaData(ItemData data) {
  // Goes before filtering, which would empty the categories that the filter does not know.
  metaDataDisplay_->FilteringPanel().AddNewItemDataToFilteringDictionary(data);
  currentData_ = std::move(data);
  RefilterAndDisplayCurrentData();
}

void MetaDataManager::RefilterAndDisplayCurrentData() {
  if (!currentData_) return engine::Log::Error("There is no current metadata");
  metaDataDisplay_->DisplayData(metaDataDisplay_->FilteringPanel().GetFilteredItemData(*currentData_));
}

}  // namespace brindlow
