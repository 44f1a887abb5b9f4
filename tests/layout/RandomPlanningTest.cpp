// Plans a layout for a long time, at random: with tools over each other, detail that is loaded before and after moves,
// scans, figures, the table top, and recordings that run meanwhile. Whatever was done, all that is near the user is
// drawn, undo and redo lead back to what stood there then, and what is saved stands in its place when the layout is
// opened again.
// RANDOM_PLANNING_SEEDS=5-100 tries those seeds, and 8 that one.
#include <ranges>

#include "../support/RandomEditor.h"
#include "engine/physics/Collider.h"
#include "engine/render/Camera.h"
#include "layout/editing/menu/InteractionMenuLayoutManager.h"
#include "layout/editing/ungroup/UngroupBehaviour.h"
#include "layout/editing/ungroup/UngroupManager.h"
#include "layoutmodel/library/PoseableModelManager.h"
#include "LayoutTest.h"
#include "pathanalysis/animation/OrthogonalAnimationManager.h"
#include "pathanalysis/PathAnalysisManager.h"
#include "scenes/pointclouds/PointCloudManager.h"
#include "scenes/pointclouds/PointCloudReadManager.h"
#include "scenes/transition/QuadTreeItem.h"
#include "scenes/transition/QuadTreeManager.h"
#include "scenes/transition/TransitionManager.h"
#include "shell/ExperienceState.h"

using namespace brindlow;
using namespace engine;

namespace {

// ExpectNearIsDrawn takes the near radius as its limit, so an item at a distance of 6, between the
// two, may be drawn or not.
constexpr float kNearRadius = 4, kFarRadius = 8;  // of the rooms that are drawn: smaller than the hall

// The type of the linked record decides. A component without a record is left out too, since the
// cast of a null pointer gives null.
std::vector<const ComponentInstance*> Scans() {
  std::vector<const ComponentInstance*> scans;
  for (const ComponentInstance* component : BaseComponentManager::Instance->GetComponentInstances())
    if (dynamic_cast<const LayoutComponentPointCloud*>(component->LinkedLayoutData())) scans.push_back(component);
  return scans;
}

// The meshes that a hand can take, and the floors below it.
std::vector<const Renderable*> Meshes(const SceneObject& top = BaseComponentManager::Instance->Owner()) {
  // The box around a component has a mesh of its own, which is left out by its name.
  std::vector<const Renderable*> meshes;
  for (const Renderable* mesh : top.GetAllBelow<Renderable>())
    if (mesh->Owner().Layer() == kCadModelLayer && mesh->Owner().Name() != ComponentInstance::BOX_NAME)
      meshes.push_back(mesh);
  return meshes;
}

// The place of each mesh in the layout, by its path.
class Places {
 public:
  // Holds meshes only. Scans come in through AddScans, which just the check of saving calls, so
  // Look compares without them.
  static Places Now() {
    Places now;
    const SceneObject& layout = BaseComponentManager::Instance->Owner();
    for (const Renderable* mesh : Meshes()) now.Add(mesh->Owner(), layout);
    return now;
  }
  void AddScans() {
    for (const ComponentInstance* scan : Scans()) Add(scan->Owner(), BaseComponentManager::Instance->Owner());
  }

  // What stood in a place then and is not there now, or the reverse.
  std::string DifferenceTo(const Places& now) const {
    // Each match is taken out of the copy, so equal meshes are counted: three with one path and
    // place then and two now give one "was" line. A mesh that has moved gives two lines, a "was"
    // and an "is".
    std::string lines;
    auto left = now.all_;
    for (const auto& [path, place] : all_) {
      const auto [first, last] = left.equal_range(path);
      const auto same = std::find_if(first, last, [&](const auto& other) { return AreSame(place, other.second); });
      if (same == last)
        lines += Line("was", path, place);
      else
        left.erase(same);
    }
    for (const auto& [path, place] : left) lines += Line("is", path, place);
    return lines;
  }

 private:
  // Both are in the space of the layout, the direction with length 1.
  struct Place {
    Vec3 at, ahead;
  };

