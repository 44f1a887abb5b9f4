// Listings: pages for the model browser, and whole ones for the cache.
#include "engine/core/Log.h"
#include "engine/core/Tasks.h"
#include "shell/TrueOrFalse.h"
#include "web/ListingPageQuery.h"
#include "web/PreferenceManager.h"
#include "web/WebClientManager.h"

namespace brindlow {

using engine::Job;

Job<ListingPageResult> WebClientManager::DownloadSelectableDataPageAsync(std::shared_ptr<BaseListingPageQuery> query) {
  return Run([query = std::move(query)](WebClientManager& self) -> ListingPageResult {
    if (!self.isEnabled_) return {.Error = kWorkingOffline};
    const Reply<HttpReply> reply = self.Send({.Address = query->GetPaginatedQueryURL()});
    if (!reply) return {.Error = reply.Error};
    if (reply.Result->Status != 200) return {.Error = RefusalText(*reply.Result)};
    std::unique_ptr<BaseSelectablesPage> page;
    try {
      page = query->ReadPage(reply.Result->Body);
    } catch (const std::exception& error) {
      return {.Error = self.ErrorHandler(&*reply.Result, error)};
    }
    if (!page) return {};
    ListingPageResult result{.TotalCount = page->Total, .Query = query};
    result.Selectables.assign(query->SelectablesAlreadyOnPage.begin(), query->SelectablesAlreadyOnPage.end());
    const Selectables items = page->GetSelectables();
    result.Selectables.insert(result.Selectables.end(), items.begin(), items.end());
    return result;
  });
}

Job<Reply<std::shared_ptr<CADFile>>> WebClientManager::GetCADFileAsync(engine::Guid modelID, bool includeThumbnail) {
  return Run([=](WebClientManager& self) -> Reply<std::shared_ptr<CADFile>> {
    Reply<CADFiles> files =
        self.GetXML<CADFiles>(fmt::format("/Models/{}/info?image={}", modelID.ToText(), TrueOrFalse(includeThumbnail)));
    if (files && !files.Result->empty()) {
      files.Result->front()->SetExperienceReferences();
      return {std::move(files.Result->front()), ""};
    }
    if (!engine::AreJobsEnding())  // the program's end breaks the call off
      engine::Log::Error("GetCADFileAsync({}) Error: {}", modelID.ToText(), files.Error);
    return {{}, files.Error};
  });
}

Job<Reply<std::vector<std::shared_ptr<Guide>>>> WebClientManager::GetGuidesAsync() {
  return Run([](WebClientManager& self) { return self.GetXML<std::vector<std::shared_ptr<Guide>>>("Guides"); });
}

Job<Reply<std::vector<LibraryComponentCategory>>> WebClientManager::GetLibraryComponentCategoriesAsync() {
  return Run([](WebClientManager& self) -> Reply<std::vector<LibraryComponentCategory>> {
    auto page =
        self.GetXML<LibraryComponentCategoryPage>("/LibraryComponents/Categories?ContentCounts=true&HideCommon=false");
    if (!page) return {{}, page.Error};
    return {std::move(page.Result->LibraryComponentCategories), ""};
  });
}

Job<Reply<std::string>> WebClientManager::GetModelDataChecksumAsync(bool useMinimalChecksum) {
  return Run([=](WebClientManager& self) {
    return self.GetText(useMinimalChecksum ? "models/checksum?includeexp=true" : "binarymodels?crc_only=true");
  });
}

Job<Arrival> WebClientManager::DownloadAllModelDataAsync(std::filesystem::path fileName, ProgressCallback progress) {
  const int seconds = PreferenceManager::Instance().ModelListingTimeoutSeconds();
  if (seconds > 0)
    engine::Log::Info(
        "[WebServer] Custom Model Listing Web Call Timeout value obtained, setting /models call timeout to {} seconds",
        seconds);
  return Download("models", std::move(fileName), std::move(progress), nullptr, seconds > 0 ? seconds : TIMEOUT);
}

Job<Arrival> WebClientManager::DownloadProjectDataAsync(std::filesystem::path fileName, ProgressCallback progress) {
  return Download(
      "/userdata/folders?recursive=true&includereadonly=true&includeallusers=true&contentcounts=true&"
      "IncludeOrphaned=true",
      std::move(fileName), std::move(progress));
}

Job<Arrival> WebClientManager::DownloadGuidesAsync(std::filesystem::path fileName, ProgressCallback progress) {
  return Download("Guides", std::move(fileName), std::move(progress));
}

Job<Arrival> WebClientManager::DownloadPanoramicDataAsync(std::filesystem::path fileName, ProgressCallback progress) {
  return Download("360Viewer", std::move(fileName), std::move(progress));
}

Job<Arrival> WebClientManager::DownloadScanDataAsync(std::filesystem::path fileName, ProgressCallback progress) {
  return Download("NonProc", std::move(fileName), std::move(progress));
}

Job<Arrival> WebClientManager::DownloadDocumentDataAsync(std::filesystem::path fileName, ProgressCallback progress) {
  return Download("NonProc?datatype=Document", std::move(fileName), std::move(progress));
}

}  // namespace brindlow
