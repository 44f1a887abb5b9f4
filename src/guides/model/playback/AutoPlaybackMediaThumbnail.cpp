/*
 * Ties a thumbnail to one media item: initialising stores the item, shows its picture and leaves
 * the thumbnail inactive, and a later press maximises that item.
 */
#include "guides/model/playback/AutoPlaybackMediaThumbnail.h"

#include "engine/data/Fields.h"
#include "engine/ui/Sprite.h"
#include "engine/ui/UiImage.h"
#include "guides/objects/GuidesMediaItem.h"

namespace brindlow {

COMPONENT(AutoPlaybackMediaThumbnail, FIELD(thumbnailImage_).Required(), FIELD(hoverImage_).Required(),
          METHOD(OnPressed), METHOD(OnPointerEnter), METHOD(OnPointerExit))

void AutoPlaybackMediaThumbnail::InitialiseThumbnail(GuidesMediaItem& mediaItem) {
  mediaItem_ = &mediaItem;
  thumbnailImage_->SetSprite(mediaItem.Thumbnail());
  SetThumbnailActiveState(false);
}

void AutoPlaybackMediaThumbnail::OnPressed() {
  // A press before InitialiseThumbnail has no item and does nothing.
  if (mediaItem_) mediaItem_->Maximise();
}

}  // namespace brindlow
