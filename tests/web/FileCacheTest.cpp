/*
 * These tests drive the file cache against a server process of their own and real files in a
 * temporary folder. The fixture creates the cache manager and the web client, signs in and waits
 * for the background jobs; a test then changes the server's behaviour with switches such as
 * "fail-every=1" and asks the cache for files or records. What counts is what the cache returns,
 * what lies on disk and how many requests the server logged. Jobs run on worker threads while
 * follow-up work needs frames of the world, so tests wait by running frames. The tests near the
 * end fork child processes, kill or end them, and examine the folder they leave.
 */
#include <sys/resource.h>
#include <sys/wait.h>
#include <unistd.h>

#include <csignal>
#include <fstream>

#include <gmock/gmock.h>
#include <gtest/gtest.h>

#include "../support/FileServer.h"
#include "../support/TempFolder.h"
#include "engine/core/Clock.h"
#include "engine/core/Workers.h"
#include "engine/core/World.h"
#include "engine/data/File.h"
#include "engine/data/Xml.h"
#include "shell/Managers.h"
#include "Switch.h"
#include "web/cache/CacheFileName.h"
#include "web/cache/FetchNeeds.h"
#include "web/ExperienceLoading.h"
#include "web/ModelRecords.h"
#include "web/PlainFiles.h"
#include "web/SelectionLoaders.h"

using namespace brindlow;
using engine::DateTime;
using engine::Guid;
using testing::ElementsAre;
namespace fs = std::filesystem;

namespace {

// Most tests ask for this one model. The date has to match the server's own record of it, because
// ProgressEndsAsTheOutcomeSays compares the two.
const Guid kLine = *Guid::Parse("7e571000-0000-4000-8000-000000000001");
const DateTime kLineDate = *DateTime::Parse("2026-01-05T08:00:00Z");

class FileCacheTest : public testing::Test {
 protected:
  FileCacheTest() {
    // Set before the manager is made, so that whatever reads the variable from then on finds the
    // test's own folder.
    setenv("BRINDLOW_XR_DATA", (folder_ / "data").c_str(), 1);
    Open();
    WebClientManager::Create(server_.Address());
    EXPECT_EQ(Client().CheckValidOstrelAsync().Result(), "");
    EXPECT_EQ(Client().SignInAsync(PlatformProcess::kUser, PlatformProcess::kPassword).Result(), "");
    // One frame is run by hand, since RunUntil runs none at all if its condition holds at the
    // start.
    world_.RunFrame(0.01);
    RunUntil([] { return !engine::Workers::HasJobs(); });  // the server's cache is in use by then
  }
  ~FileCacheTest() override {
    RunUntil([] { return !engine::Workers::HasJobs(); });  // they use the cache, which ends on the main thread
    // The body of a destructor runs before the members are destroyed, so the manager ends while
    // its folder and the server still exist.
    Managers::Remove(Managers::Get<FileCacheManager>());
  }
  // The derived manager is registered as FileCacheManager, the type under which Cache() looks it
  // up. Tests call this again after removing the manager, which amounts to a restart of the
  // program on the same folder.
  void Open() { Managers::Add<FileCacheManager>(std::make_shared<TutorialSupportedCacheManager>(folder_ / "common")); }
  // Looked up at each call, because tests replace the manager. A reference kept from before
  // Managers::Remove must not be used afterwards.
  FileCacheManager& Cache() { return *Managers::Get<FileCacheManager>(); }
  WebClientManager& Client() { return *WebClientManager::Instance(); }
  // The leading colons are needed: inside the class the member hides the free function of the same
  // name.
  void Switch(const std::string& switches) { ::Switch(server_, switches); }
  // Reads the log that the server writes in its state folder. A line counts once however often it
  // contains the text, and a log that can't be opened gives 0.
  int CountTransfers(std::string_view request) {
    std::ifstream log(server_.StateFolder() / "log.txt");
    int count = 0;
    for (std::string line; std::getline(log, line);) count += line.find(request) != line.npos;
    return count;
  }
  // Gives up without a word after 2000 rounds of at least 5 ms, so about ten seconds at the least.
  // Callers therefore have to check afterwards that what they waited for has come.
  void RunUntil(const std::function<bool()>& test) {
    for (int i = 0; i < 2000 && !test(); ++i) {
      std::this_thread::sleep_for(std::chrono::milliseconds(5));
      world_.RunFrame(0.005);
    }
  }

  // Members are destroyed from the last to the first: the server goes before the folder, and the
  // world outlives both.
  engine::World world_;
  TempFolder folder_;
  PlatformProcess server_;
};

}  // namespace

// Goes from a normal download through a lost record to a restart with no server behind it. After
// each step the same file has to be found.
TEST_F(FileCacheTest, ModelsOutliveTheServer) {
  const auto file = Cache().RequestCADModel(kLine, kLineDate, nullptr);
  ASSERT_TRUE(file);
  // The date of the version is kept as the file's own time on disk, which is what later tells a
  // fresh copy from an old one.
  EXPECT_EQ(DateTime::FromFile(fs::last_write_time(*file)), kLineDate);
  Cache().DownloadModels(false);
  EXPECT_TRUE(Cache().GetCachedStatus(CachedFileType::Model, kLine));
  // As if the program had ended before the file was recorded.
  ServerCacheHandler& server = *Cache().CurrentServerCache();
  // Only the entry goes; the file stays on disk, so the next request can find it and record it
  // again.
  server.RemoveFromCachedUnderstanding(server.GetCachedFileByID(CachedFileType::Model, kLine.ToText()));
  EXPECT_EQ(Cache().RequestCADModel(kLine, kLineDate, nullptr), file);
  EXPECT_TRUE(Cache().GetCachedStatus(CachedFileType::Model, kLine));

  Managers::Remove(Managers::Get<FileCacheManager>());
  Open();
  // The new client points to an address where no server of this test listens, so whatever succeeds
  // from here on comes from disk.
  WebClientManager::Create("http://127.0.0.1:1");
  EXPECT_TRUE(Cache().GetCachedStatus(CachedFileType::Model, kLine));
  EXPECT_EQ(Cache().RequestCADModel(kLine, kLineDate, nullptr), file);
  // Asks for a new listing, which can't arrive. The five models checked below must come from the
  // listing stored before.
  Cache().DownloadModels(true);
  const auto models = Cache().RequestModels();
  ASSERT_TRUE(models);
  EXPECT_EQ(models->size(), 5u);
  EXPECT_EQ(Cache().CurrentServerCache()->GetCachedModels().at(0)->Name, "Packing line");
}

