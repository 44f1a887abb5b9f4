/*
 * Covers the surroundings of the viewer: scenery packages found on disk, presets of colours and
 * skies, and the size of the room. Tests write packages and settings into the program's home first
 * and open the viewer afterwards. Loading and unloading take several frames, so most tests wait
 * for them to settle before they look; some deliberately make a second choice before the first has
 * finished. Later tests rely on what is stored between two openings of the viewer.
 */
#include <gmock/gmock.h>

#include "../support/WholeProgramTest.h"
#include "engine/data/Preferences.h"
#include "engine/data/Xml.h"
#include "engine/data/Zip.h"
#include "engine/render/Camera.h"
#include "engine/render/MeshRenderer.h"
#include "engine/scene/ScenePackage.h"
#include "input/locomotion/NavigationBehaviour.h"
#include "scenes/worldscenes/GridSceneryBehaviour.h"
#include "scenes/worldscenes/WorldSceneViewModel.h"
#include "shell/ApplicationManager.h"
#include "shell/Managers.h"
#include "web/cache/FileCacheManager.h"
#include "web/PreferenceManager.h"

using namespace brindlow;
using namespace engine;
namespace fs = std::filesystem;

namespace {

using Entries = std::vector<std::pair<std::string, std::string>>;

void Write(const fs::path& file, std::string_view content) {
  fs::create_directories(file.parent_path());
  WriteFile(file, content);
}

void WritePackage(const fs::path& file, const Entries& entries) {
  ZipWriter zip;
  for (const auto& [name, content] : entries) zip.Add(name, std::string_view(content));
  Write(file, AsText(zip.Finish()));
}

// Includes inactive objects, since the room's own floor is hidden while a world scene is shown.
// Gives null if there is none.
SceneObject* Find(std::string_view name) {
  return World::Get().FindObject(name, Reach::InactiveToo);
}

// The bounds are 6 m high with their centre at 3, so they stand on the ground. One object has a
// layer of its own and one is the teleport floor, because loading treats these differently from
// plain scenery.
constexpr const char* kYard = R"(<Scene>
  <Object name="YardBounds"><NavigationSettings/><BoxCollider centre="0 3 0" size="12 6 8"/></Object>
  <Object name="Shed"><Object name="ShedDoor"/><Object name="ShedLamp" layer="IgnoreDirectionalLight"/></Object>
  <Object name="TeleportFloor"/>
</Scene>)";

class WorldScenesTest : public WholeProgramTest {
 protected:
  fs::path Own(const std::string& file) const { return program.Home() / "Brindlow XR/Scenes" / file; }

  // Loads the viewer's scene anew on each call, so a second call acts as another start. The view
  // model is looked up afterwards, and a reference from an earlier call should not be used any
  // more.
  WorldSceneViewModel& OpenViewer() {
    const SceneLoad load = Scenes::Load("Visualisation");
    driver.WaitFor("the viewer", [&] { return load.IsDone(); });
    driver.RunFrames(2);
    Settle();
    return ViewModel();
  }
  static WorldSceneViewModel& ViewModel() { return *World::Get().Find<WorldSceneViewModel>(); }
  static WorldScene Listed(std::string_view name) { return WorldSceneManager::Instance->GetWorldSceneByName(name); }
  // The five extra frames let what follows the end of loading take effect before anything is
  // checked.
  void Settle() {
    driver.WaitFor("the load", [] { return !ViewModel().IsLoadingScene(); });
    driver.RunFrames(5);
  }
  static Vec3 WalkableSize() { return NavigationBehaviour::Instance->MovementBounds().Size(); }
};

// Each case has one fault, and the message has to name the element, attribute or file behind it.
// Button is allowed, but not its Clicked attribute, and a forbidden element is also found two
// levels down. The roof's face refers to vertices 2 and 3, while the file has just one.
TEST(ScenePackageTest, RefusesWhatIsDamagedOrMoreThanScenery) {
  std::string deep;
  // Builds from the inside out: each pass wraps what is there, up to 100 levels.
  for (int i = 0; i < 100; ++i) deep = "<Object>" + deep + "</Object>";
  const auto scene = [](const std::string& objects) {
    return Entries{{"scenes/A.xml", "<Scene>" + objects + "</Scene>"}};
  };
  const std::pair<Entries, const char*> cases[] = {
      {scene("<Object><Camera/></Object>"), "may not use \"Camera\""},
      {scene("<PlayerPlace/>"), "may not use \"PlayerPlace\""},
      {scene("<Object><Object><Change object=''/></Object></Object>"), "may not use \"Change\""},
      {scene("<Object><Button Clicked='#Button.Select'/></Object>"), "may not use \"Clicked\""},
      {scene(deep), "nested too deeply"},
      {scene("<Object>"), "scenes/A.xml:1"},
      {{{"pictures/Sky.png", "no picture"}}, "pictures/Sky.png in Test.qxScene"},
      {{{"meshes/Roof.obj", "v 0 0 0\nf 1 2 3"}}, "meshes/Roof.obj in Test.qxScene"},
  };
  const TempFolder folder;
  constexpr std::string_view kAllowed[] = {"Light", "Button"};
  for (const auto& [entries, fault] : cases) {
    WritePackage(folder / "Test.qxScene", entries);
    EXPECT_THAT([&] { ScenePackage(folder / "Test.qxScene", kAllowed); },
                testing::ThrowsMessage<DataError>(testing::HasSubstr(fault)));
  }
}

