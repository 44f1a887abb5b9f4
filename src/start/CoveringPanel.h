#pragma once

#include <vector>

#include "engine/core/Component.h"
#include "engine/core/SceneObject.h"
#include "engine/data/Record.h"

namespace brindlow {

// Hides the panels behind its own while that one is open, with the keyboard for their fields. They go on as they are.
class CoveringPanel : public engine::Component {
  RECORD(CoveringPanel);

 protected:
  void OnEnable() override;
  void OnDisable() override { Show(true); }

 private:
  void Show(bool isShown);
  std::vector<engine::Ref<engine::SceneObject>> covered_;
};

}  // namespace brindlow
