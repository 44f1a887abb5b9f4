#pragma once

#include "review/comments/CommentsManager.h"
#include "shell/ApplicationManager.h"
#include "shell/SessionState.h"
#include "web/WebClientManager.h"
#include "WholeProgram.h"

// From the start screen: presents the gear drive in a new session, with the comments panel open to the left.
inline constexpr const char* kPresentGearDrive = R"(
    allow error "AutoSavedSession Complete"
    include open-lobby
    click "Create session"
    wait for ModelBrowser 60
    look at 0 1.6 10
    include choose-model "Gear drive GU 250"
    click "ModelOverlay > Visualisation"
    include place-model
    include open-comments -3)";

// Stores a comment on the session's model, as another client of the platform would.
inline engine::Guid StoreComment(brindlow::CommentData comment) {
  comment.sessionName = brindlow::SessionState::Instance().SessionName();
  comment.modelId = brindlow::ApplicationManager::Instance().CurrentBaseCADFile()->Id;
  return brindlow::WebClientManager::Instance()->UploadCommentAsync(comment, {}, false).Result().Result.value();
}