TEST_F(WorldScenesTest, FindsScenesOneFolderDeepAndTheEarlierLocationWins) {
  const TempFolder site;
  // The extra location is set before the viewer opens, so that the search includes it.
  setenv("QXVR_SCENES", site.Path().c_str(), 1);
  Write(site / "a/Yard.v2.qxScene", "12345");
  Write(site / "a/Yard.v2.qxSceneData",
        "<WorldSceneMetaData><DisplayName>Back yard</DisplayName><Dimensions>3,4,5</Dimensions></WorldSceneMetaData>");
  Write(Own("b/Yard.v2.qxScene"), "later");
  Write(Own("b/Quay.qxScene"), "x");
  Write(Own("b/Quay.qxSceneData"), "<WorldSceneMetaData><Disp");
  // One lies directly in the scenes folder, one lies two folders deep, and one has its ending in
  // the wrong case.
  for (const char* ignored : {"Top.qxScene", "b/deeper/Deep.qxScene", "b/Case.qxscene"}) Write(Own(ignored), "x");
  OpenViewer();

  std::vector<std::string> names;
  for (const WorldScene& scene : WorldSceneManager::Instance->WorldScenes()) names.push_back(scene->GetDisplayName());
  // Back yard comes from the site's description, which shows that the later package of the same
  // name lost. Quay has a broken description and falls back to its file name.
  EXPECT_THAT(names, testing::ElementsAre("Back yard", "Exhibition courtyard", "Quay"));
  EXPECT_EQ(Listed("Yard.v2")->FileSize, 5);
  EXPECT_EQ(Listed("Yard.v2")->MetaData->DimensionsVector, Vec3(3, 4, 5));
  driver.WaitFor("the thumbnail", [] { return Listed("Courtyard")->HasImage(); });
}

TEST_F(WorldScenesTest, AWorldSceneTakesOverAndGivesBackWithoutTakingOthersObjectsAlong) {
  // Yard is the first entry of the package, though not by the alphabet. Had the empty scene been
  // used, the bounds below would not match.
  WritePackage(Own("a/Yard.qxScene"), {{"scenes/Yard.xml", kYard}, {"scenes/Other.xml", "<Scene/>"}});
  WorldSceneViewModel& viewModel = OpenViewer();
  const Vec3 room = WalkableSize();
  driver.StandAt({3, 0, 2});

  viewModel.LoadWorldScene(Listed("Yard"));
  Settle();
  driver.ExpectLog("Using first scene out of 2 scenes in Yard.");
  EXPECT_EQ(WalkableSize(), Vec3(12, 6, 8));
  // The user stood at x = 3 and is put back to the middle of the new scene.
  EXPECT_NEAR(Camera::Main()->Owner().Position().x, 0, 0.01);
  // The box supplies the walkable size and is then switched off, so that it is no obstacle itself.
  // Plain scenery moves to the scene layer, while the lamp keeps its own and the teleport floor
  // stays on the default one.
  EXPECT_FALSE(Find("YardBounds")->Get<Collider>()->IsEnabled());
  EXPECT_EQ(Find("ShedDoor")->Layer(), LayerNumber("SceneGeometry"));
  EXPECT_EQ(Find("ShedLamp")->Layer(), LayerNumber("IgnoreDirectionalLight"));
  EXPECT_EQ(Find("TeleportFloor")->Layer(), kDefaultLayer);
  EXPECT_FALSE(Find("FloorBase")->IsActive());
  ApplicationManager::Instance().ModelLoaded(50);
  EXPECT_EQ(WalkableSize(), Vec3(12, 6, 8)) << "the hidden room grows, but the yard's bounds hold";

  // Created while the yard is active, but not part of it: unloading must remove the shed and leave
  // this object alone.
  const Ref<SceneObject> ruler = World::Get().Create("A feature's own root");
  viewModel.SetCurrentSceneColours(SceneColoursManager::Instance->Colours()[1]);
  Settle();
  EXPECT_FALSE(Find("Shed"));
  EXPECT_TRUE(ruler && ruler->IsActiveInHierarchy());
  EXPECT_TRUE(Find("FloorBase")->IsActive());
  // The growth caused by the model of 50 m while the room was hidden shows once the room is back.
  EXPECT_GT(WalkableSize().x, room.x);
  EXPECT_FALSE(Preferences::Instance().Has("LastLoadedWorldScene"));
}

