#pragma once

#include "engine/core/Component.h"
#include "engine/core/Event.h"
#include "engine/data/Record.h"

namespace brindlow {

class FocusDeviceManager;
class MetaDeviceManager;
class VarjoManager;

// The program's one switch for showing the real room behind the model. Off at every start.
class MixedRealityManager : public engine::Component {
  RECORD(MixedRealityManager);

 public:
  static constexpr int kOrder = -475;  // before the scenes that react to it
  enum class MixedRealityDevice { None, Varjo, Meta, Focus };

  static inline engine::Ref<MixedRealityManager> Instance;

  engine::Event<bool> MixedRealityModeChanged;

  bool IsUsingMixedReality() const { return isUsingMixedReality_; }
  static bool IsOn() { return Instance && Instance->IsUsingMixedReality(); }  // false without a manager
  void SetMixedRealityState(bool state);

  MixedRealityDevice MixedRealityDeviceType() const { return deviceType_; }  // the back-end in use
  bool MixedRealityPossible() const;  // the device in use can show the room; mixed reality ends when it can't any more

 protected:
  void OnWake() override;
  void OnUpdate() override;

 private:
  void SwitchBackEnd(bool state);

  engine::Ref<VarjoManager> varjoManager_;
  engine::Ref<MetaDeviceManager> metaDeviceManager_;
  engine::Ref<FocusDeviceManager> focusDeviceManager_;
  MixedRealityDevice deviceType_ = MixedRealityDevice::None;
  bool isUsingMixedReality_ = false;
};

using MixedRealityDevice = MixedRealityManager::MixedRealityDevice;

}  // namespace brindlow
