/*
 * Loads the listing behind a selection for four record types with one template. Load takes the
 * type's row from kListing, refreshes the cached listing unless the user works offline, and then
 * reads the cache in either case. It ends with the records set or with Fail and a text that
 * depends on the type and the connection.
 */
#include "web/SelectionLoaders.h"

#include "shell/Managers.h"
#include "web/ConnectionValidationManager.h"

namespace brindlow {

namespace {

// How each kind of listing is refreshed and read, and what it is called.
template <class Record>
struct Listing {
  // An empty plural is also a switch: Load then builds the error from FailurePrefix.
  std::string_view kind, plural;
  Arrival (FileCacheManager::*download)(bool);
  std::optional<std::vector<std::shared_ptr<Record>>> (FileCacheManager::*read)();
  bool sendsHome;
};

// Only the specializations below have values, so a new record type needs its own here and an
// instantiation at the end.
template <class Record>
const Listing<Record> kListing;
template <>
const Listing<CADFile> kListing<CADFile>{"model", "Models", &FileCacheManager::DownloadModels,
                                         &FileCacheManager::RequestModels, false};
template <>
const Listing<ProjectFolder> kListing<ProjectFolder>{"project", "Projects", &FileCacheManager::DownloadProjects,
                                                     &FileCacheManager::RequestProjectFolders, true};
template <>
const Listing<Guide> kListing<Guide>{"guide", "", &FileCacheManager::DownloadGuides, &FileCacheManager::RequestGuides,
                                     false};
template <>
const Listing<PanoramicFile> kListing<PanoramicFile>{"panoramic", "Panoramics", &FileCacheManager::DownloadPanoramics,
                                                     &FileCacheManager::RequestPanoramics, true};

}  // namespace

template <class Record>
void SelectionLoad<Record>::Load() {
  const Listing<Record>& listing = kListing<Record>;
  const std::shared_ptr<FileCacheManager> cache = Managers::Get<FileCacheManager>();
  if (!cache) throw std::runtime_error("no file cache is registered");
  Arrival arrival;
  // When this is skipped the arrival keeps its default state, and what is in the cache decides.
  if (!ConnectionValidationManager::Instance().IsWorkingOffline())
    arrival = (cache.get()->*listing.download)(forceRefresh_);
  SetProcessing();
  // Read even after a failed download, so an older listing still counts. An empty list is a
  // success too; only a missing one leads to the errors below.
  if (auto records = (cache.get()->*listing.read)()) {
    records_ = std::move(*records);
    return;
  }
  const std::shared_ptr<WebClientManager> client = WebClientManager::Instance();
  if (listing.plural.empty()) {
    Fail(FailurePrefix() + arrival.Advice());
  } else if (client && client->IsEnabled()) {
    // The arrival's advice is added only while the client is on. Otherwise the text names the
    // cache as the place that has nothing.
    Fail(fmt::format("No {} are available.\n\n{}", listing.plural, arrival.Advice()));
  } else {
    // Set before Fail, so that it already holds when the failure is reported. For projects and
    // panoramics it becomes true, for models false.
    returnHomeError_ = listing.sendsHome;
    Fail(fmt::format("No {} are available in the Cache", listing.plural));
  }
}

template <class Record>
std::string SelectionLoad<Record>::FailurePrefix() const {
  return fmt::format("The {} selection is not available at this time.\n\n", kListing<Record>.kind);
}

// The member definitions are in this source file, so other files can link only against the types
// instantiated here.
template class SelectionLoad<CADFile>;
template class SelectionLoad<ProjectFolder>;
template class SelectionLoad<Guide>;
template class SelectionLoad<PanoramicFile>;

}  // namespace brindlow
