#pragma once

#include <functional>
#include <memory>

#include "engine/core/SceneObject.h"
#include "engine/data/Record.h"

namespace engine {
class Sprite;
class UiText;
}  // namespace engine

namespace brindlow {

class CADFile;
class ListingPicture;

// A model's row in the lists of the swap panel. Its mark shows that the model is linked, or that it is the visible one.
class SwapComponentModelEntry : public engine::Component {
  RECORD(SwapComponentModelEntry);

 public:
  void SetAlternativeModelProperties(const std::shared_ptr<CADFile>& model, std::function<void()> onSelected);
  void SetMarked(bool isMarked) { mark_->SetActive(isMarked); }
  void AlternativeModelSelected();  // its button

 private:
  engine::Ref<ListingPicture> picture_;
  std::shared_ptr<engine::Sprite> placeholder_;
  engine::Ref<engine::UiText> nameText_;
  engine::Ref<engine::SceneObject> mark_;
  std::function<void()> onSelected_;
};

}  // namespace brindlow
