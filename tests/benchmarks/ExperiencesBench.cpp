// Snapshots and animations on the plant of 20,000 parts, and a large panorama; drawn for two eyes.
#include "engine/core/Tasks.h"
#include "engine/data/File.h"
#include "engine/data/Zip.h"
#include "engine/render/Material.h"
#include "engine/render/Surroundings.h"
#include "experiences/animation/AnimationManager.h"
#include "experiences/panoramas/PanoramicManager.h"
#include "experiences/snapshots/SnapshotSequenceViewModel.h"
#include "MeasuredProgram.h"
#include "model/tree/AssemblyManager.h"
#include "scenes/waypoints/WaypointsManager.h"
#include "shell/Managers.h"
#include "viewer/VRStart.h"
#include "web/cache/FileCacheManager.h"
#include "web/records/PanoramicRecords.h"

namespace {

using namespace brindlow;
using engine::SceneObject;
using engine::Vec3;

// The program as each benchmark here needs it: signed in, in the viewer and idle, so that the
// start doesn't count in the figures.
class ExperienceViewer : public bench::MeasuredProgram {
 public:
  ExperienceViewer() : MeasuredProgram(Eyes::Two) {
    SignIn();
    Play("click \"Work on your own\"\nwait for Viewer 30\nwait until idle\nwait 2");
  }

  // Opens a sample, with the plant in place of its model, and stands in the middle of that.
  void OpenAsPlant(const std::string& sample, bool withItsExperience) {
    const auto cache = Managers::Get<FileCacheManager>();
    cache->DownloadModels(false);
    const CADFiles files = cache->RequestModels().value();
    // The sample must be in the list, as the result is used without a check.
    const auto file = *std::ranges::find(files, sample, [](const auto& one) { return one->Name; });
    // The plant is written over the sample's file in the cache before the model is loaded, so the
    // viewer opens it under the sample's id.
    std::filesystem::copy_file(SAMPLES_FOLDER "/plant.bin",
                               *cache->RequestCADModel(file->Id, file->ModifiedDate, nullptr),
                               std::filesystem::copy_options::overwrite_existing);
    // Do runs a frame, so that loading has begun before the wait below asks about it. Asking for
    // the experience needs a sample that has at least one.
    Do([=] { VRStart::Instance->LoadModel(file, withItsExperience ? file->Experiences.front() : nullptr); });
    Driver().WaitFor(
        "the model", [] { return !VRStart::Instance->IsLoading(); }, 300);
    Play("include place-model");
    const Vec3 middle = engine::World::Get().FindObject("ModelHolder")->Position();
    // In the middle of the plant, on the floor, with parts on all sides.
    Driver().StandAt({middle.x, 0, middle.z});
    Play("wait 1\nwait until idle");
  }

  void Do(std::function<void()> action) {  // within a frame
    engine::OnMainThread(std::move(action));
    Driver().RunFrames(1);
  }
};

// Groups are left out, so each entry is a single part.
std::vector<MeshTree*> Leaves() {
  std::vector<MeshTree*> parts = AssemblyManager::Instance().ListInstances();
  std::erase_if(parts, [](const MeshTree* part) { return part->HasChildren(); });
  return parts;
}

// Every fourth part rises by a centimetre a frame.
AnimationDefinition Rising(int frames) {
  AnimationDefinition definition;
  definition.FramesetCount = 1;
  definition.FramesetType = "absolute";
  AnimationFrameset& frameset = definition.AnimationFrameset.emplace_back();
  frameset.FrameCount = frames;
  const std::vector<MeshTree*> parts = Leaves();
  for (size_t i = 0; i < parts.size(); i += 4) {
    AnimatedNode& node = frameset.AnimationNodes.emplace_back();
    node.NodeName = parts[i]->Mesh()->Name();
    // From metres to millimetres in the space of the root, which the scale of 0.001 given to
    // ShowAnimationView turns back. Frame 0 is where the part already stands, and frame 47 is 470
    // mm higher.
    const Vec3 at = AssemblyManager::Instance().Root()->ToLocal(parts[i]->Mesh()->Position()) * 1000.0f;
    for (int frame = 0; frame < frames; ++frame)
      node.AnimationFrames.push_back({frame, fmt::format("1 0 0 0 1 0 0 0 1 {} {} {}", at.x, at.y + 10 * frame, at.z)});
  }
  // Comes last, when all frames are in place.
  definition.Decode();
  return definition;
}

// The first stage paints and moves every part, the second shows none, the third makes all transparent.
std::shared_ptr<SnapshotData> StagesOfAllParts() {
  auto data = std::make_shared<SnapshotData>();
  data->snapshots.resize(3);
  for (const MeshTree* part : Leaves()) {
    const std::string name = "Prefix--" + part->InstanceName();
    data->snapshots[0].instances.push_back(
        {.name = name, .material = "Red", .d = 1, .Ks = "1 1 1", .Kd = "1 0 0", .translation = "0,100,0"});
    // In the third stage a part is in both lists, without colour or shift. As the second stage
    // stays empty, the sequence goes from all parts to none and back to all.
    data->snapshots[2].instances.push_back({.name = name});
    data->snapshots[2].transparentInstances.push_back({.name = name});
  }
  return data;
}

}  // namespace

