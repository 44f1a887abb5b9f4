// The driver's frames, waits and reports. Its hands and expectations have files of their own.
#include "engine/driver/Driver.h"

#include <thread>

#include "engine/core/Clock.h"
#include "engine/core/Log.h"
#include "engine/core/Routine.h"
#include "engine/core/Workers.h"
#include "engine/core/World.h"
#include "engine/driver/DeskUser.h"
#include "engine/driver/View.h"
#include "engine/render/Camera.h"
#include "engine/ui/GlyphAtlas.h"
#include "engine/ui/UserInterface.h"

namespace engine {
namespace {

constexpr double kSecondsForJobs = 120;     // real time that background jobs may add to a time-out
constexpr double kSecondsAtFullSpeed = 10;  // of the program's clock: a longer wait goes on in real time
constexpr double kSecondsForOneJob = 10;    // in lockstep: then frames go on beside a job, which may wait for them
constexpr int kQuietFrames = 10;            // without a job, until the program counts as idle
constexpr auto kPause = std::chrono::microseconds(500);

// The jobs that a frame queues begin after it, so that none is done early by chance.
struct HeldJobs {
  explicit HeldJobs(bool on) { Workers::SetHeld(on); }
  // A destructor does this so that the jobs are let go even when the frame throws.
  ~HeldJobs() { Workers::SetHeld(false); }
};

// Writes one line per object, such as "Lamp  [Light, Sound off]", then its children two spaces
// further in. At depth 0 the children are just counted, as in "… 3 more".
void DescribeBelow(const SceneObject& object, int level, int depth, std::string& text) {
  text += fmt::format("{:{}}{}", "", level * 2, object.Name());
  std::string separator = "  [";
  for (const Component* component : object.Components()) {
    if (component->Class().Name().empty()) continue;
    text += separator + std::string(component->Class().Name()) + (component->IsEnabled() ? "" : " off");
    separator = ", ";
  }
  // The separator has become ", " if at least one component was written, and so tells whether a
  // bracket is open.
  text += separator == ", " ? "]" : "";
  text += object.IsActive() ? "\n" : "  (inactive)\n";
  if (depth == 0 && object.ChildCount() > 0)
    text += fmt::format("{:{}}… {} more\n", "", level * 2 + 2, object.ChildCount());
  if (depth == 0) return;
  for (const SceneObject* child : object.Children()) DescribeBelow(*child, level + 1, depth - 1, text);
}

}  // namespace

Driver::Driver(SimulatedDevice& device, std::function<bool()> runFrame, std::optional<double> fixedStep)
    : device_(device), runFrame_(std::move(runFrame)), fixedStep_(fixedStep) {
  // The setting belongs to TimeSlice as a whole, not to this driver. SetRealTime and SetLockstep
  // therefore pass it on again, and the destructor takes it back.
  TimeSlice::SetCounted(IsInLockstep());
}

Driver::~Driver() {
  TimeSlice::SetCounted(false);
}

void Driver::SetPictures(std::filesystem::path folder, Int2 size) {
  pictures_ = std::move(folder);
  pictureSize_ = size;
}

// Frames --------------------------------------------------------------------------------------------

void Driver::SetRealTime(bool on) {
  isRealTime_ = on;
  TimeSlice::SetCounted(IsInLockstep());
}

void Driver::SetLockstep(bool on) {
  wantsLockstep_ = on;
  TimeSlice::SetCounted(IsInLockstep());
}

void Driver::Frame() {
  // The frame in which the program ends still completes normally; the next one throws.
  if (hasEnded_) throw ProgramEnded("the program has ended");
  // Both values are read before Pace, which may wait until the jobs are done. Read later, a frame
  // that followed such a wait could pass for a quiet one, and Await would count it against the
  // time-out.
  const bool hadJobs = Workers::HasJobs();
  const uint64_t slicesBefore = TimeSlice::SpentCount();
  Pace();
  TurnHands();
  meter_.BeginFrame();
  {
    // The inner block lets the held jobs go before the meter ends the frame and wasBusy_ is worked
    // out.
    const HeldJobs held(IsInLockstep());
    if (!runFrame_()) hasEnded_ = true;
  }
  meter_.EndFrame(World::Get().PhaseTimes());
  wasBusy_ = hadJobs || Workers::HasJobs() || TimeSlice::SpentCount() != slicesBefore;
}

// The program's own clock runs as fast as it can, but not ahead of real time while jobs run: else a message would
// time out, or a retry begin, only because the machine is slow.
void Driver::Pace() {
  // Comes before the loop below, which then slows the frames just for jobs that are still running,
  // or in real time. With a step of 0.02 s and 0.005 s gone since the last frame, that loop sleeps
  // for about 0.015 s more.
  if (IsInLockstep()) AwaitJobs();
  while (fixedStep_ && sinceFrame_.Seconds() < *fixedStep_ && (isRealTime_ || Workers::HasJobs()))
    std::this_thread::sleep_for(kPause);
  sinceFrame_.Restart();
}

void Driver::AwaitJobs() {
  // After a wait that ran out, the following frames skip it for as long as each finds a job
  // running. So one long job costs 10 s and one warning, not 10 s per frame. The first frame that
  // finds no job brings the full wait back.
  if (!std::exchange(isJobOverdue_, false)) {
    const Stopwatch waited;
    while (Workers::HasJobs() && waited.Seconds() < kSecondsForOneJob) std::this_thread::sleep_for(kPause);
    if (Workers::HasJobs()) Log::Warning("[Driver] A job outlasts the wait for it: frames go on beside it");
  }
  isJobOverdue_ = Workers::HasJobs();
}

void Driver::RunFrames(int count) {
  for (int i = 0; i < count; i++) Frame();
}

void Driver::Wait(float seconds) {
  const double end = Clock::Now() + seconds;
  // Runs at least one frame, even for 0 seconds.
  do Frame();
  while (Clock::Now() < end);
}

// Gives up when `seconds` have passed without background jobs or sliced work, both on the program's clock and on the
// real one.
bool Driver::Await(const std::function<bool()>& condition, float seconds) {
  // Bounds the whole wait, busy frames included: with 5 seconds it gives up after 125 s of real
  // time, even if jobs never stop.
  const Stopwatch whole;
  double ownSeconds = 0, realSeconds = 0;
  while (!condition()) {
    // The smaller sum counts, so both clocks must have passed the limit. If frames of 0.02 s take
    // 0.001 s each, the program's clock passes 5 s after some 250 frames, but just 0.25 s were
    // real and the wait goes on. The condition is tried before this, so one that already holds
    // needs no frame.
    if (std::min(ownSeconds, realSeconds) > seconds || whole.Seconds() > seconds + kSecondsForJobs) return false;
    // Started before the sleep, so that the sleep counts as real time too.
    const Stopwatch frame;
    if (fixedStep_ && ownSeconds > kSecondsAtFullSpeed)
      std::this_thread::sleep_for(std::chrono::duration<double>(*fixedStep_));
    Frame();
    // A busy frame adds to neither sum.
    if (wasBusy_) continue;
    ownSeconds += Clock::RealStep();
    realSeconds += frame.Seconds();
  }
  return true;
}

void Driver::WaitFor(std::string_view what, const std::function<bool()>& condition, float seconds) {
  if (!Await(condition, seconds)) Fail(fmt::format("waited {:g} s for {}", seconds, what));
}

void Driver::WaitUntilIdle() {
  int quietFrames = 0;
  WaitFor("the background jobs to end", [&] {
    // The first call judges the frame before this wait. If that was quiet, ten more quiet frames
    // are enough; a busy one starts the count again.
    quietFrames = wasBusy_ ? 0 : quietFrames + 1;
    return quietFrames > kQuietFrames;
  });
}

bool Driver::IsShown(std::string_view target) const {
  return View::Find(target) != nullptr;
}

void Driver::WaitUntilShown(std::string_view target, float seconds) {
  WaitFor(
      fmt::format("\"{}\" to show", target), [&] { return IsShown(target); }, seconds);
}

void Driver::WaitUntilGone(std::string_view target, float seconds) {
  WaitFor(
      fmt::format("\"{}\" to go", target), [&] { return !IsShown(target); }, seconds);
}

// The reference comes from the last search. Frames that run afterwards may destroy the object, so
// keep a Ref across them, as ExpectNear does.
SceneObject& Driver::Require(std::string_view target) {
  SceneObject* found = nullptr;
  if (!Await([&] { return (found = View::Find(target)) != nullptr; }, kTimeout))
    Fail(fmt::format("there is no \"{}\"", target));
  return *found;
}

// Reporting -------------------------------------------------------------------------------------------

void Driver::CheckLog() {
  const std::vector<std::string> errors = log_.TakeUnannounced();
  if (!errors.empty())
    Fail(fmt::format("the program logged an error that was not announced: {}", fmt::join(errors, "\n")));
}

std::filesystem::path Driver::TakePicture(std::string_view name) {
  if (pictures_.empty()) return {};
  Camera* camera = Camera::Main();
  // Throws directly, not through Fail, because Fail itself takes a picture and would come back
  // here.
  if (!camera) throw DriverFailure("there is no camera to take a picture with");
  const std::filesystem::path file = pictures_ / (std::string(name) + ".png");
  std::error_code error;
  // A name such as "menu/open" gets its folder here. An error isn't thrown: it shows when the file
  // can't be saved.
  std::filesystem::create_directories(file.parent_path(), error);
  UserInterface& interface = UserInterface::Get();
  interface.Refresh();  // asks for the glyphs that are missing
  GlyphAtlas::Get().Finish();
  // The second pass can use the glyphs that the atlas has just finished. Without it the picture
  // could lack them.
  interface.Refresh();
  if (!camera->TakePicture(pictureSize_).SavePng(file))
    throw DriverFailure(fmt::format("{} can't be written", file.string()));
  Log::Info("[Driver] Picture: {}", std::filesystem::absolute(file).string());
  return file;
}

void Driver::Fail(std::string_view reason) {
  // The screen is described first, before taking the picture refreshes the interface.
  std::string text = fmt::format("{}\nOn screen:\n{}", reason, DescribeScreen());
  try {
    if (!pictures_.empty())
      text += fmt::format("Picture: {}", std::filesystem::absolute(TakePicture("failure")).string());
  } catch (const DriverFailure& failure) {
    text += fmt::format("No picture: {}", failure.what());
  }
  throw DriverFailure(text);
}

std::string Driver::DescribeScreen() const {
  return View::Describe();
}

std::string Driver::DescribeTree(std::string_view target, int depth) {
  std::string text;
  if (!target.empty()) {
    // Waits for the target like any command, so this may run frames. Without a target the scenes
    // are listed as they stand, with their roots one level in.
    DescribeBelow(Require(target), 0, depth, text);
    return text;
  }
  for (const Scene* scene : World::Get().Scenes()) {
    text += fmt::format("Scene {}\n", scene->Name());
    for (const SceneObject* root : scene->Roots()) DescribeBelow(*root, 1, depth, text);
  }
  return text;
}

std::string Driver::DescribePose(std::string_view target) {
  const SceneObject& object = Require(target);
  return fmt::format("{}: position {}, angles {}, scale {}, centre {}\n", View::PathOf(object),
                     View::Written(object.Position()), View::Written(object.Angles()),
                     View::Written(object.WorldScale()), View::Written(View::CentreOf(object)));
}

}  // namespace engine
