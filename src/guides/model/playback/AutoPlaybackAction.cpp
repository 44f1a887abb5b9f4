/*
 * Gives each kind of playback action its button text and the one call that it makes on its target.
 * The target is held from registration until the user's press and is tested only then.
 */
#include "guides/model/playback/AutoPlaybackAction.h"

#include "guides/objects/GhostParent.h"
#include "guides/objects/GuidesMediaItem.h"
#include "guides/objects/ToolActivator.h"

namespace brindlow {

// The type also decides the place in the queue: the manager sorts a step's actions by it, and
// media come first.
ShowMedia::ShowMedia(GuidesMediaItem& media)
    : AutoPlaybackAction(AutoPlaybackActionType::Media, "View Media"), MediaToShow(&media) {}

void ShowMedia::DoAction() {
  if (MediaToShow) MediaToShow->Maximise();
}

SelectPart::SelectPart(IGuideSelectable& selectable)
    : AutoPlaybackAction(AutoPlaybackActionType::Selection, "Select Part"), Selectable(&selectable) {}

void SelectPart::DoAction() {
  if (Selectable) Selectable->Select();
}

UseTool::UseTool(ToolActivator& activator)
    : AutoPlaybackAction(AutoPlaybackActionType::Tool, "Use Tool"), Activator(&activator) {}

// The part that it drives moves with an action of its own.
void UseTool::DoAction() {
  if (Activator) Activator->Activate(/*activateAutoMove*/ false);
}

MovePart::MovePart(GhostParent& part)
    : AutoPlaybackAction(AutoPlaybackActionType::Ghost, "Move Part"), PartToMove(&part) {}

void MovePart::DoAction() {
  if (PartToMove) PartToMove->ActivateAutoMove(/*triggerOthers*/ false);
}

}  // namespace brindlow
