/*
 * Gives a guide shape a colour of its own: both ways of initialising it read the colour from the
 * guide data and pass it to SetColor, which paints the material and stores the colour.
 */
#include "guides/objects/AreaShape.h"

#include "engine/data/Fields.h"
#include "engine/render/MeshRenderer.h"
#include "guides/model/GuideDataManager.h"
#include "guides/objects/ShapesManager.h"

namespace brindlow {

COMPONENT(AreaShape, BASE(GuideShape))

void AreaShape::InitialiseFromData(const std::string& name, int shapeInstanceIndex) {
  GuideShape::InitialiseFromData(name, shapeInstanceIndex);
  SetColor(DataManager().GetShapeColor(*this));
}

void AreaShape::InitialiseAsNew(const std::string& name, const Shape& shape) {
  GuideShape::InitialiseAsNew(name, shape);
  SetColor(DataManager().GetShapeColor(*this));
}

// The first child of activeTransform_ must carry a MeshRenderer.
void AreaShape::SetColor(const engine::Color& color) {
  areaShapeColor_ = color;
  const auto material = activeTransform_->Child(0)->Get<engine::MeshRenderer>()->PrivateMaterial();
  material->SetMainColor({color.r, color.g, color.b, material->MainColor().a});  // the fade owns the alpha
  ShapesManager::Instance->AddMaterialToList(material);
  DataManager().SetShapeColor(*this, color);
}

}  // namespace brindlow
