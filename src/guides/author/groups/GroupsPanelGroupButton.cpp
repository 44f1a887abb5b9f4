/*
 * Fills a list row with a group's name and picture, and passes a press on to the groups panel
 * through NodeGroupManager.
 */
#include "guides/author/groups/GroupsPanelGroupButton.h"

#include "engine/data/Fields.h"
#include "engine/ui/Sprite.h"
#include "engine/ui/UiImage.h"
#include "engine/ui/UiText.h"
#include "guides/author/groups/GroupsPanel.h"
#include "guides/author/groups/NodeGroupManager.h"
#include "guides/objects/AssemblyNodeGroup.h"
#include "guides/objects/GuideObjectEvents.h"
#include "guides/objects/GuidesObject.h"

using namespace engine;

namespace brindlow {

COMPONENT(GroupsPanelGroupButton, FIELD(groupNameText_).Required(), FIELD(thumbnailImage_).Required(),
          FIELD(noThumbnailSprite_).Required(), METHOD(OnButtonPressed))

void GroupsPanelGroupButton::Initialise(AssemblyNodeGroup& group) {
  group_ = &group;
  groupNameText_->SetText(group.Name());
  ShowThumbnail(group);
  // A row can be initialised again for another group. Without this it would listen twice and be
  // called twice for each change.
  GuideObjectEvents::Changed.RemoveAll(this);
  GuideObjectEvents::Changed.Add(this, &GroupsPanelGroupButton::ShowThumbnail);
}

void GroupsPanelGroupButton::ShowThumbnail(GuidesObject& changed) {
  // The event is raised for any changed object, so each row sorts out its own group.
  if (&changed != group_.Get()) return;
  const std::shared_ptr<Sprite> picture = changed.Thumbnail();
  // A group without a picture gets the placeholder, which also replaces a picture that has since
  // been taken away.
  thumbnailImage_->SetSprite(picture ? picture : noThumbnailSprite_);
}

void GroupsPanelGroupButton::OnButtonPressed() {
  // The group may have been deleted while its row was still in the list.
  if (group_) NodeGroupManager::Instance->GroupsPanel()->OnGroupButtonPressed(*group_);
}

}  // namespace brindlow
