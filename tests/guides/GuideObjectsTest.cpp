// The objects of the sample guide "Opening the gear unit" in the running program, moved by code.
#include "engine/core/World.h"
#include "engine/math/Math.h"
#include "engine/physics/Collider.h"
#include "engine/physics/Physics.h"
#include "engine/render/Camera.h"
#include "experiences/animation/AnimationController.h"
#include "experiences/animation/AnimationViewModel.h"
#include "guides/author/commands/AssemblyMethods.h"
#include "guides/model/GuidesSettings.h"
#include "guides/model/package/GuideDataSaver.h"
#include "guides/model/ProgressTracker.h"
#include "guides/objects/AnimatedModel.h"
#include "guides/objects/AnimationSceneryManager.h"
#include "guides/objects/ArrowShape.h"
#include "guides/objects/AssemblyNodeGroup.h"
#include "guides/objects/GuideAssembly.h"
#include "guides/objects/GuideObjectEvents.h"
#include "guides/objects/GuidesComponent.h"
#include "guides/objects/GuidesGhost.h"
#include "guides/objects/HighlightedObjectOutlineEffectManager.h"
#include "guides/objects/LabelManager.h"
#include "guides/objects/ShapeMethods.h"
#include "guides/objects/ShapesManager.h"
#include "guides/objects/ToolActivator.h"
#include "model/outline/ActiveOutlineEffects.h"
#include "model/tree/AssemblyDictionary.h"
#include "SampleGuideTest.h"

namespace brindlow {
namespace {

using engine::Vec3;

// Counted from 1. The guide has 13 steps, so the refit step is the last and a loop up to it covers
// the whole guide.
constexpr int kTrolleyStep = 2, kSightGlassStep = 3, kPlugStep = 5, kBreatherStep = 6, kCoverStep = 10,
              kAnimationStep = 12, kRefitStep = 13;

// Moves the guide's objects by code instead of by hand and compares where they are, what is drawn
// and what the guide has stored. Start, GoTo, Named and DrawnMeshes come from the base class; most
// tests enter a step, change something, go away and come back, because much of an object's state
// is rebuilt from the stored data on each change of step. Release stands in for a hand that lets
// go of a part.
class GuideObjectsTest : public SampleGuideTest {
 protected:
  // Sends the two events of a real grab with the new pose set in between. The order matters: the
  // pose must be there when the release is announced, as that is when it is compared with the
  // ghosts. The wait lets a snap take effect.
  void Release(GhostParent& part, Vec3 position, engine::Quat rotation) {
    GuideObjectEvents::OnGhostParentGrabStateChanged(true, &part);
    part.Owner().SetPose(position, rotation);
    GuideObjectEvents::OnGhostParentGrabStateChanged(false, &part);
    program.Play("wait 0.1");
  }

