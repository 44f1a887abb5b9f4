/*
 * Builds the thumbnails of a guide's models, media, shapes, tools and point clouds, and shows one
 * category of them at a time. Initialise starts the build in Author mode; BuildThumbnails then
 * works through the sources in turn, making hidden thumbnails that ShowPanel reveals by type.
 * allThumbnails_ holds them together, and activePanel_ remembers the chosen category for later
 * refreshes. Events from the model manager drive the progress display, and a change of point
 * clouds refreshes their thumbnails.
 */
#include "guides/author/media/MediaPanel.h"

#include <algorithm>
#include <utility>

#include "engine/core/Log.h"
#include "engine/core/SceneObject.h"
#include "engine/core/Tasks.h"
#include "engine/data/Fields.h"
#include "engine/scene/Template.h"
#include "engine/ui/Button.h"
#include "engine/ui/Sprite.h"
#include "engine/ui/Theme.h"
#include "engine/ui/Toggle.h"
#include "guides/author/menu/AuthorMenu.h"
#include "guides/author/menu/AuthorMenuManager.h"
#include "guides/author/menu/HandheldMenuPanelButton.h"
#include "guides/hands/TooltipHandler.h"
#include "guides/model/GuideData.h"
#include "guides/model/GuideDataManager.h"
#include "guides/model/GuidesManager.h"
#include "guides/objects/ActivatorType.h"
#include "guides/objects/GuideMediaManager.h"
#include "guides/objects/GuideModelsManager.h"
#include "guides/objects/PointCloudObject.h"
#include "guides/objects/Shape.h"
#include "guides/objects/ShapesManager.h"
#include "scenes/pointclouds/PointCloudManager.h"
#include "ui/messages/ProgressPanelViewModel.h"
#include "web/records/CADFile.h"

using namespace engine;

