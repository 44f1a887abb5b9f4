#pragma once

#include <functional>
#include <memory>

#include "engine/core/SceneObject.h"
#include "engine/data/Record.h"
#include "engine/math/Types.h"

namespace engine {
class Material;
}

namespace brindlow {

class ComponentInstance;

// For the modes that act on one picked component: marks the component under the pointer, or says why it can't be
// picked, and routes the trigger to the mode's action. The action reads the pointer itself.
class SelectionBehaviour : public engine::Component {
  RECORD(SelectionBehaviour);

 public:
  void EnableSelection(std::function<void()> selectAction, engine::Color colour, bool canSelectScenery);
  void DisableSelection();
  void StopSelecting();  // neither marks nor acts until it is enabled again
  void SetActiveState(bool isActive);
  const std::shared_ptr<engine::Material>& CurrentHighlightMaterial();

 protected:
  void OnUpdate() override;
  void OnDestroy() override { DisableSelection(); }

 private:
  void OnTriggerPressed();
  void Mark();
  void Unmark();

  std::shared_ptr<engine::Material> highlightMaterial_;
  std::shared_ptr<engine::Material> highlightMaterialInstance_;  // recoloured for each mode
  std::function<void()> selectAction_;                           // empty while disabled
  bool canSelectScenery_ = false;
  bool isSelecting_ = false;
  engine::Ref<engine::SceneObject> lastFocused_;
  engine::Ref<ComponentInstance> marked_;
};

}  // namespace brindlow
