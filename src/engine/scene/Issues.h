#pragma once

#include <string>
#include <vector>

#include "engine/data/DataError.h"

namespace engine {

// Something wrong in an authored file.
struct Issue {
  std::string file;  // below assets/
  int line = 0;      // 0: the file as a whole
  std::string text;

  std::string ToText() const { return line ? fmt::format("{}:{}: {}", file, line, text) : file + ": " + text; }
};
using Issues = std::vector<Issue>;
inline Issue IssueOf(std::string file, const DataError& error) {
  return {std::move(file), error.Line(), error.Text()};
}

// A check looks whether assets are there, but doesn't load them.
enum class ScenePurpose { Use, Check };

}  // namespace engine
