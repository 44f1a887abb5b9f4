// Small components, each for one thing.
#pragma once

#include <memory>

#include "engine/core/Component.h"
#include "engine/core/Ref.h"
#include "engine/data/Record.h"

namespace engine {
class RectTransform;
}

namespace brindlow {

// Removes what only the authored scene needs.
class DestroyOnStart : public engine::Component {
  RECORD(DestroyOnStart);

 protected:
  void OnStart() override;
};

// Marks a renderer whose part the user has hidden, for tools that switch renderers for reasons of their own.
class HiddenItem : public engine::Component {
  RECORD(HiddenItem);
};

// While it is on, bent canvases are in use.
class CurvedCanvasHandler : public engine::Component {
  RECORD(CurvedCanvasHandler);

 protected:
  void OnEnable() override;
  void OnDisable() override;
};

// Never lets a ray's drag leave the scroll bar on its object pressed.
class ScrollBarFix : public engine::Component {
  RECORD(ScrollBarFix);

 protected:
  void OnEnable() override;
  void OnDisable() override;

 private:
  void BarChanged(float);
};

// The text on its object tells the program's version.
class VersionNumberTextDisplay : public engine::Component {
  RECORD(VersionNumberTextDisplay);

 protected:
  void OnStart() override;
};
class VersionNumber : public VersionNumberTextDisplay {
  RECORD(VersionNumber);
};

// Puts a box slider's handle in its place once the slider is laid out.
class BoxSliderHandleFixer : public engine::Component {
  RECORD(BoxSliderHandleFixer);

 protected:
  void OnStart() override;

 private:
  engine::Routine Centre();
};

// Moves a text that is too long for its place along, while it is switched on.
class HorizontalTextScroller : public engine::Component {
  RECORD(HorizontalTextScroller);

 public:
  void SetTextScrollingActive(bool isActive);
  void SetMinSizeToScroll(float size) { minSizeToScroll_ = size; }

 private:
  engine::Routine Scroll();

  float scrollSpeed_ = 1;  // units a second
  float minSizeToScroll_ = 1;
  engine::Ref<engine::RectTransform> textToScrollRect_;
  bool allowZeroSize_ = true;
  bool textScrollingActive_ = false;
  bool currentlyScrolling_ = false;
};

}  // namespace brindlow