  void Add(const SceneObject& object, const SceneObject& layout) {
    std::string path;
    // Goes from the object up to the layout and puts each name in front, so a part below a
    // component gets "/component/part". The layout's own name isn't in it.
    for (const SceneObject* above = &object; above && above != &layout; above = above->Parent())
      path = "/" + above->Name() + path;
    // In the layout's own space a move, turn or scaling of the whole layout changes nothing. The
    // direction is the difference of two converted points, which still carries the scale, so it is
    // normalized.
    const Vec3 at = layout.ToLocal(object.Position());
    all_.emplace(path, Place{at, glm::normalize(layout.ToLocal(object.Position() + object.Forward()) - at)});
  }
  // Two directions of length 1 that are 0.02 apart differ by about 1.1 degrees. A turn about the
  // forward axis itself isn't noticed.
  static bool AreSame(const Place& a, const Place& b) {
    return glm::distance(a.at, b.at) < 0.005f && glm::distance(a.ahead, b.ahead) < 0.02f;
  }
  static std::string Line(const char* when, const std::string& path, const Place& place) {
    return fmt::format("  {} {} at ({:.3f} {:.3f} {:.3f}) facing ({:.2f} {:.2f} {:.2f})\n", when, path, place.at.x,
                       place.at.y, place.at.z, place.ahead.x, place.ahead.y, place.ahead.z);
  }

  // Siblings can share a name and so a path, hence a multimap.
  std::multimap<std::string, Place> all_;
};

// Each test parameter is a seed for both the dice and the editor, so the same seed makes the same
// choices. An added, removed or moved draw shifts those after it, and a known seed then plans
// something else. Steps say in done_ what they did, and Step collects that in history_ for the
// messages of failed checks.
class RandomPlanningTest : public LayoutTest, public testing::WithParamInterface<unsigned>, protected Dice {
 protected:
  RandomPlanningTest() : Dice(GetParam()), editor_(GetParam(), true) {}

  void SetUp() override {
    LayoutTest::SetUp();
    StoreWithWorkshop();
    Open();
    ComeIn();
  }

  // The sample layout with a scenery that has details.
  static void StoreWithWorkshop() {
    Layout layout = sample_layout::Stored();
    const auto workshop = std::make_shared<LayoutComponent>();
    workshop->Name = "Workshop corner";
    workshop->InstanceID = 900;
    workshop->GUID = *Guid::Parse("b21d1002-0000-4000-8000-000000000135");
    workshop->Type = LayoutComponent::ComponentType::Scenery;
    workshop->Position = "0,0,0";
    layout.Components.push_back(workshop);
    StoreLayout(WriteXml(layout));
  }
  // Runs after the first opening and again after each reopening. It forgets what stood at earlier
  // records and which scans were removed, because the layout as it is opened now is the new
  // starting point.
  void ComeIn() {
    program.Play(
        "click \"AddComponentPanel > Minimise\"\ninclude open-last-panel \"Path analysis\"\ninclude close-menu");
    WaitForModels();
    TransitionManager::Instance->UpdateSpheres(kNearRadius, kFarRadius);
    driver.RunFrames(10);
    // The null key stands for no record left to undo, which is what LastRecord gives then.
    stood_ = {{nullptr, Places::Now()}};
    removedScans_.clear();
  }
  // All three are asked in the same poll, so the wait ends only at a moment when none of them is
  // busy, even if the end of one load starts another.
  void WaitForModels() {
    driver.WaitFor(
        "the models",
        [] {
          return !LayoutState::Instance().IsLoading() && !UngroupManager::Instance->IsProcessing() &&
                 PointCloudReadManager::Instance->LoadingState() == LoadState::Waiting;
        },
        120);
  }

  // Steps ---------------------------------------------------------------------------------------------

