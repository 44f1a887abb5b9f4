#pragma once

namespace engine {
class RectTransform;
class UiImage;
}  // namespace engine

namespace brindlow {

// How a progress bar moves: it eases to what is reported; while nothing is reported an indicator sweeps
// along it, back and forth.
struct ProgressMotion {
  float progress = 0;            // what is reported: 0..1
  double indeterminateTime = 0;  // game time from when on it may sweep

  // Once a frame. The indicator may be absent.
  void Advance(engine::UiImage& bar, engine::RectTransform* indicator);
  // Empties the bar; the sweep begins after `delay` seconds unless something is reported.
  void Restart(engine::UiImage& bar, engine::RectTransform* indicator, double delay);

 private:
  bool isIndeterminate_ = false;
  float maxX_ = 0;      // of the sweep, in the bar's units
  float velocity_ = 0;  // of the easing
};

}  // namespace brindlow