// A broken transfer must leave nothing that passes for the file, and must not harm an older copy.
// The steps alternate between a transfer that is cut and one that is not.
TEST_F(FileCacheTest, OnlyWholeAndFreshFilesCount) {
  const auto model = Cache().GetModel(kLine, false);
  const std::shared_ptr<Experience> experience = model->Experiences.at(0);
  const auto request = [&](const DateTime& date) {
    return Cache().RequestExperience(kLine, "a.exp", experience->Id, date, false, nullptr);
  };
  Switch("cut-after=3");
  EXPECT_FALSE(request(kLineDate));
  // An experience is stored under the model's id followed by its file name, here the id and
  // "a.exp".
  EXPECT_TRUE(fs::is_empty(Cache().CachePath()) || !fs::exists(Cache().CachePath() / (kLine.ToText() + "a.exp")));

  Switch("cut-after=0");
  const auto file = request(kLineDate);
  ASSERT_TRUE(file);
  // Four bytes of our own mark the copy: if a request fetched the file anew, the size would
  // change. Writing also changes the file's time, so the next line sets it back to the date that
  // counts as fresh.
  std::ofstream(*file) << "mine";
  fs::last_write_time(*file, kLineDate.ToFile());
  request(kLineDate);
  EXPECT_EQ(fs::file_size(*file), 4u);  // fresh
  Switch("cut-after=3");
  EXPECT_FALSE(request(kLineDate + 60));  // an old copy doesn't pass for the new one
  EXPECT_EQ(fs::file_size(*file), 4u);    // but stays, and stays old
  Switch("cut-after=0");
  request(kLineDate + 60);
  EXPECT_GT(fs::file_size(*file), 4u);
  // Only experiences that a user can select are listed here, so the expected count depends on the
  // record.
  EXPECT_EQ(Cache().CurrentServerCache()->GetCachedExperiences().size(), experience->IsUserSelectable() ? 1u : 0u);
}

TEST_F(FileCacheTest, OnlyAListingThatCanBeReadReplacesTheLastOne) {
  Cache().DownloadModels(false);
  const std::string checksum = Cache().CurrentServerCache()->Checksum();
  // This server answers with 100 bytes that are no listing of models. The transfer itself
  // succeeds, so the content has to be what makes the cache refuse it.
  const FileServer notice(100);
  WebClientManager::Create(notice.Address());
  Client().SetEnabled(true);
  Cache().DownloadModels(true);
  const auto models = Cache().RequestModels();
  ASSERT_TRUE(models);
  EXPECT_EQ(models->size(), 5u);
  // The checksum belongs to the stored listing. Had it changed while the old models stayed, the
  // two would no longer fit together.
  EXPECT_EQ(Cache().CurrentServerCache()->Checksum(), checksum);
}

TEST_F(FileCacheTest, AListingThatCannotBeStoredTellsWhy) {
  // Makes a new loader for each call, so that the error of the first load can't show up in the
  // second.
  const auto errorOfLoad = [&] {
    const auto load = std::make_shared<LoadModelSelection>(true);
    load->LoadInBackground();
    RunUntil([&] { return load->IsComplete(); });
    return load->Error();
  };
  rlimit limit{};
  getrlimit(RLIMIT_FSIZE, &limit);
  // Only the soft limit drops to 0. A process without privileges could not raise the hard limit
  // again, and the limit has to be put back below.
  const rlimit noFiles{0, limit.rlim_max};
  // By default this signal ends the process. While it is ignored, a write beyond the limit fails
  // with EFBIG instead, whose text is the "File too large" expected below.
  signal(SIGXFSZ, SIG_IGN);
  setrlimit(RLIMIT_FSIZE, &noFiles);
  const std::string error = errorOfLoad();
  // Put back before anything is checked, since the limit holds for all files this process writes,
  // including a test log.
  setrlimit(RLIMIT_FSIZE, &limit);
  EXPECT_EQ(error, "No Models are available.\n\nFiles can't be stored on this computer: File too large.");

  // Now storing works and the server fails, so the same headline must be followed by a different
  // reason.
  Switch("fail-every=1&fail-silently=1");
  EXPECT_EQ(errorOfLoad(),
            "No Models are available.\n\nThe web service answered \"Internal Server Error\". Please try again later.");
}

// The entry is lost as in ModelsOutliveTheServer, but here the server fails as well. Only the file
// on disk can lead to the answer and to the new record.
TEST_F(FileCacheTest, AFileThatIsThereIsGivenWithoutAskingThePlatform) {
  const auto file = Cache().RequestCADModel(kLine, kLineDate, nullptr);
  Cache().DownloadModels(false);
  ServerCacheHandler& server = *Cache().CurrentServerCache();
  server.RemoveFromCachedUnderstanding(server.GetCachedFileByID(CachedFileType::Model, kLine.ToText()));
  Switch("fail-every=1");
  EXPECT_EQ(Cache().RequestCADModel(kLine, kLineDate, nullptr), file);
  EXPECT_TRUE(Cache().GetCachedStatus(CachedFileType::Model, kLine));
}

TEST_F(FileCacheTest, APanoramaIsDeletedWithItsUnpackedPicturesAndNothingElse) {
  const fs::path folder = Cache().CachePath();
  fs::create_directories(folder / "Hall");
  std::ofstream(folder / "Hall/a.jpg") << "picture";
  std::ofstream(folder / "other") << "model";
  // Without ".exp" these names leave "Hall", ".", ".." and nothing. Joined to the cache folder,
  // the last three would mean the folder itself or its parent, and deleting those would take
  // "other" along.
  for (const char* name : {"Hall.exp", "..exp", "...exp", ".exp"}) {
    std::ofstream(folder / name) << "package";
    // The record is blank, so what to delete has to follow from the path.
    Cache().DeleteCachedFile(std::make_shared<PanoramicCachedFile>(folder / name, std::make_shared<PanoramicFile>()));
    EXPECT_FALSE(fs::exists(folder / name));
  }
  EXPECT_FALSE(fs::exists(folder / "Hall"));
  EXPECT_TRUE(fs::exists(folder / "other"));
}

