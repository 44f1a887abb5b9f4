// Saving, loading and looking up models, against the stand-in platform.
#include <thread>

#include "../support/PlatformProcess.h"
#include "layoutmodel/ILayoutContent.h"
#include "layoutmodel/library/LibraryManager.h"
#include "layoutmodel/package/LoadProductionLayoutFile.h"
#include "layoutmodel/package/SaveExperienceManager.h"
#include "layoutmodel/package/SaveLayout.h"
#include "LayoutScene.h"
#include "shell/Managers.h"
#include "web/cache/FileCacheManager.h"
#include "web/ISignInPrompt.h"
#include "web/ModelRecords.h"
#include "web/Packages.h"
#include "web/UndatedUploads.h"

namespace {

// The platform process must know both ids from its start: the fixture's constructor looks the
// layout up in the model and reads its date without a check.
const Guid kLine = *Guid::Parse("7e571000-0000-4000-8000-000000000001");
const Guid kLayout = *Guid::Parse("7e572000-0000-4000-8000-000000000001");

// Takes the task by value, so that the routine owns it while it is suspended. `result` must stay
// valid until the routine has ended.
template <class T>
engine::Routine Keep(engine::Task<T> task, T* result) {
  *result = co_await task;
}

// Answers the question for a sign-in, with "Not now" unless it knows the password.
class Prompt : public engine::Object, public ISignInPrompt {
 public:
  Prompt() { Instance = this; }
  void Ask(std::shared_ptr<WebClientManager> client, const std::string& reason,
           std::function<void(bool)> answer) override {
    reasons.push_back(reason);
    // Without a password no sign-in is attempted and the answer is no. SignInAsync gives an empty
    // text on success and otherwise the reason, hence the test for empty().
    if (answer) answer(!password.empty() && client->SignInAsync(PlatformProcess::kUser, password).Result().empty());
  }
  std::vector<std::string> reasons;
  std::string password;
};

class PlatformTest : public LayoutScene {
 protected:
  PlatformTest() {
    // Points the program's data at the temporary folder, replacing a value from the environment,
    // so that a test neither reads nor leaves files elsewhere.
    setenv("BRINDLOW_XR_DATA", (folder / "data").c_str(), 1);
    Managers::Add(std::make_shared<FileCacheManager>(folder / "common"));
    WebClientManager::Create(server.Address());
    EXPECT_EQ(Client().CheckValidOstrelAsync().Result(), "");
    EXPECT_EQ(Client().SignInAsync(PlatformProcess::kUser, PlatformProcess::kPassword).Result(), "");
    Managers::Get<FileCacheManager>()->UseCacheOf(WebClientManager::Instance());
    Frames(1);
    ApplicationManager::Instance().SetCurrentBaseCADFile(Model());
    // These lines do what opening the layout would: the name and id say where a plain save goes,
    // and the date is what a later save compares with to notice a newer copy.
    LayoutState::Instance().LastLayoutSaveInfo = {"Line 1", kLayout};
    LayoutState::Instance().StoredDate = Model()->GetExperienceByID(kLayout)->ModifiedDate;
    saver.SetLoadedExperienceProperties(ExperienceType::Layout);
  }
  ~PlatformTest() override {
    // The cache lies in this test's folder, and the next test adds one of its own.
    Managers::Remove(Managers::Get<FileCacheManager>());
    ExperienceData::Experience = nullptr;
  }