  void Step() {
    // The weights add up to 88, so about 27 of 100 steps are edits and one in 88 is a save.
    struct Kind {
      const char* name;
      int weight;
      void (RandomPlanningTest::*make)();
    };
    using T = RandomPlanningTest;
    static constexpr Kind kKinds[] = {{"edit", 24, &T::Edit},
                                      {"grip", 14, &T::Grip},
                                      {"detail", 8, &T::LoadDetail},
                                      {"add scan", 2, &T::AddScan},
                                      {"remove scan", 2, &T::RemoveScan},
                                      {"figure", 4, &T::AddFigure},
                                      {"table top", 5, &T::TurnTable},
                                      {"animate", 4, &T::Animate},
                                      {"record", 6, &T::Record},
                                      {"save", 1, &T::KeepOn},
                                      {"look", 12, &T::Look},
                                      {"walk", 6, &T::Walk}};
    const Kind& kind = ByWeight(kKinds);
    // Set before the step, which may put something more exact in its place. A failed ASSERT leaves
    // only the step itself, so the lines below still run; the test then stops at its
    // ASSERT_NO_FATAL_FAILURE.
    done_ = kind.name;
    (this->*kind.make)();
    driver.RunFrames(3);
    history_ += done_ + ", ";
  }

  void Edit() {
    done_ = editor_.Edit();
    WaitForModels();
  }
  void Walk() { driver.StandAt({Between(-9, 9), 0, Between(-6, 6)}); }

  // Takes whatever the hand meets first on the way to a random mesh: the part, an assembly of it, a block, a floor.
  // Half the time it reaches for a detail or its block, and during a recording for what is animated.
  void Grip() {
    // Each later choice replaces the one before: some component, then perhaps a detail, then
    // something animated.
    const Component* thing = OneOf(Registry().Owner().GetAllBelow<ComponentInstance>());
    if (const UngroupNode* node = OneOf(DetailNodes()); node && OneIn(2)) {
      thing = node;
      // Once the detail is there, it is a component of its own with the replacement id. Until then
      // the node stays the target, and with it the block.
      if (const ComponentInstance* detail = FindComponent(node->ReplacementId().value_or(-1))) thing = detail;
    }
    if (const Component* animated = OneOf(Animated()); animated && Recordings().IsRecordingInProgress())
      thing = animated;
    const Renderable* mesh = OneOf(Meshes(thing->Owner()));
    const auto* collider = mesh ? mesh->Owner().Get<Collider>() : nullptr;
    // Nothing to aim at: the thing shows no mesh, or the mesh has no collider. The step is then
    // noted as plain "grip".
    if (!collider) return;
    InteractionMenuLayoutManager::Instance->SetGrabModeToggle(true);
    const Vec3 target = collider->WorldBounds().Centre();
    driver.StandAt(Vec3(target.x, 0, target.z) + 1.5f * AngleAxis(Between(0, 360), kUp) * Vec3(0, 0, 1));
    driver.LookAt(target);
    driver.PointAt(target);
    driver.RunFrames(3);
    for (int level = Below(3); level > 0; --level) {
      driver.PushThumbstick({0, 1});
      driver.Press(Driver::Button::Thumbstick);
      driver.PushThumbstick({0, 0});
    }
    // A longer undo stack afterwards tells that something was really moved. The name that is noted
    // is that of the mesh aimed at, while the hand may have met another one before it.
    const size_t records = History().UndoStack().size();
    driver.Hold(Driver::Button::Grip);
    driver.MoveHandBy({Between(-1, 1), Between(-0.2f, 0.4f), Between(-1, 1)});
    driver.Release(Driver::Button::Grip);
    driver.Rest(Hand::Right);
    done_ = (History().UndoStack().size() > records ? "carry " : "press ") + mesh->Owner().Name();
  }

  static std::vector<UngroupNode*> DetailNodes() {
    // Inactive nodes too, as a node must also be found when its block no longer shows: Grip looks
    // for its detail then, and ExpectSavedWhereItStands for whether it was ungrouped.
    return Registry().Owner().GetAllBelow<UngroupNode>(Reach::InactiveToo);
  }
  void LoadDetail() {
    UngroupNode* node = OneOf(DetailNodes());
    const std::vector<const Renderable*> block = node ? Meshes(node->Owner()) : std::vector<const Renderable*>();
    if (block.empty()) return;  // its detail is there already, or it is hidden
    // Read before the request, while the block is still what is shown.
    const Vec3 place = block.front()->Owner().Position();
    node->RequestNodeUngroup(UngroupNode::Cause::User);
    WaitForModels();
    // Throws if the node has no replacement after the wait, which fails the test as well.
    const ComponentInstance* detail = FindComponent(node->ReplacementId().value());
    // The limit shrinks with the layout: at a world scale of 0.1 it is 0.001.
    ASSERT_LT(glm::distance(detail->Owner().Position(), place), 0.01f * Registry().WorldScale())
        << node->UngroupObject().File << " doesn't stand where its block stood after " << history_ << done_;
  }

