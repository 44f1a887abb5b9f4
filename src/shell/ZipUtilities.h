#pragma once

#include <filesystem>
#include <memory>
#include <optional>
#include <string>
#include <string_view>

#include "engine/data/Bytes.h"
#include "engine/data/Xml.h"
#include "engine/data/Zip.h"

namespace engine {
class Texture;
}

namespace brindlow {

// Packages of experiences: zip files with one XML definition, sometimes with pictures. Any thread, but
// for those that make pictures.
namespace ZipUtilities {

// None when there is no such entry, or nothing in it. A package that can't be read is logged.
std::optional<engine::Bytes> GetZipFile(const std::filesystem::path& zipFile, const std::string& entryName);
std::shared_ptr<engine::Texture> ImageToSprite(const std::filesystem::path& zipFile, const std::string& imageName);

// Adds the value as XML.
template <class T>
void AddXml(engine::ZipWriter& zip, std::string_view entryName, const T& value) {
  zip.Add(std::string(entryName),
          [&](const engine::TextSink& take) { engine::WriteXml(value, {.byteOrderMark = true}, take); });
}

// A zip file that holds the value as XML, named "….xml" unless the name has an ending. Throws DataError.
template <class T>
engine::Bytes SaveToZipBytes(const T& dataToSerialize, std::string fileNameWhenZipped) {
  if (!std::filesystem::path(fileNameWhenZipped).has_extension()) fileNameWhenZipped += ".xml";
  engine::ZipWriter writer;
  AddXml(writer, fileNameWhenZipped, dataToSerialize);
  return writer.Finish();
}

}  // namespace ZipUtilities

namespace VantorHelpers {

// No caller yet. Of a PNG or JPEG file; none, and logged, when it can't be read.
std::shared_ptr<engine::Texture> GetSpriteFromImageFile(const std::filesystem::path& fullPathToImage);

}  // namespace VantorHelpers

}  // namespace brindlow
