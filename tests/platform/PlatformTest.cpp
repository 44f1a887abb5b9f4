/*
 * Starts the platform as a process of its own, sends it HTTP requests and compares the replies
 * with its starting data and with what was uploaded. Most checks go through a fixture that owns
 * one process and one client, folds each reply into a text of status and body, and reads XML
 * listings field by field. Signing in stores a cookie on the client, so it has to be repeated
 * whenever the client is replaced or its sign-in expires. Tests that need several users, a chosen
 * port or the sample data start their own process instead. Switches posted to the process make it
 * fail, stall or cut replies on demand.
 */
#include <gmock/gmock.h>
#include <gtest/gtest.h>
#include <httplib.h>
#include <nlohmann/json.hpp>
#include <pugixml.hpp>

#include <fstream>

#include "../support/PlatformProcess.h"

using namespace std::string_literals;
using httplib::MultipartFormDataItems;
using testing::ElementsAre;
using testing::HasSubstr;
using testing::IsEmpty;

namespace {

constexpr const char* kLine = "7e571000-0000-4000-8000-000000000001";
// Not the id of a model: an experience that names it under Models is refused with a 404.
constexpr const char* kDrives = "7e57f000-0000-4000-8000-000000000002";
constexpr const char* kLayout = "7e572000-0000-4000-8000-000000000001";
constexpr const char* kTemplate = "7e577000-0000-4000-8000-000000000001";
// Bodies of this type are sent as written, so callers have to escape the values themselves.
constexpr const char* kForm = "application/x-www-form-urlencoded";

class PlatformTest : public testing::Test {
 protected:
  PlatformTest() { Connect(); }

  // Also needed after a restart of the server. The new client has no cookie, so SignIn must follow
  // where a user is needed.
  void Connect() {
    client_ = std::make_unique<httplib::Client>(server_.Address());
    // Paths go out just as the tests write them. Several hold escapes or a bare plus sign on
    // purpose, and these must reach the server unchanged.
    client_->set_url_encode(false);
    // Small requests are sent at once rather than held back to be joined with later ones.
    client_->set_tcp_nodelay(true);
  }

  // The password holds an escaped plus, space and percent sign, while the plus in the e-mail
  // address goes out bare; the server has to match both. A failed ASSERT leaves this helper but
  // not the test that called it.
  void SignIn() {
    const auto reply = client_->Post("/SignIn", "Email=ada+test@example.com&Password=secret%2B1%20%25", kForm);
    ASSERT_TRUE(reply);
    ASSERT_EQ(reply->body, "Sign in successful");
    const std::string cookie = reply->get_header_value("Set-Cookie");
    // Keeps the name and value before the first semicolon and drops the attributes after it. As a
    // default header it goes with each later request of this client.
    client_->set_default_headers({{"Cookie", cookie.substr(0, cookie.find(';'))}});
  }

  // "status text", or "none" when no whole reply came.
  std::string Get(const std::string& path) { return Shown(client_->Get(path)); }
  std::string Post(const std::string& path, const std::string& form = "") {
    return Shown(client_->Post(path, form, kForm));
  }
  std::string Upload(const std::string& path, const MultipartFormDataItems& form) {
    return Shown(client_->Post(path, form));
  }
  static std::string Shown(const httplib::Result& reply) {
    return reply ? std::to_string(reply->status) + " " + reply->body : "none";
  }

  // One text of every record in a listing: a child element's, or an attribute's with "@" before its name.
  std::vector<std::string> Listed(const std::string& path, const std::string& field) {
    const auto reply = client_->Get(path);
    pugi::xml_document document;
    // A failed request or unreadable XML becomes a single text that shows the reply, so the
    // caller's comparison fails with the cause in its message instead of looking like an empty
    // listing.
    if (!reply || !document.load_string(reply->body.c_str())) return {"no listing: " + Shown(reply)};
    std::vector<std::string> texts;
    for (const pugi::xml_node record : document.document_element()) {
      // The field without its "@" is the attribute's name. A record that lacks the field gives an
      // empty text, so the list keeps one entry per record.
      texts.push_back(field[0] == '@' ? record.attribute(field.c_str() + 1).value()
                                      : record.child_value(field.c_str()));
    }
    return texts;
  }

