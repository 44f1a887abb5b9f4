/*
 * Checks animations read from XML, their playback, and the commands that keep a presenter and
 * followers in step. The file tests build small framesets as text and run them on a bare
 * two-object model. The others open a sample model in the whole program and reach its player
 * through AnimationManager, under the id -1. Outgoing commands are caught by a listener that
 * writes them into one string, and incoming ones are given straight to the manager.
 */
#include <gmock/gmock.h>

#include "../support/WholeProgramTest.h"
#include "engine/core/World.h"
#include "engine/data/Xml.h"
#include "engine/math/Math.h"
#include "engine/physics/MeshCollider.h"
#include "experiences/animation/AnimationManager.h"
#include "model/MeshVisibility.h"
#include "model/tree/AssemblyManager.h"
#include "model/tree/MeshNodeViewModel.h"
#include "shell/ApplicationManager.h"
#include "shell/SessionState.h"
#include "web/records/CADFile.h"

namespace brindlow {
namespace {

using engine::SceneObject;
using engine::Vec3;
using Mode = AnimationPlaybackMode;

// The location holds twelve numbers: nine for the rotation matrix, then three for the position.
std::string Node(const std::string& name, const std::string& location) {
  return fmt::format(R"(<Instance Name="{}"><Frame location="{}"/></Instance>)", name, location);
}

std::string File(const std::string& attributes, const std::string& nodes, int frames = 1) {
  return fmt::format(R"(<Framesets {}><Frameset frame_count="{}">{}</Frameset></Framesets>)", attributes, frames,
                     nodes);
}

class AnimationFileTest : public testing::Test {
 protected:
  AnimationFileTest() {
    part->Add<MeshNodeViewModel>();
    // The model is moved, turned and scaled, so a part placed in world space instead of within the
    // model would miss its expected local position.
    root->SetPose({5, 1, -3}, engine::FromAngles({10, 80, 0}));
    root->SetLocalScale(Vec3(2));
  }
  // The steps build on each other: the XML is read, its frames decoded, the animations bound to
  // the parts under root, and only then frameset 0 played. Bad data may be refused at any of them.
  void Play(const std::string& xml, float unitScale = 0.001f) {
    auto definition = engine::ReadXml<AnimationDefinition>(xml);
    definition.Decode();
    definition.SetupAnimations(*root, unitScale);
    definition.PlayFrameset(*root, 0);
  }

