// A guide of 500 steps and 1,000 objects over the plant of 20,000 parts, in the whole application.
#include "../support/SampleLayout.h"
#include "engine/core/Tasks.h"
#include "guides/author/groups/GroupMultiSelectHandler.h"
#include "guides/author/groups/NodeGroupManager.h"
#include "guides/author/info/AuthorMenuInfoPanel.h"
#include "guides/model/GuideDataManager.h"
#include "guides/model/GuidesManager.h"
#include "guides/model/package/SaveGuide.h"
#include "guides/model/ProgressTracker.h"
#include "guides/model/StepTracker.h"
#include "guides/objects/AssemblyNodeGroup.h"
#include "guides/objects/GuideAssembly.h"
#include "guides/objects/GuideModelsManager.h"
#include "guides/objects/GuidesComponent.h"
#include "guides/objects/labels/ShapeLabel.h"
#include "guides/ui/GuidesUI.h"
#include "guides/ui/QuitGuidePanel.h"
#include "layoutmodel/package/SaveLayout.h"
#include "MeasuredProgram.h"
#include "model/tree/CADAssembly.h"

namespace {

using namespace brindlow;
using engine::Guid;
using engine::Vec3;

// These make 20 x 25 = 500 steps. Each object carries one position per step, so the guide holds
// 1,000 x 500 = 500,000 positions, which is where most of its size comes from.
constexpr int kTasks = 20, kStepsInTask = 25;
// 800 components and 200 shapes give the 1,000 objects. The check at the end of the Guide
// benchmark counts against these same constants, so change them here and not in the loops.
constexpr int kComponents = 800, kWithGhosts = 20, kLabelledShapes = 200;

// Shown on every step, and a little further to the right on each.
std::vector<GuideXML::Position> Positions(const GuideXML& guide, Vec3 place, bool hasGhost) {
  // One entry per step, found by its StepID, so the guide must already have all its tasks and
  // steps when this is called.
  std::vector<GuideXML::Position> positions;
  for (const GuideXML::Task& task : guide.Tasks) {
    for (const GuideXML::Step& step : task.Steps) {
      // The shift runs on across tasks, so the last of the 500 steps lies 0.5 to the right of the
      // start. The caller's value is untouched, because place is a copy, and the next object
      // starts afresh.
      place.x += 0.001f;
      positions.push_back({step.StepID, {place}, {}, {Vec3(1)}, {true}, {false}, {false}});
      // The ghost stands 1.5 above the object's own place on the same step, so it moves along with
      // it from step to step.
      if (hasGhost) positions.back().GhostPositions.push_back({.Pos = {place + Vec3(0, 1.5f, 0)}});
    }
  }
  return positions;
}

// The tasks come first, because Positions walks them for each component and shape; with no tasks
// yet, the objects would get empty position lists.
GuideXML LargeGuide() {
  GuideXML guide{.Name = "Opening the gear unit", .ProtectGuide = {false}};
  guide.Version.emplace().VersionNumber = "9.0.0";
  for (int i = 0; i < kTasks; ++i) {
    guide.Tasks.push_back({fmt::format("Task number {}", i), Guid::New()});
    // The reference holds only until the next push_back into Tasks, so each turn of the loop takes
    // its own.
    GuideXML::Task& task = guide.Tasks.back();
    for (int j = 0; j < kStepsInTask; ++j)
      task.Steps.push_back(
          {fmt::format("Push each trolley onto its ghost, for time {}.", j), {}, task.TaskID, Guid::New()});
  }
  guide.Models.push_back({sample_layout::ModelId("1b"), "Tool trolley"});
  // Rows of 20: x runs from -10 to 9 and z from 4 to 43. Number 45, for example, stands at x = 45
  // % 20 - 10 = -5 and z = 4 + 45 / 20 = 6. The first row is the one with ghosts.
  for (int i = 0; i < kComponents; ++i)
    guide.Models[0].Components.push_back(
        {.Name = fmt::format("Trolley {}", i),
         .ComponentPositions = Positions(guide, Vec3(i % 20 - 10, 0.5f, 4 + i / 20), i < kWithGhosts)});
  // It comes after the loop above, which fills Models[0], and has no components, so it adds
  // nothing to the number of objects.
  guide.Models.push_back({sample_layout::ModelId("04"), "Process plant"});  // for an author to place
  guide.Shapes.push_back({"Warning", "Symbol"});
  // A wall of labels at z = 8, 20 in a row. The division is one of integers, so the height rises
  // by 0.4 per row, from 1 to 4.6 in the tenth.
  for (int i = 0; i < kLabelledShapes; ++i)
    guide.Shapes[0].Instances.push_back(
        {.AnimationType = "None",
         .BlendState = "0",
         .Label = fmt::format("Mind point {}", i),
         .ShapePositions = Positions(guide, Vec3(i % 20 - 10, 1 + i / 20 * 0.4f, 8), false)});
  return guide;
}

// In place of the sample guide, its layout and the hall below that.
void ReplaceSample() {
  FileCacheManager& cache = *Managers::Get<FileCacheManager>();
  const auto plant = cache.RequestCADModel(sample_layout::ModelId("04"), {}, nullptr);
  // The hall's id now leads to the plant's file. copy_file throws if the target exists, so this
  // must run before anything has put the hall into the cache.
  std::filesystem::copy_file(plant.value(), *cache.FileInCache(sample_layout::kHall.ToText()));
  sample_layout::Replace(SaveLayout::SaveToZipBytes(Layout(), false, std::nullopt, nullptr));
  const GuideXML guide = LargeGuide();
  const auto storedAs = WebClientManager::Instance()
                            ->ExportGuideAsync("b21d1005-0000-4000-8000-000000000002", SaveGuide::SaveToZipBytes(guide),
                                               *guide.Name, true, "", sample_layout::kId.ToText())
                            .Result();
  // The benchmarks look for the guide's tile by its name, so a guide stored under another name
  // would only show up later, as a click that finds nothing.
  if (storedAs != guide.Name) throw std::runtime_error("the platform refused the guide");
}

}  // namespace