// Their records are those of models, so that browsers can list them.
TEST_F(FileCacheTest, ScansAndOutputsAreKeptAndDeletedAsWhatTheyAre) {
  const auto scan = std::make_shared<CADFile>();
  scan->Id = *Guid::Parse("7e576000-0000-4000-8000-000000000002");
  scan->Name = "Hall.pts";
  scan->Experiences = {std::make_shared<Experience>()};
  // The type of its experience marks this record as a scan; the record's own class is the same as
  // a model's.
  scan->Experiences.front()->Type = "ScanData";
  const auto model = Cache().GetModel(kLine, false);
  const std::shared_ptr<CADFile> output = model->Outputs.at(0)->MakeCADFile(model);
  // The first element is written as a pair so that the type of the list can be deduced; the braces
  // of the second then convert to it.
  for (const auto& [record, type] : {std::pair(scan, CachedFileType::Scan), {output, CachedFileType::Output}}) {
    std::optional<float> progress;  // which a panel shows, so it comes on the main thread
    // The thread id is taken here, on the main thread, and compared whenever a report comes in.
    const auto job = record->DownloadToCache([&, main = std::this_thread::get_id()](float value) {
      EXPECT_EQ(std::this_thread::get_id(), main) << record->Name;
      progress = value;
    });
    // The last report, the end of the job and the record's own state may come in different frames,
    // so all three are awaited. The callback also refers to `progress`, which ends with this round
    // of the loop.
    RunUntil([&] { return progress == 1 && job.IsComplete() && !record->IsDownloadingToCache(); });
    EXPECT_TRUE(Cache().GetCachedStatus(type, record->Id)) << record->Name;
    // Asked with the record alone, the cache must work out by itself whether it is a scan or an
    // output.
    EXPECT_TRUE(Cache().GetFileCachedStatus(*record)) << record->Name;
    record->RemoveFromCache();
    EXPECT_FALSE(Cache().GetFileCachedStatus(*record)) << record->Name;
  }
}

TEST_F(FileCacheTest, AnExperienceThatIsKeptOpensWithoutThePlatform) {
  const auto model = Cache().GetModel(kLine, false);
  const std::shared_ptr<Experience> experience = model->Experiences.at(0);
  experience->File = "package.exp";  // uploads need not be named after the experience
  // Stores the file under the changed name. The request below uses that name too and can't be
  // answered by the server, so both ways must arrive at the same file.
  EXPECT_TRUE(experience->DownloadToCache(nullptr).Result());
  Switch("fail-every=1");
  EXPECT_TRUE(
      Cache().RequestExperience(kLine, experience->File, experience->Id, experience->ModifiedDate, false, nullptr));
}

// A guide with needs of the given kinds.
class GuideNeedsTest : public FileCacheTest {
 protected:
  // Records a one-byte guide file together with its needs. The new id keeps entries of separate
  // calls apart, and the file is written first so that the entry points to something that exists.
  void Keep(PackageNeeds needs) {
    guide_->Id = Guid::New();
    const fs::path file = Cache().CachePath() / guide_->Id.ToText();
    std::ofstream(file) << "x";
    Cache().CurrentServerCache()->AddToCachedUnderstanding(
        std::make_shared<GuideCachedFile>(file, guide_, std::move(needs)));
  }
  bool Fetch() { return FetchNeeds(Cache(), CachedFileType::Guide, guide_->Id, nullptr); }
  // Looks the entry up anew, so that it sees what Fetch has changed. Keep must have been called
  // before, since the entry is used without a check for null.
  size_t CountNeeds() {
    const auto entry = Cache().CurrentServerCache()->GetCachedFileByID(CachedFileType::Guide, guide_->Id.ToText());
    return std::dynamic_pointer_cast<GuideCachedFile>(entry)->Needs.size();
  }

  const std::shared_ptr<Guide> guide_ = std::make_shared<Guide>();
};

TEST_F(GuideNeedsTest, OnlyWhatThePlatformLacksIsNoLongerNeeded) {
  Cache().DownloadModels(false);
  for (const char* listing : {kScanListing, kMediaListing}) FetchPlainListing(listing);
  // All four ids are new, so the server can't know them. The last two name a model that does
  // exist, which leaves the output and the addition as the only things missing.
  Keep({{PackageNeedKind::Scan, Guid::New(), {}, "New.pts"},
        {PackageNeedKind::Media, Guid::New(), {}, "New.png"},
        {PackageNeedKind::Output, Guid::New(), kLine, ""},
        {PackageNeedKind::Addition, Guid::New(), kLine, ""}});
  Switch("fail-every=1");  // the lists that are here may be too old
  EXPECT_FALSE(Fetch());
  EXPECT_EQ(CountNeeds(), 4u);
  Switch("fail-every=0");
  EXPECT_TRUE(Fetch());
  // Fetch succeeds although nothing was there to fetch: the needs were dropped, not met.
  EXPECT_EQ(CountNeeds(), 0u);
}

TEST_F(GuideNeedsTest, AModelThatIsHereAlreadyGetsWhatOpensWithIt) {
  // Gives the model a second experience on the server. The next line then fetches the model's file
  // alone, so the need for the model looks met while something that opens with it is still
  // missing.
  ASSERT_TRUE(Client().ExportWaypointExperienceAsync(kLine, {'x'}, false).Result());
  ASSERT_TRUE(Cache().RequestCADModel(kLine, kLineDate, nullptr));
  Keep({{PackageNeedKind::Model, kLine, {}, ""}});
  EXPECT_TRUE(Fetch());
  const auto model = Cache().GetModel(kLine, false);
  EXPECT_EQ(model->Experiences.size(), 2u);
  // The two values must differ: an experience that a user can select is not fetched along, and one
  // that can't be selected is.
  for (const auto& experience : model->Experiences)
    EXPECT_NE(Cache().GetExperienceCachedStatus(*experience), experience->IsUserSelectable()) << experience->Name;
}

