#pragma once

#include <memory>

#include "engine/core/Component.h"
#include "engine/core/SceneObject.h"
#include "engine/data/Record.h"

namespace engine {
class Sprite;
class Texture;
class UiImage;
}  // namespace engine

namespace brindlow {

class CADFile;

// The picture of a tile: an icon, or a model's thumbnail on its backing. Thumbnails are decoded on a worker, and only
// those of the last few pages are kept, however many pages the user turns.
class ListingPicture : public engine::Component {
  RECORD(ListingPicture);

 public:
  void ShowIcon(std::shared_ptr<engine::Sprite> icon);                                          // none: nothing
  void ShowTinted(const std::shared_ptr<engine::Texture>& picture, const engine::Color& tint);  // as an icon
  // `fallback` stands in when the model has no thumbnail, or one that can't be read.
  void ShowThumbnail(const std::shared_ptr<CADFile>& model, std::shared_ptr<engine::Sprite> fallback);

 protected:
  void OnEnable() override;

 private:
  class RecentThumbnails;
  void Show(const std::shared_ptr<engine::Texture>& thumbnail, std::shared_ptr<engine::Sprite> icon);
  engine::Routine Decode();

  engine::Ref<engine::UiImage> iconImage_, thumbnailImage_;
  engine::Ref<engine::SceneObject> thumbnailBacking_;

  std::shared_ptr<RecentThumbnails> recent_;  // shared by all pictures
  std::shared_ptr<CADFile> awaited_;          // whose thumbnail is not shown yet
  std::shared_ptr<engine::Sprite> fallback_;
  engine::RoutineHandle decoding_;
};

}  // namespace brindlow
