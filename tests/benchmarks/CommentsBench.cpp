/*
 * Measures what 500 comment labels cost: the longest frame while they are listed and built, then
 * the mean frame while the viewer moves among them. The comments are stored after the model is
 * presented, since each is tied to one of its parts, and the list is then refreshed to fetch them.
 */
#include "../support/CommentedSession.h"
#include "MeasuredProgram.h"
#include "model/tree/AssemblyManager.h"
#include "model/tree/MeshNodeViewModel.h"

using namespace brindlow;

// Half attached comments, half notes, on all parts of a model and all in view.
FIGURES(Comments, {"comments.list", "ms", 11}, {"comments.frame", "ms", 3}) {
  constexpr size_t kCount = 500;
  bench::MeasuredProgram program;
  program.SignIn();
  program.Play(kPresentGearDrive);
  const auto parts = AssemblyManager::Instance().ListComponents();
  // The parts are used in turn, again from the first when there are fewer than 500. The offsets
  // form a grid of 25 columns and 20 rows, from -2.5 to 2.3 across and 0 to 1.9 up, so that the
  // labels don't cover each other.
  for (size_t i = 0; i < kCount; ++i)
    StoreComment({.componentInstance = parts[i % parts.size()]->InstanceName() + "Mesh:",
                  .type = "TextFile",
                  .text = fmt::format("Finding {}: check the fit of this part", i),
                  .modelPosition = "0,0,0",
                  .displayOffset = fmt::format("{},{},2", (i % 25) * 0.2 - 2.5, (i / 25) * 0.1),
                  .PlacementType = i % 2 ? "StickyNote" : "AttachedToPart"});

  program.Platform().SetSwitch("delay", "1000");
  engine::Driver& driver = program.Driver();
  bench::Report("comments.list", program.LongestFrame([&] {
    program.Play("click \"ListingPage > Refresh\"\nlook at 0 1.2 3");
    driver.WaitFor(
        "the labels", [] { return CommentsManager::Instance->IsPlaybackReady(); }, 120);
    // A few frames more, so that the first ones with all labels are measured too.
    driver.RunFrames(5);
  }));
  // Fewer labels would make the next figure look better than it is.
  if (CommentsManager::Instance->PlacedComments().size() != kCount) driver.Fail("labels are missing");

  // A head is never still, so every label turns in every frame.
  program.LongestFrame([&] {
    for (int frame = 0; frame < 200; ++frame) driver.StandAt({0.001f * frame, 0, 0});
  });
  // The mean, as this is a steady cost of each frame and not a single hitch.
  bench::Report("comments.frame", driver.Meter().Mean());
}
