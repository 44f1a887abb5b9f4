/*
 * Checks the web client's calls, mostly against a platform process that the fixture starts and
 * signs in to. What is sent is usually read back through another call, with names that are hard to
 * encode. The Uploads tests instead run a small server in a thread, to give answers that the test
 * dictates. The ListingPageQuery tests need no server: they check the paging sums and the
 * addresses alone. The client and the SessionIdentity are shared by the whole program, so tests
 * set them anew and clear the identity afterwards.
 */
#include <filesystem>
#include <fstream>
#include <map>

#include <gmock/gmock.h>
#include <gtest/gtest.h>
#include <httplib.h>

#include "../support/TempFolder.h"
#include "engine/core/World.h"
#include "Switch.h"
#include "web/ListingPageQuery.h"
#include "web/SessionIdentity.h"
#include "web/WebClientManager.h"

using namespace brindlow;
using engine::Guid;
using testing::ElementsAre;
using testing::HasSubstr;
using testing::StartsWith;

namespace {

const Guid kLine = *Guid::Parse("7e571000-0000-4000-8000-000000000001");
const Guid kTemplate = *Guid::Parse("7e577000-0000-4000-8000-000000000001");
// Has characters that mean something in addresses or JSON, and letters beyond ASCII, so a missing
// or doubled encoding shows up as a changed name.
const std::string kAwkward = "Linie \"3\" & größer #2 50% + привод";

// Takes the characters without a closing zero: "zip" gives three bytes.
engine::Bytes BytesOf(std::string_view text) {
  return {text.begin(), text.end()};
}

class EndpointsTest : public testing::Test {
 protected:
  EndpointsTest() {
    WebClientManager::Create(server_.Address());
    EXPECT_EQ(Client().SignInAsync(PlatformProcess::kUser, PlatformProcess::kPassword).Result(), "");
  }
  WebClientManager& Client() { return *WebClientManager::Instance(); }
  // The colons are needed, because the method hides the free function of the same name.
  void Switch(const std::string& switches) { ::Switch(server_, switches); }

  engine::World world_;
  PlatformProcess server_;
  TempFolder folder_;
};

// Tries one type after another. Brackets set folders apart from models of the same name; a null
// item or another type gives "?".
std::string Name(const std::shared_ptr<ModelListingSelectable>& item) {
  if (const auto* file = dynamic_cast<const CADFile*>(item.get())) return file->Name;
  if (const auto* file = dynamic_cast<const ModelAdditionalFile*>(item.get())) return file->Name;
  if (const auto* guide = dynamic_cast<const Guide*>(item.get())) return guide->Name;
  if (const auto* file = dynamic_cast<const PanoramicFile*>(item.get())) return file->Name;
  if (const auto* folder = dynamic_cast<const ProjectFolder*>(item.get())) return "[" + folder->Name + "]";
  return "?";
}

}  // namespace

TEST_F(EndpointsTest, PagesAndSearches) {
  // Gets one page, sorted by name, and returns the names in the order in which they came.
  const auto page = [&](EDataViewMode mode, int offset, int size, const std::string& search) {
    auto query = std::make_shared<ListingPageQuery>(mode, offset, size, SortType::NameAsc,
                                                    mode == EDataViewMode::CADFiles, search, std::nullopt);
    const ListingPageResult result = Client().DownloadSelectableDataPageAsync(query).Result();
    EXPECT_EQ(result.Error, "");
    std::vector<std::string> names;
    for (const auto& item : result.Selectables) names.push_back(Name(item));
    return names;
  };
  // Offset 1 skips the drive that the next search finds, as it sorts before "Packing line"; size 2
  // takes the two after it.
  EXPECT_THAT(page(EDataViewMode::CADFiles, 1, 2, ""), ElementsAre("Packing line", "Привод 9"));
  EXPECT_THAT(page(EDataViewMode::CADFiles, 0, 9, "\"A\" #2 & 50% +"), ElementsAre("Drive \"A\" #2 & 50% + Größe"));
  // Part of a name is enough, and its case doesn't matter.
  EXPECT_THAT(page(EDataViewMode::Experiences, 0, 9, "snap"), ElementsAre("Snapshots"));
  EXPECT_THAT(page(EDataViewMode::Guides, 0, 9, ""), ElementsAre("Change the belt"));
  EXPECT_THAT(page(EDataViewMode::Panoramics, 0, 9, "3.2"), ElementsAre("Hall 3.2 north"));
}

