#pragma once

#include "engine/core/SceneObject.h"
#include "engine/data/Record.h"
#include "input/mixedreality/IVideoSeeThrough.h"

namespace engine {
class PassthroughBackground;
}

namespace brindlow {

class MixedRealityManager;

// The mixed-reality back-end for video see-through headsets, with a near view, in which close real objects occlude the
// model, and reflections of the real room. Both need an IVideoSeeThrough.
class VarjoManager : public engine::Component {
  RECORD(VarjoManager);

 public:
  static constexpr int kOrder = -476;
  static inline engine::Ref<VarjoManager> Instance;

  void Initialize(MixedRealityManager* mixedRealityManager);
  void SetVideoSeeThrough(IVideoSeeThrough* headset) { videoSeeThrough_ = headset; }
  void SetMixedRealityState(bool state);
  void SetMixedReality(bool isOn);  // retired: only logs an error

  void SetNearView(bool isOn);
  void StartNearViewMode();
  void StopNearViewMode();  // passthrough stays on
  void SetNearViewDistance(float metres);

  void SetReflections(bool isOn);  // takes effect only while mixed reality is on
  void StartReflections();
  void StopReflections();

  // No caller yet.
  bool IsUsingNearViewMode() const { return isUsingNearViewMode_; }
  float NearViewDistance() const { return nearViewDistance_; }
  bool IsUsingReflections() const { return isUsingReflections_; }

 protected:
  void OnWake() override;

 private:
  bool IsUsingMixedReality() const;
  engine::Routine UpdateReflections();

  engine::Ref<engine::PassthroughBackground> video_;
  engine::Ref<IVideoSeeThrough> videoSeeThrough_;
  engine::Ref<MixedRealityManager> mixedRealityManager_;
  engine::RoutineHandle reflections_;
  float nearViewDistance_ = 0;
  bool isUsingNearViewMode_ = false;
  bool isUsingReflections_ = false;
};

}  // namespace brindlow