TEST_F(FileCacheTest, WhatIsSavedAgainNeverGoesOnFromAnOldCopyUnawares) {
  std::vector<std::string> told;
  engine::Object listener;
  // Collects the name whenever the cache falls back on a kept copy, so the size of `told` is the
  // number of warnings.
  FileCacheManager::KeptCopyUsed.Add(&listener, [&](const StaleCopy& copy) { told.push_back(copy.Name); });
  const std::shared_ptr<Experience> listed = Cache().GetModel(kLine, false)->Experiences.at(0);
  // Saves over the listed layout by passing its id and true. A reply may arrive and still carry an
  // error, so both are checked.
  const auto save = [&](const std::string& content) {
    const auto reply = Client()
                           .ExportFactoryLayoutAsync(kLine, engine::Bytes(content.begin(), content.end()), true,
                                                     listed->Name, listed->Id)
                           .Result();
    return reply && reply->error.empty();
  };
  struct Opened {
    std::string content;
    DateTime date;
  };
  const auto open = [&] {
    // RequestLatest may make this pointer refer to a newer record. Handing it a copy leaves
    // `listed` as it was, with the old date that each open starts from.
    std::shared_ptr<Experience> record = listed;  // the listing is from before every save
    const auto file = Cache().RequestLatest(kLine, record, false);
    // Waits for work the request may have left behind, so that the file is read and the next step
    // begins with nothing under way.
    RunUntil([] { return !engine::Workers::HasJobs(); });
    // "none" stands for a request that gave no file, so that a failure can be compared like any
    // content.
    return file ? Opened{engine::ReadFile(*file), record->ModifiedDate} : Opened{"none", {}};
  };

  ASSERT_TRUE(save("one"));
  const Opened first = open();
  EXPECT_EQ(first.content, "one");
  EXPECT_GT(first.date, listed->ModifiedDate);
  ASSERT_TRUE(save("two"));
  // Opening again without a save in between must keep both the content and the new date.
  EXPECT_EQ(open().content, "two");
  EXPECT_GT(open().date, first.date);
  const DateTime second = open().date;

  ASSERT_TRUE(save("three"));
  Switch("fail-every=1");
  EXPECT_EQ(open().content, "none");  // it is there, but the platform refuses to show it
  Switch("fail-every=0");
  EXPECT_TRUE(told.empty());

  // Now there is no answer at all, which differs from the refusal above: the kept copy may be
  // used, but with its own date and a warning. The two opens below make two warnings.
  server_.Stop();
  EXPECT_EQ(open().content, "two");
  EXPECT_EQ(open().date, second);  // so that a later save finds the third
  EXPECT_THAT(told, testing::Each(listed->Name));
  EXPECT_EQ(told.size(), 2u);
  Client().SetEnabled(false);
  EXPECT_EQ(open().content, "two");
  EXPECT_EQ(told.size(), 2u);  // who works offline knows
}

TEST_F(FileCacheTest, NamesStayInsideTheCache) {
  // Lies one level above the server's own folder, exactly where "../victim" with ".exp" added
  // would lead.
  const fs::path outside = folder_ / "common/cache/victim.exp";
  std::ofstream(outside) << "x";
  // Puts the list on disk, so that the last check can tell whether one of the odd names has
  // removed it.
  Cache().CurrentServerCache()->Flush();
  auto panorama = std::make_shared<PanoramicFile>();
  for (const std::string name : {"../victim", "", "..", "a/../../victim"}) {
    panorama->Name = name;
    EXPECT_FALSE(Cache().RequestPanorama(panorama, true, nullptr)) << name;
    panorama->RemoveFromCache();
    EXPECT_FALSE(Cache().RequestTemplate(kLine, "/" + name, false)) << name;
  }
  // With neither a name nor an id there is nothing to call the file by, so the request is refused
  // even though it is forced.
  EXPECT_FALSE(Cache().RequestExperience(kLine, "", Guid(), kLineDate, true, nullptr));
  // People do call a layout "Hall 3/4".
  const Guid layout = Cache().GetModel(kLine, false)->Experiences.at(0)->Id;
  // A layout that has an id is served despite the slashes in its name, but its file must lie
  // directly in the cache folder.
  const auto file = Cache().RequestExperience(kLine, "../Hall 3/4.exp", layout, kLineDate, true, nullptr);
  ASSERT_TRUE(file);
  EXPECT_EQ(file->parent_path(), Cache().CachePath());
  EXPECT_EQ(fs::file_size(outside), 1u);
  EXPECT_TRUE(fs::exists(Cache().CachePath() / "cachedUnderstanding.dat"));
}

TEST_F(FileCacheTest, RequestsForOneFileShareATransfer) {
  // Slows the server down, so that the other requests arrive while the first transfer is still
  // under way.
  Switch("delay=100");
  std::vector<engine::Job<bool>> jobs;
  for (int i = 0; i < 6; ++i)
    jobs.push_back(engine::StartJob([&] { return Cache().RequestCADModel(kLine, kLineDate, nullptr).has_value(); }));
  for (auto& job : jobs) EXPECT_TRUE(job.Result());

  // A request that comes late finds the finished file, so the count is 1 whether it shared the
  // transfer or came after it.
  EXPECT_EQ(CountTransfers("GET /binarymodels/"), 1);
}

// Names that were not too long stay as they are: people have files under them.
TEST(CacheFileNameTest, IsCutBetweenCharactersWhereItIsTooLongForAFile) {
  // 251 characters and the ending make 255 bytes, which still fits. One more makes 256, and the
  // name is then cut to 240 bytes with the ending kept: 236 + 4.
  EXPECT_EQ(CacheFileName(std::string(251, 'x') + ".exp"), std::string(251, 'x') + ".exp");
  EXPECT_EQ(CacheFileName(std::string(252, 'x') + ".exp"), std::string(236, 'x') + ".exp");
  EXPECT_EQ(CacheFileName(std::string(256, 'x')), std::string(240, 'x'));
  std::string hall;
  // Each of these characters takes three bytes. The ending leaves 236 of the 240 bytes, which hold
  // 78 whole characters, so 234 bytes remain.
  for (int i = 0; i < 100; ++i) hall += "厅";
  EXPECT_EQ(CacheFileName(hall + ".exp"), hall.substr(0, 234) + ".exp");
  // These are continuation bytes only. The cut moves back in search of the start of a character,
  // finds none and leaves nothing.
  EXPECT_EQ(CacheFileName(std::string(300, '\x80')), "");
}

