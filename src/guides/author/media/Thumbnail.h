#pragma once

#include <functional>
#include <memory>
#include <string>

#include "engine/core/SceneObject.h"
#include "engine/data/Record.h"
#include "guides/objects/ActivatorType.h"

namespace engine {
class Button;
class Sprite;
class UiImage;
class UiText;
}  // namespace engine

namespace brindlow {

class CADFile;
struct Shape;
class UITooltipBehaviour;

// A picture on the media panel. Pressing it puts what it shows into the guide.
class Thumbnail : public engine::Component {
  RECORD(Thumbnail);

 public:
  enum class Type { Model, Animated, Media, Shape, Tool, PointCloud };

  void Initialise(Type type, int modelIndex);  // Model or Animated
  void Initialise(int mediaIndex, std::shared_ptr<engine::Sprite> picture);
  void Initialise(const brindlow::Shape& shape);
  void Initialise(ActivatorType activator);
  void Initialise(std::shared_ptr<brindlow::CADFile> pointCloud);

  Type ThumbnailType() const { return type_; }
  const std::shared_ptr<brindlow::CADFile>& CADFile() const { return cadFile_; }  // of a model or point cloud
  // A guide holds each scan once: pressed again, its picture removes it, which this shows.
  void CheckPointCloudThumbInteractability();

  static engine::Routine LoadModel(int index);
  static engine::Routine LoadAnimatedModel(int index);
  static void LoadMedia(int index);
  static void LoadNewShape(const brindlow::Shape& shape);
  static void ToolButtonPressed(ActivatorType activatorType);
  void ShowPointCloudOverlayPanel() const;
  void PointCloudPressed() const;

 private:
  void Fill(Type type, const std::string& name, std::shared_ptr<engine::Sprite> picture, std::function<void()> action);

  engine::Ref<engine::Button> button_;
  engine::Ref<engine::UiImage> image_;
  engine::Ref<engine::UiText> caption_;
  engine::Ref<UITooltipBehaviour> tooltip_;
  std::shared_ptr<engine::Sprite> pointCloudSprite_;
  Type type_ = Type::Model;
  std::shared_ptr<brindlow::CADFile> cadFile_;
};

}  // namespace brindlow
