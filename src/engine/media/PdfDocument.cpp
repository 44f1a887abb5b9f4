/*
 * Gets a PDF's page count from pdfinfo and its pictures from pdftocairo, each run as a child
 * process whose output is parsed here. The constructor fails unless it finds at least one page, so
 * RenderPage can check its argument against the count.
 */
#include "engine/media/PdfDocument.h"

#include <charconv>

#include "engine/data/Bytes.h"
#include "engine/data/DataError.h"
#include "engine/media/ChildProcess.h"

namespace engine {
namespace {

// The last such line counts: the document's title, printed before it, may hold one too.
int PageCountIn(std::string_view info) {
  constexpr std::string_view kLabel = "\nPages:";
  const size_t label = info.rfind(kLabel);
  // For "\nPages:    12\n" the spaces are skipped and parsing stops after 12. Without a label or a
  // number the count stays 0, which the constructor rejects.
  const size_t number = label == info.npos ? info.npos : info.find_first_not_of(' ', label + kLabel.size());
  int count = 0;
  if (number != info.npos) std::from_chars(info.data() + number, info.data() + info.size(), count);
  return count;
}

}  // namespace

PdfDocument::PdfDocument(const std::filesystem::path& file, std::stop_token cancel)
    : file_(std::filesystem::absolute(file)) {
  std::error_code ignored;
  if (!std::filesystem::is_regular_file(file_, ignored)) throw DataError("there is no such file");
  const ChildProcess info{.command = {"pdfinfo", file_}, .mostOutputBytes = 1 << 20};
  pageCount_ = PageCountIn("\n" + info.Run(std::move(cancel)));
  if (pageCount_ < 1) throw DataError("it has no pages");
}

Image PdfDocument::RenderPage(int page, int longerSide, std::stop_token cancel) const {
  assert(page >= 0 && page < pageCount_);
  // The tool counts pages from 1, so page 0 becomes "1"; the same number as first and last page
  // draws just that one.
  const std::string number = std::to_string(page + 1), side = std::to_string(std::clamp(longerSide, 1, kLongestSide));
  const ChildProcess draw{
      {"pdftocairo", "-png", "-singlefile", "-cropbox", "-f", number, "-l", number, "-scale-to", side, file_, "-"}};
  std::string fault;
  Image image = Image::Decode(AsBytes(draw.Run(std::move(cancel))), &fault);
  if (image.IsEmpty()) throw DataError(fault);
  return image;
}

}  // namespace engine