// Choosing colours starts the unloading, and the next load begins without waiting for it. The end
// of the unloading must not remove the new scene, though it has the same name as the old one.
TEST_F(WorldScenesTest, ALoadBegunDuringAnUnloadKeepsItsScene) {
  WritePackage(Own("a/Yard.qxScene"), {{"scenes/Yard.xml", kYard}});
  WorldSceneViewModel& viewModel = OpenViewer();
  viewModel.LoadWorldScene(Listed("Yard"));
  Settle();
  viewModel.SetCurrentSceneColours(SceneColoursManager::Instance->Colours()[0]);
  viewModel.LoadWorldScene(Listed("Yard"));
  Settle();
  EXPECT_EQ(viewModel.ActiveWorldScene(), Listed("Yard"));
  EXPECT_TRUE(driver.IsShown("Shed"));
}

// Three overlaps: a sky chosen during a load cancels the scene, the later of two loads wins, and
// deleting a preset during a load does not disturb it.
TEST_F(WorldScenesTest, TheLastChoiceOfSurroundingsHolds) {
  WritePackage(Own("a/Yard.qxScene"), {{"scenes/Yard.xml", kYard}});
  WorldSceneViewModel& viewModel = OpenViewer();
  const SceneSkybox sky = SceneColoursManager::Instance->Skyboxes()[1];
  viewModel.LoadWorldScene(Listed("Yard"));
  viewModel.SetCurrentSceneSkybox(sky);
  Settle();
  EXPECT_EQ(viewModel.CurrentSceneSkybox(), sky);
  EXPECT_FALSE(driver.IsShown("Shed"));

  viewModel.LoadWorldScene(Listed("Courtyard"));
  viewModel.LoadWorldScene(Listed("Yard"));
  Settle();
  EXPECT_EQ(viewModel.ActiveWorldScene(), Listed("Yard"));
  EXPECT_TRUE(driver.IsShown("Shed"));

  const auto own = std::make_shared<SceneColoursDefinition>();
  own->IsCustom = true;
  SceneColoursManager::Instance->AddNewColoursDefinition(own);
  EXPECT_EQ(viewModel.CurrentSceneColours(), own);
  viewModel.LoadWorldScene(Listed("Courtyard"));
  SceneColoursManager::Instance->DeleteColoursDefinition(own);
  Settle();
  EXPECT_EQ(viewModel.ActiveWorldScene(), Listed("Courtyard"));
}

TEST_F(WorldScenesTest, ABrokenStoredSceneFailsOneStartOnly) {
  WritePackage(Own("a/Text.qxScene"), {{"readme.txt", "no scene"}});
  // This removes a single entry and throws for a folder with contents, so Scenes has to be a link
  // or empty here.
  fs::remove(program.Home() / "Scenes");  // those that come with the build
  Preferences::Instance().SetText("LastLoadedWorldScene", "Text");
  // The stored name leads to a package without a scene, and no other is left to fall back on. The
  // second opening must succeed with the first preset, so the stored choice cannot have survived
  // the failure.
  for (const char* error : {"Ignoring non-scene file: Text", "Broken World Scene found", "No World Scenes remaining"})
    driver.GetLog().ExpectError(error);
  EXPECT_TRUE(OpenViewer().IsError());
  program.Play("click \"Close\"\nexpect \"ModelBrowser > Home\"");
  EXPECT_FALSE(OpenViewer().IsError());
  EXPECT_EQ(ViewModel().CurrentSceneColoursIndex(), 0);
}

