#pragma once

#include <functional>
#include <memory>

#include "engine/core/Component.h"
#include "engine/core/SceneObject.h"
#include "engine/data/Record.h"

namespace engine {
class UiImage;
class UiText;
}  // namespace engine

namespace brindlow {

class CachedFile;

// A file in the ManageCachePanel. It fills itself in when it is first scrolled into view.
class CachedFileRow : public engine::Component {
  RECORD(CachedFileRow);

 public:
  void SetLinkedFile(std::shared_ptr<CachedFile> file, std::function<void()> onDelete);
  void OnDeleteButtonClicked();

 protected:
  void OnWake() override;

 private:
  engine::Ref<engine::UiImage> thumbnailImage_, relatedContentThumbnailImage_;
  engine::Ref<engine::UiText> fileNameText_, detailsText_, guidText_, fileSizeText_, dateDownloadedText_;
  engine::Ref<engine::SceneObject> deleteButton_;
  std::shared_ptr<CachedFile> linkedCachedFile_;
  std::function<void()> onDelete_;
};

}  // namespace brindlow
