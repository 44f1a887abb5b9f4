/*
 * Compares the program's downloads and listings with plain libcurl and pugixml doing the same
 * work, and times its cache of files. The first two report ratios, which depend less on the speed
 * of the machine than times do. The cache is filled with 50,000 models first, then one request and
 * one addition are timed.
 */
#include <curl/curl.h>
#include <pugixml.hpp>

#include "../support/FileServer.h"
#include "../support/TempFolder.h"
#include "Bench.h"
#include "engine/core/World.h"
#include "engine/data/Xml.h"
#include "web/cache/ServerCacheHandler.h"
#include "web/WebClientManager.h"

using namespace brindlow;

namespace {

// 1 GiB, or 1,073,741,824 bytes.
constexpr size_t kFileBytes = size_t{1} << 30;

// Without a write function of its own, libcurl writes with fwrite to the FILE* given as
// CURLOPT_WRITEDATA, so nothing but the library is timed.
void PlainDownload(const std::string& address, const std::filesystem::path& path) {
  CURL* curl = curl_easy_init();
  FILE* file = std::fopen(path.c_str(), "wb");
  curl_easy_setopt(curl, CURLOPT_URL, address.c_str());
  curl_easy_setopt(curl, CURLOPT_WRITEDATA, file);
  curl_easy_perform(curl);
  std::fclose(file);
  curl_easy_cleanup(curl);
}

}  // namespace

// Taking 1 / 0.7, or about 1.43, times as long means 70 percent of the plain library's speed.
FIGURES(Download, {"web.download", "of the plain library's time", 1 / 0.7}) {
  const engine::World world;
  const FileServer server(kFileBytes);
  const TempFolder folder;
  WebClientManager::Create(server.Address());
  const double plain = bench::BestOf(3, [&] { PlainDownload(server.Address() + "/a", folder / "plain"); });
  const double ours = bench::BestOf(3, [&] {
    // Each run asks for a new id, so it can't be served with what an earlier run fetched. Result()
    // keeps the run going until the download has ended.
    WebClientManager::Instance()
        ->DownloadCADModelAsync(engine::Guid::New(), folder / "ours", nullptr, [](float) {})
        .Result();
  });
  bench::Report("web.download", ours / plain);
}

// 20,000 models with thumbnails.
FIGURES(Listing, {"web.listing", "times the plain parse", 4}) {
  CADFiles files;
  for (int i = 0; i < 20'000; ++i) {
    auto file = std::make_shared<CADFile>();
    file->Id = engine::Guid::New();
    file->Name = "Pump " + std::to_string(i);
    // The cast keeps the low eight bits, so the pictures' contents repeat every 256 models.
    file->Image.assign(1500, static_cast<uint8_t>(i));
    file->FileSize = i * 1000;
    file->ModifiedDate = engine::DateTime(2026, 1, 5, 8);
    file->Folder = "Hall 3";
    file->Experiences.push_back(
        std::make_shared<Experience>(engine::Guid::New(), "Layout", "FactoryLayout", file->ModifiedDate, "Layout.exp"));
    files.push_back(std::move(file));
  }
  const std::string text = engine::WriteXml(files);
  files.clear();
  // The plain parse only builds pugixml's tree, while the program's reading also makes the records
  // from it; hence a ratio well above 1 is to be expected.
  const double plain = bench::BestOf(5, [&] {
    pugi::xml_document document;
    document.load_buffer(text.data(), text.size());
  });
  const double ours = bench::BestOf(5, [&] { bench::Use(engine::ReadXml<CADFiles>(text)); });
  bench::Report("web.listing", ours / plain);
}

FIGURES(Cache, {"cache.request", "ms", 1}, {"cache.add", "ms", 1}) {
  const engine::World world;
  const TempFolder folder;
  const auto cache = ServerCacheHandler::Open(folder / "cache", folder / "persistent");
  std::vector<std::string> ids;
  auto file = std::make_shared<CADFile>();
  // The one record is reused with a fresh id for each entry, and the ids are kept as text for the
  // request below.
  for (int i = 0; i < 50'000; ++i) {
    file->Id = engine::Guid::New();
    ids.push_back(file->Id.ToText());
    cache->AddToCachedUnderstanding(std::make_shared<ModelCachedFile>(folder / "x", file));
  }
  bench::Report("cache.request",
                bench::BestOf(20, [&] { bench::Use(cache->GetCachedStatus(CachedFileType::Model, ids[31'415])); }));
  bench::Report("cache.add", bench::BestOf(20, [&] {
                  // A new id in every run makes it a real addition, not the replacement of an
                  // entry already there.
                  file->Id = engine::Guid::New();
                  cache->AddToCachedUnderstanding(std::make_shared<ModelCachedFile>(folder / "x", file));
                }));
}
