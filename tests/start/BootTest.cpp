/*
 * Checks what a run takes from the files it starts with, namely a configuration file, share links
 * and a kiosk file, and how version numbers are read, compared and reported. The boot tests write
 * their files into a temporary folder first and then add a BootFilesManager, whose results they
 * read from the manager itself, from ApplicationManager and from Preferences. The last two are
 * shared by the whole process, so the fixture resets what an earlier test could have left. The
 * final test switches platforms while a version list is being fetched.
 */
#include <fstream>

#include <gtest/gtest.h>

#include "../support/PlatformProcess.h"
#include "../support/TempFolder.h"
#include "engine/core/World.h"
#include "engine/data/Preferences.h"
#include "shell/ApplicationManager.h"
#include "start/BootFilesManager.h"
#include "start/PanoramaKioskManager.h"
#include "start/SoftwareVersionManager.h"
#include "web/WebClientManager.h"

using namespace brindlow;
using Detail = VersionNumberData::DetailLevel;

namespace {

// Starts a run in a folder with these files.
class BootTest : public testing::Test {
 protected:
  // The working folder and the assets folder are both the temporary one, so a plain "config.xml"
  // lands where the boot looks. Preferences are cleared because a leftover ConfigFileOverride
  // would decide whether the file counts.
  BootTest() {
    std::filesystem::create_directories(folder_ / "ShareLink");
    std::filesystem::current_path(folder_.Path());
    setenv("BRINDLOW_XR_ASSETS", folder_.Path().c_str(), 1);
    engine::Preferences::Instance().DeleteAll();
    ApplicationManager::Instance().SetIsInPanoramicKioskMode(false);
  }
  // Runs before folder_ is destroyed, so the process no longer stands in that folder when it goes.
  ~BootTest() override { std::filesystem::current_path(start_); }
  // Each call adds another manager, which acts as a new start on top of whatever settings the one
  // before left behind.
  BootFilesManager& Boot() { return *world_.Create("boot")->Add<BootFilesManager>(); }

  // Read before the constructor's body changes the working folder.
  const std::filesystem::path start_ = std::filesystem::current_path();
  TempFolder folder_;
  engine::World world_;
};

}  // namespace

TEST_F(BootTest, ConfigurationFileSetsWhatItNames) {
  std::ofstream("config.xml") << R"(<ConfigParameters><UseTransitioning>yes</UseTransitioning>
    <RenderDoubleSided> FALSE </RenderDoubleSided><PointerSmoothing>High</PointerSmoothing>
    <PreDefinedURLs><ConfigurationFileURL Name="https://a" Description="Plant A"/></PreDefinedURLs></ConfigParameters>)";
  ApplicationManager& hub = ApplicationManager::Instance();
  hub.SetTransitionMode(true);
  const BootFilesManager& boot = Boot();
  EXPECT_TRUE(boot.ConfigFileFound());
  EXPECT_TRUE(boot.ConfigFileContainsSettingsOverrides());
  EXPECT_TRUE(hub.IsTransitionMode());
  EXPECT_FALSE(hub.IsDoubleSided());
  EXPECT_EQ(hub.PointerSmoothingSettingIndex(), 3);
  EXPECT_EQ(hub.PreDefinedURLs().at(0).Description, "Plant A");
  EXPECT_EQ(engine::Preferences::Instance().GetText("ConfigFileOverride"), "true");

  // With the override off the file no longer wins: double-sided is set to true by hand, and a
  // second start leaves it so although the file says FALSE.
  engine::Preferences::Instance().SetText("ConfigFileOverride", "false");
  hub.SetDoubleSided(true);
  Boot();
  EXPECT_TRUE(hub.IsDoubleSided());
}

TEST_F(BootTest, ShareLinkOpensOnce) {
  // The damaged second file must not keep the first from being used. Once the link is reported as
  // opened, the same manager no longer offers it.
  std::ofstream("ShareLink/a.drsession") << "<Session><Server>https://a</Server><Name>Review</Name></Session>";
  std::ofstream("ShareLink/b.drsession") << "damaged";
  BootFilesManager& boot = Boot();
  ASSERT_TRUE(boot.StartAsShareLink());
  EXPECT_EQ(boot.SessionData()->GetSavedSessionDataFromShareLink().name, "Review");
  boot.OnShareLinkSuccessfullyOpened();
  EXPECT_FALSE(boot.StartAsShareLink());
}