  // One enabled renderer below the object is enough; an object without renderers counts as not
  // drawn.
  static bool IsDrawn(const GuidesObject& object) {
    return std::ranges::any_of(object.Owner().GetAllBelow<engine::MeshRenderer>(), &engine::Component::IsEnabled);
  }
};

TEST_F(GuideObjectsTest, EachStepLooksTheSameHoweverItIsReached) {
  Start(Mode::Operator);
  std::map<int, std::vector<Mesh>> forwards;
  // The comma runs GoTo first, so the snapshot shows the step just entered.
  for (int step = 1; step <= kRefitStep; ++step) GoTo(step), forwards[step] = DrawnMeshes();
  // Two steps that are known to differ must compare as different, or the equal results below would
  // mean nothing.
  EXPECT_FALSE(AreSame(forwards[1], forwards[kCoverStep]));
  // First straight back, then in jumps across the guide, so that each step is entered from
  // different neighbours.
  for (int step : {12, 11, 10, 9, 8, 7, 6, 5, 4, 3, 2, 1, 13, 2, 9, 5, 12, 7, 1, 10}) {
    GoTo(step);
    EXPECT_TRUE(AreSame(DrawnMeshes(), forwards[step])) << "step " << step;
    // The sight glass is selected on step 3 and its label lasts to the end of that task, so it is
    // there on steps 4 to 6 and on no other, whichever way the step is reached.
    const bool isAfterSelection = step > kSightGlassStep && step <= kBreatherStep;  // in the same task
    EXPECT_EQ(LabelManager::Instance->LabelAlreadyGenerated(Named("Oil sight glass").MeshNode()), isAfterSelection)
        << "step " << step;
  }
}

TEST_F(GuideObjectsTest, SampleFitsItsModel) {
  Start(Mode::Operator);
  for (GuideAssemblyNode* node : Guide().NodeObjects()) {
    // A coarse check that the nodes are near the place of the drive at all; the comparison with
    // the hall is the exact one.
    EXPECT_LT(glm::distance(node->Owner().Position(), Vec3(0, 0.7f, 1.6f)), 1) << node->Name();
  }
  // The hall holds an untouched copy of the same drive.
  const CADAssembly& hall = *AssemblyDictionary::Instance->GetAssembly(0);
  for (GuideAssemblyNode* node : Guide().NodeObjects()) {
    if (node->IsTopNode()) continue;
    // The twins are matched by their CAD names and compared in local coordinates, so it does not
    // matter where the two drives stand.
    const auto twin = std::ranges::find(hall.Nodes(), node->CADNode()->CADName(), &CADNode::CADName);
    ASSERT_NE(twin, hall.Nodes().end()) << node->Name();
    EXPECT_LT(glm::distance((*twin)->Transform()->LocalPosition(), node->CADPosition()), 0.001f) << node->Name();
    EXPECT_LT(engine::AngleBetween((*twin)->Transform()->LocalRotation(), node->CADRotation()), 0.5f) << node->Name();
  }
}

TEST_F(GuideObjectsTest, SnapsAlongAPathOfUnseenGhosts) {
  Start(Mode::Operator, GuideDifficulty::Level4);
  GoTo(kCoverStep);
  GuideAssemblyNode& cover = Named("Cover");
  ASSERT_EQ(cover.GhostsThisStep().size(), 2u);
  const Vec3 lifted = cover.TargetGhost()->Owner().Position();
  // Both poses are copied before anything moves, because a ghost disappears once its part has
  // reached it.
  const engine::Pose onBench{cover.LastGhost()->Owner().Position(), cover.LastGhost()->Owner().Rotation()};
  // On this level the ghosts are not drawn, yet they have to catch the part as visible ones do.
  EXPECT_FALSE(IsDrawn(*cover.TargetGhost()));

  // The last ghost's place does not count while the first is still open: the path has to be
  // followed in order.
  Release(cover, onBench.position, engine::kNoRotation);  // too far from the first
  // Right place, but turned by 31 degrees, which is just too much; the next release with 29
  // degrees is taken.
  Release(cover, lifted, engine::FromAngles({0, 31, 0}));
  ASSERT_EQ(cover.GhostsThisStep().size(), 2u);
  // The offset is 0.05 along each axis, about 0.087 in all. The part is close enough to snap and
  // then stands exactly at the ghost, not where it was let go.
  Release(cover, lifted + Vec3(0.05f), engine::FromAngles({0, 29, 0}));
  ASSERT_EQ(cover.GhostsThisStep().size(), 1u);
  EXPECT_LT(glm::distance(cover.Owner().Position(), lifted), 0.001f);
  // The first ghost is used up but the second is open, so the cover has not arrived yet.
  EXPECT_FALSE(cover.FinalPositionReached());
  program.Play("expect \"The cover is clear of the wheels*\"");

  Release(cover, onBench.position + Vec3(0.05f), onBench.rotation);
  EXPECT_TRUE(cover.FinalPositionReached());
  EXPECT_LT(glm::distance(cover.Owner().Position(), onBench.position), 0.001f);
}

TEST_F(GuideObjectsTest, AtADeskAPartThatCoversItsGhostMayBeSomewhatNearerOrFarther) {
  Start(Mode::Operator);
  GoTo(kPlugStep);
  GuideAssemblyNode& plug = Named("Drain plug");
  const size_t ghosts = plug.GhostsThisStep().size();
  const engine::Pose place{plug.TargetGhost()->Owner().Position(), plug.TargetGhost()->Owner().Rotation()};
  // Places the plug relative to its ghost as seen from the camera: behind moves it along the line
  // of sight, aside moves it horizontally across. It counts as taken when a ghost has gone, and
  // since the number was read at the start, a successful call has to be the last.
  const auto isTaken = [&](float behind, float aside) {
    const Vec3 sight = engine::Normalized(place.position - engine::Camera::Main()->Owner().Position());
    const Vec3 sideways = engine::Normalized(glm::cross(engine::kUp, sight));
    Release(plug, place.position + sight * behind + sideways * aside, place.rotation);
    return plug.GhostsThisStep().size() < ghosts;
  };
  // Without the desk mode the distance of 0.09 is too far in any direction, this one included.
  EXPECT_FALSE(isTaken(0.09f, 0));
  program.Play("desk on");
  // The same pose as before, so the plug has not moved between grab and release. A mere click must
  // not place it, even though the distance would do.
  EXPECT_FALSE(isTaken(0.09f, 0)) << "a click where it stands already";
  // The tolerance applies along the line of sight and not across it, where the plug would no
  // longer cover its ghost.
  EXPECT_FALSE(isTaken(0, 0.09f));
  EXPECT_FALSE(isTaken(0.3f, 0));
  // The same 0.09 that was refused as a click is accepted now, because the two calls before have
  // moved the plug elsewhere.
  EXPECT_TRUE(isTaken(0.09f, 0));
}

TEST_F(GuideObjectsTest, ToolsMoveTheirPartsUntilTheStepIsLeft) {
  Start(Mode::Operator, GuideDifficulty::Level2);
  GoTo(kBreatherStep);
  GuideAssemblyNode& breather = Named("Breather");
  const Vec3 home = breather.Owner().Position();
  // The tool belongs to the ghost it helps to reach, so the way to it leads through the part's
  // target ghost.
  ToolActivator& wrench = *breather.TargetGhost()->PairedActivator();
  EXPECT_TRUE(wrench.CanBeActivatedBy(GuidesTool::Combiwrench));
  EXPECT_FALSE(wrench.CanBeActivatedBy(GuidesTool::AdjustableWrench));
  EXPECT_FALSE(IsDrawn(wrench));
  // The activator is not drawn on this level, but its tagged collider must still be there for a
  // tool to touch.
  EXPECT_TRUE(std::ranges::any_of(engine::Physics::OverlapSphere(wrench.ActiveTransform()->Position(), 0.01f),
                                  [](auto* collider) { return collider->Owner().Tag() == ToolActivator::kTag; }));
  wrench.Activate(true);
  // Waits until the breather is on its way, so that the step is left in the middle of the
  // movement.
  WaitUntil([&] { return glm::distance(breather.Owner().Position(), home) > 0.01f; });
  GoTo(kPlugStep);
  // Time enough for a movement that was not stopped to carry the part away from home again.
  program.Play("wait 0.5");
  EXPECT_LT(glm::distance(breather.Owner().Position(), home), 0.001f);

  GoTo(kRefitStep);  // links its auto-movers
  GuideAssemblyNode& nameplate = Named("Nameplate");
  auto& covers = Named<AssemblyNodeGroup>("BearingCovers");
  // Activating the nameplate's tool also sets the linked bearing covers in motion, so both have to
  // arrive.
  nameplate.TargetGhost()->PairedActivator()->Activate(true);
  WaitUntil([&] { return nameplate.FinalPositionReached() && covers.FinalPositionReached(); });
  // The group arrives as a whole, but what counts is that each member ends at its own assembled
  // pose.
  for (const auto& member : covers.NodesInGroup())
    EXPECT_LT(glm::distance(member->Owner().Position(), member->AssembledPose().position), 0.001f);
  // One activation by code counts as two, since the covers' tool is credited through the link.
  EXPECT_EQ(GuidesManager::Instance->ProgressTracker().ToolActivatorsHitThisStep(), 2);
}

TEST_F(GuideObjectsTest, AnAuthorsEditsAreKeptWithTheirStep) {
  Start(Mode::Author);
  GoTo(kTrolleyStep);
  auto& trolley = Named<GuidesComponent>("Tool trolley");
  trolley.Owner().SetPosition({3, 1, 2});
  // A ghost with a tool type gets an activator of its own, which is looked up below after the step
  // has been left and entered again.
  trolley.CreateGhost(true)->SetType(GhostType::Pliers, true);
  auto& arrow =
      *static_cast<ArrowShape*>(ShapesManager::Instance->LoadNewShape(*ShapesManager::Instance->FindShape("Arrow")));
  // Read before the animation starts, as that moves the same transform.
  const Vec3 placed = arrow.ActiveTransform()->Position();
  ShapeMethods::CycleShapeAnimation(arrow);
  // Lets the arrow bob away from its place, so that leaving the step happens while its position is
  // not the one to be stored.
  program.Play("wait 0.5");

  GoTo(kPlugStep);
  EXPECT_FALSE(arrow.IsCurrentlyActive());
  GoTo(kTrolleyStep);
  EXPECT_LT(glm::distance(trolley.Owner().Position(), Vec3(3, 1, 2)), 0.001f);
  EXPECT_LT(glm::distance(arrow.ActiveTransform()->Position(), placed), 0.001f) << "its bobbing was stored";
  ASSERT_EQ(trolley.GhostsThisStep().size(), 2u);
  // The Ref does not keep its object alive but turns empty when it is destroyed, which is how the
  // test sees the tool go with its ghost.
  const engine::Ref<ToolActivator> pliers = trolley.LastGhost()->PairedActivator();
  ASSERT_TRUE(pliers);
  trolley.LastGhost()->Delete();
  GoTo(kTrolleyStep);
  EXPECT_FALSE(pliers);
  EXPECT_EQ(trolley.GhostsThisStep().size(), 1u);

  GoTo(kBreatherStep);
  const engine::Ref<ToolActivator> wrench = Named("Breather").LastGhost()->PairedActivator();
  // An assembled part has nowhere to go on this step, so its ghost and the wrench paired with it
  // are removed.
  Named("Breather").SetAssembledState(true, true);
  program.Play("wait 0.1");
  EXPECT_FALSE(wrench);
  EXPECT_FALSE(Named("Breather").HasGhost()) << "it would be lost with the step";

  auto& animated = Named<AnimatedModel>("Gear drive in motion");
  const auto* mesh = animated.Owner().GetBelow<engine::MeshRenderer>();
  // Kept before hidden objects are shown, because those are drawn with a different material. On
  // the animation's own step the model is no longer a hidden one and must have its own material
  // back.
  const auto own = mesh->SharedMaterial();
  GuidesSettings::Instance->ShowHiddenObjects(true, true);
  EXPECT_TRUE(IsDrawn(animated));
  EXPECT_NE(mesh->SharedMaterial(), own);
  GoTo(kAnimationStep);
  EXPECT_EQ(mesh->SharedMaterial(), own);
  EXPECT_TRUE(animated.AnimExperienceManager());
}

TEST_F(GuideObjectsTest, OnlyAnAssembledPartIsHiddenWithWhatCarriesIt) {
  Start(Mode::Author);
  const engine::Guid step = Guide().Steps().front();
  GuideAssemblyNode& glass = Named("Oil sight glass");
  GuideAssembly& assembly = *glass.ParentAssembly();
  // Hides what carries the sight glass on the first step. The glass itself is not hidden, so
  // whether it can be seen depends on whether it is part of the assembly.
  assembly.TopNode()->SetVisibilityStateOnStep(false, step);
  // Passes through both changes of state, and after each one leaves the step and returns, so that
  // the stored state gives the same picture as the live one.
  for (const bool isAssembled : {true, false, true}) {
    glass.SetAssembledState(isAssembled, true);
    EXPECT_EQ(IsDrawn(glass), !isAssembled);
    GoTo(2), GoTo(1);
    EXPECT_EQ(IsDrawn(glass), !isAssembled);
  }
  // A part that has to be selected must be visible, so the requirement outweighs the hidden
  // carrier, also after the step has been entered again.
  glass.SetSelectionRequirement(true, true);
  EXPECT_TRUE(IsDrawn(glass));
  GoTo(2), GoTo(1);
  EXPECT_TRUE(IsDrawn(glass));
  glass.SetSelectionRequirement(false, true);
  EXPECT_FALSE(IsDrawn(glass));
  // In a group the glass no longer follows its carrier by itself; the group's state decides. Once
  // the group is assembled the glass is hidden with the rest, and taken out of it the glass is
  // shown again.
  assembly.AddNodeToGroup(glass, "Glass");
  EXPECT_TRUE(IsDrawn(glass));
  assembly.FindGroup("Glass")->SetAssembledState(true, true);
  EXPECT_FALSE(IsDrawn(glass));
  assembly.RemoveNodeFromGroup(glass, "Glass");
  EXPECT_TRUE(IsDrawn(glass));
  // The carrier is shown again, so that the checks below depend on the glass's own visibility.
  assembly.TopNode()->SetVisibilityStateOnStep(true, step);

  glass.SetVisibilityStateOnStep(false, step);
  // Detaching the node around the hidden glass must draw that node without bringing the glass back
  // along with it.
  const GuideAssemblyNode& around = *assembly.DetachNode(*glass.CADNode()->Parent());
  EXPECT_TRUE(IsDrawn(around));
  EXPECT_FALSE(IsDrawn(glass));
  GoTo(2), GoTo(1);
  EXPECT_FALSE(IsDrawn(glass));
  // Reattached, the glass has no visibility of its own any more and is drawn with its
  // surroundings.
  glass.Reattach();
  EXPECT_TRUE(IsDrawn(glass));
}

TEST_F(GuideObjectsTest, AStepStoresAPoseOnceItsAuthorGivesOneEvenInTheSamePlace) {
  Start(Mode::Author);
  GuideAssembly& assembly = *Named("Breather").ParentAssembly();
  GuideAssemblyNode& part = *assembly.DetachNode(*assembly.CADAssembly()->GetNode("0,0,0,19"));
  // Writes the guide's steps as one character each: x where a position is stored for the part, -
  // where it is still zero and thus not given.
  const auto stepsWithPose = [&part] {
    std::string steps;
    for (const engine::Guid step : Guide().Steps()) steps += Guide().GetPosition(part, step) == Vec3(0) ? '-' : 'x';
    return steps;
  };
  for (int step = 2; step <= 4; ++step) GoTo(step);
  // Detaching has stored a pose on the first step. Walking through the next three must not add
  // any.
  EXPECT_EQ(stepsWithPose(), "x------------");
  // Still on step 4. The part stands at its CAD position already, so nothing moves, but the author
  // has given a pose and it must be stored.
  AssemblyMethods::RestoreToCADPosition(part);
  GoTo(11);
  part.CopyToFutureSteps();
  GoTo(2);
  // The x marks are step 1 from detaching, step 4 from restoring, and steps 11 to 13 from copying
  // onwards. Returning to step 2 adds none.
  EXPECT_EQ(stepsWithPose(), "x--x------xxx");
}

TEST_F(GuideObjectsTest, APartStandsWhereTheStepBeforeLeftItHoweverOneComes) {
  Start(Mode::Author);
  GuideAssembly& assembly = *Named("Breather").ParentAssembly();
  GuideAssemblyNode& part = *assembly.DetachNode(*assembly.CADAssembly()->GetNode("0,0,0,19"));
  const Vec3 home = part.Owner().Position(), lifted = home + Vec3(0, 0.3f, 0);
  // The step's name goes into the message, as this check is called on many steps.
  const auto expectAt = [&part](Vec3 place) {
    EXPECT_LT(glm::distance(part.Owner().Position(), place), 0.001f)
        << Guide().TaskAndStepText(StepTracker::Instance->CurrentStep());
  };
  for (int step = 2; step <= 4; ++step) GoTo(step);
  // On step 4 the part gets a ghost 0.3 above it. When authoring, the step after it therefore
  // begins with the part at that ghost.
  part.CreateGhost(true)->Owner().SetPosition(lifted);
  StepTracker::Instance->NextStep();
  expectAt(lifted);
  GoTo(6);
  // A pose given on step 6 must not reach back: step 5 still shows what step 4 has led to.
  part.Owner().SetPosition(home + Vec3(1, 0, 0));
  StepTracker::Instance->PreviousStep();
  expectAt(lifted);

  GuidesManager::Instance->SetCurrentMode(Mode::AuthorTest, false);
  GoTo(4);
  // Skipping leaves the ghost unreached, so the part goes on to step 5 from where it stood.
  StepTracker::Instance->SkipFailedStep();
  expectAt(home);
  StepTracker::Instance->PreviousStep();
  // This time the part is placed and the step's remaining tools are used, so step 4 counts as
  // done. Going back shows the part at home, as before it was moved, while coming to step 5 by a
  // jump or by NextStep finds it lifted.
  Release(part, lifted, part.Owner().Rotation());
  for (ToolActivator* cloth : GuidesManager::Instance->ProgressTracker().ToolActivatorsThisStep())
    cloth->Activate(true);
  StepTracker::Instance->PreviousStep();
  expectAt(home);
  GoTo(5);
  expectAt(lifted);
  StepTracker::Instance->PreviousStep();
  expectAt(home);
  StepTracker::Instance->NextStep();
  expectAt(lifted);

  GoTo(6);
  const Vec3 aside = home + Vec3(0, 0, 0.5f);
  // Here the trainee sets the part down somewhere else. The skipped step leaves it there, and the
  // next one begins with it in that place.
  Release(part, aside, part.Owner().Rotation());
  StepTracker::Instance->SkipFailedStep();
  expectAt(aside);
}

TEST_F(GuideObjectsTest, AToolRestsWhileItsPartIsAssembledAndGoesWithItsGhost) {
  Start(Mode::Author);
  // Enters the step first, since the ghosts and their tools are those of the current step. The Ref
  // then shows later whether the tool still exists.
  const auto toolOf = [this](const char* part, int step) {
    GoTo(step);
    return engine::Ref(Named(part).LastGhost()->PairedActivator());
  };
  // Declarations are initialised from left to right, so the test is on step 8 afterwards.
  const auto wrench = toolOf("Breather", kBreatherStep), screwdriver = toolOf("Nameplate", kPlugStep + 3);
  ASSERT_TRUE(wrench && screwdriver);
  GoTo(kPlugStep);
  Guide().CopyAssembledStateToFutureSteps(Named("Breather"), true);
  // Reattaching ends the nameplate as a node of its own, so its ghost on a later step goes, and
  // the screwdriver with it. The wrench must stay, as its part is merely assembled for now.
  Named("Nameplate").Reattach();
  program.Play("wait 0.1");
  EXPECT_FALSE(screwdriver);

  // The number of tools that the current step expects to be used; a resting tool must not be among
  // them, or the step could not be completed.
  const auto areAskedFor = [] { return GuidesManager::Instance->ProgressTracker().ToolActivatorsThisStep().size(); };
  GoTo(kBreatherStep);
  ASSERT_TRUE(wrench);
  EXPECT_FALSE(wrench->IsCurrentlyActive());
  EXPECT_EQ(areAskedFor(), 0u);
  // Leaves and returns with the part still assembled, to see that the ghost and its tool outlast
  // this too.
  GoTo(kPlugStep), GoTo(kBreatherStep);
  Named("Breather").SetAssembledState(false, true);
  EXPECT_TRUE(wrench->IsCurrentlyActive());
  EXPECT_EQ(areAskedFor(), 1u);
  // The same wrench wakes up again; no second one is made for the ghost.
  EXPECT_EQ(Named("Breather").LastGhost()->PairedActivator(), wrench.Get());

  GoTo(kPlugStep);
  Guide().CopyAssembledStateToFutureSteps(Named("Breather"), true);
  GoTo(kBreatherStep);
  GuideAssembly& drive = *Named("Breather").ParentAssembly();
  // In the group the breather still needs no tool. Taken out again it is a loose part, so its
  // ghost and wrench are asked for once more, although the step had it assembled.
  drive.AddNodeToGroup(Named("Breather"), "Lid");
  EXPECT_EQ(areAskedFor(), 0u);
  drive.RemoveNodeFromGroup(Named("Breather"), "Lid");
  EXPECT_EQ(areAskedFor(), 1u);
}

TEST_F(GuideObjectsTest, SceneryHiddenByAnAnimationIsBackOnTheNextStep) {
  Start(Mode::Author);
  GoTo(kPlugStep);
  const auto shown = DrawnMeshes();
  auto& animated = Named<AnimatedModel>("Gear drive in motion");
  // The setting is made away from the animation's step, so it has to hold for the model and not
  // just for the step it was made on.
  animated.SetHideScenerySetting(true);
  GoTo(kAnimationStep);
  // Builds the guide's data in memory without writing a file, to see that each stored position of
  // the model carries the setting.
  GuideDataSaver saved(Guide(), "");
  for (const auto& entry : saved.GuideXML().Models[0].AnimatedModels)
    for (const auto& position : entry.Positions) EXPECT_TRUE(position.HideScenery.Read());

  // Hiding begins with the playing, not with entering the step.
  animated.AnimExperienceManager()->AnimationVM().AnimationPlaybackModeChanged(AnimationPlaybackMode::Play);
  program.Play("wait 1.5");
  EXPECT_FALSE(AreSame(DrawnMeshes(), shown));
  EXPECT_FALSE(Named<GuidesComponent>("Workbench").Owner().IsActive());
  // The step is left while the animation still plays, so it is the change of step that has to
  // bring the scenery back.
  GoTo(kPlugStep);
  EXPECT_TRUE(AreSame(DrawnMeshes(), shown));
  EXPECT_FALSE(AnimationSceneryManager::Instance->IsHidingScenery());
}

TEST_F(GuideObjectsTest, AnAuthorAddsGroupsAndDeletesAnAssembly) {
  Start(Mode::Author);
  const size_t nodesBefore = Guide().NodeObjects().size();
  const auto load = []() -> engine::Routine {
    // Asks for a further instance of the first model, so the guide then holds two assemblies of
    // the same drive.
    co_await GuideModelsManager::Instance->LoadModel(0, GuideModelsManager::kNewInstance, false);
  };
  engine::StartRoutine(load());
  WaitUntil([] { return GuideModelsManager::Instance->ModelLoaded(); });
  // New objects are appended, so the last one is the assembly just loaded.
  GuideAssembly& added = *GuideModelsManager::Instance->LoadedObjects().back()->AsAssembly();
  GuideAssemblyNode& cover = *added.DetachNode(*added.CADAssembly()->GetNode("0,0,0,1"));
  GuideAssemblyNode& breather = *added.DetachNode(*added.CADAssembly()->GetNode("0,0,0,17"));
  // Measured before the cover is moved: it is the distance the two parts have in the assembled
  // drive.
  const Vec3 apart = breather.Owner().Position() - cover.Owner().Position();
  cover.Owner().SetPosition({0, 3, 0});
  added.AddNodeToGroup(cover, "Lid");
  // The breather is hidden when it joins the group, whose other member is visible. Joining must
  // make it visible too.
  breather.SetVisibilityStateOnStep(false, StepTracker::Instance->CurrentStep());
  added.AddNodeToGroup(breather, "Lid");
  EXPECT_TRUE(IsDrawn(breather));
  GoTo(kPlugStep);
  GoTo(1);
  // The group keeps its members together as in the drive, so the breather has followed the cover
  // to its new place, and this survives leaving the step.
  EXPECT_LT(glm::distance(breather.Owner().Position(), Vec3(0, 3, 0) + apart), 0.001f);

  // Hovering over a group outlines its members, except those on the exclusion list.
  HighlightedObjectOutlineEffectManager::AddToExclusionList(&cover);
  HighlightedObjectOutlineEffectManager::SetCurrentlyHoveredObject(nullptr, added.FindGroup("Lid"));
  EXPECT_TRUE(ActiveOutlineEffects::Contains(breather.CADNode()));
  EXPECT_FALSE(ActiveOutlineEffects::Contains(cover.CADNode()));
  HighlightedObjectOutlineEffectManager::ClearCurrentlyHoveredObject();
  EXPECT_FALSE(ActiveOutlineEffects::Contains(breather.CADNode()));

  const size_t trees = AssemblyDictionary::Instance->Assemblies().size();
  added.Delete();
  GoTo(kPlugStep);
  // The detached parts must go together with the assembly and its top node, which brings the
  // number back to what it was before loading.
  EXPECT_EQ(Guide().NodeObjects().size(), nodesBefore);
  EXPECT_EQ(Guide().Models()[0]->Assemblies().size(), 1u);
  // The added drive's tree is dropped, while the one in the hall must stay, as must the guide's
  // first assembly.
  EXPECT_EQ(AssemblyDictionary::Instance->Assemblies().size(), trees - 1);
  EXPECT_TRUE(AssemblyDictionary::Instance->GetAssembly(0));
}

TEST_F(GuideObjectsTest, ReturningToTheTitleMakesEverythingOnce) {
  Start(Mode::Operator);
  const auto first = DrawnMeshes();
  const size_t objects = Guide().AllObjects().size(), trees = AssemblyDictionary::Instance->Assemblies().size();
  // Turns empty when the old guide's cover is destroyed.
  const engine::Ref<GuideAssemblyNode> oldCover = &Named("Cover");
  GoTo(kAnimationStep);
  GuidesManager::Instance->ReturnToTitle();
  // Both conditions are needed: a guide also counts as loaded before the old objects are gone, and
  // the comparison has to see the new ones.
  WaitUntil([&] { return !oldCover && GuidesManager::Instance->IsGuideLoaded(); });
  GuidesManager::Instance->StartGuide(Mode::Operator, GuideDifficulty::Level1);
  WaitUntil([] { return StepTracker::Instance->IsStepLoaded(); });
  EXPECT_TRUE(AreSame(DrawnMeshes(), first));
  // Objects or trees left over from the first run would raise these numbers, even where they are
  // not drawn.
  EXPECT_EQ(Guide().AllObjects().size(), objects);
  EXPECT_EQ(AssemblyDictionary::Instance->Assemblies().size(), trees);
}

}  // namespace
}  // namespace brindlow
