#pragma once

#include <vector>

#include "engine/devices/PlaneManager.h"

namespace engine {
class PassthroughBackground;
}

namespace brindlow {

// The mixed-reality back-end in use: switches the passthrough image and displays the room's planes. Planes show
// only while mixed reality is on, a model scene is loaded and the user has chosen to see them.
class MetaDeviceManager : public engine::Component {
  RECORD(MetaDeviceManager);

 public:
  static constexpr int kOrder = -476;
  static inline engine::Ref<MetaDeviceManager> Instance;

  void SetMixedRealityState(bool state);
  bool PlaneVisibility() const { return planeVisibility_; }  // the user's choice
  void SetPlaneVisibility(bool isVisible);
  void SetARPlaneAvailability(bool isAvailable);  // by the model scene
  bool ValidatePlaneClassification(engine::PlaneClassifications flags) const;

 protected:
  void OnWake() override;

 private:
  void SetTrackableVisibility();
  void OnPlanesChanged(const engine::PlaneManager::Changes& changes);
  void Classify(const engine::DetectedPlane& plane) const;

  engine::Ref<engine::PassthroughBackground> cameraManager_;
  engine::Ref<engine::PlaneManager> planeManager_;
  std::vector<engine::PlaneClassification> validClassifications_;
  bool planeVisibility_ = false;
  bool mixedRealityEnabled_ = false;
  bool arPlanesAvailable_ = false;
};

}  // namespace brindlow
