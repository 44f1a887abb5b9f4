/*
 * Loads sample models from a local platform process through the file cache into a scene, and
 * checks the results, the messages and what remains after failures and cancellations. The fixture
 * signs in and sets up the managers, then its Load runs frames until the manager's routine has
 * ended. Managers, assemblies and the dictionary are shared by the whole process, so they must be
 * cleared between models and between tests.
 */
#include <fstream>

#include <gmock/gmock.h>

#include "../support/PlatformProcess.h"
#include "../support/TempFolder.h"
#include "engine/core/World.h"
#include "engine/render/MeshRenderer.h"
#include "model/LoadManager.h"
#include "model/tree/AssemblyDictionary.h"
#include "model/tree/AssemblyManager.h"
#include "model/TriangleCountManager.h"
#include "shell/ApplicationManager.h"
#include "shell/Managers.h"
#include "web/cache/FileCacheManager.h"
#include "web/WebClientManager.h"

namespace brindlow {
namespace {

using testing::Contains;
using testing::HasSubstr;
using testing::Not;

// Records each message and can cancel a load at a chosen one. The callback then runs inside
// ShowProgress, while the load is still in the middle of that stage.
class ProgressLog : public engine::Object, public IProgressIndicator {
 public:
  std::string Message() const override { return messages.empty() ? "" : messages.back(); }
  void ShowProgress(const std::string& message, std::function<void()> cancelCallback, bool) override {
    messages.push_back(message);
    if (message == cancelAt) cancelCallback();
  }
  void SetProgress(float value, bool) override { progress = value; }

  std::vector<std::string> messages;
  std::string cancelAt;
  float progress = 0;
};

// Models come from the platform's sample data.
class LoadManagerTest : public testing::Test {
 protected:
  // The order counts: the cache manager is there before the web client signs in, and it is pointed
  // at that client's cache afterwards. The loader is created inactive so that LoadManager has its
  // container before it becomes active.
  LoadManagerTest() {
    setenv("BRINDLOW_XR_DATA", (folder_ / "data").c_str(), 1);
    Managers::Add<FileCacheManager>(std::make_shared<FileCacheManager>(folder_ / "common"));
    WebClientManager::Create(server_.Address());
    EXPECT_EQ(WebClientManager::Instance()->CheckValidOstrelAsync().Result(), "");
    EXPECT_EQ(WebClientManager::Instance()->SignInAsync("demo@example.com", "brindlow").Result(), "");
    Managers::Get<FileCacheManager>()->UseCacheOf(WebClientManager::Instance());
    ApplicationManager::Instance().SetProgressIndicator(&progress_);
    world_.Create("Dictionary")->Add<AssemblyDictionary>();
    engine::SceneObject* loader = world_.CreateInactive("Loader");
    manager_ = loader->Add<LoadManager>();
    manager_->SetModelContainer(container_);
    loader->SetActive(true);
    world_.RunFrame(0.01);
  }
  // These objects outlive the fixture, so what a test leaves in them would reach the next one.
  ~LoadManagerTest() override {
    AssemblyManager::Instance().Clear();
    Managers::Remove(Managers::Get<FileCacheManager>());
  }

  // The number becomes the last twelve digits of the id: 21 gives "000000000021".
  static std::shared_ptr<CADFile> Model(int number) {
    auto file = std::make_shared<CADFile>();
    file->Id = *engine::Guid::Parse(fmt::format("b21d1002-0000-4000-8000-{:012}", number));
    file->Name = fmt::format("Model {}", number);
    file->ModifiedDate = *engine::DateTime::Parse("2026-03-02T09:30:00Z");
    return file;
  }
  // Runs a load to its end, with a short sleep in each frame to leave time to the server and to
  // background work. However the load ends, it must no longer be cancellable and its progress must
  // stand at 1.
  LoadManagerResult Load(std::shared_ptr<CADFile> file, bool isComponent = false) {
    LoadManagerResult result;
    const engine::RoutineHandle load = engine::StartRoutine(Run(manager_, file, isComponent, &result));
    while (load.IsRunning()) {
      // Asked before each frame, so a load can be cancelled on a condition that no progress
      // message marks.
      if (cancelWhen_ && cancelWhen_()) manager_->CancelLoad();
      world_.RunFrame(0.01);
      std::this_thread::sleep_for(std::chrono::milliseconds(1));
    }
    EXPECT_FALSE(manager_->CanCancel());
    EXPECT_EQ(progress_.progress, 1);
    return result;
  }
  // A routine keeps copies of its parameters, so the file stays alive while it is suspended. The
  // result is written through a pointer and must outlive the routine.
  static engine::Routine Run(LoadManager* manager, std::shared_ptr<CADFile> file, bool isComponent,
                             LoadManagerResult* result) {
    *result = co_await manager->ManageAsync(file, isComponent);
  }

