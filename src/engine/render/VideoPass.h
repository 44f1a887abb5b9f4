#pragma once

#include <array>
#include <vector>

#include "engine/core/Clock.h"
#include "engine/render/gl/Device.h"

namespace engine {

class ProgramStore;
class Texture;
class TextureStore;
struct VideoFrame;

// Draws video frames into target textures. The card converts their colours: YUV is 3/8 of the upload of RGBA.
class VideoPass {
 public:
  VideoPass(gpu::Device& device, ProgramStore& programs, TextureStore& textures)
      : device_(device), programs_(programs), textures_(textures) {}
  ~VideoPass();

  void Draw(const VideoFrame& frame, const Texture& target);
  void Clear(const Texture& target);
  void Trim();  // frees the planes of videos that no longer play

 private:
  struct Planes {
    Int2 size{0};  // of the first
    std::array<gpu::Handle, 3> textures{};
    Stopwatch sinceUse;
  };
  Planes& PlanesFor(const VideoFrame& frame);
  void Delete(const Planes& planes);

  gpu::Device& device_;
  ProgramStore& programs_;
  TextureStore& textures_;
  std::vector<Planes> planes_;
};

}  // namespace engine
