#pragma once

#include <functional>
#include <optional>

#include "engine/core/SceneObject.h"
#include "engine/data/Record.h"
#include "layout/editing/grab/GrabHighlight.h"

namespace brindlow {

// Marks what a press of the trigger would delete, and says why something can't be. Unlike SelectionBehaviour, which the
// layout's own delete mode uses, it has one fixed material, marks the parts of added sceneries, and does nothing while
// the user walks.
// In no scene yet.
class DeleteBehaviour : public engine::Component {
  RECORD(DeleteBehaviour);

 public:
  void EnableDelete(std::function<void()> deleteAction);  // changes nothing while it is enabled
  void DisableDelete();

 protected:
  void OnUpdate() override;
  void OnDestroy() override { DisableDelete(); }

 private:
  void Focus(engine::SceneObject* focused);

  std::shared_ptr<engine::Material> boxDeleteMaterial_;
  engine::Ref<engine::SceneObject> lastFocused_;
  std::optional<GrabHighlight> mark_;
  bool hasEvents_ = false;
};

}  // namespace brindlow
