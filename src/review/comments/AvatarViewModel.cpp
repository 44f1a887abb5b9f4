/*
 * Places a figure where a comment's author stood and draws a line from it to what the comment is
 * about. Show takes the recorded values over once; after that each update copies the model root's
 * pose and scale, so the figure moves with the model. Hiding near the viewer affects the figure
 * and the line, while Hide and SetVisualsEnabledState switch the whole object.
 */
#include "review/comments/AvatarViewModel.h"

#include "engine/data/Fields.h"
#include "engine/render/Camera.h"
#include "engine/render/LineRenderer.h"
#include "engine/ui/UiText.h"
#include "model/tree/AssemblyManager.h"
#include "review/comments/CommentsManager.h"
#include "review/comments/placed/BasePlacedComment.h"
#include "shell/StringExtensions.h"

using namespace engine;

namespace brindlow {

COMPONENT(AvatarViewModel, FIELD(avatarModel_).Required(), FIELD(centrePoint_).Required(), FIELD(userName_).Required(),
          FIELD(lineRenderer_).Required(), FIELD(offset_))

void AvatarViewModel::Show(const SessionComment& comment) {
  const float unit = CommentsManager::CommentUnitScale();
  displayingForComment_ = true;
  commentId_ = comment.Id;
  userName_->SetText(comment.Author);
  // Recorded positions are brought to scene units here: with a unit of 0.001, a coordinate of 1500
  // becomes 1.5.
  modelPosition_ = StringExtensions::ToVector3(comment.ModelPosition) * unit;
  avatarModel_->SetLocalPosition(StringExtensions::ToVector3(comment.UserPosition) * unit);
  avatarModel_->SetLocalAngles(StringExtensions::ToVector3(comment.UserRotation));
  Owner().SetActive(true);
  // Run at once, so the figure isn't seen for a moment at its former place.
  OnUpdate();
}

void AvatarViewModel::Hide() {
  displayingForComment_ = false;
  Owner().SetActive(false);
}

void AvatarViewModel::SetVisualsEnabledState(bool isEnabled) {
  // Without the check, switching visuals back on would bring up a figure that Hide has put away.
  if (displayingForComment_) Owner().SetActive(isEnabled);
}

const std::string& AvatarViewModel::UserName() const {
  return userName_->Text();
}

void AvatarViewModel::OnUpdate() {
  // Comes before the distance test, which should use this update's pose.
  FollowModel();
  const Camera* camera = Camera::Main();
  // Without a main camera there is no distance to test, and the figure is shown.
  const bool isShown = !camera || glm::distance(centrePoint_->Position(), camera->Owner().Position()) > offset_;
  avatarModel_->SetActive(isShown);
  lineRenderer_->SetEnabled(isShown);
}

void AvatarViewModel::FollowModel() {
  // A scale of zero would break the division below. With no usable root the last pose is simply
  // kept.
  if (const SceneObject* root = AssemblyManager::Instance().Root(); root && root->WorldScale().x > 0) {
    Owner().SetPose(root->Position(), root->Rotation());
    Owner().SetLocalScale(root->WorldScale());
    avatarModel_->SetLocalScale(Vec3(1 / root->WorldScale().x));  // people keep their size
  }
  // The position of a placed comment counts from its mesh, not from the root.
  const CommentsManager* manager = CommentsManager::Instance;
  // Looked up at each update, since the placed comment may appear or go while the figure is shown.
  // Without one, the line ends at the recorded model position.
  const BasePlacedComment* label = manager ? manager->FindPlacedComment(commentId_) : nullptr;
  const Vec3 ends[] = {avatarModel_->Position(),
                       label ? label->GetAttachmentPointPosition() : Owner().ToWorld(modelPosition_)};
  lineRenderer_->SetPoints(ends);
}

}  // namespace brindlow
