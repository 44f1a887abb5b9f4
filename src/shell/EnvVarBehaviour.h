#pragma once

#include <string>
#include <vector>

#include "engine/core/Component.h"
#include "engine/core/Ref.h"
#include "engine/core/SceneObject.h"
#include "engine/data/Record.h"

namespace brindlow {

// Removes objects unless an environment variable is set.
// In no scene yet.
class EnvVarBehaviour : public engine::Component {
  RECORD(EnvVarBehaviour);

 protected:
  void OnWake() override;

 private:
  std::string environmentVariable_;
  std::vector<engine::Ref<engine::SceneObject>> objects_;
};

}  // namespace brindlow
