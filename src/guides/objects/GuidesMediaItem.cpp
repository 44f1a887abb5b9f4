/*
 * Loads a picture or video into a panel below this object, then shows, places and scales that
 * panel for each step. Both ways of setting up wait for CreatePanel before they touch the record
 * or start monitoring steps. The active transform is the panel itself and is set only once the
 * panel is ready, so nothing that needs a pose may run earlier.
 */
#include "guides/objects/GuidesMediaItem.h"

#include <stdexcept>

#include "engine/render/Camera.h"
#include "engine/scene/Template.h"
#include "engine/ui/RectTransform.h"
#include "engine/ui/Sprite.h"
#include "guides/model/GuideDataManager.h"
#include "guides/model/StepTracker.h"
#include "guides/objects/GuideMediaManager.h"
#include "guides/ui/media/GuidesImagePanel.h"
#include "guides/ui/media/GuidesVideoPanel.h"

using namespace engine;

namespace brindlow {

namespace {

constexpr float kWidestSmallImage = 500;  // pixels

}  // namespace

Routine GuidesMediaItem::InitialiseFromData(int mediaIndex, int instanceIndex) {
  co_await CreatePanel(mediaIndex);
  DataManager().PairWithData(*this, mediaIndex, instanceIndex);
  SetActiveState(false);
  StartMonitoringSteps();
}

Routine GuidesMediaItem::InitialiseAsNew(int mediaIndex) {
  co_await CreatePanel(mediaIndex);
  // A new picture serves as its own thumbnail. A video has no image_ and keeps the general video
  // sprite.
  if (image_) thumbnail_ = image_;
  const SceneObject& head = Camera::Main()->Owner();
  activeTransform_->SetPosition(head.Position() + head.Forward() + head.Up() * 0.5f);
  DataManager().CreateNewMediaData(*this, mediaIndex);
  SetActiveState(true);
  StartMonitoringSteps();
  // Each step gets the starting pose, so the panel has a place on whichever step loads next. After
  // that it is hidden on the earlier steps.
  for (const Guid stepId : DataManager().Steps()) SavePose(stepId);
  HideInPreviousSteps();
}

Routine GuidesMediaItem::CreatePanel(int mediaIndex) {
  const Data::Media& media = *DataManager().Media().at(mediaIndex);
  name_ = media.Name();
  if (media.IsImage())
    co_await CreateImagePanel(mediaIndex);
  else if (media.IsVideo())
    co_await CreateVideoPanel(mediaIndex);
  else
    throw std::runtime_error("Unrecognised media type.");
}

Routine GuidesMediaItem::CreateImagePanel(int mediaIndex) {
  GuideMediaManager& manager = *GuideMediaManager::Instance;
  thumbnail_ = manager.ImageSprite();
  image_ = co_await manager.GetMediaImageData(mediaIndex);
  // A picture exactly 500 pixels wide still gets the small panel; one of 501 gets the large one.
  Template& panel = image_->Size().x > kWidestSmallImage ? manager.LargeImagePanel() : manager.SmallImagePanel();
  imagePanel_ = panel.Make(&Owner())->Get<GuidesImagePanel>();
  imagePanel_->Initialise(image_, name_);
  InitialiseAs(GuideObjectType::MediaItem, imagePanel_->Owner());
}

Routine GuidesMediaItem::CreateVideoPanel(int mediaIndex) {
  GuideMediaManager& manager = *GuideMediaManager::Instance;
  thumbnail_ = manager.VideoSprite();
  // If this throws, no panel has been made yet.
  const std::filesystem::path file = co_await manager.RequestMediaFile(mediaIndex);
  videoPanel_ = manager.VideoPanel().Make(&Owner())->Get<GuidesVideoPanel>();
  co_await videoPanel_->Initialise(file, name_);
  InitialiseAs(GuideObjectType::MediaItem, videoPanel_->Owner());
}

RectTransform* GuidesMediaItem::MediaRect() const {
  // Null until a panel is ready. Inactive objects are searched too, since the panel is switched
  // off on steps that don't show it.
  return activeTransform_ ? activeTransform_->GetBelow<RectTransform>(Reach::InactiveToo) : nullptr;
}

void GuidesMediaItem::Maximise() {
  if (imagePanel_) imagePanel_->Maximise();
  if (videoPanel_) videoPanel_->Maximise();
}

void GuidesMediaItem::SetActiveState(bool isActive) {
  isCurrentlyActive_ = isActive;
  activeTransform_->SetActive(isActive);
}

void GuidesMediaItem::LoadAStep(Guid stepId) {
  SetActiveState(DataManager().GetActiveState(*this, stepId));
  // Applies position and scale only; the stored angles aren't loaded, unlike in LoadPose.
  activeTransform_->SetPosition(DataManager().GetPosition(*this, stepId));
  LoadScale(stepId);
}

void GuidesMediaItem::UnloadAStep(Guid stepId) {
  SaveData(stepId);
  SetActiveState(false);
}

void GuidesMediaItem::SaveData(Guid stepId) {
  SavePose(stepId);
}

}  // namespace brindlow
