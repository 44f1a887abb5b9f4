// The listings of the current server cache. One that can't be fetched leaves the one before: people go on
// working with it offline.
#include <fstream>

#include "engine/core/Log.h"
#include "engine/data/Xml.h"
#include "shell/MainThreadInvoker.h"
#include "web/cache/FileCacheManager.h"
#include "web/cache/KeptListing.h"
#include "web/IsPlatformEnabled.h"
#include "web/records/FileListings.h"
#include "web/records/PanoramicRecords.h"

namespace brindlow {

using engine::Log;

namespace {

// One wording for both paths in DownloadModels, the transfer and the kept copy, so that people
// read the same name in either case.
constexpr const char* kModelList = "The list of models";

using Guides = std::vector<std::shared_ptr<Guide>>;

// Two stored forms are told apart by searching the text for the opening of an ArrayOfFolder
// element; without it the legacy reader has its turn. What neither can read throws, and
// ReadListing turns that into an empty result.
ProjectFolders ReadProjectFolders(std::string_view text, const engine::XmlRead& how) {
  if (text.find("<ArrayOfFolder") != text.npos) return engine::ReadXml<ProjectFolderList>(text, how).ProjectFolders;
  return engine::ReadXml<ProjectFolderListLegacy>(text, how).ProjectFolders;
}

}  // namespace

// A sign-in page or a proxy's notice may come with status 200: only what can be read takes the listing's place.
template <class Listing>
Arrival FileCacheManager::RefreshListing(const Path& file, const std::string& name, const Download& download,
                                         Listing (*read)(std::string_view, const engine::XmlRead&)) {
  const auto checked = [&](WebClientManager& client, const Path&, const ProgressCallback& report) {
    // The download goes to a name of its own in the listing's folder: a rename within one folder
    // replaces the listing in a single step, and two transfers never write to the same file. The
    // guid with this ending is also what RemoveLeftovers looks for, should the program end before
    // the remove below.
    const Path aside = file.parent_path() / (engine::Guid::New().ToText() + kPartFileEnding);
    return download(client, aside, report).Then([&, aside](Arrival arrival) {
      // HasArrived ends up true only if the transfer succeeded, the text could be parsed and the
      // rename worked. In the other cases the old listing has not been touched. The last remove
      // clears away a rejected download; after a successful rename it finds nothing to do.
      const bool isReadable = arrival && ReadListing(aside, read).has_value();
      std::error_code error;
      if (isReadable) std::filesystem::rename(aside, file, error);
      if (error) arrival = Arrival::NotStored(error);
      arrival.HasArrived = isReadable && !error;
      std::filesystem::remove(aside, error);
      return arrival;
    });
  };
  Arrival arrival = TransferOnce(file, checked);
  if (arrival)
    MainThreadInvoker::Invoke([name] { NewestArrived(name); });
  else
    TellOfKeptCopy(file, name, arrival);
  return arrival;
}

// A kept listing counts as arrived without asking the platform, unless a refresh is forced.
Arrival FileCacheManager::DownloadProjects(bool forceRefresh) {
  const auto server = CurrentServerCache();
  if (!server) return servers_->Failure();
  if (!forceRefresh && server->HasCachedProjects()) return {.HasArrived = true};
  return RefreshListing(server->ProjectsFile(), "The project folders", &WebClientManager::DownloadProjectDataAsync,
                        &ReadProjectFolders);
}

// Guides have no shortcut through the kept listing: with a server cache at hand, each call begins
// a refresh.
Arrival FileCacheManager::DownloadGuides(bool) {
  const auto server = CurrentServerCache();
  if (!server) return servers_->Failure();
  return RefreshListing<Guides>(server->GuidesFile(), "The list of guides", &WebClientManager::DownloadGuidesAsync);
}

Arrival FileCacheManager::DownloadPanoramics(bool) {
  const auto server = CurrentServerCache();
  if (!server) return servers_->Failure();
  return RefreshListing<PanoramicPackageXMLHandler>(server->PanoramasFile(), "The list of panoramas",
                                                    &WebClientManager::DownloadPanoramicDataAsync);
}

Arrival FileCacheManager::DownloadModels(bool forceRefresh) {
  const auto server = CurrentServerCache();
  if (!server) return servers_->Failure();
  // Asked for before the listing: a change in between is then found the next time.
  const std::string checksum = GetModelDataChecksum();
  // Equal checksums spare the transfer. If one was kept but none can be had now, the kept listing
  // stays in use and people are told so. With none kept, the listing is fetched even if its file
  // exists, because nothing tells how old it is.
  if (!forceRefresh && std::filesystem::exists(server->ModelsFile())) {
    const std::string last = server->Checksum();
    if (!last.empty() && checksum == last) return {.HasArrived = true};
    if (!last.empty() && checksum.empty()) {
      TellOfKeptCopy(server->ModelsFile(), kModelList);
      return {};
    }
  }
  Arrival arrival =
      RefreshListing<CADFiles>(server->ModelsFile(), kModelList, &WebClientManager::DownloadAllModelDataAsync);
  // Noted only once the listing has arrived. Stored after a failed transfer, the new checksum
  // would match the next time and the old listing would pass for the current one.
  if (arrival && !checksum.empty()) server->UpdateChecksumValue(checksum);
  return arrival;
}

std::string FileCacheManager::ReadText(const Path& file) {
  // Read in pieces of 1 MiB so that progress can be shown: a file of 2.5 MiB takes three, with
  // progress set to 0, 0.4 and 0.8. An empty file skips the loop, and with it the division by its
  // size. A file that can't be opened or has become shorter leaves the stream failed, which throws
  // below.
  constexpr size_t kPiece = 1 << 20;
  std::string text(std::filesystem::file_size(file), '\0');
  std::ifstream stream(file, std::ios::binary);
  for (size_t done = 0; done < text.size() && stream; done += kPiece) {
    stream.read(text.data() + done, static_cast<std::streamsize>(std::min(kPiece, text.size() - done)));
    readProgress_ = static_cast<float>(done) / static_cast<float>(text.size());
  }
  if (!stream) throw std::runtime_error(fmt::format("{} can't be read", file.string()));
  return text;
}

// Gives nothing both for a file that isn't there and for one that can't be read; only the second
// is logged. Progress goes back to 0 in either case, so a failed read leaves no half-filled bar.
template <class Listing>
std::optional<Listing> FileCacheManager::ReadListing(const Path& file,
                                                     Listing (*read)(std::string_view, const engine::XmlRead&)) {
  std::optional<Listing> listing;
  try {
    if (std::filesystem::exists(file)) listing = read(ReadText(file), {.source = file.native()});
  } catch (const std::exception& error) {
    Log::Warning("[Cache] {}", error.what());
  }
  readProgress_ = 0;
  return listing;
}

std::optional<ProjectFolders> FileCacheManager::RequestProjectFolders() {
  const auto server = CurrentServerCache();
  if (!server) return std::nullopt;
  return ReadListing(server->ProjectsFile(), &ReadProjectFolders);
}

std::optional<CADFiles> FileCacheManager::RequestModels() {
  const auto server = CurrentServerCache();
  if (!server) return std::nullopt;
  auto models = ReadListing<CADFiles>(server->ModelsFile());
  if (models)
    for (const std::shared_ptr<CADFile>& model : *models) model->SetExperienceReferences();
  return models;
}

std::optional<std::vector<std::shared_ptr<Guide>>> FileCacheManager::RequestGuides() {
  const auto server = CurrentServerCache();
  return server ? ReadListing<Guides>(server->GuidesFile()) : std::nullopt;
}

std::optional<std::vector<std::shared_ptr<PanoramicFile>>> FileCacheManager::RequestPanoramics() {
  const auto server = CurrentServerCache();
  if (!server) return std::nullopt;
  auto listing = ReadListing<PanoramicPackageXMLHandler>(server->PanoramasFile());
  if (!listing) return std::nullopt;
  return std::move(listing->NonProcFile);
}

Reply<std::shared_ptr<CADFile>> FileCacheManager::FindRecord(engine::Guid id, bool includeThumbnail) {
  // The offline error is set beforehand, so it stands when the platform is switched off. An answer
  // with neither record nor error is final, and no kept record is offered in its place. After an
  // error the kept record is added but the error stays, so the caller can get both.
  Reply<std::shared_ptr<CADFile>> reply{{}, kWorkingOffline};
  if (IsPlatformEnabled()) reply = WebClientManager::Instance()->GetCADFileAsync(id, includeThumbnail).Result();
  if (reply) return reply;
  if (reply.Error.empty()) return {nullptr, ""};
  if (std::shared_ptr<CADFile> kept = KeptRecord(id)) reply.Result = std::move(kept);
  return reply;
}

// That of the file which is here, with its picture; else the listing's.
std::shared_ptr<CADFile> FileCacheManager::KeptRecord(engine::Guid id) {
  const std::shared_ptr<ServerCacheHandler> server = CurrentServerCache();
  if (!server) return nullptr;
  const std::shared_ptr<CADFile> file = server->GetModelByID(id);
  return file ? file : keptListing_->Find(server->ModelsFile(), id);
}

CADFiles FileCacheManager::RequestImages() {
  CADFiles images;
  for (const auto& file : RequestPanoramics().value_or(std::vector<std::shared_ptr<PanoramicFile>>()))
    images.push_back(CADFileFromPanoramic(*file));
  return images;
}

// Empty if there is no client or the answer holds no checksum; DownloadModels treats both alike.
std::string FileCacheManager::GetModelDataChecksum() {
  const auto client = WebClientManager::Instance();
  return client ? client->GetModelDataChecksumAsync(true).Result().Result.value_or("") : "";
}

}  // namespace brindlow
