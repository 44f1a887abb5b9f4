#pragma once

#include <filesystem>
#include <stop_token>

#include "engine/render/Image.h"

namespace engine {

// A PDF file whose pages are drawn by child processes: a damaged or hostile one can't take the program down.
// Calls block, so they are for workers; they throw DataError, or Cancelled.
class PdfDocument {
 public:
  static constexpr int kLongestSide = 4096;  // pixels

  explicit PdfDocument(const std::filesystem::path& file, std::stop_token cancel = {});

  int PageCount() const { return pageCount_; }
  // Pages count from 0. `longerSide` in pixels, at most kLongestSide.
  Image RenderPage(int page, int longerSide, std::stop_token cancel = {}) const;

 private:
  std::filesystem::path file_;  // absolute, so that it can't be taken for an option
  int pageCount_ = 0;
};

}  // namespace engine
