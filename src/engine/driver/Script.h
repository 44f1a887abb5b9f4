#pragma once

#include <filesystem>
#include <functional>
#include <optional>
#include <string>
#include <string_view>
#include <vector>

namespace engine {

class Driver;

// Commands for the Driver, one a line; docs/driver.md gives the words.
class Script {
 public:
  // None when a line is wrong; `fault` then names it. Nothing is played half.
  static std::optional<Script> Load(const std::filesystem::path& file, std::string& fault);
  static std::optional<Script> Read(std::string_view text, std::string name, std::string& fault);

  // False when a command failed: the log tells which, and what was on screen.
  bool Play(Driver& driver) const;

  // How each command is written, for help and the page that explains them.
  static std::vector<std::string> Usages();

 private:
  struct Line {
    int number;
    std::string text;
    std::function<void(Driver&)> run;
  };

  std::string name_;
  std::vector<Line> lines_;
};

}  // namespace engine
