/*
 * Turns a model, media item, shape, tool or point cloud into a picture with a caption, a tooltip
 * and an action. The Initialise overloads gather these and pass them to Fill, which sets the
 * controls and connects the button. A press then goes to the manager of that kind of object; loads
 * that take time run on AuthorMenuManager, so hiding the menu doesn't end them. Point clouds
 * differ in that a press may also remove them, so their picture and tooltip are refreshed from the
 * guide.
 */
#include "guides/author/media/Thumbnail.h"

#include "engine/data/Fields.h"
#include "engine/ui/Button.h"
#include "engine/ui/Sprite.h"
#include "engine/ui/Toggle.h"
#include "engine/ui/UiImage.h"
#include "engine/ui/UiText.h"
#include "guides/author/media/MediaPanel.h"
#include "guides/author/menu/AuthorMenuManager.h"
#include "guides/model/GuideData.h"
#include "guides/model/GuideDataManager.h"
#include "guides/model/GuidesManager.h"
#include "guides/objects/GuideMediaManager.h"
#include "guides/objects/GuideModelsManager.h"
#include "guides/objects/PointCloudObject.h"
#include "guides/objects/Shape.h"
#include "guides/objects/ShapesManager.h"
#include "guides/objects/Toolbox.h"
#include "scenes/pointclouds/PointCloudReadManager.h"
#include "scenes/pointclouds/PointCloudUI.h"
#include "ui/tooltips/HoverTooltips.h"
#include "web/records/CADFile.h"

using namespace engine;

namespace brindlow {

COMPONENT(Thumbnail, FIELD(button_).Required(), FIELD(image_).Required(), FIELD(caption_).Required(),
          FIELD(tooltip_).Required(), FIELD(pointCloudSprite_).Required())

void Thumbnail::Fill(Type type, const std::string& name, std::shared_ptr<Sprite> picture,
                     std::function<void()> action) {
  type_ = type;
  // Without a picture the image keeps the sprite it already has.
  if (picture) image_->SetSprite(std::move(picture));
  caption_->SetText(name);
  tooltip_->SetDescription(name);
  // Adds a handler without removing an earlier one, so a thumbnail is to be initialised once; a
  // second time would make one press act twice.
  button_->Clicked.Add(this, std::move(action));
}

void Thumbnail::Initialise(Type type, int modelIndex) {
  cadFile_ = GuideData().GetModelCAD(modelIndex);
  // The lambda keeps the type and index by value and needs nothing from the thumbnail when
  // pressed.
  Fill(type, GuideData().GetModelName(modelIndex), GuideData().GetModelThumbnail(modelIndex), [type, modelIndex] {
    AuthorMenuManager::Run(type == Type::Animated ? LoadAnimatedModel(modelIndex) : LoadModel(modelIndex));
  });
}

void Thumbnail::Initialise(int mediaIndex, std::shared_ptr<Sprite> picture) {
  Fill(Type::Media, GuideData().GetMediaName(mediaIndex), std::move(picture), [mediaIndex] { LoadMedia(mediaIndex); });
}

void Thumbnail::Initialise(const brindlow::Shape& shape) {
  // The shape is captured as a copy, since the referenced one need not live until the press.
  Fill(Type::Shape, shape.Name, shape.Sprite, [shape] { LoadNewShape(shape); });
}

void Thumbnail::Initialise(ActivatorType activator) {
  Fill(Type::Tool, std::string(EnumText(activator)), Toolbox::Instance->ToolSprite(activator),
       [activator] { ToolButtonPressed(activator); });
  // Must come after Fill, which puts the enum's text into both caption and tooltip. The tooltip
  // keeps that text while the caption gets the toolbox's own.
  caption_->SetText(Toolbox::Instance->ToolCaption(activator));
}

void Thumbnail::Initialise(std::shared_ptr<brindlow::CADFile> pointCloud) {
  // Stored before Fill, whose arguments read the name from it. The press handler uses the same
  // member later.
  cadFile_ = std::move(pointCloud);
  Fill(Type::PointCloud, cadFile_->Name, pointCloudSprite_, [this] { PointCloudPressed(); });
}

void Thumbnail::CheckPointCloudThumbInteractability() {
  // The type is tested first: cadFile_ is needed below, and a point cloud's Initialise has set it.
  // Without guide data there is nothing to look the scan up in.
  if (type_ != Type::PointCloud || !GuidesManager::Instance->HasGuideData()) return;
  const bool isInGuide = GuideData().PointCloudAlreadyLoaded(cadFile_->Id);
  image_->SetSprite(isInGuide ? Sprite::Icon("delete") : pointCloudSprite_);
  // For a scan named Hall this reads "Remove Hall from the guide" while the guide holds it, and
  // "Hall" otherwise.
  tooltip_->SetDescription(isInGuide ? fmt::format("Remove {} from the guide", cadFile_->Name) : cadFile_->Name);
}

// What a press does -----------------------------------------------------------------------------------

Routine Thumbnail::LoadModel(int index) {
  // Read at the press, not when the thumbnail is made. The toggle is inverted: with assembly on,
  // asComponent is false.
  const bool asComponent = !MediaPanel::Instance->AssemblyToggle()->IsOn();
  co_await GuideModelsManager::Instance->LoadModel(index, GuideModelsManager::kNewInstance, asComponent);
}

Routine Thumbnail::LoadAnimatedModel(int index) {
  co_await GuideModelsManager::Instance->LoadAnimatedModel(index, GuideModelsManager::kNewInstance);
}

void Thumbnail::LoadMedia(int index) {
  AuthorMenuManager::Run(GuideMediaManager::Instance->CreateNewMediaItem(index));
}

void Thumbnail::LoadNewShape(const brindlow::Shape& shape) {
  ShapesManager::Instance->LoadNewShape(shape);
}

void Thumbnail::ToolButtonPressed(ActivatorType activatorType) {
  Toolbox::Instance->CreateNewToolActivator(activatorType);
}

void Thumbnail::PointCloudPressed() const {
  // A null result means that the guide doesn't hold this scan yet, so the overlay panel is opened
  // for it instead.
  if (PointCloudObject* scan = GuideData().LoadedPointCloud(cadFile_->Id))
    scan->Delete();
  else
    ShowPointCloudOverlayPanel();
}

void Thumbnail::ShowPointCloudOverlayPanel() const {
  PointCloudReadManager& reader = *PointCloudReadManager::Instance;
  // SetFile takes the line interval along with the file, so the reader's present interval is
  // handed back to keep it. The file is set before the overlay opens.
  reader.SetFile(cadFile_, reader.ReadOneLineInEveryX());
  PointCloudUI::Instance->SetPointCloudOverlayPanelActive(true);
}

}  // namespace brindlow
