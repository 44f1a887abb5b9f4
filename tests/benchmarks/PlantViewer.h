#pragma once

#include "engine/core/Tasks.h"
#include "MeasuredProgram.h"
#include "ModelWriter.h"
#include "shell/Managers.h"
#include "viewer/VRStart.h"
#include "web/cache/FileCacheManager.h"

namespace bench {

using namespace brindlow;
using engine::Vec3;

// The whole application with the plant of 20,000 parts, drawn for two eyes.
class PlantViewer : public MeasuredProgram {
 public:
  PlantViewer() : MeasuredProgram(Eyes::Two) {
    SignIn();
    Play("click \"Work on your own\"\nwait for Viewer 30\nwait until idle\nwait 2");
    Cache()->DownloadModels(false);
    const CADFiles files = Cache()->RequestModels().value_or(CADFiles());
    for (const auto& file : files)
      if (file->Name == "Process plant") plant_ = file;
    if (!plant_) throw std::runtime_error("the platform has no plant");
  }

  // The cache then gives this model for the plant.
  void Substitute(const samples::ModelDescription& model) {
    samples::SaveFile(*Cache()->RequestCADModel(plant_->Id, plant_->ModifiedDate, nullptr), samples::WriteModel(model));
  }

  // From the choice until the person stands in the middle of the model.
  void Open() {
    engine::OnMainThread([plant = plant_] { VRStart::Instance->LoadModel(plant, nullptr); });
    Driver().RunFrames(1);
    Driver().WaitFor(
        "the model", [] { return !VRStart::Instance->IsLoading(); }, 300);
    Play("include place-model");
    const Vec3 middle = engine::World::Get().FindObject("ModelHolder")->Position();
    Driver().StandAt({middle.x, 0, middle.z});
    Play("wait 1\nwait until idle");
  }

  void Leave() {
    engine::OnMainThread([] { VRStart::Instance->ShowModelSelection(); });
    Play("wait 1\nwait until idle");
  }

  void SummonMenu() { Play("include call-menu\nwait 1"); }

  // The mean, with the menu open and both rays sweeping over the model.
  double SteadyFrame() {
    SummonMenu();
    const auto sweep = [this] {
      const Vec3 eye = engine::Camera::Main()->Owner().Position();
      for (int i = 0; i < 20; ++i) {
        const float angle = static_cast<float>(i) * 0.5f;
        Driver().PointAt(eye + Vec3(4 * std::sin(angle), std::cos(3 * angle), 5), engine::Hand::Right);
        Driver().PointAt(eye + Vec3(-4 * std::cos(angle), std::sin(2 * angle), 5), engine::Hand::Left);
      }
    };
    sweep();  // the parts under the rays get their search trees
    LongestFrame(sweep);
    return Driver().Meter().Mean();
  }

 private:
  std::shared_ptr<FileCacheManager> Cache() const { return Managers::Get<FileCacheManager>(); }
  std::shared_ptr<CADFile> plant_;
};

}  // namespace bench
