#pragma once

#include <filesystem>
#include <optional>
#include <string>
#include <vector>

#include "engine/math/Types.h"

namespace engine {

// How the program was started. The engine takes its own options out of the command line; the rest is
// the application's.
struct ApplicationOptions {
  std::string title = "Brindlow XR";
  bool withDisplay = true;                      // --no-display
  bool withHeadset = true;                      // --no-headset: the desktop view, whatever is connected
  std::filesystem::path script;                 // --script FILE: plays it, and ends
  std::filesystem::path pictures = "pictures";  // --pictures FOLDER: where scripts save theirs
  Int2 size{1600, 900};                         // --size WIDTHxHEIGHT: of the window and of pictures
  std::vector<std::string> arguments;           // all others, in order
  int scriptHost = -1;                          // --script-host SOCKET: see ScriptHost
  int scriptRestarts = 0;                       // --script-restarts N: the script goes on after so many "restart"s
  // --script-measured: draws each frame but takes no pictures, and tells the script's host its longest frame.
  bool isScriptMeasured = false;

  // Not on the command line:
  std::filesystem::path tour;       // a script for where there is neither a display nor a script
  std::optional<double> fixedStep;  // seconds that each frame takes, whatever the clock says: for tests
  bool drawsUnseen = false;         // draws each frame also without a window: for benchmarks

  // None when the command line is wrong; `fault` then says how.
  static std::optional<ApplicationOptions> Read(int count, const char* const* values, std::string& fault);
  static const char* Help();
};

}  // namespace engine
