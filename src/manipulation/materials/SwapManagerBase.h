#pragma once

#include <memory>

#include "engine/core/Component.h"

namespace engine {
class Material;
}

namespace brindlow {

// What the material swap panel asks of the scene that shows a model. The panel outlives such scenes.
class SwapManagerBase : public engine::Component {
 public:
  static inline engine::Ref<SwapManagerBase> Current;  // none outside such a scene

  virtual void CloseSwapUI() {}
  virtual void SwapMaterial(std::shared_ptr<engine::Material> newMaterial) = 0;  // of the selected parts
  virtual void ResetMaterial() = 0;                                              // of the selected parts
  virtual void ResetAllMaterials() = 0;
  virtual void RemoveMaterialChanges(int instanceId) = 0;  // forgets that a component was painted
  virtual void Undo() = 0;
  virtual void Redo() = 0;
};

}  // namespace brindlow
