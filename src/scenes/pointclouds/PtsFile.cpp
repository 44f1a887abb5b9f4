/*
 * Reads a PTS stream batch by batch into mesh blocks. LineBatches cuts the stream into lines;
 * Reader takes the first as the header and keeps the sampled ones among the rest as views into the
 * batch's buffer. ParseKeptLines then parses these in parallel and appends the good points to
 * PointBlocks. The views become invalid when the next batch is read, so each batch has to be
 * parsed before Next is called again.
 */
#include "scenes/pointclouds/PtsFile.h"

#include <algorithm>
#include <charconv>
#include <cstring>

#include "engine/core/Log.h"
#include "engine/core/Tasks.h"
#include "engine/data/Text.h"
#include "scenes/pointclouds/PointMeshData.h"

using namespace engine;

namespace brindlow::PtsFile {

namespace {

constexpr size_t kMaxTokens = 7;
constexpr size_t kLinesPerJob = 2048;
constexpr int64_t kLoggedWrongLines = 100;
constexpr size_t kLoggedLineLength = 200;
constexpr Color32 kWrongLineMark{0, 0, 0, 0};  // points are opaque
constexpr float kLargestNumber = 1e12f;        // sums and squares of coordinates stay finite

// Cuts a stream into lines that end with LF, CR LF or CR, a buffer at a time.
class LineBatches {
 public:
  // At least two bytes: when a line fills the buffer, Refill keeps one byte for its mark and needs
  // room to read another.
  LineBatches(std::istream& file, size_t bytes) : file_(file), buffer_(std::max<size_t>(bytes, 2)) {}

  // Calls `take` with each whole line of the next batch. The texts last until the next call. False at the end.
  template <class Take>
  bool Next(Take&& take) {
    if (isAtEnd_) return false;
    rest_ = Refill();
    size_t feed = rest_.find('\n');
    while (!rest_.empty()) {
      // A CR is looked for only up to the next LF, whose place is remembered in `feed`, so files
      // with bare CRs are not searched for LF again at each line.
      const size_t end = std::min(feed, rest_.substr(0, feed).find('\r'));
      if (end == rest_.npos) break;
      // In "a\r\nb" the CR ends "a" and the LF then stands at 0, so it is skipped instead of
      // giving an empty line. followsCr_ is a member because the two may fall into different
      // batches.
      const bool completesCrLf = followsCr_ && feed == 0;
      if (!completesCrLf) take(rest_.substr(0, end));
      followsCr_ = end != feed;
      rest_.remove_prefix(end + 1);
      if (feed != rest_.npos) feed = followsCr_ ? feed - end - 1 : rest_.find('\n');
    }
    // The last line may lack a line end.
    if (isAtEnd_ && !rest_.empty()) take(rest_);
    return true;
  }

