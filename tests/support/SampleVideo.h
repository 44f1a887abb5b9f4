#pragma once

#include <stdexcept>
#include <thread>

#include "engine/media/VideoEncoder.h"
#include "FileMicrophone.h"

// Two seconds at 30 frames a second. The upper half of frame N is grey 4 × N; the lower half is blue, and red from
// frame 30 on, when a tone begins.
struct SampleVideo {
  static constexpr int kFrames = 60;

  static engine::Image Picture(engine::Int2 size, int frame) {
    const auto grey = static_cast<uint8_t>(frame * 4);
    engine::Image image(size.x, size.y, frame < 30 ? engine::Color32{0, 0, 255, 255} : engine::Color32{255, 0, 0, 255});
    std::fill_n(image.Pixels().begin(), image.Pixels().size() / 2, engine::Color32{grey, grey, grey, 255});
    return image;
  }

  // Gives the encoder's fault; empty when the file is whole.
  static std::string Write(const std::filesystem::path& file, engine::Int2 size = {320, 180}) {
    engine::VideoEncoder encoder({.file = file, .size = size});
    encoder.Sound()->Add(engine::LiveSoundMix::Source::Microphone, ToneAfter(1, 1), 2);
    for (int frame = 0; frame < kFrames; ++frame) encoder.AddPicture(frame, [=] { return Picture(size, frame); });
    encoder.Finish(kFrames);
    while (!encoder.Outcome()) std::this_thread::sleep_for(std::chrono::milliseconds(2));
    return *encoder.Outcome();
  }
};
