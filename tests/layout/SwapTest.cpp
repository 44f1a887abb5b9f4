/*
 * Checks the exchange of components for alternative models: first the text, package and segments
 * of a configuration by themselves, then swaps in the running program. SwapTest opens the sample
 * layout, calls the managers directly and reads the outcome with Shown, while Session notes what
 * is sent to the other participants. An alternative is a component of its own with a negative id,
 * beside the original. Models load over several frames, so Settle belongs between a request and a
 * look at its outcome.
 */
#include <gmock/gmock.h>

#include "../support/SampleLayout.h"
#include "../support/TempFolder.h"
#include "../support/WholeProgramTest.h"
#include "engine/render/MeshRenderer.h"
#include "layout/alignment/swap/LoadSwapComponentConfigurationFile.h"
#include "layout/alignment/swap/SwapComponentConfigurationManager.h"
#include "layout/alignment/swap/SwapComponentManager.h"
#include "layout/editing/LayoutBehaviour.h"
#include "layoutmodel/components/BaseComponentManager.h"
#include "layoutmodel/components/ComponentInstance.h"
#include "layoutmodel/components/ComponentPicker.h"
#include "layoutmodel/library/LibraryManager.h"
#include "manipulation/materials/SwapMaterialManager.h"
#include "shell/ApplicationManager.h"
#include "web/PreferenceManager.h"

