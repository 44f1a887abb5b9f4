/*
 * Moves one tool's model between the hand and the container, and holds its width. Equipping
 * initialises the tool on first use, changes the parent, applies the stored offsets and then,
 * given a grip locator and an anchor, lines the two up. Text, slider and preset widths are kept
 * separately, and toolWidthType_ tells which one counts.
 */
#include "layout/editing/tools/LayoutTool.h"

#include "engine/core/Log.h"
#include "engine/data/Fields.h"
#include "engine/ui/Sprite.h"
#include "input/player/DeviceManager.h"
#include "layout/editing/tools/ToolManager.h"

namespace brindlow {

COMPONENT(LayoutTool, FIELD(toolName_), FIELD(toolIcon_), FIELD(toolDescription_), FIELD(widthIndex_),
          FIELD(availableWidths_), FIELD(toolObject_).Required(), FIELD(rayOrigin_).Required(), FIELD(toolGripLocator_))

void LayoutTool::Initialise() {
  // SetEquippedState calls this every time, and the colour event must be subscribed to once.
  if (std::exchange(hasInitialised_, true)) return;
  if (!availableWidths_.empty()) SetCurrentWidthIndex(widthIndex_);
  ToolManager::Instance->ToolColorChanged.Add(this, &LayoutTool::OnToolColorChanged);
  SetToolActiveState(false);
}

// In the hand -----------------------------------------------------------------------------------------

void LayoutTool::SetEquippedState(bool isEquipped) {
  Initialise();
  const ToolManager& manager = *ToolManager::Instance;
  toolObject_->SetParent(isEquipped ? manager.ToolSlot() : manager.ToolContainer(), engine::KeepPose::Local);
  // The offsets are relative to the new parent, so they follow SetParent.
  toolObject_->SetLocalPosition(positionOffset_);
  toolObject_->SetLocalAngles(rotationOffset_);
  if (isEquipped && toolGripLocator_ && manager.ToolAnchorTransform()) AlignGripWith(*manager.ToolAnchorTransform());
  SetToolActiveState(isEquipped);
}

void LayoutTool::AlignGripWith(const engine::SceneObject& anchor) {
  // The grip's rotation as seen from the model, which stays the same however the model is turned.
  const engine::Quat gripInModel = glm::inverse(toolObject_->Rotation()) * toolGripLocator_->Rotation();
  // The grip ends up at the anchor's rotation, as the inverse cancels its own. About one axis, a
  // grip at 30 degrees and an anchor at 90 turn the model to 60.
  toolObject_->SetRotation(anchor.Rotation() * glm::inverse(gripInModel));
  // Follows the rotation, which swings the grip around the model's origin. A grip at x 0.3 and an
  // anchor at 0.5 shift the model by 0.2.
  toolObject_->SetPosition(toolObject_->Position() + anchor.Position() - toolGripLocator_->Position());
}

// Only stored; the model takes them at the next SetEquippedState.
void LayoutTool::SetValues(engine::Vec3 positionOffset, engine::Vec3 rotationOffset) {
  positionOffset_ = positionOffset;
  rotationOffset_ = rotationOffset;
}

void LayoutTool::SetValuesForHeadset(const HandOffsets& offsets) {
  using enum DevicePlatform;
  // A platform in neither list keeps the offsets it had.
  const DevicePlatform family = DeviceManager::Instance->CurrentDevicePlatform();
  if (family == Vive || family == HTCFocus3)
    SetValues(offsets.vivePosition, offsets.angles);
  else if (family == Oculus || family == Index || family == WindowsMR)
    SetValues(offsets.position, offsets.angles);
}

// Width -----------------------------------------------------------------------------------------------

float LayoutTool::CurrentWidth() const {
  if (toolWidthType_ == WidthType::Text) return currentWidthText_;
  return toolWidthType_ == WidthType::Slider ? currentWidthSlider_ : currentWidthPreset_;
}

void LayoutTool::SetCurrentWidthIndex(int index) {
  // With three widths, 0 to 2 are accepted; any other index is logged and the current width stays.
  if (index < 0 || index >= std::ssize(availableWidths_))
    return engine::Log::Error("Width Index out of bounds for tool {}", toolObject_->Name());
  widthIndex_ = index;
  toolWidthType_ = WidthType::Preset;
  currentWidthPreset_ = availableWidths_[index];
}

// For Preset the metres are ignored, and the last preset width counts again.
void LayoutTool::SetWidth(float metres, WidthType type) {
  if (type == WidthType::Text) currentWidthText_ = metres;
  if (type == WidthType::Slider) currentWidthSlider_ = metres;
  toolWidthType_ = type;
}

}  // namespace brindlow