namespace brindlow {

COMPONENT(MediaPanel, BASE(GuidesBasePanel), FIELD(categoryButtons_), FIELD(progressPanel_).Required(),
          FIELD(assemblyToggle_).Required(), FIELD(cadPositionToggle_).Required(), FIELD(deleteModeToggle_).Required(),
          FIELD(thumbnailContainer_).Required(), FIELD(thumbnailPrefab_).Required(), FIELD(authorMenu_).Required(),
          FIELD(menuButton_).Required())

namespace {

// The time budget given to the slice that BuildThumbnails awaits between thumbnails, so that a
// large library doesn't hold up a frame.
constexpr double kSliceMilliseconds = 2;

// An animation is known by its type, whatever its author has named it.
bool IsAnimated(const CADFile& file) {
  return file.HasAnimationExperience() ||
         std::ranges::any_of(file.Experiences, [](const auto& experience) { return experience->Type == "Animation"; });
}

}  // namespace

void MediaPanel::OnWake() {
  // The first panel to wake takes the place; another one finds Instance set and leaves it alone.
  if (!Instance) Instance = this;
}

void MediaPanel::OnStart() {
  // A button opens the category whose enum value is its index, so the buttons must be listed in
  // the order of ActivePanel: index 3 opens Shapes. The index is captured by value, since the loop
  // variable is gone by the time of a press.
  for (size_t i = 0; i < categoryButtons_.size(); ++i)
    categoryButtons_[i]->Clicked.Add(this, [this, i] { ShowPanel(static_cast<ActivePanel>(i)); });
  cadPositionToggle_->Changed.Add(this, [](bool isOn) { GuideModelsManager::Instance->LoadsInCADPosition = isOn; });
  GuideModelsManager::Instance->LoadStarted.Add(this, &MediaPanel::ShowProgressPanel);
  GuideModelsManager::Instance->LoadEnded.Add(this, &MediaPanel::HideProgressPanel);
  PointCloudObject::CloudsChanged.Add(this, &MediaPanel::PointCloudCheck);
  InitialisePanel();
}

void MediaPanel::Initialise() {
  // A guide started in another mode builds nothing, and the build is left to a later start in
  // Author mode.
  if (GuidesManager::Instance->IsAuthorMode()) PopulateThumbnails();
  GuidesBasePanel::Initialise();
}

void MediaPanel::SetPanelActiveState(bool active) {
  // Stands before the early return, so that closing resets the toggle as well as opening.
  deleteModeToggle_->SetOn(false);
  if (!active) return ClosePanel();
  ShowPanel();
  // Colours this panel's own button as the open one, even when the menu reopens the panel without
  // going through AuthorMenu::ShowPanel.
  menuButton_->PanelOpened(this);
}

// Thumbnails ------------------------------------------------------------------------------------------

void MediaPanel::PopulateThumbnails() {
  // The exchange returns the old flag: false on the first call, which starts the build, and true
  // afterwards. The flag is set before the routine runs, so a call during the build can't start a
  // second one.
  if (!std::exchange(hasBegunThumbnails_, true)) AuthorMenuManager::Run(BuildThumbnails());
}

Thumbnail& MediaPanel::AddThumbnail() {
  SceneObject& object = *thumbnailPrefab_->Make(thumbnailContainer_);
  // Stays hidden until ShowPanel activates its category; otherwise thumbnails of several types
  // would appear together during the build.
  object.SetActive(false);
  return *allThumbnails_.emplace_back(object.Get<Thumbnail>());
}

Routine MediaPanel::BuildThumbnails() {
  using Type = Thumbnail::Type;
  TimeSlice slice(kSliceMilliseconds);
  for (int i = 0; i < std::ssize(GuideData().Models()); ++i) {
    const std::shared_ptr<CADFile> file = GuideData().GetModelCAD(i);
    // A model without a file is skipped, but i still counts it, so the following thumbnails keep
    // the index by which their model is loaded.
    if (!file) continue;
    AddThumbnail().Initialise(Type::Model, i);
    // An animated model gets two thumbnails with the same index, one in Models and one in
    // Animated, which load it in different ways.
    if (IsAnimated(*file)) AddThumbnail().Initialise(Type::Animated, i);
    co_await slice;
  }
  for (int i = 0; i < std::ssize(GuideData().Media()); ++i)
    if (GuideData().MediaExistsOnServer(i)) co_await AddMediaThumbnail(i);
  for (const Shape& shape : ShapesManager::Instance->ShapeLibrary()) {
    AddThumbnail().Initialise(shape);
    co_await slice;
  }
  for (const EnumValue& activator : EnumValuesOf(ActivatorType{}))
    AddThumbnail().Initialise(static_cast<ActivatorType>(activator.value));

  // Opens the first of Models and Media that has something to show, and otherwise Shapes. It comes
  // after the other categories are built, since ShowPanel also decides which buttons can be
  // pressed.
  if (HasThumbnails(Type::Model))
    ShowPanel(ActivePanel::Models);
  else
    ShowPanel(HasThumbnails(Type::Media) ? ActivePanel::Media : ActivePanel::Shapes);

  // Their list comes from the platform, for which the other categories need not wait.
  if (!PointCloudManager::Instance) co_return;
  const CADFiles scans = co_await PointCloudManager::Instance->PointCloudFiles();
  for (const std::shared_ptr<CADFile>& scan : scans) {
    AddThumbnail().Initialise(scan);
    co_await slice;
  }
  // Shows the current category again, which the author may have changed during the wait. This
  // enables the point cloud button if scans were found, and reveals them if that category is
  // already open.
  ShowPanel(activePanel_);
}

Routine MediaPanel::AddMediaThumbnail(int mediaIndex) {
  const std::string name = GuideData().GetMediaName(mediaIndex);
  try {
    // The picture is awaited before the thumbnail is made, so a failed read leaves no empty
    // thumbnail behind and the build goes on with the next item.
    std::shared_ptr<Sprite> picture = co_await GuideMediaManager::Instance->GetMediaImageData(mediaIndex);
    AddThumbnail().Initialise(mediaIndex, std::move(picture));
  } catch (const std::runtime_error& failure) {
    Log::Warning("[Guide] {} is not offered, since it can't be read: {}", name, failure.what());
  }
}

std::vector<Thumbnail*> MediaPanel::GetThumbnailsOfType(Thumbnail::Type thumbType) const {
  std::vector<Thumbnail*> found;
  for (Thumbnail* thumbnail : allThumbnails_)
    if (thumbnail->ThumbnailType() == thumbType) found.push_back(thumbnail);
  return found;
}

void MediaPanel::ShowPanel(ActivePanel panelToShow) {
  activePanel_ = panelToShow;
  // The cast holds only while both enums keep the same order: ActivePanel::Shapes and
  // Thumbnail::Type::Shape are both 3. A new category must be put at the same position in both.
  const auto shownType = static_cast<Thumbnail::Type>(panelToShow);
  for (Thumbnail* thumbnail : allThumbnails_) thumbnail->Owner().SetActive(thumbnail->ThumbnailType() == shownType);
  // Must follow the assignment of activePanel_, which PointCloudCheck tests.
  PointCloudCheck();
  assemblyToggle_->Owner().SetActive(panelToShow == ActivePanel::Models);
  cadPositionToggle_->Owner().SetActive(panelToShow == ActivePanel::Models);
  for (size_t i = 0; i < categoryButtons_.size(); ++i) {
    const auto type = static_cast<Thumbnail::Type>(i);
    // An empty category can't be opened by its button.
    categoryButtons_[i]->SetInteractable(HasThumbnails(type));
    categoryButtons_[i]->SetLook(type == shownType ? ControlLook::Accent : ControlLook::Plain);
  }
}

void MediaPanel::PointCloudCheck() {
  // Changes that happen while another category is open are skipped here, because ShowPanel runs
  // this check again when the point clouds are opened.
  if (activePanel_ != ActivePanel::PointClouds) return;
  for (Thumbnail* thumbnail : allThumbnails_) thumbnail->CheckPointCloudThumbInteractability();
}

// Loading models --------------------------------------------------------------------------------------

void MediaPanel::SetCADToggleEnabled(bool enabled) {
  cadPositionToggle_->SetInteractable(enabled);
}

void MediaPanel::ShowProgressPanel(const std::string& objectName) {
  TooltipHandler::HideTooltip();  // the name of the pressed thumbnail would cover it
  // Reset first, so that the new message doesn't appear with the full bar of the previous load.
  progressPanel_->SetProgress(0);
  progressPanel_->ShowProgress(fmt::format("Loading {}...", objectName));
}

void MediaPanel::HideProgressPanel() {
  progressPanel_->SetProgress(1, true);
}

}  // namespace brindlow
