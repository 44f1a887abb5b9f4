#pragma once

#include <cstdint>
#include <memory>
#include <span>
#include <string>

#include "engine/core/Object.h"
#include "engine/render/GraphicsContext.h"
#include "engine/render/Image.h"

namespace engine {

class Camera;
template <class T>
class Job;
class Readback;
class Texture;
struct VideoFrame;

// Trades picture quality for speed. Changes apply from the next frame.
struct QualitySettings {
  int samples = 4;                   // 1, 2, 4 or 8 for each pixel; other values are taken down to the next of these
  float renderScale = 1;             // of the width and height drawn, 0.25..2
  float shadowDistance = 50;         // metres; 0: no shadows
  float minimumScreenSize = 0.002f;  // parts lower than this part of the picture's height are left out
  int shadowMapSize = 2048;
  float occlusion = 0;  // how much recesses and corners are darkened, 0..1; not in orthographic views
  float eyeScale = 0;   // above 0, it takes the place of renderScale in a headset: the two never multiply
};

// One eye's view of the world: a pose and the slopes (tangents) of the four edges of its picture.
struct EyeView {
  Pose pose;  // in the world, looking along z
  float left = -1, right = 1, bottom = -1, top = 1;
};

// Where a finished picture goes.
struct PictureTarget {
  uint32_t texture = 0;  // an OpenGL texture, as headset runtimes give them; 0: the window
  int layer = -1;        // of an array texture; -1: it is none
  Int2 corner{0};        // of the picture within it, from the bottom left
  Int2 size{0};
  bool isLinear = false;  // it holds linear light, not sRGB
};

// Draws all that the scene's renderers, cameras and canvases show. One at a time; main thread.
class Renderer : public Object {
 public:
  // None when the driver lacks something; `fault` then names it and says what to do.
  static std::unique_ptr<Renderer> Create(std::unique_ptr<GraphicsContext> context, std::string& fault);
  static Renderer* Get();  // none before one was made
  ~Renderer() override;

  GraphicsContext& Context();
  const QualitySettings& Quality() const;
  void SetQuality(const QualitySettings& settings);

  // One frame: first the cameras with textures of their own, then the others.
  void DrawFrame(Int2 windowSize);  // into the window
  // Into a headset's pictures, one for each eye. The main camera gives layers, distances and background.
  void DrawFrame(std::span<const EyeView> eyes, std::span<const PictureTarget> targets);
  // Copies the last frame into the window, cut to fill it: what the wearer of a headset sees.
  void ShowInWindow(Int2 windowSize);

  // The last frame that went to the window or headset, as it was seen (the left eye).
  Image ReadLastFrame();
  Image Read(const Texture& target);  // what cameras drew into it; other textures have their pictures at hand

  // Meshes reach the graphics card in slices of this many bytes a frame, and large textures as well. Pictures
  // taken on request wait for all of them.
  void SetUploadBudget(size_t bytesPerFrame);
  size_t PendingUploadBytes() const;
  // Room for meshes to come, found at once: a model's loader knows how much it needs.
  void ReserveGeometry(size_t vertexCount, size_t indexCount);
  // Registers new and moved renderers now instead of with the next picture, so that a time slice includes what its work
  // causes.
  static void CatchUp();

  // For cameras: into its target now; a picture of its own; one side of a cube around it.
  bool Draw(const Camera& camera);
  Image Picture(const Camera& camera, Int2 size);
  Image CubeSide(const Camera& camera, int size, const Pose& pose);
  // The same pictures without waiting for the graphics card. They show what has been uploaded so far, and nothing on
  // kWindowOnlyLayer, such as the desktop help.
  std::shared_ptr<Readback> RequestPicture(const Camera& camera, Int2 size);
  std::shared_ptr<Readback> RequestCubeSide(const Camera& camera, int size, const Pose& pose);
  // To be awaited before such requests: a worker maps the memory for this many, whose page faults would otherwise stall
  // a frame.
  Job<void> ReserveReadbacks(Int2 size, int count);

  // Into a texture made with Texture::Target. A frame of another aspect ratio gets black bars.
  void Draw(const VideoFrame& frame, const Texture& target);
  void ClearToBlack(const Texture& target);

 private:
  Renderer();
  Image Picture(const struct PictureOrder& order);
  std::shared_ptr<Readback> Request(struct PictureOrder order);
  struct State;
  std::unique_ptr<State> state_;
};

}  // namespace engine
