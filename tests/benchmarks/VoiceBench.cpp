// Voice chat through a session server, with the speakers in a process of their own. Both ends run 90 frames a second,
// on silent sound devices.
#include <SDL2/SDL_log.h>
#include <sys/mman.h>
#include <sys/prctl.h>

#include <fstream>
#include <set>

#include "../support/SessionServerProcess.h"
#include "../support/SimulatedClient.h"
#include "Bench.h"
#include "engine/core/Log.h"
#include "engine/sound/Microphone.h"
#include "engine/voice/VoiceComms.h"

using namespace brindlow;
using namespace engine;

namespace {

constexpr double kFrameSeconds = 1.0 / 90;

double Now() {
  return std::chrono::duration<double>(std::chrono::steady_clock::now().time_since_epoch()).count();
}

// Seconds in which this thread was ready to run, but others had the cores.
double SecondsWithoutCore() {
  double running = 0, waiting = 0;
  std::ifstream("/proc/thread-self/schedstat") >> running >> waiting;
  return waiting / 1e9;
}

// Gives the mean milliseconds of a frame.
double RunFrames(World& world, double seconds) {
  const int frames = static_cast<int>(seconds / kFrameSeconds);
  double sum = 0;
  for (int i = 0; i < frames; ++i) {
    const double begin = Now(), before = begin - SecondsWithoutCore();
    world.RunFrame(kFrameSeconds);
    sum += Now() - SecondsWithoutCore() - before;
    std::this_thread::sleep_for(std::chrono::duration<double>(begin + kFrameSeconds - Now()));
  }
  return 1000 * sum / frames;
}

SimulatedClient& Join(World& world, uint16_t port) {
  SimulatedClient& client = SimulatedClient::Create("User");
  client.Network().StartClient("127.0.0.1", port);
  for (const Stopwatch waited; !client.HasJoined(); RunFrames(world, 0.05))
    if (waited.Seconds() > 30) throw std::runtime_error("the session server doesn't answer");
  return client;
}

void AddVoice(SimulatedClient& client) {
  client.Owner().Add<VoiceComms>();
}

std::vector<float> Speech() {
  return SoundData::Load(SOURCE_FOLDER "/assets/tours/sounds/question.ogg").samples;
}

// A handler for blocks of sound, which tells when a loud sample follows half a second of quiet. `offset`: the seconds
// from the call to the block's first sample, in blocks.
auto OnsetFinder(int channels, double offset, std::function<void(double)> found) {
  return [=, quiet = 0](std::span<const float> samples) mutable {
    const double length = static_cast<double>(samples.size()), rate = channels * Sound::kRate;
    for (size_t i = 0; i < samples.size(); ++i, ++quiet)
      if (std::abs(samples[i]) > 0.05f && std::exchange(quiet, 0) > rate / 2)
        found(Now() + (offset * length + static_cast<double>(i)) / rate);
  };
}

// A handler that holds a device's thread to the sample rate.
auto Pacer(int channels) {
  return [channels, due = 0.0](std::span<const float> samples) mutable {
    due = (due > 0 ? due : Now()) + static_cast<double>(samples.size()) / (channels * Sound::kRate);
    std::this_thread::sleep_for(std::chrono::duration<double>(due - Now()));
  };
}

// SDL's dummy devices sleep a fixed time after each block, so a microphone, whose blocks take longer to process, falls
// behind a loudspeaker. Real ones keep time, and so do these.
// `played` is told of a block when the loudspeaker asks for it.
Microphone& UsePunctualDevices(const std::function<void(std::span<const float>)>& played = [](auto) {}) {
  SDL_LogSetOutputFunction(nullptr, nullptr);  // the driver announces itself
  setenv("SDL_AUDIODRIVER", "disk", 1);
  setenv("SDL_DISKAUDIOFILE", "/dev/null", 1);
  setenv("SDL_DISKAUDIOFILEIN", "/dev/zero", 1);
  setenv("SDL_DISKAUDIODELAY", "0", 1);
  Sound::Played().Add(played);
  Sound::Played().Add(Pacer(2));
  static const auto microphone = Microphone::Open();
  if (!microphone) throw std::runtime_error("no microphone");
  microphone->Heard.Add(Pacer(1));
  return *microphone;
}

class Speakers {
 public:
  explicit Speakers(const std::function<void(World&)>& prepare) {
    setenv("SDL_AUDIODRIVER", "dummy", 1);
    Log::SetConsole(false);
    process_ = fork();
    if (process_ < 0) throw std::runtime_error("no process for the speakers");
    if (process_ > 0) return;
    prctl(PR_SET_PDEATHSIG, SIGKILL);
    World world;
    prepare(world);
    RunFrames(world, 120);
    _exit(1);
  }
  ~Speakers() {
    kill(process_, SIGKILL);
    waitpid(process_, nullptr, 0);
  }

 private:
  pid_t process_;
};

}  // namespace

FIGURES(VoiceDelay, {"voice.delay", "ms", 150}) {
  void* shared = mmap(nullptr, sizeof(double), PROT_READ | PROT_WRITE, MAP_SHARED | MAP_ANONYMOUS, -1, 0);
  auto* spokenAt = new (shared) std::atomic<double>(0);
  const SessionServerProcess server;
  const Speakers speaker([&](World& world) {
    std::vector<float> word = Speech();
    word.resize(Sound::kRate * 7 / 10);
    word.resize(Sound::kRate * 3 / 2);
    Microphone::Simulate(word);
    UsePunctualDevices().Heard.Add(OnsetFinder(1, -1, [=](double time) { *spokenAt = time; }));
    AddVoice(Join(world, server.Port()));
  });

  static std::mutex mutex;
  static std::vector<double> delays;
  UsePunctualDevices(OnsetFinder(2, 1, [=](double time) {
    const std::lock_guard lock(mutex);
    delays.push_back(1000 * (time - *spokenAt));
  }));
  World world;
  AddVoice(Join(world, server.Port()));
  RunFrames(world, 2);
  std::unique_lock lock(mutex);
  delays.clear();  // the first word may have been joined in its middle
  lock.unlock();
  RunFrames(world, 14);
  world.Quit();
  lock.lock();
  if (delays.size() < 5) throw std::runtime_error("too few words came through");
  std::ranges::sort(delays);
  bench::Report("voice.delay", delays[delays.size() / 2]);
}

FIGURES(VoiceFrame, {"voice.frame", "ms", 0.2}) {
  constexpr size_t kSpeakers = 10;
  const SessionServerProcess server;
  const Speakers speakers([&](World& world) {
    std::vector<SimulatedClient*> clients;
    while (clients.size() < kSpeakers) clients.push_back(&Join(world, server.Port()));
    Microphone::Simulate(Speech());
    for (SimulatedClient* client : clients) AddVoice(*client);
  });

  World world;
  const double alone = RunFrames(world, 1);
  SimulatedClient& listener = Join(world, server.Port());
  AddVoice(listener);
  std::set<ClientId> heard;
  listener.Network().UnreliableReceived.Add(&listener,
                                            [&](ClientId id, std::span<const uint8_t>) { heard.insert(id); });
  RunFrames(world, 5);
  if (heard.size() < kSpeakers) throw std::runtime_error("not everybody speaks");
  bench::Report("voice.frame", RunFrames(world, 5) - alone);
  world.Quit();
}
