#pragma once

#include <vector>

#include "engine/core/Component.h"
#include "engine/core/SceneObject.h"
#include "engine/data/Record.h"

namespace brindlow {

// Hides other panels while its own is open, and closes the keyboard for their fields. They stay active and keep their
// state.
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