  static WebClientManager& Client() { return *WebClientManager::Instance(); }
  // Routines advance with the frames, and the short sleep leaves time to the worker threads and
  // the platform process. After 60 seconds it returns without a word, so a caller that must know
  // checks its own condition.
  void RunUntil(const std::function<bool()>& isDone) {
    for (const engine::Stopwatch watch; !isDone() && watch.Seconds() < 60; Frames(1))
      std::this_thread::sleep_for(std::chrono::milliseconds(2));
  }
  template <class T>
  T Await(engine::Task<T> task) {
    T result{};
    const engine::RoutineHandle routine = engine::StartRoutine(Keep(std::move(task), &result));
    RunUntil([&] { return !routine; });
    return result;
  }
  std::shared_ptr<CADFile> Model() { return Await(ModelRecords::Instance().Refresh(kLine)); }
  // Overwrites the open layout, or makes a new experience if a name is given. The response starts
  // out as "no reply", so a save that ends without calling the handler shows up as an error.
  SaveExperienceResponse Save(std::optional<std::string> newName = {}) {
    SaveExperienceResponse response{.error = "no reply"};
    bool isComplete = false;
    const auto handler = [&](const SaveExperienceResponse& given) { response = given; };
    const auto onComplete = [&] { isComplete = true; };
    newName ? saver.SaveAsNewExperience(onComplete, *newName, handler, false)
            : saver.SaveCurrentExperience(onComplete, handler, false);
    RunUntil([&] { return isComplete; });
    EXPECT_TRUE(isComplete);
    return response;
  }
  // Opens the package as the program would and gives the first component's position. If that fails
  // it gives the error text, which then appears in the failed comparison. Opening also leaves a
  // copy in the cache, which some tests rely on.
  std::string StoredPosition(std::shared_ptr<Experience> experience) {
    const auto reader = std::make_shared<LoadProductionLayoutFile>(false);
    const PackageResult result = Await(LoadPackage(reader, {kLine, std::move(experience)}));
    return result ? reader->ProductionLayout->Components.at(0)->Position : result.Error;
  }

  TempFolder folder;
  PlatformProcess server;
  SaveExperienceManager& saver = *SaveExperienceManager::Instance;
};

}  // namespace

TEST_F(PlatformTest, ALayoutIsSavedUnderItsOwnNameAndOpensAsItWasSaved) {
  // Marks an empty layout as open; without this a save ends with "The layout is not open."
  registry.KeepStoredLayout({brindlow::Layout()});
  ComponentInstance& component = Add(Record(1, "1,0,0"));
  // An experience of another name is current, yet the save must go to the name and id from the
  // last save info.
  ExperienceData::Experience = std::make_shared<Experience>("Another experience");
  ASSERT_EQ(Save().files.size(), 1u);
  const std::shared_ptr<Experience> listed = Model()->GetExperienceByID(kLayout);
  EXPECT_EQ(listed->Name, "Line 1");
  EXPECT_EQ(StoredPosition(listed), "1,0,0");

  component.SetTransform({2, 0, 0}, {}, false);
  ASSERT_EQ(Save().files.size(), 1u);
  EXPECT_EQ(StoredPosition(listed), "2,0,0");  // though the listing is from before this save

  component.SetTransform({3, 0, 0}, {}, false);
  EXPECT_EQ(Save("Line 2").experienceName, "Line 2");
  EXPECT_EQ(StoredPosition(Model()->GetExperienceByName("Line 2")), "3,0,0");
  // Saving under a new name leaves the layout that was open as it was.
  EXPECT_EQ(StoredPosition(Model()->GetExperienceByID(kLayout)), "2,0,0");
}

