#pragma once

#include "engine/devices/XrDevice.h"

namespace engine {

// A headset and two controllers that do what the program says: for tests, scripts and demonstrations.
// It is worn, and stands at the origin with both hands forward, until told otherwise.
class SimulatedDevice : public XrDevice {
 public:
  SimulatedDevice();

  std::string HeadsetName() const override { return "Scripted headset"; }
  std::string RuntimeName() const override { return "Brindlow"; }
  std::string ControllerName(Hand) const override { return "Scripted controller"; }
  void Update() override {}
  void Vibrate(Hand hand, float amplitude, float seconds, float frequency) override;

  // The hands come along: they keep their place beside the body, which turns with the head.
  void SetHead(const Pose& pose);
  void SetHand(Hand hand, const Pose& pose);
  ControllerState& Edit(Hand hand) { return EditController(hand); }
  void SetTracked(Hand hand, bool isTracked);  // lost: everything on it is up
  void SetPresence(Presence presence) { presence_ = presence; }
  void SetRoomPlanes(std::vector<RoomPlane> planes) { planes_ = std::move(planes); }

  bool HasPassthrough() const override { return true; }
  void SetPassthrough(bool on) override { isPassthrough_ = on; }
  bool IsPassthrough() const { return isPassthrough_; }
  std::span<const RoomPlane> RoomPlanes() const override { return planes_; }

  struct Pulse {
    Hand hand;
    float amplitude, seconds, frequency;
  };
  std::vector<Pulse> TakePulses() { return std::exchange(pulses_, {}); }

 private:
  std::vector<RoomPlane> planes_;
  std::vector<Pulse> pulses_;
  bool isPassthrough_ = false;
};

}  // namespace engine
