/*
 * Starts the application from the command line: it reads the options, prepares the data folder
 * with log and preferences, loads the first scene and hands control to the application's own loop.
 * The exit code is 2 for bad arguments, 1 if the start fails, and otherwise what that loop
 * returns.
 */
#include <iostream>

#include "engine/app/Application.h"
#include "engine/core/Log.h"
#include "engine/data/Preferences.h"
#include "engine/scene/Scenes.h"
#include "shell/DataFolders.h"
#include "shell/LogHeader.h"
#include "start/DefaultPlatform.h"

namespace {

const char* const kHelp =
    "brindlow-xr [options]\n"
    "  --platform ADDRESS  web platform to use unless another one is chosen\n"
    "  -ignoreProxy        connect without a proxy\n"
    "  -DeviceOverride X   treat the headset as Oculus, Quest, Vive, Index or Windows\n";

// Takes out what is the application's own. Other arguments with one hyphen are read where they matter.
bool ReadArguments(std::vector<std::string>& arguments, std::string& fault) {
  for (size_t i = 0; i < arguments.size(); ++i) {
    // As the last argument, --platform has no value to take and falls through to the fault below.
    if (arguments[i] == "--platform" && i + 1 < arguments.size()) {
      brindlow::SetDefaultPlatform(arguments[++i]);
    } else if (arguments[i].starts_with("--")) {
      fault = arguments[i] + (arguments[i] == "--platform" ? " needs an address" : " is unknown");
      return false;
    }
  }
  return true;
}

int Run(int count, char** values) {
  std::string fault;
  std::optional<engine::ApplicationOptions> options = engine::ApplicationOptions::Read(count, values, fault);
  // This must come before ReadArguments, which would reject --help as unknown.
  if (options && std::ranges::count(options->arguments, "--help")) {
    std::cout << kHelp << engine::ApplicationOptions::Help();
    return 0;
  }
  if (!options || !ReadArguments(options->arguments, fault)) {
    std::cerr << fault << ".\n" << kHelp << engine::ApplicationOptions::Help();
    return 2;
  }

  // The folder has to exist before the two files in it are opened, and the log must be open before
  // the start, whose failure is reported there.
  const std::filesystem::path folder = brindlow::PersistentDataFolder();
  std::error_code ignored;  // opening the log and the preferences reports it
  std::filesystem::create_directories(folder, ignored);
  engine::Log::OpenFile(folder / "log.txt");
  engine::Preferences::Instance().Open(folder / "preferences.txt");

  const auto application = engine::Application::Start(std::move(*options), fault);
  if (!application) {
    engine::Log::Error("{}", fault);
    return 1;
  }
  engine::Scenes::Load("First");
  return application->Run();
}

}  // namespace

int main(int count, char** values) {
  return Run(count, values);
}
