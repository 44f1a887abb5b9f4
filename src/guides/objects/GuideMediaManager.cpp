/*
 * Makes the guide's media items in the scene and fetches the files they show. The listing of media
 * is requested on waking, and a file request waits for it so that it can give the file cache the
 * listed date. Cache access and image decoding run in jobs, and the texture and sprite are made
 * afterwards in the routine that awaited them. Loading a guide makes the items one after another
 * and holds each failure on the start panel until it is closed. An item that succeeds is handed to
 * GuideModelsManager, which keeps the list of loaded objects.
 */
#include "guides/objects/GuideMediaManager.h"

#include <stdexcept>

#include "engine/core/Log.h"
#include "engine/core/World.h"
#include "engine/data/Fields.h"
#include "engine/render/Texture.h"
#include "engine/scene/Template.h"
#include "engine/ui/Sprite.h"
#include "guides/model/GuideData.h"
#include "guides/model/GuideDataManager.h"
#include "guides/model/GuidesManager.h"
#include "guides/objects/GuideModelsManager.h"
#include "guides/objects/GuidesMediaItem.h"
#include "guides/ui/GuideStartPanel.h"
#include "shell/Managers.h"
#include "shell/SceneObjectExtensions.h"
#include "web/cache/FileCacheManager.h"
#include "web/PlainFiles.h"

using namespace engine;

