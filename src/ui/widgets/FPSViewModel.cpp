/*
 * Measures the frame rate over short intervals and shows the latest, highest and lowest reading,
 * along with triangle counts. The preference, the overlay menu and the interaction menu's mode
 * together decide what is visible. Each also restarts the statistics when it brings the display
 * back, so that old extremes do not linger.
 */
#include "ui/widgets/FPSViewModel.h"

#include "engine/core/Clock.h"
#include "engine/data/Fields.h"
#include "engine/scene/Scenes.h"
#include "engine/ui/UiText.h"
#include "model/TriangleCountManager.h"
#include "ui/menu/InteractionMenuManager.h"
#include "ui/menu/OverlayMenuManager.h"
#include "web/PreferenceManager.h"

using namespace engine;

namespace brindlow {

COMPONENT(FPSViewModel, FIELD(triangleValuesCanvas_).Required(), FIELD(triangleValues_).Required(),
          FIELD(fpsValuesCanvas_).Required(), FIELD(fpsValues_).Required(), FIELD(updateInterval_),
          METHOD(RefreshVisiblity), METHOD(ResetValues))

void FPSViewModel::OnWake() {
  SetInteractionMenuManager(InteractionMenuManager::Instance);
  // The menu manager may not exist yet at wake, so each scene load tries again.
  Scenes::Loaded().Add(this, &FPSViewModel::SceneLoaded);
  RefreshVisiblity();
  if (OverlayMenuManager* overlay = OverlayMenuManager::Instance)
    overlay->OverlayMenuActiveStateChanged.Add(this, &FPSViewModel::OverlayMenuChanged);
}

void FPSViewModel::SceneLoaded(Scene*) {
  SetInteractionMenuManager(InteractionMenuManager::Instance);
}

void FPSViewModel::SetInteractionMenuManager(InteractionMenuManager* menu) {
  // Keeps the first manager found, so repeated scene loads do not subscribe twice.
  if (interactionMenuManager_ || !menu) return;
  interactionMenuManager_ = menu;
  menu->MenuModeChanged.Add(this, &FPSViewModel::MenuModeChanged);
  // The event reports later changes only, so the current mode is applied by hand.
  MenuModeChanged(menu->InteractionMenuMode());
}

void FPSViewModel::MenuModeChanged(InteractionMenuMode mode) {
  const bool isInUse = mode != InteractionMenuMode::NoInteraction;
  triangleValuesCanvas_->SetActive(isInUse);
  // The frame rate stays visible without interaction; only the triangles are hidden.
  fpsValuesCanvas_->SetActive(true);
  if (isInUse) ResetValues();
}

// Closing the overlay asks the preference again, so a display that is switched off does not
// reappear.
void FPSViewModel::OverlayMenuChanged(bool isOpen) {
  if (isOpen)
    Owner().SetActive(false);
  else
    RefreshVisiblity();
}

void FPSViewModel::RefreshVisiblity() {
  const bool isShown = PreferenceManager::Instance().IsFrameRateEnabled();
  Owner().SetActive(isShown);
  SetEnabled(isShown);
  if (isShown) ResetValues();
}

void FPSViewModel::ResetValues() {
  frames_ = triangles_ = 0;
  time_ = fps_ = max_ = 0;
  // Starts high so that the first reading replaces it: 72 becomes both the minimum and the
  // maximum.
  min_ = 1000;
}

bool FPSViewModel::Show() {
  if (Owner().IsActive()) return false;
  ResetValues();
  // Clears the old text, which would otherwise stay until the first interval ends.
  fpsValues_->SetText("");
  triangleValues_->SetText("");
  SetEnabled(true);
  Owner().SetActive(true);
  // An inactive parent would keep this object hidden even though it is active itself.
  if (Owner().Parent()) Owner().Parent()->SetActive(true);
  return true;
}

bool FPSViewModel::Hide() {
  if (!Owner().IsActive()) return false;
  Owner().SetActive(false);
  return true;
}

void FPSViewModel::OnUpdate() {
  ++frames_;
  time_ += Clock::Step();
  // The reading is an average over the interval: 46 frames in 0.51 seconds give 90.2. Dividing by
  // the measured time accounts for the overshoot.
  if (time_ > updateInterval_) {
    fps_ = static_cast<float>(frames_) / time_;
    max_ = std::max(max_, fps_);
    min_ = std::min(min_, fps_);
    fpsValues_->SetText(fmt::format("{:.1f}\n{:.1f}\n{:.1f}", fps_, max_, min_));
    frames_ = 0;
    time_ = 0;
  }
  ShowTriangles();
}

void FPSViewModel::ShowTriangles() {
  const TriangleCountManager& counts = TriangleCountManager::Instance();
  // Skips rebuilding the text on frames where the total is unchanged.
  if (counts.TrianglesTotal() == triangles_) return;
  triangles_ = counts.TrianglesTotal();
  triangleValues_->SetText(TriangleText(triangles_) + "\n" + TriangleText(counts.TrianglesInstanced()));
}

// The floating-point divisors keep the decimal: 12345 gives "12.3k" and 1234567 gives "1.2M".
std::string FPSViewModel::TriangleText(int triangles) {
  if (triangles <= 9999) return fmt::format("{}", triangles);
  if (triangles <= 999999) return fmt::format("{:.1f}k", triangles / 1000.0);
  return fmt::format("{:.1f}M", triangles / 1000000.0);
}

}  // namespace brindlow
