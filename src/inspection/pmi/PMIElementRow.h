#pragma once

#include <functional>
#include <memory>

#include "engine/core/Component.h"
#include "engine/data/Record.h"
#include "inspection/pmi/PMIElement.h"

namespace engine {
class LayoutElement;
class Sprite;
class UiImage;
class UiText;
}  // namespace engine

namespace brindlow {

class PMIVisibilityMark;

// Shows one entry of a PMIElementList for as long as that is in view.
class PMIElementRow : public engine::Component {
  RECORD(PMIElementRow);

  // `definition` owns the entry's element, and is kept alive until the row is unlinked.
  void LinkElementRow(const PMIListEntry& entry, const std::shared_ptr<PMIElement>& definition,
                      std::function<void()> toggleExpansion);
  void UnlinkElementRow();

  void OnPMIElementVisibilityPressed();
  void OnExpandPMIStatePresssed();

 private:
  engine::Ref<engine::UiText> pmiElementText_;
  engine::Ref<engine::LayoutElement> indentOffsetElement_;
  engine::Ref<engine::SceneObject> expandState_;
  engine::Ref<engine::UiImage> expandStateImage_;
  std::shared_ptr<engine::Sprite> expandedSprite_, collapsedSprite_;
  engine::Ref<PMIVisibilityMark> visibilityMark_;
  float indentValue_ = 15;  // for each row above it in the tree
  std::function<void()> toggleExpansion_;
};

}  // namespace brindlow
