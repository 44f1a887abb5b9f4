// Three programs in one layout, each behind a bad network. Whatever the presenters do, whoever comes, goes or takes
// over, all end with the same scene and undo stacks, and a save keeps it. RANDOM_EDITS_SEEDS=100 tries that many seeds.
#include <gmock/gmock.h>

#include <set>
#include <sstream>

#include "../support/LossyRelay.h"
#include "../support/Participant.h"
#include "../support/PlatformProcess.h"
#include "../support/SessionServerProcess.h"
#include "engine/data/Text.h"
#include "inspection/measuring/RulerEndNode.h"
#include "layout/editing/ProductionLayoutManager.h"
#include "layout/editing/ungroup/UngroupBehaviour.h"
#include "layout/editing/ungroup/UngroupManager.h"
#include "layoutmodel/package/PoseText.h"
#include "model/HiddenItem.h"
#include "model/MaterialOverride.h"
#include "model/tree/AssemblyDictionary.h"
#include "protocol/UserNetworkBehaviour.h"
#include "RandomEditor.h"
#include "shell/SessionState.h"
#include "UndoText.h"

using namespace brindlow;
using namespace engine;

namespace {

using Lines = std::set<std::string>;

// Describing a scene ------------------------------------------------------------------------------------

// The offset keeps round numbers away from where the last bit would decide the rounding.
std::string Text(Vec3 value) {
  const glm::ivec3 hundredths(glm::floor(value * 100.0f + 0.37f));
  return fmt::format("({} {} {})", hundredths.x, hundredths.y, hundredths.z);
}

void DescribeComponents(Lines& lines) {
  for (const ComponentInstance* component : BaseComponentManager::Instance->GetComponentInstances()) {
    const Pose pose = component->LayoutPose();
    const LayoutComponent* record = component->LinkedLayoutData();
    const auto* member = component->Owner().Get<GroupedComponent>();
    lines.insert(fmt::format("component {} {} at {} facing {} locked {} group {}", component->InstanceId(),
                             record ? component->CADFile()->Name : component->FullPath(), Text(pose.position),
                             Text(pose.rotation * Vec3(0, 0, 1)), record && record->IsLocked(),
                             member ? member->GroupedIndex() : -1));
  }
}

void DescribeParts(Lines& lines) {
  for (const auto& assembly : AssemblyDictionary::Instance->Assemblies()) {
    for (CADNode* node : assembly->Nodes()) {
      if (!node->Transform()) continue;
      const std::string name = fmt::format("{} {}", assembly->InstanceId(), node->NodeRefString());
      const Color colour = node->GetOutlineEffectColor(false);
      if (node->IsHighlighted()) lines.insert("outline " + name + Text({colour.r, colour.g, colour.b}));
      for (const SceneObject* child : node->Transform()->Children())
        if (HiddenItem::IsOn(*child) && child->Name().starts_with("MESH_"))
          lines.insert("hidden " + name + " " + child->Name());
    }
  }
  for (Renderable* mesh : SwapMaterialManager::Instance->GetChangedRenderers())
    lines.insert("paint " + SwapMaterialManager::GetRendererString(*mesh) + " " +
                 MaterialValues::Of(*MaterialOverride::OwnMaterials(*mesh).front()).Text());
}

void DescribeUndoStacks(Lines& lines) {
  const UndoManager& history = UndoManager::Instance();
  for (const auto& [name, stack] : {std::pair("undo", &history.UndoStack()), {"redo", &history.RedoStack()}})
    for (size_t i = 0; i < stack->size(); ++i)
      lines.insert(fmt::format("{} {:03} {}", name, i, UndoText::Of(*stack->at(i))));
}

std::string DescribeScene() {
  Lines lines;
  DescribeUndoStacks(lines);
  DescribeComponents(lines);
  DescribeParts(lines);
  const auto describeEnd = [](const RulerEndNode* end) {
    return end ? end->SharedPoint().StringValue + Text(end->SharedPoint().VectorValue) : "";
  };
  for (const RulerLine* ruler : MeasurementBehaviour::Instance->Rulers())
    lines.insert(fmt::format("ruler {} {} {}", ruler->InstanceId(), describeEnd(ruler->RulerLineStartNode()),
                             describeEnd(ruler->RulerLineEndNode())));
  for (int index = 0; const auto& waypoint : WaypointsManager::Instance->ShownWaypoints())
    lines.insert(fmt::format("waypoint {} {} {}", index++, waypoint->Name, Text(waypoint->WaypointPosition)));
  for (const MeshLineRenderer* line : World::Get().FindAll<MeshLineRenderer>())
    lines.insert(fmt::format("line {}", line->LineIndex()));
  lines.insert(fmt::format("box {}", ManipulationManager::Instance->ManipulationOn()));
  if (const auto& saved = LayoutState::Instance().LastLayoutSaveInfo)
    lines.insert(
        fmt::format("saved {} {:.0f}", saved->ExperienceName, std::floor(saved->LastModificationTime.ToUnix())));
  return fmt::to_string(fmt::join(lines, "\n"));
}

// In a participant's process ------------------------------------------------------------------------------

// Of the workshop with this index. As soon as its package has been read, when the others are likely to be reading it
// still.
void LoadDetail(WholeProgram& program, size_t index, const std::string& node) {
  const auto workshops = [] { return BaseComponentManager::Instance->Owner().GetAllBelow<UngroupBehaviour>(); };
  const auto file = LibraryManager::Instance->GetCADFileFromGUID(*Guid::Parse("b21d1002-0000-4000-8000-000000000135"));
  if (workshops().size() <= index) LayoutBehaviour::Instance->LoadSelectedComponent(file, nullptr, false, nullptr);
  program.Driver().WaitFor(
      "the package", [=] { return workshops().size() > index; }, 120);
  workshops()[index]->Nodes().at(node + " envelope")->RequestNodeUngroup(UngroupNode::Cause::User);
  program.Driver().WaitFor(
      "the detail", [] { return !UngroupManager::Instance->IsProcessing(); }, 120);
}

// Over the layout that everybody has open. Gives what the platform has of it then.
// A presenter may have been lost before the others heard of a save: then the user is asked about that copy.
std::string Save(WholeProgram& program, bool mayAsk) {
  std::optional<bool> isSaved;
  ProductionLayoutManager::Instance->SaveCurrentExperience(
      false, [&](bool wasSaved) { isSaved = wasSaved; }, false);
  const auto hasAnswer = [&] { return isSaved.has_value(); };
  program.Driver().WaitFor(
      "the save", [&] { return hasAnswer() || (mayAsk && World::Get().FindObject("NewerCopy")); }, 60);
  if (!isSaved) program.Play("click \"NewerCopy > Overwrite\"");
  program.Driver().WaitFor("the save after a question", hasAnswer, 60);
  if (!*isSaved) throw std::runtime_error("the layout was not saved");
  Lines lines;
  for (const auto& record : sample_layout::Stored().Components)
    lines.insert(fmt::format("component {} {}", record->InstanceID, Text(PoseText::ToPosition(record->Position))));
  return fmt::to_string(fmt::join(lines, "\n"));
}

std::string DescribeWhatIsSaved() {
  Lines lines;
  for (const ComponentInstance* component : BaseComponentManager::Instance->GetComponentInstances())
    if (component->LinkedLayoutData())
      lines.insert(fmt::format("component {} {}", component->InstanceId(), Text(component->LayoutPose().position)));
  return fmt::to_string(fmt::join(lines, "\n"));
}

std::string Answer(WholeProgram& program, const std::string& request) {
  std::string verb, name;
  unsigned number = 0;
  std::istringstream(request) >> verb >> number >> name;
  if (verb == "join") Participant::Join(program, name, static_cast<int>(number));
  if (verb == "edit") return RandomEditor(number, name == "saved").Edit();
  if (verb == "one-of-each") RandomEditor(number).LeaveOneOfEach();
  if (verb == "add") RandomEditor(number).Add();
  if (verb == "undo") UndoManager::Instance().Undo();
  if (verb == "ungroup") LoadDetail(program, number, name);
  if (verb == "hand-over") NetworkClientMain::Instance->ChangeHost(number);
  if (verb == "remove") ApplicationManager::Instance().LayoutActionListener()->ComponentRemove(number, true);
  if (verb == "save") return Save(program, name == "after-loss");
  if (verb == "saved") return DescribeWhatIsSaved();
  if (const UserNetworkBehaviour* user = NetworkClientMain::LocalUser(); verb == "id")
    return user ? std::to_string(user->ClientID()) : "";
  if (verb == "presents") return SessionState::Instance().IsPresenter() ? "yes" : "";
  if (verb == "describe") return Participant::IsUpToDate() ? DescribeScene() : "";
  return "";
}

// The test ------------------------------------------------------------------------------------------------

class ThreeUsersTest : public testing::Test {
 protected:
  static bool WaitFor(const std::function<bool()>& condition, double seconds = 120) {
    for (const Stopwatch watch; !condition(); std::this_thread::sleep_for(std::chrono::milliseconds(100)))
      if (watch.Seconds() > seconds) return false;
    return true;
  }
  static bool CatchesUp(const Participant& user) {
    return WaitFor([&] { return !user.Ask("describe").empty(); });
  }

