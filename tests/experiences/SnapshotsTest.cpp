/*
 * Tests the snapshot player at three levels: parsing sequences from XML and zip packages, playing
 * stages on a loaded model in the whole program, and exchanging actions with a channel. The
 * fixture plays a script until the gear drive and its sequence are there; tests that need
 * particular stages then replace the sequence with Load and move through it with Show. Stage 0 is
 * the model as it was before any snapshot, and stage 1 is the first snapshot entry. Changes take
 * time, so checks must come after Settle.
 */
#include <gmock/gmock.h>

#include "../support/TempFolder.h"
#include "../support/WholeProgramTest.h"
#include "engine/core/World.h"
#include "engine/data/Xml.h"
#include "engine/data/Zip.h"
#include "engine/ui/RectTransform.h"
#include "experiences/snapshots/LoadSnapshotSequenceFile.h"
#include "experiences/snapshots/SnapshotSequenceViewModel.h"
#include "model/outline/ActiveOutlineEffects.h"
#include "model/tree/AssemblyManager.h"
#include "model/tree/MeshNodeViewModel.h"
#include "shell/ApplicationManager.h"
#include "shell/SessionState.h"

namespace brindlow {
namespace {

using engine::SceneObject;
using engine::Vec3;

SnapshotData Sequence(const std::string& stages) {
  return engine::ReadXml<SnapshotData>("<snapshots>" + stages + "</snapshots>");
}

TEST(SnapshotFile, NamesBecomeInstancePaths) {
  // The first eight characters are dropped and the rest is wrapped as "0:...:" unless it already
  // has that form. A name of exactly eight characters has no rest and stays as it is. The last
  // case shows that characters are counted, not bytes: "Gehäuse:" is eight characters but nine
  // bytes in UTF-8.
  for (const auto& [name, path] : {std::pair{"12345678", "12345678"},
                                   {"12345678X", "0:X:"},
                                   {"12345678Frame:Bolt", "0:Frame:Bolt:"},
                                   {"123456780:Frame:Bolt:", "0:Frame:Bolt:"},
                                   {"Gehäuse:Deckel", "0:Deckel:"}})
    EXPECT_EQ(SnapshotData::PrepareNameForInstanceLookup(name), path);
}

TEST(SnapshotFile, NewerFormsOfAnnotationsWinOverOlderOnes) {
  const SnapshotData data = Sequence(R"(
      <snapshot><annotations/><annotation text="old"/></snapshot>
      <snapshot>
        <annotation position="1,1,1" Position="2,2,2" Size="12"><font size="24"/></annotation>
        <annotation position="" Position="2,2,2" Size="0"><font size="24"/></annotation>
        <annotation><associations><association/><association anchor_instance_xyz="3,3,3"/></associations></annotation>
      </snapshot>)");
  // The empty annotations element decides here, so the older annotation beside it is not used as a
  // fallback.
  EXPECT_TRUE(data.snapshots[0].GetAnnotations().empty());
  std::vector<std::string> read;
  for (const SnapshotAnnotation& one : data.snapshots[1].GetAnnotations())
    read.push_back(fmt::format("{}|{}|{}", one.GetPositionValue(), one.GetFontSize(), one.GetAnchorPositionValue()));
  // In the first, "position" beats "Position" and Size 12 beats the font's 24. In the second, an
  // empty position and a Size of 0 count as not given, so the older values return. In the third,
  // 16 is the default size, and the association without an anchor is passed over for the next one.
  EXPECT_THAT(read, testing::ElementsAre("1,1,1|12|", "2,2,2|24|", "|16|3,3,3"));
}

TEST(SnapshotFile, TellsWhatIsMissing) {
  const TempFolder folder;
  // A valid package without the wanted entry, so that the second message is reached rather than
  // the first.
  engine::ZipWriter zip;
  zip.Add("other.xml", "<snapshots/>");
  engine::WriteFile(folder / "other.exp", engine::AsText(zip.Finish()));
  LoadSnapshotSequenceFile reader;
  std::string error;
  EXPECT_FALSE(reader.LoadFromZip(folder / "absent.exp", error));
  EXPECT_EQ(error, "The experience package file could not be found!");
  EXPECT_FALSE(reader.LoadFromZip(folder / "other.exp", error));
  EXPECT_EQ(error, "The experience definition data could not be found!");
}

// Stands in for the channel and appends each action to one string, so that a single comparison
// checks values, order and that nothing else was sent.
struct Listener : engine::Component, ISnapshotActionListener {
  void SetActionHandler(ISnapshotActionHandler* given) override { handler = given; }
  void Home() override { sent += "home;"; }
  void Next(int stage) override { sent += fmt::format("next {};", stage); }
  void Back(int stage) override { sent += fmt::format("back {};", stage); }
  void ShowStage(int stage) override { sent += fmt::format("stage {};", stage); }
  void Annotations(bool isOn) override { sent += fmt::format("annotations {};", isOn); }
  void ShowAll(bool isOn) override { sent += fmt::format("show all {};", isOn); }
  void HideAll(bool isOn) override { sent += fmt::format("hide all {};", isOn); }
  ISnapshotActionHandler* handler = nullptr;
  std::string sent;
};

class SnapshotsTest : public WholeProgramTest {
 protected:
  void SetUp() override {
    WholeProgramTest::SetUp();
    SceneObject* channel = engine::World::Get().Create("Channel");
    // The script changes scenes, and the listener pointer held by the fixture must outlive those
    // loads.
    engine::World::Get().KeepAcrossLoads(channel);
    // Registered before the script runs, because the player comes into being during it.
    ApplicationManager::Instance().SetSnapshotActionListener(listener = channel->Add<Listener>());
    program.Play(R"(click "Work on your own"
                    include choose-model "Gear drive GU 250"
                    click "ModelOverlay > Opening the gear unit"
                    include place-model
                    wait for "This snapshot sequence has 4 stages.")");
    player = engine::World::Get().Find<SnapshotSequenceViewModel>();
  }

