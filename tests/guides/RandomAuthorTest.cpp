// Whatever an author does, undoing all their moves ends where the step began and redoing them where it stood; a step
// that was neither open nor named by a command stays as it was; what is saved opens the same; and a trainee finds on
// each step what the preview showed. RANDOM_AUTHOR_SEEDS=100 tries that many seeds.
#include <map>

#include "guides/model/ProgressTracker.h"
#include "RandomAuthor.h"
#include "SampleGuideTest.h"

namespace brindlow {
namespace {

using engine::Guid;
using engine::Vec3;

// The guide as it is stored -----------------------------------------------------------------------------

struct StoredPose {
  Vec3 position{0}, angles{0};

  // Rotations are compared by where they turn two axes, because different angle triples can stand
  // for the same rotation; two axes at right angles fix it completely. The turned axes have length
  // one, so the limit of 0.01 allows about half a degree.
  bool operator==(const StoredPose& other) const {
    const auto isNear = [this, &other](Vec3 direction) {
      return glm::distance(engine::FromAngles(angles) * direction, engine::FromAngles(other.angles) * direction) <
             0.01f;
    };
    return glm::distance(position, other.position) < 0.002f && isNear({0, 0, 1}) && isNear({0, 1, 0});
  }
};

// What one object has on one step.
struct Entry {
  // Settings of the step as one text, so that a single comparison covers them. Under the empty id
  // it holds a name, a label or a group's node list instead.
  std::string flags;
  bool isAssembled = false;
  StoredPose pose;
  // One text for each ghost, at the same index as its pose in ghostPoses.
  std::vector<std::string> ghosts;
  std::vector<StoredPose> ghostPoses;

  // An assembled part gets its place outside the model when its step is first left.
  bool HasSameState(const Entry& later) const {
    // Not symmetric: the exception looks only at this entry, so it has to be the earlier reading.
    // An assembled part at exactly zero accepts whatever pose comes later, but its flags must
    // still match.
    return flags == later.flags && ((isAssembled && pose.position == Vec3(0)) || pose == later.pose);
  }
  // Order and number count too: the same ghosts in another order are a change.
  bool HasSameGhosts(const Entry& other) const { return ghosts == other.ghosts && ghostPoses == other.ghostPoses; }
};
using Records = std::map<std::string, Entry>;  // by object
using StoredGuide = std::map<Guid, Records>;   // by step; what is the same on all steps under the empty id

Entry Read(const Data::StepData& step) {
  // What has to be selected, or has ghosts and isn't assembled yet, counts as shown whatever its
  // own visibility says. With Visible false and one ghost on an unassembled part the text begins
  // "shown true", so switching Visible there makes no difference.
  const bool hasToBeFound = step.SelectionRequirement() || (!step.Ghosts().empty() && !step.Assembled());
  const bool isShown = step.Visible() || hasToBeFound;
  Entry entry{.flags = fmt::format("shown {} assembled {} selected {} linked {}", isShown, step.Assembled(),
                                   step.SelectionRequirement(), step.LinkAutomovers()),
              .isAssembled = step.Assembled(),
              .pose = {step.Position(), step.Rotation()}};
  for (const Data::GhostData& ghost : step.Ghosts()) {
    entry.ghosts.push_back(fmt::format("{} {} {}", engine::EnumText(ghost.Type()), ghost.SnapEvent(),
                                       ghost.LinkedToolActivatorId().ToText()));
    entry.ghostPoses.push_back({ghost.Position(), ghost.Rotation()});
  }
  return entry;
}

// A step gets its key only when something has a record on it. The comparisons look steps up with
// at(), which throws for a step without a key.
void Read(StoredGuide& guide, const GuideDataManager& data, const std::string& name,
          const Data::SteppedRecord& record) {
  for (const Guid step : data.Steps())
    if (const Data::StepData* entry = record.StepRecords().Find(step)) guide[step][name] = Read(*entry);
}

// Builds the names by which two readings are matched. Components, nodes and shape instances go by
// their index or reference, so models and instances must keep their order between the readings; a
// group goes by its name alone.
StoredGuide Read(const GuideDataManager& data) {
  StoredGuide guide;
  // The reference stays valid while steps are added below, since a std::map doesn't move its
  // entries. These records are compared only after saving and opening, because
  // ExpectOtherStepsUnchanged goes through the real steps.
  Records& always = guide[Guid()];
  for (size_t i = 0; i < data.Models().size(); ++i) {
    const Data::Model& model = *data.Models()[i];
    for (size_t j = 0; j < model.Components().size(); ++j) {
      const std::string name = fmt::format("component {} {}", i, j);
      always[name].flags = model.Components()[j]->Name();
      Read(guide, data, name, *model.Components()[j]);
    }
    for (const auto& assembly : model.Assemblies()) {
      for (const auto& node : assembly->Nodes()) {
        const std::string name = fmt::format("node {} {}", i, node->ChildRef);
        // isAssembled stays false here, so the exception for a position of zero doesn't apply and
        // a changed assembled pose is noticed.
        always[name] = {.flags = node->Name(), .pose = {node->AssembledPosition(), node->AssembledRotation()}};
        Read(guide, data, name, *node);
      }
      for (const auto& group : assembly->NodeGroups()) {
        // The members are part of the text in their order. ExpectOtherStepsUnchanged recognises
        // groups by this prefix.
        always["group " + group->GroupName()].flags = fmt::to_string(fmt::join(group->Nodes(), " "));
        Read(guide, data, "group " + group->GroupName(), *group);
      }
    }
  }
  for (const auto& shape : data.Shapes()) {
    for (size_t i = 0; i < shape->Instances().size(); ++i) {
      const std::string name = fmt::format("{} {}", shape->Name(), i);
      always[name].flags = shape->Instances()[i]->Label();
      Read(guide, data, name, *shape->Instances()[i]);
    }
  }
  for (const auto& tool : data.Tools())
    for (const auto& mark : tool->Instances())
      guide[mark->StepData().StepId()]["mark " + mark->Id().ToText()].pose = {mark->StepData().Position(),
                                                                              mark->StepData().Rotation()};
  // The text is the key and the entry stays empty: a changed comment shows as a missing name, and
  // two with the same text are one entry.
  for (const Data::Comment* comment : data.Comments()) always["comment " + comment->CommentText()];
  return guide;
}

// The open step in the scene ----------------------------------------------------------------------------

struct Place {
  std::string name;
  // Compared by address only, so hanging an object elsewhere is a difference even if its local
  // pose is the same.
  const engine::SceneObject* parent = nullptr;
  engine::Pose pose;  // below it