TEST_F(PlatformTest, AColleaguesNewerLayoutIsNotOverwrittenUnasked) {
  registry.KeepStoredLayout({brindlow::Layout()});
  ComponentInstance& component = Add(Record(1, "1,0,0"));
  ASSERT_EQ(Save().files.size(), 1u);
  const std::shared_ptr<Experience> listed = Model()->GetExperienceByID(kLayout);
  component.SetTransform({2, 0, 0}, {}, false);
  ASSERT_EQ(Save().files.size(), 1u);  // one's own save counts as opened

  LayoutState::Instance().StoredDate = listed->ModifiedDate;  // as if the second had been a colleague's
  component.SetTransform({3, 0, 0}, {}, false);
  const SaveExperienceResponse response = Save();
  EXPECT_TRUE(response.files.empty());
  ASSERT_TRUE(response.newerCopy);
  EXPECT_EQ(StoredPosition(listed), "2,0,0");
  server.SetSwitch("fail-every", "1");
  EXPECT_FALSE(Save().newerCopy);  // it can't be told: nothing is sent either
  server.SetSwitch("fail-every", "0");
  EXPECT_EQ(StoredPosition(listed), "2,0,0");

  // Agreeing means taking the newer copy's date as the one opened, after which the same save goes
  // through.
  LayoutState::Instance().StoredDate = *response.newerCopy;  // the user has agreed
  EXPECT_EQ(Save().files.size(), 1u);
  EXPECT_EQ(StoredPosition(listed), "3,0,0");
}

TEST_F(PlatformTest, OnesOwnSaveIsNoNewerVersionWhenItsDateCouldNotBeLearnt) {
  registry.KeepStoredLayout({brindlow::Layout()});
  ComponentInstance& component = Add(Record(1, "1,0,0"));
  ASSERT_EQ(Save().files.size(), 1u);
  StoredPosition(Model()->GetExperienceByID(kLayout));  // it is kept here since
  const engine::DateTime opened = LayoutState::Instance().StoredDate;
  // The refused request is the last one, which asks for the date of the upload. In the second
  // round it is the fourth and not the third, because the upload of the first round, still
  // undated, is looked up as well. Both saves succeed, but the stored date stays at the one
  // opened.
  for (const auto& [place, refused] : {std::pair(4.0f, "3"), {5.0f, "4"}}) {
    server.SetSwitch("fail-every", refused);  // after the look-up, that of the one before, and the upload
    component.SetTransform({place, 0, 0}, {}, false);
    ASSERT_EQ(Save().files.size(), 1u);
    server.SetSwitch("fail-every", "0");
    ASSERT_EQ(LayoutState::Instance().StoredDate, opened);
  }
  UndatedUploads::Forget(opened);  // as after a restart, with the copy that is kept here

  // The newest copy on the platform is later than the stored date, but it is one's own, so this
  // save isn't held back. It also learns its date at last.
  component.SetTransform({2, 0, 0}, {}, false);
  EXPECT_EQ(Save().files.size(), 1u);
  EXPECT_GT(LayoutState::Instance().StoredDate, opened);
  LayoutState::Instance().StoredDate = opened;  // a colleague's program, which has opened the same
  EXPECT_TRUE(Save().newerCopy);
}

