#pragma once

#include "engine/core/SceneObject.h"
#include "engine/data/Record.h"

namespace engine {
class UiImage;
}  // namespace engine

namespace brindlow {

class GuidesMediaItem;

// A small picture that opens a media item during auto playback, for media panels that can be maximised. Those that
// float in the room can't, and make none.
// In no scene yet.
class AutoPlaybackMediaThumbnail : public engine::Component {
  RECORD(AutoPlaybackMediaThumbnail);

 public:
  void InitialiseThumbnail(GuidesMediaItem& mediaItem);  // hidden
  void SetThumbnailActiveState(bool isActive) { Owner().SetActive(isActive); }

  // For its button.
  void OnPressed();
  void OnPointerEnter() { hoverImage_->SetActive(true); }
  void OnPointerExit() { hoverImage_->SetActive(false); }

 private:
  engine::Ref<engine::UiImage> thumbnailImage_;
  engine::Ref<engine::SceneObject> hoverImage_;
  engine::Ref<GuidesMediaItem> mediaItem_;
};

}  // namespace brindlow
