#pragma once

#include <filesystem>
#include <string>
#include <vector>

#include "engine/math/Types.h"

namespace brindlow {

// A line of a panorama's point list: where a 360° picture or video was taken.
struct PanoramicPoint {
  enum class MediaType { Image, Video };

  engine::Vec3 Position{0};
  engine::Vec3 Rotation{0};  // z turns the picture about the vertical axis, in degrees
  std::string Name;
  MediaType Type = MediaType::Image;
  std::string FilePath;
  // False for a line that can't be used. It is listed all the same: Name and FilePath then tell what is wrong.
  bool SuccessfullyRead = false;
};

// Reads the CSV file: a header, then "id, name, x, z, y, three angles, media file" with commas or tabs. Media outside
// of `packageFolder` count as missing. Throws DataError when the file can't be read or is far too long. Any thread.
std::vector<PanoramicPoint> ReadPointList(const std::filesystem::path& file,
                                          const std::filesystem::path& packageFolder);

}  // namespace brindlow
