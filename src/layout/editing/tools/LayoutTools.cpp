/*
 * Prepares each kind of tool after the shared initialisation of LayoutTool, giving the offsets at
 * which its model sits in the hand. The pen also gets a material of its own, so that its colour
 * can change while the template keeps its own.
 */
#include "layout/editing/tools/LayoutTools.h"

#include "engine/data/Fields.h"
#include "engine/render/Renderable.h"

namespace brindlow {

COMPONENT(Pen, BASE(LayoutTool), FIELD(penColorTemplateMaterial_).Required(), FIELD(penTool_).Required(),
          FIELD(colorIndicatorMaterialIndex_))
COMPONENT(SealerGun, BASE(LayoutTool))
COMPONENT(PointedTipSealerGun, BASE(LayoutTool))
COMPONENT(SprayGun, BASE(LayoutTool))
COMPONENT(Eraser, BASE(LayoutTool))

void Pen::Initialise() {
  // Another run would replace the instance with a fresh copy of the template and lose the colour
  // set since.
  if (HasInitialised()) return;
  LayoutTool::Initialise();
  penColorInstanceMaterial_ = engine::Material::Copy(*penColorTemplateMaterial_);
  penColorInstanceMaterial_->SetName("PenColor-Instance");
  engine::Renderable::Materials materials = penTool_->SharedMaterials();
  // The whole list is written back with one slot changed, so the other materials stay as they
  // were.
  materials.at(colorIndicatorMaterialIndex_) = penColorInstanceMaterial_;
  penTool_->SetSharedMaterials(std::move(materials));
  SetValuesForHeadset({.position = {0.035f, -0.01f, 0.09f}, .vivePosition = {0, -0.01f, 0.09f}});
}

void Pen::OnToolColorChanged(engine::Color colour) {
  penColorInstanceMaterial_->SetMainColor(colour);
}

void SealerGun::Initialise() {
  LayoutTool::Initialise();
  SetValuesForHeadset(
      {.position = {0.007f, -0.054f, -0.097f}, .vivePosition = {0, -0.054f, -0.097f}, .angles = {270, 180, 0}});
}

void PointedTipSealerGun::Initialise() {
  LayoutTool::Initialise();
  SetValuesForHeadset(
      {.position = {0.014f, -0.091f, -0.04f}, .vivePosition = {0, -0.091f, -0.04f}, .angles = {247, 177, 6.8f}});
}

void SprayGun::Initialise() {
  LayoutTool::Initialise();
  SetValuesForHeadset({.position = {0.015f, -0.044f, -0.045f},
                       .vivePosition = {0, -0.044f, -0.045f},
                       .angles = {235.51f, 181.5f, -0.851f}});
}

void Eraser::Initialise() {
  LayoutTool::Initialise();
  // These offsets don't depend on the headset, and there is no rotation.
  SetValues({0.035f, -0.01f, 0.09f}, engine::Vec3(0));
}

}  // namespace brindlow
