#pragma once

namespace engine {
class SceneObject;
}

namespace brindlow {

// Called when the left trigger, which calls `menu`, was pressed. False when its ray is on the button or title bar of
// another panel, which the press is for. Otherwise the press is the menu's alone, also where the ray rests on its
// cells or on the label of a ruler or comment.
bool TakeMenuTrigger(const engine::SceneObject& menu);

}  // namespace brindlow