  bool operator==(const Place& other) const {
    return parent == other.parent && glm::distance(pose.position, other.pose.position) < 0.002f &&
           engine::AngleBetween(pose.rotation, other.pose.rotation) < 0.5f;
  }
};
using Places = std::map<uint64_t, Place>;  // by object

// Takes the ghost parents with their ghosts of the open step, and every node with a mesh in the
// assembly of the first node object. The guide needs at least one node object, as front() is
// called without a check. An object met twice has one entry, by its key.
Places PlacesOf(GuideDataManager& guide) {
  Places places;
  const auto add = [&](const engine::SceneObject& object) {
    places[object.Key()] = {object.Name(), object.Parent(), {object.LocalPosition(), object.LocalRotation()}};
  };
  for (GuidesObject* object : guide.AllObjects()) {
    if (!object->IsGhostParent()) continue;
    add(object->Owner());
    for (const auto& ghost : object->AsGhostParent()->GhostsThisStep()) add(ghost->Owner());
  }
  for (const CADNode* node : guide.NodeObjects().front()->ParentAssembly()->CADAssembly()->Nodes())
    if (node->MeshNode()) add(*node->Transform());
  return places;
}

// Names what stands elsewhere, or returns an empty text. An object that is in only one of the two
// is passed over, so ghosts that come or go with undoing are no difference.
std::string Difference(const Places& expected, const Places& actual) {
  std::string text;
  for (const auto& [key, place] : expected)
    if (const auto found = actual.find(key); found != actual.end() && !(found->second == place))
      text += place.name + ", ";
  return text;
}

// The test ------------------------------------------------------------------------------------------------

class RandomAuthorTest : public SampleGuideTest, public testing::WithParamInterface<unsigned> {
 protected:
  // What people see of a step, and what it asks of them.
  struct Look {
    std::vector<Mesh> meshes;
    std::string requirements;
  };
  // Goes through the steps from 1, as GoTo counts them, so the look of step 1 is at index 0. The
  // last step stays open afterwards.
  std::vector<Look> LookAtAllSteps() {
    std::vector<Look> looks;
    for (int step = 1; step <= std::ssize(Guide().Steps()); ++step) {
      GoTo(step);
      const ProgressTracker& progress = GuidesManager::Instance->ProgressTracker();
      looks.push_back(
          {DrawnMeshes(), fmt::format("{} ghosts, {} tools, {} selections", progress.GhostsRequiredThisStep(),
                                      progress.ToolActivatorsThisStep().size(), progress.SelectionsThisStep().size())});
    }
    return looks;
  }
  void SwitchTo(Mode mode) {
    GuidesManager::Instance->SetCurrentMode(mode, false);
    program.Play("wait 0.1");
  }