  void Join(const Participant& user, const std::string& name) {
    const LossyRelay& relay = relays.emplace_back(server.Port(), random());
    user.Ask(fmt::format("join {} {}", relay.Port(), name));
    if (!std::ranges::count(users, &user)) users.push_back(&user);
  }
  void Edit(const Participant& presenter, int count) {
    for (int i = 0; i < count; ++i)
      history += presenter.Ask(fmt::format("edit {} {}", random(), isSaved ? "saved" : "")) + ", ";
  }
  std::string Save(const Participant& presenter) const {
    return presenter.Ask(isPresenterLost ? "save 0 after-loss" : "save");
  }
  void HandOver(const Participant& from, const Participant& to) {
    const std::string id = to.Ask("id");
    if (&from == &to || id.empty()) return;
    from.Ask("hand-over " + id);
    history += "HAND-OVER, ";
  }
  // Once a change of the role is over.
  const Participant& Presenter() {
    const auto presents = [](const Participant* user) { return !user->Ask("presents").empty(); };
    const auto find = [&] {
      const auto found = std::ranges::find_if(users, presents);
      if (found != users.end()) std::iter_swap(users.begin(), found);  // asked first from now on
      return found != users.end();
    };
    if (!WaitFor(find)) throw std::runtime_error("nobody presents after " + history);
    return *users.front();
  }

