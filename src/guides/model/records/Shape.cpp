/*
 * Turns the shapes of a guide document into run-time records: a shape first settles its own type,
 * then builds its instances, which ask for that type to know how to read their fields.
 */
#include "guides/model/records/Shape.h"

#include "engine/core/Log.h"
#include "engine/data/Text.h"
#include "guides/objects/GuideShape.h"
#include "shell/ColorExtensions.h"

namespace brindlow::Data {

using engine::ParseEnum;

ShapeInstance::ShapeInstance(const GuideXML::ShapeInstance& read, Data::Shape& shape)
    : SteppedRecord(SkipEmptySteps(ReadSteps(read.ShapePositions))), Label_(read.Label), shape_(&shape) {
  // The document has one AnimationType text for two enums, so the shape's type decides which of
  // them it is parsed as. Text that doesn't parse leaves the property at its default, such as
  // OpenHand.
  if (shape.Type() == ShapeType::Hand)
    SetHandType(ParseEnum<brindlow::HandType>(read.AnimationType).value_or(HandType()));
  else
    SetShapeAnimationType(ParseEnum<brindlow::ShapeAnimationType>(read.AnimationType).value_or(ShapeAnimationType()));
  SetBlendState(engine::ParseInt(read.BlendState).value_or(BlendState()));
  SetColor(ColorExtensions::FromHtml(read.Color).value_or(Color()));
}

ShapeInstance::ShapeInstance(Data::Shape& shape, GuideShape& shapeObject)
    : Label_(""), shape_(&shape), linkedShape_(&shapeObject) {}

void ShapeInstance::SetLinkedShape(Data::Shape& shape, GuideShape& shapeObject) {
  // Only the pointers change: the record stays in the list of the shape that owns it.
  shape_ = &shape;
  linkedShape_ = &shapeObject;
}

Shape::Shape(const GuideXML::Shape& read) : name_(read.Name), type_(GetTypeFromString(read.Type)) {
  for (const GuideXML::ShapeInstance& instance : read.Instances) Append(instances_, instance, *this);
}

ShapeType Shape::GetTypeFromString(std::string_view name) {
  if (const std::optional<ShapeType> type = ParseEnum<ShapeType>(name)) return *type;
  engine::Log::Error("Can't get ShapeType! Input string: {}", name);
  return ShapeType::Arrow;
}

}  // namespace brindlow::Data