// Two colleagues may both save a "Variant 2", or long names that begin alike.
TEST_F(FileCacheTest, LayoutsWithOneNameAreKeptApart) {
  const std::string name = Cache().GetModel(kLine, false)->Experiences.at(0)->Name, longName(250, 'x');
  // Fetched before the layouts are saved, so the stored entry of the model knows nothing of them.
  ASSERT_TRUE(Cache().RequestCADModel(kLine, kLineDate, nullptr));
  // The contents are 5, 6, 7 and 8 bytes long, so the size alone tells which layout a file holds.
  // The long names differ only in their 251st character, which a cut to 240 bytes would lose.
  for (const auto& [content, layout] : {std::pair<std::string, std::string>("third", name),
                                        {"second", name},
                                        {"longest", longName + "1"},
                                        {"longest2", longName + "2"}}) {
    const engine::Bytes package(content.begin(), content.end());
    ASSERT_TRUE(Client().ExportFactoryLayoutAsync(kLine, package, false, layout, {}).Result());
  }
  Cache().DownloadModels(true);
  // Picks the four saved layouts by their sizes of 5 to 8 bytes and leaves out what the model had
  // before.
  const auto namesakes = [](const CADFile& model) {
    std::vector<std::shared_ptr<Experience>> layouts;
    std::ranges::copy_if(model.Experiences, std::back_inserter(layouts),
                         [](const auto& layout) { return layout->FileSize >= 5 && layout->FileSize <= 8; });
    return layouts;
  };
  const auto listed = Cache().GetModel(kLine, false);
  ASSERT_EQ(namesakes(*listed).size(), 4u);
  // Takes the pointer by value, because RequestLatest may replace it and the caller's record must
  // stay.
  const auto open = [&](std::shared_ptr<Experience> layout) {
    const auto file = Cache().RequestLatest(kLine, layout, false);
    return file ? static_cast<int64_t>(engine::ReadFile(*file).size()) : 0;
  };
  for (const auto& layout : namesakes(*listed)) EXPECT_EQ(open(layout), layout->FileSize);

  // A kept hall lists them all, though its own file came before they were saved.
  server_.Stop();
  // Compares the kept records with those the server listed, in dates as well as in files. A failed
  // ASSERT leaves only this lambda, not the test.
  const auto expectAll = [&](const char* when) {
    SCOPED_TRACE(when);
    const auto kept = Cache().CurrentServerCache()->GetModelByID(kLine);
    ASSERT_TRUE(kept);
    ASSERT_EQ(namesakes(*kept).size(), 4u);
    for (const auto& layout : namesakes(*kept)) {
      EXPECT_EQ(open(layout), layout->FileSize);
      EXPECT_EQ(layout->ModifiedDate, listed->GetExperienceByID(layout->Id)->ModifiedDate);
    }
  };
  expectAll("without the platform");
  // Flushed first, so that no pending change writes the list again after it is removed.
  Cache().CurrentServerCache()->Flush();
  fs::remove(Cache().CachePath() / "cachedUnderstanding.dat");
  Managers::Remove(Managers::Get<FileCacheManager>());
  Open();
  // The reopened cache has to find the records again from the files, so its jobs must end before
  // the check.
  RunUntil([] { return !engine::Workers::HasJobs(); });
  expectAll("after the list was lost");
}

TEST_F(FileCacheTest, WhoAsksForTheNewestDoesNotGetWhatWasOnItsWayBefore) {
  const std::shared_ptr<Experience> layout = Cache().GetModel(kLine, false)->Experiences.at(0);
  const auto request = [&](bool isForced) {
    return Cache()
        .RequestExperience(kLine, layout->File, layout->Id, layout->ModifiedDate, isForced, nullptr)
        .has_value();
  };
  // Holds the transfer back, so that the first request is certain to be under way when the forced
  // one comes.
  Switch("hold=1");
  auto first = engine::StartJob([&] { return request(false); });
  RunUntil([&] { return Cache().IsDownloading(); });
  auto forced = engine::StartJob([&] { return request(true); });
  auto patient = engine::StartJob([&] { return request(false); });
  // Gives both jobs time to reach the cache while the transfer is held.
  std::this_thread::sleep_for(std::chrono::milliseconds(50));
  Switch("hold=0");
  for (auto* job : {&first, &forced, &patient}) EXPECT_TRUE(job->Result());
  // One transfer for the first request and one for the forced one. The patient request has to make
  // do with either of them.
  EXPECT_EQ(CountTransfers("GET /Experiences/"), 2);
}

TEST_F(FileCacheTest, AKeptRecordStandsInOnlyUntilThePlatformAnswers) {
  const auto countExperiences = [&] {
    std::shared_ptr<CADFile> model;
    // The lambda captures nothing and gets the result by reference, because a coroutine keeps its
    // parameters but not the captures of its lambda. The referenced pointer must live until the
    // routine has written to it, hence the wait below.
    const auto acquire = [](std::shared_ptr<CADFile>& found) -> engine::Routine {
      found = (co_await ModelRecords::Instance().Acquire(kLine, false, false)).CADFile;
    };
    engine::StartRoutine(acquire(model));
    RunUntil([&] { return model != nullptr; });
    return model ? model->Experiences.size() : 0;
  };
  Cache().DownloadModels(false);
  // The server now has two experiences while the stored listing still has one, so the count shows
  // where a record came from.
  ASSERT_TRUE(Client().ExportWaypointExperienceAsync(kLine, {'x'}, false).Result());
  Switch("fail-every=1");
  EXPECT_EQ(countExperiences(), 1u);
  Switch("fail-every=0");
  // The kept record given during the failure must not be remembered as the answer, or this would
  // still be 1.
  EXPECT_EQ(countExperiences(), 2u);
}

