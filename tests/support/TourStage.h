#pragma once

#include <fnmatch.h>

#include <filesystem>
#include <fstream>
#include <set>
#include <string>
#include <vector>

#include <fmt/chrono.h>

#include "PlatformProcess.h"

// What surrounds the programs of a tour or test: a fresh stand-in platform with the sample data, a home folder for
// each program, and the signals between their scripts.
class TourStage {
 public:
  using Variables = std::vector<std::pair<std::string, std::string>>;

  PlatformProcess& Platform() { return platform_; }

  // It holds the program's StreamingAssets, so the world scenes that come with the build are looked for in it too.
  std::filesystem::path HomeOf(const std::string& program) const {
    const std::filesystem::path home = homes_ / program;
    if (std::filesystem::create_directories(home))
      std::filesystem::create_directory_symlink(
          std::filesystem::read_symlink("/proc/self/exe").parent_path() / "Scenes", home / "Scenes");
    return home;
  }

  // The environment that keeps a program away from the files, key ring and loudspeakers of whoever runs the tests.
  Variables EnvironmentOf(const std::string& program) const {
    const std::filesystem::path home = HomeOf(program);
    const char *userHome = std::getenv("HOME"), *cache = std::getenv("XDG_CACHE_HOME");
    return {
        {"HOME", home},
        {"BRINDLOW_XR_DATA", home / "Brindlow XR"},
        {"BRINDLOW_XR_ASSETS", home / "StreamingAssets"},
        {"XDG_DATA_HOME", home / ".local/share"},
        {"XDG_CONFIG_HOME", home / ".config"},
        {"XDG_CACHE_HOME", cache ? cache : std::string(userHome ? userHome : "/tmp") + "/.cache"},  // compiled shaders
        {"DBUS_SESSION_BUS_ADDRESS", "disabled:"},
        {"SDL_AUDIODRIVER", "dummy"}};
  }

  // As engine::ScriptHost: an empty text, or why the request can't be met.
  std::string Answer(const std::string& program, const std::vector<std::string>& request) {
    try {
      const std::string& what = request.at(0);
      if (what == "has") return Has(program, request.at(1), request.at(2)) ? "" : "there is none";
      if (what == "preference")
        platform_.SetPreference(request.at(1), request.at(2));
      else if (what == "switch")
        platform_.SetSwitch(request.at(1), request.at(2));
      else if (what == "stop")
        platform_.Stop();
      else if (what == "resume")
        platform_.Resume();
      else if (what == "signal")
        signals_.insert(request.at(1));
      else if (what == "write")
        Write(HomeOf(program) / request.at(1), Filled(request.at(2)));
      else
        return "\"" + what + "\" works only in a tour";
      return "";
    } catch (const std::exception& error) {
      return error.what();
    }
  }

 private:
  bool Has(const std::string& program, const std::string& kind, const std::string& name) const {
    if (kind == "signal") return signals_.contains(name);
    const std::filesystem::path home = HomeOf(program);
    for (const auto& entry : std::filesystem::recursive_directory_iterator(home))
      if (fnmatch(name.c_str(), entry.path().lexically_relative(home).c_str(), 0) == 0 && entry.is_regular_file() &&
          entry.file_size() > 0)
        return true;
    return false;
  }

  std::string Filled(std::string text) const {
    const std::pair<std::string, std::string> marks[] = {
        {"{platform}", platform_.Address()}, {"{today}", fmt::format("{:%d%b%Y}", fmt::localtime(std::time(nullptr)))}};
    for (const auto& [mark, value] : marks)
      if (const size_t at = text.find(mark); at != text.npos) text.replace(at, mark.size(), value);
    return text;
  }

  static void Write(const std::filesystem::path& file, const std::string& text) {
    std::filesystem::create_directories(file.parent_path());
    if (!(std::ofstream(file) << text << std::flush)) throw std::runtime_error(file.string() + " can't be written");
  }

  const TempFolder homes_;
  PlatformProcess platform_ = PlatformProcess::WithSamples();
  std::set<std::string> signals_;
};