  void AddScan() {
    std::shared_ptr<CADFile> file;
    // The coroutine takes the address as a parameter, which its frame keeps. The wait below keeps
    // the local itself alive until the record has been written to it.
    const auto fetch = [](std::shared_ptr<CADFile>* found) -> Routine {
      *found = co_await PointCloudManager::Instance->GetPointCloudFile(kScan);
    };
    const RoutineHandle fetching = StartRoutine(fetch(&file));
    driver.WaitFor("the scan's record", [&] { return !fetching.IsRunning(); });
    Controller().LoadPointCloud(file, 50);
    WaitForModels();
  }
  void RemoveScan() {
    // The scan is removed by its file's id, so nothing else is filled in. The instance ids are
    // noted before the call, since afterwards the components can't be asked any more.
    CADFile file;
    file.Id = kScan;
    for (const ComponentInstance* scan : Scans()) removedScans_.insert(scan->InstanceId());
    Controller().RemovePointCloud(file);
  }

  void AddFigure() {
    // Read before loading, because it is the id that the next component gets: the figure is found
    // by it below.
    const int id = Registry().CurrentInstanceId();
    Controller().LoadSelectedComponent(PoseableModelManager::Instance->GetPoseableModelByName("Worker"), nullptr, false,
                                       nullptr);
    WaitForModels();
    const Vec3 figure = FindComponent(id)->Owner().Position(), head = Camera::Main()->Owner().Position();
    ASSERT_LT(glm::distance(figure, head), 3 * Registry().WorldScale())
        << "a figure is far away after " << history_ << done_;
  }
  void TurnTable() {
    if (Recordings().IsRecordingInProgress()) return;
    Controller().TableView(!ExperienceState::Instance().IsTableTop());
    driver.Wait(1.5f);
  }

  static PathAnalysisManager& Recordings() { return *PathAnalysisManager::Instance; }
  static std::vector<OrthogonalAnimationComponent*> Animated() {
    return Registry().Owner().GetAllBelow<OrthogonalAnimationComponent>();
  }
  void Animate() {
    OrthogonalAnimationManager& animations = *OrthogonalAnimationManager::Instance;
    std::vector<ComponentInstance*> all = Registry().GetComponentInstances();
    // Leaves what is movable, has a record, belongs to no scenery and isn't animated yet.
    std::erase_if(all, [](const ComponentInstance* component) {
      const LayoutComponent* record = component->LinkedLayoutData();
      return !record || record->Type != LayoutComponent::ComponentType::Movable || component->Scenery() ||
             component->Owner().Get<OrthogonalAnimationComponent>();
    });
    ComponentInstance* component = OneOf(all);
    if (!component || Recordings().IsRecordingInProgress() || ExperienceState::Instance().IsTableTop()) return;
    animations.EnterOrthogonalAnimationMode();
    animations.SetCurrentState(OrthogAnimState::SelectComponent);
    animations.ComponentPartSelected(*component);
    // The order makes the animation: the place at this call is its start, and the place after the
    // move by 2 upwards is its end.
    animations.ConfirmOrthogonalAnimationStartPosition();
    driver.RunFrames(5);
    // The component's parent is moved, not the component itself.
    SceneObject& box = *component->Owner().Parent();
    box.SetPosition(box.Position() + Vec3(0, 2, 0));
    animations.ConfirmOrthogonalAnimationEndPosition();
    animations.CompleteAnimationSetup();
    animations.ExitOrthogonalAnimationMode();
    done_ = fmt::format("animate {}", component->InstanceId());
  }
  void Record() {
    // A second "record" ends the recording that the first one began, so steps in between happen
    // while it runs.
    if (Recordings().IsRecordingInProgress()) return StopRecording();
    // If Animate finds no candidate, the recording starts all the same, with nothing animated.
    if (Animated().empty()) Animate();
    Recordings().StartNewUserTransformRecording();
    driver.Wait(1);
  }
  // Finish calls this whether or not a recording runs, hence the second check.
  void StopRecording() {
    if (Recordings().IsRecordingInProgress()) Recordings().StopRecorderGroup(true);
    done_ = "stop recording";
  }