FIGURES(AnimationFrames, {"animation.frame", "ms", 8}) {
  ExperienceViewer viewer;
  // Without the sample's own experience, as the animation is made here.
  viewer.OpenAsPlant("Gear drive in motion", false);
  AnimationViewModel& player = AnimationManager::Instance->Controller(AnimationViewModel::kMainModel)->AnimationVM();
  player.ShowAnimationView({Rising(48)}, *AssemblyManager::Instance().Root(), 0.001f);
  viewer.Play("wait 1\nwait until idle");
  bench::Report("animation.frame", viewer.LongestFrame([&] {
    // Play is called within a frame, so the player is running when the wait for its end begins.
    // The half second after that also catches the work of stopping.
    viewer.Do([&] { player.Play(); });
    viewer.Driver().WaitFor("the end", [&] { return !player.IsPlaying(); });
    viewer.Driver().Wait(0.5f);
  }));
}

FIGURES(SnapshotStages, {"snapshot.stage", "ms", 14}) {
  ExperienceViewer viewer;
  viewer.OpenAsPlant("Gear drive GU 250", true);
  // Found in the world and used without a check, so the sample is opened with its experience
  // first.
  auto& player = *engine::World::Get().Find<SnapshotSequenceViewModel>();
  const auto settle = [&] {
    viewer.Driver().WaitFor(
        "the stage", [&] { return !player.IsChanging(); }, 60);
    viewer.Driver().Wait(0.5f);
  };
  // The first showing is finished before measuring starts, so that only changes between stages
  // count.
  player.ShowView({}, StagesOfAllParts());
  settle();
  bench::Report("snapshot.stage", viewer.LongestFrame([&] {
    // Each change settles before the next one starts, so none is cut short and its last frames are
    // measured too.
    for (const int stage : {1, 2, 3, 0}) {
      viewer.Do([&] { player.HandleActionShowStage(stage); });
      settle();
    }
  }));
}

FIGURES(PanoramaChange, {"panorama.change", "ms", 14}) {
  ExperienceViewer viewer;
  engine::ZipWriter zip;
  // A single colour compresses to a small file, but at four bytes a pixel the picture takes 128
  // MiB once decoded. Both points use it.
  zip.Add("large.jpg", engine::Image(8192, 4096, {90, 120, 160, 255}).EncodeJpeg());
  zip.Add("points.csv", "Header\n1,First,0,0,0,0,0,0,large.jpg\n2,Second,3,0,0,0,0,0,large.jpg\n");
  const engine::Bytes package = zip.Finish();
  PanoramicFile panorama;
  panorama.Name = "Large";
  panorama.FileSize = std::ssize(package);
  // The package goes straight into the cache, under the name that the record has.
  engine::WriteFile(*Managers::Get<FileCacheManager>()->FileInCache("Large.exp"), engine::AsText(package));
  const auto arriveAt = [&](const std::string& name) {
    // The sky bears the name of its point, and there may be none before the first has loaded.
    const auto isShown = [&] {
      const auto& sky = engine::Surroundings::Active().sky;
      return sky && sky->Name() == name;
    };
    viewer.Driver().WaitFor(name, isShown, 60);
    viewer.Driver().Wait(3);  // the picture goes to the graphics card in pieces
  };
  // Arriving at the first point is not measured, only the change to the second.
  viewer.Do([&] { VRStart::Instance->LoadModel(CADFileFromPanoramic(panorama), nullptr); });
  arriveAt("First");
  bench::Report("panorama.change", viewer.LongestFrame([&] {
    // Index 1 is the second row of points.csv, so both points must have been loaded by now.
    viewer.Do([] { PanoramicManager::Instance->DisplayWaypoint(*WaypointsManager::Instance->ShownWaypoints()[1]); });
    arriveAt("Second");
  }));
}