  static std::string Difference(const std::string& scene, const std::string& other) {
    std::string lines;
    const std::vector<std::string_view> mine = Split(scene, '\n'), theirs = Split(other, '\n');
    for (const std::string_view line : mine)
      if (!std::ranges::count(theirs, line)) lines += fmt::format("  - {}\n", line);
    for (const std::string_view line : theirs)
      if (!std::ranges::count(mine, line)) lines += fmt::format("  + {}\n", line);
    return lines;
  }
  void ExpectSameScenes() {
    std::string adas, bos, cys;
    const auto areSame = [&] {
      adas = ada.Ask("describe"), bos = bo.Ask("describe"), cys = cy.Ask("describe");
      return !adas.empty() && adas == bos && adas == cys;
    };
    ASSERT_TRUE(CatchesUp(cy));
    ASSERT_TRUE(WaitFor(areSame, 30)) << "Bo against Ada:\n"
                                      << Difference(adas, bos) << "Cy against Ada:\n"
                                      << Difference(adas, cys) << "after " << history;
    EXPECT_THAT(adas, testing::Not(testing::ContainsRegex(" at .-?[0-9]+ -1000 "))) << "one waits below the floor";
    for (const std::string_view line : Split(adas, '\n')) described.emplace(Split(line, ' ').front());
  }

