/*
 * Ties a row of the list to one video and to the overview that plays it, so that a press needs no
 * lookup.
 */
#pragma once

#include <memory>

#include "engine/core/Component.h"
#include "engine/data/Record.h"
#include "layoutmodel/paths/PathAnalysisDefinition.h"

namespace engine {
class Sprite;
class UiImage;
class UiText;
}  // namespace engine

namespace brindlow {

class PathAnalysisOverviewInterface;

// One video of the recording on show.
class PathAnalysisVideoSelectionRow : public engine::Component {
  RECORD(PathAnalysisVideoSelectionRow);

 public:
  // The video must not be null, as its name and type are read at once.
  void SetLinkedInstance(std::shared_ptr<PathVideo> video, PathAnalysisOverviewInterface* overview);
  void OnRowButtonPressed();

 private:
  engine::Ref<engine::UiText> videoNameText_;
  engine::Ref<engine::UiImage> iconImage_;
  std::shared_ptr<engine::Sprite> headViewSprite_, externalViewSprite_;
  // Shared ownership keeps the video alive for as long as the row links to it.
  std::shared_ptr<PathVideo> linkedPathVideo_;
  engine::Ref<PathAnalysisOverviewInterface> linkedInterface_;
};

}  // namespace brindlow