  // Stands first because container_ is created in it, and is therefore destroyed last.
  engine::World world_;
  TempFolder folder_;
  PlatformProcess server_ = PlatformProcess::WithSamples();
  engine::SceneObject* container_ = world_.Create("Model");
  ProgressLog progress_;
  std::function<bool()> cancelWhen_;
  LoadManager* manager_ = nullptr;
};

TEST_F(LoadManagerTest, LoadsTheSamplesThroughTheCache) {
  struct Sample {
    int number;
    size_t parts;
    int64_t triangles;
    float diameter;
  };
  // Model 5 has parts but no triangles, and must load like the others.
  const Sample samples[] = {{1, 98, 122'812, 1.713f},
                            {2, 1, 8'368, 0.2977f},
                            {3, 656, 292'482, 42.97f},
                            {5, 2, 0, 13.43f},
                            {21, 1, 8'368, 0.2977f}};
  for (const Sample& sample : samples) {
    const auto file = Model(sample.number);
    const LoadManagerResult result = Load(file);
    ASSERT_FALSE(result.IsError) << result.Error;
    EXPECT_EQ(AssemblyManager::Instance().ListComponents().size(), sample.parts);
    // Model 1 has 122,812 triangles and must count 245,624.
    EXPECT_EQ(result.TrianglesInstanced, sample.triangles * 2);  // both sides of each
    EXPECT_EQ(TriangleCountManager::Instance().TrianglesInstanced(), result.TrianglesInstanced);
    // The tolerance is a thousandth of the size: about 0.04 for the 42.97 of model 3.
    EXPECT_NEAR(result.Diameter, sample.diameter, sample.diameter * 0.001f);
    EXPECT_EQ(file->Diameter, result.Diameter);
    EXPECT_EQ(AssemblyDictionary::Instance->GetAssembly(), result.Assembly.get());

    const auto* part = container_->GetBelow<engine::MeshRenderer>();
    // A loaded model stays on the hidden layer until SetModelLayers shows it.
    EXPECT_EQ(part->Owner().Layer(), engine::kHiddenLayer);
    manager_->SetModelLayers(*result.CentredRoot);
    EXPECT_EQ(part->Owner().Layer(), engine::kCadModelLayer);
    AssemblyDictionary::Instance->Clear();
    AssemblyManager::Instance().Clear();
  }
  EXPECT_THAT(progress_.messages, Contains("Downloading Model 1..."));
  progress_.messages.clear();
  // Model 1 is in the cache by now, so nothing may be downloaded. A component comes back in a
  // container of its own and leaves the model container empty.
  const LoadManagerResult component = Load(Model(1), true);
  EXPECT_THAT(progress_.messages, Contains("Loading Model 1..."));
  EXPECT_THAT(progress_.messages, Not(Contains(HasSubstr("Downloading"))));
  EXPECT_EQ(component.ModelContainer->Name(), "Gearbox");
  EXPECT_EQ(container_->ChildCount(), 0);
}

TEST_F(LoadManagerTest, TellsWhyThereIsNoModel) {
  EXPECT_EQ(Load(Model(999)).Error, "Model 999 is not available at this time.\n\nThere is no such file.");
  EXPECT_TRUE(manager_->IsError());
  const auto cached = Managers::Get<FileCacheManager>()->CachePath() / Model(998)->Id.ToText();
  // An empty file under the model's id leads to a message of its own, different from that of an id
  // the platform doesn't know.
  std::ofstream(cached).close();
  EXPECT_EQ(Load(Model(998)).Error, "Model 998 is not available for local download.");
  // Damaged models are named with a reason, but the message must not show the path inside the
  // cache.
  for (const int damaged : {22, 23, 24, 25}) {
    EXPECT_THAT(Load(Model(damaged)).Error,
                testing::AllOf(testing::StartsWith(fmt::format("Model {} can't be read.\n\nLoad failed (", damaged)),
                               testing::Not(testing::HasSubstr("/cache/"))));
    EXPECT_EQ(container_->ChildCount(), 0);
  }
}

TEST_F(LoadManagerTest, EndsAtOnceWhenCancelledInAnyStage) {
  // Downloading has to come first: the later rounds let the download finish, and a cached model no
  // longer shows that message.
  for (const char* stage : {"Downloading Model 3...", "Loading...", "Creating...", "Rendering..."}) {
    progress_.cancelAt = stage;
    EXPECT_EQ(Load(Model(3)).Error, "Cancelled") << stage;
    EXPECT_EQ(container_->ChildCount(), 0);
  }
  progress_.cancelAt.clear();
  // The same manager must still be able to load after four cancelled attempts.
  EXPECT_FALSE(Load(Model(3)).IsError);
}

TEST_F(LoadManagerTest, ALoadCancelledWhileItsPartsAreRegisteredLeavesNothing) {
  // The root is set while the load is still running, so this cancels with some parts registered
  // and others not. Container, assembly manager and dictionary must all be emptied again.
  cancelWhen_ = [] { return AssemblyManager::Instance().Root() != nullptr; };
  EXPECT_EQ(Load(Model(1)).Error, "Cancelled");
  EXPECT_EQ(container_->ChildCount(), 0);
  EXPECT_EQ(AssemblyManager::Instance().CadFile(), nullptr);
  EXPECT_TRUE(AssemblyDictionary::Instance->Assemblies().empty());
}

TEST_F(LoadManagerTest, AnUnreadableCopyIsFetchedAgainButKeptOffline) {
  const auto cached = Managers::Get<FileCacheManager>()->CachePath() / Model(1)->Id.ToText();
  // Content that is no model at all. The first load fails on it but also gives up the copy, so
  // that the second one can fetch a sound file.
  std::ofstream(cached) << "<html>Please sign in</html>";
  EXPECT_TRUE(Load(Model(1)).IsError);
  EXPECT_FALSE(Load(Model(1), true).IsError);

  const auto other = Managers::Get<FileCacheManager>()->CachePath() / Model(2)->Id.ToText();
  std::ofstream(other) << "<html>Please sign in</html>";
  // Offline there is nothing to replace the copy with, so it must stay even though it can't be
  // read.
  WebClientManager::Instance()->SetEnabled(false);
  EXPECT_TRUE(Load(Model(2)).IsError);
  EXPECT_TRUE(std::filesystem::exists(other));
}

}  // namespace
}  // namespace brindlow
