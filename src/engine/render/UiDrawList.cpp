/*
 * Fills the content that the renderer reads for one canvas, and keeps the canvas registered with
 * the scene for as long as it lives. SetShapes and ChangeVertices check their numbers before they
 * touch anything, note what has to be taken anew and tell the scene. The setters for place, order
 * and look only store a value. ChangeVertices overwrites vertices and adds none, so SetShapes has
 * to come first.
 */
#include "engine/render/UiDrawList.h"

#include "engine/core/Log.h"
#include "engine/render/RenderScene.h"
#include "engine/render/UiContent.h"

namespace engine {

UiDrawList::UiDrawList() : content_(std::make_unique<Content>()) {
  content_->slot = RenderScene::Get().canvases.Add(this);
  BringToFront();
}

UiDrawList::~UiDrawList() {
  RenderScene::Get().canvases.Remove(content_->slot);
}

void UiDrawList::SetWorld(const Mat4& canvasToWorld) {
  content_->toWorld = canvasToWorld;
}
void UiDrawList::SetVisible(bool visible) {
  // Only the step from hidden to visible counts; showing a visible canvas again leaves its rank
  // alone.
  if (visible && !content_->isVisible) BringToFront();
  content_->isVisible = visible;
}
void UiDrawList::BringToFront() {
  // One counter for all canvases: it settles the order only between those of equal order and
  // distance.
  static uint64_t latest = 0;
  content_->shown = ++latest;
}
void UiDrawList::SetOrder(int order) {
  content_->order = order;
}
void UiDrawList::SetLayer(int layer) {
  content_->layer = layer;
}
void UiDrawList::SetOnTop(bool onTop) {
  content_->isOnTop = onTop;
}
void UiDrawList::SetOpacity(float opacity) {
  content_->opacity = opacity;
}
void UiDrawList::SetBendRadius(float canvasUnits) {
  content_->bendRadius = canvasUnits;
}

void UiDrawList::SetShapes(std::span<const UiVertex> vertices, std::span<const uint32_t> indices,
                           std::span<const UiStyle> styles) {
  uint32_t lastVertex = 0, lastStyle = 0;
  for (uint32_t index : indices) lastVertex = std::max(lastVertex, index);
  for (const UiVertex& vertex : vertices) lastStyle = std::max(lastStyle, vertex.style);
  // Empty arrays leave the largest number at 0, so they are not tested. With 4 vertices, index 3
  // passes and index 4 fails.
  if ((!indices.empty() && lastVertex >= vertices.size()) || (!vertices.empty() && lastStyle >= styles.size())) {
    Log::Error("[Render] A canvas's shapes name vertex {} of {} and style {} of {}", lastVertex, vertices.size(),
               lastStyle, styles.size());
    // Nothing has been copied yet, so the canvas goes on showing its earlier shapes.
    return;
  }
  content_->vertices.assign(vertices.begin(), vertices.end());
  content_->indices.assign(indices.begin(), indices.end());
  content_->styles.assign(styles.begin(), styles.end());
  content_->isNew = true;
  RenderScene::Get().canvases.Changed(content_->slot);
}

void UiDrawList::ChangeVertices(uint32_t first, std::span<const UiVertex> vertices) {
  const size_t end = first + vertices.size();
  bool isGood = end <= content_->vertices.size();
  for (const UiVertex& vertex : vertices) isGood = isGood && vertex.style < content_->styles.size();
  if (!isGood) {
    Log::Error("[Render] Vertices {} to {} of a canvas's {} can't be changed", first, end, content_->vertices.size());
    return;
  }
  std::copy(vertices.begin(), vertices.end(), content_->vertices.begin() + first);
  // One range spans all changes until the renderer takes them: changes of 4 to 8 and 20 to 24
  // leave 4 to 24.
  content_->changedFrom = std::min(content_->changedFrom, first);
  content_->changedTo = std::max(content_->changedTo, static_cast<uint32_t>(end));
  RenderScene::Get().canvases.Changed(content_->slot);
}

void UiDrawList::SetCommands(std::vector<UiCommand> commands) {
  content_->commands = std::move(commands);
}

}  // namespace engine
