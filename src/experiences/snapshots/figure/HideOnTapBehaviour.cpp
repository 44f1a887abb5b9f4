/*
 * Plays the tap sound at the object's position, if there is an audio manager, and then deactivates
 * the object.
 */
#include "experiences/snapshots/figure/HideOnTapBehaviour.h"

#include "engine/data/Fields.h"
#include "ui/feedback/AudioFeedbackManager.h"

namespace brindlow {

COMPONENT(HideOnTapBehaviour)

void HideOnTapBehaviour::OnSelect(IGazeRay*) {
  if (AudioFeedbackManager* sounds = AudioFeedbackManager::Instance()) sounds->Tap(Owner().Position());
  Owner().SetActive(false);
}

}  // namespace brindlow
