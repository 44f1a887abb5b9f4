#include "scenes/pointclouds/PtsFile.h"

#include <algorithm>
#include <array>
#include <charconv>
#include <cstring>

#include "engine/core/Log.h"
#include "engine/core/Tasks.h"
#include "scenes/pointclouds/PointMeshData.h"

using namespace engine;

namespace brindlow::PtsFile {

namespace {

constexpr size_t kMaxTokens = 7;
constexpr size_t kLinesPerJob = 2048;
constexpr int64_t kLoggedWrongLines = 100;
constexpr size_t kLoggedLineLength = 200;
constexpr float kLargestNumber = 1e12f;  // sums and squares of coordinates stay finite

// Cuts a stream into lines that end with LF, CR LF or CR, a buffer at a time.
class LineBatches {
 public:
  LineBatches(std::istream& file, size_t bytes) : file_(file), buffer_(std::max<size_t>(bytes, 2)) {}

  // Calls `take` with each whole line of the next batch. The texts last until the next call. False at the end.
  template <class Take>
  bool Next(Take&& take) {
    if (isAtEnd_) return false;
    rest_ = Refill();
    size_t feed = rest_.find('\n');
    while (!rest_.empty()) {
      const size_t end = std::min(feed, rest_.substr(0, feed).find('\r'));
      if (end == rest_.npos) break;
      const bool completesCrLf = followsCr_ && feed == 0;
      if (!completesCrLf) take(rest_.substr(0, end));
      followsCr_ = end != feed;
      rest_.remove_prefix(end + 1);
      if (feed != rest_.npos) feed = followsCr_ ? feed - end - 1 : rest_.find('\n');
    }
    if (isAtEnd_ && !rest_.empty()) take(rest_);
    return true;
  }

 private:
  std::string_view Refill() {
    if (rest_.size() == buffer_.size()) rest_ = "?";  // stands for the start of a line that is too long
    if (!rest_.empty()) std::memmove(buffer_.data(), rest_.data(), rest_.size());
    file_.read(buffer_.data() + rest_.size(), static_cast<std::streamsize>(buffer_.size() - rest_.size()));
    if (file_.bad()) throw std::runtime_error("The file could not be read.");
    isAtEnd_ = !file_;
    return {buffer_.data(), rest_.size() + static_cast<size_t>(file_.gcount())};
  }

  std::istream& file_;
  std::vector<char> buffer_;
  std::string_view rest_;  // the line that has begun
  bool followsCr_ = false;
  bool isAtEnd_ = false;
};

bool ParseNumber(std::string_view token, bool acceptsComma, float& number) {
  if (token.starts_with('+')) token.remove_prefix(1);
  const char* end = token.data() + token.size();
  const auto [stop, error] = std::from_chars(token.data(), end, number);
  if (error == std::errc() && stop == end) return std::abs(number) <= kLargestNumber;
  if (!acceptsComma) return false;
  std::string withPoint(token);
  std::ranges::replace(withPoint, ',', '.');
  return ParseNumber(withPoint, false, number);
}

std::optional<CloudPoint> ParsePoint(std::string_view line, const Options& options) {
  std::array<std::string_view, kMaxTokens> tokens;
  size_t count = 0;
  for (size_t start = 0, i = 0; i <= line.size(); ++i) {
    if (i < line.size() && line[i] != ' ' && line[i] != '\t') continue;
    if (count == kMaxTokens) return std::nullopt;
    tokens[count++] = line.substr(start, i - start);
    start = i + 1;
  }
  if (count < 3 || count == 5) return std::nullopt;

  const auto parseThree = [&](size_t first, Vec3& numbers) {
    for (int i = 0; i < 3; ++i)
      if (!ParseNumber(tokens[first + i], options.acceptsDecimalComma, numbers[i])) return false;
    return true;
  };
  Vec3 position, colour(255);
  if (!parseThree(0, position) || (count >= 6 && !parseThree(count - 3, colour))) return std::nullopt;
  if (!options.zIsUp) std::swap(position.y, position.z);
  colour /= 255;
  return CloudPoint{position, ToColor32({colour.x, colour.y, colour.z})};
}

class Reader {
 public:
  Reader(const Options& options, Progress& progress) : options_(options), progress_(progress) {}

  bool HasValidHeader() const { return linesToRead_ >= 0; }
  bool WantsMore() const { return !hasHeader_ || nextLine_ < linesToRead_; }

  void Take(std::string_view text) {
    if (!hasHeader_) return TakeHeader(text);
    if (!WantsMore()) return;
    if (nextLine_ == nextKeptLine_) {
      kept_.push_back({nextLine_, text, std::nullopt});
      nextKeptLine_ += options_.readOneInX;
    }
    ++nextLine_;
  }

  void ParseKeptLines() {
    ParallelFor(kept_.size(), kLinesPerJob, [&](size_t i) { kept_[i].point = ParsePoint(kept_[i].text, options_); });
    int64_t good = 0;
    for (const Line& line : kept_) {
      if (line.point) {
        blocks_.AddNewPoint(*line.point);
        ++good;
      } else if (++wrongLines_ <= kLoggedWrongLines) {
        Log::Info("Found a wrong line: Line {}, Text: {}", line.index, line.text.substr(0, kLoggedLineLength));
      }
    }
    progress_.goodLinesRead += good;
    kept_.clear();
  }

  std::vector<MeshData> Finish() {
    if (wrongLines_ > kLoggedWrongLines) Log::Info("Found {} wrong lines in all", wrongLines_);
    return blocks_.TakeMeshData();
  }

 private:
  struct Line {
    int64_t index;
    std::string_view text;
    std::optional<CloudPoint> point;
  };

  void TakeHeader(std::string_view text) {
    hasHeader_ = true;
    Log::Warning("First Line = {}", text.substr(0, kLoggedLineLength));
    const int32_t count = ParseHeader(text);
    if (count < 0) return;
    linesToRead_ = std::clamp<int64_t>(options_.linesToRead, 0, count);
    progress_.totalPoints = count;
    progress_.linesToRead = linesToRead_;
    Log::Warning("linesToRead = {}", linesToRead_);
  }

  const Options& options_;
  Progress& progress_;
  PointBlocks blocks_;
  std::vector<Line> kept_;
  bool hasHeader_ = false;
  int64_t linesToRead_ = -1, nextLine_ = 0, nextKeptLine_ = 0, wrongLines_ = 0;
};

}  // namespace

int32_t ParseHeader(std::string_view line) {
  line.remove_prefix(std::min(line.find_first_of("0123456789"), line.size()));
  int32_t count = 0;
  return std::from_chars(line.data(), line.data() + line.size(), count).ec == std::errc() ? count : -1;
}

std::optional<std::vector<MeshData>> Read(std::istream& file, const Options& options, Progress& progress,
                                          std::stop_token cancel) {
  LineBatches batches(file, options.batchBytes);
  Reader reader(options, progress);
  while (reader.WantsMore() && batches.Next([&](std::string_view line) { reader.Take(line); })) {
    reader.ParseKeptLines();
    if (!cancel.stop_requested() && !AreJobsEnding()) continue;
    Log::Warning("FileParse while loop was cancelled");
    return reader.Finish();
  }
  if (!reader.HasValidHeader()) return std::nullopt;
  return reader.Finish();
}

}  // namespace brindlow::PtsFile
