/*
 * Keeps the shapes that a guide uses and the placed copies of each. A shape owns its instances,
 * and each instance points back to its shape and, once linked, to the object in the scene. An
 * instance read from a document has no such object until SetLinkedShape is called, while
 * CreateNewShapeInstance makes one that is linked from the start.
 */
#pragma once

#include "guides/model/records/StepDataCollection.h"
#include "guides/objects/ShapeType.h"

namespace brindlow::Data {

class Shape;

// One placed copy of a shape.
class ShapeInstance : public SteppedRecord {
  TEXT_PROPERTY(Label)
  PROPERTY(brindlow::ShapeAnimationType, ShapeAnimationType, brindlow::ShapeAnimationType::None)
  PROPERTY(brindlow::HandType, HandType, brindlow::HandType::OpenHand)
  PROPERTY(int, BlendState)  // of an arrow: the number of its ArrowCurvature
  PROPERTY(engine::Color, Color, 1, 0, 0, 1)

 public:
  ShapeInstance(const GuideXML::ShapeInstance& read, Data::Shape& shape);
  ShapeInstance(Data::Shape& shape, GuideShape& shapeObject);

  Data::Shape& Shape() const { return *shape_; }
  const engine::Ref<GuideShape>& LinkedShape() const { return linkedShape_; }
  void SetLinkedShape(Data::Shape& shape, GuideShape& shapeObject);

 private:
  Data::Shape* shape_;
  engine::Ref<GuideShape> linkedShape_;
};

// A shape of the library that the guide uses.
class Shape {
  PROPERTY(SpritePtr, Thumbnail)

 public:
  explicit Shape(const GuideXML::Shape& read);
  Shape(std::string name, SpritePtr thumbnail, ShapeType type)
      : Thumbnail_(std::move(thumbnail)), name_(std::move(name)), type_(type) {}
  // The instances hold the address of their shape, which a copied or moved shape would not share.
  Shape(const Shape&) = delete;

  static ShapeType GetTypeFromString(std::string_view name);  // else Arrow, with an error in the log

  const std::string& Name() const { return name_; }
  ShapeType Type() const { return type_; }
  const RecordList<ShapeInstance>& Instances() const { return instances_; }
  ShapeInstance& CreateNewShapeInstance(GuideShape& shapeObject) { return Append(instances_, *this, shapeObject); }
  // Destroys the instance, so a reference from CreateNewShapeInstance ends here. An instance of
  // another shape is left alone.
  void RemoveShape(const ShapeInstance& record) { Remove(instances_, record); }

 private:
  std::string name_;
  ShapeType type_;
  RecordList<ShapeInstance> instances_;
};

}  // namespace brindlow::Data