namespace brindlow {
namespace {

using Reader = LoadSwapComponentConfigurationFile;
using testing::ElementsAre;
using testing::HasSubstr;

TEST(SwapConfiguration, ReadsAndWritesTheTextOfItsPeers) {
  // The declaration names utf-16 although the string holds 8-bit characters. The reader must not
  // go by it, and the writer must put it out again. The second component has no materials and so
  // is written as an empty element.
  const std::string text = R"(<?xml version="1.0" encoding="utf-16"?>
<SwapComponentConfiguration xmlns:xsi="http://www.w3.org/2001/XMLSchema-instance" xmlns:xsd="http://www.w3.org/2001/XMLSchema" ConfigurationName="Größer &amp; rot">
  <SwappedComponents>
    <SwappedComponent OriginalInstanceID="2" OriginalCADFileGuid="a" AlternativeInstanceID="-1" AlternativeCADFileGuid="b">
      <AlternativeModelMaterialConfiguration>
        <SwappedMaterial PartName=":Top" MaterialString="Red,1,0,0,1,0,0.5," />
      </AlternativeModelMaterialConfiguration>
    </SwappedComponent>
    <SwappedComponent OriginalInstanceID="3" OriginalCADFileGuid="a" AlternativeInstanceID="-2" AlternativeCADFileGuid="b" />
  </SwappedComponents>
</SwapComponentConfiguration>)";
  const auto read = Reader::GetDefinitionFromXMLString(text);
  ASSERT_TRUE(read);
  EXPECT_EQ(read->ConfigurationName, "Größer & rot");
  // Only the start is compared, so the writer may add something after the closing tag.
  EXPECT_THAT(Reader::GetXMLStringFromDefinition(&*read), testing::StartsWith(text));
  EXPECT_FALSE(Reader::GetDefinitionFromXMLString("<Layout/>"));
}

TEST(SwapConfiguration, ADamagedPackageHidesNoOther) {
  const TempFolder temp;
  const std::filesystem::path whole = temp.Path() / "whole.exp", damaged = temp.Path() / "damaged.exp";
  const engine::Bytes package =
      SwapComponentConfigurationManager::SaveConfigurationToZipBytes({.ConfigurationName = "Whole"});
  engine::WriteFile(whole, engine::AsText(package));
  // A zip has its directory at the end, so the first 40 bytes alone can't be opened as one.
  engine::WriteFile(damaged, engine::AsText(package).substr(0, 40));
  Reader reader;
  std::string error;
  // The damaged package comes before and after the whole one: a failure must neither end the
  // reading nor drop what was read already.
  EXPECT_TRUE(reader.LoadFromZips({damaged, whole, damaged}, error));
  ASSERT_EQ(reader.SwapComponentConfigurations.size(), 1u);
  EXPECT_EQ(reader.SwapComponentConfigurations[0].ConfigurationName, "Whole");
}

TEST(SwapConfiguration, SegmentsAreJoinedWithinLimits) {
  // Of 3000 characters the last part holds 360, so the first two carry 2640, which is 1320 each if
  // they are filled alike.
  const std::string text = std::string(2999, 'x') + "y";
  const std::vector<std::string> parts = ConfigurationSegments::Split(text);
  ASSERT_EQ(parts.size(), 3u);
  EXPECT_EQ(parts[2].size(), 360u);

  ConfigurationSegments segments;
  // A part that comes before part 0 is dropped: its text isn't in the result, and the real part 1
  // is still accepted later.
  EXPECT_FALSE(segments.Receive(3, 1, "before the first"));
  EXPECT_FALSE(segments.Receive(3, 0, parts[0]));
  // Indexes outside 0 to 2 are refused without harm to the text that was begun.
  for (const int outside : {-1, 3}) EXPECT_FALSE(segments.Receive(3, outside, "outside"));
  // After part 0 the order is free. The text comes out with the call that fills the last gap, here
  // part 1.
  EXPECT_FALSE(segments.Receive(3, 2, parts[2]));
  EXPECT_EQ(segments.Receive(3, 1, parts[1]), text);

  for (const int total : {-1, 0, std::numeric_limits<int>::max()}) EXPECT_FALSE(segments.Receive(total, 0, "x"));
  // The limit holds for the sum: a part of the greatest size and one more byte give no text.
  EXPECT_FALSE(segments.Receive(2, 0, std::string(ConfigurationSegments::kMostBytes, 'x')));
  EXPECT_FALSE(segments.Receive(2, 1, "x"));
}

// Keeps each action as a line of text, in the order of the calls, so that a test can compare the
// whole sequence. Of a configuration only the fact is kept.
struct Session : engine::Object, ISwapComponentActionListener {
  void SetActionHandler(ISwapComponentActionHandler*) override {}
  void LoadAlternativeModel(int id, int alternative, const std::string&) override {
    sent.push_back(fmt::format("swap {} {}", id, alternative));
  }
  void ResetToOriginal(int id) override { sent.push_back(fmt::format("reset {}", id)); }
  void RemoveModel(int id) override { sent.push_back(fmt::format("remove {}", id)); }
  void SetConfigurationXMLString(int, int, const std::string&) override { sent.push_back("configuration"); }
  std::vector<std::string> sent;
};

// Components 2 and 3 of the sample layout are workbenches.
class SwapTest : public WholeProgramTest {
 protected:
  void SetUp() override {
    WholeProgramTest::SetUp();
    program.Play("include open-layout \"Second assembly line\"\nwait until idle");
  }
  static SwapComponentManager& Swaps() { return *SwapComponentManager::Instance; }
  static SwapComponentConfigurationManager& Configurations() {
    return *Swaps().Owner().Get<SwapComponentConfigurationManager>();
  }
  // Gives the id of the alternative at once, while its model may still be loading. The component
  // must exist, as it is dereferenced here.
  static int Swap(int id, engine::Guid model) {
    return Swaps().SwapComponentForAlternative(*FindComponent(id), LibraryManager::Instance->GetCADFileFromGUID(model),
                                               {});
  }
  // From here on this user leads, and what is sent ends up in session.sent.
  void Present() {
    ApplicationManager::Instance().SetSwapComponentActionListener(&session);
    Swaps().SetActiveState(true);
  }
  // Waits for the late join, the models and the configuration together, as a configuration can
  // itself start loads.
  void Settle() {
    Swaps().ProcessedLateJoinState();
    driver.WaitFor("the swaps", [] {
      return Swaps().NetworkedLateJoinProcessed() && !LayoutState::Instance().IsLoading() &&
             !Configurations().IsLoading();
    });
  }
  // One entry for each component that is swapped now, such as "2 as -8". Alternatives that are
  // loaded but hidden aren't among them.
  static std::vector<std::string> Shown() {
    std::vector<std::string> shown;
    for (const SwappedComponentInstance& swap : Swaps().GetCurrentModelConfiguration())
      shown.push_back(fmt::format("{} as {}", swap.OriginalInstanceID, swap.LoadedAsInstanceID));
    return shown;
  }
  // Gives the key of the painted mesh, which starts with the component's id. Tests cut off those
  // first characters to find the same part under another id.
  static std::string PaintFirstPart(int id, const std::string& name) {
    const auto* mesh = ComponentPicker::MeshesBelow(FindComponent(id)->Owner()).at(0)->Get<engine::MeshRenderer>();
    const std::string key = SwapMaterialManager::GetRendererString(*mesh);
    SwapMaterialManager::Instance->ChangeMaterial(key, SwapMaterialManager::InterpretMaterial(name + ",1,0,0,1,0,1,"));
    return key;
  }

