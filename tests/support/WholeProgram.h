#pragma once

#include <cstdlib>
#include <memory>
#include <string>

#include "engine/driver/Driver.h"
#include "engine/driver/Script.h"
#include "engine/scene/Scenes.h"
#include "start/DefaultPlatform.h"
#include "StartProgram.h"
#include "TourStage.h"

// The whole application in this process, from its first scene on, against a fresh stand-in platform. One for each
// process: the application's managers outlive it. No frame runs before the first command.
class WholeProgram {
 public:
  explicit WholeProgram(engine::ApplicationOptions options = {}) {
    for (const auto& [name, value] : stage_.EnvironmentOf(kName)) setenv(name.c_str(), value.c_str(), 1);
    std::filesystem::create_directories(Home() / "Brindlow XR");
    brindlow::SetDefaultPlatform(Platform().Address());
    if (!options.fixedStep) options.fixedStep = 1.0 / 60;
    application_ = StartProgram(std::move(options));
    application_->GetDriver();
    engine::Scenes::Load("First");
  }

  engine::Driver& Driver() { return application_->GetDriver(); }
  PlatformProcess& Platform() { return stage_.Platform(); }
  std::filesystem::path Home() const { return stage_.HomeOf(kName); }  // with the data folder "Brindlow XR"

  // Lines of a script. Throws engine::DriverFailure.
  void Play(const std::string& lines) {
    std::string fault;
    const auto script = engine::Script::Read(lines, "script", fault);
    if (!script) throw engine::DriverFailure(fault);
    script->Play(Driver(), [this](const auto& request) { return stage_.Answer(kName, request); });
  }

  void SignIn() { Play("include sign-in"); }  // as demo@example.com; ends on the start screen
  // From the start screen, until the model of this name stands in the viewer.
  void OpenModel(const std::string& name) { Play("include open-model \"" + name + "\""); }

 private:
  static constexpr const char* kName = "main";
  TourStage stage_;
  std::unique_ptr<engine::Application> application_;
};
