#pragma once

#include "guides/model/records/GuideVersion.h"
#include "guides/model/records/StepDataCollection.h"

namespace brindlow::Data {

class Media;

// One placement of a picture or video.
class MediaInstance : public SteppedRecord {
  PROPERTY(engine::Ref<GuidesMediaItem>, LinkedMedia)

 public:
  MediaInstance(const GuideXML::MediaInstance& read, Data::Media& media, const GuideVersion& version);
  MediaInstance(Data::Media& media, GuidesMediaItem& item);

  Data::Media& Media() const { return media_; }

 private:
  Data::Media& media_;
};

// A picture or video file of the platform.
class Media {
  TEXT_PROPERTY(Name)  // of the file
  PROPERTY(bool, FoundOnServer, true)

 public:
  Media(const GuideXML::MediaItem& read, const GuideVersion& version);
  Media(const Media&) = delete;

  engine::Guid Id() const { return id_; }
  bool IsImage() const;  // both by the name's extension
  bool IsVideo() const;
  bool HasImageSprite() const { return imageSprite_ != nullptr; }
  const SpritePtr& ImageSprite() const;  // logs an error for an image that has none
  void SetImageSprite(SpritePtr sprite) { imageSprite_ = std::move(sprite); }

  const RecordList<MediaInstance>& Instances() const { return instances_; }
  MediaInstance& CreateMediaInstance(GuidesMediaItem& item) { return Append(instances_, *this, item); }
  void RemoveMediaInstance(const MediaInstance& record) { Remove(instances_, record); }

 private:
  engine::Guid id_;
  SpritePtr imageSprite_;
  RecordList<MediaInstance> instances_;
};

}  // namespace brindlow::Data
