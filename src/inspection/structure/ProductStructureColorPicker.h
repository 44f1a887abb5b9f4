#pragma once

#include <functional>

#include "engine/core/SceneObject.h"
#include "engine/data/Record.h"

namespace engine {
class ColorPicker;
class UiImage;
}  // namespace engine

namespace brindlow {

// The colour picker beside the product structure panel, for an outline or for the default colour of outlines. It has
// one user at a time: opening it closes it for the one before.
class ProductStructureColorPicker : public engine::Component {
  RECORD(ProductStructureColorPicker);

 public:
  using Closed = std::function<void(bool panelCloseButtonPressed)>;
  struct Request {
    const engine::SceneObject* beside = nullptr;  // it opens at this height
    engine::Color initial;
    bool isForDefaultColour = false;
    std::function<void(engine::Color)> onValueChanged;  // may be empty
    Closed onClosed;
  };

  void ShowColorPicker(Request request);
  void CloseColorPicker(bool panelCloseButtonPressed);
  void SetColorPicker(engine::Color colour, bool initialColor);
  void SetServerDefaultColor(engine::Color colour) { serverDefaultColor_ = colour; }
  // An outline returns to the user's default colour, and the default colour to the site's.
  void ResetToDefaultColor();

  engine::Color CurrentColor() const;
  bool ColorChanged() const;  // from the initial one
  void OnValueChanged(engine::Color colour);

 private:
  engine::Color DefaultColor() const;

  engine::Ref<engine::ColorPicker> colorPicker_;
  engine::Ref<engine::UiImage> defaultColorIndicator_;
  engine::Color serverDefaultColor_{0, 1, 1, 1};
  Request request_;
};

bool AreSameColour(const engine::Color& a, const engine::Color& b);

}  // namespace brindlow
