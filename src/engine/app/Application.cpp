#include "engine/app/Application.h"

#include <csignal>

#include "engine/app/DesktopHelp.h"
#include "engine/app/Window.h"
#include "engine/core/Log.h"
#include "engine/core/Workers.h"
#include "engine/devices/DesktopDevice.h"
#include "engine/devices/Devices.h"
#include "engine/devices/Headset.h"
#include "engine/devices/Keyboard.h"
#include "engine/devices/PoseFollower.h"
#include "engine/driver/Driver.h"
#include "engine/driver/Script.h"
#include "engine/physics/Physics.h"
#include "engine/render/Camera.h"
#include "engine/render/Renderer.h"
#include "engine/ui/UiInput.h"
#include "engine/ui/UserInterface.h"

namespace engine {
namespace {

constexpr float kReach = 100;          // metres, of the mouse
constexpr double kLongestStep = 0.25;  // seconds of game time for one frame, however long it took
constexpr double kSecondsBetweenLooks = 2;
constexpr double kStepOfScripts = 1.0 / 60;

Application* running = nullptr;
volatile std::sig_atomic_t wasInterrupted = 0;

void OnInterrupt(int) {
  wasInterrupted = 1;
}

// Of the keys that text fields know; the others steer the program.
std::optional<Key> FieldKey(std::string_view name) {
  if (name == "Return" || name == "Keypad Enter") return Key::Enter;
  return ParseEnum<Key>(name);
}

// The distance of the nearest panel or part that the mouse points at.
float MeasureSight(const Ray& ray) {
  const Pose eye = XrOrigin::ToWorld({ray.origin, kNoRotation});
  const Ray sight{eye.position, eye.rotation * ray.direction};
  if (const PointerHit hit = UiInput::Get().Cast({.ray = sight, .reach = kReach})) return hit.distance;
  const std::optional<RayHit> part = Physics::CastRay(sight, kReach);
  return part ? part->distance : std::numeric_limits<float>::infinity();
}

}  // namespace

// Start and end -------------------------------------------------------------------------------------

std::unique_ptr<Application> Application::Start(ApplicationOptions options, std::string& fault) {
  assert(!running && "one application at a time");
  std::unique_ptr<Application> application(new Application);
  running = application.get();
  application->options_ = std::move(options);
  if (!application->Open(fault)) return nullptr;
  return application;
}

Application::~Application() {
  if (world_) world_->Quit();
  driver_.reset();
  world_.reset();
  Workers::Finish();  // while all that jobs may use is there
  devices_.reset();
  renderer_.reset();
  running = nullptr;
}

Application& Application::Get() {
  assert(running);
  return *running;
}

bool Application::Exists() {
  return running != nullptr;
}

bool Application::Open(std::string& fault) {
  std::signal(SIGINT, OnInterrupt);
  std::signal(SIGTERM, OnInterrupt);
  if (!OpenGraphics(fault)) return false;
  OpenDevice();
  world_ = std::make_unique<World>();
  world_->AddStep(Phase::Devices, this, [this] { devices_->Distribute(); });
  world_->AddStep(Phase::Render, this, [this] { Draw(); });
  if (desktop_ && options_.script.empty()) DesktopHelp::Make();
  if (window_)
    UserInterface::Get().Input().SetClipboard(
        {Window::ReadClipboard, [](std::string_view text) { Window::WriteClipboard(std::string(text)); }});
  // Nobody watches, so scripts run on the program's own clock.
  if (!window_ && standIn_ && !options_.fixedStep && !(options_.script.empty() && options_.tour.empty()))
    options_.fixedStep = kStepOfScripts;
  if (!options_.script.empty()) GetDriver();  // it hears the errors of the first scene too
  return true;
}

bool Application::OpenGraphics(std::string& fault) {
  std::unique_ptr<GraphicsContext> context;
  if (options_.withDisplay) {
    std::string reason;
    window_ = Window::Open(options_.title, options_.size, reason);
    if (window_)
      context = window_->TakeGraphics();
    else
      Log::Info("[Start] No window: {}", reason);
  }
  if (!context) context = GraphicsContext::CreateOffscreen(fault);
  if (context) renderer_ = Renderer::Create(std::move(context), fault);
  return renderer_ != nullptr;
}

void Application::OpenDevice() {
  // A script moves the head and hands itself.
  if (options_.withHeadset && options_.script.empty()) {
    std::string reason;
    if (UseHeadset(reason)) return;
    Log::Info("[Devices] No headset: {}", reason);
  }
  UseStandIn();
}

bool Application::UseHeadset(std::string& reason) {
  std::unique_ptr<XrDevice> headset = OpenHeadset(renderer_->Context(), reason);
  if (!headset) return false;
  renderer_->Context().SetWaitForScreen(false);
  if (desktop_) window_->HoldMouse(false);
  HideDesktopHelp();
  desktop_ = nullptr;
  standIn_ = nullptr;
  Use(std::move(headset));
  return true;
}

void Application::UseStandIn() {
  std::unique_ptr<SimulatedDevice> device;
  if (window_) {
    auto desktop = std::make_unique<DesktopDevice>();
    desktop->SetMeasure(MeasureSight);
    desktop_ = desktop.get();
    device = std::move(desktop);
    renderer_->Context().SetWaitForScreen(true);
  } else {
    device = std::make_unique<SimulatedDevice>();
  }
  standIn_ = device.get();
  if (world_ && desktop_) DesktopHelp::Make();
  Use(std::move(device));
}

void Application::Use(std::unique_ptr<XrDevice> device) {
  if (devices_)
    devices_->Use(std::move(device));
  else
    devices_ = std::make_unique<Devices>(std::move(device));
}

void Application::HandleLoss() {
  Log::Warning("[Devices] The headset is gone: the program goes on in the {}", window_ ? "window" : "background");
  missesHeadset_ = devices_->Current().MayComeBack();
  sinceLook_.Restart();
  UseStandIn();
}

void Application::LookForLostHeadset() {
  if (look_) {
    if (!look_->IsComplete()) return;
    const bool isThere = look_->Result();
    look_.reset();
    sinceLook_.Restart();
    std::string reason;
    if (isThere && UseHeadset(reason)) missesHeadset_ = false;
  } else if (sinceLook_.Seconds() > kSecondsBetweenLooks) {
    look_ = StartJob([] { return IsHeadsetThere(); });
  }
}

void Application::HideDesktopHelp() {
  if (DesktopHelp* help = DesktopHelp::Current()) world_->Destroy(&help->Owner());
}

Driver& Application::GetDriver() {
  if (!standIn_) UseStandIn();
  if (desktop_) desktop_->SetScripted(true);
  HideDesktopHelp();
  missesHeadset_ = false;
  if (!driver_) {
    driver_ = std::make_unique<Driver>(
        *standIn_, [this] { return RunFrame(); }, options_.fixedStep);
    driver_->SetPictures(options_.pictures, options_.size);
  }
  return *driver_;
}

void Application::Quit(int exitCode) {
  if (isEnding_) return;
  isEnding_ = true;
  exitCode_ = exitCode;
}

bool Application::IsFullscreen() const {
  return window_ && window_->IsFullscreen();
}
void Application::SetFullscreen(bool on) {
  if (window_) window_->SetFullscreen(on);
}

// The loop ------------------------------------------------------------------------------------------

int Application::Run() {
  if (!options_.script.empty()) return PlayScript(options_.script);
  if (!HasDisplay() && standIn_) {
    if (!options_.tour.empty()) {
      const int exitCode = PlayScript(options_.tour);
      Log::Info("[Start] There is no display: see the pictures in {}",
                std::filesystem::absolute(options_.pictures).string());
      return exitCode;
    }
    Log::Error("There is neither a display nor a headset. Play a script with --script FILE.");
    return 1;
  }
  while (RunFrame()) {
  }
  return exitCode_;
}

int Application::PlayScript(const std::filesystem::path& file) {
  std::string fault;
  const std::optional<Script> script = Script::Load(file, fault);
  if (!script) {
    Log::Error("{}", fault);
    return 2;
  }
  Log::Info("[Driver] Playing {}", file.string());
  try {
    script->Play(GetDriver(), options_.scriptHost < 0 ? ScriptHost() : HostAtSocket(options_.scriptHost),
                 options_.scriptRestarts);
  } catch (const DriverFailure& failure) {
    Log::Error("{}", failure.what());
    return 1;
  }
  Log::Info("[Driver] The script has ended");
  return exitCode_;
}

bool Application::RunFrame() {
  if (wasInterrupted) Quit();
  if (isEnding_) return false;
  Keyboard::Get().BeginFrame();
  if (window_) HandleWindowEvents();
  if (desktop_) UpdateDesktopView();
  devices_->Current().Update();
  if (devices_->Current().GetPresence() == XrDevice::Presence::Lost) HandleLoss();
  if (missesHeadset_) LookForLostHeadset();
  if (standIn_ && !options_.fixedStep) pacer_.Wait();
  world_->RunFrame(StepOfFrame());
  return !isEnding_;
}

double Application::StepOfFrame() {
  double seconds = sinceLastFrame_.Seconds();
  sinceLastFrame_.Restart();
  return options_.fixedStep ? *options_.fixedStep : std::min(seconds, kLongestStep);
}

void Application::HandleWindowEvents() {
  for (const WindowEvent& event : window_->TakeEvents()) Handle(event);
  if (desktop_) window_->HoldMouse(desktop_->IsLooking());
}

void Application::Handle(const WindowEvent& event) {
  UiInput& input = UserInterface::Get().Input();
  bool isTyping = input.WantsText();
  Keyboard::Get().Handle(event);
  if (desktop_) desktop_->Handle(event, !isTyping);
  if (event.kind == WindowEvent::Kind::CloseAsked) Quit();
  if (!isTyping) return;
  if (event.kind == WindowEvent::Kind::Text) input.Type(event.text);
  if (event.kind == WindowEvent::Kind::KeyDown)
    if (const auto key = FieldKey(event.text)) input.Press({*key, event.shift, event.control});
}

void Application::UpdateDesktopView() {
  Int2 size = window_->Size();
  const Camera* camera = Camera::Main();
  const float aspect = float(size.x) / float(std::max(size.y, 1));
  desktop_->SetView(camera ? camera->FieldOfView() : 60, aspect);
  if (DesktopHelp* help = DesktopHelp::Current()) help->SetAspect(aspect);
}

// Pictures ------------------------------------------------------------------------------------------

void Application::Draw() {
  if (devices_->Current().HasDisplay()) return DrawHeadset();
  if (!window_ && !options_.drawsUnseen) return;  // pictures are taken when asked for
  renderer_->DrawFrame(window_ ? window_->Size() : options_.size);
  if (window_) renderer_->Context().ShowFrame();
}

void Application::DrawHeadset() {
  XrDevice& headset = devices_->Current();
  const HeadsetPictures& pictures = headset.BeginPictures();
  const size_t count = std::min<size_t>(pictures.eyes.size(), 2);
  if (count > 0) {
    std::array<EyeView, 2> eyes;
    for (size_t i = 0; i < count; i++) {
      eyes[i] = pictures.eyes[i];
      eyes[i].pose = XrOrigin::ToWorld(eyes[i].pose);
    }
    renderer_->DrawFrame(std::span(eyes.data(), count), pictures.targets);
  }
  if (window_) {
    if (count > 0)
      renderer_->ShowInWindow(window_->Size());
    else
      renderer_->DrawFrame(window_->Size());  // nobody wears it: those at the desk still see the scene
  }
  headset.EndPictures();
  if (window_) renderer_->Context().ShowFrame();
}

}  // namespace engine
