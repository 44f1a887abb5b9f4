// The program from its first scene on, driven as by a person.
#include <fstream>
#include <map>

#include <gmock/gmock.h>
#include <gtest/gtest.h>

#include "../support/PlatformProcess.h"
#include "../support/StartProgram.h"
#include "../support/TempFolder.h"
#include "engine/data/Preferences.h"
#include "engine/driver/Driver.h"
#include "engine/scene/Scenes.h"
#include "engine/ui/InputField.h"
#include "shell/ApplicationManager.h"
#include "shell/Managers.h"
#include "start/cache/ManageCachePanel.h"
#include "start/DefaultPlatform.h"
#include "start/PasswordStore.h"
#include "start/SignInViewModel.h"
#include "ui/keyboard/KeyboardViewModel.h"
#include "web/cache/FileCacheManager.h"
#include "web/ConnectionValidationManager.h"
#include "web/WebClientManager.h"

using namespace brindlow;
using engine::Preferences;

namespace {

constexpr auto kUser = PlatformProcess::kUser, kPassword = PlatformProcess::kPassword;
constexpr const char* kNowhere = "http://127.0.0.1:9";  // nothing listens there

// Keeps the passwords in memory in place of the store the program would use, so that a test can
// put some in beforehand and look at what was stored. Every method takes the lock, because the
// program calls from workers while the test reads.
class FakePasswordStore : public PasswordStore {
 public:
  using Key = std::pair<std::string, std::string>;  // server and user
  std::string Find(const std::string& server, const std::string& userName) override {
    std::lock_guard lock(mutex_);
    const auto found = passwords_.find({server, userName});
    // An unknown pair of server and user gives an empty text, which a caller can't tell from an
    // empty password.
    return found == passwords_.end() ? "" : found->second;
  }
  bool Store(const std::string& server, const std::string& userName, const std::string& password) override {
    std::lock_guard lock(mutex_);
    passwords_[{server, userName}] = password;
    return true;
  }
  void Forget(const std::string& server) override {
    std::lock_guard lock(mutex_);
    // Drops the passwords of all users at this server and leaves those of other servers alone.
    std::erase_if(passwords_, [&](const auto& entry) { return entry.first.first == server; });
  }
  // Hands out a copy made under the lock, so a test can walk through it while workers go on
  // storing.
  std::map<Key, std::string> All() const {
    std::lock_guard lock(mutex_);
    return passwords_;
  }

 private:
  mutable std::mutex mutex_;  // workers store and forget
  std::map<Key, std::string> passwords_;
};

// Runs the whole program in a temporary folder with a password store of its own. A test first
// prepares preferences, files and platforms, then calls Start, and from there on acts through
// driver by the names and texts on the screen. application and driver are null until Start has
// run.
class StartScreensTest : public testing::Test {
 protected:
  // Done here and not in Start, so that a test can already put caches, files and passwords in
  // place before the program begins.
  StartScreensTest() {
    setenv("BRINDLOW_XR_DATA", (folder / "data/Brindlow XR").c_str(), 1);
    setenv("BRINDLOW_XR_ASSETS", folder.Path().c_str(), 1);
    PasswordStore::SetInstance(passwords);
  }
  ~StartScreensTest() override { std::filesystem::current_path("/"); }

  void Start(const std::string& platform) {
    std::filesystem::current_path(folder.Path());
    // The default platform has to be known before the first scene is loaded, as the program looks
    // for a platform from there on.
    SetDefaultPlatform(platform);
    const char* pictures = std::getenv("PICTURES");
    application = StartProgram({.pictures = pictures ? pictures : folder / "pictures", .size = {1600, 900}});
    driver = &application->GetDriver();
    // Shortens the program's own pauses. A test that has to act within such a pause sets the scale
    // back to 1 after Start.
    engine::Clock::SetScale(10);
    engine::Scenes::Load("First");
  }

  // Types into the fields as they stand without emptying them, so text left from an earlier try
  // has to be removed first.
  void SignIn(const std::string& user, const std::string& password) {
    driver->Click("User name");
    driver->Type(user);
    driver->Click("Password");
    driver->Type(password);
    driver->Click("SignIn/Enter");
  }

  // Looks through the description of the whole screen, so a message can be waited for without its
  // full wording or its place.
  void WaitForText(std::string_view part) {
    driver->WaitFor(
        part, [&] { return driver->DescribeScreen().find(part) != std::string::npos; }, 20);
  }

