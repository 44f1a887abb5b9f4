#include "engine/driver/Script.h"

#include <charconv>
#include <iostream>
#include <sstream>

#include "engine/core/Log.h"
#include "engine/data/DataError.h"
#include "engine/data/File.h"
#include "engine/driver/Driver.h"
#include "engine/ui/PointerEvent.h"

namespace engine {
namespace {

using Action = std::function<void(Driver&)>;
using Button = Driver::Button;

struct WrongWords : std::runtime_error {
  using std::runtime_error::runtime_error;
};

struct Word {
  std::string text;
  bool isQuoted = false;
};

std::vector<Word> Split(std::string_view line) {
  std::vector<Word> words;
  size_t at = 0;
  while (at < line.size()) {
    const char c = line[at];
    if (c == '#') break;
    if (std::isspace(static_cast<unsigned char>(c))) {
      at++;
      continue;
    }
    Word word{.text = {}, .isQuoted = c == '"'};
    if (word.isQuoted) at++;
    for (; at < line.size(); at++) {
      if (word.isQuoted ? line[at] == '"' : std::isspace(static_cast<unsigned char>(line[at])) != 0) break;
      // A quote, backslash or new line within quotes.
      if (word.isQuoted && line[at] == '\\' && at + 1 < line.size()) {
        at++;
        word.text += line[at] == 'n' ? '\n' : line[at];
      } else {
        word.text += line[at];
      }
    }
    if (word.isQuoted && at++ >= line.size()) throw WrongWords("a quotation mark is missing");
    words.push_back(std::move(word));
  }
  return words;
}

std::optional<float> NumberIn(const Word& word) {
  float number = 0;
  const char* end = word.text.data() + word.text.size();
  const auto [rest, error] = std::from_chars(word.text.data(), end, number);
  if (word.isQuoted || error != std::errc() || rest != end || !std::isfinite(number)) return {};
  return number;
}

// What follows a command's own words, taken from the front.
class Words {
 public:
  Words(std::vector<Word> words, size_t at) : words_(std::move(words)), at_(at) {}

  bool AreLeft() const { return at_ < words_.size(); }
  std::string Text(const char* what) {
    if (!AreLeft()) throw WrongWords(fmt::format("{} is missing", what));
    return words_[at_++].text;
  }
  std::string TextOr(std::string otherwise) { return AreLeft() ? words_[at_++].text : std::move(otherwise); }
  bool StartWithNumber() const { return AreLeft() && NumberIn(words_[at_]); }
  float Number(const char* what) {
    if (!AreLeft()) throw WrongWords(fmt::format("{} is missing", what));
    const std::optional<float> number = NumberIn(words_[at_]);
    if (!number) throw WrongWords(fmt::format("\"{}\" is no number", words_[at_].text));
    at_++;
    return *number;
  }
  float NumberOr(float otherwise) { return AreLeft() ? Number("") : otherwise; }
  Vec3 Point() {
    const float x = Number("x"), y = Number("y"), z = Number("z");
    return {x, y, z};
  }
  Hand HandOrRight() { return AreLeft() ? NamedHand() : Hand::Right; }
  Hand NamedHand() {
    const std::string name = Text("the hand");
    if (name == "left") return Hand::Left;
    if (name == "right") return Hand::Right;
    throw WrongWords(fmt::format("\"{}\" is neither left nor right", name));
  }
  Button NamedButton() {
    static const std::map<std::string, Button> kButtons = {{"trigger", Button::Trigger},
                                                           {"grip", Button::Grip},
                                                           {"menu", Button::Menu},
                                                           {"rotate", Button::Rotate},
                                                           {"thumbstick", Button::Thumbstick}};
    const std::string name = Text("the button");
    const auto found = kButtons.find(name);
    if (found == kButtons.end()) throw WrongWords(fmt::format("there is no button \"{}\"", name));
    return found->second;
  }
  std::string NamedKey() {
    std::string name = Text("the key");
    if (!ParseEnum<Key>(name)) throw WrongWords(fmt::format("there is no key \"{}\"", name));
    return name;
  }