// The first two figures are the longest single frame of a stretch of work, the third is a mean
// over calm frames. They share one running program, so each part starts from the state that the
// one before left.
FIGURES(Guide, {"guide.open", "ms", 14}, {"guide.step", "ms", 11}, {"guide.frame", "ms", 3}) {
  bench::MeasuredProgram program(bench::MeasuredProgram::Eyes::Two);
  program.SignIn();
  ReplaceSample();
  program.Play("click \"Work on your own\"\ninclude find-guide \"Opening the gear unit\"");

  // The wait keeps frames running after the action, so that the work it sets off in later frames
  // still falls inside the measured stretch.
  const auto inOneFrame = [&](std::function<void()> action) {
    engine::OnMainThread(std::move(action));
    program.Play("wait 0.6");
  };
  bench::Report("guide.open", program.LongestFrame([&] {
    program.Play("click \"Tiles/Opening the gear unit\"");
    // Instance is asked first, since there may be no manager yet while the guide's scene is still
    // opening.
    const auto isLoaded = [] { return GuidesManager::Instance && GuidesManager::Instance->IsGuideLoaded(); };
    program.Driver().WaitFor("the guide", isLoaded, 600);
    program.Play("include start-guide 1\nwait 1\nwait until idle");
  }));

  // Taken only now, after the guide has opened and started.
  StepTracker& steps = *StepTracker::Instance;
  bench::Report("guide.step", program.LongestFrame([&] {
    inOneFrame([&] { steps.SkipFailedStep(); });
    inOneFrame([&] { steps.PreviousStep(); });
    // The jump goes to the last step, so the checks below look at the far end of the guide.
    inOneFrame([&] { steps.GoToStep(steps.FinalStepID()); });
  }));
  // A guide that loaded only in part would be quicker to step through, so wrong numbers stop the
  // benchmark: 1,000 objects, 20 ghosts on this step and 200 labels.
  if (GuidesManager::Instance->DataManager().AllObjects().size() != kComponents + kLabelledShapes ||
      GuidesManager::Instance->ProgressTracker().GhostsThisStep().size() != kWithGhosts ||
      engine::World::Get().FindAll<ShapeLabel>().size() != kLabelledShapes)
    throw std::runtime_error("objects, ghosts or labels are missing");

  // Lets the work left over from the jump die down, so that it does not count in the mean.
  program.Play("wait 2\nwait until idle");
  // The longest frame is dropped here. The run is made for the meter, whose mean is reported next.
  program.LongestFrame("glide 1\nlook at 3 1.6 8\nlook at -3 1.6 8");
  bench::Report("guide.frame", program.Driver().Meter().Mean());
}

