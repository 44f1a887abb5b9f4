/*
 * Turns cameras into pictures for the window, a headset, textures or reading back. Each camera
 * becomes a PictureOrder, which the Painter paints before a callback copies or reads the result.
 * Before painting, TakeNews brings meshes, places and uploads up to date. The first DrawFrame
 * switches from pictures on request, which upload all that is waiting, to running frames, where
 * uploads keep to a budget that CatchUp may partly spend beforehand. One renderer exists at a
 * time, while the RenderScene lives on without it.
 */
#include "engine/render/Renderer.h"

#include "engine/core/HeapReserve.h"
#include "engine/core/Log.h"
#include "engine/core/World.h"
#include "engine/render/Camera.h"
#include "engine/render/DynamicRenderable.h"
#include "engine/render/Painter.h"
#include "engine/render/Readback.h"
#include "engine/render/Texture.h"

namespace engine {

struct Renderer::State {
  std::unique_ptr<GraphicsContext> context;
  std::unique_ptr<gpu::Device> device;
  std::unique_ptr<Painter> painter;
  std::unique_ptr<ReadbackPool> readbacks;
  bool drawsFrames = false;  // without a display, pictures are drawn on request only
  QualitySettings quality;
  size_t uploadBudget = 16 << 20;  // about four milliseconds
  size_t uploadedEarly = 0;        // of this frame's budget, by CatchUp
  uint64_t slicesSpent[2] = {};    // by the end of the last frame, and of the one before
  std::vector<PictureOrder> orders;
  std::vector<Camera*> cameras;

