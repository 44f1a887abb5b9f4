#pragma once

#include <cstdlib>
#include <functional>

#include "../support/WholeProgram.h"
#include "Bench.h"
#include "DroppedDrawing.h"
#include "engine/core/Log.h"
#include "engine/core/World.h"
#include "engine/render/Camera.h"
#include "engine/render/Renderer.h"

namespace bench {

// The whole application, driven as in a tour, at a headset's 90 frames a second. Each frame is submitted to a
// graphics driver that drops it.
class MeasuredProgram : public WholeProgram {
 public:
  enum class Eyes { One, Two };  // a window, or a headset

  explicit MeasuredProgram(Eyes eyes = Eyes::One) : WholeProgram(Prepare(eyes)) {
    Driver().SetLockstep(false);
    if (eyes == Eyes::Two) engine::World::Get().AddStep(engine::Phase::Render, &stereo_, DrawStereo);
  }

  // Milliseconds of the main thread: see engine::FrameMeter. Only frames count, so call the application through its
  // controls, or from engine::OnMainThread, and let the action wait for its result.
  double LongestFrame(const std::function<void()>& action) {
    Driver().Meter().Reset();
    action();
    Driver().CheckLog();
    if (std::getenv("BENCH_PHASES")) fmt::print(stderr, "{}", Driver().Meter().Describe());
    return Driver().Meter().Longest();
  }
  double LongestFrame(const std::string& scriptLines) {
    return LongestFrame([&] { Play(scriptLines); });
  }

 private:
  static engine::ApplicationOptions Prepare(Eyes eyes) {
    DropDrawing();
    engine::Log::SetConsole(false);
    return {.pictures = BINARY_FOLDER "/pictures/benchmarks", .fixedStep = 1.0 / 90, .drawsUnseen = eyes == Eyes::One};
  }

  static void DrawStereo() {
    const engine::Camera* camera = engine::Camera::Main();
    if (!camera) return;
    const engine::SceneObject& head = camera->Owner();
    const engine::EyeView eyes[] = {{.pose = {head.ToWorld({-0.032f, 0, 0}), head.Rotation()}},
                                    {.pose = {head.ToWorld({0.032f, 0, 0}), head.Rotation()}}};
    const engine::PictureTarget targets[] = {{.size = {2000, 2000}}, {.size = {2000, 2000}}};
    engine::Renderer::Get()->DrawFrame(eyes, targets);
  }

  engine::Object stereo_;
};

}  // namespace bench
