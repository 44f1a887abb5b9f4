#pragma once

#include "engine/core/SceneObject.h"
#include "engine/data/Record.h"

namespace brindlow {

class MenuRowPanoramicImages;

// Puts the panorama's row at the top of the interaction menu, for as long as its scene is open.
class InteractionMenuPanoramicManager : public engine::Component {
  RECORD(InteractionMenuPanoramicManager);

 protected:
  void OnWake() override;
  void OnDestroy() override;

 private:
  engine::Ref<MenuRowPanoramicImages> panoramicMenuRow_;
};

}  // namespace brindlow