  size_t FrameBudget() const;
  // Stops at zero, since the sizes are unsigned: 4 MB of budget after 6 MB uploaded early leaves 0
  // rather than a huge number.
  size_t Unspent(size_t budget) const { return budget - std::min(budget, uploadedEarly); }
  void WarmUp();
  void TakeNews(size_t budget);
  void DrawTextures();
  void DrawTexture(const Camera& camera);
  void CollectOrders(std::span<const EyeView> eyes, Int2 size);
};

namespace {

Renderer* theRenderer = nullptr;

// The field of view is the vertical one; the width follows from the aspect. At 90 degrees and 1920
// x 1080 the slope is 1, so the view spans -1.78 to 1.78 across and -1 to 1 upwards. The limits
// keep the tangent finite and the division by the height possible.
PictureOrder OrderOf(const Camera& camera, Int2 size) {
  PictureOrder order;
  order.size = glm::max(size, Int2(1));
  const float aspect = static_cast<float>(order.size.x) / static_cast<float>(order.size.y);
  const float slope = std::tan(glm::radians(glm::clamp(camera.FieldOfView(), 1.0f, 179.0f)) / 2);
  order.eyes[0] = {
      {camera.Owner().Position(), camera.Owner().Rotation()}, -slope * aspect, slope * aspect, -slope, slope};
  order.isOrthographic = camera.IsOrthographic();
  order.halfHeight = std::max(camera.HalfHeight(), 1e-4f);
  // A perspective view needs a near distance above zero; an orthographic one may start at or
  // behind the camera.
  order.nearDistance = order.isOrthographic ? camera.NearDistance() : std::max(camera.NearDistance(), 1e-4f);
  order.farDistance = std::max(camera.FarDistance(), order.nearDistance + 1e-3f);
  order.layers = camera.LayerMask();
  order.background = camera.Background();
  order.color = camera.BackgroundColor();
  return order;
}

PictureOrder CubeSideOf(const Camera& camera, int size, const Pose& pose) {
  PictureOrder order = OrderOf(camera, Int2(size));
  order.isOrthographic = false;
  order.eyes[0] = {pose};
  return order;
}

Int2 Scaled(Int2 size, float scale) {
  return glm::max(Int2(Vec2(size) * scale + 0.5f), Int2(1));
}

}  // namespace

Renderer::Renderer() : state_(std::make_unique<State>()) {}

// Readbacks and painter were built on the device, so they go before it. The context stays until
// state_ itself ends.
Renderer::~Renderer() {
  theRenderer = nullptr;
  state_->readbacks.reset();
  state_->painter.reset();
  state_->device.reset();
}

Renderer* Renderer::Get() {
  return theRenderer;
}

std::unique_ptr<Renderer> Renderer::Create(std::unique_ptr<GraphicsContext> context, std::string& fault) {
  assert(!theRenderer && "there is a renderer already");
  std::unique_ptr<Renderer> renderer(new Renderer);
  State& state = *renderer->state_;
  state.context = std::move(context);
  state.device = std::make_unique<gpu::Device>();
  state.readbacks = std::make_unique<ReadbackPool>(*state.device);
  // The scene may have given its changes to an earlier renderer already, and a new one starts with
  // nothing, so all of it counts as changed.
  RenderScene::Get().MarkAllChanged();
  state.painter = std::make_unique<Painter>(*state.device, RenderScene::Get());
  if (!state.painter->IsSound(fault)) return nullptr;
  const GraphicsContext::Card& card = state.context->GraphicsCard();
  Log::Info("[Render] {}, {}", card.name, card.version);
  // Set only after the painter has proved sound, so Get never returns a renderer whose creation
  // failed.
  theRenderer = renderer.get();
  return renderer;
}

GraphicsContext& Renderer::Context() {
  return *state_->context;
}
const QualitySettings& Renderer::Quality() const {
  return state_->quality;
}

void Renderer::SetQuality(const QualitySettings& settings) {
  QualitySettings& quality = state_->quality;
  quality = settings;
  // Rounds down to 8, 4, 2 or 1, so 6 becomes 4 and 0 becomes 1; the device's limit then applies.
  quality.samples = settings.samples >= 8 ? 8 : settings.samples >= 4 ? 4 : settings.samples >= 2 ? 2 : 1;
  quality.samples = std::min(quality.samples, state_->device->MostSamples());
  quality.renderScale = glm::clamp(settings.renderScale, 0.25f, 2.0f);
  quality.shadowDistance = std::max(settings.shadowDistance, 0.0f);
  // 0 stands for no scale of its own: DrawFrame then uses renderScale for the eyes too.
  quality.eyeScale = settings.eyeScale > 0 ? glm::clamp(settings.eyeScale, 0.25f, 2.0f) : 0;
  quality.occlusion = glm::clamp(settings.occlusion, 0.0f, 1.0f);
  quality.shadowMapSize = glm::clamp(settings.shadowMapSize, 256, 4096);
}

void Renderer::SetUploadBudget(size_t bytesPerFrame) {
  state_->uploadBudget = bytesPerFrame;
}
size_t Renderer::PendingUploadBytes() const {
  return state_->painter->Geometry().PendingBytes() + state_->painter->Textures().PendingBytes();
}
void Renderer::ReserveGeometry(size_t vertexCount, size_t indexCount) {
  state_->painter->Geometry().Reserve(vertexCount, indexCount);
}

static void FollowObjects() {
  if (!World::Exists()) return;
  World::Get().DrainMoved(World::Tracked::Renderer, [](SceneObject& object, const Mat4& toWorld) {
    RenderScene::Get().ObjectMoved(object, toWorld);
  });
  RenderScene::Get().FollowCarriers();
}

// Works without a renderer as well, because the scene is kept up to date either way. Geometry is
// uploaded early only once frames are drawn, and its bytes are taken off the next TakeNews: 5 MB
// here leave 11 of 16.
void Renderer::CatchUp() {
  if (theRenderer && theRenderer->state_->drawsFrames) {
    State& state = *theRenderer->state_;
    state.uploadedEarly += state.painter->Geometry().Update(state.Unspent(state.FrameBudget()));
  }
  FollowObjects();
  RenderScene::Get().CatchUp();
}

// Done after the first frame, because later it would delay one.
void Renderer::State::WarmUp() {
  constexpr size_t kHeapBytes = 64 << 20;  // about what the main thread allocates for a model of 20,000 parts
  painter->Programs().WarmUp();
  ReserveHeap(kHeapBytes);
}

// Sliced work leaves a frame less time for uploads. Its last slice is usually not used up, so one more frame counts.
size_t Renderer::State::FrameBudget() const {
  constexpr size_t kBesideSlices = 4 << 20;
  // Compares with the count from two frames ago. If it stood at 7 and a slice makes it 8, this
  // frame and the next get at most 4 MB; the one after finds 8 in both places and gets the full
  // budget again.
  return slicesSpent[1] == TimeSlice::SpentCount() ? uploadBudget : std::min(uploadBudget, kBesideSlices);
}

// The order matters: dynamic meshes are rebuilt and moved objects followed first, so that the
// painter takes over this picture's state and not the last one's. The early uploads count against
// one budget only and are then cleared.
void Renderer::State::TakeNews(size_t budget) {
  device->ForgetState();  // headset runtimes and windows share the context
  for (DynamicRenderable* renderable : RenderScene::Get().dynamic) renderable->UpdateMesh();
  FollowObjects();
  painter->TakeNews(budget, Unspent(budget));
  uploadedEarly = 0;
  readbacks->Trim();
  painter->Videos().Trim();
}

// Cameras with a texture of their own.
void Renderer::State::DrawTextures() {
  // A copy, so that sorting leaves the scene's list alone. CollectOrders goes through it too, so
  // this has to run first in a frame. The key settles equal orders, which keeps the sequence the
  // same from frame to frame.
  cameras = RenderScene::Get().cameras;
  std::sort(cameras.begin(), cameras.end(), [](const Camera* a, const Camera* b) {
    return a->Order() != b->Order() ? a->Order() < b->Order() : a->Key() < b->Key();
  });
  for (const Camera* camera : cameras)
    if (camera->Target()) DrawTexture(*camera);
}

void Renderer::State::DrawTexture(const Camera& camera) {
  const Texture& target = *camera.Target();
  const PictureOrder order = OrderOf(camera, target.Size());
  painter->Paint({&order, 1}, quality, [&](int) {
    painter->CopyTo(painter->Textures().FramebufferOf(target), {0, 0}, target.Size());
  });
}

// Cameras that draw to the window, or to the headset where there are eyes.
void Renderer::State::CollectOrders(std::span<const EyeView> eyes, Int2 size) {
  orders.clear();
  for (const Camera* camera : cameras) {
    if (camera->Target()) continue;
    PictureOrder& order = orders.emplace_back(OrderOf(*camera, size));
    order.isFrame = true;
    if (eyes.empty()) continue;
    order.isOrthographic = false;
    order.eyeCount = static_cast<int>(eyes.size());
    std::copy(eyes.begin(), eyes.end(), order.eyes);
  }
  if (orders.empty()) {  // no camera: an empty picture
    PictureOrder& order = orders.emplace_back();
    order.size = size;
    order.eyeCount = std::max(static_cast<int>(eyes.size()), 1);
    order.isFrame = true;
    order.layers = 0;
    order.background = CameraBackground::Color;
  }
}

void Renderer::DrawFrame(Int2 windowSize) {
  if (windowSize.x < 1 || windowSize.y < 1) return;
  const PictureTarget target{.size = windowSize};
  DrawFrame({}, {&target, 1});
}

void Renderer::DrawFrame(std::span<const EyeView> eyes, std::span<const PictureTarget> targets) {
  assert(eyes.size() <= 2 && !targets.empty() && (eyes.empty() || eyes.size() == targets.size()));
  State& state = *state_;
  const bool isFirst = !std::exchange(state.drawsFrames, true);
  state.TakeNews(state.FrameBudget());
  // After TakeNews, because the budget has to be worked out from the counts of the frames before.
  state.slicesSpent[1] = std::exchange(state.slicesSpent[0], TimeSlice::SpentCount());
  state.DrawTextures();
  const bool hasEyeScale = !eyes.empty() && state.quality.eyeScale > 0;
  state.CollectOrders(eyes, Scaled(targets[0].size, hasEyeScale ? state.quality.eyeScale : state.quality.renderScale));
  const auto finish = [&](int eye) {
    const PictureTarget& target = targets[eye];
    if (!target.texture) {
      // Without a window only the copy is left out; the picture is painted all the same.
      if (state.context->HasWindow()) state.painter->CopyTo(0, target.corner, target.size);
      return;
    }
    const gpu::Handle framebuffer = state.device->CreateFramebuffer(target.texture, 0, target.layer);
    state.painter->CopyTo(framebuffer, target.corner, target.size, target.isLinear);
    state.device->DeleteFramebuffer(framebuffer);
  };
  state.painter->Paint(state.orders, state.quality, std::ref(finish));
  state.device->EndFrame();
  if (isFirst) state.WarmUp();
}

void Renderer::ShowInWindow(Int2 windowSize) {
  if (windowSize.x < 1 || windowSize.y < 1 || !state_->context->HasWindow()) return;
  state_->painter->ShowLastFrame(windowSize);
}

Image Renderer::ReadLastFrame() {
  return state_->painter->ReadLastFrame();
}

Image Renderer::Read(const Texture& target) {
  if (!target.IsTarget()) return target.Picture();
  state_->TakeNews(0);
  return state_->painter->Read(state_->painter->Textures().FramebufferOf(target), target.Size());
}

bool Renderer::Draw(const Camera& camera) {
  if (!camera.Target()) return false;
  // No limit on uploads, since a single picture has no later frame in which missing parts could
  // appear.
  state_->TakeNews(SIZE_MAX);
  state_->DrawTexture(camera);
  state_->device->EndFrame();
  return true;
}

Image Renderer::Picture(const PictureOrder& order) {
  state_->TakeNews(SIZE_MAX);
  Image image;
  state_->painter->Paint({&order, 1}, state_->quality, [&](int) { image = state_->painter->Read(); });
  state_->device->EndFrame();
  return image;
}

Image Renderer::Picture(const Camera& camera, Int2 size) {
  if (size.x < 1 || size.y < 1) return {};
  return Picture(OrderOf(camera, size));
}

Image Renderer::CubeSide(const Camera& camera, int size, const Pose& pose) {
  return Picture(CubeSideOf(camera, size, pose));
}

// Between running frames this keeps to their upload budget and leaves EndFrame to DrawFrame.
// Without them it uploads everything and ends the frame itself. The pixels come later through the
// Readback.
std::shared_ptr<Readback> Renderer::Request(PictureOrder order) {
  order.layers &= ~LayerMask::Of(kWindowOnlyLayer);
  State& state = *state_;
  state.TakeNews(state.drawsFrames ? state.FrameBudget() : SIZE_MAX);
  std::shared_ptr<Readback> readback;
  state.painter->Paint({&order, 1}, state.quality,
                       [&](int) { readback = state.readbacks->Start(state.painter->RawFramebuffer(), order.size); });
  if (!state.drawsFrames) state.device->EndFrame();
  return readback;
}

// Unlike Picture, a size below 1 gives no empty result here: OrderOf raises it to 1.
std::shared_ptr<Readback> Renderer::RequestPicture(const Camera& camera, Int2 size) {
  return Request(OrderOf(camera, size));
}

std::shared_ptr<Readback> Renderer::RequestCubeSide(const Camera& camera, int size, const Pose& pose) {
  return Request(CubeSideOf(camera, size, pose));
}

Job<void> Renderer::ReserveReadbacks(Int2 size, int count) {
  return state_->readbacks->Reserve(size, count);
}

void Renderer::Draw(const VideoFrame& frame, const Texture& target) {
  // TakeNews is not called here, so the device's remembered state has to be dropped separately.
  state_->device->ForgetState();
  state_->painter->Videos().Draw(frame, target);
  if (!state_->drawsFrames) state_->device->EndFrame();
}

void Renderer::ClearToBlack(const Texture& target) {
  state_->device->ForgetState();
  state_->painter->Videos().Clear(target);
}

}  // namespace engine