namespace brindlow {

COMPONENT(GuideMediaManager, FIELD(mediaHolder_).Required(), FIELD(largeImagePanel_).Required(),
          FIELD(smallImagePanel_).Required(), FIELD(videoPanel_).Required(), FIELD(imageSprite_).Required(),
          FIELD(videoSprite_).Required(), FIELD(pointCloudSprite_).Required())

namespace {

GuideMediaManager::SpritePtr SpriteOf(std::string name, Image image) {
  // Clamping keeps the colours of one edge from bleeding into the opposite one when the picture is
  // filtered.
  const TextureOptions options{.wrap = TextureWrap::Clamp};
  return Sprite::Of(std::make_shared<Texture>(std::move(name), std::move(image), options));
}

// Waits until the user has read it, since the next one would take its place.
Routine ShowError(std::string message) {
  GuideStartPanel::Instance->ShowErrorPanel("Error:", message);
  co_await Until([] { return !GuideStartPanel::Instance->IsShowingError(); });
}

}  // namespace

void GuideMediaManager::OnWake() {
  // The first manager to wake stays the Instance; a later one still fetches a listing of its own.
  if (!Instance) Instance = this;
  fetchingList_ = StartRoutine(FetchMediaList());
}

// Files -----------------------------------------------------------------------------------------------

Routine GuideMediaManager::FetchMediaList() {
  mediaList_ = co_await StartJob([] { return FetchPlainFiles(kMediaListing, kGuideMediaType); });
}

Task<std::filesystem::path> GuideMediaManager::RequestMediaFile(int mediaIndex) {
  // Id and name are copied before the first wait, so the guide's data isn't read again after it.
  const Guid id = GuideData().GetMediaId(mediaIndex);
  const std::string name = GuideData().GetMediaName(mediaIndex);
  if (fetchingList_) co_await Finished(fetchingList_);
  // With the listing's date a cached copy counts as fresh.
  const auto listed = std::ranges::find(mediaList_, id, [](const auto& file) { return file->Id; });
  // An id that isn't listed, as when the listing is empty, takes the current time, and the request
  // still goes ahead.
  const DateTime date = listed != mediaList_.end() ? (*listed)->ModifiedDate : DateTime::UtcNow();
  // Captures copies, as the job must not depend on this manager or the guide's data.
  const auto request = [id, name, date] {
    const std::shared_ptr<FileCacheManager> cache = Managers::Get<FileCacheManager>();
    return cache ? cache->RequestGuideMedia(id, name, date) : std::nullopt;
  };
  const FileCacheManager::FilePath file = co_await StartJob(request);
  if (!file) throw std::runtime_error("The file could not be fetched.");
  co_return *file;
}

Task<GuideMediaManager::SpritePtr> GuideMediaManager::GetMediaImageData(int mediaIndex) {
  const Data::Media& media = *GuideData().Media().at(mediaIndex);
  // What is no image is answered without fetching anything, and a sprite the record already holds
  // is reused.
  if (!media.IsImage()) co_return videoSprite_;
  if (media.HasImageSprite()) co_return media.ImageSprite();
  // Taken now, because the record behind the reference may change during the waits below.
  const std::string name = media.Name();
  const std::filesystem::path file = co_await RequestMediaFile(mediaIndex);
  const auto decode = [file] {
    std::string fault;
    Image image = Image::Load(file, &fault);
    if (image.IsEmpty()) throw std::runtime_error(fault);
    return image;
  };
  Image image = co_await StartJob(decode);
  co_return SpriteOf(name, std::move(image));
}

GuideMediaManager::SpritePtr GuideMediaManager::GetSprite(std::span<const uint8_t> bytes) {
  Image image = Image::Decode(bytes);
  return image.IsEmpty() ? nullptr : SpriteOf("Guide media", std::move(image));
}

// Items -----------------------------------------------------------------------------------------------

Routine GuideMediaManager::LoadGuideMedia() {
  // Both sizes are read anew on each round, since the routine is suspended between items and the
  // guide may change meanwhile.
  for (int media = 0; media < std::ssize(GuideData().Media()); ++media) {
    for (int instance = 0; instance < std::ssize(GuideData().Media()[media]->Instances()); ++instance) {
      GuideStartPanel::Instance->ShowLoadingProgressPanel(
          fmt::format("Loading media: '{}'", GuideData().GetMediaName(media)));
      if (!co_await CreateItemFromData(media, instance)) break;  // its other places would only name it again
      co_await NextFrame();
    }
  }
  // Also set when some media were skipped, so it says that the pass is over, not that everything
  // is there.
  guideMediaLoaded_ = true;
  GuideStartPanel::Instance->HideProgressPanel();
}

Routine GuideMediaManager::CreateMediaItemFromData(int mediaIndex, int instanceIndex) {
  co_await CreateItemFromData(mediaIndex, instanceIndex);
}

Task<bool> GuideMediaManager::CreateItemFromData(int mediaIndex, int instanceIndex) {
  if (GuideData().MediaExistsOnServer(mediaIndex)) co_return co_await CreateItem(mediaIndex, instanceIndex);
  co_await ShowError(
      fmt::format("Failed to find media '{}' \nwith Id {} \non the server. The media will not be loaded.",
                  GuideData().GetMediaName(mediaIndex), GuideData().GetMediaId(mediaIndex).ToText()));
  co_return false;
}

Routine GuideMediaManager::CreateNewMediaItem(int mediaIndex) {
  co_await CreateItem(mediaIndex, std::nullopt);
}

Task<bool> GuideMediaManager::CreateItem(int mediaIndex, std::optional<int> instanceIndex) {
  const std::string name = GuideData().GetMediaName(mediaIndex);
  const Ref<GuidesMediaItem> item = World::Get().Create(name, mediaHolder_)->Add<GuidesMediaItem>();
  std::string message;
  try {
    // The item joins the loaded objects only once it is initialised, so a failed one never has to
    // be taken off that list.
    if (instanceIndex)
      co_await item->InitialiseFromData(mediaIndex, *instanceIndex);
    else
      co_await item->InitialiseAsNew(mediaIndex);
    GuideModelsManager::Instance->AddToLoadedObjects(*item);
    co_return true;
  } catch (const std::runtime_error& failure) {
    // Only the text is made here: C++ allows no co_await inside a handler, so the message is shown
    // after it.
    message = fmt::format("Failed to load media: {}. {}", name, failure.what());
  }
  Log::Warning("{}", message);
  World::Get().Destroy(&item->Owner());
  co_await ShowError(message);
  co_return false;
}

void GuideMediaManager::UnloadAllMedia() {
  TransformExtensions::RemoveContents(mediaHolder_);
  guideMediaLoaded_ = false;
}

}  // namespace brindlow