TEST_F(EndpointsTest, SingleModelsAndTheirParts) {
  const auto model = Client().GetCADFileAsync(kLine, false).Result();
  ASSERT_TRUE(model) << model.Error;
  EXPECT_EQ((*model.Result)->Name, "Packing line");
  // Compares pointers: the experience must lead back to this very model, not to a copy.
  EXPECT_EQ((*model.Result)->Experiences.at(0)->AssociatedCADFile(), *model.Result);
  // An id that nobody has stored must give a failure, not an empty model.
  EXPECT_FALSE(Client().GetCADFileAsync(Guid::New(), false).Result());
  const auto data = Client().RequestItemDataAsync(kLine, kAwkward).Result();
  ASSERT_TRUE(data) << data.Error;
  EXPECT_EQ(data.Result->name, kAwkward);
  EXPECT_FALSE(data.Result->categories.empty());
}

TEST_F(EndpointsTest, DownloadsArriveWholeOrNotAtAll) {
  const std::filesystem::path file = folder_ / "line.bin";
  std::vector<float> reports;
  int callbacks = 0;
  // Starts a fresh list of reports each time, whereas `callbacks` counts on over both downloads.
  const auto download = [&] {
    reports.clear();
    return Client()
        .DownloadCADModelAsync(
            kLine, file, [&] { ++callbacks; }, [&](float value) { reports.push_back(value); })
        .Result();
  };
  EXPECT_TRUE(download());
  EXPECT_EQ(std::filesystem::file_size(file), std::string("packing line model").size());
  EXPECT_THAT(reports, ElementsAre(0, 1));

  // The first file has to go, or the folder couldn't show whether the second download leaves
  // anything behind.
  std::filesystem::remove(file);
  Switch("cut-after=5");
  EXPECT_FALSE(download());
  // Not even a partial file may remain, under this name or another.
  EXPECT_TRUE(std::filesystem::is_empty(folder_.Path()));
  // Progress ends at 1 after a failure too, so whoever shows it isn't left waiting.
  EXPECT_EQ(reports.back(), 1);
  // One call from the good download and one from the failed one.
  EXPECT_EQ(callbacks, 2);
}

