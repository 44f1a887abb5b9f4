#pragma once

#include <string>

namespace engine {

class Driver;

// A script's mouth and ears. Durations are counted in samples played, so a busy machine doesn't change them.
struct SoundChecks {
  static void Speak(Driver& driver, const std::string& name);  // assets/tours/sounds/NAME.ogg, over and over
  static void StopSpeaking(Driver& driver);
  static void ExpectSound(Driver& driver, float seconds);    // in all
  static void ExpectSilence(Driver& driver, float seconds);  // on end
  static void DropVoicePackets(Driver& driver, float percent);
  static void ExpectVoiceGaps(Driver& driver, float mostMilliseconds);
};

}  // namespace engine
