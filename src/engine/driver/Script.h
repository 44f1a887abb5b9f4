#pragma once

#include <filesystem>
#include <optional>
#include <string>
#include <string_view>
#include <vector>

#include "engine/driver/ScriptCommands.h"
#include "engine/driver/ScriptHost.h"

namespace engine {

class Driver;

// Commands for the Driver, one a line; docs/driver.md gives the words.
class Script {
 public:
  // None when a line is wrong; `fault` then names it. Nothing is played half. The file "-" is standard input: its lines
  // are read while they are played, and each is answered on standard output.
  static std::optional<Script> Load(const std::filesystem::path& file, std::string& fault);
  static std::optional<Script> Read(std::string_view text, std::string name, std::string& fault);

  // Plays from the beginning, or from after the `restarts`-th "restart", up to the next one. Throws a DriverFailure
  // that names the line, also when the program logs an error that was not announced, or none that was expected.
  void Play(Driver& driver, const ScriptHost& host = {}, int restarts = 0) const;

  // How each command is written, for help and the page that explains them.
  static std::vector<std::string> Usages();

 private:
  struct Line {
    std::string place;  // file, number and text
    ScriptCommand::Kind kind;
    ScriptCommand::Action run;
  };
  void PlayLines(Driver& driver, const ScriptHost& host, int restarts) const;
  static void PlayInput(Driver& driver, const ScriptHost& host);
  void Append(std::string_view text, const std::string& name, int depth, std::string& fault);
  void Include(ScriptWords& words, int depth, std::string& fault);
  bool EndsRun(size_t line) const;

  std::vector<Line> lines_;
  bool isInput_ = false;  // standard input, in place of the lines
};

}  // namespace engine