TEST_F(EndpointsTest, ExperiencesAreSavedAndComeBack) {
  // Large enough that it isn't a trivial body; its size is compared after the way back.
  const engine::Bytes package = BytesOf(std::string(200'000, 'p'));
  const Guid id = Guid::New();
  const auto saved = Client().ExportFactoryLayoutAsync(kLine, package, false, kAwkward, id).Result();
  ASSERT_TRUE(saved);
  EXPECT_EQ(saved->error, "");
  EXPECT_EQ(saved->experienceName, kAwkward);

  const auto model = Client().GetCADFileAsync(kLine, false).Result();
  ASSERT_TRUE(model);
  // Found by its name in the model's own list, which proves that the platform has attached it to
  // kLine.
  const std::shared_ptr<Experience> listed = (*model.Result)->GetExperienceByName(kAwkward);
  ASSERT_TRUE(listed);
  EXPECT_TRUE(Client().DownloadExperienceAsync(listed->Id, folder_ / "a", nullptr, nullptr).Result());
  EXPECT_EQ(std::filesystem::file_size(folder_ / "a"), package.size());

  // The session ends on the platform's side only, so the client can renew it unasked. After
  // SignOut it may not, and the same call is refused.
  Switch("expire-sessions=1");
  EXPECT_EQ(Client().ExportWaypointExperienceAsync(kLine, package, true).Result()->error, "");  // it signs in again
  Client().SignOut();
  // Kept instead of asked for its result at once, so that frames can run until it is complete.
  auto refused = Client().ExportWaypointExperienceAsync(kLine, package, true);
  while (!refused.IsComplete()) world_.RunFrame(0.005);  // where it looks for somebody to ask the user to sign in
  EXPECT_EQ(refused.Result()->error, "Error: Waypoints Save Failed\nPlease sign in first.");
}

TEST_F(EndpointsTest, CommentsAndChecklists) {
  CommentData comment{.sessionName = kAwkward, .modelId = kLine, .type = "Text", .text = "A & B <c>"};
  // Refused as long as no session identity is set; the same comment goes through after the next
  // line.
  EXPECT_THAT(Client().UploadCommentAsync(comment, "", false).Result().Error, HasSubstr("no collaborative session"));
  SessionIdentity::Set({"Ada", kAwkward});
  const auto id = Client().UploadCommentAsync(comment, "", false).Result();
  ASSERT_TRUE(id) << id.Error;
  const auto read = Client().GetCommentsAsync(kAwkward, kLine).Result();
  ASSERT_TRUE(read) << read.Error;
  ASSERT_EQ(read.Result->size(), 1u);
  EXPECT_EQ(read.Result->front().Text, comment.text);
  // The comment carried no author: the name comes from the SessionIdentity.
  EXPECT_EQ(read.Result->front().Author, "Ada");
  EXPECT_EQ(Client().UpdateCommentAsync(*id.Result, engine::Vec3(1, 0.5f, 0), "new").Result(), "");
  // The three numbers come back as text, with commas between them and no needless zeros.
  EXPECT_EQ(Client().GetCommentAsync(id.Result->ToText()).Result().Result->DisplayOffset, "1,0.5,0");
  EXPECT_EQ(Client().DeleteCommentAsync(*id.Result).Result(), "");
  // The comment is deleted by now, so the update must report an error.
  EXPECT_NE(Client().UpdateCommentAsync(*id.Result, std::nullopt, "gone").Result(), "");

  // The checkout gives the id under which the list is then uploaded, downloaded and deleted.
  const auto instance = Client().CheckoutNewTemplateInstanceAsync(kTemplate, "My list", "A & B", kAwkward).Result();
  ASSERT_TRUE(instance) << instance.Error;
  const ChecklistUpload checklist{.SessionName = kAwkward, .ModelId = kLine, .ZipData = BytesOf("zip")};
  EXPECT_EQ(Client().UploadChecklistAsync(checklist, *instance.Result, false).Result(), "");
  const auto instances = Client().GetChecklistInstancesAsync(kAwkward).Result();
  ASSERT_TRUE(instances) << instances.Error;
  EXPECT_EQ(instances.Result->at(0).Name, "My list");
  EXPECT_TRUE(Client().DownloadTemplateInstanceFileAsync(*instance.Result, folder_ / "c", nullptr).Result());
  EXPECT_EQ(Client().DeleteTemplateInstanceAsync(*instance.Result).Result(), "");
  // The identity outlives the fixture, and would otherwise be found by the next test.
  SessionIdentity::Set({});
}

TEST_F(EndpointsTest, MediaGuidesAndAnchors) {
  const auto stored = Client().ExportNonProcMediaAsync(BytesOf("video"), "PathAnalysisVideo").Result();
  ASSERT_TRUE(stored) << stored.Error;
  EXPECT_TRUE(Client().DownloadNonProcMediaAsync(*stored.Result, folder_ / "v", nullptr).Result());
  EXPECT_EQ(Client().ExportImageAsync(BytesOf("png"), "360ViewerImage").Result().Status, 200);
  // Here the text returned is the guide's name, not an error, so success isn't the empty string.
  EXPECT_EQ(Client().ExportGuideAsync(Guid::New().ToText(), BytesOf("zip"), kAwkward, false, "", "").Result(),
            kAwkward);
  EXPECT_EQ(Client().UploadWorldAnchorAsync(kAwkward, BytesOf("anchor")).Result().Status, 200);
  // The anchor has no id; the name alone must lead back to it.
  EXPECT_EQ(Client().DownloadWorldAnchorAsync(kAwkward, nullptr).Result().Anchor, BytesOf("anchor"));
}

// A platform may answer 200 and yet have kept nothing: then it gives the empty id.
TEST(Uploads, TheEmptyIdIsNoSuccess) {
  const std::string none = Guid().ToText();
  httplib::Server server;
  // Each connection ends after one request, so that none is still held open when the server stops.
  server.set_keep_alive_max_count(1);
  server.Post("/MultiUserSessions/Comment", [&](auto&, auto& response) { response.set_content(none, "text/plain"); });
  // Status 200 with an error inside: the client has to read the body to notice the failure.
  server.Post("/NonProc/Upload", [&](auto&, auto& response) {
    response.set_content(R"({"files":[{"fileId":")" + none + R"(","error":"The disk is full"}]})", "application/json");
  });
  // Binding comes before the thread starts, so the port is known and a request made early waits in
  // the queue instead of being refused.
  const int port = server.bind_to_any_port("127.0.0.1");
  std::thread thread([&] { server.listen_after_bind(); });
  const engine::World world;
  WebClientManager::Create("http://127.0.0.1:" + std::to_string(port));
  // Without an identity the comment would be refused before it reached this server, and the test
  // would prove nothing.
  SessionIdentity::Set({"Ada", "Review"});
  const auto client = WebClientManager::Instance();
  EXPECT_FALSE(client->UploadCommentAsync({.sessionName = "Review"}, "", false).Result());
  const Reply<Guid> media = client->ExportNonProcMediaAsync(BytesOf("video"), "PathAnalysisVideo").Result();
  EXPECT_FALSE(media);
  EXPECT_EQ(media.Error, "The disk is full");
  SessionIdentity::Set({});
  // Stop comes before join, which would otherwise wait forever, and both before `server` goes,
  // since the thread uses it by reference.
  server.stop();
  thread.join();
}

TEST(Uploads, ARedirectToAPageIsNoSuccessExceptWhenSigningIn) {
  // The handler reads this by reference, so each round of the loop changes the answer without a
  // new server.
  int status = 0;
  httplib::Server server;
  server.set_keep_alive_max_count(1);
  const auto redirect = [&](auto&, auto& response) { response.set_redirect("/Page", status); };
  server.Post(".*", redirect).Put(".*", redirect);
  // Answers 200 to whoever follows the redirect. A followed POST usually turns into a GET without
  // its body, so lost work would look like a success.
  server.Get("/Page", [](auto&, auto& response) {
    response.set_header("Set-Cookie", "session=1");
    response.set_content("Sign in successful", "text/plain");
  });
  const int port = server.bind_to_any_port("127.0.0.1");
  std::thread thread([&] { server.listen_after_bind(); });
  const engine::World world;
  const std::string address = "http://127.0.0.1:" + std::to_string(port);
  HttpSession session(address, true);
  WebClientManager::Create(address);
  for (const int redirection : {301, 302, 303}) {
    status = redirection;
    // The redirection itself must come back, not the 200 of the page behind it.
    for (const char* method : {"POST", "PUT"})
      EXPECT_EQ(session.Send({.Method = method, .Address = "Experiences", .Body = "work"}).Status, redirection);
    // The sign-in meets the same redirects, and here the page at the end counts as success.
    EXPECT_EQ(WebClientManager::Instance()->SignInAsync("ada", "secret").Result(), "");
  }
  server.stop();
  thread.join();
}

// Folders come before the models and use up places on the page. With 30 folders, the page at
// offset 20 with size 20 shows the last 10 of them and asks for 10 models from offset 0. With 5
// folders, offset 40 becomes 35 and the whole page is models.
TEST(ListingPageQuery, MakesRoomForFolders) {
  const struct {
    int folders, offset, size, askedOffset, askedSize, shown;
  } kCases[] = {{30, 20, 20, 0, 10, 10}, {30, 0, 20, 0, 0, 20}, {5, 40, 20, 35, 20, 0}, {0, 0, 20, 0, 20, 0}};
  for (const auto& c : kCases) {
    ListingPageQuery query(EDataViewMode::CADFiles, c.offset, c.size, SortType::DateDes, true, "", std::nullopt);
    // Null pointers will do, as long as the query only counts and keeps the folders.
    query.UpdateQueryWithFoldersAlreadyOnPage(std::vector<std::shared_ptr<ProjectFolder>>(c.folders));
    // Never below zero, even where the folders reach beyond the page's start: 20 - 30 gives 0.
    EXPECT_EQ(query.PageOffset, c.askedOffset);
    EXPECT_EQ(query.PageSize, c.askedSize);
    EXPECT_EQ(static_cast<int>(query.SelectablesAlreadyOnPage.size()), c.shown);
  }
}

TEST(ListingPageQuery, Addresses) {
  const Guid folder = *Guid::Parse("7e57f000-0000-4000-8000-000000000002");
  const std::tuple<EDataViewMode, std::string, std::string> cases[] = {
      {EDataViewMode::CADFiles, "pump",
       "models?&sort=ModifiedDate&order=desc&offset=40&limit=20&hideCommon=True"
       "&filter={\"Name\":\"pump\"}&folderID=" +
           folder.ToText()},
      {EDataViewMode::Experiences, "a \"b\"",
       "experiences?&sort=ModifiedDate&order=desc&offset=40&limit=20"
       "&hideCommon=True&search=a%20%22b%22&folderID=" +
           folder.ToText()},
      {EDataViewMode::Scenery, "a\"\\",
       "models?&sort=ModifiedDate&order=desc&offset=40&limit=20&hideCommon=True"
       "&filter={\"Name\":\"a%5C%22%5C%5C\"}&excludeIfProp=:Lib_Component&folderID=" +
           folder.ToText()},
  };
  for (const auto& [mode, search, url] : cases) {
    ListingPageQuery query(mode, 40, 20, SortType::DateDes, true, search, folder);
    EXPECT_EQ(query.GetPaginatedQueryURL(), url);
    // Asked twice on purpose: building the address must not change the query, for instance by
    // encoding the search again.
    EXPECT_EQ(query.GetPaginatedQueryURL(), url);
  }
}