  // Takes a picture where they are wanted: PICTURES=/tmp/pictures.
  void Look(const char* name) {
    // Without PICTURES the wait below is skipped as well, so no step may count on the time that
    // passes here.
    if (!std::getenv("PICTURES")) return;
    driver->Wait(4);
    driver->TakePicture(name);
  }

  // Members are destroyed from the last to the first, so the application ends while its password
  // store and folder still exist.
  const TempFolder folder;
  const std::shared_ptr<FakePasswordStore> passwords = std::make_shared<FakePasswordStore>();
  std::unique_ptr<engine::Application> application;
  engine::Driver* driver = nullptr;
};

}  // namespace

TEST_F(StartScreensTest, SignsInAndRemembersThePasswordWhereItBelongs) {
  const PlatformProcess platform;
  // A password found in the preferences has to be gone after the start, since passwords are kept
  // in the store.
  Preferences::Instance().SetText("Password", "scrambled");
  Start(platform.Address());
  driver->WaitUntilShown("Work on your own", 20);
  EXPECT_FALSE(Preferences::Instance().Has("Password"));
  driver->WaitUntilShown("Version Mismatch");
  Look("version-mismatch");
  driver->Click("MessageDialog/Buttons/Close");

  SignIn(kUser, "wrong");
  WaitForText("Failed to sign in: ");
  const std::string screen = driver->DescribeScreen();
  // The first and the last place agree when the text is there once. They would also agree if it
  // were missing, both being npos, but the wait above has ruled that out.
  EXPECT_EQ(screen.find("Failed to sign in"), screen.rfind("Failed to sign in")) << "told twice";
  Look("wrong-password");
  driver->Click("ErrorDialog/Buttons/Close");
  // A sign-in that fails must leave nothing in the store.
  EXPECT_TRUE(passwords->All().empty());

  driver->Click("Remember me");
  driver->Click("SignIn panel/Content/SignIn/Password");
  // The field still holds "wrong", five letters, so five Backspaces empty it.
  for (int i = 0; i < 5; ++i) driver->PressKey("Backspace");
  driver->Type(kPassword);
  driver->Click("SignIn/Enter");
  driver->WaitUntilShown("Connected as", 20);
  Look("signed-in");
  // A worker does the storing, so the password may arrive a little after the screen says that the
  // user is connected.
  driver->WaitFor("the password to be kept", [&] { return passwords->All().size() == 1; });
  EXPECT_EQ(passwords->All().begin()->second, kPassword);
  EXPECT_EQ(Preferences::Instance().GetText("UserName"), kUser);

  // Another visit, signed out: the password is there. At another server it is not.
  driver->Click("Sign out");
  ApplicationManager::Instance().Home();
  driver->RunFrames(3);
  const auto passwordField = [&] {
    // Looked up anew on each call and also while inactive, because going Home can change which
    // panel is there and whether it shows.
    const engine::SceneObject* panel = engine::World::Get().FindObject("SignIn panel", engine::Reach::InactiveToo);
    return panel->FindChild("Content/SignIn/Password")->Get<engine::InputField>();
  };
  driver->WaitFor("the remembered password", [&] { return passwordField()->Text() == kPassword; });
  // Passwords are kept by server and user. With the client moved to another server the same user
  // has none, and the field must be emptied instead of keeping the one shown before.
  WebClientManager::Create(kNowhere);
  engine::World::Get().Find<SignInViewModel>()->UpdateState(true);
  driver->RunFrames(3);
  EXPECT_EQ(passwordField()->Text(), "");
}

TEST_F(StartScreensTest, TheFrameRateShowsWhereTheSiteWantsIt) {
  const TempFolder data;
  // The platform gets a data folder of its own here, so the settings have to be copied in beside
  // the one preference under test.
  std::filesystem::copy("tests/platform/data/settings.json", data / "settings.json");
  std::ofstream(data / "preferences.json") << R"([{"Name": "FrameRate", "Value": true}])";
  const PlatformProcess platform({}, data.Path());
  Start(platform.Address());
  driver->WaitUntilShown("Work on your own", 20);
  driver->LookAt("FrameRatePanel");
  // The panel can be there before it has any figures, so they are waited for separately.
  driver->WaitFor("a number", [&] { return driver->IsShown("FrameRatePanel/Frames/Values"); });
  Look("frame-rate");
}

TEST_F(StartScreensTest, APlatformThatIsStartingUpIsTriedTwiceAndThenOnDemand) {
  // Two such answers use up both of the program's own tries, so the message appears. The third
  // request, set off by "Try again", gets a proper answer.
  const PlatformProcess platform({"--starting-answers", "2"});
  Start(platform.Address());
  driver->WaitUntilShown("The web service is starting up", 20);
  Look("still-starting");
  driver->Click("Try again");
  driver->WaitUntilShown("Work on your own", 20);
}

