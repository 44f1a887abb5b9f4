#pragma once

#include <vector>

#include "engine/core/SceneObject.h"
#include "engine/data/Record.h"

namespace brindlow {

// Keeps a floating menu out of the way while the user places the model or lets it follow, unless the menu is pinned.
class FloatingMenuBehaviour : public engine::Component {
  RECORD(FloatingMenuBehaviour);

 public:
  bool PinMenu(bool isPinned);  // false when it is so already

 protected:
  void OnUpdate() override;

 private:
  std::vector<engine::Ref<engine::Component>> moveScripts_;  // switched off while it is pinned
  std::vector<engine::Ref<engine::SceneObject>> hiddenChildren_;
  bool isTempRemoved_ = false;
  bool isPinned_ = false;
};

}  // namespace brindlow