TEST_F(FileCacheTest, AFileBelongsToTheServerThatSentIt) {
  const auto model = Cache().GetModel(kLine, false);
  const std::shared_ptr<CADFile> output = model->Outputs.at(0)->MakeCADFile(model);
  const auto request = [&] { return Cache().RequestOutput(output, kLineDate, false, nullptr).has_value(); };
  Switch("hold=1");
  auto job = engine::StartJob(request);
  RunUntil([&] { return Cache().IsDownloading(); });
  // Switches to another server while the transfer is held. The request still succeeds, but its
  // file must not be recorded in the cache that is current by the time it arrives.
  Cache().ChangeServerCache(Guid::New(), "other.example");
  Switch("hold=0");
  EXPECT_TRUE(job.Result());
  EXPECT_TRUE(Cache().GetListOfAllCachedFiles().empty());
}

TEST_F(FileCacheTest, AnEmptyFileIsToldAsSuch) {
  // Answers with no bytes. The transfer itself completes, yet the arrival has to count as failed
  // and say why.
  const FileServer empty(0);
  WebClientManager::Create(empty.Address());
  const Arrival arrival = Client().DownloadCADModelAsync(kLine, folder_ / "model", nullptr, nullptr).Result();
  EXPECT_FALSE(arrival);
  EXPECT_EQ(arrival.Advice(), "The web service has sent an empty file.");
}

TEST_F(FileCacheTest, ProgressEndsAsTheOutcomeSays) {
  const auto model = Cache().GetModel(kLine, false);
  std::vector<float> reports;
  auto job = model->DownloadToCache([&](float value) { reports.push_back(value); });
  // Progress is 0 as soon as the call returns, before any frame has run.
  EXPECT_EQ(model->DownloadToCacheProgress(), 0);
  RunUntil([&] { return job.IsComplete() && !reports.empty() && reports.back() == 1; });
  world_.RunFrame(0.01);
  EXPECT_EQ(model->DownloadToCacheProgress(), 1);
  EXPECT_EQ(model->ModifiedDate, kLineDate);

  const auto missing = std::make_shared<CADFile>();
  // An id the server doesn't know, so the download has to fail.
  missing->Id = Guid::New();
  auto failing = missing->DownloadToCache(nullptr);
  EXPECT_FALSE(failing.Result());
  // Result waits for the job only; the outcome reaches the record in the frames after it. The
  // value -1 then sets a failure apart from 0 for begun and 1 for done.
  for (int i = 0; i < 3; ++i) world_.RunFrame(0.01);
  EXPECT_EQ(missing->DownloadToCacheProgress(), -1);
}

TEST_F(FileCacheTest, ServersHaveCachesOfTheirOwn) {
  const auto first = Cache().CurrentServerCache();
  const Guid other = Guid::New();
  Cache().ChangeServerCache(other, "10.0.0.7");
  EXPECT_EQ(Cache().CachePath().filename(), other.ToText());
  // The newly added name becomes the main one, and the former name moves to the alternatives.
  Cache().CurrentServerCache()->AddServerCacheAlias("plant.example");
  EXPECT_EQ(Cache().CurrentServerCache()->ServerName(), "plant.example");
  EXPECT_THAT(Cache().CurrentServerCache()->AlternativeServerNames(), ElementsAre("10.0.0.7"));

  // The same server with data of a new id keeps its files.
  std::ofstream(Cache().CachePath() / "file") << "x";
  Cache().CurrentServerCache()->AddToCachedUnderstanding(
      std::make_shared<DataCachedFile>(Cache().CachePath() / "file"));
  Cache().ChangeServerCache(first);
  const Guid renamed = Guid::New();
  // The id is new but the name is known, so the existing folder takes the new id and keeps its
  // entry. That is why there are still two handlers at the end and not three.
  Cache().ChangeServerCache(renamed, "plant.example");
  EXPECT_EQ(Cache().CachePath().filename(), renamed.ToText());
  EXPECT_EQ(Cache().GetListOfAllCachedFiles().size(), 1u);
  EXPECT_EQ(Cache().ServerCacheHandlers().size(), 2u);
}

// The folder may be moved or copied, two programs may use it, and its list may be lost.
TEST_F(FileCacheTest, AFileThatIsThereIsNeverForgotten) {
  Cache().DownloadModels(false);
  const auto model = Cache().GetModel(kLine, false);
  ASSERT_TRUE(Cache().RequestCADModel(kLine, kLineDate, nullptr));
  ASSERT_TRUE(model->Experiences.at(0)->DownloadToCache(nullptr).Result());
  Cache().CurrentServerCache()->Flush();
  const fs::path moved = folder_ / "moved";
  // The stored list moves along, though it was written while the files had other paths. `has`
  // therefore also checks that an entry points into the new folder.
  fs::rename(Cache().CachePath(), moved);

  const auto open = [&] { return ServerCacheHandler::Open(moved, folder_ / "persistent"); };
  // Two handlers on one folder stand for two programs that don't know of each other's changes.
  const auto first = open(), second = open();
  const auto has = [&](const std::shared_ptr<ServerCacheHandler>& cache, const std::string& id) {
    const auto file = cache->GetCachedFileByID(CachedFileType::Model, id);
    return file && fs::exists(file->FilePath) && fs::path(file->FilePath).parent_path() == moved;
  };
  EXPECT_TRUE(has(first, kLine.ToText()));

  std::vector<std::string> added;
  for (const auto& cache : {first, second}) {
    auto record = std::make_shared<CADFile>();
    record->Id = Guid::New();
    added.push_back(record->Id.ToText());
    std::ofstream(moved / added.back()) << "x";
    cache->AddToCachedUnderstanding(std::make_shared<ModelCachedFile>(moved / added.back(), record));
  }
  first->Flush();
  // The second handler has not seen the first one's entry. Its write must add to the list on disk
  // and not replace it.
  second->Flush();
  const auto both = open();
  for (const std::string& id : added) EXPECT_TRUE(has(both, id));

  // The second fetches a newer copy, the first then stores a change of its own.
  const auto entryOf = [&](const std::string& name) {
    auto record = std::make_shared<CADFile>();
    record->Id = *Guid::Parse(added.front());
    record->Name = name;
    return std::make_shared<ModelCachedFile>(moved / added.front(), record);
  };
  // Gives the file another date than it had when the first handler recorded it, as a newer
  // download would.
  fs::last_write_time(moved / added.front(), kLineDate.ToFile());
  second->AddToCachedUnderstanding(entryOf("Newer"));
  second->Flush();
  // An unrelated change makes the first handler write its list, in which the entry for this file
  // is outdated. The newer entry on disk has to win.
  first->AddServerCacheAlias("another-name");
  first->Flush();
  EXPECT_EQ(open()->GetModelByID(*Guid::Parse(added.front()))->Name, "Newer");

  // Nothing may be pending in any handler, or the list removed next could be written again.
  for (const auto& cache : {first, second, both}) cache->Flush();
  fs::remove(moved / "cachedUnderstanding.dat");
  const auto anew = open();
  // Without a list the entries come back only as the files are examined in the background, so they
  // are awaited.
  RunUntil([&] { return has(anew, kLine.ToText()); });
  RunUntil([&] { return anew->GetCachedStatus(CachedFileType::Experience, model->Experiences.at(0)->Id.ToText()); });
  EXPECT_TRUE(anew->GetCachedStatus(CachedFileType::Experience, model->Experiences.at(0)->Id.ToText()));

  // The same at a start without the platform.
  const fs::path root = folder_ / "found", found = root / Guid::New().ToText();
  fs::create_directories(root);
  fs::copy(moved, found, fs::copy_options::recursive);
  fs::remove(found / "cachedUnderstanding.dat");
  // No server has been named here, so the manager has to pick the folder it finds under the root.
  ServerCacheManager offline(root, folder_ / "persistent", [] {});
  ASSERT_TRUE(offline.CurrentServerCache());
  RunUntil([&] { return offline.CurrentServerCache()->GetCachedStatus(CachedFileType::Model, kLine.ToText()); });
  EXPECT_TRUE(offline.CurrentServerCache()->GetCachedStatus(CachedFileType::Model, kLine.ToText()));
  // The server's names were kept in the list that is gone. UseServerCache with the same id then
  // supplies one again.
  EXPECT_EQ(offline.CurrentServerCache()->ServerName(), "Unknown server");
  offline.UseServerCache(offline.CurrentServerCache()->ServerID(), "plant.example");
  EXPECT_EQ(offline.CurrentServerCache()->ServerName(), "plant.example");
}

