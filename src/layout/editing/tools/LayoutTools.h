// The five kinds of LayoutTool. They differ in how they sit in the hand; only the pen shows the drawing colour.
#pragma once

#include "layout/editing/tools/LayoutTool.h"

namespace engine {
class Material;
class Renderable;
}  // namespace engine

namespace brindlow {

class Pen : public LayoutTool {
  RECORD(Pen);
  void Initialise() override;
  void OnToolColorChanged(engine::Color colour) override;

 private:
  std::shared_ptr<engine::Material> penColorTemplateMaterial_, penColorInstanceMaterial_;
  engine::Ref<engine::Renderable> penTool_;
  int colorIndicatorMaterialIndex_ = 1;
};

class SealerGun : public LayoutTool {
  RECORD(SealerGun);
  void Initialise() override;
};

class PointedTipSealerGun : public LayoutTool {
  RECORD(PointedTipSealerGun);
  void Initialise() override;
};

class SprayGun : public LayoutTool {
  RECORD(SprayGun);
  void Initialise() override;
};

class Eraser : public LayoutTool {
  RECORD(Eraser);
  void Initialise() override;
};

}  // namespace brindlow
