/*
 * Copies a video frame's three planes into one-channel textures and draws them as colours into a
 * target, centred, with black around them. Draw clears the target first, which also marks it as
 * changed. Sets of plane textures are kept by the size of the first plane and used again; Trim
 * frees those that went unused for over five seconds.
 */
#include "engine/render/VideoPass.h"

#include "engine/render/ProgramStore.h"
#include "engine/render/Texture.h"
#include "engine/render/TextureStore.h"
#include "engine/render/VideoFrame.h"

namespace engine {
namespace {

constexpr double kSecondsKept = 5;

// The largest size of this aspect within the room. For 1000 x 1000 and aspect 2, the full height
// would need 2000 x and the full width 500 y; the minimum gives 1000 x 500.
Int2 FitInto(Int2 room, float aspect) {
  const Vec2 size(room);
  return glm::min(room, Int2(glm::round(Vec2(size.y * aspect, size.x / aspect))));
}

}  // namespace

VideoPass::~VideoPass() {
  for (const Planes& planes : planes_) Delete(planes);
}

void VideoPass::Delete(const Planes& planes) {
  for (gpu::Handle texture : planes.textures) device_.DeleteTexture(texture);
}

void VideoPass::Trim() {
  std::erase_if(planes_, [this](const Planes& planes) {
    const bool isOld = planes.sinceUse.Seconds() > kSecondsKept;
    if (isOld) Delete(planes);
    return isOld;
  });
}

VideoPass::Planes& VideoPass::PlanesFor(const VideoFrame& frame) {
  for (Planes& planes : planes_)
    if (planes.size == frame.planes[0].size) return planes;
  // The reference holds only until planes_ grows or shrinks again.
  Planes& planes = planes_.emplace_back();
  planes.size = frame.planes[0].size;
  for (int i = 0; i < 3; ++i)
    planes.textures[i] = device_.CreateTexture({.size = frame.planes[i].size, .format = gpu::PixelFormat::OneChannel});
  return planes;
}

void VideoPass::Clear(const Texture& target) {
  assert(target.IsTarget());
  textures_.Update(0);                                                   // the target may be new
  if (textures_.Find(target.RenderSlot()) == textures_.White()) return;  // too large for the card, as the log says
  device_.BindFramebuffer(textures_.FramebufferOf(target), {0, 0}, target.Size());
  device_.Clear(true, {0, 0, 0, 1}, false);
  textures_.MarkDrawn(target.RenderSlot());
}

void VideoPass::Draw(const VideoFrame& frame, const Texture& target) {
  Clear(target);
  if (textures_.Find(target.RenderSlot()) == textures_.White()) return;
  Planes& planes = PlanesFor(frame);
  planes.sinceUse.Restart();
  for (int i = 0; i < 3; ++i) {
    device_.WritePlane(planes.textures[i], frame.planes[i].size, frame.planes[i].stride, frame.planes[i].values);
    device_.BindTexture(i, planes.textures[i]);
  }
  const gpu::Stream matrix = device_.Allocate(sizeof frame.yuvToRgb);
  std::memcpy(matrix.data, &frame.yuvToRgb, sizeof frame.yuvToRgb);
  const Int2 size = FitInto(target.Size(), frame.aspect);
  // Half of what is left goes to each side: 1000 x 500 in a target of 1000 x 1000 starts at (0,
  // 250).
  device_.BindFramebuffer(textures_.FramebufferOf(target), (target.Size() - size) / 2, size);
  device_.UseProgram(programs_.For(ProgramStore::Fixed::Video));
  device_.BindUniforms(2, matrix, sizeof frame.yuvToRgb);
  device_.SetState({.cull = gpu::Cull::Nothing, .depthTest = gpu::Compare::Always, .writesDepth = false});
  // The program's colours go into the target without sRGB encoding. It has to be on again
  // afterwards, as Device sets it for all other drawing.
  device_.SetColorEncoding(false);
  // Three vertices without any attributes, so the program places the triangle's corners itself.
  device_.DrawPlain(3);
  device_.SetColorEncoding(true);
}

}  // namespace engine
