#pragma once

#include <memory>

#include "engine/core/Component.h"
#include "engine/data/Record.h"
#include "inspection/pmi/PMIElement.h"

namespace engine {
class Sprite;
class UiImage;
}  // namespace engine

namespace brindlow {

// The check box of a row in the PMI panel: follows an element's state, and switches the element.
class PMIVisibilityMark : public engine::Component {
  RECORD(PMIVisibilityMark);

  void Follow(std::shared_ptr<PMIElement> element);  // or none
  void ToggleElement();

 private:
  void PMIElementVisibilityStateChanged(PMIElementVisibilityState state);

  engine::Ref<engine::UiImage> toggleOnImage_;
  std::shared_ptr<engine::Sprite> allOnSprite_, mixedSprite_;
  std::shared_ptr<PMIElement> element_;
};

}  // namespace brindlow