// Edits the same guide as an author: deletes an object, groups 500 parts of a placed plant and
// saves. Saving comes last, so it writes the guide with these edits in it.
FIGURES(Author, {"author.edit", "ms", 14}, {"author.save", "ms", 14}) {
  constexpr size_t kMembers = 500;
  bench::MeasuredProgram program(bench::MeasuredProgram::Eyes::Two);
  const auto waitFor = [&](const char* what, std::function<bool()> holds) {
    program.Driver().WaitFor(what, holds, 600);
  };
  program.SignIn();
  ReplaceSample();
  program.Play("click \"Work on your own\"\ninclude find-guide \"Opening the gear unit\"");
  program.Play("click \"Tiles/Opening the gear unit\"");
  waitFor("the guide", [] { return GuidesManager::Instance && GuidesManager::Instance->IsGuideLoaded(); });
  program.Play(R"(include start-authoring
                  click ShowMedia
                  switch on AsAssembly
                  click "Thumbnails > Process plant")");
  // Both are needed: the assembly object must exist, and its model must have loaded, before the
  // nodes are read below.
  waitFor("the plant",
          [] { return engine::World::Get().Find<GuideAssembly>() && GuideModelsManager::Instance->ModelLoaded(); });
  program.Play("click ShowInfo\nwait 2\nwait until idle");

  GuideDataManager& guide = GuidesManager::Instance->DataManager();
  AuthorMenuInfoPanel& info = *AuthorMenuInfoPanel::Instance;
  GuideAssembly& plant = *engine::World::Get().Find<GuideAssembly>();
  // The first 500 nodes that have a mesh and at most one child. Nodes with more children are
  // passed over.
  std::vector<CADNode*> parts;
  for (CADNode* node : plant.CADAssembly()->Nodes())
    if (node->MeshNode() && node->Children().size() <= 1 && parts.size() < kMembers) parts.push_back(node);

  // Pointing at each part in turn is left out: they are picked one a frame.
  bench::Report("author.edit", program.LongestFrame([&] {
    // The clicks that follow act on the object that the panel shows, so this has to run before
    // them.
    engine::OnMainThread([&] { info.ShowInfoForGuidesObject(*guide.ComponentObjects().front(), true); });
    program.Play("click \"CopyPose > Later steps\"\nclick DeleteObject\nclick \"DeleteConfirmation > Confirm\"");
    // The panel now shows the first part, and the new group starts from it.
    engine::OnMainThread([&] { info.ShowInfoForNode(plant, *parts.front()->Transform()); });
    program.Play("click GroupsTab\nclick NewGroup\nfill NewName Pipework\nkey Enter");
    // Starts at 1, because parts[0] is already in the group through the panel. The 499 added here
    // make up the 500 that the check expects.
    for (size_t i = 1; i < parts.size(); ++i) {
      // The index is captured by value, so that the action keeps its own part whenever it runs.
      engine::OnMainThread(
          [&, i] { NodeGroupManager::Instance->ActiveMultiSelectHandler()->AddNode(*parts[i], false); });
      // Lets frames run between two parts; otherwise all the additions could pile up in one frame
      // and spoil the longest-frame figure.
      program.Play("wait 0.01");
    }
    program.Play(
        "click CreateGroup/Row/Create\nwait for Listing 120\nclick \"GroupList > Pipework\"\nwait 1\nwait until idle");
  }));
  // 800 - 1 = 799 components must be left. This shows that the clicks really deleted and grouped,
  // and did not merely run quickly.
  if (guide.ComponentObjects().size() != kComponents - 1 || plant.Groups().at(0)->NodesInGroup().size() != kMembers)
    throw std::runtime_error("the object is still there, or the group lacks members");

  // The wait for the message is part of the measured stretch, so frames are counted until the
  // program says that the guide is saved.
  bench::Report("author.save", program.LongestFrame([&] {
    engine::OnMainThread([] { GuidesUI::QuitPanel()->SaveClicked(); });
    program.Play("wait for \"Guide saved.\" 300");
  }));
}