TEST_F(StartScreensTest, WhoGivesUpOnAPlatformThatIsStartingUpIsAskedForAnother) {
  // After a single such answer the second try would succeed, so Cancel has to fall between the
  // two.
  const PlatformProcess platform({"--starting-answers", "1"});
  Start(platform.Address());
  // At ten times the speed the pause between the tries could be over before Cancel is clicked.
  engine::Clock::SetScale(1);
  driver->WaitFor(
      "the first answer",
      [] { return ConnectionValidationManager::Instance().Error().ends_with("StartupInProgress."); }, 20);
  driver->Wait(2);  // the program waits before it asks again
  driver->Click("ProgressDialog > Cancel");
  driver->WaitUntilShown("WebService/Choices", 5);
}

TEST_F(StartScreensTest, WhenNothingAnswersTheUserChoosesAnotherPlatform) {
  // The silent platform holds back its answers for 60000 ms, longer than the program waits, so the
  // attempt ends as a failure and not as a late success.
  const PlatformProcess silent({"--delay", "60000"}), platform;
  Start(silent.Address());
  WaitForText("Failed to locate a Ostrel service");
  Look("time-out");
  driver->Click("WebService/Choices/Default");
  driver->Click("Continue");
  // This time the user does not wait for the time-out. Cancelling has to lead back to the same
  // message and choices.
  driver->Click("ProgressDialog > Cancel");
  driver->WaitUntilGone("ProgressDialog");
  WaitForText("Failed to locate a Ostrel service");
  driver->Click("WebService/Choices/Custom");
  // Custom is chosen but no usable address has been entered, so Continue must ask for one instead
  // of connecting.
  driver->Click("Continue");
  driver->WaitUntilShown("Please enter a valid URL address.");
  driver->Click("WebService/Choices/Address");
  // Removes the seven characters already in the field, as the address typed next is complete in
  // itself.
  for (int i = 0; i < 7; ++i) driver->PressKey("Backspace");
  driver->Type(platform.Address());
  driver->Click("Continue");
  driver->WaitUntilShown("Work on your own", 20);
  // An address that worked becomes the current one and also joins the list of remembered
  // addresses.
  EXPECT_EQ(ApplicationManager::Instance().CustomUrl(), platform.Address());
  EXPECT_EQ(Preferences::Instance().GetText("CustomURLs"), platform.Address());
}

TEST_F(StartScreensTest, AChoiceThatFailsLeavesThePlatformThatWorked) {
  const PlatformProcess platform;
  // A stored CustomURL goes before the default, so the start succeeds although nothing listens at
  // the default. Choosing Default later is then certain to fail.
  Preferences::Instance().SetText("CustomURL", platform.Address());
  Start(kNowhere);
  driver->WaitUntilShown("Version Mismatch", 20);
  driver->Click("MessageDialog/Buttons/Close");
  driver->Click("Options > Web service");
  driver->Click("WebService/Choices/Default");
  driver->Click("Continue");
  WaitForText("Failed to locate a Ostrel service");
  // Back gives up the failed choice, and the program has to return to the platform it used before.
  driver->Click("WebService/Buttons/Back");
  driver->Click("Options > Web service");
  driver->WaitUntilShown("WebService/Buttons/Back");
  // The message belonged to the abandoned choice and must not be there when the panel is opened
  // again.
  EXPECT_FALSE(driver->IsShown("Failed to locate*")) << "the platform in use answers";
  driver->Click("WebService/Buttons/Back");
  // Signing in proves that requests go to the working platform again, and not just that the screen
  // looks right.
  SignIn(kUser, kPassword);
  driver->WaitUntilShown("Connected as", 20);
}

TEST_F(StartScreensTest, AMalformedStoredAddressLeadsToTheChoice) {
  // The stored address is refused with a message. The default is not silently used in its place.
  Preferences::Instance().SetText("CustomURL", "no address");
  Start(kNowhere);
  WaitForText("is not the address of a web service");
  Look("malformed");
  // Exit ends the program by an exception that comes out of the click, so nothing may be driven
  // after it.
  EXPECT_THROW(driver->Click("Exit"), engine::ProgramEnded);
}

