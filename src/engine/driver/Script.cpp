/*
 * Turns text into a list of commands and plays them on a Driver. Append parses line by line,
 * expands includes in place and gathers all faults, so a script with a wrong line is refused
 * before any of it runs. PlayLines runs the list up to the next restart. Standard input is handled
 * differently: PlayInput reads one line at a time, plays it as a small script of its own and
 * prints an answer, so a fault there doesn't end the session.
 */
#include "engine/driver/Script.h"

#include <poll.h>
#include <unistd.h>

#include <iostream>
#include <sstream>

#include "engine/data/DataError.h"
#include "engine/data/File.h"
#include "engine/data/Text.h"
#include "engine/driver/Driver.h"
#include "engine/driver/ScriptWords.h"
#include "engine/scene/Assets.h"

namespace engine {
namespace {

using Kind = ScriptCommand::Kind;

constexpr int kDeepestInclude = 8;

const ScriptCommand& TakeCommand(ScriptWords& words) {
  // The first command that fits wins, so the order of All() matters where one command's words
  // begin another's.
  for (const ScriptCommand& command : ScriptCommand::All())
    if (words.Take(command.words)) return command;
  throw WrongWords(fmt::format("there is no command \"{}\"", words.Text("")));
}

// $1 becomes the first of the arguments, and so on.
std::string Substitute(std::string_view text, const std::vector<std::string>& arguments) {
  std::string result;
  for (size_t i = 0; i < text.size(); i++) {
    // Only one digit is read: $10 is the first argument followed by a 0. A $ before anything but 1
    // to 9 stays as it is.
    const bool isArgument = text[i] == '$' && i + 1 < text.size() && text[i + 1] >= '1' && text[i + 1] <= '9';
    if (!isArgument) {
      result += text[i];
      continue;
    }
    const size_t index = static_cast<size_t>(text[++i] - '1');
    if (index >= arguments.size()) throw WrongWords(fmt::format("argument {} is missing", index + 1));
    // Escaped so that an argument placed between quotes stays within them: say "hi" goes in as say
    // \"hi\".
    for (const char c : arguments[index])
      result += c == '\n' ? "\\n" : c == '"' || c == '\\' ? std::string{'\\', c} : std::string{c};
  }
  return result;
}

// The next line of standard input; false at its end, or when the program has ended. On its own clock the program stands
// still meanwhile. Read byte by byte, because what follows a "restart" is for the next program.
bool ReadInput(Driver& driver, std::string& line) {
  line.clear();
  pollfd input{.fd = STDIN_FILENO, .events = POLLIN, .revents = 0};
  while (!driver.HasEnded()) {
    // In real time poll returns at once and a frame runs whenever no input is ready. Otherwise it
    // blocks until input comes.
    const int ready = poll(&input, 1, driver.IsRealTime() ? 0 : -1);
    if (ready < 0) driver.SetRealTime(true);  // a signal asks the program to end, which takes it some frames
    if (ready <= 0) {
      driver.RunFrames(1);
      continue;
    }
    char c = 0;
    // At the end of input, a last line without a line break still counts.
    if (read(STDIN_FILENO, &c, 1) != 1) return !line.empty();
    if (c == '\n') return true;
    line += c;
  }
  return false;
}

void PrintErrors(Driver& driver) {
  for (const std::string& error : driver.GetLog().TakeUnannounced()) std::cout << "Logged: " << error << '\n';
}

// What was on screen comes first: the last line tells whether the command was done.
void PrintAnswer(std::string_view fault) {
  // Without such a part, end is the length of the fault and all of it goes on the last line. The
  // line breaks left in it become ": ", so the answer stays a single line.
  const size_t end = std::min(fault.find("\nOn screen:"), fault.size());
  if (end < fault.size()) std::cout << fault.substr(end + 1) << '\n';
  std::cout << (fault.empty() ? "done" : fmt::format("failed: {}", fmt::join(Split(fault.substr(0, end), '\n'), ": ")))
            << std::endl;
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
  // Holds no lines: Play reads them as they come.
  if (file == "-") {
    Script script;
    script.isInput_ = true;
    return script;
  }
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
    const std::string place = name.empty() ? "" : fmt::format("{}:{}: ", name, number);
    try {
      ScriptWords words(line);
      if (!words.AreLeft()) continue;
      if (words.Take("include")) {
        Include(words, depth, fault);
        continue;
      }
      const ScriptCommand& command = TakeCommand(words);
      // Reading the arguments uses up their words, so what is left afterwards is too much. The
      // line is already in the list by then, but a fault makes Read discard the whole script.
      lines_.push_back({place + line, command.kind, command.read(words)});
      if (words.AreLeft()) throw WrongWords(fmt::format("too much; write: {} {}", command.words, command.rest));
    } catch (const std::runtime_error& wrong) {
      fault += (fault.empty() ? "" : "\n") + place + wrong.what();
    }
  }
}

void Script::Include(ScriptWords& words, int depth, std::string& fault) {
  // The outermost script has depth 0, so a chain of eight includes passes and the ninth fails.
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
  // Expected errors are checked only after playing, since they may come as late as the last line.
  isInput_ ? PlayInput(driver, host) : PlayLines(driver, host, restarts);
  for (const std::string& error : driver.GetLog().Missing())
    throw DriverFailure(fmt::format("the expected error \"{}\" was never logged", error));
}

void Script::PlayInput(Driver& driver, const ScriptHost& host) {
  bool isRestart = false;
  for (std::string text; !isRestart && ReadInput(driver, text);) {
    PrintErrors(driver);  // that came since the last line: they don't make this one fail
    std::string fault;
    try {
      if (const std::optional<Script> line = Read(text, "", fault)) {
        // A line read alone is the last of its script, so if it ends the program, as a click on an
        // exit button may, that is no failure.
        line->PlayLines(driver, host, 0);
        isRestart = std::ranges::count(line->lines_, Kind::Restart, &Line::kind) > 0;
      }
    } catch (const DriverFailure& failure) {
      fault = failure.what();
      PrintErrors(driver);
    }
    PrintAnswer(fault);
  }
  if (driver.HasEnded() && host) host({"restart"});  // there may be more to play
}

void Script::PlayLines(Driver& driver, const ScriptHost& host, int restarts) const {
  size_t at = 0;
  // Skips what earlier programs have played. With one restart behind it, the script A, restart, B
  // begins at B.
  for (; at < lines_.size() && restarts > 0; at++)
    if (lines_[at].kind == Kind::Restart) restarts--;
  bool hasBegun = false;
  for (; at < lines_.size(); at++) {
    const Line& line = lines_[at];
    try {
      // The exchange is reached only for Act lines, so commands of other kinds that come first run
      // without this frame.
      if (line.kind == Kind::Act && !std::exchange(hasBegun, true)) driver.RunFrames(1);  // places head and hands
      try {
        line.run(driver, host);
      } catch (const ProgramEnded&) {
        if (!EndsRun(at)) throw;  // else as by `click "Exit"`
      }
      // Checked after each line, so an unexpected error is blamed on the line during which it was
      // logged.
      driver.CheckLog();
    } catch (const DriverFailure& failure) {
      throw DriverFailure(fmt::format("{}\n{}", line.place, failure.what()));
    }
    // What follows is for the next program, which gets there by its count of restarts.
    if (line.kind == Kind::Restart) break;
  }
}

}  // namespace engine