  // Planning goes on afterwards with the same stood_, so later looks also show whether the saving
  // shifted anything.
  void KeepOn() { ASSERT_TRUE(Save()) << "after " << history_; }

  // Checks --------------------------------------------------------------------------------------------

  using UndoRecord = std::shared_ptr<IUndoAction>;
  // Lapsed records are passed over, so that the state is filed under the last one that still
  // counts. Null means that there is none.
  static UndoRecord LastRecord() {
    for (const UndoRecord& record : std::views::reverse(History().UndoStack()))
      if (!record->HasLapsed()) return record;
    return nullptr;
  }

  // However one got back to a record, all stands as it did when that was the last one before. During a recording
  // animated components are elsewhere.
  void Look() {
    if (Recordings().IsRecordingInProgress()) return;
    // Ends whatever the hand is doing before the places are read.
    ManipulationManager::Instance->ForceManipulationReset();
    WaitForModels();
    driver.Wait(1);  // an undo lets things glide to their places
    ASSERT_NO_FATAL_FAILURE(ExpectNearIsDrawn());
    const Places now = Places::Now();
    // The first look at a record stores the places and so compares them with themselves. A later
    // look, say after an edit B was made and undone so that A is the last record again, compares
    // with what was stored at A. Whatever happens between two looks at the same record must
    // therefore leave each mesh where it was.
    const Places& then = stood_.try_emplace(LastRecord(), now).first->second;
    const std::string difference = then.DifferenceTo(now);
    ASSERT_TRUE(difference.empty()) << difference << "with " << History().UndoStack().size()
                                    << " edits left to undo, after " << history_ << done_;
  }

  void ExpectNearIsDrawn() {
    // While a tree is being built nothing is checked; a later look does that.
    for (const QuadTreeManager* model : World::Get().FindAll<QuadTreeManager>())
      if (model->IsBuilding()) return;
    const Vec3 head = Camera::Main()->Owner().Position();
    for (const QuadTreeItem* item : World::Get().FindAll<QuadTreeItem>()) {
      const auto* collider = item->Owner().Get<Collider>();
      // Only an item whose collider is on and whose renderer is switched off can be wrongly
      // hidden.
      if (!collider || !collider->IsActiveAndEnabled() || !item->RendererDisabled()) continue;
      const Bounds bounds = collider->WorldBounds();
      // Clamping the head to the box gives the nearest point of the box, or the head itself if it
      // is inside. With the head at x = 0 and a box from x = 3 to 5 straight ahead the distance is
      // 3, so the item must be drawn.
      const float distance = glm::distance(head, glm::clamp(head, bounds.min, bounds.max));
      ASSERT_GT(distance, kNearRadius) << item->Owner().Parent()->Name() << "/" << item->Owner().Name()
                                       << " is not drawn after " << history_;
    }
  }
  void ExpectRemovedScansAreGone() {
    for (const int id : removedScans_)
      ASSERT_FALSE(FindComponent(id)) << "scan " << id << " is back after " << history_;
  }
  // Look returns at once during a recording, so without this the checks at the end of a round
  // could pass unseen.
  void Finish() {
    StopRecording();
    ManipulationManager::Instance->ForceManipulationReset();
    driver.Wait(1);
  }

  void ExpectUndoLeadsBack() {
    Finish();
    if (OneIn(2)) {
      history_ += "UNDO ALL, ";
      UndoAll();
      // After undoing one by one the ids are kept, and those scans are still expected to be gone.
      removedScans_.clear();  // those of the opened layout are back
    } else {
      history_ += "UNDO ONE BY ONE, ";
      while (History().CanUndo()) {
        History().Undo();
        WaitForModels();
        // Looks only where the places are known. At another record Look would store the present
        // places as the right ones instead of checking them.
        if (stood_.contains(LastRecord())) ASSERT_NO_FATAL_FAILURE(Look());
      }
    }
    ASSERT_NO_FATAL_FAILURE(Look());
    // Look doesn't compare scans, so this makes sure that those left were in the layout when it
    // was opened.
    for (const ComponentInstance* scan : Scans())
      ASSERT_TRUE(Registry().GetInitialComponentStates().contains(scan->InstanceId())) << "after " << history_;
  }