TEST_F(BootTest, AKioskShowsItsPanoramaAlone) {
  setenv("BRINDLOW_XR_DATA", (folder_ / "data/Brindlow XR").c_str(), 1);
  const std::filesystem::path common = ApplicationManager::CommonXRFolderPath();
  std::filesystem::create_directories(common);
  std::ofstream(common / "Panorama.ksk") << "Hall.exp\r\nnotes\r\n";
  std::ofstream("ShareLink/a.drsession") << "<Session><Server>https://a</Server></Session>";
  // The panorama is the first line of the file, without its \r. With the kiosk set up before the
  // boot, a readable share link is passed over.
  const auto* kiosk = world_.Create("kiosk")->Add<PanoramaKioskManager>();
  EXPECT_EQ(kiosk->PanoramaKioskFile(), "Hall.exp");
  EXPECT_FALSE(Boot().StartAsShareLink());
}

// Those that sites begin with.
TEST_F(BootTest, SampleFilesAreRead) {
  // The samples are found from start_, as the working folder is already the temporary one.
  // ShareLink exists there, so copy puts the sample's files into it.
  const std::filesystem::path samples = start_ / "docs/site";
  std::filesystem::copy(samples / "config.xml", "config.xml");
  std::filesystem::copy(samples / "StreamingAssets/ShareLink", "ShareLink");
  const BootFilesManager& boot = Boot();
  EXPECT_EQ(ApplicationManager::Instance().PreDefinedURLs().size(), 2u);
  EXPECT_TRUE(boot.ConfigFileContainsSettingsOverrides());
  ASSERT_TRUE(boot.StartAsShareLink());
  EXPECT_EQ(boot.SessionData()->Name, "Review of line 3");
}

TEST(VersionNumberData, ReadsAndCompares) {
  // Release looks at the first two numbers, so 24.2.5 equals 24.2.0, while Revision also compares
  // 5 with 0. A suffix such as -beta has no weight. A text of two numbers is accepted but weighs
  // the same as 0.0.0.
  const struct {
    const char *a, *b;
    Detail detail;
    int sign;
  } kCases[] = {{"24.2.5", "24.2.0", Detail::Release, 0},
                {"24.2.5", "24.2.0", Detail::Revision, 1},
                {"24.2.1-beta", "24.2.1", Detail::Revision, 0},
                {"23.9.9", "24.1.0", Detail::Release, -1},
                {"24.2", "0.0.0", Detail::Revision, 0}};
  for (const auto& c : kCases) {
    const int order = VersionNumberData::Create(c.a)->Compare(*VersionNumberData::Create(c.b), c.detail);
    // Reduces the result to -1, 0 or 1, since just its sign matters.
    EXPECT_EQ((order > 0) - (order < 0), c.sign) << c.a << " " << c.b;
  }
  EXPECT_FALSE(VersionNumberData::Create("24.2.x"));
  EXPECT_EQ(VersionNumberData::Create("24.2.1-beta")->GetDisplayString(), "24.2.1-beta");
  // Release detail cuts 24.2.1 to 24.2 in the text, and a version that is not there is told as
  // Unknown.
  EXPECT_EQ(SoftwareVersionManager::GetCompatibilityWarningText(SoftwareType::Ostrel, Detail::Release,
                                                                *VersionNumberData::Create("24.2.1"), std::nullopt),
            "This app and the connected Ostrel are of different version numbers.\nThis may result in compatibility "
            "problems.\nApp version: 24.2\nOstrel version: Unknown");
}

// Someone may choose another platform while the list of the one before is on its way.
TEST(SoftwareVersionManager, KeepsTheListOfThePlatformChosenLast) {
  engine::World world;
  const TempFolder bare;
  std::filesystem::copy("tests/platform/data/settings.json", bare / "settings.json");
  // The slow platform serves a folder with nothing but settings.json, so finding Pelagon at the
  // end tells whose list was kept.
  const PlatformProcess slow({"--delay", "300"}, bare.Path()), chosen;
  SoftwareVersionManager& versions = SoftwareVersionManager::Instance();
  WebClientManager::Create(slow.Address());
  versions.BeginRefresh(nullptr);
  WebClientManager::Create(chosen.Address());
  versions.BeginRefresh(nullptr);
  // Frames are run by hand for the replies to be handled. At most 2000 rounds of 5 ms, some 10
  // seconds, keep a refresh that never ends from hanging the test.
  for (int frame = 0; versions.IsProcessing() && frame < 2000; ++frame) {
    std::this_thread::sleep_for(std::chrono::milliseconds(5));
    world.RunFrame(0.005);
  }
  EXPECT_TRUE(versions.GetSoftwareDataByType(SoftwareType::Pelagon));
}
