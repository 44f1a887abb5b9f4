#pragma once

#include <map>
#include <memory>
#include <vector>

#include "engine/devices/DetectedPlane.h"

namespace engine {

class Template;

// While enabled, has the device look for planes, and keeps a child object for each. Its owner stands at the
// origin of the tracking space.
class PlaneManager : public Component {
  RECORD(PlaneManager);

 public:
  struct Changes {
    std::vector<DetectedPlane*> added, updated, removed;  // the removed ones last until the end of the frame
  };
  Event<const Changes&> PlanesChanged;

  void SetPlanesActive(bool isActive);  // the objects of those known now

 protected:
  void OnEnable() override;
  void OnDisable() override;
  void OnUpdate() override;

 private:
  void TellDevice();

  std::shared_ptr<Template> planeTemplate_;
  std::map<uint64_t, Ref<DetectedPlane>> planes_;  // by their ids
};

}  // namespace engine
