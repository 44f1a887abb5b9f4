/*
 * Tests how the engine handles a headset, by setting the state of a simulated run-time, running
 * frames and comparing what the devices report with what the run-time was given. Open keeps one
 * connection per test and puts a new device on it; RunFrames then takes that device through
 * update, distribution and pictures in this order. What the log says beyond information gathers in
 * complaints. TearDown wants that list empty, so a test that provokes a message must take it out
 * itself. Positions change the sign of z on their way: the run-time has -z ahead, the engine +z.
 */
#include "engine/devices/HeadsetConnection.h"

#include <EGL/egl.h>
#include <gmock/gmock.h>

#include "engine/core/Log.h"
#include "engine/devices/Devices.h"
#include "engine/render/GraphicsContext.h"
#include "HeadsetRuntime.h"

using namespace engine;
using testing::ElementsAre;
using testing::IsEmpty;
using Presence = XrDevice::Presence;
using Input = Devices::Input;

namespace {

// The validation layer knows GLX contexts but no EGL ones: to it, and to the test run-time, this is one.
class DisguisedContext : public GraphicsContext {
 public:
  explicit DisguisedContext(std::unique_ptr<GraphicsContext> context) : context_(std::move(context)) {}
  bool HasWindow() const override { return context_->HasWindow(); }
  void ShowFrame() override { context_->ShowFrame(); }
  void SetWaitForScreen(bool on) override { context_->SetWaitForScreen(on); }
  void MakeCurrent() const override { context_->MakeCurrent(); }
  const Card& GraphicsCard() const override { return context_->GraphicsCard(); }
  // Changes the kind in a copy and leaves the wrapped context's handles as they are.
  Handles NativeHandles() const override {
    Handles handles = context_->NativeHandles();
    handles.kind = Handles::Kind::Glx;
    return handles;
  }

 private:
  std::unique_ptr<GraphicsContext> context_;
};

// Runs the program's own OpenXR code, through the loader and its validation layer, against a run-time
// that does what the test says.
class HeadsetTest : public testing::Test {
 protected:
  // The variables are set before a connection exists, because the loader reads them when an OpenXR
  // instance is made. The listener comes before the graphics context, so that complaints about
  // creating it are caught too.
  void SetUp() override {
    setenv("XR_ENABLE_API_LAYERS", "XR_APILAYER_LUNARG_core_validation", 1);
    setenv("XR_CORE_VALIDATION_EXPORT_TYPE", "text", 1);  // a finding also fails the call
    listener = Log::AddListener([this](LogLevel level, std::string_view text) {
      if (level != LogLevel::Information) complaints.emplace_back(text);
    });
    std::string fault;
    graphics = GraphicsContext::CreateOffscreen(fault);
    ASSERT_TRUE(graphics) << fault;
    graphics = std::make_unique<DisguisedContext>(std::move(graphics));
  }

  // Takes things down in the reverse order of their making: the device came from the connection,
  // and the connection was given the graphics context by reference. The checks come last, so that
  // faults and messages from closing count as well.
  void TearDown() override {
    devices.reset();
    connection.reset();
    graphics.reset();
    Log::RemoveListener(listener);
    EXPECT_THAT(runtime->TakeFaults(), IsEmpty());
    EXPECT_THAT(complaints, IsEmpty());
  }

  // Throws the reason when there is no device, which ends the test at once instead of letting it
  // go on with a null pointer. The ten frames give the session time to start; tests expect
  // Presence::Focused right after this.
  void Open() {
    std::string reason;
    if (!connection) connection = std::make_unique<HeadsetConnection>(*graphics);
    auto device = connection->Open(reason);
    if (!device) throw std::runtime_error(reason);
    devices = std::make_unique<Devices>(std::move(device));
    RunFrames(10);
  }

  void RunFrames(int count) {
    for (int i = 0; i < count; i++) {
      devices->Current().Update();
      devices->Distribute();
      // Holds the views of the latest frame only. They are empty when the device wants no picture,
      // for instance while the headset is off.
      eyes = devices->Current().BeginPictures().eyes;
      devices->Current().EndPictures();
    }
  }

  Presence GetPresence() { return devices->Current().GetPresence(); }

