/*
 * Gets single entries out of zip packages and makes textures from images, either packed or in a
 * file of their own. ImageToSprite builds on GetZipFile, and both picture functions end in
 * Picture. Failures come back as an empty optional or a null pointer, so callers have to test the
 * result.
 */
#include "shell/ZipUtilities.h"

#include "engine/core/Log.h"
#include "engine/render/Texture.h"
#include "shell/Diagnostics.h"

namespace brindlow {

using engine::Log;

namespace {

std::shared_ptr<engine::Texture> Picture(const std::string& name, engine::Image image) {
  // An image that couldn't be decoded or loaded arrives here empty; the null result is what makes
  // the callers log it.
  if (image.IsEmpty()) return nullptr;
  return std::make_shared<engine::Texture>(name, std::move(image),
                                           engine::TextureOptions{.wrap = engine::TextureWrap::Clamp});
}

}  // namespace

std::optional<engine::Bytes> ZipUtilities::GetZipFile(const std::filesystem::path& zipFile,
                                                      const std::string& entryName) {
  try {
    // The reader is opened anew for each call and gone after this statement. An exception from
    // opening the package or from reading the entry ends in the same handler.
    std::optional<engine::Bytes> content = engine::ZipReader(zipFile).Read(entryName);
    if (content && !content->empty()) return content;
  } catch (const std::exception& error) {
    Log::Warning("Exception extracting {} from package {}: {}", entryName, zipFile.string(),
                 ExceptionExtensions::AllMessages(error));
  }
  return std::nullopt;
}

std::shared_ptr<engine::Texture> ZipUtilities::ImageToSprite(const std::filesystem::path& zipFile,
                                                             const std::string& imageName) {
  const std::optional<engine::Bytes> bytes = GetZipFile(zipFile, imageName);
  // Nothing is logged here, as a missing or empty entry counts as having no picture, and
  // GetZipFile has already reported an exception.
  if (!bytes) return nullptr;
  std::string fault;
  std::shared_ptr<engine::Texture> picture = Picture(imageName, engine::Image::Decode(*bytes, &fault));
  if (!picture) Log::Warning("Exception converting image {} from zip {}: {}", imageName, zipFile.string(), fault);
  return picture;
}

std::shared_ptr<engine::Texture> VantorHelpers::GetSpriteFromImageFile(const std::filesystem::path& fullPathToImage) {
  if (!std::filesystem::exists(fullPathToImage)) {
    Log::Error("No file at the provided path: {}", fullPathToImage.string());
    return nullptr;
  }
  const std::string ending = fullPathToImage.extension();
  // Other endings give null without a log entry, before any attempt to load the file.
  if (ending != ".png" && ending != ".jpg" && ending != ".jpeg") return nullptr;
  std::shared_ptr<engine::Texture> picture = Picture(fullPathToImage.filename(), engine::Image::Load(fullPathToImage));
  if (!picture) Log::Error("Error in creating image from file at path: {}", fullPathToImage.string());
  return picture;
}

}  // namespace brindlow
