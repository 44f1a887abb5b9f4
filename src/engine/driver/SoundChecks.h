#pragma once

#include <string>

namespace engine {

class Driver;

// Simulates speech and checks the program's sound, for scripts. Durations are counted in played samples, so that they
// don't depend on the machine's load.
struct SoundChecks {
  static void Speak(Driver& driver, const std::string& name);  // assets/tours/sounds/NAME.ogg, over and over
  static void StopSpeaking(Driver& driver);
  static void ExpectSound(Driver& driver, float seconds);    // in all
  static void ExpectSilence(Driver& driver, float seconds);  // without interruption
  static void DropVoicePackets(Driver& driver, float percent);
  static void ExpectVoiceGaps(Driver& driver, float mostMilliseconds);
};

}  // namespace engine
