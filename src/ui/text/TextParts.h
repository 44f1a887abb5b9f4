// What formatted texts are made of.
#pragma once

#include <memory>
#include <string>
#include <vector>

namespace brindlow {

struct TextPart {
  virtual ~TextPart() = default;
};
using TextParts = std::vector<std::shared_ptr<TextPart>>;

struct TextPartHeaderOne : TextPart {
  explicit TextPartHeaderOne(std::string text = {}) : Text(std::move(text)) {}
  std::string Text;
};

struct TextPartHeaderTwo : TextPart {
  explicit TextPartHeaderTwo(std::string text = {}) : Text(std::move(text)) {}
  std::string Text;
};

struct TextPartParagraph : TextPart {
  explicit TextPartParagraph(std::string text = {}) : Text(std::move(text)) {}
  std::string Text;
};

struct TextPartImage : TextPart {
  explicit TextPartImage(std::string fileName = {}, int height = 0) : FileName(std::move(fileName)), Height(height) {}
  std::string FileName;  // of the entry in the package
  int Height;            // at most, in canvas units
};

// For a WebButtonViewModel; the panel of formatted texts leaves it out.
struct TextPartWebButton : TextPart {
  std::string Label;
  std::string Response;
};

}  // namespace brindlow
