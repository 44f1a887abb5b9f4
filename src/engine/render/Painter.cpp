/*
 * Turns the scene into pictures on the graphics card. TakeNews brings changed textures, meshes,
 * objects and materials over; Paint then refreshes the probe, the mirrored sky and the shadows,
 * plans what each order shows, and draws one eye after the other into a set of render targets.
 * Those sets are kept and reused by size, sample count and purpose. The latest set and the latest
 * frame's set are remembered, and copying and reading work on them, so a picture must be painted
 * before CopyTo is called.
 */
#include "engine/render/Painter.h"

#include "engine/core/Clock.h"
#include "engine/core/SceneObject.h"
#include "engine/core/Tasks.h"
#include "engine/math/Math.h"
#include "engine/render/FrameData.h"
#include "engine/render/Light.h"
#include "engine/render/Lighting.h"
#include "engine/render/Material.h"
#include "engine/render/ReflectionProbe.h"
#include "engine/render/SectionCut.h"
#include "engine/render/StudioLight.h"
#include "engine/render/Surroundings.h"
#include "engine/render/Texture.h"
#include "engine/render/Views.h"

namespace engine {

// As in common.glsl -----------------------------------------------------------------------------

struct ViewData {
  // The defaults serve callers that fill only a part: the shadow pass gives just the matrix, and
  // CubeSideView just the three directions.
  Mat4 viewProjection{1};
  Vec4 edges{-1, 1, -1, 1};
  Vec4 eye{0};
  Vec4 right{0}, up{0}, forward{0};
  Vec4 picture{1};
  Vec4 depths{0, 1, 0, 0};
};

namespace {

// Texture units that hold for a whole eye. DrawRuns binds material textures from unit 0 upwards
// and must not reach these.
constexpr int kEnvironmentUnit = 8, kShadowUnit = 9, kDepthUnit = 10;
// Parts of the shadow distance that the sharper map covers.
constexpr float kNearShadows = 0.16f;
constexpr float kSoftShadowBlur = 1.1f;  // in pixels of the map

// For a gradient, the three colours. For a panorama, `top` is the tint and `turn.x` the rotation
// in whole turns.
struct SkyData {
  Vec4 top{0}, middle{0}, bottom{0}, turn{0};
};

template <class T>
gpu::Stream Write(gpu::Device& device, const T& data) {
  // The bytes are copied as they lie in memory, so T must be a plain struct whose layout matches
  // the block in the shader.
  const gpu::Stream stream = device.Allocate(sizeof data);
  std::memcpy(stream.data, &data, sizeof data);
  return stream;
}

void DescribeSections(FrameData& frame) {
  const SectionCut cut = SectionCut::Current();
  frame.sectionCentre = Vec4(cut.centre, 0);
  for (int i = 0; i < 3; ++i) frame.sectionDirections[i] = Vec4(cut.directions[i], 0);
  frame.sectionScale = Vec4(cut.size, 0);
  // The plane and the sphere share this point; w holds the sphere's radius.
  frame.sectionPoint = Vec4(cut.point, cut.radius);
  frame.sectionPlane = Vec4(cut.normal, 0);
  frame.sectionOn[0] = cut.hasBox;
  frame.sectionOn[1] = cut.hasPlane;
  frame.sectionOn[2] = cut.hasSphere;
}

// Looks at one side of a cube map, with the axes of its texture.
ViewData CubeSideView(int side) {
  const Vec3 centre = studio::DirectionOn(side, {0, 0});
  const auto edge = [&](Vec2 place) {
    const Vec3 direction = studio::DirectionOn(side, place);
    // Puts the direction on the plane through `centre` and takes the step from there. For centre
    // (0, 0, 1), an edge direction (0.71, 0, 0.71) becomes (1, 0, 1) and then (1, 0, 0), so centre
    // plus or minus the steps reaches the edges of the side exactly.
    return Vec4(direction / glm::dot(direction, centre) - centre, 0);
  };
  return {.right = edge({1, 0}), .up = edge({0, 1}), .forward = Vec4(centre, 0)};
}

// For passes that cover the whole target with three vertices and neither test nor change depth.
constexpr gpu::DrawState kOverAll{.cull = gpu::Cull::Nothing, .depthTest = gpu::Compare::Always, .writesDepth = false};

}  // namespace

// The canvases and videos are given the program and texture stores, so those members must be
// declared before them: members are made in the order of the class, not of this list.
Painter::Painter(gpu::Device& device, RenderScene& scene)
    : device_(device),
      scene_(scene),
      programs_(device),
      geometry_(device, scene),
      textures_(device, scene),
      objects_(device, programs_, sizeof(ObjectData)),
      materials_(device, programs_, sizeof(MaterialData)),
      canvases_(device, scene, programs_, textures_),
      videos_(device, programs_, textures_) {}

// Frees only the handles made by this class itself. The stores are destroyed after this body, and
// the device must outlive them.
Painter::~Painter() {
  for (const auto& targets : renderTargets_) Delete(*targets);
  for (gpu::Handle framebuffer : shadowFramebuffers_) device_.DeleteFramebuffer(framebuffer);
  for (gpu::Handle texture : {studio_, mirroredSky_, probeMap_, shadowMap_}) device_.DeleteTexture(texture);
}

// Asks for a draw and a shadow program with default keys and for each fixed one, so that a fault
// in them shows up here rather than in the first picture. The fault is read last, after all the
// requests.
bool Painter::IsSound(std::string& fault) {
  programs_.ForDraws({});
  programs_.ForShadows({});
  for (int i = 0; i < static_cast<int>(ProgramStore::Fixed::Count); ++i)
    programs_.For(static_cast<ProgramStore::Fixed>(i));
  PaintStudio();
  fault = programs_.Fault();
  return fault.empty();
}

void Painter::TakeNews(size_t textureBudget, size_t meshBudget) {
  textures_.Update(textureBudget);
  geometry_.Update(meshBudget);
  canvases_.Update();
  scene_.Update();
  objects_.Update(scene_.Objects().data(), scene_.Objects().size(), scene_.ChangedObjects());
  materials_.Update(scene_.MaterialValues().data(), scene_.MaterialValues().size(), scene_.ChangedMaterials());
  // Last, because both updates above go by the lists of changes. Forgetting them sooner would
  // leave old values in the buffers.
  scene_.ForgetChanges();
}

// Render targets ---------------------------------------------------------------------------------

void Painter::Delete(RenderTargets& targets) {
  // Frees what is on the card; the entry itself stays in renderTargets_ for the caller to erase.
  for (gpu::Handle framebuffer : {targets.drawn, targets.finishedFramebuffer, targets.rawFramebuffer,
                                  targets.depthCopyFramebuffer, targets.occlusionFramebuffer})
    device_.DeleteFramebuffer(framebuffer);
  for (gpu::Handle texture :
       {targets.raw, targets.color, targets.depth, targets.finished, targets.depthCopy, targets.occlusion})
    device_.DeleteTexture(texture);
}

// Finds a set that matches in all three respects or makes one. As isFrame is one of them, other
// pictures of the same size never overwrite the last frame.
Painter::RenderTargets& Painter::TargetsFor(Int2 size, int samples, bool isFrame) {
  std::erase_if(renderTargets_, [&](const auto& targets) {  // those of large pictures take up to a gigabyte
    // A set last used at picture 100 goes when the count reaches 161. The last frame's set is
    // spared however old it is, since it may still be shown or read.
    const bool isOld = targets.get() != lastFrame_ && targets->lastUse + 60 < pictureCount_;
    if (isOld) Delete(*targets);
    return isOld;
  });
  for (const auto& targets : renderTargets_) {
    if (targets->size != size || targets->samples != samples || targets->isFrame != isFrame) continue;
    targets->lastUse = pictureCount_;
    return *targets;
  }
  // Held by pointer, so that last_ and lastFrame_ stay valid when the list grows.
  RenderTargets& targets = *renderTargets_.emplace_back(std::make_unique<RenderTargets>());
  targets.size = size;
  targets.samples = samples;
  targets.isFrame = isFrame;
  targets.lastUse = pictureCount_;
  targets.finished = device_.CreateTexture({.size = size});
  targets.depth = device_.CreateTexture({.size = size, .format = gpu::PixelFormat::DepthStencil, .samples = samples});
  // With several samples the drawing goes to a texture of its own, which Paint resolves into
  // `finished`. With one sample `finished` is drawn on directly.
  if (samples > 1) targets.color = device_.CreateTexture({.size = size, .samples = samples});
  targets.drawn = device_.CreateFramebuffer(samples > 1 ? targets.color : targets.finished, targets.depth);
  targets.finishedFramebuffer = device_.CreateFramebuffer(targets.finished, 0);
  // A second view of the same pixels, which gives their values as stored, without decoding the
  // colours.
  targets.raw = device_.CreateRawView(targets.finished);
  targets.rawFramebuffer = device_.CreateFramebuffer(targets.raw, 0);
  return targets;
}

// Light and sky ----------------------------------------------------------------------------------

gpu::Handle Painter::PaintStudio() {
  // Painted once and kept; it does not depend on the scene.
  if (studio_) return studio_;
  studio_ = device_.CreateTexture(
      {.size = Int2(studio::kSize), .format = gpu::PixelFormat::Light, .levels = studio::kLevels, .isCube = true});
  // Six sides for each level, level after level: entry 13 is side 1 of level 2, at a quarter of
  // the full width. The sides are computed in parallel, each into its own entry, and written to
  // the card afterwards by the calling thread.
  std::array<std::vector<Vec4>, 6 * studio::kLevels> sides;
  ParallelFor(sides.size(), 1,
              [&](size_t i) { sides[i] = studio::PaintSide(static_cast<int>(i % 6), static_cast<int>(i / 6)); });
  for (int i = 0; i < static_cast<int>(sides.size()); ++i)
    device_.WriteTexture(studio_, gpu::PixelFormat::Light, i / 6, i % 6, {0, 0}, Int2(studio::kSize >> (i / 6)),
                         sides[i].data());
  return studio_;
}

// What surfaces mirror: what the probe captured, the panorama around them, or else the studio.
gpu::Handle Painter::Environment() {
  // During a capture the probe's map is the one being filled, so surfaces mirror the sky or the
  // studio instead.
  if (!scene_.probes.empty() && !isCapturing_) return probeMap_;
  const Material* sky = Surroundings::Active().sky.get();
  const std::shared_ptr<Texture> picture = sky ? sky->MainTexture() : nullptr;
  if (!picture) return PaintStudio();
  const SkyState state{textures_.VersionOf(picture->RenderSlot()), sky->MainColor(), sky->GetFloat("_Exposure"),
                       sky->GetFloat("_Rotation")};
  // Painted again only when the picture's version, its tint, exposure or rotation has changed, so
  // repeated calls within one picture are cheap.
  if (!mirroredSky_ || mirroredState_ != state) {
    mirroredState_ = state;
    MirrorSky();
  }
  return mirroredSky_;
}

// Draws the sky on the largest level of each side and derives the smaller levels from it. This
// changes the bound framebuffer and view, so callers must bind their own afterwards.
void Painter::MirrorSky() {
  if (!mirroredSky_)
    mirroredSky_ = device_.CreateTexture({.size = Int2(studio::kSize), .levels = studio::kLevels, .isCube = true});
  for (int side = 0; side < 6; ++side) {
    const gpu::Handle framebuffer = device_.CreateFramebuffer(mirroredSky_, 0, side);
    device_.BindFramebuffer(framebuffer, {0, 0}, Int2(studio::kSize));
    BindView(CubeSideView(side));
    DrawSky();
    device_.DeleteFramebuffer(framebuffer);
  }
  device_.MakeMipmaps(mirroredSky_);
}

void Painter::UpdateProbe() {
  // Capture calls Paint, which comes back here; the flag ends that recursion. Only the last probe
  // of the list counts.
  if (scene_.probes.empty() || isCapturing_) return;
  ReflectionProbe& probe = *scene_.probes.back();
  // The request is taken first, so that it is used up in any case. Without one, a capture still
  // happens when there is no map yet.
  if (!probe.TakeRenderRequest() && probeMap_) return;
  isCapturing_ = true;
  Capture(probe);
  isCapturing_ = false;
  // Pictures of the surroundings may still be on their way to the card.
  if (textures_.PendingBytes() > 0) probe.RequestRender();
}

void Painter::Capture(const ReflectionProbe& probe) {
  // The lower limit leaves at least one pixel on the smallest level: with 6 levels, 32 pixels
  // halve down to 1.
  const int size = glm::clamp(probe.Resolution(), 1 << (studio::kLevels - 1), 1024);
  if (std::exchange(probeSize_, size) != size) {
    device_.DeleteTexture(probeMap_);
    probeMap_ = device_.CreateTexture(
        {.size = Int2(size), .format = gpu::PixelFormat::Light, .levels = studio::kLevels, .isCube = true});
  }
  for (int side = 0; side < 6; ++side) {
    const ViewData view = CubeSideView(side);
    PictureOrder order{.size = Int2(size), .layers = probe.LayerMask().bits};
    order.eyes[0].pose = {probe.Owner().Position(), LookRotation(Vec3(view.forward), Vec3(view.up))};
    // A full picture for each side, without shadows. It moves last_ to the set just painted, which
    // the pass below reads, so nothing else may be painted in between.
    Paint({&order, 1}, {.samples = 1, .shadowDistance = 0, .minimumScreenSize = 0.02f}, [](int) {});

    const gpu::Handle framebuffer = device_.CreateFramebuffer(probeMap_, 0, side);
    device_.BindFramebuffer(framebuffer, {0, 0}, Int2(size));
    BindView(view);
    device_.UseProgram(programs_.For(ProgramStore::Fixed::Probe));
    device_.BindTexture(0, last_->finished);
    device_.BindTexture(kEnvironmentUnit, PaintStudio());
    device_.SetState(kOverAll);
    device_.DrawPlain(3);
    device_.DeleteFramebuffer(framebuffer);
  }
  // After all six sides, since the smaller levels are made from the largest.
  device_.MakeMipmaps(probeMap_);
}

void Painter::DrawSky() {
  const Material* sky = Surroundings::Active().sky.get();
  // The gradient that shows when no sky material is set.
  SkyData data{.top = Vec4(0.62f, 0.68f, 0.74f, 1),
               .middle = Vec4(0.86f, 0.88f, 0.9f, 1),
               .bottom = Vec4(0.42f, 0.43f, 0.44f, 1)};
  auto program = ProgramStore::Fixed::Gradient;
  gpu::Handle picture = textures_.White();
  if (sky) {
    const Vec4 light = Vec4(ToLight(sky->MainColor()) * sky->GetFloat("_Exposure"), 1);
    if (sky->Shader().Id() == static_cast<int>(ShaderKind::SkyPanorama)) {
      program = ProgramStore::Fixed::Panorama;
      data.top = light;
      // From degrees to turns: 90 becomes 0.25.
      data.turn.x = sky->GetFloat("_Rotation") / 360;
      if (const auto texture = sky->MainTexture()) picture = textures_.Find(texture->RenderSlot());
    } else {
      data.top = Vec4(ToLight(sky->GetColor("_SkyColor")), 1) * light;
      data.middle = Vec4(ToLight(sky->GetColor("_HorizonColor")), 1) * light;
      data.bottom = Vec4(ToLight(sky->GetColor("_GroundColor")), 1) * light;
    }
  }
  device_.UseProgram(programs_.For(program));
  device_.BindUniforms(2, Write(device_, data), sizeof data);
  device_.BindTexture(0, picture);
  // DrawEye calls this after the opaque surfaces. The depth test keeps those in front, and leaving
  // depth unwritten means that see-through surfaces are later tested against solid ones alone.
  device_.SetState({.cull = gpu::Cull::Nothing, .depthTest = gpu::Compare::LessEqual, .writesDepth = false});
  device_.DrawPlain(3);
}

void Painter::DrawShadows(const Pose& eye, uint32_t layers, const Light& sun, const QualitySettings& quality,
                          FrameData& frame) {
  // The division comes before the shift: a quality of 2048 gives 1024, 2048 or 4096 for the
  // resolution values 0, 1 and 2.
  const int mapSize = quality.shadowMapSize / 2 << static_cast<int>(sun.ShadowResolution());
  if (shadowMapSize_ != mapSize) {
    for (gpu::Handle& framebuffer : shadowFramebuffers_) device_.DeleteFramebuffer(framebuffer);
    device_.DeleteTexture(shadowMap_);
    shadowMapSize_ = mapSize;
    shadowMap_ = device_.CreateTexture(
        {.size = Int2(shadowMapSize_), .format = gpu::PixelFormat::Depth, .layers = 2, .comparesDepth = true});
    for (int map = 0; map < 2; ++map) shadowFramebuffers_[map] = device_.CreateFramebuffer(0, shadowMap_, map);
  }
  const Quat rotation = sun.Owner().Rotation();
  const auto size = static_cast<float>(shadowMapSize_);
  // z is the shadow distance and w the blur as a part of the map's width. x and y are filled in
  // below, with the pixels per unit of each map.
  frame.shadowReach = {0, 0, quality.shadowDistance, sun.Shadows() == LightShadows::Soft ? kSoftShadowBlur / size : 0};
  for (int map = 0; map < 2; ++map) {
    // At a shadow distance of 50, the sharp map reaches 8 and the wide one 50.
    const float reach = quality.shadowDistance * (map == 0 ? kNearShadows : 1.0f);
    // The centre lies ahead of the eye, since shadows behind it are rarely seen.
    const Vec3 ahead = eye.position + eye.rotation * kForward * (reach * 0.6f);
    // In whole pixels of the map, so that shadows do not crawl when the head moves.
    const float pixel = 2 * reach / size;
    // Turned into the light's own axes, where x and y run along the map. Only these two are
    // rounded; z is the depth and has no pixels.
    Vec3 centre = glm::conjugate(rotation) * ahead;
    centre = {std::floor(centre.x / pixel) * pixel, std::floor(centre.y / pixel) * pixel, centre.z};
    // The map is drawn from this far before the centre and reaches as far behind it. The extra 200
    // units let things high above the visible area still cast shadows into it.
    const float depth = reach + 200;
    const Pose pose{rotation * (centre - kForward * depth), rotation};
    const Mat4 view = OrthographicProjection(Vec2(reach), 0, 2 * depth) * WorldToPose(pose);

    ViewVolume volume;
    volume.SetPlanes(0, view);
    volume.eye = pose.position;
    volume.isOrthographic = true;
    volume.sizeScale = 1;
    volume.minimumSize = pixel;
    // Things must be on a layer that some order shows and that the sun lights.
    volume.layers = layers & sun.LayerMask();
    // One plan serves both maps in turn, so each map must be drawn before the plan is built again.
    shadowPlan_.BuildShadows(scene_.Groups(), volume, device_);

    device_.BindFramebuffer(shadowFramebuffers_[map], {0, 0}, Int2(shadowMapSize_));
    device_.Clear(false, Vec4(0), true);
    ViewData data{.viewProjection = view};
    BindView(data);
    BindScene(shadowPlan_);
    for (const DrawPlan::Run& run : shadowPlan_.Opaque()) {
      device_.UseProgram(programs_.ForShadows(run.group->key));
      // Only surfaces with holes need their picture here; for the others the shape is enough.
      if (run.group->key.discards) device_.BindTexture(0, textures_.Find(run.group->key.textures[kBaseMap]));
      device_.SetState({.cull = gpu::Cull::Nothing, .writesColor = false, .slopedBias = true});
      device_.DrawMany(run.group->key.topology, shadowPlan_.Commands(), run.firstCommand, run.commandCount);
    }
    // From -1..1 in the projection to 0..1 in the map, for x and y only; z is compared as it is.
    const Mat4 toMap = glm::scale(glm::translate(Mat4(1), Vec3(0.5f, 0.5f, 0)), Vec3(0.5f, 0.5f, 1));
    frame.shadowMaps[map] = toMap * view;
    frame.shadowReach[map] = 1 / pixel;
  }
}

// Pictures ---------------------------------------------------------------------------------------

void Painter::BindView(const ViewData& view) {
  device_.BindUniforms(0, Write(device_, view), sizeof view);
}

// Fills the view for one eye of an order. The same fields carry other values for orthographic
// orders, and the w of `eye` tells the shader which kind it is.
void Painter::BindView(const Mat4& viewProjection, const PictureOrder& order, int eye) {
  const EyeView& from = order.eyes[eye];
  const Quat rotation = from.pose.rotation;
  ViewData view;
  view.viewProjection = viewProjection;
  view.edges = {from.left, from.right, from.bottom, from.top};
  const float nearest = order.nearDistance, farthest = order.farDistance;
  // Factors with which x + y / distance runs from 1 at the nearest to 0 at the farthest: for 1 and
  // 101, (-1 + 101) / 100 = 1 and (-1 + 1) / 100 = 0. Orthographic orders use x + y * distance,
  // with the same ends.
  view.depths = Vec4(-nearest, nearest * farthest, 0, 0) / (farthest - nearest);
  if (order.isOrthographic) {
    // A picture of 1600 by 800 with a half height of 5 gives (10, 5).
    const Vec2 half = Vec2(static_cast<float>(order.size.x) / static_cast<float>(order.size.y), 1) * order.halfHeight;
    view.edges = {-half.x, half.x, -half.y, half.y};
    view.depths = Vec4(farthest, -1, 0, 0) / (farthest - nearest);
  }
  view.eye = Vec4(from.pose.position, order.isOrthographic);
  view.right = Vec4(rotation * kRight, 0);
  view.up = Vec4(rotation * kUp, 0);
  view.forward = Vec4(rotation * kForward, 0);
  const auto height = static_cast<float>(order.size.y);
  // z tells how many pixels one unit of the picture's height takes up.
  view.picture = {order.size.x, height,
                  order.isOrthographic ? height / (2 * order.halfHeight) : height / (from.top - from.bottom), 0};
  BindView(view);
}

// Objects, materials and meshes are the same for all plans; the instances belong to the given one,
// so this is called again whenever the plan changes.
void Painter::BindScene(const DrawPlan& plan) {
  device_.BindStorage(0, objects_.Buffer());
  device_.BindStorage(1, materials_.Buffer());
  device_.BindStorage(2, geometry_.OutlineNormals());
  device_.BindMeshes(geometry_.Vertices(), geometry_.Indices(), plan.Instances());
}

// Light, shadows and sections are the same for all orders. Shadows are drawn around the first one's eye.
gpu::Stream Painter::DescribeFrame(std::span<const PictureOrder> orders, const QualitySettings& quality) {
  FrameData frame;
  const Pose& eye = orders.front().eyes[0].pose;
  const Surroundings& surroundings = Surroundings::Active();
  DescribeLighting(frame, scene_, surroundings, eye.position);
  const float probeIntensity = scene_.probes.empty() ? 1 : scene_.probes.back()->Intensity();
  frame.reflection = {surroundings.reflectionIntensity * probeIntensity, studio::kLevels - 1, quality.occlusion, 0};
  DescribeSections(frame);
  // Starts again every hour, because a large float would lose the small steps between frames: 7300
  // seconds become 100.
  frame.time.x = static_cast<float>(std::fmod(Clock::Now(), 3600));
  const Light* sun = FindSun(scene_);
  if (sun && sun->Shadows() != LightShadows::None && quality.shadowDistance > 0) {
    frame.sunDirection.w = sun->ShadowStrength();
    uint32_t layers = 0;
    // One pair of maps serves all orders, so it must hold the casters of each.
    for (const PictureOrder& order : orders) layers |= order.layers;
    DrawShadows(eye, layers, *sun, quality, frame);
  }
  // Only now, because DrawShadows has written the map matrices into the frame.
  return Write(device_, frame);
}

// The plan is made once per order and used for all its eyes.
void Painter::Prepare(Layer& layer, const PictureOrder& order, const QualitySettings& quality) {
  const ViewVolume volume = VolumeOf(order, quality.minimumScreenSize);
  layer.plan.Build(scene_.Groups(), volume, device_);
  canvases_.Prepare(layer.canvases, volume);
}

void Painter::DrawRuns(const DrawPlan& plan, std::span<const DrawPlan::Run> runs) {
  for (const DrawPlan::Run& run : runs) {
    const DrawKey& key = run.group->key;
    device_.UseProgram(programs_.ForDraws(key));
    gpu::DrawState state = key.state;
    // Mirroring turns the winding of triangles round, so the side to leave out is the other one.
    if (key.isMirrored && state.cull != gpu::Cull::Nothing)
      state.cull = state.cull == gpu::Cull::Back ? gpu::Cull::Front : gpu::Cull::Back;
    device_.SetState(state);
    for (int i = 0; i < kMaterialTextures; ++i)
      if (key.textures[i] != UINT32_MAX) device_.BindTexture(i, textures_.Find(key.textures[i]));
    device_.DrawMany(key.topology, plan.Commands(), run.firstCommand, run.commandCount);
  }
}

// For ambient occlusion, and for materials that paint the surfaces behind them.
void Painter::CopyDepth(RenderTargets& targets) {
  // Made on first need, because many targets never use it. A copy is needed since a pass cannot
  // reliably read the depth texture it is also drawing with.
  if (!targets.depthCopy) {
    targets.depthCopy =
        device_.CreateTexture({.size = targets.size, .format = gpu::PixelFormat::DepthStencil, .isSmooth = false});
    targets.depthCopyFramebuffer = device_.CreateFramebuffer(0, targets.depthCopy);
  }
  device_.CopyDepth(targets.drawn, targets.depthCopyFramebuffer, targets.size);
  device_.BindTexture(kDepthUnit, targets.depthCopy);
}

void Painter::DrawOcclusion(RenderTargets& targets) {
  // Rounded up, so that odd sizes are covered: 1081 rows give 541.
  const Int2 half = (targets.size + 1) / 2;
  if (!targets.occlusion) {
    targets.occlusion = device_.CreateTexture({.size = half, .format = gpu::PixelFormat::Light, .isSmooth = false});
    targets.occlusionFramebuffer = device_.CreateFramebuffer(targets.occlusion, 0);
  }
  CopyDepth(targets);
  gpu::DrawState state = kOverAll;
  device_.BindFramebuffer(targets.occlusionFramebuffer, {0, 0}, half);
  device_.UseProgram(programs_.For(ProgramStore::Fixed::Occlusion));
  device_.SetState(state);
  device_.DrawPlain(3);

  state.blend = gpu::Blend::Premultiplied;
  // Back to the picture itself, which is blended with the result and stays bound for the sky and
  // the see-through surfaces that follow.
  device_.BindFramebuffer(targets.drawn, {0, 0}, targets.size);
  device_.UseProgram(programs_.For(ProgramStore::Fixed::OcclusionBlend));
  device_.BindTexture(0, targets.occlusion);
  device_.SetState(state);
  device_.DrawPlain(3);
}

// The order matters: occlusion needs the depth of the solid surfaces and must not darken the sky,
// and see-through surfaces and canvases blend with what is already behind them.
void Painter::DrawEye(const Layer& layer, const PictureOrder& order, int eye, RenderTargets& targets,
                      const QualitySettings& quality) {
  BindView(ViewProjectionOf(order, eye), order, eye);
  device_.BindTexture(kEnvironmentUnit, Environment());
  device_.BindTexture(kShadowUnit, shadowMap_);
  BindScene(layer.plan);
  DrawRuns(layer.plan, layer.plan.Opaque());
  if (quality.occlusion > 0 && !order.isOrthographic && !layer.plan.Opaque().empty()) DrawOcclusion(targets);
  if (order.background == CameraBackground::Sky) DrawSky();
  BindScene(layer.plan);
  const auto isProjection = [](const DrawPlan::Run& run) { return run.group->key.shader == ShaderKind::Projection; };
  if (std::any_of(layer.plan.SeeThrough().begin(), layer.plan.SeeThrough().end(), isProjection)) CopyDepth(targets);
  DrawRuns(layer.plan, layer.plan.SeeThrough());
  canvases_.Draw(layer.canvases);
}

void Painter::Paint(std::span<const PictureOrder> orders, const QualitySettings& quality,
                    const std::function<void(int)>& finish) {
  if (orders.empty()) return;
  // Before anything of this picture is set up, as a capture paints pictures of its own with the
  // same layers, plans and last_.
  UpdateProbe();
  ++pictureCount_;
  while (layers_.size() < orders.size()) layers_.push_back(std::make_unique<Layer>());
  // The result is not needed yet. Asking now makes a changed sky be mirrored here, where it cannot
  // disturb the framebuffer and view that DrawEye has bound when it asks again.
  Environment();
  // Draws the shadow maps on the way, so it comes before the targets are bound.
  const gpu::Stream frame = DescribeFrame(orders, quality);
  for (size_t i = 0; i < orders.size(); ++i) Prepare(*layers_[i], orders[i], quality);
  const PictureOrder& first = orders.front();
  // All orders share one set, with the size and purpose of the first.
  RenderTargets& targets = TargetsFor(first.size, quality.samples, first.isFrame);
  last_ = &targets;
  if (first.isFrame) lastFrame_ = &targets;
  device_.BindUniforms(1, frame, sizeof(FrameData));
  for (int eye = first.eyeCount - 1; eye >= 0; --eye) {  // the left one last: it stays readable
    for (size_t i = 0; i < orders.size(); ++i) {
      const PictureOrder& order = orders[i];
      // The first order always clears the colours; a later one without a background is laid over
      // them. Depth is cleared for each, so later orders cover earlier ones whatever the
      // distances.
      const bool clears = i == 0 || order.background != CameraBackground::Nothing;
      device_.BindFramebuffer(targets.drawn, {0, 0}, targets.size);
      device_.Clear(clears, Vec4(ToLight(order.color) * order.color.a, order.color.a), true);
      DrawEye(*layers_[i], order, eye, targets, quality);
    }
    if (targets.samples > 1) device_.Resolve(targets.drawn, targets.finishedFramebuffer, targets.size);
    // Called once per eye with the picture complete. The next eye is drawn into the same targets,
    // so the caller must take its copy in this call.
    finish(eye);
  }
}

// `part`: the corner and size of the section that is copied, 0..1.
void Painter::Copy(const RenderTargets& targets, Vec4 part, gpu::Handle framebuffer, Int2 corner, Int2 size,
                   bool isLinear) {
  device_.BindFramebuffer(framebuffer, corner, size);
  device_.UseProgram(programs_.For(ProgramStore::Fixed::Copy));
  device_.BindUniforms(2, Write(device_, part), sizeof part);
  device_.BindTexture(0, isLinear ? targets.finished : targets.raw);  // the first is decoded as it is read
  device_.SetState(kOverAll);
  // Values are written just as they were read, without encoding. It is switched on again below
  // because the other passes rely on it.
  device_.SetColorEncoding(false);
  device_.DrawPlain(3);
  device_.SetColorEncoding(true);
}

void Painter::CopyTo(gpu::Handle framebuffer, Int2 corner, Int2 size, bool isLinear) {
  Copy(*last_, {0, 0, 1, 1}, framebuffer, corner, size, isLinear);
}

void Painter::ShowLastFrame(Int2 windowSize) {
  if (!lastFrame_) return;
  const float wanted = static_cast<float>(windowSize.x) / static_cast<float>(windowSize.y);
  const float given = static_cast<float>(lastFrame_->size.x) / static_cast<float>(lastFrame_->size.y);
  // Fills the window without distortion by cutting off what does not fit. A square frame in a
  // window of 1600 by 900 keeps (1, 0.5625) of itself, starting at (0, 0.21875).
  const Vec2 kept = wanted > given ? Vec2(1, given / wanted) : Vec2(wanted / given, 1);
  Copy(*lastFrame_, Vec4((1.0f - kept) * 0.5f, kept), 0, {0, 0}, windowSize);
}

Image Painter::Read(gpu::Handle framebuffer, Int2 size) {
  const std::vector<uint8_t> bytes = device_.ReadPixels(framebuffer, {0, 0}, size);
  Image image(size.x, size.y);
  // Rows are turned upside down: the first one read goes to the last row of the image. Each pixel
  // has four bytes.
  for (int row = 0; row < size.y; ++row)
    std::memcpy(&image.At(0, size.y - 1 - row), &bytes[static_cast<size_t>(row) * size.x * 4],
                static_cast<size_t>(size.x) * 4);
  return image;
}

// The latest picture of any kind, or an empty image before the first.
Image Painter::Read() {
  return last_ ? Read(last_->rawFramebuffer, last_->size) : Image();
}
// The latest frame, even when other pictures have been painted since.
Image Painter::ReadLastFrame() {
  return lastFrame_ ? Read(lastFrame_->rawFramebuffer, lastFrame_->size) : Image();
}

}  // namespace engine
