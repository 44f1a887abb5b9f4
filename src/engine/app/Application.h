#pragma once

#include <memory>
#include <optional>
#include <string>

#include "engine/app/ApplicationOptions.h"
#include "engine/app/ExitGuard.h"
#include "engine/core/Clock.h"
#include "engine/core/Event.h"
#include "engine/core/Tasks.h"
#include "engine/core/World.h"
#include "engine/devices/FramePacer.h"
#include "engine/devices/WindowEvent.h"

namespace engine {

class DesktopDevice;
class Devices;
class Driver;
class HeadsetSearch;
class Renderer;
class Window;
class XrDevice;

// The running program: window, renderer, world and devices, and the loop that moves them all.
//
// With a headset, the window mirrors what its wearer sees. Until one is found, and while it is lost, the window is the
// user's view, and mouse and keyboard control head and hands. Only one instance exists at a time.
class Application : public Object {
 public:
  // None when the program can't run here; `fault` then says why and what to do.
  static std::unique_ptr<Application> Start(ApplicationOptions options, std::string& fault);
  ~Application() override;
  static Application& Get();
  static bool Exists();

  const ApplicationOptions& Options() const { return options_; }
  World& GetWorld() { return *world_; }
  bool HasDisplay() const { return window_ != nullptr; }
  bool IsAtDesk() const;  // the user, or a script, steers with mouse and keyboard
  float WindowAspect() const;
  bool IsFullscreen() const;
  void SetFullscreen(bool on);

  // Runs until the program is to end, and gives its exit code. A script is played first, if there is one.
  int Run();
  bool RunFrame();  // one frame; false once the program is to end
  void Quit(int exitCode = 0);

  // The wish to end the program: the window is closed, the headset's wearer has chosen to exit, or a signal has come.
  struct EndRequest {
    bool canAsk = true;          // whether there is somebody to ask about unsaved work
    std::function<void()> stay;  // what to do if they would rather go on; may be empty
  };
  void RequestEnd(EndRequest request);
  Callback<EndRequest> OnEndRequested;  // calls Quit when the program may end; without it that is at once

  // For tests and scripts: takes control of head and hands from the user or headset.
  Driver& GetDriver();

 private:
  Application();
  bool Open(std::string& fault);
  bool OpenGraphics(std::string& fault);
  void OpenDevice();
  bool UseHeadset(std::string& reason);
  void UseStandIn();
  DesktopDevice* StandIn() const;  // the device in use while there is no headset
  void Use(std::unique_ptr<XrDevice> device);
  void HandleLoss();
  void LookForHeadset();
  void HideDesktopHelp();
  int PlayScript(const std::filesystem::path& file);
  void HandleWindowEvents();
  void Handle(const WindowEvent& event);
  void Draw();
  void DrawHeadset();
  void UpdateDesktopView();
  double StepOfFrame();

  // In order of construction: each depends on those above it.
  ExitGuard exitGuard_;
  ApplicationOptions options_;
  std::unique_ptr<Window> window_;
  std::unique_ptr<Renderer> renderer_;
  std::unique_ptr<HeadsetSearch> search_;  // none when no headset is wanted
  std::unique_ptr<Devices> devices_;
  std::unique_ptr<World> world_;
  std::unique_ptr<Driver> driver_;

  FramePacer pacer_{120};
  Stopwatch sinceUnworn_;  // since the window last showed the scene while nobody looks into the headset
  Stopwatch sinceLastFrame_;
  bool wasInterrupted_ = false;
  bool isEnding_ = false;
  int exitCode_ = 0;
};

}  // namespace engine
