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
static_assert(sizeof(CanvasData) == 80);

struct CommandData {
  Vec2 clipMin, clipMax, offset;
  float clipRadius, opacity;
};
static_assert(sizeof(CommandData) == 32);

}  // namespace

CanvasPass::CanvasPass(gpu::Device& device, RenderScene& scene, ProgramStore& programs, TextureStore& textures)
    : device_(device), scene_(scene), programs_(programs), textures_(textures) {
  for (Pool* pool : {&vertices_, &indices_, &styles_}) {
    pool->capacity = 1 << 14;
    pool->buffer = device_.CreateBuffer(size_t{pool->capacity} * pool->elementBytes);
  }
}

CanvasPass::~CanvasPass() {
  for (Pool* pool : {&vertices_, &indices_, &styles_}) device_.DeleteBuffer(pool->buffer);
}

void CanvasPass::Release(Place& place) {
  vertices_.ranges.Free(place.firstVertex, place.vertexCount);
  indices_.ranges.Free(place.firstIndex, place.indexCount);
  styles_.ranges.Free(place.firstStyle, place.styleCount);
  place = {};
}

// Keeps the stretch while it is large enough; a new one has room to grow.
void CanvasPass::Fit(Pool& pool, uint32_t& first, uint32_t& count, size_t needed) {
  if (needed <= count) return;
  pool.ranges.Free(first, count);
  count = static_cast<uint32_t>(needed + needed / 2);
  first = pool.ranges.Take(count);
  if (pool.ranges.End() <= pool.capacity) return;
  const uint32_t old = pool.capacity;
  pool.capacity = std::max(pool.ranges.End(), old * 2);
  const gpu::Handle larger = device_.CreateBuffer(size_t{pool.capacity} * pool.elementBytes);
  device_.CopyBuffer(pool.buffer, 0, larger, 0, size_t{old} * pool.elementBytes);
  device_.DeleteBuffer(pool.buffer);
  pool.buffer = larger;
}

void CanvasPass::Upload(Place& place, const UiDrawList& canvas) {
  const UiDrawList::Content& content = canvas.GetContent();
  const uint32_t from = std::exchange(content.changedFrom, UINT32_MAX), to = std::exchange(content.changedTo, 0);
  if (!std::exchange(content.isNew, false) && place.vertexCount > 0) {
    if (from < to)
      device_.WriteBuffer(vertices_.buffer, (size_t{place.firstVertex} + from) * vertices_.elementBytes,
                          content.vertices.data() + from, size_t{to - from} * vertices_.elementBytes);
    return;
  }
  Fit(vertices_, place.firstVertex, place.vertexCount, content.vertices.size());
  Fit(indices_, place.firstIndex, place.indexCount, content.indices.size());
  Fit(styles_, place.firstStyle, place.styleCount, content.styles.size());
  const auto write = [&](const Pool& pool, uint32_t first, const auto& values) {
    device_.WriteBuffer(pool.buffer, size_t{first} * pool.elementBytes, values.data(),
                        values.size() * pool.elementBytes);
  };
  write(vertices_, place.firstVertex, content.vertices);
  write(indices_, place.firstIndex, content.indices);
  write(styles_, place.firstStyle, content.styles);
}

void CanvasPass::Update() {
  if (!scene_.canvases.HasNews()) return;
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
    if (!content.isVisible || content.commands.empty() || !(view.layers >> content.layer & 1)) continue;
    commandCount += content.commands.size();
    plan.shown_.push_back({canvas, glm::dot(Vec3(content.toWorld[3]) - view.eye, view.forward)});
  }
  if (plan.shown_.empty()) return;
  std::sort(plan.shown_.begin(), plan.shown_.end(), [](const auto& a, const auto& b) {
    return a.canvas->GetContent().IsBehind(a.distance, b.canvas->GetContent(), b.distance);
  });

  plan.canvasBytes_ = plan.shown_.size() * sizeof(CanvasData);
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
    canvasData[i] = {content.toWorld, content.bendRadius, content.opacity, place.firstStyle, 0};
    for (const UiCommand& source : content.commands) {
      const size_t end = size_t{source.firstIndex} + source.indexCount;
      if (source.indexCount == 0 || end > content.indices.size()) continue;
      commandData[command] = {source.clipMin, source.clipMax, source.offset, source.clipRadius, source.opacity};
      instances[command * 2] = i;
      instances[command * 2 + 1] = command;
      draws[command] = {source.indexCount, 1, place.firstIndex + source.firstIndex,
                        static_cast<int32_t>(place.firstVertex), command};
      const gpu::Handle texture = source.texture ? textures_.Find(source.texture->RenderSlot()) : textures_.White();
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
  device_.BindShapes(vertices_.buffer, indices_.buffer, plan.instances_);
  device_.BindStorage(3, plan.canvasData_, plan.canvasBytes_);
  device_.BindStorage(4, plan.commandData_, plan.commandBytes_);
  device_.BindStorage(5, styles_.buffer);
  for (const CanvasPlan::Run& run : plan.runs_) {
    device_.SetState({.blend = gpu::Blend::Premultiplied,
                      .cull = gpu::Cull::Nothing,
                      .depthTest = run.isOnTop ? gpu::Compare::Always : gpu::Compare::LessEqual,
                      .writesDepth = false});
    device_.BindTexture(0, run.texture);
    device_.DrawMany(gpu::Topology::Triangles, plan.commands_, run.first, run.count);
  }
}

}  // namespace engine