TEST_F(FileCacheTest, SelectionsAndPackagesLoadInTheBackground) {
  const auto models = std::make_shared<LoadModelSelection>(true);
  const auto folders = std::make_shared<LoadProjectSelection>(true);
  models->LoadInBackground();
  folders->LoadInBackground();
  RunUntil([&] { return models->IsComplete() && folders->IsComplete(); });
  EXPECT_EQ(models->Error() + folders->Error(), "");
  EXPECT_EQ(models->Result().size(), 5u);
  EXPECT_GT(folders->Result().size(), 1u);

  // Stands in for the real reader: it notes which file it is given, accepts a single package and
  // refuses several, so that both outcomes can be checked.
  struct Reader : IExperienceFileLoader {
    fs::path read;
    bool LoadFromZip(const fs::path& file, std::string&) override {
      read = file;
      return true;
    }
    bool LoadFromZips(const std::vector<fs::path>&, std::string&) override { return false; }
  };
  const auto reader = std::make_shared<Reader>();
  ExperienceData::ModelId = kLine;
  ExperienceData::Experience = models->Result()[0]->Experiences.empty() ? nullptr : models->Result()[0]->Experiences[0];
  // The listing has no fixed place for the model, so the experience is taken from the one with the
  // right id.
  for (const auto& model : models->Result())
    if (model->Id == kLine) ExperienceData::Experience = model->Experiences.at(0);
  const auto load = std::make_shared<ExperienceFileLoaded>(reader, false);
  load->LoadInBackground();
  // Even a list of one package goes to LoadFromZips, which refuses; hence the error expected
  // below.
  const auto several = std::make_shared<ExperienceFileLoaded>(reader, kLine, std::vector{ExperienceData::Experience});
  several->LoadInBackground();
  RunUntil([&] { return load->IsComplete() && several->IsComplete(); });
  EXPECT_EQ(load->Error(), "");
  EXPECT_TRUE(fs::exists(reader->read));
  EXPECT_EQ(several->Error(), "The experience file could not be loaded.");
  // This is shared by the whole process and would otherwise carry over into later tests.
  ExperienceData::Experience = nullptr;
}

namespace {

// A child has none of the worker threads that earlier tests have left, and would wait for them for ever.
pid_t ForkWithoutWorkers() {
  engine::Workers::Finish();
  return fork();
}

using IsReady = std::function<void(double roundSeconds)>;

// Runs `work`, which does the same round after round, in a process of its own. Kills that a while after it is
// ready, up to two rounds later.
void KillAtManyMoments(int count, const std::function<void(const IsReady&)>& work, const std::function<void()>& check) {
  for (int moment = 0; moment < count; ++moment) {
    // The child reports through this pipe that it is ready and how long one round took.
    int ready[2];
    ASSERT_EQ(pipe(ready), 0);
    const pid_t child = ForkWithoutWorkers();
    if (child == 0) {
      work([&](double seconds) { [[maybe_unused]] const ssize_t put = write(ready[1], &seconds, sizeof seconds); });
      // Reached only if the work returns. The parent then sees a normal exit instead of a signal
      // and stops the test.
      _exit(1);
    }
    // With its own write end closed, the parent's read returns at once if the child dies before it
    // is ready, instead of waiting for ever.
    close(ready[1]);
    double roundSeconds = 0;
    EXPECT_EQ(read(ready[0], &roundSeconds, sizeof roundSeconds), static_cast<ssize_t>(sizeof roundSeconds));
    close(ready[0]);
    // Spreads the kills evenly over two rounds. With a round of 0.01 s and a count of 100, moment
    // 0 waits not at all, moment 50 waits 10000 microseconds, one round, and moment 99 waits
    // 19800.
    usleep(static_cast<useconds_t>(2e6 * roundSeconds * moment / count));
    kill(child, SIGKILL);
    int status = 0;
    // Waits until the child is really gone, so that nothing changes the folder during the check.
    waitpid(child, &status, 0);
    ASSERT_TRUE(WIFSIGNALED(status)) << "the work ended by itself";
    check();
  }
}

}  // namespace