  void ExpectSavedWhereItStands() {
    Finish();
    history_ += "SAVE, ";
    std::set<std::string> detailed;  // is not saved, only what was moved in it
    // A node doesn't outlive the reopening, so it is known again by the id of the scenery around
    // it and the name of its object.
    const auto keyOf = [](const UngroupNode* node) {
      return fmt::format("{} {}", SceneryAssembly::Around(node->Owner())->InstanceId(), node->UngroupObject().Name);
    };
    for (const UngroupNode* node : DetailNodes())
      if (node->IsUngrouped()) detailed.insert(keyOf(node));
    if (ExperienceState::Instance().IsTableTop()) TurnTable();
    // Taken before saving, so a mesh that the saving itself shifts shows up as a difference too.
    Places saved = Places::Now();
    saved.AddScans();
    ASSERT_TRUE(Save());
    ApplicationManager::Instance().ShowModelSelection();
    program.Play("wait until gone LayoutRoot\nstand at 0 0 0\nlook at 0 1.6 10");
    program.Play(fmt::format("include choose-layout \"{}\"", sample_layout::kName));
    ComeIn();
    // Without loading the same details again, their blocks would stand in the comparison where the
    // detail's meshes stood before.
    for (UngroupNode* node : DetailNodes())
      if (detailed.contains(keyOf(node))) node->RequestNodeUngroup(UngroupNode::Cause::User);
    WaitForModels();
    driver.RunFrames(5);
    Places now = Places::Now();
    now.AddScans();
    const std::string difference = saved.DifferenceTo(now);
    ASSERT_TRUE(difference.empty()) << difference << "after " << history_;
  }

  static inline const Guid kScan = *Guid::Parse("b21d1007-0000-4000-8000-000000000020");

  RandomEditor editor_;
  // The keys own their records. One that has left the undo stack thus keeps its address, and no
  // later record can be taken for it.
  std::map<UndoRecord, Places> stood_;  // when that record was the last one; none: when the layout was opened
  std::set<int> removedScans_;
  std::string done_, history_;
};

TEST_P(RandomPlanningTest, NothingIsLostOrMisplacedOrHidden) {
  // The rounds build on each other: after a save the next one starts from the layout as it was
  // saved, with all that was done to it. The asserts around the calls are needed because a failed
  // ASSERT leaves only the function it stands in.
  for (int round = 0; round < 4; ++round) {
    for (int steps = 10 + Below(20); steps > 0; --steps) {
      ASSERT_NO_FATAL_FAILURE(Step());
      ASSERT_NO_FATAL_FAILURE(ExpectRemovedScansAreGone());
    }
    if (OneIn(2))
      ASSERT_NO_FATAL_FAILURE(ExpectUndoLeadsBack());
    else
      ASSERT_NO_FATAL_FAILURE(ExpectSavedWhereItStands());
  }
}

std::vector<unsigned> Seeds() {
  const char* text = std::getenv("RANDOM_PLANNING_SEEDS");
  // Without the variable the seeds are 0 and 1. "5-100" gives 96 seeds; "8" fills only the first
  // number, so the last is set to it. Text that doesn't start with a number leaves the first at 0
  // and gives that seed alone. The first number mustn't be greater than the last.
  unsigned first = 0, last = 1;
  if (text && std::sscanf(text, "%u-%u", &first, &last) < 2) last = first;
  std::vector<unsigned> seeds(last - first + 1);
  std::iota(seeds.begin(), seeds.end(), first);
  return seeds;
}

INSTANTIATE_TEST_SUITE_P(Seed, RandomPlanningTest, testing::ValuesIn(Seeds()), testing::PrintToStringParamName());

}  // namespace