  engine::World world;
  // Member order matters: the world must exist before root, and root before the part that hangs on
  // it.
  SceneObject* root = world.Create("Model");
  SceneObject* part = world.Create("Lever", root);
};

TEST_F(AnimationFileTest, FramesPlacePartsInTheModel) {
  const std::string still = "1 0 0 0 1 0 0 0 1 100 200 300";
  // With a scale of 0.001 the position 100 200 300 becomes 0.1 0.2 0.3. Upper and lower case in
  // the type don't matter. In absolute files a node called NULL is the origin, so its 100 is taken
  // off the lever's x. With an empty type NULL has no such effect, the unknown "Absent" is skipped
  // despite its lone number, and z changes sign. The relative case mirrors z too, and its
  // mirroring matrix comes out as a half turn about x.
  const struct {
    std::string type, nodes;
    float unitScale;
    Vec3 position, angles;
  } cases[] = {
      {"ABSOLUTE", Node("Lever", still), 0.001f, {0.1f, 0.2f, 0.3f}, {}},
      {"absolute", Node("Lever", still), 0.01f, {1, 2, 3}, {}},
      {"absolute", Node("Lever", "0 0 -1  0 1 0  1 0 0  0 0 0"), 0.001f, {}, {0, 90, 0}},
      {"absolute", Node("NULL", "1 0 0 0 1 0 0 0 1 100 0 0") + Node("Lever", still), 0.001f, {0, 0.2f, 0.3f}, {}},
      {"", Node("NULL", still) + Node("Absent", "1") + Node("Lever", still), 0.001f, {0.1f, 0.2f, -0.3f}, {}},
      {"relative", Node("Lever", "1 0 0 0 1 0 0 0 -1 10 20 30"), 0.001f, {0.01f, 0.02f, -0.03f}, {180, 0, 0}},
  };
  for (const auto& one : cases) {
    SCOPED_TRACE(one.type + one.nodes);
    Play(File("count='1' type='" + one.type + "'", one.nodes), one.unitScale);
    EXPECT_LT(glm::distance(part->LocalPosition(), one.position), 1e-5);
    EXPECT_LT(engine::AngleBetween(part->LocalRotation(), engine::FromAngles(one.angles)), 0.1);
    // Playing moves parts within the model and must leave the model where it stands.
    EXPECT_EQ(root->Position(), Vec3(5, 1, -3));
  }
}

TEST_F(AnimationFileTest, RefusesWhatCouldNotBePlayed) {
  const std::string good = Node("Lever", "1 0 0 0 1 0 0 0 1 0 0 0"), one = "count='1' type='absolute'";
  // A missing type is refused, although an empty one is valid, and a missing count reads as 0.
  // Frames are numbered from 0, so a node with one frame in a frameset of two fails at frame 1.
  // Eleven numbers instead of twelve, or one that is NaN, fail at frame 0.
  const std::pair<std::string, std::string> cases[] = {
      {File("count='1'", good), "no type"},
      {File("count='2' type=''", good), "counts 2 framesets, and holds 1"},
      {File("type=''", good), "counts 0 framesets"},
      {File(one, good, 0), "has no frames"},
      {File(one, good, 2), "Frame 1 of \"Lever\""},
      {File(one, Node("Lever", "1 0 0 0 1 0 0 0 1 0 0")), "Frame 0 of \"Lever\""},
      {File(one, Node("Lever", "1 0 0 0 1 0 0 0 1 0 0 NaN")), "Frame 0 of \"Lever\""},
  };
  for (const auto& entry : cases)
    EXPECT_THAT([&] { Play(entry.first); },
                testing::ThrowsMessage<engine::DataError>(testing::HasSubstr(entry.second)));
  // A unit scale of 0 would collapse the positions to one point, so it is refused as well.
  EXPECT_THROW(Play(File(one, good), 0), engine::DataError);
}

// Writes the calls it gets into one string, so a single comparison checks their order, number and
// arguments.
struct Listener : engine::Component, IAnimationActionListener {
  void SetActionHandler(IAnimationActionHandler*) override {}
  void PlayAnimation(int id, int command, int frame, bool loop) override {
    sent += fmt::format("{} command {} at {}{};", id, command, frame, loop ? " loop" : "");
  }
  void ChangeAnimation(int id, int definition, int frameset) override {
    sent += fmt::format("{} change {}/{};", id, definition, frameset);
  }
  void RemoveAnimation(int id) override { sent += fmt::format("{} remove;", id); }
  std::string sent;
};

class AnimationsTest : public WholeProgramTest {
 protected:
  void SetUp() override {
    WholeProgramTest::SetUp();
    program.OpenModel("Gear drive in motion");
    driver.WaitUntilShown("AnimationRow > Gear drive in motion");
  }
  static AnimationManager& Manager() { return *AnimationManager::Instance; }
  static AnimationViewModel& Player(int id = -1) { return Manager().Controller(id)->AnimationVM(); }
  static SceneObject& Part(const std::string& name) { return *AssemblyManager::Instance().GetInstance(name); }
  // Registers the open model's root and file again under another id, which gives that id a player
  // of its own.
  void Manage(int id) {
    const auto file = ApplicationManager::Instance().CurrentBaseCADFile();
    Manager().ManageNewAnimationExperience(id, *AssemblyManager::Instance().Root(), file, file->Experiences);
  }
  void WaitUntilStopped() {
    driver.WaitFor(
        "the end", [] { return Player().CurrentPlaybackMode() == Mode::None; }, 10);
  }
};

TEST_F(AnimationsTest, PlaysAt24FramesASecondWithoutCollidersAndStopsAtTheEnd) {
  auto* motor = Part("Motor").GetBelow<engine::MeshCollider>();
  auto* hidden = Part("Base frame").GetBelow<engine::MeshCollider>();
  // A part hidden by the person has its collider off before playing starts. Stopping must bring
  // back the motor's collider but not this one.
  MeshVisibility::Hide(hidden->Owner(), MeshVisibility::Person);
  Player().Play();
  driver.Wait(1);
  EXPECT_NEAR(Player().CurrentFrame(), 24, 1);
  EXPECT_FALSE(motor->IsEnabled());
  Player().FastForward();
  driver.Wait(1);
  // About 24 frames from the first second and 48 from this one, as fast forward runs at double
  // speed.
  EXPECT_NEAR(Player().CurrentFrame(), 72, 3);
  WaitUntilStopped();
  // The frameset has 120 frames, so 119 is the last.
  EXPECT_EQ(Player().CurrentFrame(), 119);
  EXPECT_TRUE(motor->IsEnabled());
  EXPECT_FALSE(hidden->IsEnabled());
  // At the end there is nothing left to fast forward through, so the player stays stopped.
  Player().FastForward();
  EXPECT_EQ(Player().CurrentPlaybackMode(), Mode::None);

  Player().ChangeSelectedAnimationFrameset(1);
  EXPECT_EQ(Player().CurrentFrame(), 0);
  // Each frameset remembers its own frame: the other one starts at 0, and coming back finds 119
  // again.
  Player().ChangeSelectedAnimationFrameset(0);
  EXPECT_EQ(Player().CurrentFrame(), 119);
  // The shaft turns half a degree per frame, so frame 119 gives 59.5.
  EXPECT_NEAR(Part("Output shaft").LocalAngles().z, 59.5, 0.01);

  Player().Play();  // begins again
  EXPECT_EQ(Player().CurrentFrame(), 0);
  EXPECT_EQ(Player().CurrentPlaybackMode(), Mode::Play);
  // Clearing the panels in the middle of playback must give the colliders back too.
  Manager().ClearAnimationPanels();
  driver.RunFrames(2);
  EXPECT_TRUE(motor->IsEnabled());
}

TEST_F(AnimationsTest, ThePresentersCommandsAreShared) {
  auto* listener = engine::World::Get().Create("Channel")->Add<Listener>();
  ApplicationManager::Instance().SetAnimationActionListener(listener);
  SessionState::Instance().Enter("Review");
  // Comes before the presenter role, so it must not be sent.
  Player().SetLoopEnabled(false);  // as a follower
  SessionState::Instance().SetPresenter(true);
  Player().Play();
  // Already playing, so this sends nothing: only one command without "loop" is listed.
  Player().Play();
  Player().SetLoopEnabled(true);
  Player().ChangeSelectedAnimationFrameset(1);
  Manager().RemoveTrackedAnimationExperience(-1);
  // The calls follow each other without a wait, so the frame is 0 throughout. The change of
  // frameset is sent after the commands for the player's state.
  EXPECT_EQ(listener->sent,
            "-1 command 6 at 0;-1 command 6 at 0 loop;-1 command 8 at 0 loop;-1 command 4 at 0 loop;"
            "-1 change 0/1;-1 remove;");
  EXPECT_FALSE(ApplicationManager::Instance().AnimationAvailable());
  SessionState::Instance().Leave();
}

TEST_F(AnimationsTest, AFollowerAppliesCommandsWhenItCanAndIgnoresNumbersOutOfRange) {
  ApplicationManager::Instance().SetIsEverythingLoaded(true);
  program.Play("click \"AnimationRow > Gear drive in motion\"");
  // The person's own controls are now disabled, but commands from the network must still work.
  Manager().SetActiveState(false);
  program.Play("expect disabled Transport/Play");
  Manager().NetworkedCommand(-1, 4, 17, false);
  // 17 frames at half a degree each.
  EXPECT_NEAR(Part("Output shaft").LocalAngles().z, 8.5, 0.01);
  // Valid frames are 0 to 119, so these are the nearest ones outside.
  for (const int frame : {-1, 120}) Manager().NetworkedCommand(-1, 4, frame, false);
  Manager().NetworkedCommand(-1, 99, 17, false);
  // One below and one past the two framesets, tried both as frameset and as definition.
  for (const int index : {-1, 2}) {
    Manager().ChangeAnimation(-1, 0, index);
    Manager().ChangeAnimation(-1, index, 0);
  }
  driver.Wait(0.2f);
  EXPECT_EQ(Player().CurrentFrame(), 17);
  EXPECT_EQ(Player().CurrentFramesetName(), "Gears turning");

  // For a model that comes later: the change first, whichever came first, then only the last command.
  Manager().NetworkedCommand(7, 6, 3, false);
  // Replaces the command before it, so frame 3 must not appear.
  Manager().NetworkedCommand(7, 4, 40, true);
  // Sent last but applied first: a change of frameset starts at frame 0 and would otherwise undo
  // the jump to 40.
  Manager().ChangeAnimation(7, 0, 1);
  Manager().NetworkedCommand(8, 4, 40, false);
  Manage(7);
  driver.WaitFor("the commands", [] { return Player(7).CurrentFrame() == 40; });
  EXPECT_EQ(Player(7).CurrentFramesetName(), "Lifting the cover");
  EXPECT_TRUE(Player(7).LoopEnabled());

  driver.Wait(130);  // the command for 8 is dropped after two minutes
  Manage(8);
  driver.WaitFor("the load", [] { return Player(8).PlaybackReady(); });
  // Gives a command that was wrongly kept time to show itself before the frame is checked.
  driver.Wait(2);
  EXPECT_EQ(Player(8).CurrentFrame(), 0);
}

}  // namespace
}  // namespace brindlow
