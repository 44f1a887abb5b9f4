#include "engine/driver/Script.h"

#include <sstream>

#include "engine/data/DataError.h"
#include "engine/data/File.h"
#include "engine/driver/Driver.h"
#include "engine/driver/ScriptWords.h"
#include "engine/scene/Assets.h"

namespace engine {
namespace {

using Kind = ScriptCommand::Kind;

constexpr int kDeepestInclude = 8;

const ScriptCommand& TakeCommand(ScriptWords& words) {
  for (const ScriptCommand& command : ScriptCommand::All())
    if (words.Take(command.words)) return command;
  throw WrongWords(fmt::format("there is no command \"{}\"", words.Text("")));
}

// $1 becomes the first of the arguments, and so on.
std::string Substitute(std::string_view text, const std::vector<std::string>& arguments) {
  std::string result;
  for (size_t i = 0; i < text.size(); i++) {
    const bool isArgument = text[i] == '$' && i + 1 < text.size() && text[i + 1] >= '1' && text[i + 1] <= '9';
    if (!isArgument) {
      result += text[i];
      continue;
    }
    const size_t index = static_cast<size_t>(text[++i] - '1');
    if (index >= arguments.size()) throw WrongWords(fmt::format("argument {} is missing", index + 1));
    for (const char c : arguments[index])
      result += c == '\n' ? "\\n" : c == '"' || c == '\\' ? std::string{'\\', c} : std::string{c};
  }
  return result;
}

}  // namespace

std::vector<std::string> Script::Usages() {
  std::vector<std::string> usages{"include NAME [ARGUMENT…]"};
  for (const ScriptCommand& command : ScriptCommand::All()) {
    usages.emplace_back(command.words);
    if (*command.rest) usages.back() += std::string(" ") + command.rest;
  }
  return usages;
}

std::optional<Script> Script::Load(const std::filesystem::path& file, std::string& fault) {
  try {
    return Read(ReadFile(file), file.string(), fault);
  } catch (const DataError& error) {
    fault = error.what();
    return {};
  }
}

std::optional<Script> Script::Read(std::string_view text, std::string name, std::string& fault) {
  Script script;
  script.Append(text, name, 0, fault);
  if (!fault.empty()) return {};
  return script;
}

void Script::Append(std::string_view text, const std::string& name, int depth, std::string& fault) {
  std::istringstream stream{std::string(text)};
  int number = 0;
  for (std::string line; std::getline(stream, line);) {
    number++;
    try {
      ScriptWords words(line);
      if (!words.AreLeft()) continue;
      if (words.Take("include")) {
        Include(words, depth, fault);
        continue;
      }
      const ScriptCommand& command = TakeCommand(words);
      lines_.push_back({fmt::format("{}:{}: {}", name, number, line), command.kind, command.read(words)});
      if (words.AreLeft()) throw WrongWords(fmt::format("too much; write: {} {}", command.words, command.rest));
    } catch (const std::runtime_error& wrong) {
      fault += fmt::format("{}{}:{}: {}", fault.empty() ? "" : "\n", name, number, wrong.what());
    }
  }
}

void Script::Include(ScriptWords& words, int depth, std::string& fault) {
  if (depth == kDeepestInclude) throw WrongWords("scripts include each other without end");
  const std::filesystem::path file = Assets::Folder() / "tours/parts" / (words.Text("the script's name") + ".script");
  std::vector<std::string> arguments;
  while (words.AreLeft()) arguments.push_back(words.Text(""));
  Append(Substitute(ReadFile(file), arguments), file.string(), depth + 1, fault);
}

bool Script::EndsRun(size_t line) const {
  return line + 1 == lines_.size() || lines_[line + 1].kind == Kind::Restart;
}

void Script::Play(Driver& driver, const ScriptHost& host, int restarts) const {
  size_t at = 0;
  for (; at < lines_.size() && restarts > 0; at++)
    if (lines_[at].kind == Kind::Restart) restarts--;
  bool hasBegun = false;
  for (; at < lines_.size(); at++) {
    const Line& line = lines_[at];
    try {
      if (line.kind == Kind::Act && !std::exchange(hasBegun, true)) driver.RunFrames(1);  // places head and hands
      try {
        line.run(driver, host);
      } catch (const ProgramEnded&) {
        if (!EndsRun(at)) throw;  // else as by `click "Exit"`
      }
      driver.CheckLog();
    } catch (const DriverFailure& failure) {
      throw DriverFailure(fmt::format("{}\n{}", line.place, failure.what()));
    }
    if (line.kind == Kind::Restart) break;
  }
  for (const std::string& error : driver.GetLog().Missing())
    throw DriverFailure(fmt::format("the expected error \"{}\" was never logged", error));
}

}  // namespace engine
