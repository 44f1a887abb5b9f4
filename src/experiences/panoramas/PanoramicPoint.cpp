/*
 * Reads a panorama's point list, a text table with one point per line under a heading line.
 * ReadPointList limits the size, decodes the text and passes each line to ParseLine, which checks
 * the field count, the position and the media file in that order. A bad line is not dropped: it
 * becomes a point with SuccessfullyRead unset and the reason in FilePath, so the result has one
 * entry per line. Only a list that is too large as a whole throws here.
 */
#include "experiences/panoramas/PanoramicPoint.h"

#include <unicode/ucnv.h>
#include <unicode/unistr.h>

#include <algorithm>
#include <cmath>

#include "engine/core/Log.h"
#include "engine/data/DataError.h"
#include "engine/data/File.h"
#include "engine/data/Text.h"

namespace brindlow {

namespace fs = std::filesystem;
using engine::Log;
using engine::Vec3;

namespace {

constexpr size_t kMostPoints = 5'000;
constexpr uintmax_t kMostBytes = 16 << 20;
// Columns count from 0, and columns 0 and 4 are not read. The media path is column 8, so a valid
// line has exactly nine fields.
enum Field { kName = 1, kX, kZ, kAngleX = 5, kAngleY, kAngleZ, kMedia, kFieldCount };

// UTF-8 unless a byte-order mark says otherwise, with "\n" for every kind of line end.
std::string ReadText(const fs::path& file) {
  const std::string bytes = engine::ReadFile(file);
  UErrorCode status = U_ZERO_ERROR;
  const auto size = static_cast<int32_t>(bytes.size());
  const char* encoding = ucnv_detectUnicodeSignature(bytes.data(), size, nullptr, &status);
  icu::UnicodeString decoded(bytes.data(), size, encoding ? encoding : "UTF-8");
  std::string text;
  return decoded.findAndReplace("\r\n", "\n").findAndReplace("\r", "\n").toUTF8String(text);
}

// Infinity and NaN are refused as well as text that is no number, since they would end up in a
// position or an angle.
std::optional<float> Number(std::string_view text) {
  const std::optional<float> value = engine::ParseFloat(text);
  return value && std::isfinite(*value) ? value : std::nullopt;
}

PanoramicPoint::MediaType TypeOf(const fs::path& media) {
  constexpr std::string_view kVideos[] = {".mpeg", ".mp4", ".webm", ".dv",  ".wmv", ".ogv",
                                          ".vp8",  ".avi", ".m4v",  ".mpg", ".mov", ".asf"};
  // The comparison ignores case, so "TOUR.MP4" is a video. An extension that isn't listed counts
  // as an image.
  const bool isVideo = std::ranges::count(kVideos, engine::ToLower(media.extension().string())) > 0;
  return isVideo ? PanoramicPoint::MediaType::Video : PanoramicPoint::MediaType::Image;
}

fs::path MediaPath(std::string name, const fs::path& listFolder) {
  constexpr std::string_view kFilesFolder = "files/";
  // Searches again from where it erased, so repeated prefixes go too: "files/files/a.jpg" becomes
  // "a.jpg".
  for (size_t at = 0; (at = name.find(kFilesFolder, at)) != std::string::npos;) name.erase(at, kFilesFolder.size());
  std::ranges::replace(name, '\\', '/');
  return (listFolder / name).lexically_normal();
}

// Compares the paths as text, so both must be normalised: for a file outside the folder the
// relative path starts with "..". It must also exist as a regular file.
bool IsFileIn(const fs::path& file, const fs::path& folder) {
  const fs::path relative = file.lexically_relative(folder.lexically_normal());
  std::error_code ignored;
  return !relative.empty() && *relative.begin() != ".." && fs::is_regular_file(file, ignored);
}

PanoramicPoint Faulty(PanoramicPoint point, std::string name, size_t number, std::string_view reason) {
  Log::Info("{}", name);
  point.Name = std::move(name);
  point.FilePath = fmt::format("Line {} is erroneous. {}", number, reason);
  return point;
}

PanoramicPoint ParseLine(std::string line, size_t number, const fs::path& listFolder, const fs::path& packageFolder) {
  std::erase(line, '"');
  // Tabs and commas both separate fields.
  std::ranges::replace(line, '\t', ',');
  const std::vector<std::string_view> fields = engine::Split(line, ',');
  // The line number gives a stand-by position, so that lines without a readable one don't all
  // share a place.
  PanoramicPoint point{.Position = Vec3(static_cast<float>(number))};
  if (fields.size() != kFieldCount || fields[kMedia].empty())
    return Faulty(point, fmt::format("Incorrect entry count in Line #{}.", number), number,
                  "Incorrect Line Length Too Many Entries");
  const auto x = Number(fields[kX]), z = Number(fields[kZ]);
  if (!x || !z)
    return Faulty(point, fmt::format("Could not read position #{}", number), number, "Position Could not be read");
  point.Position = {*x, 0, *z};
  const auto aboutX = Number(fields[kAngleX]), aboutY = Number(fields[kAngleY]), aboutZ = Number(fields[kAngleZ]);
  // The angles are optional: unless all three can be read, the rotation keeps its default and the
  // line still counts as good.
  if (aboutX && aboutY && aboutZ) point.Rotation = {*aboutX, *aboutY, *aboutZ};

  const fs::path media = MediaPath(std::string(fields[kMedia]), listFolder);
  Log::Info("Media file path = {}", media.string());
  // By now the position is set, so a point whose file is missing keeps its real place.
  if (!IsFileIn(media, packageFolder))
    return Faulty(point, fmt::format("Couldn't find Media #{}", number), number, "Could Not Find File");
  point.Name = fields[kName].empty() ? fmt::format("No Media name on Line #{}", number) : std::string(fields[kName]);
  point.Type = TypeOf(media);
  point.FilePath = media;
  point.SuccessfullyRead = true;
  return point;
}

}  // namespace

std::vector<PanoramicPoint> ReadPointList(const fs::path& file, const fs::path& packageFolder) {
  // A failed size query returns the largest value, which would pass for too large; the test of
  // error leaves such a file to ReadFile. The limit also keeps the size within the int32_t that
  // the decoder takes.
  if (std::error_code error; fs::file_size(file, error) > kMostBytes && !error)
    throw engine::DataError("The point list is too large.");
  const std::string text = ReadText(file);
  std::vector<std::string_view> lines = engine::Split(text, '\n');
  if (!lines.empty() && lines.back().empty()) lines.pop_back();  // what follows the last line's end
  // The extra line is the heading: 5,001 lines are accepted and 5,002 are not.
  if (lines.size() > kMostPoints + 1)
    throw engine::DataError(fmt::format("The point list has more than {} lines.", kMostPoints));
  std::vector<PanoramicPoint> points;
  // Starts at 1 to skip the heading, so line number n becomes entry n - 1 of the result. An empty
  // line in the middle yields a faulty point.
  for (size_t number = 1; number < lines.size(); ++number)
    points.push_back(ParseLine(std::string(lines[number]), number, file.parent_path(), packageFolder));
  return points;
}

}  // namespace brindlow
