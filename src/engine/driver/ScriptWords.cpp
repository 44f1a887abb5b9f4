/*
 * Splits a line of a script into words and hands them out from the front, in the type the caller
 * asks for. The constructor does all the splitting; the readers share at_, the index of the next
 * word. Take and NextNumber leave it alone when the word doesn't fit, so callers can try optional
 * parts.
 */
#include "engine/driver/ScriptWords.h"

#include <charconv>
#include <sstream>

#include "engine/ui/PointerEvent.h"

namespace engine {

// "fill Name "a b" # new" gives fill, Name and the quoted a b. A # or a quotation mark has its
// meaning only where a word begins: a#b is one word.
ScriptWords::ScriptWords(std::string_view line) {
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
    // Here `at` is on the closing mark or past the line's end. The test also steps over the mark,
    // so that it doesn't open another word.
    if (word.isQuoted && at++ >= line.size()) throw WrongWords("a quotation mark is missing");
    words_.push_back(std::move(word));
  }
}

bool ScriptWords::Take(std::string_view keywords) {
  std::istringstream stream{std::string(keywords)};
  size_t at = at_;
  for (std::string keyword; stream >> keyword; at++)
    if (at >= words_.size() || words_[at].isQuoted || words_[at].text != keyword) return false;
  // Moved only when all the keywords have matched; a partial match takes nothing.
  at_ = at;
  return true;
}

void ScriptWords::Require(std::string_view keyword) {
  if (!Take(keyword)) throw WrongWords(fmt::format("\"{}\" is missing", keyword));
}

std::string ScriptWords::Text(const char* what) {
  if (!AreLeft()) throw WrongWords(fmt::format("{} is missing", what));
  return words_[at_++].text;
}

std::optional<float> ScriptWords::NextNumber() const {
  if (!AreLeft() || words_[at_].isQuoted) return {};
  const std::string& text = words_[at_].text;
  float number = 0;
  const auto [rest, error] = std::from_chars(text.data(), text.data() + text.size(), number);
  // The whole word must be a number, so "3m" is none; "inf" can be parsed but is refused too.
  if (error != std::errc() || rest != text.data() + text.size() || !std::isfinite(number)) return {};
  return number;
}

float ScriptWords::Number(const char* what) {
  // Looked at before Text takes the word, so a missing word and a wrong one get different
  // complaints.
  const std::optional<float> number = NextNumber();
  const std::string text = Text(what);
  if (!number) throw WrongWords(fmt::format("\"{}\" is no number", text));
  return *number;
}

Vec3 ScriptWords::Point() {
  // Declarators are initialised from left to right, which keeps the order of the words.
  const float x = Number("x"), y = Number("y"), z = Number("z");
  return {x, y, z};
}

Driver::Place ScriptWords::Place() {
  // A target whose name is a number must be quoted, or it is read as the start of a point.
  if (StartWithNumber()) return Point();
  return Target();
}

Hand ScriptWords::NamedHand() {
  const std::string name = Text("the hand");
  if (name == "left") return Hand::Left;
  if (name == "right") return Hand::Right;
  throw WrongWords(fmt::format("\"{}\" is neither left nor right", name));
}

Driver::Button ScriptWords::NamedButton() {
  using Button = Driver::Button;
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

std::string ScriptWords::NamedKey() {
  std::string name = Text("the key");
  if (!ParseEnum<Key>(name)) throw WrongWords(fmt::format("there is no key \"{}\"", name));
  return name;
}

}  // namespace engine
