#pragma once

#include <optional>
#include <string>

#include "engine/core/Clock.h"
#include "engine/core/Tasks.h"
#include "engine/devices/HeadsetConnection.h"

namespace engine {

// Finds a headset at the start and while the program runs without one. A look can start the OpenXR run-time: after the
// first ones it is rare, and whoever has closed the run-time twice doesn't get it back.
class HeadsetSearch {
 public:
  explicit HeadsetSearch(const GraphicsContext& context) : connection_(context) {}

  // The headset, which must be gone before this is. None when there is none; `reason` then tells why.
  std::unique_ptr<XrDevice> Open(std::string& reason);

  // While there is none: looks in the background, from now on.
  void Begin(std::string whyNone, bool wasLost);
  void Rest(std::string whyNone);      // only lets the run-time close
  void Hurry() { isHurried_ = true; }  // somebody has come to the window
  bool Update();                       // each frame; true when a headset is there, to be opened
  std::string Describe() const;        // for the person at the window

 private:
  void Look();
  void NoticeClosing();  // by the run-time

  HeadsetConnection connection_;
  std::optional<Job<std::optional<std::string>>> look_;  // gives why there is no headset, if it has asked
  Stopwatch sinceLook_, sinceVisit_;
  double wait_ = 0;  // seconds between looks
  std::string whyNone_;
  enum class State { Found, Looking, Resting } state_ = State::Resting;
  bool isHurried_ = false;
  bool wasLost_ = false;  // a headset, at any time
  int timesClosed_ = 0;   // the run-time, until the last look
};

}  // namespace engine
