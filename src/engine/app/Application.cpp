#include "engine/app/Application.h"

#include "engine/app/DesktopHelp.h"
#include "engine/app/DesktopView.h"
#include "engine/app/HeadsetSearch.h"
#include "engine/app/Window.h"
#include "engine/core/Log.h"
#include "engine/core/Workers.h"
#include "engine/data/Preferences.h"
#include "engine/devices/DesktopDevice.h"
#include "engine/devices/Devices.h"
#include "engine/devices/Keyboard.h"
#include "engine/devices/XrOrigin.h"
#include "engine/driver/Driver.h"
#include "engine/driver/Script.h"
#include "engine/physics/SightRay.h"
#include "engine/render/Camera.h"
#include "engine/render/Renderer.h"
#include "engine/render/Screen.h"
#include "engine/ui/Canvas.h"
#include "engine/ui/DialogKeys.h"
#include "engine/ui/GlyphAtlas.h"
#include "engine/ui/PanelCollider.h"
#include "engine/ui/UiInput.h"
#include "engine/ui/UserInterface.h"

namespace engine {
namespace {

constexpr float kReach = 100;            // metres, of the mouse
constexpr double kUnwornInterval = 0.2;  // seconds between the window's pictures while nobody looks into the headset
constexpr double kStepOfScripts = 1.0 / 60;
constexpr int kExitWithoutDisplay = 3;  // ./run then plays a tour

// Set by Start and cleared by the destructor, so Get works only between the two.
Application* running = nullptr;

// The key as text fields know it; none for keys that only steer the program.
std::optional<Key> FieldKey(std::string_view name) {
  if (name == "Return" || name == "Keypad Enter") return Key::Enter;
  return ParseEnum<Key>(name);
}

// Whether a text field or dialog has the keyboard; keys then don't steer the program.
bool AreKeysTaken() {
  return UiInput::Get().WantsText() || DialogKeys::Topmost();
}

// Draws an empty frame that nobody sees: the first one takes long, and a headset must not wait for it.
void WarmUp(Renderer& renderer, Int2 size) {
  GlyphAtlas::Get();
  renderer.DrawFrame(size);
}

Ray InWorld(const Ray& tracked) {
  // The start point is moved and turned with the origin; the direction is only turned.
  const Pose origin = XrOrigin::ToWorld({tracked.origin, kNoRotation});
  return {origin.position, origin.rotation * tracked.direction};
}

SectionCut CutForMouse() {
  SectionCut cut = SectionCut::Current();
  const auto* desktop = dynamic_cast<const DesktopDevice*>(&Devices::Get().Current());
  // While the mouse's hand is the one that cuts, its ray ignores plane and sphere, so that the
  // distance measured doesn't depend on the cut this hand is making.
  if (desktop && DesktopView::CuttingHand == desktop->HandInUse()) cut.hasPlane = cut.hasSphere = false;
  return cut;
}

// The nearest panel or part that the ray meets. A panel's handle is a collider just before its surface.
DesktopDevice::Sight MeasureSight(const Ray& ray) {
  const PointerHit panel = UiInput::Get().Cast({.ray = InWorld(ray), .reach = kReach});
  // For a panel on top only its own colliders count, so parts of the scene in front of it don't
  // take the ray.
  const std::optional<RayHit> part =
      panel && panel.canvas->IsOnTop() ? PanelColliderAt(panel, InWorld(ray))
                                       : CastSightRay(InWorld(ray), kReach, {}, CutForMouse());
  // The part wins only if it is strictly nearer: a part at 2.0 before a panel at 2.1 gives 2.0 and
  // no surface, while at equal distances the panel wins.
  if (part && (!panel || part->distance < panel.distance)) return {part->distance};
  if (!panel) return {};
  // Lets the caller measure further rays against the same panel. The canvas is held through a Ref
  // and checked on each call, because the function may be kept longer than the panel lives.
  const auto surface = [canvas = Ref<Canvas>(panel.canvas)](const Ray& other) -> std::optional<float> {
    float distance = 0;
    if (!canvas || !canvas->Intersect(InWorld(other), distance)) return {};
    return distance;
  };
  return {panel.distance, surface};
}

}  // namespace

// Start and end -------------------------------------------------------------------------------------

std::unique_ptr<Application> Application::Start(ApplicationOptions options, std::string& fault) {
  assert(!running && "one application at a time");
  std::unique_ptr<Application> application(new Application);
  // Set before Open, because what is built there may already ask for the application. If Open
  // fails, the destructor clears it again.
  running = application.get();
  application->options_ = std::move(options);
  if (!application->Open(fault)) return nullptr;
  return application;
}

Application::Application() = default;

Application::~Application() {
  if (options_.withHeadset && options_.script.empty()) exitGuard_.StartDeadline();
  if (world_) world_->Quit();
  driver_.reset();
  world_.reset();
  Workers::Finish();  // while everything that jobs may use still exists
  devices_.reset();
  search_.reset();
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
  if (!OpenGraphics(fault)) return false;
  if (window_ || options_.drawsUnseen) WarmUp(*renderer_, window_ ? window_->Size() : options_.size);
  // Comes before the world, whose first step uses devices_. UseStandIn finds no world yet and
  // makes no desktop help, which is why Open does so further down.
  OpenDevice();
  world_ = std::make_unique<World>();
  world_->AddStep(Phase::Devices, this, [this] { devices_->Distribute(); });
  world_->AddStep(Phase::Render, this, [this] { Draw(); });
  if (window_ && StandIn() && options_.script.empty()) DesktopHelp::Make();
  if (window_)
    UserInterface::Get().Input().SetClipboard(
        {Window::ReadClipboard, [](std::string_view text) { Window::WriteClipboard(std::string(text)); }});
  // Nobody watches, so scripts run on the program's own clock.
  if (!window_ && StandIn() && !options_.fixedStep && !(options_.script.empty() && options_.tour.empty()))
    options_.fixedStep = kStepOfScripts;
  if (!options_.script.empty()) GetDriver();  // made now, so that it also records errors of the first scene
  if (driver_ && options_.isScriptMeasured) {
    driver_->SetLockstep(false);
    // The first frame builds the first scene: there is no picture yet that could be late.
    world_->AddStep(Phase::Devices, this, [this, frames = 0]() mutable {
      if (++frames == 2) driver_->Meter().Reset();
    });
  }
  return true;
}

bool Application::OpenGraphics(std::string& fault) {
  std::unique_ptr<GraphicsContext> context;
  if (options_.withDisplay) {
    std::string reason;
    // A window that can't be opened is no fault: the reason is logged and drawing goes on
    // offscreen. Start fails only if there is no renderer in the end.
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
    // Kept even when a headset is found at once, since HandleLoss needs it later. With a script,
    // or without the headset option, it stays null.
    search_ = std::make_unique<HeadsetSearch>(renderer_->Context());
    std::string reason;
    if (UseHeadset(reason)) return;
    Log::Info("[Devices] No headset: {}", reason);
    search_->Begin(reason, false);
  }
  UseStandIn();
}

bool Application::UseHeadset(std::string& reason) {
  // On failure nothing has been changed yet, and the device in use stays.
  std::unique_ptr<XrDevice> headset = search_->Open(reason);
  if (!headset) return false;
  // Waiting for the window's screen would hold back the headset's frames, which follow its own
  // display.
  renderer_->Context().SetWaitForScreen(false);
  if (window_) window_->HoldMouse(false);
  HideDesktopHelp();
  Use(std::move(headset));
  return true;
}

void Application::UseStandIn() {
  auto device = std::make_unique<DesktopDevice>();
  device->SetMeasure(MeasureSight);
  // Without a window there is no mouse or keyboard to move the head and hands.
  device->SetScripted(!window_);
  if (window_) renderer_->Context().SetWaitForScreen(true);
  if (world_ && window_) DesktopHelp::Make();
  Use(std::move(device));
}

DesktopDevice* Application::StandIn() const {
  // Null while a headset is in use and before the first device is set, so callers test it or call
  // UseStandIn first.
  return devices_ ? dynamic_cast<DesktopDevice*>(&devices_->Current()) : nullptr;
}

void Application::Use(std::unique_ptr<XrDevice> device) {
  if (devices_)
    devices_->Use(std::move(device));
  else
    devices_ = std::make_unique<Devices>(std::move(device));
}

void Application::HandleLoss() {
  // Must be read before UseStandIn, which replaces the headset.
  const bool wasLeft = !devices_->Current().MayComeBack();  // its wearer has chosen "exit" in the run-time's menu
  if (!wasLeft)
    Log::Warning("[Devices] The headset is gone: the program goes on in the {}", window_ ? "window" : "background");
  UseStandIn();
  StandIn()->AskForPlacement(XrDevice::Placement::Recentre);
  // search_ exists here, because a headset is only ever opened through it.
  if (!wasLeft) return search_->Begin("the connection to it was lost", true);
  // No search meanwhile: the headset is still there, and would take the question from the window.
  constexpr auto kLeft = "you have left it";
  search_->Rest(kLeft);
  // The search begins again only if the user chooses to stay. Without a window nobody can be
  // asked.
  RequestEnd({.canAsk = window_ != nullptr, .stay = [this] { search_->Begin(kLeft, false); }});
}

void Application::LookForHeadset() {
  std::string reason;
  if (!search_->Update() || UseHeadset(reason)) return;
  Log::Warning("[Devices] No headset: {}", reason);
  search_->Begin(reason, false);
}

void Application::HideDesktopHelp() {
  if (DesktopHelp* help = DesktopHelp::Current()) world_->Destroy(&help->Owner());
}

Driver& Application::GetDriver() {
  if (!StandIn()) UseStandIn();
  HideDesktopHelp();
  if (!driver_) {
    StandIn()->SetScripted(true);
    // The driver gets RunFrame as a function: while a script plays, it is the driver that makes
    // the frames go on.
    driver_ = std::make_unique<Driver>(
        *StandIn(), [this] { return RunFrame(); }, options_.fixedStep);
    driver_->ProvideDesk(*StandIn(), [this](const WindowEvent& event) { Handle(event); });
    driver_->SetPictures(options_.isScriptMeasured ? "" : options_.pictures, options_.size);
  }
  return *driver_;
}

void Application::Quit(int exitCode) {
  // The first call wins: Quit(2) followed by Quit(0) still leaves 2. The flag is looked at in
  // RunFrame, so a frame under way is finished.
  if (isEnding_) return;
  isEnding_ = true;
  exitCode_ = exitCode;
}

void Application::RequestEnd(EndRequest request) {
  OnEndRequested ? OnEndRequested(std::move(request)) : Quit();
}

bool Application::IsFullscreen() const {
  return window_ && window_->IsFullscreen();
}
void Application::SetFullscreen(bool on) {
  if (window_) window_->SetFullscreen(on);
}

// The loop ------------------------------------------------------------------------------------------

int Application::Run() {
  // A script goes before everything else; the tour is played only when there is neither display
  // nor headset.
  if (!options_.script.empty()) return PlayScript(options_.script);
  if (!HasDisplay() && StandIn()) {
    if (!options_.tour.empty()) {
      const int exitCode = PlayScript(options_.tour);
      Log::Info("[Start] There is no display: see the pictures in {}",
                std::filesystem::absolute(options_.pictures).string());
      return exitCode;
    }
    Log::Error("There is neither a display nor a headset. Play a script with --script FILE.");
    return kExitWithoutDisplay;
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
    // Tells a script that can't be loaded (2) from one that fails while playing (1).
    return 2;
  }
  Log::Info("[Driver] Playing {}", file.string());
  // A negative number means that no host listens; the empty host then also skips the report of the
  // longest frame below.
  const ScriptHost host = options_.scriptHost < 0 ? ScriptHost() : HostAtSocket(options_.scriptHost);
  try {
    script->Play(GetDriver(), host, options_.scriptRestarts);
  } catch (const DriverFailure& failure) {
    Log::Error("{}", failure.what());
    return 1;
  }
  // driver_ exists here, since GetDriver was called for Play.
  if (const FrameMeter& meter = driver_->Meter(); options_.isScriptMeasured && host)
    host({"longest frame", std::to_string(meter.Longest()), meter.Describe()});
  Log::Info("[Driver] The script has ended");
  return exitCode_;
}

bool Application::RunFrame() {
  if (exitGuard_.WasInterrupted()) {
    // The end is requested once, however many frames see the interruption.
    if (!std::exchange(wasInterrupted_, true)) RequestEnd({.canAsk = false, .stay = nullptr});
    exitGuard_.Postpone();
  }
  if (isEnding_) return false;
  // Input comes before the world: window events first, then the view and the device, so that the
  // world's steps work with this frame's state.
  Keyboard::Get().BeginFrame();
  if (window_) HandleWindowEvents();
  if (StandIn()) UpdateDesktopView();
  devices_->Current().Update();
  if (devices_->Current().GetPresence() == XrDevice::Presence::Lost) HandleLoss();
  if (search_ && !driver_) LookForHeadset();
  if (StandIn() && !options_.fixedStep) pacer_.Wait();
  world_->RunFrame(StepOfFrame());
  Preferences::Instance().FlushSoon(Clock::RealNow());
  return !isEnding_;
}

double Application::StepOfFrame() {
  const double seconds = sinceLastFrame_.Seconds();
  // Restarted even when the step is fixed. A fixed step of 1/60 is returned as it is, whether the
  // frame took 5 or 500 milliseconds.
  sinceLastFrame_.Restart();
  return options_.fixedStep.value_or(seconds);
}

void Application::HandleWindowEvents() {
  const bool isScripted = driver_ && IsAtDesk();  // then the script has mouse and keys
  for (const WindowEvent& event : window_->TakeEvents())
    if (!isScripted || event.kind == WindowEvent::Kind::CloseAsked) Handle(event);
  // The real mouse is left free while a script works at the desk, even if the script is looking
  // around.
  if (StandIn()) window_->HoldMouse(!isScripted && (StandIn()->IsLooking() || StandIn()->IsTwisting()));
}

void Application::Handle(const WindowEvent& event) {
  UiInput& input = UiInput::Get();
  const bool isKey = event.kind == WindowEvent::Kind::KeyDown;
  // Must be asked before Keyboard::Handle below takes in the event, or a first press would already
  // count as held.
  const bool isRepeat = isKey && Keyboard::Get().IsHeld(event.text);
  // Also read beforehand: the event itself may open or close a dialog, and who gets the key
  // depends on the state before it.
  const bool areKeysTaken = AreKeysTaken();
  const auto key = isKey ? FieldKey(event.text) : std::nullopt;
  Keyboard::Get().Handle(event);
  if (event.kind == WindowEvent::Kind::CloseAsked) RequestEnd({});
  if (event.kind == WindowEvent::Kind::FocusGained && search_) search_->Hurry();
  // A key that is held must not answer the dialog that it has opened; Alt and Enter switch to full screen.
  if ((key == engine::Key::Enter || key == engine::Key::Escape) &&
      (isRepeat || Keyboard::Get().IsButtonHeld("Fullscreen Toggle Alt")))
    return;
  // Escape is used up by closing the help card and doesn't reach the program or a dialog.
  if (key == engine::Key::Escape && DesktopHelp::Current() && DesktopHelp::Current()->CloseCard()) return;
  if (StandIn()) StandIn()->Handle(event, !areKeysTaken);
  if (event.kind == WindowEvent::Kind::Text && input.WantsText()) input.Type(event.text);
  if (key && areKeysTaken) input.Press({*key, event.shift, event.control});
}

// False while a headset is in use, and while a script moves the head and hands directly.
bool Application::IsAtDesk() const {
  return StandIn() && !StandIn()->IsScripted();
}

float Application::WindowAspect() const {
  const Int2 size = window_ ? window_->Size() : options_.size;
  // A height of 0 counts as 1 to avoid dividing by zero; 1280 by 720 gives about 1.78.
  return float(size.x) / float(std::max(size.y, 1));
}

void Application::UpdateDesktopView() {
  const Camera* camera = Camera::Main();
  // A key held down when a text field or dialog takes the keyboard would otherwise go on steering.
  if (AreKeysTaken()) StandIn()->ReleaseKeys();
  StandIn()->SetView(camera ? camera->FieldOfView() : 60, WindowAspect());
  DesktopHelp* help = DesktopHelp::Current();
  if (!help) return;
  help->SetHolding(StandIn()->IsHolding());
  if (search_) help->SetHeadsetStatus(search_->Describe());
}

// Pictures ------------------------------------------------------------------------------------------

void Application::Draw() {
  if (devices_->Current().HasDisplay()) return DrawHeadset();
  // Set even when nothing is drawn below, so that code asking for the screen's size gets the right
  // one without a window.
  Screen::Size = window_ ? window_->Size() : options_.size;
  if (!window_ && !options_.drawsUnseen) return;  // pictures are taken when asked for
  renderer_->DrawFrame(Screen::Size);
  if (window_) renderer_->Context().ShowFrame();
}

void Application::DrawHeadset() {
  XrDevice& headset = devices_->Current();
  const HeadsetPictures& pictures = headset.BeginPictures();
  // The array below has room for two eyes. A count of 0 means that the headset wants no pictures
  // in this frame.
  const size_t count = std::min<size_t>(pictures.eyes.size(), 2);
  if (count > 0) {
    Screen::Size = pictures.targets[0].size;
    std::array<EyeView, 2> eyes;
    for (size_t i = 0; i < count; i++) {
      eyes[i] = pictures.eyes[i];
      // The headset gives poses in its tracked space, while the renderer needs them in the world.
      eyes[i].pose = XrOrigin::ToWorld(eyes[i].pose);
    }
    renderer_->DrawFrame(std::span(eyes.data(), count), pictures.targets);
  }
  // While nobody looks into the headset, the window shows the scene, now and then.
  const bool isDue = window_ && (count > 0 || sinceUnworn_.Seconds() > kUnwornInterval);
  if (isDue && count > 0) {
    // The scene has just been drawn for the eyes, so the window reuses that instead of drawing it
    // again.
    renderer_->ShowInWindow(window_->Size());
  } else if (isDue) {
    // Starts the next interval of 0.2 seconds, which limits the window to about five pictures a
    // second.
    sinceUnworn_.Restart();
    renderer_->DrawFrame(window_->Size());
  }
  // Called even when there was nothing to draw, to match BeginPictures, and before ShowFrame, so
  // that the headset's pictures don't wait for the window.
  headset.EndPictures();
  if (isDue) renderer_->Context().ShowFrame();
}

}  // namespace engine