TEST_F(PlatformTest, AnUploadWhoseAnswerGotLostIsRecognisedByItsContentAndNotByItsSize) {
  const auto packageAt = [](const std::string& place) {
    return SaveLayout::SaveToZipBytes({.Components = {Record(1, place)}}, false, std::nullopt, nullptr);
  };
  const auto upload = [](WebClientManager& client, engine::Bytes package) {
    return client.ExportFactoryLayoutAsync(kLine, std::move(package), true, "Line 1", kLayout).Result();
  };
  std::shared_ptr<Experience> opened = Model()->GetExperienceByID(kLayout);
  // Plays a connection that breaks during the upload: the package reaches the platform if
  // `arrives` is true, but the sender gets no response either way.
  const auto saveUnanswered = [&](const std::string& place, bool arrives) {
    const auto send = [=](WebClientManager& client, engine::Bytes package) {
      if (arrives) EXPECT_TRUE(upload(client, std::move(package)));
      return engine::StartJob([] { return std::optional<SaveExperienceResponse>(); });
    };
    return Await(SavePackage({.ModelId = kLine,
                              .Kind = "Layout",
                              .Write = [=] { return packageAt(place); },
                              .Send = send,
                              .Replaces = opened}));
  };
  saveUnanswered("1,0,0", true);
  server.SetSwitch("fail-every", "2");  // the package that it is compared with
  // The look-up works but the stored package can't be fetched. Whose it is stays unknown, so the
  // save ends with an error and makes no claim of a newer copy.
  const SaveExperienceResponse uncompared = saveUnanswered("2,0,0", true);
  server.SetSwitch("fail-every", "0");
  EXPECT_THAT(uncompared.error, testing::HasSubstr("can't be fetched"));
  EXPECT_FALSE(uncompared.newerCopy);
  // The platform still holds (1, 0, 0), one's own earlier upload, and this attempt doesn't arrive.
  // The next save therefore has to recognise that same package again, although a later one was
  // tried in between.
  EXPECT_FALSE(saveUnanswered("2,0,0", false).newerCopy);
  EXPECT_FALSE(saveUnanswered("3,0,0", true).newerCopy);
  // Equal sizes make sure that the colleague's package can be told apart by its content alone.
  ASSERT_EQ(packageAt("3,0,0").size(), packageAt("4,0,0").size());
  EXPECT_TRUE(upload(Client(), packageAt("4,0,0")));  // a colleague's
  EXPECT_TRUE(saveUnanswered("5,0,0", true).newerCopy);
  opened = Model()->GetExperienceByID(kLayout);
  EXPECT_EQ(StoredPosition(opened), "4,0,0");

  saveUnanswered("6,0,0", true);
  Client().SetEnabled(false);
  EXPECT_EQ(StoredPosition(opened), "4,0,0");  // the copy that is kept here is opened again, without that change
  Prompt prompt;
  prompt.password = PlatformProcess::kPassword;
  // The upload of (6, 0, 0) was one's own, but the copy opened since lacks it. Overwriting would
  // lose that change, so it is reported as newer.
  EXPECT_TRUE(saveUnanswered("7,0,0", true).newerCopy);
}

TEST_F(PlatformTest, WhoWorksOfflineConnectsAndSignsInToSave) {
  registry.KeepStoredLayout({brindlow::Layout()});
  Add(Record(1, "1,0,0"));
  Prompt prompt;
  Client().SetEnabled(false);
  server.Stop();
  // The prompt has no password yet and so declines; the one reason it was given is that the
  // platform is out of reach.
  EXPECT_TRUE(Save().wasDeclined);
  EXPECT_THAT(prompt.reasons, testing::ElementsAre(testing::HasSubstr("can't be reached")));

  server.Resume();
  prompt.password = PlatformProcess::kPassword;
  EXPECT_EQ(Save().files.size(), 1u);
  EXPECT_TRUE(Client().IsSignedIn());
  Client().SignOut();
  // Signing out makes the save ask again, which is the third question of this test.
  EXPECT_EQ(Save().files.size(), 1u);

  // An overwrite by id must not go to another platform than the one that the layout was opened from.
  const std::shared_ptr<FileCacheManager> cache = Managers::Get<FileCacheManager>();
  Client().SetEnabled(false);
  Frames(1);
  cache->ChangeServerCache(Guid::New(), "south.example.com");
  // Refused before anything is asked or connected: the client stays disabled and the number of
  // questions stays at three.
  EXPECT_THAT(Save().error, testing::HasSubstr("\"south.example.com\""));
  EXPECT_FALSE(Client().IsEnabled());
  EXPECT_EQ(prompt.reasons.size(), 3u);
}

TEST_F(PlatformTest, AFailedSaveIsNeverReportedAsDone) {
  LayoutState::Instance().Saved.Add(editor, [] { ADD_FAILURE() << "reported as saved"; });
  EXPECT_EQ(Save().error, "Error: The layout is not open.");

  registry.KeepStoredLayout({brindlow::Layout()});
  Add(Record(1, "1,0,0"));
  server.Stop();
  SaveExperienceResponse response = Save();
  EXPECT_TRUE(response.files.empty());
  EXPECT_NE(response.error, "");

  // No Prompt is made in this test, so an offline save has nobody to ask and must end without
  // files.
  Client().SetEnabled(false);
  EXPECT_TRUE(Save().files.empty());
  // A failed save has to clear this state as well, and the component must still be in the
  // registry.
  EXPECT_FALSE(saver.IsSaving());
  EXPECT_TRUE(registry.HasInstance(1));
}

