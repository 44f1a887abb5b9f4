#pragma once

#include <memory>
#include <string>

#include "engine/core/SceneObject.h"
#include "engine/data/Record.h"

namespace engine {
class Sprite;
class UiImage;
}  // namespace engine

namespace brindlow {

class PathAnalysisDefinition;

// The base of the overview's rows: a button for the colour, and one that shows and hides.
class PathAnalysisDetailsRow : public engine::Component {
  RECORD(PathAnalysisDetailsRow);

 public:
  bool LinkedContentCurrentlyVisible() const { return linkedContentCurrentlyVisible_; }
  virtual void OnShowHidePathDisplayButtonPressed() { SetVisible(!linkedContentCurrentlyVisible_); }
  virtual void UpdatePathDisplayColor(const engine::Color& colour);
  virtual void StoreColor(const engine::Color&) {}  // the user has confirmed it
  void OnPathColorButtonPressed();
  void ResetUIState() { SetVisible(true); }

 private:
  void SetVisible(bool isVisible);

  engine::Ref<engine::UiImage> pathColorButtonImage_, pathVisualsButtonImage_;
  std::shared_ptr<engine::Sprite> visualsOffSprite_, visualsOnSprite_;
  bool linkedContentCurrentlyVisible_ = true;
};

std::string ObjectCountText(const PathAnalysisDefinition& definition);  // "2 Objects"

}  // namespace brindlow