  // Takes one or more name=value pairs joined by "&". It returns nothing because ASSERT_THAT can
  // only be used in a void function.
  void Switch(const std::string& switches) {
    ASSERT_THAT(Post("/_stand-in/switches", switches), testing::StartsWith("200 "));
  }

  // Declared before the client, so it is running when the constructor connects and outlives the
  // client at the end.
  PlatformProcess server_;
  std::unique_ptr<httplib::Client> client_;
};

TEST_F(PlatformTest, ShowsOnlyWhatIsCommonUntilSomebodySignsIn) {
  EXPECT_EQ(client_->Post("/", "", "text/plain")->get_header_value("X-Cache-ID"),
            "7e570000-0000-4000-8000-000000000001");
  // One model is visible here and five after signing in, so a listing is cut down to what is
  // common rather than refused.
  EXPECT_THAT(Listed("/models", "Name"), ElementsAre("Pallet"));
  EXPECT_THAT(Listed("/userdata/folders?recursive=true", "Name"), ElementsAre("Common", "Shared parts"));
  EXPECT_EQ(Get("/binarymodels/" + std::string(kLine)), "401 Please sign in first.");
  EXPECT_EQ(Get("/MultiUserSessions/GetRunning"), "401 Please sign in first.");
  EXPECT_EQ(Post("/SignIn", "Email=ada+test@example.com&Password=secret"),
            "401 The e-mail address or the password is wrong.");
  EXPECT_THAT(Post("/OidcSignIn", "id_token=x"), HasSubstr("401 "));

  // The refusal must arrive whole although 300,000 bytes are on their way. A server that closed
  // the connection too early would show up as "none".
  EXPECT_EQ(Upload("/NonProc/Upload", {{"file", std::string(300'000, 'x'), "x.png", ""}}), "401 Please sign in first.");

  SignIn();
  EXPECT_EQ(Get("/binarymodels/" + std::string(kLine)), "200 packing line model");
  EXPECT_EQ(Listed("/models", "Name").size(), 5u);  // the one without a file is left out
}

TEST_F(PlatformTest, PagesSortsAndFilters) {
  SignIn();
  // The names are one page, while the total counts all matches before paging: offset 1 and limit 2
  // give two names out of 4, and limit 0 gives no names but still a total. Paths and parameter
  // names differ in case on purpose. The first filter decodes to capital Cyrillic letters and has
  // to find names in either case; the second holds escaped quotes, "#", "&", "%" and "+", which
  // must all survive decoding.
  const struct {
    const char* query;
    std::vector<std::string> names;
    int total;
  } kCases[] = {
      {"models?&sort=Name&order=asc&offset=1&limit=2&hideCommon=True", {"Packing line", "Привод 9"}, 4},
      {"Models?&Sort=ModifiedDate&order=desc&offset=0&limit=1&hideCommon=False", {"Packing line"}, 5},
      {"models?&sort=FileSize&order=asc&offset=3&limit=9&hideCommon=False", {"Packing line", "Pallet"}, 5},
      {"models?&sort=Name&order=asc&offset=0&limit=9&filter={\"Name\":\"%D0%9F%D0%A0%D0%98\"}",
       {"Привод 9", "привод 10"},
       2},
      {"models?&offset=0&limit=9&filter={\"Name\":\"%5C%22A%5C%22%20%232%20%26%2050%25%20%2B\"}",
       {"Drive \"A\" #2 & 50% + Größe"},
       1},
      {"models?&offset=0&limit=0&excludeIfProp=:Lib_Component", {}, 4},
      {"LibraryComponents/Categories/Load%20%26%20carriers/Models?&offset=0&limit=5", {"Pallet"}, 1},
      {"experiences?&sort=Name&order=desc&offset=0&limit=5&search=snap", {"Snapshots"}, 1},
      {"guides?&offset=0&limit=5&folderID=7e57f000-0000-4000-8000-000000000001", {"Change the belt"}, 1},
      {"360viewer?&offset=0&limit=5&filter={\"Name\":\"3.2\"}", {"Hall 3.2 north"}, 1},
  };
  for (const auto& [query, names, total] : kCases) {
    const std::string path = std::string("/") + query;
    // Asked twice: once for the records and once for the raw text, because the total stands
    // outside the records.
    EXPECT_EQ(Listed(path, "Name"), names) << query;
    EXPECT_THAT(Get(path), HasSubstr("total=\"" + std::to_string(total) + "\"")) << query;
  }
  EXPECT_THAT(Get("/models?&offset=0&limit=-1"), HasSubstr("400 "));
}

TEST_F(PlatformTest, AnExperienceComesBackAndReplacesItself) {
  SignIn();
  // Compared at the end of the uploads, since a new experience has to change the checksum.
  const std::string before = Get("/models/checksum?includeexp=true");
  // Holds characters with a meaning in JSON, addresses or forms, and some outside ASCII, to show
  // that the name comes back unchanged.
  const std::string name = "Line \"2\" #&%+ Größe";
  // Returns the id that the server settled on. Cutting four characters removes the status and its
  // space, as in "200 {...}", and leaves the JSON.
  const auto upload = [&](const char* overwrite, const char* id, const char* bytes) {
    const auto reply = nlohmann::json::parse(Upload("/Experiences", {{"Name", name, "", ""},
                                                                     {"Type", "FactoryLayout", "", ""},
                                                                     {"Models", kLine, "", ""},
                                                                     {"Overwrite", overwrite, "", ""},
                                                                     {"Id", id, "", ""},
                                                                     {"file", bytes, "layout.exp", ""}})
                                                 .substr(4));
    EXPECT_EQ(reply["error"], "");
    EXPECT_EQ(reply["experienceName"], name);
    return reply["files"][0]["id"].get<std::string>();
  };
  const std::string id = upload("False", "11111111-2222-4333-8444-555555555555", "first");
  EXPECT_EQ(id, "11111111-2222-4333-8444-555555555555");
  EXPECT_EQ(Get("/Experiences/" + id), "200 first");
  // The three uploads cover the cases of an id: a free one is taken as given, a used one with
  // Overwrite is replaced under the same id, and a used one without Overwrite gets a new id.
  EXPECT_EQ(upload("True", id.c_str(), "second"), id);
  EXPECT_NE(upload("False", id.c_str(), "beside it"), id);
  EXPECT_NE(Get("/models/checksum?includeexp=true"), before);

  // What is read from here on must have been stored, not just held in memory.
  server_.Restart();
  Connect();
  SignIn();
  EXPECT_EQ(Get("/experiences/" + id), "200 second");
  // Two of the three were uploaded here, the first experience and the one beside it; the
  // overwriting upload must not have added another.
  EXPECT_EQ(Listed("/experiences?&offset=0&limit=9&search=line", "Name").size(), 3u);
  EXPECT_THAT(Upload("/Experiences", {{"Name", "x", "", ""}, {"Models", kDrives, "", ""}, {"file", "x", "x.exp", ""}}),
              HasSubstr("404 {\"error\":\"The experience's model doesn't exist.\""));
}

TEST_F(PlatformTest, PacksFoldersThatStandForPackages) {
  // "PK" are the first bytes of a ZIP file, and file names stand uncompressed in it, so the name
  // can be found in the raw body.
  EXPECT_THAT(Get("/Experiences/7e571000-0000-4000-8000-000000000005/Snapshots.exp"),
              testing::AllOf(testing::StartsWith("200 PK"), HasSubstr("snapshots.xml")));
}

TEST_F(PlatformTest, KeepsOtherUploads) {
  SignIn();
  const std::string guide = "21111111-2222-4333-8444-555555555555";
  EXPECT_THAT(Upload("/Guides", {{"Name", "Oil & grease", "", ""},
                                 {"Id", guide, "", ""},
                                 {"Overwrite", "False", "", ""},
                                 {"Folder", "", "", ""},
                                 {"Layout", kLayout, "", ""},
                                 {"file", "guide", "guide.exp", ""}}),
              HasSubstr("200 "));
  EXPECT_EQ(Get("/Guides/" + guide), "200 guide");
  // The upload gave the layout's id, and the listing shows its name. One of the two guides was
  // there before.
  EXPECT_THAT(Listed("/Guides", "ProductionLayoutName"), ElementsAre("Line 1", "Line 1"));

  // The file name tries to lead out of the folder and contains quotes. The listing below shows it
  // without the leading path and with its quotes.
  const auto media = nlohmann::json::parse(Upload("/NonProc/Upload", {{"UploadFolder", "Self", "", ""},
                                                                      {"DataType", "360ViewerImage", "", ""},
                                                                      {"file", "png", "../a \"b\".png", ""}})
                                               .substr(4));
  EXPECT_EQ(media["files"][0]["size"], 3);
  EXPECT_EQ(Get("/NonProc/" + media["files"][0]["fileId"].get<std::string>()), "200 png");
  EXPECT_THAT(Listed("/NonProc?datatype=360ViewerImage", "Name"), ElementsAre("a \"b\".png"));

  // The name in the path is escaped, and reading uses the same escaped form, so both have to lead
  // to the same anchor.
  EXPECT_THAT(Upload("/MultiUserSessions/Anchor/Desk%20%231",
                     {{"WorldAnchor", "Self", "", ""}, {"file", "anchor", "sharedanchor.dat", ""}}),
              HasSubstr("200 "));
  EXPECT_EQ(Get("/MultiUserSessions/Anchor/Desk%20%231"), "200 anchor");
}

TEST_F(PlatformTest, RangesGiveNothingBeyondTheContent) {
  // Status and body together, so a partial reply with the same bytes would differ too. The page
  // must stay shorter than 20,000 bytes for these ranges to reach beyond it.
  const std::string whole = Get("/");
  for (const char* range : {"bytes=0-20000", "bytes=20000-", "bytes=-20000", "bytes=0-1,5-20000"})
    EXPECT_EQ(Shown(client_->Get("/", {{"Range", range}})), whole) << range;
}

TEST_F(PlatformTest, RefusesBodiesThatNobodyWouldRead) {
  // Refused for the method or the missing fields, but with a proper reply: a connection dropped
  // over the unread body would give "none".
  EXPECT_THAT(Shown(client_->Patch("/Models", "body", "text/plain")), testing::StartsWith("405 "));
  EXPECT_THAT(Upload("/SignIn", {{"file", "bytes", "a.bin", ""}}), testing::StartsWith("401 "));
}

TEST(Invitations, KeepOthersOutOfASessionsCommentsAndControl) {
  const PlatformProcess server = PlatformProcess::WithSamples();
  // Each user has a client with a cookie of its own, so the two can take turns against the same
  // server.
  const auto signIn = [&](httplib::Client& client, const std::string& email) {
    const auto reply = client.Post("/SignIn", "Email=" + email + "&Password=brindlow", kForm);
    const std::string cookie = reply->get_header_value("Set-Cookie");
    client.set_default_headers({{"Cookie", cookie.substr(0, cookie.find(';'))}});
  };
  httplib::Client owner(server.Address()), other(server.Address());
  signIn(owner, "demo@example.com");
  signIn(other, "guest@example.com");
  // Somebody is invited, but not the other user, so the session has a list of invited people on
  // which that user is missing.
  ASSERT_EQ(owner.Post("/MultiUserSessions/Start", std::string("name=Private&InviteeUserId=") + kLine, kForm)->status,
            200);
  const MultipartFormDataItems comment{{"SessionName", "Private", "", ""}, {"file", "secret", "TextFile.txt", ""}};
  const std::string id = owner.Post("/MultiUserSessions/Comment", comment)->body;
  // Each path is tried by both users, so a 403 is shown to depend on who asks and not on a wrong
  // path. The "s" suffix makes all elements std::string, as the loop over a braced list needs one
  // common type.
  for (const std::string& path : {"CommentList/Session/Private"s, "CommentInfo/" + id, "Comment/" + id,
                                  "TemplateInstances?SessionName=Private"s}) {
    EXPECT_EQ(other.Get("/MultiUserSessions/" + path)->status, 403) << path;
    EXPECT_EQ(owner.Get("/MultiUserSessions/" + path)->status, 200) << path;
  }
  EXPECT_EQ(other.Post("/MultiUserSessions/Comment", comment)->status, 403);
  EXPECT_EQ(other.Put("/MultiUserSessions/Comment/" + id, comment)->status, 403);
  // One body serves the three operations, since it carries the session under both names and the
  // comment's id. The owner's Stop below then succeeds, so the refused one hasn't ended the
  // session.
  for (const char* path : {"DeleteComments", "Save", "Stop"})
    EXPECT_EQ(other.Post("/MultiUserSessions/"s + path, "name=Private&SessionName=Private&Id=" + id, kForm)->status,
              403)
        << path;
  EXPECT_EQ(owner.Post("/MultiUserSessions/Stop", "name=Private", kForm)->status, 200);
  // Stopping doesn't free this name for somebody else, not even for a session that invites
  // everybody.
  EXPECT_EQ(other.Post("/MultiUserSessions/Start", "name=Private&InviteAll=true", kForm)->status, 403);

  // Inviting nobody is not inviting everybody; and the name of a session that wasn't saved is free again.
  ASSERT_EQ(owner.Post("/MultiUserSessions/Start", "name=Alone", kForm)->status, 200);
  // The session runs but has invited nobody, so another user must not even see its name.
  EXPECT_EQ(other.Get("/MultiUserSessions/GetRunning")->body.find("Alone"), std::string::npos);
  owner.Post("/MultiUserSessions/Stop", "name=Alone", kForm);
  EXPECT_EQ(other.Post("/MultiUserSessions/Start", "name=Alone", kForm)->status, 200);
  EXPECT_THAT(other.Get("/MultiUserSessions/GetRunning")->body, HasSubstr("Alone"));
}

// Tries to bind the address itself and closes the probe at once, so that asking doesn't keep the
// port occupied. A bind that fails for another reason counts as taken as well.
bool IsUdpPortTaken(const sockaddr_in& address) {
  const int probe = socket(AF_INET, SOCK_DGRAM | SOCK_CLOEXEC, 0);
  const bool isTaken = bind(probe, reinterpret_cast<const sockaddr*>(&address), sizeof address) != 0;
  close(probe);
  return isTaken;
}

// Tries up to 3000 times with 20 ms between tries, so about 60 seconds plus the time that the
// condition itself takes.
bool Eventually(const std::function<bool()>& condition) {
  for (int i = 0; i < 3000; ++i) {
    if (condition()) return true;
    std::this_thread::sleep_for(std::chrono::milliseconds(20));
  }
  return false;
}

TEST(SessionServers, StartOnAFreePortAndEndWithTheirSessionOrThePlatform) {
  // The first port is another program's.
  sockaddr_in address{.sin_family = AF_INET, .sin_addr = {htonl(INADDR_LOOPBACK)}};
  socklen_t size = sizeof address;
  const int other = socket(AF_INET, SOCK_DGRAM | SOCK_CLOEXEC, 0);
  ASSERT_EQ(bind(other, reinterpret_cast<sockaddr*>(&address), size), 0);
  getsockname(other, reinterpret_cast<sockaddr*>(&address), &size);
  const int firstPort = ntohs(address.sin_port);

  // The platform is told to begin with the port that the socket above holds, so it has to move on
  // to another.
  PlatformProcess server({"--session-port", std::to_string(firstPort)});
  httplib::Client client(server.Address());
  const std::string cookie = client.Post("/SignIn", "Email=ada+test@example.com&Password=secret%2B1%20%25", kForm)
                                 ->get_header_value("Set-Cookie");
  client.set_default_headers({{"Cookie", cookie.substr(0, cookie.find(';'))}});
  // Starts a session and remembers its port in the shared address. Each call compares with the
  // port before it: if the blocked one were 40000, the first session would need 40001 or more, and
  // the next one more than that.
  const auto start = [&] {
    const auto reply = client.Post("/MultiUserSessions/Start", "name=Review", kForm);
    ASSERT_EQ(reply->status, 200);
    EXPECT_GT(std::stoi(reply->body), ntohs(address.sin_port));  // nor the one of the session that has just ended
    address.sin_port = htons(static_cast<uint16_t>(std::stoi(reply->body)));
    EXPECT_TRUE(IsUdpPortTaken(address));
  };
  // Reads the shared address when called, so it asks about the session started last.
  const auto hasEnded = [&] { return !IsUdpPortTaken(address); };

  start();
  server.SetSwitch("kill-sessions", "1");
  // The session's server was killed from outside its session; the platform has to notice and take
  // the session off the list.
  EXPECT_TRUE(Eventually([&] { return client.Get("/MultiUserSessions/GetRunning")->body.find("Review") == ""s.npos; }));
  start();
  client.Post("/MultiUserSessions/Stop", "name=Review", kForm);
  EXPECT_TRUE(Eventually(hasEnded));
  start();
  // Ends the platform while a session runs: its server is a separate holder of the port and must
  // not stay behind.
  server.Stop();
  EXPECT_TRUE(Eventually(hasEnded));
  // Held until here, so that the first port stayed taken during all three starts.
  close(other);
}

TEST_F(PlatformTest, RunsSessionsWithCommentsAndChecklists) {
  SignIn();
  // The same name twice: escaped for paths and form bodies, and plain for multipart fields and for
  // comparing with listings.
  const std::string session = "Review%20%26%20fix%2F1";
  const std::string plainSession = "Review & fix/1";
  // The reply is the session's port, here required to lie between 12700 and 12899.
  EXPECT_THAT(Post("/MultiUserSessions/Start",
                   "name=" + session + "&creator=Ada&ValidTo=2036-01-01T00:00:00+01:00&InviteAll=true"),
              testing::MatchesRegex("200 12[78][0-9][0-9]"));
  // The name is in use while the session runs, so a second start is a conflict.
  EXPECT_THAT(Post("/MultiUserSessions/Start", "name=" + session + "&creator=Bo"), HasSubstr("409 "));
  EXPECT_THAT(Listed("/MultiUserSessions/GetRunning", "@name"), ElementsAre(plainSession));

  // Adds the given fields to those that each comment needs and returns the comment's id, with the
  // status cut off.
  const auto comment = [&](MultipartFormDataItems more) {
    MultipartFormDataItems form{
        {"SessionName", plainSession, "", ""}, {"ModelId", kLine, "", ""}, {"Author", "Ada", "", ""}};
    form.insert(form.end(), more.begin(), more.end());
    return Upload("/MultiUserSessions/Comment", form).substr(4);
  };
  const std::string id = comment({{"CommentType", "TextFile", "", ""},
                                  {"CommentText", "Tom & <Jerry>", "", ""},
                                  {"file", "bytes", "TextFile.txt", ""}});
  const std::string list = "/MultiUserSessions/CommentList/Session/" + session;
  EXPECT_THAT(Listed(list + "/Model/" + kLine, "Id"), ElementsAre(id));
  // The comment belongs to another model, so filtering by this id must leave it out.
  EXPECT_THAT(Listed(list + "/Model/" + kTemplate, "Id"), IsEmpty());
  // Overwriting keeps the id. No file is sent this time, and the first file must still be readable
  // further down.
  EXPECT_EQ(comment({{"Id", id, "", ""}, {"Overwrite", "True", "", ""}, {"DisplayOffset", "1,2,3", "", ""}}), id);
  const auto change =
      client_->Put("/MultiUserSessions/Comment/" + id,
                   MultipartFormDataItems{{"SessionName", plainSession, "", ""}, {"CommentText", "A & B", "", ""}});
  EXPECT_EQ(change->status, 200);
  // The XML has been parsed by now, which undoes one level of escaping. The "&amp;" that remains
  // shows that this field is escaped twice in the reply.
  EXPECT_THAT(Listed("/MultiUserSessions/CommentInfo/" + id, "Text"), ElementsAre("A &amp; B"));
  EXPECT_EQ(Get("/MultiUserSessions/Comment/" + id), "200 bytes");

  const std::string instance = Post("/MultiUserSessions/NewTemplateInstance/" + std::string(kTemplate),
                                    "Name=My+list&Description=A+%26+B&SessionName=" + session)
                                   .substr(4);
  const std::string instances =
      "/MultiUserSessions/TemplateInstances?DataType=Checklist&HasFile=True&SessionName=" + session;
  // The instance exists but has no file yet, and HasFile=True leaves such instances out. The
  // upload that follows gives it one, after which it is listed.
  EXPECT_THAT(Listed(instances, "Id"), IsEmpty());
  // The session's name goes in escaped here, although it is a multipart field, and must still be
  // recognised. The content isn't a real package and has to come back as it is.
  EXPECT_THAT(Upload("/MultiUserSessions/Comment", {{"SessionName", session, "", ""},
                                                    {"Type", "Checklist", "", ""},
                                                    {"TemplateInstanceId", instance, "", ""},
                                                    {"file", "not a package", "Checklist.zip", ""}}),
              HasSubstr("200 "));
  EXPECT_THAT(Listed(instances, "Name"), ElementsAre("My list"));
  EXPECT_EQ(Get("/MultiUserSessions/TemplateInstances/" + instance), "200 not a package");
  EXPECT_THAT(Post("/MultiUserSessions/DeleteTemplateInstances", "Id=" + instance), HasSubstr("200 "));
  EXPECT_THAT(Post("/MultiUserSessions/DeleteComments", "Id=" + id), HasSubstr("200 "));
  EXPECT_THAT(Listed(list, "Id"), IsEmpty());

  EXPECT_THAT(Listed("/MultiUserSessions/GetPrevious?getinfo=true", "@name"), ElementsAre("Earlier"));
  // Saved while the session still runs. After the stop it must stand in front of the earlier
  // session and be gone from the running ones.
  EXPECT_THAT(
      Post("/MultiUserSessions/Save", "SessionName=" + session + "&ModelId=" + kLine + "&ExperienceName=Line+1"),
      HasSubstr("200 "));
  EXPECT_THAT(Post("/MultiUserSessions/Stop", "name=" + session), HasSubstr("200 "));
  EXPECT_THAT(Listed("/MultiUserSessions/GetPrevious?getinfo=true", "@savedExperienceName"),
              ElementsAre("Line 1", "Line 2"));
  EXPECT_THAT(Listed("/MultiUserSessions/GetRunning", "@name"), IsEmpty());
}

TEST_F(PlatformTest, AnswersSmallQuestions) {
  // The requests before SignIn are answered for anybody; the ones after it are made as a signed-in
  // user.
  EXPECT_THAT(Listed("/ClientApp/VR/Preferences", "Value"), ElementsAre("true", "45.9"));
  EXPECT_THAT(Listed("/ClientApp/ServerSoftware", "Name"), ElementsAre("WebApplication", "Pelagon"));
  EXPECT_THAT(Listed("/ClientApp/OidcProviders", "Scope"), ElementsAre("openid profile"));
  EXPECT_EQ(Get("/userdata/DefaultLayout"), "200 ModelID=" + std::string(kLine) + "&Experience=Line 1");
  EXPECT_EQ(client_->Get("/userdata/companylogo.png")->get_header_value("Content-Type"), "image/png");
  EXPECT_EQ(client_->Head("/userdata/companylogo.png")->status, 200);
  SignIn();
  const std::string part = "/binarymodels/" + std::string(kLine);
  // The raw body is searched, so the "<" and ">" of the value have to appear in their escaped
  // form.
  EXPECT_THAT(Get(part + "/Bolt%20%231/a"), HasSubstr("<Item name=\"Material\">Steel &lt;A2&gt;</Item>"));
  EXPECT_THAT(Get(part + "/Other"), HasSubstr("<Data name=\"Other\"><Category name=\"Part\"><Item name=\"Supplier\">"));
  EXPECT_THAT(Get("/MultiUserSessions/avatar?email=ada+test@example.com"), HasSubstr("<Colour>#2080ff</Colour>"));
  EXPECT_THAT(Get("/UserData/UserProfiles"), testing::Not(HasSubstr("Password")));
  EXPECT_THAT(Listed("/Models/" + std::string(kLine) + "/info?image=True", "Folder"), ElementsAre("Machines"));
  // An escaped way out of the folder, an unknown path, a zero byte and an unknown switch page all
  // have to end in a plain 404.
  for (const char* path : {"/binarymodels/..%2F..%2Fusers.json", "/nothing", "/NonProc/%00", "/_stand-in/other"}) {
    EXPECT_THAT(Get(path), HasSubstr("404 ")) << path;
  }
}

TEST_F(PlatformTest, MisbehavesWhenTold) {
  // The number says how many answers are spent on starting up, so the second request already finds
  // the platform ready.
  Switch("starting-answers=1");
  EXPECT_THAT(Post("/"), HasSubstr("starting up"));
  EXPECT_EQ(Post("/"), "200 Ready");

  SignIn();
  // Ends the sign-ins that exist, but not later ones: signing in again is enough to go on.
  Switch("expire-sessions=1");
  EXPECT_EQ(Get("/models"), "401 Your sign-in has expired. Please sign in again.");
  SignIn();

  // The body is longer than seven bytes, so the reply breaks off and the client reports no reply
  // at all.
  Switch("cut-after=7");
  EXPECT_EQ(Get("/binarymodels/" + std::string(kLine)), "none");
  // Zero turns the cutting off again. Every second request now fails, so the first passes and the
  // next gets the chosen status, with an empty body because of fail-silently.
  Switch("cut-after=0&fail-every=2&fail-status=503&fail-silently=1");
  EXPECT_EQ(Get("/binarymodels/" + std::string(kLine)), "200 packing line model");
  EXPECT_EQ(Get("/binarymodels/" + std::string(kLine)), "503 ");
  EXPECT_THAT(Post("/_stand-in/switches", "delay=soon"), HasSubstr("400 "));
}

// What `./run` serves. The largest model is written on request only.
TEST(SampleData, HasAllItsFiles) {
  const PlatformProcess server = PlatformProcess::WithSamples();
  std::ifstream log(server.StateFolder() / "log.txt");
  for (std::string line; std::getline(log, line);) {
    // A line that says something was left out is accepted only if it names the process plant.
    EXPECT_TRUE(line.find("Process plant") != line.npos || line.find("left out") == line.npos) << line;
  }
}

}  // namespace
