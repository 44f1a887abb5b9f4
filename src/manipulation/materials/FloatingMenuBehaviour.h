#pragma once

#include <vector>

#include "engine/core/SceneObject.h"
#include "engine/data/Record.h"

namespace brindlow {

// Hides a floating menu while the user places the model or lets it follow the pointer, unless the menu is pinned.
class FloatingMenuBehaviour : public engine::Component {
  RECORD(FloatingMenuBehaviour);

 public:
  // No caller yet.
  bool PinMenu(bool isPinned);  // false if nothing changes

 protected:
  void OnUpdate() override;

 private:
  std::vector<engine::Ref<engine::Component>> moveScripts_;  // switched off while it is pinned
  std::vector<engine::Ref<engine::SceneObject>> hiddenChildren_;
  bool isTempRemoved_ = false;
  bool isPinned_ = false;
};

}  // namespace brindlow