  // Showing a stage only starts the change; positions and materials are final once the player
  // reports that it is done.
  void Settle() {
    driver.WaitFor("the stage", [this] { return !player->IsChanging(); });
  }
  void Show(int stage) {
    player->HandleActionShowStage(stage);
    Settle();
  }
  void Load(const std::string& stages) {
    player->ShowView({}, std::make_shared<SnapshotData>(Sequence(stages)));
    Settle();
  }
  // The result is dereferenced unchecked, so the name must be that of a part in the loaded model.
  static SceneObject& Part(const std::string& name) { return *AssemblyManager::Instance().GetInstance(name); }
  // Gives the shared material itself, so tests can compare pointers to tell whether a part has its
  // own material back. Inactive parts are searched too.
  static std::shared_ptr<engine::Material> LookOf(const std::string& name) {
    return Part(name).GetBelow<engine::Renderable>(engine::Reach::InactiveToo)->SharedMaterial();
  }

  Listener* listener = nullptr;
  SnapshotSequenceViewModel* player = nullptr;
};

TEST_F(SnapshotsTest, OverridesMaterialsAndGivesThemBack) {
  // Taken before any stage is shown, as the reference for what must be restored.
  const auto motor = LookOf("Motor"), coupling = LookOf("Coupling"), frame = LookOf("Base frame");
  Load(R"(<snapshot><display_instances>
            <instance name="Gearbox:Gear drive:Motor" material="Red" Kd="1 0 0" Ks="1 1 1" Ps="40"/>
            <instance name="Gearbox:Gear drive:Coupling" material="Block" Kd="0 1 0" d="0.5"/>
            <instance name="Gearbox:Gear drive:Base frame" material="Faulty" Kd="1 0"/>
            <instance name="Gearbox:Gear drive:No such part"/>
          </display_instances></snapshot>
          <snapshot><display_instances>
            <instance name="Gearbox:Gear drive:Motor"/>
            <instance name="Gearbox:Gear drive:Coupling" material="Red"/>
            <instance name="Gearbox:Gear drive:Base frame"/>
          </display_instances>
          <transparent_instances><instance name="Gearbox:Gear drive:Base frame"/></transparent_instances></snapshot>)");
  Show(1);
  const auto red = LookOf("Motor");
  EXPECT_EQ(red->MainColor(), (engine::Color{1, 0, 0, 0}));  // without "d" it is invisible
  // Ps="40" becomes a smoothness of 40 / 100 = 0.4.
  EXPECT_FLOAT_EQ(red->GetFloat("_Smoothness"), 0.4f);
  EXPECT_EQ(LookOf("Coupling")->MainColor(), (engine::Color{0, 1, 0, 1}));
  // Kd="1 0" has two numbers instead of three, so the override is dropped and the part keeps its
  // own material.
  EXPECT_EQ(LookOf("Base frame"), frame);
  Show(2);
  EXPECT_EQ(LookOf("Motor"), motor);
  // Stage 2 names "Red" without a colour and gets the very object made for the motor in stage 1:
  // materials are shared by name across the sequence.
  EXPECT_EQ(LookOf("Coupling"), red);
  EXPECT_LT(LookOf("Base frame")->MainColor().a, 1);
  Show(0);
  EXPECT_EQ(LookOf("Coupling"), coupling);
  EXPECT_EQ(LookOf("Base frame"), frame);
}

TEST_F(SnapshotsTest, TurnsAndMovesPartsInTheModelsFrameWhereverItStands) {
  SceneObject& root = *AssemblyManager::Instance().Root();
  // Turning and halving the parent makes any mix-up of world and model axes show up as a wrong
  // local position.
  root.Parent()->SetLocalAngles({20, 70, 0});
  root.Parent()->SetLocalScale(Vec3(0.5f));
  const Vec3 rootPlace = root.Position();
  // A quarter turn about z takes the motor from (0, 435, 355) to (-435, 0, 355); the offset's z is negated.
  Load(R"(<snapshot><display_instances>
            <instance name="Gearbox:Gear drive:Motor" orientation="0,1,0,0,-1,0,0,0,0,0,1,0,0,0,0,1" translation="10,0,5"/>
          </display_instances></snapshot>
          <snapshot/>)");
  // The requests follow each other without waiting, so each can interrupt the change before it.
  // The result must be stage 1 applied once, with no offsets added up.
  for (const int stage : {1, 2, 1, 0, 1}) player->HandleActionShowStage(stage);
  Settle();
  // The turn gives (-435, 0, 355); adding 10 in x and taking 5 from z gives (-425, 0, 350), which
  // is (-0.425, 0, 0.35) after division by 1000.
  EXPECT_LT(glm::distance(Part("Motor").LocalPosition(), Vec3(-0.425f, 0, 0.35f)), 1e-4);
  EXPECT_LT(glm::distance(Part("Motor").LocalRotation() * engine::kRight, engine::kUp), 1e-4);
  EXPECT_EQ(root.Position(), rootPlace);
  Show(0);
  EXPECT_LT(glm::distance(Part("Motor").LocalPosition(), Vec3(0, 0.435f, 0.355f)), 1e-6);
}

TEST_F(SnapshotsTest, LabelsStayAboveTheFloorAndOutlineTheirPartsUntilTheStageEnds) {
  Load(R"(<snapshot><display_instances><instance name="Gearbox:Gear drive"/></display_instances><annotations>
            <annotation text="Low" position="0,-900,0"><associations>
              <association anchor_instance_name="Gearbox:Gear drive:Motor" anchor_instance_xyz="0,435,0"/>
            </associations></annotation>
          </annotations></snapshot>)");
  Show(1);
  const SceneObject* label = engine::World::Get().FindObject("AnnotationLabel");
  ASSERT_TRUE(label);
  // The annotation's y of -900 would put the label below the floor, so it is raised to 0.15.
  EXPECT_NEAR(label->Position().y, 0.15f, 1e-4);
  EXPECT_EQ(label->GetBelow<engine::RectTransform>()->Pivot().y, 1);
  EXPECT_TRUE(ActiveOutlineEffects::Contains(Part("Motor").Get<MeshNodeViewModel>()));
  Show(0);
  EXPECT_FALSE(ActiveOutlineEffects::Contains(Part("Motor").Get<MeshNodeViewModel>()));
}

using SnapshotsLoadingTest = WholeProgramTest;

// Uses the plain program fixture, because SnapshotsTest would wait until the sequence has loaded.
TEST_F(SnapshotsLoadingTest, WhatThePresenterDoesMeanwhileIsShownAfterwards) {
  program.Play(R"(click "Work on your own"
                  include choose-model "Gear drive GU 250"
                  click "ModelOverlay > Opening the gear unit")");
  const auto find = [] { return engine::World::Get().Find<SnapshotSequenceViewModel>(); };
  driver.WaitFor("the player", [&] { return find() != nullptr; });
  // Proves that the actions below arrive before the sequence does; otherwise the test would show
  // nothing about keeping them.
  ASSERT_EQ(find()->StageCount(), 0);
  find()->HandleActionShowStage(2);
  find()->HandleActionAnnotations(true);
  find()->HandleActionHideAll(true);
  program.Play(R"(wait for "Stage 2/4*" 60
                  wait until idle
                  expect on HideAll)");
  EXPECT_FALSE(AssemblyManager::Instance().Root()->Child(0)->IsActive());
}

TEST_F(SnapshotsTest, ThePresenterIsHeardAndFollowersOnlyFollow) {
  SessionState::Instance().Enter("Review");
  SessionState::Instance().SetPresenter(true);
  // At stage 0 there is nothing to go back to: both commands are refused, and a refused command
  // sends nothing.
  EXPECT_FALSE(player->CommandBack());
  EXPECT_FALSE(player->CommandHome());
  player->CommandNext();
  player->OnAnnotationsToggle(true);
  player->OnSliderValueChangedHandler(4);
  EXPECT_FALSE(player->CommandNext());
  player->CommandBack();
  player->CommandHome();
  // Moving the slider sends "annotations false" before "stage 4", since changing the stage ends
  // the annotations. The exchange also empties the record for the follower's part below.
  EXPECT_EQ(std::exchange(listener->sent, ""), "next 1;annotations true;annotations false;stage 4;back 3;home;");

  SessionState::Instance().SetPresenter(false);
  ASSERT_EQ(listener->handler, player);
  player->SetActiveState(false, false);
  driver.WaitUntilShown("The presenter leads through the stages.");
  player->MinimisePanel();
  // The sequence has stages 0 to 4, so 5 and -1 are ignored and the player stays at 4.
  for (const int stage : {4, 5, -1}) Show(stage);
  EXPECT_EQ(player->Stage(), 4);
  EXPECT_FALSE(Part("Motor").IsActiveInHierarchy());
  player->HandleActionShowAll(true);
  Settle();
  EXPECT_TRUE(Part("Motor").IsActiveInHierarchy());
  // Actions received from the presenter must not be sent on again, or they would echo through the
  // channel.
  EXPECT_EQ(listener->sent, "");

  SessionState::Instance().Leave();
  ApplicationManager::Instance().ShowModelSelection();
  // The listener outlives the player, so the player has to take back its handler when it ends.
  driver.WaitFor("the player's end", [this] { return !listener->handler; });
}

}  // namespace
}  // namespace brindlow
