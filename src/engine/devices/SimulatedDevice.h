#pragma once

#include "engine/devices/XrDevice.h"

namespace engine {

// A headset and two controllers that do what the program says: for tests, scripts and demonstrations.
// It is worn, and stands at the origin with both hands forward, until told otherwise.
class SimulatedDevice : public XrDevice {
 public:
  static constexpr float kEyeHeight = 1.65f;
  SimulatedDevice();

  std::string HeadsetName() const override { return "Scripted headset"; }
  std::string RuntimeName() const override { return "Brindlow"; }
  std::string ControllerName(Hand) const override { return "Scripted controller"; }
  void Update() override {}
  void Vibrate(Hand hand, float amplitude, float seconds, float frequency) override;
  bool HasPassthrough() const override { return true; }
  void SetPassthrough(bool on) override { showsPassthrough_ = on; }
  void SetPlaneDetection(bool on) override { detectsPlanes_ = on; }
  std::span<const RoomPlane> Planes() const override;

  bool ShowsPassthrough() const { return showsPassthrough_; }
  std::vector<RoomPlane>& EditRoom() { return room_; }  // a small office at first

  // Where a hand is beside the body below that head, and where it is when lifted to look at what it carries.
  static Pose RestingPose(const Pose& head, Hand hand);
  static Pose RaisedPose(const Pose& head, Hand hand);

  // The hands come along: they keep their place beside the body, which turns with the head.
  void SetHead(const Pose& pose);
  void SetHand(Hand hand, const Pose& pose);
  ControllerState& Edit(Hand hand) { return EditController(hand); }
  void SetTracked(Hand hand, bool isTracked);  // lost: everything on it is up
  void SetPresence(Presence presence) { presence_ = presence; }
  void AskForPlacement(Placement placement) { placement_ = placement; }

  struct Pulse {
    Hand hand;
    float amplitude, seconds, frequency;
  };
  std::vector<Pulse> TakePulses() { return std::exchange(pulses_, {}); }

 private:
  std::vector<Pulse> pulses_;
  std::vector<RoomPlane> room_;
  bool showsPassthrough_ = false;
  bool detectsPlanes_ = false;
};

}  // namespace engine
