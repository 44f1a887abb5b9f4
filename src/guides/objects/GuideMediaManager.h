#pragma once

#include <filesystem>
#include <memory>
#include <optional>
#include <span>

#include "engine/core/SceneObject.h"
#include "engine/core/Tasks.h"
#include "engine/data/Record.h"
#include "web/records/CADFile.h"

namespace engine {
class Sprite;
class Template;
}  // namespace engine

namespace brindlow {

// Fetches the pictures and videos of a guide and makes their media items.
class GuideMediaManager : public engine::Component {
  RECORD(GuideMediaManager);

 public:
  using SpritePtr = std::shared_ptr<engine::Sprite>;
  static inline engine::Ref<GuideMediaManager> Instance;

  // What can't be had is reported once on the start panel and skipped; its record stays in the guide.
  engine::Routine LoadGuideMedia();
  engine::Routine CreateMediaItemFromData(int mediaIndex, int instanceIndex);
  engine::Routine CreateNewMediaItem(int mediaIndex);  // for an author: shown from the current step on
  void UnloadAllMedia();

  // Both fetch in the background, and throw std::runtime_error when the file can't be had or read.
  engine::Task<std::filesystem::path> RequestMediaFile(int mediaIndex);
  engine::Task<SpritePtr> GetMediaImageData(int mediaIndex);  // the video picture for what is no image

  engine::Template& LargeImagePanel() const { return *largeImagePanel_; }
  engine::Template& SmallImagePanel() const { return *smallImagePanel_; }
  engine::Template& VideoPanel() const { return *videoPanel_; }
  const SpritePtr& ImageSprite() const { return imageSprite_; }
  const SpritePtr& VideoSprite() const { return videoSprite_; }
  const SpritePtr& PointCloudSprite() const { return pointCloudSprite_; }

  // No caller yet.
  bool GuideMediaLoaded() const { return guideMediaLoaded_; }
  // The platform's guide media, fetched when the scene opens.
  const CADFiles& MediaList() const { return mediaList_; }
  static SpritePtr GetSprite(std::span<const uint8_t> bytes);  // none when they are no picture

 protected:
  void OnWake() override;

 private:
  engine::Routine FetchMediaList();
  // Both tell whether it could be had; else the user has read why not.
  engine::Task<bool> CreateItemFromData(int mediaIndex, int instanceIndex);
  engine::Task<bool> CreateItem(int mediaIndex, std::optional<int> instanceIndex);  // without an index: a new one

  engine::Ref<engine::SceneObject> mediaHolder_;
  std::shared_ptr<engine::Template> largeImagePanel_, smallImagePanel_, videoPanel_;
  SpritePtr imageSprite_, videoSprite_, pointCloudSprite_;

  CADFiles mediaList_;
  engine::RoutineHandle fetchingList_;
  bool guideMediaLoaded_ = false;
};

}  // namespace brindlow