  const int zone = setenv("TZ", "JST-9", 1);  // a date that loses its zone shows
  const PlatformProcess platform = PlatformProcess::WithSamples();
  const Participant ada{Answer, platform.Address()}, bo{Answer, platform.Address()}, cy{Answer, platform.Address()};
  const SessionServerProcess server;
  std::vector<const Participant*> users;  // who have begun to join
  std::deque<LossyRelay> relays;
  std::mt19937 random;
  std::string history;
  bool isSaved = false, isPresenterLost = false;
  Lines described;  // the kinds of lines that were compared
};

// The ids of details are never sent: each user has to count as the presenter did.
TEST_F(ThreeUsersTest, DetailsHaveTheSameIdsForEverybody) {
  Join(ada, "Ada");
  ASSERT_TRUE(CatchesUp(ada));
  Join(bo, "Bo");
  ASSERT_TRUE(CatchesUp(bo));
  for (const char* edit : {"ungroup 0 Bench", "undo", "remove 32767", "add 1", "ungroup 0 Bench", "add 2",
                           "ungroup 1 Bench", "ungroup 0 Trolley", "save", "add 3", "ungroup 1 Trolley"}) {
    ada.Ask(edit);
    ASSERT_TRUE(CatchesUp(ada));
  }
  Join(cy, "Cy");
  ASSERT_NO_FATAL_FAILURE(ExpectSameScenes());
  EXPECT_THAT(cy.Ask("describe"), testing::HasSubstr("tool-trolley.bin"));
}

class RandomEditsTest : public ThreeUsersTest, public testing::WithParamInterface<unsigned> {};

TEST_P(RandomEditsTest, EverybodyEndsWithTheSameScene) {
  random.seed(GetParam());
  Join(ada, "Ada");
  ASSERT_TRUE(CatchesUp(ada));
  Join(bo, "Bo");

  // Whoever takes over or leaves may still be joining, and the edits go on while the others load and replay.
  constexpr unsigned kSteps = 300;
  const unsigned joinsAfter = random() % kSteps;
  for (unsigned step = 0; step < kSteps; ++step) {
    if (step == joinsAfter) Join(cy, "Cy"), history += "JOIN, ";
    const Participant &presenter = Presenter(), &somebody = *users[random() % users.size()];
    switch (random() % 80) {
      case 0:
        HandOver(presenter, somebody);
        break;
      case 1:
        Join(somebody, "Di");
        isPresenterLost = isPresenterLost || &somebody == &presenter;
        history += &somebody == &presenter ? "PRESENTER REJOINS, " : "REJOIN, ";
        break;
      case 2:
        Save(presenter);
        isSaved = true;
        history += "SAVE, ";
        break;
      default:
        Edit(presenter, 1);
    }
  }
  ASSERT_NO_FATAL_FAILURE(ExpectSameScenes());

  // The last one to join puts the undo stacks to use.
  HandOver(Presenter(), cy);
  const Participant& last = Presenter();
  Edit(last, 40);
  last.Ask("one-of-each");
  ASSERT_NO_FATAL_FAILURE(ExpectSameScenes());
  EXPECT_THAT(described, testing::IsSupersetOf({"component", "line", "ruler", "saved", "undo", "waypoint"}));
  EXPECT_EQ(Save(last), last.Ask("saved"));
  EXPECT_TRUE(std::ranges::any_of(relays, [](const LossyRelay& relay) { return relay.Dropped() > 0; }));
}

unsigned SeedCount() {
  const char* count = std::getenv("RANDOM_EDITS_SEEDS");
  return count ? std::stoul(count) : 2;
}

INSTANTIATE_TEST_SUITE_P(Seed, RandomEditsTest, testing::Range(0u, SeedCount()));

}  // namespace