 private:
  std::string_view Refill() {
    // The mark is no number, so what follows of the line is refused by ParsePoint instead of
    // passing for a point.
    if (rest_.size() == buffer_.size()) rest_ = "?";  // stands for the start of a line that is too long
    // The unfinished line moves to the front of the same buffer; the ranges may overlap.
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

bool IsSeparator(char character) {
  return character == ' ' || character == '\t';
}

// NaN for a token that is no number.
float ParseNumber(std::string_view token, bool acceptsComma) {
  std::string text(token.substr(token.starts_with('+') ? 1 : 0));
  if (acceptsComma) std::ranges::replace(text, ',', '.');
  return ParseFloat(text).value_or(std::numeric_limits<float>::quiet_NaN());
}

// The token that begins at `at`, which is moved to its end. Nearly all are plain decimals such as "-12.345": these are
// added up while the end is looked for, several times faster than by a general parser.
float TakeNumber(const char*& at, const char* end, bool acceptsComma) {
  static constexpr double kScales[] = {1, 1e1, 1e2, 1e3, 1e4, 1e5, 1e6, 1e7, 1e8, 1e9, 1e10, 1e11, 1e12, 1e13, 1e14};
  const char* const start = at;
  const char* next = at;
  uint64_t digits = 0;
  const auto takeDigits = [&] {
    const char* first = next;
    // A very long run of digits may wrap around, which does no harm: the count of digits then
    // rules the sum out below.
    for (; next != end && *next >= '0' && *next <= '9'; ++next) digits = digits * 10 + (*next - '0');
    return next - first;
  };
  const bool isNegative = next != end && *next == '-';
  next += isNegative;
  const ptrdiff_t wholes = takeDigits();
  const bool hasMark = next != end && (*next == '.' || (acceptsComma && *next == ','));
  next += hasMark;
  const ptrdiff_t decimals = hasMark ? takeDigits() : 0;
  // At most 14 digits, so the sum is exact in a double and `decimals` stays inside kScales. Tokens
  // such as ".5" or "1e5" go to the general parser.
  if ((next == end || IsSeparator(*next)) && wholes > 0 && wholes + decimals < std::ssize(kScales)) {
    at = next;
    // For "-12.345" the digits are 12345 with 3 decimals: 12345 / 1000 = 12.345, and the sign
    // comes last.
    const double value = static_cast<double>(static_cast<int64_t>(digits)) / kScales[decimals];
    return static_cast<float>(isNegative ? -value : value);
  }
  at = std::find_if(next, end, IsSeparator);
  return ParseNumber({start, at}, acceptsComma);
}

bool ParsePoint(std::string_view line, const Options& options, CloudPoint& point) {
  float numbers[kMaxTokens];
  size_t count = 0;
  const char* const end = line.data() + line.size();
  const char* at = line.data();
  while ((at = std::find_if_not(at, end, IsSeparator)) != end) {
    if (count == kMaxTokens) return false;
    numbers[count++] = TakeNumber(at, end, options.acceptsDecimalComma);
  }
  const auto areSound = [](const float* three) {
    // The comparison is false for NaN too, so this also refuses tokens that are no numbers.
    return std::all_of(three, three + 3, [](float number) { return std::abs(number) <= kLargestNumber; });
  };
  // Three tokens are a position, four add an intensity, six add a colour and seven add both. Five
  // fit none of these.
  if (count < 3 || count == 5 || !areSound(numbers)) return false;

  // "1 2 3" becomes (1, 3, 2), or (1, 2, 3) when Z is up.
  point = {.position = {numbers[0], numbers[2], numbers[1]}};
  if (options.zIsUp) std::swap(point.position.y, point.position.z);
  if (count < 6) return true;
  // The colour is the last three tokens, whether or not an intensity stands before it. The
  // intensity is not used.
  const float* colour = numbers + count - 3;
  if (!areSound(colour)) return false;
  // Rounds to the nearest: 99.6 gives 100. Clamping comes first, so 300 ends as 255.5 and is cut
  // to 255.
  const auto byte = [](float value) { return static_cast<uint8_t>(std::clamp(value, 0.0f, 255.0f) + 0.5f); };
  point.color = {byte(colour[0]), byte(colour[1]), byte(colour[2])};
  return true;
}

class Reader {
 public:
  Reader(const Options& options, Progress& progress) : options_(options), progress_(progress) {}

  bool HasValidHeader() const { return linesToRead_ >= 0; }
  // After an invalid header linesToRead_ is still -1, so this turns false and reading stops.
  bool WantsMore() const { return !hasHeader_ || nextLine_ < linesToRead_; }

  void Take(std::string_view text) {
    if (!hasHeader_) return TakeHeader(text);
    if (!WantsMore()) return;
    if (nextLine_ == nextKeptLine_) {
      kept_.emplace_back(text.data(), text.size());
      nextKeptLine_ += options_.readOneInX;
    }
    ++nextLine_;
  }

  void ParseKeptLines() {
    points_.resize(kept_.size());
    std::atomic<bool> hasWrongLines = false;
    ParallelFor(kept_.size(), kLinesPerJob, [&](size_t i) {
      if (ParsePoint(kept_[i], options_, points_[i])) return;
      // Marked only, since removing it here would move points that other jobs are writing.
      points_[i].color = kWrongLineMark;
      hasWrongLines = true;
    });
    if (hasWrongLines) DropWrongLines();
    blocks_.AddNewPoints(points_);
    progress_.goodLinesRead += std::ssize(points_);
    kept_.clear();
    // The next batch begins with this line, which DropWrongLines needs to work out line numbers.
    firstKeptLine_ = nextKeptLine_;
  }

  std::vector<MeshData> Finish() {
    if (wrongLines_ > kLoggedWrongLines) Log::Info("Found {} wrong lines in all", wrongLines_);
    return blocks_.TakeMeshData();
  }

 private:
  void DropWrongLines() {
    const auto isWrong = [](const CloudPoint& point) { return point.color == kWrongLineMark; };
    for (int64_t i = 0; i < std::ssize(points_); ++i)
      if (isWrong(points_[i]) && ++wrongLines_ <= kLoggedWrongLines)
        Log::Info("Found a wrong line: Line {}, Text: {}", firstKeptLine_ + i * options_.readOneInX,
                  kept_[i].substr(0, kLoggedLineLength));
    std::erase_if(points_, isWrong);
  }

  void TakeHeader(std::string_view text) {
    hasHeader_ = true;
    Log::Warning("First Line = {}", text.substr(0, kLoggedLineLength));
    const int32_t count = ParseHeader(text);
    if (count < 0) return;
    // A header of 300 limits a request for 500 to 300; a negative request becomes 0.
    linesToRead_ = std::clamp<int64_t>(options_.linesToRead, 0, count);
    progress_.totalPoints = count;
    progress_.linesToRead = linesToRead_;
    Log::Warning("linesToRead = {}", linesToRead_);
  }

  const Options& options_;
  Progress& progress_;
  PointBlocks blocks_;
  std::vector<std::string_view> kept_;  // of this batch
  std::vector<CloudPoint> points_;
  bool hasHeader_ = false;
  int64_t linesToRead_ = -1, nextLine_ = 0, firstKeptLine_ = 0, nextKeptLine_ = 0, wrongLines_ = 0;
};

}  // namespace

int32_t ParseHeader(std::string_view line) {
  CloudPoint point;
  // The comma is accepted whatever the options say, so "1,5 2 3" is also recognised as a point.
  if (ParsePoint(line, {.acceptsDecimalComma = true}, point)) return -1;  // a file without a header
  // "Points: 1200" is cut to "1200". Without a digit nothing is left, and from_chars fails, as it
  // does for a number too large for int32_t.
  line.remove_prefix(std::min(line.find_first_of("0123456789"), line.size()));
  int32_t count = 0;
  return std::from_chars(line.data(), line.data() + line.size(), count).ec == std::errc() ? count : -1;
}

std::optional<std::vector<MeshData>> Read(std::istream& file, const Options& options, Progress& progress,
                                          std::stop_token cancel) {
  LineBatches batches(file, options.batchBytes);
  Reader reader(options, progress);
  // WantsMore is asked first, so no further batch is read once there are enough lines.
  while (reader.WantsMore() && batches.Next([&](std::string_view line) { reader.Take(line); })) {
    reader.ParseKeptLines();
    // Checked after parsing, so a cancelled read still includes the batch in hand.
    if (!cancel.stop_requested() && !AreJobsEnding()) continue;
    Log::Warning("FileParse while loop was cancelled");
    return reader.Finish();
  }
  // An empty file ends here too, as it never had a header.
  if (!reader.HasValidHeader()) return std::nullopt;
  return reader.Finish();
}

}  // namespace brindlow::PtsFile