TEST(EndingProgram, StoresTheLastChange) {
  TempFolder folder;
  setenv("BRINDLOW_XR_DATA", (folder / "data").c_str(), 1);
  const pid_t child = ForkWithoutWorkers();
  if (child == 0) {
    Managers::Add(std::make_shared<FileCacheManager>(folder / "common"));
    Managers::Get<FileCacheManager>()->ChangeServerCache(kLine, "server");
    Managers::Get<FileCacheManager>()->CurrentServerCache()->AddServerCacheAlias("the last");
    // Unlike _exit, this runs the exit handlers and destroys static objects. The alias was not
    // flushed, so it must be stored on this way out.
    exit(0);
  }
  int status = 0;
  waitpid(child, &status, 0);
  EXPECT_EQ(status, 0);
  const auto cache = ServerCacheHandler::Open(folder / "common/cache" / kLine.ToText(), folder / "data");
  EXPECT_TRUE(cache->ServerCacheHasAlias("the last"));
}

TEST(KilledProgram, LeavesAWholeList) {
  TempFolder folder;
  auto file = std::make_shared<CADFile>();
  // The long name makes the list large, so that writing it takes longer and more kills fall into
  // the middle of a write.
  file->Name = std::string(2000, 'n');
  const fs::path path = folder / "cache";
  fs::create_directory(path);
  std::ofstream(path / "x") << "x";
  // The longest list seen so far. The children work on the same folder one after the other, so a
  // later list must not be shorter; one that was cut or begun anew would be.
  size_t most = 0;
  const auto addEntries = [&](const IsReady& isReady) {
    const auto handler = ServerCacheHandler::Open(path, folder / "persistent");
    const auto addOne = [&] {
      file->Id = Guid::New();
      handler->AddToCachedUnderstanding(std::make_shared<ModelCachedFile>(path / "x", file));
      handler->Flush();
    };
    const engine::Stopwatch watch;
    addOne();
    isReady(watch.Seconds());
    while (true) addOne();
  };
  KillAtManyMoments(100, addEntries, [&] {
    if (!fs::exists(path / "cachedUnderstanding.dat")) return;
    const auto listing = engine::ReadXmlFile<ServerCachedFileListing>(path / "cachedUnderstanding.dat");
    EXPECT_GE(listing.CachedFiles.size(), most);
    most = listing.CachedFiles.size();
  });
  // Without this the test would also pass if no list had ever been found.
  EXPECT_GT(most, 0u);
}

// The folder is renamed when the server tells its id; the paths in the list must have followed at once.
TEST(KilledProgram, KeepsItsModelsWhenTheServerHasToldItsId) {
  TempFolder folder;
  setenv("BRINDLOW_XR_DATA", (folder / "data").c_str(), 1);
  const auto file = std::make_shared<CADFile>();
  file->Id = Guid::New();
  const pid_t child = ForkWithoutWorkers();
  if (child == 0) {
    FileCacheManager cache(folder / "common");
    // The id is still unknown at this point, so the folder is not yet the one that kLine will
    // name.
    cache.ChangeServerCache(Guid(), "server");
    const fs::path model = cache.CachePath() / "model";
    std::ofstream(model) << "x";
    cache.CurrentServerCache()->AddToCachedUnderstanding(std::make_shared<ModelCachedFile>(model, file));
    cache.ChangeServerCache(kLine, "server");
    // Ends without destroying the manager, so nothing can be stored on the way out. The list must
    // be right from the moment the id was told.
    _exit(0);
  }
  int status = 0;
  waitpid(child, &status, 0);
  ASSERT_EQ(status, 0);
  FileCacheManager cache(folder / "common");
  cache.ChangeServerCache(kLine, "server");
  EXPECT_TRUE(cache.GetCachedStatus(CachedFileType::Model, file->Id));
}

TEST(KilledProgram, LeavesNoPartOfAFileForTheWhole) {
  constexpr size_t kBytes = 1 << 20;
  const FileServer server(kBytes);
  TempFolder folder;
  setenv("BRINDLOW_XR_DATA", (folder / "data").c_str(), 1);
  const auto fetchAgainAndAgain = [&](const IsReady& isReady) {
    WebClientManager::Create(server.Address());
    FileCacheManager cache(folder / "common");
    cache.ChangeServerCache(kLine, "server");
    const auto fetch = [&] { cache.RequestTemplate(kLine, "", false); };  // over the one before
    // The first fetch is left out of the timing: the rounds that follow replace an existing file,
    // and so does the one measured.
    fetch();
    const engine::Stopwatch round;
    fetch();
    isReady(round.Seconds());
    while (true) fetch();
  };
  const fs::path cache = folder / "common/cache" / kLine.ToText();
  int whole = 0, begun = 0;
  KillAtManyMoments(120, fetchAgainAndAgain, [&] {
    // If the folder does not exist yet, the error code makes the iterator empty instead of
    // throwing.
    std::error_code missing;
    for (const fs::directory_entry& item : fs::directory_iterator(cache, missing)) {
      if (item.path().extension() == kPartFileEnding) ++begun;
      if (item.path().filename() != kLine.ToText()) continue;
      // A file under its final name must have its full size, whatever the moment of the kill.
      EXPECT_EQ(item.file_size(), kBytes);
      ++whole;
    }
    // Removed so that the next check counts only what the next child has finished.
    fs::remove(cache / kLine.ToText());
  });
  // Both counts are needed: they show that some kills came after a finished file and some in the
  // middle of a transfer.
  EXPECT_GT(whole, 0);
  EXPECT_GT(begun, 0);

  // What was left behind goes after a day.
  for (const fs::directory_entry& item : fs::directory_iterator(cache))
    fs::last_write_time(item, fs::file_time_type::clock::now() - std::chrono::hours(25));
  // Opening the folder must clear away the part files, by now 25 hours old. The list was dated
  // back as well but has to remain.
  ServerCacheHandler::Open(cache, folder / "persistent")->Flush();
  for (const fs::directory_entry& item : fs::directory_iterator(cache))
    EXPECT_EQ(item.path().filename(), "cachedUnderstanding.dat");
}