TEST_F(StartScreensTest, ConfigurationFileListsThePlatforms) {
  const PlatformProcess platform;
  // Written by the test because the address of the running platform is known just now. North is
  // the place where nothing listens and South is the platform.
  std::ofstream(folder / "config.xml")
      << "<ConfigParameters><PreDefinedURLsTitle>Our plants</PreDefinedURLsTitle>"
      << "<PreDefinedURLs><ConfigurationFileURL Name='http://127.0.0.1:9' Description='North'/>"
      << "<ConfigurationFileURL Name='" << platform.Address()
      << "' Description='South'/></PreDefinedURLs></ConfigParameters>";
  Start(kNowhere);
  driver->WaitUntilShown("North", 20);
  Look("configuration-file");
  // The entry shown at first opens the list, which has the title from the file.
  driver->Click("North");
  driver->WaitUntilShown("Our plants");
  Look("listed-addresses");
  driver->Click("South");
  driver->WaitUntilGone("Our plants");
  // Picking South closes the list; Continue is what makes the program connect to it.
  driver->Click("Continue");
  driver->WaitUntilShown("Work on your own", 20);
  EXPECT_EQ(ApplicationManager::Instance().CustomUrl(), platform.Address());
}

TEST_F(StartScreensTest, ShareLinkLeadsToItsServerAndAsksOnlyToSignIn) {
  const PlatformProcess platform;
  std::filesystem::create_directories(folder / "ShareLink");
  std::ofstream(folder / "ShareLink/review.drsession")
      << "<Session><Server>" << platform.Address() << "</Server><Name>Line review</Name></Session>";
  // The stored password, the preferred address and the default all belong to another server than
  // the link. The link has to win over them, and the password kept for the other server must not
  // turn up in the field.
  passwords->Store(kNowhere, kUser, kPassword);
  Preferences::Instance().SetText("UserName", kUser);
  Preferences::Instance().SetText("CustomURL", kNowhere);
  Start(kNowhere);
  driver->WaitUntilShown("Version Mismatch", 20);
  driver->Click("MessageDialog/Buttons/Close");
  driver->WaitUntilShown("Line review");
  Look("share-link");
  // A link has its own session to go to, so working alone is not offered beside it.
  EXPECT_FALSE(driver->IsShown("Work on your own"));
  EXPECT_EQ(engine::World::Get().FindObject("Password")->Get<engine::InputField>()->Text(), "");
}

TEST_F(StartScreensTest, WorksOfflineFromOneOfTwoCaches) {
  // The caches go where the program will look, which the data folder set in the fixture decides,
  // so they have to be there before Start.
  const std::filesystem::path caches = ApplicationManager::CommonXRFolderPath() / "cache";
  const engine::Guid ids[] = {*engine::Guid::Parse("b21d1000-0000-4000-8000-000000000001"),
                              *engine::Guid::Parse("b21d1000-0000-4000-8000-000000000002")};
  for (const engine::Guid id : ids) {
    std::filesystem::create_directories(caches / id.ToText());
    // Each cache lives in a folder named after its id and gets the server's name as an alias, by
    // which the user later picks it. Flush writes it out before the program opens the same folder.
    const auto cache = ServerCacheHandler::Open(caches / id.ToText(), folder / "persistent", id);
    cache->AddServerCacheAlias(id == ids[0] ? "north.example.com" : "south.example.com");
    cache->Flush();
  }
  Start(kNowhere);
  WaitForText("None: work offline");
  Look("offline");
  // With two caches the program can't know which is meant, so it asks after Continue.
  driver->Click("Offline");
  driver->Click("Continue");
  driver->WaitUntilShown("south.example.com");
  Look("caches");
  driver->Click("south.example.com");
  driver->WaitUntilShown("Working offline");
  Look("working-offline");
  EXPECT_TRUE(ConnectionValidationManager::Instance().IsWorkingOffline());

  driver->Click("Work on your own");
  driver->WaitFor(
      "the viewer", [] { return ApplicationManager::Instance().OperationMode() == OperationMode::SingleUser; }, 20);
  Look("single-user");
  // Going Home leaves the viewer but not the offline state: the mode is Configuration again and
  // the chosen cache stays in use.
  driver->Click("Home");
  driver->WaitUntilShown("Working offline");
  EXPECT_EQ(ApplicationManager::Instance().OperationMode(), OperationMode::Configuration);
  EXPECT_THROW(driver->Click("Exit"), engine::ProgramEnded);
}

