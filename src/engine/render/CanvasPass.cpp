/*
 * Draws the canvases of the scene from three pools shared by all, for vertices, indices and
 * styles. Update brings changed canvases into the pools; Prepare then sorts those that a view sees
 * and writes their data and draw commands into a plan; Draw issues the plan in runs of equal
 * texture. Update must come before Prepare, which writes the places of the ranges into the
 * commands. Blending without depth writes makes the order of drawing decide what covers what.
 */
#include "engine/render/CanvasPass.h"

#include "engine/render/Culling.h"
#include "engine/render/ProgramStore.h"
#include "engine/render/RenderScene.h"
#include "engine/render/Texture.h"
#include "engine/render/TextureStore.h"
#include "engine/render/UiContent.h"

namespace engine {

namespace {

struct CanvasData {  // as the shaders read it
  Mat4 toWorld;
  float bendRadius;
  float opacity;
  uint32_t firstStyle;
  uint32_t padding;
};
// 64 bytes of matrix and four values of 4 bytes; the padding fills it to a multiple of 16, the
// matrix's alignment in a shader's array.
static_assert(sizeof(CanvasData) == 80);

struct CommandData {
  Vec2 clipMin, clipMax, offset;
  float clipRadius, opacity;
};
static_assert(sizeof(CommandData) == 32);

// In elements, so the three buffers differ in bytes.
constexpr size_t kFirstCapacity = 1 << 14;

}  // namespace

CanvasPass::CanvasPass(gpu::Device& device, RenderScene& scene, ProgramStore& programs, TextureStore& textures)
    : device_(device),
      scene_(scene),
      programs_(programs),
      textures_(textures),
      vertices_(device, sizeof(UiVertex), kFirstCapacity),
      indices_(device, sizeof(uint32_t), kFirstCapacity),
      styles_(device, sizeof(UiStyle), kFirstCapacity) {}

// Leaves the ranges empty, and by that Upload knows that the slot's next canvas needs everything
// written.
void CanvasPass::Release(Place& place) {
  vertices_.Free(place.vertices);
  indices_.Free(place.indices);
  styles_.Free(place.styles);
}

void CanvasPass::Upload(Place& place, const UiDrawList& canvas) {
  const UiDrawList::Content& content = canvas.GetContent();
  // Reads the changed span and resets it to an empty one, with its start above its end, so that
  // later changes are gathered afresh.
  const uint32_t from = std::exchange(content.changedFrom, UINT32_MAX), to = std::exchange(content.changedTo, 0);
  // A known canvas that still has its range gets just its changed vertices: a span from 8 to 12
  // writes 4 of them, 8 vertices into the range. Indices and styles stay as they are.
  if (!std::exchange(content.isNew, false) && place.vertices.count > 0) {
    if (from < to)
      vertices_.Write(place.vertices, std::as_bytes(std::span(content.vertices).subspan(from, to - from)),
                      from * sizeof(UiVertex));
    return;
  }
  // Keeps the range while it is large enough; a new one has room to grow.
  const auto put = [](BufferPool& pool, BufferPool::Range& range, const auto& values) {
    // 100 values take a range of 150, which then serves until there are more than 150.
    if (values.size() > range.count) pool.Take(range, values.size() + values.size() / 2);
    pool.Write(range, std::as_bytes(std::span(values)));
  };
  put(vertices_, place.vertices, content.vertices);
  put(indices_, place.indices, content.indices);
  put(styles_, place.styles, content.styles);
}

void CanvasPass::Update() {
  if (!scene_.canvases.HasNews()) return;
  // Must cover all slots before the callbacks use them; the 16 spare ones save resizing for each
  // new canvas.
  if (places_.size() < scene_.canvases.Size()) places_.resize(scene_.canvases.Size() + 16);
  scene_.canvases.TakeNews([&](uint32_t slot) { Release(places_[slot]); },
                           [&](uint32_t slot, const UiDrawList& canvas) { Upload(places_[slot], canvas); });
}

void CanvasPass::Prepare(CanvasPlan& plan, const ViewVolume& view) {
  plan.runs_.clear();
  plan.shown_.clear();
  size_t commandCount = 0;
  for (uint32_t slot = 0; slot < scene_.canvases.Size(); ++slot) {
    const UiDrawList* canvas = scene_.canvases[slot];
    if (!canvas) continue;
    const UiDrawList::Content& content = canvas->GetContent();
    // The layer's bit in the view's mask decides whether the canvas is seen.
    if (!content.isVisible || content.commands.empty() || !(view.layers >> content.layer & 1)) continue;
    commandCount += content.commands.size();
    // Depth along the view direction, not the straight distance to the eye.
    plan.shown_.push_back({canvas, glm::dot(Vec3(content.toWorld[3]) - view.eye, view.forward)});
  }
  // The runs are already cleared, so Draw does nothing with this plan.
  if (plan.shown_.empty()) return;
  // From back to front, since later canvases blend over earlier ones.
  std::sort(plan.shown_.begin(), plan.shown_.end(), [](const auto& a, const auto& b) {
    return a.canvas->GetContent().IsBehind(a.distance, b.canvas->GetContent(), b.distance);
  });

  plan.canvasBytes_ = plan.shown_.size() * sizeof(CanvasData);
  // Room for all commands of the shown canvases; those skipped below leave the end unused.
  plan.commandBytes_ = commandCount * sizeof(CommandData);
  plan.canvasData_ = device_.Allocate(plan.canvasBytes_);
  plan.commandData_ = device_.Allocate(plan.commandBytes_);
  plan.commands_ = device_.Allocate(commandCount * sizeof(gpu::DrawCommand));
  plan.instances_ = device_.Allocate(commandCount * 2 * sizeof(uint32_t));
  auto* canvasData = reinterpret_cast<CanvasData*>(plan.canvasData_.data);
  auto* commandData = reinterpret_cast<CommandData*>(plan.commandData_.data);
  auto* draws = reinterpret_cast<gpu::DrawCommand*>(plan.commands_.data);
  auto* instances = reinterpret_cast<uint32_t*>(plan.instances_.data);
  uint32_t command = 0;
  for (uint32_t i = 0; i < plan.shown_.size(); ++i) {
    const UiDrawList::Content& content = plan.shown_[i].canvas->GetContent();
    const Place& place = places_[content.slot];
    canvasData[i] = {content.toWorld, content.bendRadius, content.opacity, place.styles.first, 0};
    for (const UiCommand& source : content.commands) {
      // Added in size_t, as the sum could overflow 32 bits. A command that is empty or reaches
      // past the canvas's indices is skipped and takes no number, so the written ones stay without
      // gaps.
      const size_t end = size_t{source.firstIndex} + source.indexCount;
      if (source.indexCount == 0 || end > content.indices.size()) continue;
      commandData[command] = {source.clipMin, source.clipMax, source.offset, source.clipRadius, source.opacity};
      // A pair for each draw: which canvas and which command its vertices belong to.
      instances[command * 2] = i;
      instances[command * 2 + 1] = command;
      // Indices count from the canvas's own first vertex, so the start of its vertex range is
      // added by the draw. The command's number goes last as the first instance, which leads the
      // draw to its own pair.
      draws[command] = {source.indexCount, 1, place.indices.first + source.firstIndex,
                        static_cast<int32_t>(place.vertices.first), command};
      // Commands without a texture use the white one, so one program serves both kinds.
      const gpu::Handle texture = source.texture ? textures_.Find(source.texture->RenderSlot()) : textures_.White();
      // Just neighbours are joined, to keep the order: textures A, A, B, A make three runs.
      if (plan.runs_.empty() || plan.runs_.back().texture != texture || plan.runs_.back().isOnTop != content.isOnTop)
        plan.runs_.push_back({texture, content.isOnTop, command, 0});
      ++plan.runs_.back().count;
      ++command;
    }
  }
}

void CanvasPass::Draw(const CanvasPlan& plan) {
  if (plan.runs_.empty()) return;
  device_.UseProgram(programs_.For(ProgramStore::Fixed::Canvas));
  // The buffers are asked for here and not kept in the plan, because a pool that grows replaces
  // its buffer.
  device_.BindShapes(vertices_.Buffer(), indices_.Buffer(), plan.instances_);
  device_.BindStorage(3, plan.canvasData_, plan.canvasBytes_);
  device_.BindStorage(4, plan.commandData_, plan.commandBytes_);
  // Bound whole, as each canvas's data holds the index of its first style.
  device_.BindStorage(5, styles_.Buffer());
  for (const CanvasPlan::Run& run : plan.runs_) {
    device_.SetState({.blend = gpu::Blend::Premultiplied,
                      .cull = gpu::Cull::Nothing,
                      .depthTest = run.isOnTop ? gpu::Compare::Always : gpu::Compare::LessEqual,
                      .writesDepth = false});
    device_.BindTexture(0, run.texture);
    // The run's first and count are in draw commands, not in indices.
    device_.DrawMany(gpu::Topology::Triangles, plan.commands_, run.first, run.count);
  }
}

}  // namespace engine
