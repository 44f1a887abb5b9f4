#pragma once

#include <span>

#include "engine/devices/openxr/Instance.h"
#include "engine/devices/RoomPlane.h"

namespace engine::openxr {

// The planes of the real room, from run-times that offer scene understanding. The run-time computes a snapshot
// in the background; a new one is asked for every few seconds.
class PlaneDetection {
 public:
  static constexpr const char* kExtension = XR_MSFT_SCENE_UNDERSTANDING_EXTENSION_NAME;

  PlaneDetection(Instance& instance, XrSession session);
  ~PlaneDetection();
  PlaneDetection(const PlaneDetection&) = delete;
  PlaneDetection& operator=(const PlaneDetection&) = delete;

  void Set(bool on);
  void Update(XrSpace origin, XrTime time);  // each frame; never waits
  void Refresh() { nextSnapshot_ = 0; }      // the origin has moved
  std::span<const RoomPlane> Planes() const { return planes_; }

 private:
  bool StartSnapshot(XrSpace origin, XrTime time);
  void ReadSnapshot(XrSpace origin, XrTime time);
  std::vector<RoomPlane> ReadPlanes(XrSceneMSFT scene, XrSpace origin, XrTime time) const;
  std::vector<XrSceneComponentMSFT> Components(XrSceneMSFT scene, XrSceneComponentTypeMSFT type, uint32_t count,
                                               void* details) const;
  uint32_t CountComponents(XrSceneMSFT scene, XrSceneComponentTypeMSFT type) const;

  Instance& instance_;
  XrSession session_;
  bool isAvailable_ = false;
  PFN_xrCreateSceneObserverMSFT createObserver_ = nullptr;
  PFN_xrDestroySceneObserverMSFT destroyObserver_ = nullptr;
  PFN_xrComputeNewSceneMSFT computeScene_ = nullptr;
  PFN_xrGetSceneComputeStateMSFT getComputeState_ = nullptr;
  PFN_xrCreateSceneMSFT createScene_ = nullptr;
  PFN_xrDestroySceneMSFT destroyScene_ = nullptr;
  PFN_xrGetSceneComponentsMSFT getComponents_ = nullptr;
  PFN_xrLocateSceneComponentsMSFT locateComponents_ = nullptr;

  XrSceneObserverMSFT observer_ = XR_NULL_HANDLE;
  bool isComputing_ = false;
  XrTime nextSnapshot_ = 0;
  std::vector<RoomPlane> planes_;
};

}  // namespace engine::openxr
