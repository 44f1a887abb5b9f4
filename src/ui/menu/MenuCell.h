// What the cells of a row and its quick slot have in common: look, sound and pulse.
#pragma once

#include <memory>

#include "engine/core/SceneObject.h"
#include "engine/ui/PointerEvent.h"

namespace engine {
class CanvasGroup;
class Sprite;
class UiImage;
}  // namespace engine

namespace brindlow::MenuCell {

void SetSize(engine::SceneObject& cell, engine::Vec2 size);
void SetInteractable(engine::CanvasGroup& group, bool isInteractable);        // dims it when not
void SetBackground(engine::UiImage& background, engine::Color colour);        // keeps its opacity
void SetIcon(engine::UiImage& icon, std::shared_ptr<engine::Sprite> sprite);  // none shows nothing

void PlayHoverFeedback(const engine::SceneObject& cell, const engine::PointerEvent& event);
void PlayTap(const engine::SceneObject& cell);
void HideTooltip();

}  // namespace brindlow::MenuCell
