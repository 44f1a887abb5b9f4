#pragma once

#include <map>
#include <string>
#include <vector>

#include "engine/core/SceneObject.h"
#include "engine/data/Record.h"

namespace brindlow {

// Moves the parts of the menu to the anchors of the headset family in use. An anchor has the name of its part,
// after the family's prefix.
class MenuPositionManager : public engine::Component {
  RECORD(MenuPositionManager);

 public:
  void SetMenuTransforms(const std::string& vrDevice);  // the prefix

 protected:
  void OnStart() override;

 private:
  using Objects = std::vector<engine::Ref<engine::SceneObject>>;
  using ByName = std::map<std::string, engine::Ref<engine::SceneObject>>;
  static bool MapByName(const Objects& objects, ByName& map);

  Objects menuComponentTransforms_, oculusAnchors_, MSVQAnchors_;
  ByName menuComponents_, transformStore_;
};

}  // namespace brindlow