  const engine::Guid kDesk = sample_layout::ModelId("16"), kCabinet = sample_layout::ModelId("17"),
                     kDamaged = sample_layout::ModelId("22");
  Session session;
};

TEST_F(SwapTest, ThePresentersLastRequestHoldsWhicheverLoadEndsFirst) {
  Swaps().SetActiveState(false);
  // Component 2 is reset before its desk has loaded, so -7 must stay hidden when it arrives. For
  // component 3 the flag decides: -3 is shown, and -4 is loaded without being shown.
  Swaps().LoadAlternativeModel(2, -7, kDesk, true);
  Swaps().ResetToOriginal(2);
  Swaps().LoadAlternativeModel(3, -3, kCabinet, true);
  Swaps().LoadAlternativeModel(3, -4, kDesk, false);
  Swaps().LoadAlternativeModel(4, 20, kDesk, true);   // the id of a component to come
  Swaps().LoadAlternativeModel(99, -5, kDesk, true);  // no such component
  Settle();
  EXPECT_THAT(Shown(), ElementsAre("3 as -3"));
  for (const int hidden : {-7, -4}) EXPECT_FALSE(FindComponent(hidden)->Owner().IsActive());
  EXPECT_FALSE(FindComponent(20));

  Present();
  // The desk that was loaded above as -7 is used again. The cabinet is new for this component and
  // gets -8, one below the lowest id so far.
  EXPECT_EQ(Swap(2, kDesk), -7);
  EXPECT_EQ(Swap(2, kCabinet), -8);
  Settle();
  EXPECT_THAT(Shown(), ElementsAre("2 as -8", "3 as -3"));
  // Both requests are sent, although the second replaced the first before anything had settled.
  EXPECT_THAT(session.sent, ElementsAre("swap 2 -7", "swap 2 -8"));
}

TEST_F(SwapTest, AFailedLoadIsTakenBackAndADeletedComponentLeavesNoAlternative) {
  Present();
  const float floor = FindComponent(2)->BoundingBoxMeshBounds().min.y;
  Swap(2, kDesk);
  Settle();
  // The desk must stand at the height of the workbench's underside, whatever the origins of the
  // two models are.
  EXPECT_NEAR(FindComponent(-1)->BoundingBoxMeshBounds().min.y, floor, 0.002);
  driver.GetLog().ExpectError("a count beyond its end");
  // This attempt gets -2. When its load fails, the desk shows again, and that is sent as a second
  // "swap 2 -1" so that the others follow.
  Swap(2, kDamaged);
  Settle();
  EXPECT_THAT(Shown(), ElementsAre("2 as -1"));

  // There is no Settle here, so the component is removed while its cabinet -3 may still be
  // loading. That load must neither leave a component behind nor keep the layout busy.
  Swap(2, kCabinet);
  ILayoutEdits::Instance->ComponentRemove(2, true);
  program.Play("wait until idle");
  for (const int id : {-1, -2, -3}) EXPECT_FALSE(FindComponent(id));
  EXPECT_FALSE(LayoutState::Instance().IsLoading());
  EXPECT_THAT(session.sent, ElementsAre("swap 2 -1", "swap 2 -2", "swap 2 -1", "swap 2 -3", "remove 2"));
}

TEST_F(SwapTest, AConfigurationKeepsThePaintThatShowsAndAppliesItUnderNewIds) {
  // The swap below hides this workbench, so its paint must not get into the configuration.
  PaintFirstPart(2, "Hidden");
  const std::string plain = PaintFirstPart(3, "Plain");
  Swap(2, kDesk);
  Settle();
  const std::string onDesk = PaintFirstPart(-1, "OnDesk");
  SwapComponentConfiguration saved = Configurations().GetCurrentConfiguration("Red");
  const std::string text = Reader::GetXMLStringFromDefinition(&saved);
  // The first two characters are the "-1" of the alternative. The saved part name goes without
  // them, which lets the paint fit under another id.
  EXPECT_THAT(text, HasSubstr("PartName=\"" + onDesk.substr(2)));
  EXPECT_THAT(text, testing::Not(HasSubstr("Hidden")));

  // For the other workbench, whose desk is yet to load, beside two records that don't fit the layout.
  auto& records = saved.SwappedComponents->SwappedComponentsInstances;
  // Makes three copies of the one record, which differ only in the component they name: 99 doesn't
  // exist, 4 doesn't fit, and 3 is a workbench like the original.
  records.resize(3, SwappedComponentInstance(records[0]));
  records[0].OriginalInstanceID = 99;
  records[1].OriginalInstanceID = 4;
  records[2].OriginalInstanceID = 3;
  Swaps().SetSelectAll(true);
  Configurations().LoadConfiguration(saved);
  Settle();
  // Component 2 isn't in the loaded configuration and so is the original again. The desk for 3
  // gets -2, since -1 was given out before.
  EXPECT_THAT(Shown(), ElementsAre("3 as -2"));
  std::vector<std::string> painted;
  for (const engine::Renderable* mesh : SwapMaterialManager::Instance->GetChangedRenderers())
    painted.push_back(SwapMaterialManager::GetRendererString(*mesh));
  // The paint on component 3 itself remains, and the desk's paint now sits on -2. The paints on 2
  // and -1 are no longer listed.
  EXPECT_THAT(painted, ElementsAre(plain, "-2" + onDesk.substr(2)));
}

TEST_F(SwapTest, OnlyAStoredConfigurationIsListedAndSent) {
  // Nothing is swapped yet, so this attempt ends with a message.
  Configurations().SaveConfiguration("Empty");
  program.Play("expect text LayoutError \"Nothing was saved*\"\nclick \"LayoutError > Close\"");
  Swap(2, kDesk);
  Settle();
  Present();
  program.Platform().SetSwitch("fail-every", "1");
  driver.GetLog().ExpectError("InternalServerError");
  // The platform fails each request now, and the switch is turned back only after the message has
  // shown. A refused configuration must be neither sent nor listed.
  Configurations().SaveConfiguration("Refused");
  program.Play("expect text LayoutError \"Failed to save configuration*\"\nplatform switch fail-every 0");
  Configurations().SaveConfiguration("Stored");
  program.Play("expect log \"Updated Base CADFile\"");
  EXPECT_THAT(session.sent, ElementsAre("configuration"));

  // Cut in the middle of an attribute's name, so neither half can be read by itself.
  Swaps().ReceiveConfigurationXMLStringSegment(2, 0, "<SwapComponentConfiguration Configuration");
  Swaps().ReceiveConfigurationXMLStringSegment(2, 1, "Name='Received'/>");
  program.Play(R"(click "LayoutError > Close"
                  include open-swap-panel
                  click "SwapPanel > Configurations"
                  expect "ConfigurationsPage > Stored"
                  expect "ConfigurationsPage > Received"
                  expect no "ConfigurationsPage > Refused"
                  )");
}

using SwapOffTest = WholeProgramTest;

TEST_F(SwapOffTest, WithoutThePreferenceThereIsNoCellAndNothingToWaitFor) {
  program.Platform().SetPreference("EnableSwapComponent", "false");
  PreferenceManager& site = PreferenceManager::Instance();
  // Asks for a refresh in each poll in which the old value still holds, until the new one has
  // arrived.
  driver.WaitFor("the preference", [&] {
    if (site.EnableSwapComponent()) site.BeginRefresh();
    return !site.EnableSwapComponent();
  });
  program.Play(R"(include open-layout "Second assembly line"
                  point at "Arrange/Slot"
                  expect "Arrange/Cells/CopyPaste"
                  expect no "Arrange/Cells/SwapComponents"
                  expect no SwapPanel
                  )");
  // True without a call to ProcessedLateJoinState, so whoever waits for the late join isn't held
  // up when swapping is switched off.
  EXPECT_TRUE(SwapComponentManager::Instance->NetworkedLateJoinProcessed());
  program.Play(R"(include layout-cell Miscellaneous LeaveLayout
                  click "SaveQuestion > Don't save"
                  wait until gone LayoutRoot
                  )");
}

}  // namespace
}  // namespace brindlow
