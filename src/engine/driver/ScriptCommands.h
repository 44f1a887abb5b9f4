#pragma once

#include <functional>
#include <span>

#include "engine/driver/ScriptHost.h"

namespace engine {

class Driver;
class ScriptWords;

// One command of the script language. Its words are checked, and its action made, before the script starts.
struct ScriptCommand {
  enum class Kind {
    Act,
    SetUp,    // needs no frame: at the top of a script it comes before the program's first
    Restart,  // the last of this run of the program
  };
  using Action = std::function<void(Driver&, const ScriptHost&)>;

  const char* words;  // that the line starts with
  const char* rest;   // what follows them
  Action (*read)(ScriptWords& words);
  Kind kind = Kind::Act;

  // Of two that a line can start with, the longer comes first.
  static std::span<const ScriptCommand> All();
};

}  // namespace engine