TEST_F(StartScreensTest, SettingsShowWhatIsKeptAndWhatTheProgramIsMadeOf) {
  const PlatformProcess platform;
  Start(platform.Address());
  driver->WaitUntilShown("Version Mismatch", 20);
  driver->Click("MessageDialog/Buttons/Close");
  const auto cache = Managers::Get<FileCacheManager>();
  cache->DownloadModels(true);
  const auto model = std::make_shared<CADFile>();
  model->Id = engine::Guid::New();
  model->Name = "Packing line";
  model->FileSize = 3'000'000;
  const std::filesystem::path file = cache->CachePath() / "line.bin";
  // The file has to exist for its deletion to be seen later. Its real length does not matter, as
  // the size comes from the model's record, here 3,000,000.
  std::ofstream(file) << "content";
  // Enters the file in the cache of the connected server by hand, so the list has an entry without
  // any download.
  cache->CurrentServerCache()->AddToCachedUnderstanding(std::make_shared<ModelCachedFile>(file, model));

  const KeyboardViewModel* keyboard = ApplicationManager::Instance().KeyboardVM();
  driver->Click("User name");
  // Choosing a text field brings up the keyboard. When the settings cover that field, the keyboard
  // would have nothing to type into and has to go.
  EXPECT_TRUE(keyboard->IsShowing());
  driver->Click("Settings");
  driver->WaitUntilShown("Apply");
  EXPECT_FALSE(keyboard->IsShowing()) << "its field is hidden";
  Look("settings");
  // High takes effect at once as index 3, before Apply. Cancel at the end has to undo it, which
  // shows as index 2.
  driver->Click("Steady/High");
  EXPECT_EQ(ApplicationManager::Instance().PointerSmoothingSettingIndex(), 3);
  driver->Click("Libraries and licences");
  driver->WaitUntilShown("Bullet Physics");
  Look("credits");
  driver->Click("LibraryCredits/Content/Head/Close");

  driver->Click("Files on this computer");
  driver->WaitUntilShown("Packing line");
  Look("cache");
  driver->Click("Find a file");
  // "pump" does not occur in "Packing line", so the list is empty until the filter is cleared.
  driver->Type("pump");
  driver->WaitUntilShown("No files in the cache containing this filter text.");
  driver->Click("ClearFilter");
  driver->WaitUntilShown("Packing line");
  driver->Click("List/Window/Content/CachedFileEntry/Shown/Delete");
  driver->WaitUntilGone("Packing line");
  // Deleting the entry also removes the file from the disk, not just the line from the list.
  EXPECT_FALSE(std::filesystem::exists(file));
  driver->Click("CacheManager/Content/Head/Close");
  driver->Click("SettingsPanel/Buttons/Cancel");
  EXPECT_EQ(ApplicationManager::Instance().PointerSmoothingSettingIndex(), 2);
}

TEST(RememberedTexts, ComeBackWholeOrNotAtAll) {
  RememberedTexts texts("Texts");
  // The second "ann" moves the first to the end, and the text with a comma is not kept at all.
  // Nothing is saved explicitly: a second object of the same name finds what Add left.
  for (const char* text : {"ann", "bob", "smith, j", "ann"}) texts.Add(text);
  RememberedTexts later("Texts");
  later.Load();
  EXPECT_THAT(later.All(), testing::ElementsAre("bob", "ann"));
}

TEST(ManageCachePanel, SortsByNameDateAndSize) {
  using SortType = ManageCachePanel::SortType;
  // Makes an entry without a real file. The name and size come from the model's record, while the
  // date is set on the entry itself.
  const auto file = [](const char* name, int64_t size, const char* date) {
    const auto record = std::make_shared<CADFile>();
    record->Name = name;
    record->FileSize = size;
    const auto made = std::make_shared<ModelCachedFile>("/none", record);
    made->DateCreated = *engine::DateTime::Parse(date);
    return made;
  };
  // By date the order is c, b, a and by size b, a, c, so neither matches the order of the names a,
  // b, c.
  ManageCachePanel::Files files{file("b", 1, "2026-01-02T00:00:00"), file("a", 2, "2026-01-03T00:00:00"),
                                file("c", 3, "2026-01-01T00:00:00")};
  const std::pair<SortType, const char*> kCases[] = {{SortType::NameAsc, "abc"}, {SortType::NameDes, "cba"},
                                                     {SortType::DateAsc, "cba"}, {SortType::DateDes, "abc"},
                                                     {SortType::SizeAsc, "bac"}, {SortType::SizeDes, "cab"}};
  for (const auto& [type, expected] : kCases) {
    // The same list is sorted over and over, so each sort starts from the order the last one left
    // and must not depend on it.
    ManageCachePanel::Sort(files, type);
    std::string names;
    for (const auto& entry : files) names += entry->FileName();
    EXPECT_EQ(names, expected) << static_cast<int>(type);
  }
}
