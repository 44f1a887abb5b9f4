#pragma once

#include <filesystem>
#include <functional>
#include <memory>

#include "engine/core/SceneObject.h"
#include "engine/data/Bytes.h"
#include "engine/render/Image.h"
#include "review/comments/CommentPlace.h"
#include "review/comments/CommentType.h"

namespace engine {
class SoundClip;
}

namespace brindlow {

class BasePlacedComment;

// The comment in the making, from the choice of its kind until it is uploaded or discarded. CommentsManager holds it.
// It stays about the same thing, whatever is opened, selected or put away meanwhile.
struct CommentDraft {
  CommentType kind = CommentType::None;
  CommentPlace place;
  engine::Ref<engine::SceneObject> model;        // the root that `place` counts from
  engine::Ref<BasePlacedComment> label;          // none unless it is attached to a part
  std::function<void(engine::Guid)> onUploaded;  // tells the checklist's step that it is for; may be empty

  std::string text;
  std::shared_ptr<const engine::Image> picture;
  std::shared_ptr<engine::SoundClip> clip;
  engine::Bytes wav;            // of the clip; empty: it is encoded for the upload
  std::filesystem::path video;  // a file

  bool HasContent() const { return !text.empty() || picture || clip || !video.empty(); }
};

}  // namespace brindlow