  // Declared first, so it is made before anything that needs XR_RUNTIME_JSON and destroyed after
  // everything that may still call into the library.
  HeadsetRuntime runtime;
  std::unique_ptr<GraphicsContext> graphics;
  std::unique_ptr<HeadsetConnection> connection;
  std::unique_ptr<Devices> devices;
  std::vector<EyeView> eyes;
  std::vector<std::string> complaints;

 private:
  uint64_t listener = 0;
};

void ExpectNear(Vec3 is, Vec3 expected) {
  EXPECT_LT(glm::length(is - expected), 1e-4f) << is.x << " " << is.y << " " << is.z;
}

TEST_F(HeadsetTest, ShowsPicturesWhereTheHeadIs) {
  // Half a turn to the left, looking down the room's side.
  runtime->SetHead({{0, std::sqrt(0.5f), 0, std::sqrt(0.5f)}, {1, 1.8f, -2}});
  Open();
  EXPECT_EQ(GetPresence(), Presence::Focused);
  EXPECT_EQ(devices->Current().HeadsetName(), "Test headset");
  const Pose& head = devices->Current().Head().pose;
  // The z of -2 that the run-time was given comes out as 2.
  ExpectNear(head.position, {1, 1.8f, 2});
  ExpectNear(head.rotation * kForward, -kRight);
  ASSERT_EQ(eyes.size(), 2u);
  // The head looks along -x, so its left is -z, and the left eye sits 0.032 that way from the
  // middle of the head.
  ExpectNear(eyes[0].pose.position, {1, 1.8f, 2 - 0.032f});
  EXPECT_LT(eyes[0].left, -eyes[0].right) << "the left eye sees further to the left";
  EXPECT_GT(eyes[0].top, 0);
  EXPECT_EQ(runtime->LastFrame().layers, 1);
}

TEST_F(HeadsetTest, PassesOnButtonsAndVibrations) {
  Open();
  EXPECT_THAT(devices->Current().ControllerName(Hand::Left), testing::HasSubstr("Oculus Touch"));
  testruntime::Controller& right = runtime->Hand(1);
  right.aim.position = {0.3f, 1, -0.5f};
  right.trigger = 1;
  right.thumbstickY = -1;
  right.upperButton = true;
  // Not quite closed, yet the table below expects it to count as a pressed grip.
  runtime->Hand(0).squeeze = 0.95f;
  RunFrames(1);
  struct Expected {
    Hand hand;
    Input input;
    bool isPressed;
  };
  // Rows with false make sure that nothing crosses over: the right trigger must not press the left
  // one, nor the upper button act as RotateButton. ThumbstickTouch is expected although the test
  // only tilts the stick and never sets the touch itself.
  for (const Expected& each : {Expected{Hand::Right, Input::Trigger, true},
                               {Hand::Left, Input::Trigger, false},
                               {Hand::Left, Input::Grip, true},
                               {Hand::Right, Input::Grip, false},
                               {Hand::Right, Input::MenuButton, true},
                               {Hand::Right, Input::RotateButton, false},
                               {Hand::Right, Input::ThumbstickTouch, true}})
    EXPECT_EQ(devices->Action(each.hand, each.input).IsPressed(), each.isPressed)
        << devices->Action(each.hand, each.input).Name();
  EXPECT_EQ(devices->Action(Hand::Right, Input::Thumbstick).Stick(), Vec2(0, -1));
  ExpectNear(devices->Action(Hand::Right, Input::AimPosition).Position(), {0.3f, 1, 0.5f});

  devices->Current().Vibrate(Hand::Left, 0.5f, 0.1f, 0);
  auto pulses = runtime->TakePulses();
  ASSERT_EQ(pulses.size(), 1u);
  EXPECT_EQ(pulses[0].hand, 0);
  EXPECT_EQ(pulses[0].amplitude, 0.5f);
  // The float 0.1f is not exactly 0.1, and OpenXR counts durations in whole nanoseconds, hence the
  // tolerance.
  EXPECT_NEAR(pulses[0].seconds, 0.1, 1e-6);
}

TEST_F(HeadsetTest, ARefusedVibrationTakesNothingElse) {
  Open();
  runtime->RefuseVibrations();
  devices->Current().Vibrate(Hand::Left, 0.5f, 0.1f, 0);
  // Read after the refused call, so the three frames counted below show that the session still
  // delivers pictures.
  const int frames = runtime->LastFrame().count;
  RunFrames(3);
  EXPECT_EQ(GetPresence(), Presence::Focused);
  EXPECT_EQ(runtime->LastFrame().count, frames + 3);
  // The exchange checks the one expected message and empties the list, which TearDown would
  // otherwise report.
  EXPECT_THAT(std::exchange(complaints, {}), ElementsAre(testing::HasSubstr("xrApplyHapticFeedback")));
}

// A hand out of sight loses its position but still has its buttons, so the trigger stays pressed.
// Only the lost connection releases it. When the controller returns with the trigger still down,
// one frame is enough to press it again, unlike after the system menu.
TEST_F(HeadsetTest, AControllerOutOfSightStaysHeldUntilItIsLost) {
  Open();
  InputAction& trigger = devices->Action(Hand::Right, Input::Trigger);
  runtime->Hand(1).trigger = 1;
  runtime->Hand(1).isSeen = false;
  RunFrames(1);
  EXPECT_TRUE(trigger.IsPressed());
  runtime->Hand(1).isConnected = false;
  RunFrames(1);
  EXPECT_FALSE(trigger.IsPressed());
  EXPECT_FALSE(devices->Action(Hand::Right, Input::IsTracked).IsPressed());
  runtime->Hand(1).isConnected = true;
  RunFrames(1);
  EXPECT_TRUE(trigger.IsPressed());
}

TEST_F(HeadsetTest, ReleasesWhatWasHeldWhileTheSystemMenuIsOpen) {
  Open();
  runtime->Hand(0).trigger = 1;
  RunFrames(1);
  EXPECT_TRUE(devices->Action(Hand::Left, Input::Trigger).IsPressed());
  runtime->SetSystemMenu(true);
  RunFrames(2);
  EXPECT_EQ(GetPresence(), Presence::Visible);
  EXPECT_FALSE(devices->Action(Hand::Left, Input::Trigger).IsPressed());
  EXPECT_EQ(eyes.size(), 2u) << "the picture goes on behind the menu";
  runtime->SetSystemMenu(false);
  // In the first round the trigger is still down from before the menu, and that must not count as
  // a press. The round ends with one frame released and the trigger pulled again, so the second
  // round expects it pressed.
  for (const bool isPressed : {false, true}) {
    RunFrames(2);
    EXPECT_EQ(devices->Action(Hand::Left, Input::Trigger).IsPressed(), isPressed) << "pressed anew";
    runtime->Hand(0).trigger = 0;
    RunFrames(1);
    runtime->Hand(0).trigger = 1;
  }
}

TEST_F(HeadsetTest, RestsWhileTheHeadsetIsOff) {
  Open();
  runtime->SetWorn(false);
  RunFrames(5);
  EXPECT_EQ(GetPresence(), Presence::Absent);
  EXPECT_THAT(eyes, IsEmpty());
  // Taken once the headset is at rest. The same number three frames later means that no frame was
  // handed in meanwhile.
  const int frames = runtime->LastFrame().count;
  RunFrames(3);
  EXPECT_EQ(runtime->LastFrame().count, frames);
  runtime->SetWorn(true);
  RunFrames(5);
  EXPECT_EQ(GetPresence(), Presence::Focused);
  EXPECT_EQ(eyes.size(), 2u);
}

TEST_F(HeadsetTest, TellsWhenTheSessionIsOver) {
  using End = void (testruntime::Control::*)();
  // Both ways to end must lead to Presence::Lost. The connection outlives the first round, so the
  // second also shows that a new session can be opened on it after one has ended.
  for (End end : {&testruntime::Control::EndSession, &testruntime::Control::LoseSession}) {
    runtime->SetConnected(true);
    Open();
    (runtime.Get().*end)();
    RunFrames(6);
    EXPECT_EQ(GetPresence(), Presence::Lost);
    devices.reset();
  }
}

TEST_F(HeadsetTest, ATrackpadPushesOnlyWhileItIsPressed) {
  runtime->SetControllers(testruntime::ControllerKind::Wand);
  Open();
  testruntime::Controller& hand = runtime->Hand(1);
  hand.thumbstickY = 1;
  hand.thumbstickTouch = true;
  RunFrames(1);
  // A reference, not a copy: the check after the click relies on the next frame changing the state
  // in place.
  const ControllerState& state = devices->Current().Controller(Hand::Right);
  EXPECT_EQ(state.thumbInput, ThumbInput::Trackpad);
  EXPECT_TRUE(state.thumbstickTouch);
  // The finger rests at the upper edge, y being 1, but without a click the pad gives no direction.
  EXPECT_EQ(state.thumbstick, Vec2(0));
  hand.thumbstickClick = true;
  RunFrames(1);
  EXPECT_EQ(state.thumbstick, Vec2(0, 1));
}

TEST_F(HeadsetTest, WhenEventsWereLostItAsksForTheState) {
  Open();
  // Each change starts from the state the one before it left, so their order matters: menu open,
  // menu closed, headset off, headset on.
  const std::pair<std::function<void()>, Presence> changes[] = {
      {[&] { runtime->SetSystemMenu(true); }, Presence::Visible},
      {[&] { runtime->SetSystemMenu(false); }, Presence::Focused},
      {[&] { runtime->SetWorn(false); }, Presence::Absent},
      {[&] { runtime->SetWorn(true); }, Presence::Focused}};
  for (const auto& [change, presence] : changes) {
    change();
    // Called after the change and before the next frame, so the device can't learn of the change
    // from the event queue.
    runtime->LoseEvents();
    RunFrames(6);
    EXPECT_EQ(GetPresence(), presence);
  }
}

TEST_F(HeadsetTest, WithoutADirectionTheLastPictureGoesOn) {
  Open();
  // Kept from before the head moves to x = 5. With the direction unknown, the engine gets no eyes
  // to draw for, while the run-time must still receive a layer, placed where the last picture was.
  const auto shown = runtime->LastFrame().eyes;
  runtime->SetHead({{0, 0, 0, 1}, {5, 1, 0}});
  runtime->SetHeadKnown(false);
  RunFrames(3);
  EXPECT_THAT(eyes, IsEmpty());
  EXPECT_EQ(runtime->LastFrame().layers, 1);
  EXPECT_EQ(runtime->LastFrame().eyes[0].position, shown[0].position);
}

TEST_F(HeadsetTest, AFloorThatIsNeverFoundIsAssumedBelowTheEyes) {
  runtime->SetHead({{0, 0, 0, 1}, {0, 1.65f, 0}});
  runtime->SetStageKnown(false);
  Open();
  EXPECT_THAT(eyes, IsEmpty());
  // Open's ten frames are too few to give up on the floor, as the empty eyes above show; after 300
  // more the engine must have settled for an assumed one. It says so once in the log, and the test
  // takes that message out.
  RunFrames(300);
  EXPECT_EQ(eyes.size(), 2u);
  ExpectNear(devices->Current().Head().pose.position, {0, 1.65f, 0});
  EXPECT_THAT(std::exchange(complaints, {}), ElementsAre(testing::HasSubstr("floor")));
}

TEST_F(HeadsetTest, AFloorThatIsFoundSoonAfterTheHeadsetIsPutOnStays) {
  Open();
  runtime->SetWorn(false);
  RunFrames(5);
  runtime->SetStageKnown(false);
  runtime->SetWorn(true);
  // Long enough to see that no picture comes without a floor, but too short for the engine to
  // assume one. Once the stage is known, a single frame must bring both eyes back.
  RunFrames(30);
  EXPECT_THAT(eyes, IsEmpty());
  runtime->SetStageKnown(true);
  RunFrames(1);
  EXPECT_EQ(eyes.size(), 2u);
}

// Goes through the calls one by one instead of using RunFrames, so a failure tells after which of
// them the context was not current. The second round repeats this with a new session on the same
// connection, and closing a session must leave the context current too.
TEST_F(HeadsetTest, MakesItsContextCurrentAgain) {
  runtime->DropContext(true);
  for (int session = 0; session < 2; session++) {
    Open();
    for (int frame = 0; frame < 3; frame++) {
      devices->Current().Update();
      EXPECT_TRUE(eglGetCurrentContext());
      devices->Current().BeginPictures();
      EXPECT_TRUE(eglGetCurrentContext());
      devices->Current().EndPictures();
      EXPECT_TRUE(eglGetCurrentContext());
    }
    devices.reset();
    EXPECT_TRUE(eglGetCurrentContext());
  }
}

TEST_F(HeadsetTest, SurvivesAFrameThatNobodyDraws) {
  Open();
  // Updates without BeginPictures and EndPictures; the whole frame after them must still give both
  // eyes.
  for (int i = 0; i < 3; i++) devices->Current().Update();
  RunFrames(1);
  EXPECT_EQ(eyes.size(), 2u);
}

TEST_F(HeadsetTest, ShowsTheSurroundings) {
  Open();
  ASSERT_TRUE(devices->Current().HasPassthrough());
  for (bool on : {true, false}) {
    devices->Current().SetPassthrough(on);
    RunFrames(1);
    EXPECT_EQ(runtime->LastFrame().isTransparent, on);
  }
}

TEST_F(HeadsetTest, FindsThePlanesOfTheRoomAndFollowsTheirChanges) {
  using Kind = testruntime::Plane::Kind;
  // Sine and cosine of 45 degrees, so the table's rotation is a quarter turn about x, which makes
  // the upright plane lie flat.
  const float half = std::sqrt(0.5f);
  runtime->Room() = {{Kind::Wall, {.position = {0, 1, -3}}, 4, 2}, {Kind::Table, {{-half, 0, 0, half}, {1, 0.7f, 0}}}};
  Open();
  XrDevice& device = devices->Current();
  device.SetPlaneDetection(true);
  RunFrames(6);
  ASSERT_EQ(device.Planes().size(), 2u);
  // Copies, because the list changes later and the wall is compared with its first state at the
  // end.
  const RoomPlane wall = device.Planes()[0], table = device.Planes()[1];
  EXPECT_EQ(wall.position, Vec3(0, 1, 3));
  EXPECT_EQ(wall.size, Vec2(4, 2));
  EXPECT_EQ(wall.classifications, FlagOf(PlaneClassification::Wall));
  EXPECT_EQ(table.classifications, FlagOf(PlaneClassification::Table));
  // A plane faces along its -kForward, and for a table top that is up.
  EXPECT_NEAR((table.rotation * -kForward).y, 1, 1e-4f) << "it faces up";

  // Moves the origin by 1 away from the wall: from z = 1 to -3 is 4, where it was 3 before. The
  // opposite correction below restores the old origin, so that the wall equals its copy again.
  runtime->CorrectStage({.position = {0, 0, 1}}, true);
  RunFrames(10);
  EXPECT_EQ(device.Planes()[0].position, Vec3(0, 1, 4)) << "seen from the new origin";
  runtime->CorrectStage({.position = {0, 0, -1}}, true);

  runtime->Room().pop_back();
  // Updates alone must be enough to notice that the table is gone.
  for (int frame = 0; frame < 300; ++frame) device.Update();
  EXPECT_THAT(std::vector(device.Planes().begin(), device.Planes().end()), ElementsAre(wall));
}

TEST_F(HeadsetTest, SharesAContextWithoutADisplay) {
  // The validation layer doesn't know EGL contexts, so it has to stay off when the context goes in
  // undisguised. The next test's SetUp turns it on again.
  unsetenv("XR_ENABLE_API_LAYERS");
  std::string fault;
  graphics.reset();
  graphics = GraphicsContext::CreateOffscreen(fault);
  Open();
  EXPECT_EQ(eyes.size(), 2u);
}

TEST_F(HeadsetTest, SaysWhyThereIsNone) {
  std::string reason;
  runtime->SetConnected(false);
  // Uses connections of its own rather than Open, which would throw. The first reason is the
  // run-time's own; the second comes about when the loader finds no run-time at the changed path.
  // The destructor of runtime clears that path.
  EXPECT_FALSE(HeadsetConnection(*graphics).Open(reason));
  EXPECT_EQ(reason, "Test runtime finds no headset");
  setenv("XR_RUNTIME_JSON", "/nowhere.json", 1);
  EXPECT_FALSE(HeadsetConnection(*graphics).Open(reason));
  EXPECT_THAT(reason, testing::HasSubstr("run-time"));
}

}  // namespace