 private:
  std::vector<Word> words_;
  size_t at_;
};

// Every action is made, and its words checked, before the script starts.
struct Command {
  const char* words;  // that the line starts with
  const char* rest;   // what follows them
  Action (*read)(Words& words);
};

template <auto Method>
Action WithButton(Words& words) {
  const Button button = words.NamedButton();
  const Hand hand = words.HandOrRight();
  return [=](Driver& driver) { (driver.*Method)(button, hand); };
}

template <auto Method>
Action WithHand(Words& words) {
  const Hand hand = words.NamedHand();
  return [=](Driver& driver) { (driver.*Method)(hand); };
}

template <auto Method>
Action WaitOn(Words& words) {
  const std::string target = words.Text("the name or text");
  const float seconds = words.NumberOr(5);
  return [=](Driver& driver) { (driver.*Method)(target, seconds); };
}

Action ReadLookAt(Words& words) {
  if (words.StartWithNumber()) return [point = words.Point()](Driver& driver) { driver.LookAt(point); };
  return [target = words.Text("the name or text")](Driver& driver) { driver.LookAt(target); };
}

Action ReadPointAt(Words& words) {
  if (words.StartWithNumber()) {
    const Vec3 point = words.Point();
    return [point, hand = words.HandOrRight()](Driver& driver) { driver.PointAt(point, hand); };
  }
  const std::string target = words.Text("the name or text");
  return [target, hand = words.HandOrRight()](Driver& driver) { driver.PointAt(target, hand); };
}

Action ReadClick(Words& words) {
  const std::string target = words.Text("the name or text");
  return [target, hand = words.HandOrRight()](Driver& driver) { driver.Click(target, hand); };
}

Action ReadPush(Words& words) {
  const float x = words.Number("x"), y = words.Number("y");
  if (std::abs(x) > 1 || std::abs(y) > 1) throw WrongWords("a thumbstick moves from -1 to 1");
  return [value = Vec2(x, y), hand = words.HandOrRight()](Driver& driver) { driver.PushThumbstick(value, hand); };
}

Action ReadScroll(Words& words) {
  const float lines = words.Number("the number of lines");
  return [lines, hand = words.HandOrRight()](Driver& driver) { driver.Scroll({0, lines}, hand); };
}

// For what goes to the console: the log cuts and dates lines.
template <class Describe>
Action Print(Describe describe) {
  return [describe](Driver& driver) { std::cout << describe(driver) << std::flush; };
}

const Command kCommands[] = {
    {"look at", "TARGET | X Y Z", ReadLookAt},
    {"stand at", "X Y Z",
     [](Words& words) -> Action { return [feet = words.Point()](Driver& driver) { driver.StandAt(feet); }; }},
    {"point at", "TARGET | X Y Z  [HAND]", ReadPointAt},
    {"click", "TARGET [HAND]", ReadClick},
    {"press", "BUTTON [HAND]", WithButton<&Driver::Press>},
    {"hold", "BUTTON [HAND]", WithButton<&Driver::Hold>},
    {"release", "BUTTON [HAND]", WithButton<&Driver::Release>},
    {"push", "X Y [HAND]", ReadPush},
    {"scroll", "LINES [HAND]", ReadScroll},
    {"type", "TEXT",
     [](Words& words) -> Action { return [text = words.Text("the text")](Driver& driver) { driver.Type(text); }; }},
    {"key", "KEY",
     [](Words& words) -> Action { return [key = words.NamedKey()](Driver& driver) { driver.PressKey(key); }; }},
    {"lose", "HAND", WithHand<&Driver::LoseController>},
    {"find", "HAND", WithHand<&Driver::FindController>},
    {"take off", "", [](Words&) -> Action { return [](Driver& driver) { driver.TakeOff(); }; }},
    {"put on", "", [](Words&) -> Action { return [](Driver& driver) { driver.PutOn(); }; }},
    {"wait for", "TARGET [SECONDS]", WaitOn<&Driver::WaitUntilShown>},
    {"wait until gone", "TARGET [SECONDS]", WaitOn<&Driver::WaitUntilGone>},
    {"wait", "SECONDS",
     [](Words& words) -> Action {
       return [seconds = words.Number("the number of seconds")](Driver& driver) { driver.Wait(seconds); };
     }},
    {"picture", "NAME",
     [](Words& words) -> Action {
       return [name = words.Text("the picture's name")](Driver& driver) { driver.TakePicture(name); };
     }},
    {"tree", "[TARGET]",
     [](Words& words) {
       return Print([target = words.TextOr("")](Driver& driver) { return driver.DescribeTree(target); });
     }},
    {"screen", "", [](Words&) { return Print([](Driver& driver) { return driver.DescribeScreen(); }); }},
    {"times", "",
     [](Words&) {
       return Print([](Driver& driver) {
         std::string text = driver.DescribeTimes();
         driver.ResetTimes();
         return text;
       });
     }},
    {"glide", "SECONDS",
     [](Words& words) -> Action {
       return [seconds = words.Number("the number of seconds")](Driver& driver) { driver.SetGlide(seconds); };
     }},
};

// How many of the line's words are the command's own; 0 when it is another one.
size_t Match(const Command& command, const std::vector<Word>& words) {
  std::istringstream own(command.words);
  size_t count = 0;
  for (std::string word; own >> word; count++)
    if (count >= words.size() || words[count].isQuoted || words[count].text != word) return 0;
  return count;
}

Action ReadLine(std::vector<Word> words) {
  for (const Command& command : kCommands) {
    const size_t own = Match(command, words);
    if (own == 0) continue;
    Words rest(std::move(words), own);
    Action action = command.read(rest);
    if (rest.AreLeft()) throw WrongWords(fmt::format("too much; write: {} {}", command.words, command.rest));
    return action;
  }
  throw WrongWords(fmt::format("there is no command \"{}\"", words[0].text));
}

}  // namespace

std::vector<std::string> Script::Usages() {
  std::vector<std::string> usages;
  for (const Command& command : kCommands) {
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
  script.name_ = std::move(name);
  std::istringstream stream{std::string(text)};
  int number = 0;
  for (std::string line; std::getline(stream, line);) {
    number++;
    try {
      std::vector<Word> words = Split(line);
      if (words.empty()) continue;
      Action action = ReadLine(std::move(words));
      script.lines_.push_back({number, line, std::move(action)});
    } catch (const WrongWords& wrong) {
      fault += fmt::format("{}{}:{}: {}", fault.empty() ? "" : "\n", script.name_, number, wrong.what());
    }
  }
  if (!fault.empty()) return {};
  return script;
}

bool Script::Play(Driver& driver) const {
  driver.RunFrames(1);  // the head and hands find their places
  for (const Line& line : lines_) {
    try {
      line.run(driver);
    } catch (const DriverFailure& failure) {
      const bool wasToEnd = &line == &lines_.back() && dynamic_cast<const ProgramEnded*>(&failure);
      if (wasToEnd) break;  // as by `click "Exit"`
      Log::Error("{}:{}: {}\n{}", name_, line.number, line.text, failure.what());
      return false;
    }
  }
  return true;
}

}  // namespace engine
