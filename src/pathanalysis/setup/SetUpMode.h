#pragma once

// What motion analysis and the set-up of animations both switch while they are on.
namespace brindlow {

class InteractionMenuToggle;

namespace SetUpMode {

// Leaves the table top, ends the active tool, blocks the other panels and keeps moves out of the undo history.
void Begin();
void End();

// A page's toggle for picking components excludes the layout's tools, and they exclude it.
void JoinToolToggles(InteractionMenuToggle& toggle);
void LeaveToolToggles(InteractionMenuToggle* toggle);

}  // namespace SetUpMode
}  // namespace brindlow