  void Edit() {
    const StoredGuide before = Read(Guide());
    const Places placesBefore = PlacesOf(Guide());
    const RandomAuthor::Edit& edit = author.MakeEdit();
    program.Play("wait 0.05");
    // Noted before the check, so that a failure names the edit that caused it.
    history += fmt::format("{}, ", edit.name);
    isEdited = true;
    ExpectOtherStepsUnchanged(before, edit.reach);

    // What was hung elsewhere begins there, and so does a group that has lost its first member.
    for (const auto& [object, place] : PlacesOf(Guide())) {
      const auto old = placesBefore.find(object);
      // Such an object gets its present place as its beginning. A ghost added by the third edit,
      // say, had no place when the step was opened, and undoing is held to the place where it
      // first appeared.
      if (old == placesBefore.end() || old->second.parent != place.parent ||
          (edit.reach == RandomAuthor::Reach::Removal && !(old->second == place)))
        beginning[object] = place;
    }
  }

  // Of steps A, B and C it gives A for B and the empty id for A, which equals no step of the
  // guide. The step has to be in the list, or the last one would be returned.
  static Guid Before(Guid step) {
    const std::vector<Guid>& steps = Guide().Steps();
    return step == steps.front() ? Guid() : *(std::ranges::find(steps, step) - 1);
  }
  // Goes through the earlier reading, so what is lost or altered is reported and what is new is
  // not.
  void ExpectOtherStepsUnchanged(const StoredGuide& before, RandomAuthor::Reach reach) {
    using Reach = RandomAuthor::Reach;
    const StoredGuide after = Read(Guide());
    const Guid open = StepTracker::Instance->CurrentStep(), previous = Before(open);
    for (const Guid step : Guide().Steps()) {
      // The open step is exempt only once it has been edited. ChangeStep clears isEdited first, so
      // merely opening a step must leave it as it was.
      if ((step == open && isEdited) || (step == previous && reach == Reach::PreviousStep)) continue;
      for (const auto& [name, entry] : before.at(step)) {
        if (reach == Reach::Removal && name.starts_with("group ")) continue;  // its first member may have left
        const auto found = after.at(step).find(name);
        if (found == after.at(step).end()) {
          ASSERT_EQ(reach, Reach::Removal) << name << " is gone from " << Guide().TaskAndStepText(step);
        } else {
          // Poses lets flags and poses differ, but the ghosts must still be the same.
          ASSERT_TRUE(entry.HasSameGhosts(found->second) &&
                      (reach == Reach::Poses || entry.HasSameState(found->second)))
              << name << " has changed on " << Guide().TaskAndStepText(step);
        }
      }
    }
  }

  // Redoes first, so that the end includes moves that were already undone. Leaves every move done,
  // which is how the step stood if nothing was undone.
  void UndoAndRedoAll() {
    UndoManager& moves = UndoManager::Instance();
    while (moves.CanRedo()) moves.Redo();
    const Places end = PlacesOf(Guide());
    while (moves.CanUndo()) moves.Undo();
    ASSERT_EQ(Difference(beginning, PlacesOf(Guide())), "") << "not where the step began";
    while (moves.CanRedo()) moves.Redo();
    ASSERT_EQ(Difference(end, PlacesOf(Guide())), "") << "not where the step stood";
  }