TEST_F(PlatformTest, ALayoutThatIsClearedWhileItIsCollectedIsNotSavedEmpty) {
  // Waits for a frame while the save collects its content and then clears the registry. The layout
  // was open when the save began, so the expected error shows that this is checked again after the
  // collecting.
  struct SlowContent : engine::Component, ILayoutContent {
    std::string_view PackageEntry() const override { return LayoutPackage::XML_FILENAME_TOOL_LINES; }
    void ReadFrom(const LayoutPackage&) override {}
    void WriteTo(LayoutPackage&) override {}
    engine::Task<> PrepareSave() override {
      co_await engine::NextFrame();
      BaseComponentManager::Instance->Clear();
    }
  };
  registry.AddContent(root->Add<SlowContent>());
  registry.KeepStoredLayout({brindlow::Layout()});
  EXPECT_EQ(Save().error, "Error: The layout is not open.");
}

TEST_F(PlatformTest, Libraries) {
  const auto inLibrary = [](uint8_t number, const char* library) {
    const std::shared_ptr<CADFile> file = File(number);
    // This recommendation is what puts a file into a library; `hall` has none and therefore counts
    // as scenery.
    file->RendererRecommendations = {{":Lib_Component", library}};
    return file;
  };
  const std::shared_ptr<CADFile> hall = File(4);
  hall->FolderId = Id(50);
  hall->Folder = "Unlisted";
  const auto empty = std::make_shared<ProjectFolder>();
  // The folder is its own parent, so a walk up the parents that doesn't watch for loops would
  // never end.
  empty->Id = empty->ParentId = Id(51);

  LibraryManager& libraries = *LibraryManager::Instance;
  EXPECT_FALSE(libraries.LibraryDataSet());
  libraries.Refresh({inLibrary(1, "Chairs"), inLibrary(2, "Chairs"), inLibrary(3, "Tables"), hall});
  ASSERT_EQ(libraries.GetLibraryProjectFolders(false).size(), 2u);
  EXPECT_EQ(libraries.GetLibraryProjectFolders(false)[0]->TotalChildCount(), 2);
  // File(4) is a new object with the same id as `hall`, so files are matched by id and not by
  // pointer.
  EXPECT_TRUE(libraries.IsSceneryFile(File(4)) && !libraries.IsSceneryFile(File(1)));
  EXPECT_EQ(libraries.FilterSceneryFiles({empty}, false, empty.get()), nullptr);
  ASSERT_EQ(libraries.GetRootSceneryFolders(false).size(), 1u);
  // No folder list was given, so the root folder takes its name from the file itself.
  EXPECT_EQ(libraries.GetRootSceneryFolders(false)[0]->Name, "Unlisted");

  libraries.Refresh({hall});
  // File 1 isn't in the second list but is still found, so a refresh doesn't forget the files it
  // knew. The line's model was in neither list and has to be fetched from the platform.
  EXPECT_TRUE(libraries.GetCADFileFromGUID(Id(1)));
  EXPECT_FALSE(libraries.GetCADFileFromGUID(kLine));
  EXPECT_EQ(Await(libraries.GetCADFileFromGUIDAsync(kLine))->Name, "Packing line");
  EXPECT_FALSE(Await(libraries.GetCADFileFromGUIDAsync(Id(99))));
  Client().SetEnabled(false);
  // With the client disabled the asynchronous look-up gives nothing, even for an id that the
  // direct one has just found.
  EXPECT_FALSE(Await(libraries.GetCADFileFromGUIDAsync(Id(1))));
}
