#pragma once

#include <memory>

#include "engine/core/Component.h"
#include "engine/core/Ref.h"
#include "engine/data/Record.h"
#include "engine/math/Types.h"

namespace engine {
class Sprite;
class UiImage;
}  // namespace engine

namespace brindlow {

// Sorts a list by one of its columns; pressed again, the other way round. The list switches the others off.
class SortButton : public engine::Component {
  RECORD(SortButton);

 public:
  bool SortDescending() const { return sortDescending_; }
  bool IsCurrentSelection() const { return isCurrentSelection_; }

  void OnSortButtonPressed();
  void SetButtonSelected();
  void SetButtonUnselected();
  void SetInitialSelectedSortButton(bool sortDescending);
  void DeactivateButton();

 protected:
  void OnWake() override;

 private:
  void Initialise();
  void ShowDirection();

  engine::Ref<engine::UiImage> directionImage_;
  std::shared_ptr<engine::Sprite> upSprite_, downSprite_;
  float unselectedAlpha_ = 0.8f;
  engine::Ref<engine::UiImage> buttonImage_;
  engine::Color selectedColor_{1, 1, 1, 1}, unselectedColor_{1, 1, 1, 1};
  bool hasInitialised_ = false;
  bool sortDescending_ = true;
  bool isCurrentSelection_ = false;
};

}  // namespace brindlow