  void ChangeStep(int step) {
    ASSERT_NO_FATAL_FAILURE(UndoAndRedoAll());
    // Read after the undoing and redoing, so that the comparison below shows only what changing
    // the step does.
    const StoredGuide before = Read(Guide());
    const Guid left = StepTracker::Instance->CurrentStep();
    GoTo(step);
    history += fmt::format("\n{}: ", Guide().TaskAndStepText(StepTracker::Instance->CurrentStep()));
    StoredGuide unedited = before;
    // An edited step may still change when it is left, so its records are emptied and nothing of
    // it is compared; the key stays for at(). The exchange also marks the newly opened step as
    // unedited.
    if (std::exchange(isEdited, false)) unedited[left].clear();
    ExpectOtherStepsUnchanged(unedited, RandomAuthor::Reach::None);
    beginning = PlacesOf(Guide());
  }

  RandomAuthor author{GetParam()};
  std::string history;
  // Where undoing everything must lead. Taken anew on each step, and amended by Edit for objects
  // that appear or are hung elsewhere.
  Places beginning;
  bool isEdited = false;  // the open step
};

TEST_P(RandomAuthorTest, OnlyWhatTheAuthorDidChanges) {
  Start(Mode::Author);
  const int steps = static_cast<int>(Guide().Steps().size());
  beginning = PlacesOf(Guide());
  for (int i = 0; i < 120; ++i) {
    // Below 12 changes the step, 12 to 15 undoes and redoes, the rest edits. If lots fall evenly
    // from 0 to 99, 120 turns make about 14, 5 and 101 of these.
    const int lot = author.Number(100);
    if (lot < 12)
      ChangeStep(1 + author.Number(steps));
    else if (lot < 16)
      UndoAndRedoAll();
    else
      Edit();
    // An ASSERT in a helper leaves only that helper, so the test itself has to stop here.
    ASSERT_FALSE(HasFatalFailure()) << "after " << history;
  }

  SwitchTo(Mode::AuthorTest);
  const std::vector<Look> preview = LookAtAllSteps();
  SwitchTo(Mode::Author);
  GuidesManager::Instance->SaveGuide(false);
  WaitUntil([] { return !GuidesManager::Instance->SaveInProgress(); });
  ASSERT_TRUE(GuidesManager::Instance->LastSaveSucceeded());
  // Read after saving, so that anything the saving itself alters is part of what must be opened
  // again.
  const StoredGuide saved = Read(Guide());
  GuidesManager::Instance->ReturnToTitle();
  WaitUntil([] { return GuidesManager::Instance->IsGuideLoaded(); });
  GuidesManager::Instance->StartGuide(Mode::Operator, GuideDifficulty::Level1);
  WaitUntil([] { return StepTracker::Instance->IsStepLoaded(); });
  const StoredGuide opened = Read(Guide());
  // This includes the empty id, so names, labels, group members, assembled poses and comments are
  // compared here as well.
  for (const auto& [step, records] : saved)
    for (const auto& [name, entry] : records) {
      const auto found = opened.at(step).find(name);
      ASSERT_TRUE(found != opened.at(step).end() && entry.HasSameGhosts(found->second) &&
                  entry.HasSameState(found->second))
          << name << " isn't opened as it was saved after " << history;
    }
  const std::vector<Look> training = LookAtAllSteps();
  for (int i = 0; i < steps; ++i) {
    ASSERT_EQ(training[i].requirements, preview[i].requirements) << "on step " << i + 1 << " after " << history;
    ASSERT_TRUE(AreSame(training[i].meshes, preview[i].meshes))
        << "on step " << i + 1 << " the preview alone showed " << Missing(preview[i].meshes, training[i].meshes)
        << "and the training " << Missing(training[i].meshes, preview[i].meshes) << "after " << history;
  }
}

unsigned SeedCount() {
  const char* count = std::getenv("RANDOM_AUTHOR_SEEDS");
  // Unset gives the seeds 0 and 1, and 100 gives 0 to 99, as Range leaves out its end. A text that
  // doesn't begin with a number makes stoul throw.
  return count ? std::stoul(count) : 2;
}

INSTANTIATE_TEST_SUITE_P(Seed, RandomAuthorTest, testing::Range(0u, SeedCount()));

}  // namespace
}  // namespace brindlow
