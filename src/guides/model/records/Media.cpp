/*
 * Records media files and where they are placed, and tells pictures from videos by the file name
 * alone. Each instance refers back to its media, so a Media must stay at one address while it has
 * instances.
 */
#include "guides/model/records/Media.h"

#include "engine/core/Log.h"
#include "engine/data/Text.h"
#include "guides/objects/GuidesMediaItem.h"

namespace brindlow::Data {

namespace {

bool HasExtension(const std::string& name, std::initializer_list<std::string_view> extensions) {
  // Only the name is lowered, so the extensions passed in must be lower case, with their dot:
  // "Photo.JPG" matches ".jpg".
  const std::string lowerCase = engine::ToLower(name);
  return std::ranges::any_of(extensions, [&](std::string_view extension) { return lowerCase.ends_with(extension); });
}

}  // namespace

// The flag tells ReadSteps that the file has no version number. Empty steps are then dropped.
MediaInstance::MediaInstance(const GuideXML::MediaInstance& read, Data::Media& media, const GuideVersion& version)
    : SteppedRecord(SkipEmptySteps(ReadSteps(read.Positions, version.VersionNumber() == GuideVersion::kUnversioned))),
      media_(media) {}

MediaInstance::MediaInstance(Data::Media& media, GuidesMediaItem& item) : LinkedMedia_(&item), media_(media) {}

Media::Media(const GuideXML::MediaItem& read, const GuideVersion& version) : Name_(read.Name), id_(read.Id) {
  for (const GuideXML::MediaInstance& instance : read.Instances) Append(instances_, instance, *this, version);
}

bool Media::IsImage() const {
  return HasExtension(Name(), {".png", ".jpg", ".jpeg", ".tga", ".gif", ".bmp", ".iff", ".pict", ".psd", ".tiff"});
}

bool Media::IsVideo() const {
  return HasExtension(Name(), {".dv", ".m4v", ".mov", ".mp4", ".mpg", ".mpeg", ".ogv", ".vp8", ".webm"});
}

// May return a null pointer, without an error when the name isn't an image's. Ask HasImageSprite
// first.
const SpritePtr& Media::ImageSprite() const {
  if (!imageSprite_ && IsImage())
    engine::Log::Error("No Image Sprite has been established for MediaItem with Name = {}", Name());
  return imageSprite_;
}

}  // namespace brindlow::Data
