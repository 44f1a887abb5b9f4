#pragma once

#include <functional>
#include <memory>
#include <span>
#include <vector>

#include "engine/render/Camera.h"
#include "engine/render/CanvasPass.h"
#include "engine/render/DrawPlan.h"
#include "engine/render/GeometryStore.h"
#include "engine/render/gl/Device.h"
#include "engine/render/ProgramStore.h"
#include "engine/render/RecordTable.h"
#include "engine/render/Renderer.h"
#include "engine/render/TextureStore.h"
#include "engine/render/VideoPass.h"

namespace engine {

class Light;
class Material;
class ReflectionProbe;
struct FrameData;
struct ViewData;

// What a picture shows and where it goes.
struct PictureOrder {
  EyeView eyes[2];
  int eyeCount = 1;
  Int2 size{1};  // of each eye's picture
  bool isOrthographic = false;
  float halfHeight = 1;  // of an orthographic view
  float nearDistance = 0.05f, farDistance = 1000;
  uint32_t layers = UINT32_MAX;
  CameraBackground background = CameraBackground::Sky;
  Color color;
  bool isFrame = false;  // stays readable until the next frame
};

// Draws pictures of the render scene.
class Painter {
 public:
  Painter(gpu::Device& device, RenderScene& scene);
  ~Painter();

  bool IsSound(std::string& fault);  // compiles what every picture needs
  void TakeNews(size_t textureBudget, size_t meshBudget);
  // Draws each eye's picture, one order over the other, and calls `finish` when it is complete. All orders
  // have the same size and eyes.
  void Paint(std::span<const PictureOrder> orders, const QualitySettings& quality,
             const std::function<void(int eye)>& finish);

  // Of the picture finished last:
  void CopyTo(gpu::Handle framebuffer, Int2 corner, Int2 size, bool isLinear = false);
  Image Read();
  gpu::Handle RawFramebuffer() const { return last_->rawFramebuffer; }

  Image Read(gpu::Handle framebuffer, Int2 size);

  // Of the last frame, the left eye's:
  void ShowLastFrame(Int2 windowSize);
  Image ReadLastFrame();

  GeometryStore& Geometry() { return geometry_; }
  TextureStore& Textures() { return textures_; }
  ProgramStore& Programs() { return programs_; }
  VideoPass& Videos() { return videos_; }

 private:
  // The textures that a picture is drawn into. Kept for further pictures of the same size and samples.
  struct RenderTargets {
    Int2 size{0};
    int samples = 0;
    bool isFrame = false;
    gpu::Handle color = 0, depth = 0, drawn = 0;          // with several samples a pixel
    gpu::Handle finished = 0, finishedFramebuffer = 0;    // with one
    gpu::Handle raw = 0, rawFramebuffer = 0;              // its bytes
    gpu::Handle depthCopy = 0, depthCopyFramebuffer = 0;  // only where it was needed
    gpu::Handle occlusion = 0, occlusionFramebuffer = 0;  // likewise; of half the size
    uint64_t lastUse = 0;
  };
  // What the environment map of the sky was painted from.
  struct SkyState {
    uint64_t picture = 0;
    Color color;
    float exposure = 0, rotation = 0;
    friend bool operator==(const SkyState&, const SkyState&) = default;
  };
  // What an order draws.
  struct Layer {
    DrawPlan plan;
    CanvasPlan canvases;
  };

  RenderTargets& TargetsFor(Int2 size, int samples, bool isFrame);
  void Delete(RenderTargets& targets);
  void Copy(const RenderTargets& targets, Vec4 part, gpu::Handle framebuffer, Int2 corner, Int2 size,
            bool isLinear = false);
  void Prepare(Layer& layer, const PictureOrder& order, const QualitySettings& quality);
  gpu::Stream DescribeFrame(std::span<const PictureOrder> orders, const QualitySettings& quality);
  void DrawShadows(const Pose& eye, uint32_t layers, const Light& sun, const QualitySettings& quality,
                   FrameData& frame);
  void CopyDepth(RenderTargets& targets);
  void DrawOcclusion(RenderTargets& targets);
  void DrawEye(const Layer& layer, const PictureOrder& order, int eye, RenderTargets& targets,
               const QualitySettings& quality);
  void DrawRuns(const DrawPlan& plan, std::span<const DrawPlan::Run> runs);
  void DrawSky();
  void BindScene(const DrawPlan& plan);
  void BindView(const Mat4& viewProjection, const PictureOrder& order, int eye);
  void BindView(const ViewData& view);
  gpu::Handle Environment();
  gpu::Handle PaintStudio();
  void MirrorSky();
  void UpdateProbe();
  void Capture(const ReflectionProbe& probe);

  gpu::Device& device_;
  RenderScene& scene_;
  ProgramStore programs_;
  GeometryStore geometry_;
  TextureStore textures_;
  RecordTable objects_;
  RecordTable materials_;
  CanvasPass canvases_;
  VideoPass videos_;
  std::vector<std::unique_ptr<Layer>> layers_;
  DrawPlan shadowPlan_;
  gpu::Handle studio_ = 0;
  gpu::Handle mirroredSky_ = 0;  // the environment where the sky is a picture
  SkyState mirroredState_;
  gpu::Handle probeMap_ = 0;  // the environment where the scene has a probe
  int probeSize_ = 0;
  bool isCapturing_ = false;
  gpu::Handle shadowMap_ = 0;
  gpu::Handle shadowFramebuffers_[2] = {};
  int shadowMapSize_ = 0;
  std::vector<std::unique_ptr<RenderTargets>> renderTargets_;
  RenderTargets* last_ = nullptr;
  RenderTargets* lastFrame_ = nullptr;
  uint64_t pictureCount_ = 0;
};

}  // namespace engine