// The stored index 77 is out of range and must lead to the first preset. Skies change fastest: all
// of them pass before the next preset. The press after the last pair loads the world scene, and
// one more returns to preset 0, with -1 for no world scene.
TEST_F(WorldScenesTest, TheCycleRunsThroughEverySkyOfEveryPresetAndThenTheWorldScenes) {
  Preferences::Instance().SetInt("SceneColour", 77);
  WorldSceneViewModel& viewModel = OpenViewer();
  const SceneColoursManager& manager = *SceneColoursManager::Instance;
  for (int colours = 0; colours < manager.ColoursCount(); ++colours)
    for (int sky = 0; sky < manager.SkyboxesCount(); ++sky) {
      ASSERT_EQ(std::pair(viewModel.CurrentSceneColoursIndex(), viewModel.CurrentSceneSkyboxIndex()),
                std::pair(colours, sky));
      viewModel.OnCycleSceneButtonPressed();
    }
  Settle();
  EXPECT_EQ(viewModel.CurrentWorldSceneIndex(), 0);
  viewModel.OnCycleSceneButtonPressed();
  EXPECT_EQ(viewModel.CurrentWorldSceneIndex(), -1);
  EXPECT_EQ(viewModel.CurrentSceneColoursIndex(), 0);
}

// Adding a preset also selects it, so the second is current. Deleting the first moves it down by
// one index, and a choice kept as a plain number would then point to the wrong entry.
TEST_F(WorldScenesTest, DeletingAPresetKeepsTheChoiceOfALaterOne) {
  OpenViewer();
  SceneColoursManager& manager = *SceneColoursManager::Instance;
  const auto add = [&](Color base) {
    auto colours = std::make_shared<SceneColoursDefinition>();
    colours->BaseColor = base;
    colours->IsCustom = true;
    manager.AddNewColoursDefinition(colours);
    return colours;
  };
  const SceneColours first = add({1, 0, 0, 1}), second = add({0, 0, 1, 0.5f});
  // The base of the second preset has an alpha of 0.5, which calls for the transparent material.
  EXPECT_EQ(Find("FloorBase")->Get<MeshRenderer>()->SharedMaterial()->Name(),
            "Floor Base Transparent Material Instance");
  manager.DeleteColoursDefinition(first);

  EXPECT_EQ(OpenViewer().CurrentSceneColours(), second);
  const auto stored = Managers::Get<FileCacheManager>()->GetSceneColours().value();
  ASSERT_EQ(stored.size(), 1u);
  EXPECT_EQ(stored[0].Base, "0,0,1,0.5");
}

// The read fails on the cut-off text and the save then writes the file anew. The old content has
// to be set aside first, or the user's presets would be lost.
TEST_F(WorldScenesTest, AnUnreadableColoursFileIsKept) {
  const fs::path file = ApplicationManager::CommonXRFolderPath() / "libraries/sceneColours.dat";
  Write(file, "<ArrayOfSceneColoursDefinition><Scene");
  SceneColoursManager::Instance->GetAllAvailableSceneColours();
  SceneColoursManager::Instance->SaveCustomSceneColoursToCache();
  EXPECT_EQ(ReadFile(file.string() + ".damaged"), "<ArrayOfSceneColoursDefinition><Scene");
}

// The walkable size changes at once and is 1 m less than the distance between the walls: 39 m for
// walls at 20 on either side. A smaller model afterwards does not shrink it.
TEST_F(WorldScenesTest, TheRoomOnlyGrowsAndItsWallsSlide) {
  OpenViewer();
  const std::pair<float, float> loads[] = {{3, 19}, {6, 19}, {12, 39}, {4, 39}};
  for (const auto& [diameter, walkable] : loads) {
    ApplicationManager::Instance().ModelLoaded(diameter);
    EXPECT_EQ(WalkableSize().x, walkable) << diameter;
  }
  // The east wall slides from 10 to 20 in about two seconds, so after one second it is near 15.
  // The further 1.1 seconds go past the end, where the position is exact.
  driver.Wait(1);
  EXPECT_NEAR(Find("East")->Position().x, 15, 0.3);
  driver.Wait(1.1f);
  EXPECT_EQ(Find("East")->Position().x, 20);
}

TEST_F(WorldScenesTest, ASiteCanAskForALargerRoom) {
  // The fraction is cut off, giving a height of 2500, and the width and depth are 1 m less, as in
  // the ordinary room. The preferences must have arrived before the viewer opens.
  program.Platform().SetPreference("CustomMaxBounds", "2500.7");
  program.Platform().SetPreference("MaximiseCollaborationBounds", "true");
  PreferenceManager::Instance().BeginRefresh();
  driver.WaitFor("the preferences", [] { return !PreferenceManager::Instance().IsProcessing(); });
  OpenViewer();
  EXPECT_EQ(WalkableSize(), Vec3(2499, 2500, 2499));
}

}  // namespace
