#pragma once

#include <optional>
#include <stdexcept>
#include <string>
#include <string_view>
#include <vector>

#include "engine/driver/Driver.h"

namespace engine {

struct WrongWords : std::runtime_error {
  using std::runtime_error::runtime_error;
};

// The words of a script's line, taken from the front. Throws WrongWords when the next one is not what is asked for.
class ScriptWords {
 public:
  explicit ScriptWords(std::string_view line);

  bool AreLeft() const { return at_ < words_.size(); }
  bool Take(std::string_view keywords);  // only if all of them come next, unquoted
  void Require(std::string_view keyword);

  std::string Text(const char* what);
  std::string Target() { return Text("the name or text"); }
  std::string TextOr(std::string otherwise) { return AreLeft() ? Text("") : std::move(otherwise); }
  bool StartWithNumber() const { return NextNumber().has_value(); }
  float Number(const char* what);
  float NumberOr(float otherwise) { return AreLeft() ? Number("") : otherwise; }
  float Tolerance(float otherwise) { return Take("within") ? Number("the tolerance") : otherwise; }
  Vec3 Point();
  Driver::Place Place();
  Hand NamedHand();
  Hand HandOrRight() { return AreLeft() ? NamedHand() : Hand::Right; }
  Driver::Button NamedButton();
  std::string NamedKey();

 private:
  struct Word {
    std::string text;
    bool isQuoted = false;
  };
  std::optional<float> NextNumber() const;

  std::vector<Word> words_;
  size_t at_ = 0;
};

}  // namespace engine
