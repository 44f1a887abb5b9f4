/*
 * Takes over the hand's trigger after a short wait; the next press captures the picture and gives
 * the trigger back.
 */
#include "guides/ui/comments/CommentsManagerVR.h"

#include "engine/data/Fields.h"
#include "manipulation/Pointer.h"
#include "ui/feedback/AudioFeedbackManager.h"

namespace brindlow {

COMPONENT(CommentsManagerVR, BASE(GuidesCommentsManager))

engine::Routine CommentsManagerVR::WaitForMouse() {
  co_await engine::RealSeconds(0.5);  // until the press on the button is over
  trigger_.TakeOver(*Pointer::Hand(), &GestureHandler::TriggerPressed, [this] { TriggerHandler(); });
}

void CommentsManagerVR::TriggerHandler() {
  if (AudioFeedbackManager* sounds = AudioFeedbackManager::Instance()) sounds->Tap();
  Capture();
  trigger_.End();
}

void CommentsManagerVR::DiscardComment() {
  GuidesCommentsManager::DiscardComment();
  // No press has ended the takeover if the comment is dropped before the picture.
  trigger_.End();
}

}  // namespace brindlow
