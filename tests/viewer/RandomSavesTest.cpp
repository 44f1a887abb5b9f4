// Somebody edits a layout, saves, leaves by every way out and comes back, while the platform is slow, refuses, ends the
// sign-in or is away, and a colleague saves the same layout. Nothing is lost or replaced unasked, and the program ends
// only when it is asked to. RANDOM_SAVES_SEEDS=100 tries that many seeds.
#include <set>

#include "../support/Dice.h"
#include "../support/SampleLayout.h"
#include "../support/Wayfinder.h"
#include "../support/WholeProgramTest.h"
#include "engine/data/Text.h"
#include "engine/ui/InputField.h"
#include "engine/ui/UiText.h"
#include "guides/model/package/LoadGuideFile.h"
#include "guides/model/package/SaveGuide.h"
#include "guides/model/StepTracker.h"
#include "guides/ui/comments/GuidesCommentsManager.h"
#include "input/gestures/GestureManager.h"
#include "layoutmodel/components/BaseComponentManager.h"
#include "layoutmodel/components/ComponentInstance.h"
#include "layoutmodel/package/PoseText.h"
#include "layoutmodel/package/SaveLayout.h"
#include "layoutmodel/undo/MoveRecorder.h"
#include "pathanalysis/PathAnalysisManager.h"
#include "scenes/waypoints/LoadWaypointsFile.h"
#include "scenes/waypoints/WaypointsManager.h"
#include "scenes/waypoints/WaypointsPanel.h"
#include "shell/ExperienceState.h"
#include "shell/RunningSave.h"
#include "ui/messages/ErrorPanelViewModel.h"

using namespace brindlow;
using engine::Guid;

namespace {

constexpr const char* kMoved = "Tool trolley";
const Guid kGuide = *Guid::Parse("b21d1005-0000-4000-8000-000000000003");
constexpr const char* kGuideName = "Changing the oil";
constexpr const char* kSaveAtDoor = "SaveQuestion > Buttons/Save";
constexpr int kFirstMark = 100;        // no sample has as high a one
constexpr int kRequestsForLayout = 3;  // to save it; as many for the waypoints

// Each change leaves a mark, a number above all before: even ones are the person's, odd ones the colleague's. A
// component's place carries it, or a text: the name of a recorded path or a waypoint, a guide's step or comment.
using Marks = std::set<int>;

// The text form of a mark, which AddMark turns back into the number: 104 becomes "Mark 104" and
// then 104 again. Texts that begin otherwise are passed over.
std::string TextOf(int mark) {
  return fmt::format("Mark {}", mark);
}
void AddMark(Marks& marks, const std::string& text) {
  if (text.starts_with("Mark ")) marks.insert(std::stoi(text.substr(5)));
}
// The set is sorted, so the last match is the highest: {12, 101, 104, 105} gives 104. Numbers
// below kFirstMark may come from where the sample puts its component. 0 means that there is none.
int LastOwn(const Marks& marks) {
  int last = 0;
  for (const int mark : marks)
    if (mark >= kFirstMark && mark % 2 == 0) last = mark;
  return last;
}

// Works on another computer on what the platform has.
class Colleague {
 public:
  explicit Colleague(PlatformProcess& platform) : platform_(platform) {}

  // Undoes the scale that a move is written with: mark 104 is a place at x = 10.4. The result is
  // rounded, as a float doesn't hold a tenth exactly.
  Marks InLayout() {
    const LoadProductionLayoutFile package = Read<LoadProductionLayoutFile>(sample_layout::kName, false);
    Marks marks;
    for (const auto& component : package.ProductionLayout->Components)
      if (component->Name == kMoved) marks.insert(std::lround(PoseText::ToPosition(component->Position).x * 10));
    for (const auto& path : package.PathAnalysisDefinitions.value_or(PathAnalysisDefinitionList()))
      AddMark(marks, path->Name);
    return marks;
  }
  // Starts from what is on the platform and changes only the component's place, so the paths that
  // the person recorded go back up with it. A mark that the person left in that place is
  // overwritten, though.
  void ChangeLayout(int mark) {
    const LoadProductionLayoutFile package = Read<LoadProductionLayoutFile>(sample_layout::kName, false);
    for (const auto& component : package.ProductionLayout->Components)
      if (component->Name == kMoved) component->Position = PoseText::FromPosition({mark * 0.1f, 0, 0});
    engine::Bytes changed = SaveLayout::SaveToZipBytes(*package.ProductionLayout, false,
                                                       package.PathAnalysisDefinitions, package.ToolMeshLines.get());
    client_
        ->ExportFactoryLayoutAsync(sample_layout::kHall, std::move(changed), true, sample_layout::kName,
                                   sample_layout::kId)
        .Result();
  }

  Marks InWaypoints() {
    const WaypointsDefinition waypoints = *Read<LoadWaypointsFile>("Waypoints").WaypointsDefinition;
    Marks marks;
    for (const auto& waypoint : waypoints.Waypoints) AddMark(marks, waypoint->Name);
    return marks;
  }
  void ChangeWaypoints(int mark) {
    const WaypointsDefinition waypoints = *Read<LoadWaypointsFile>("Waypoints").WaypointsDefinition;
    waypoints.Waypoints.at(0)->Name = TextOf(mark);
    client_
        ->ExportWaypointExperienceAsync(sample_layout::kHall,
                                        ZipUtilities::SaveToZipBytes(waypoints, LoadWaypointsFile::kEntryName), true)
        .Result();
  }

  Marks InGuide() {
    const GuideXML guide = *Read<LoadGuideFile>("").GuideXML();
    Marks marks;
    for (const GuideXML::Task& task : guide.Tasks) {
      AddMark(marks, task.Description.value_or(""));
      for (const GuideXML::Step& step : task.Steps) AddMark(marks, step.Description.value_or(""));
    }
    for (const GuideXML::Comment& comment : guide.Comments) AddMark(marks, comment.CommentText.value_or(""));
    return marks;
  }
  // Puts the mark into the description of the first task and replaces the whole version entry with
  // one that carries the present time.
  void ChangeGuide(int mark) {
    GuideXML guide = *Read<LoadGuideFile>("").GuideXML();
    guide.Tasks.at(0).Description = TextOf(mark);
    guide.Version.emplace().LastSaved = engine::DateTime::UtcNow();
    client_->ExportGuideAsync(kGuide.ToText(), SaveGuide::SaveToZipBytes(guide), kGuideName, true, "", "").Result();
  }

 private:
  // Of the experience of this name, or of the guide.
  template <class Reader>
  Reader Read(const std::string& name, auto... arguments) {
    SignIn();
    const std::filesystem::path file = folder_ / "package.zip";
    const bool isThere =
        name.empty() ? client_->DownloadGuideAsync(kGuide, file, nullptr, nullptr).Result()
                     : client_->DownloadExperienceAsync(sample_layout::kHall, name, file, nullptr, nullptr).Result();
    Reader reader(arguments...);
    std::string error;
    // Throws rather than returning something empty: a package without marks would look like lost
    // work.
    if (!isThere || !reader.LoadFromZip(file, error)) throw std::runtime_error("the colleague can't read " + name);
    return reader;
  }
  // Again each time: the platform ends sign-ins now and then.
  void SignIn() {
    const std::string& address = platform_.Address();  // by another name it is another client's
    if (!client_) client_ = WebClientManager::For("http://localhost" + address.substr(address.rfind(':')));
    client_->CheckValidOstrelAsync().Result();
    const std::string error = client_->SignInAsync("colleague@example.com", "brindlow").Result();
    if (!error.empty()) throw std::runtime_error("the colleague can't sign in: " + error);
  }

  PlatformProcess& platform_;
  const TempFolder folder_;
  std::shared_ptr<WebClientManager> client_;
};

// What the person knows of something that they work on.
struct Account {
  std::string name;  // in questions and messages
  Marks (Colleague::*read)();
  void (Colleague::*change)(int mark);

  // Marks only grow, so these are compared as numbers, and 0, which is less than any mark given
  // out, stands for none.
  int made = 0;        // the last change since it was opened
  int asked = 0;       // the last one that a save was asked for, until its failure is told
  int givenUp = 0;     // the last one that the person doesn't want to keep
  int arrived = 0;     // the last one that was seen on the platform
  int theirs = 0;      // the colleague's newest version, until the person opens or overwrites it
  int questioned = 0;  // the one that an open question is about
};

// Live takes random steps as the person, the platform and the colleague, while ReadErrors reads
// the messages in each frame. The accounts note by their marks what was changed, asked to be saved
// or given up. At rest, Check lets the colleague read the platform and compares: a save that was
// asked for has arrived or its failure was told, and after leaving, the last change has arrived or
// was given up. The choices come from `dice`, whose seed is the test's parameter.
class RandomSavesTest : public WholeProgramTest, public testing::WithParamInterface<unsigned> {
 protected:
  enum class Visit { Layout, Author, Operator };
  struct Network {
    int delay = 0;        // of each answer, in milliseconds
    int failEvery = 0;    // refuses every n-th request
    bool isHeld = false;  // no answer comes before this ends
    bool operator==(const Network&) const = default;
  };

  // Refused requests and a platform that is away make errors a matter of course here, so those in
  // the log don't count against the test.
  RandomSavesTest() { driver.GetLog().AllowError("*"); }
  void TearDown() override {
    if (HasFailure()) fmt::print(stderr, "after {}\n", history);
    WholeProgramTest::TearDown();
  }

  // The person --------------------------------------------------------------------------------------------

  void Open() {
    Cure();
    driver.SetLockstep(true);
    // A third of the visits are to the guide as author, 2/3 of 1/4 = 1/6 as operator, and the
    // remaining half to the layout.
    visit = dice.OneIn(3) ? Visit::Author : dice.OneIn(4) ? Visit::Operator : Visit::Layout;
    Say(visit == Visit::Layout ? "OPEN LAYOUT" : visit == Visit::Author ? "WRITE GUIDE" : "FOLLOW GUIDE");
    if (visit == Visit::Layout) {
      wayfinder.Open({"Models", "Production hall", sample_layout::kName});
      wayfinder.Click("AddComponentPanel > Minimise");  // it lies before "Save"
    } else {
      wayfinder.Open({"Guides", kGuideName});
      wayfinder.Click(visit == Visit::Author ? "StartPanel > Author" : "StartPanel > Operator");
      if (visit == Visit::Operator) wayfinder.Click("StartPanel > Level1");
      wayfinder.Click("StartPanel > Start");
      driver.WaitUntilShown("StepPanel", 60);
    }
    // What is opened now includes the colleague's version, so nobody has to be asked about it any
    // more. `arrived` is kept: marks grow over all visits, so an old one can't pass for a new
    // save.
    for (Account* account : All()) account->made = account->asked = account->givenUp = account->theirs = 0;
    driver.SetLockstep(false);
  }
  bool IsOpen() const {
    return visit == Visit::Layout ? LayoutState::Instance().IsLoaded() : ExperienceState::Instance().IsGuideRunning();
  }

  void Step() {
    struct Kind {
      int weight;
      void (RandomSavesTest::*take)();
    };
    using T = RandomSavesTest;
    // The weights add up to 39, so leaving is chosen in 5 of 39 steps. Edits and saves that aren't
    // possible at the moment are skipped.
    static constexpr Kind kInLayout[] = {{6, &T::MoveComponent}, {3, &T::RecordPath},    {7, &T::AddWaypoint},
                                         {6, &T::SaveLayout},    {3, &T::SaveWaypoints}, {5, &T::LeaveLayout},
                                         {1, &T::CloseWindow},   {6, &T::Trouble},       {2, &T::LetColleagueSave}};
    static constexpr Kind kInGuide[] = {{9, &T::ChangeGuide}, {5, &T::SaveGuide}, {5, &T::LeaveGuide},
                                        {1, &T::CloseWindow}, {7, &T::Trouble},   {3, &T::LetColleagueSave}};
    (this->*(visit == Visit::Layout ? dice.ByWeight(kInLayout) : dice.ByWeight(kInGuide)).take)();
    // One to three looks, and only about one in three answers. So a question can stay open while
    // the person takes further steps.
    for (int looks = 1 + dice.Below(3); looks > 0; --looks) {
      driver.Wait(0.3f);
      ReadDialogs(dice.OneIn(3));
    }
  }

  // Odd or even tells who made it. From 100 the person's next is 102; then the colleague's is 103,
  // another of the colleague's 105, and the person's next 106.
  int NextMark(bool isOwn) {
    const bool isLastOwn = lastMark % 2 == 0;
    return lastMark += isLastOwn == isOwn ? 2 : 1;
  }
  void Change(Account& account, const char* what) {
    account.made = NextMark(true);
    Say(fmt::format("{} {}", what, account.made));
  }
  // Often the platform answers only once the person has gone on, and often it refuses one of the requests.
  bool PressSave(const std::string& button) {
    // Below(7) gives 0 to 6: any of the six requests for layout and waypoints can be the first one
    // refused, and 0 refuses none. If both rolls hit, the second setting replaces the first.
    if (dice.OneIn(3)) Set({.failEvery = dice.Below(2 * kRequestsForLayout + 1)});
    if (dice.OneIn(2)) Set({.failEvery = dice.Below(2 * kRequestsForLayout + 1), .isHeld = true});
    return Press(button);
  }
  // Notes the save before the press. ReadErrors may hear of the failure during it and clear
  // `asked`, and a note made afterwards would bring it back. If the button can't be pressed, the
  // old value returns.
  bool Ask(Account& account, const std::string& button) {
    const int before = std::exchange(account.asked, account.made);  // first, as it may fail at once
    const bool isPressed = PressSave(button);
    if (isPressed)
      Say(fmt::format("SAVE {} {}", account.name, account.made));
    else
      account.asked = before;
    return isPressed;
  }
  bool CanEdit() const { return IsOpen() && GestureManager::Instance->IsActive(); }

  void MoveComponent() {
    const auto components = BaseComponentManager::Instance->GetComponentInstances();
    const auto moved = std::ranges::find(components, kMoved, [](auto* component) { return component->Owner().Name(); });
    // Tested before Change, so that no mark is counted for a move that doesn't happen; Check would
    // later take it for lost work.
    if (!CanEdit() || moved == components.end()) return;
    Change(layout, "move");
    MoveRecorder recorder(**moved);
    (*moved)->SetLocalPose({{layout.made * 0.1f, 0, 0}, (*moved)->Owner().LocalRotation()});
    (*moved)->UpdateTransform();
    recorder.Commit();
  }
  void RecordPath() {
    if (!CanEdit()) return;
    Change(layout, "record");
    const auto recording = std::make_shared<PathAnalysisDefinition>();
    recording->SetGUID(Guid::New());
    recording->Name = TextOf(layout.made);
    PathAnalysisManager::Instance->SavePathAnalysisDefinitionToLayout(recording);
  }
  void AddWaypoint() {
    WaypointsManager& manager = *WaypointsManager::Instance;
    if (!CanEdit() || !manager.CanEdit()) return;
    Change(waypoints, "waypoint");
    manager.AddNewWaypoint(WaypointType::FeetPosition);
    manager.ShownWaypoints().back()->Name = TextOf(waypoints.made);
    manager.NotifyWaypointEdit(*manager.ShownWaypoints().back());
  }
  void SaveLayout() {
    if (!CanEdit()) return;
    PointAtRow("Manage");
    Ask(layout, "Manage/Cells/Save");
    if (dice.OneIn(2)) LeaveLayout();  // without waiting
  }
  void SaveWaypoints() {
    WaypointsPanel& panel = *WaypointsManager::Instance->WaypointsPanel();
    if (!CanEdit() || !panel.HasUnsavedChanges()) return;
    panel.OnSaveButtonPressed();
    waypoints.asked = waypoints.made;
    Say(fmt::format("SAVE Waypoints {}", waypoints.made));
  }
  void LeaveLayout() {
    if (dice.OneIn(2)) {  // the question lists both then, and one can fail after the other was saved
      MoveComponent();
      AddWaypoint();
    }
    PointAtRow("Miscellaneous");
    // The press itself settles nothing in the accounts: whether the work is saved or given up is
    // decided at the question.
    if (Press("Miscellaneous/Cells/LeaveLayout")) Say("LEAVE");
  }

  void ChangeGuide() {
    if (!CanEdit()) return;
    if (visit == Visit::Operator) {
      Change(guide, "comment");
      engine::StartRoutine(Comment(TextOf(guide.made)));
    } else if (driver.IsShown("StepField")) {
      Change(guide, "write");
      driver.Require("StepField").Get<engine::InputField>()->SetText(TextOf(guide.made));
    }
  }
  // Takes its text by value: a coroutine can run on after the statement that started it, when a
  // reference to the temporary string would dangle.
  static engine::Routine Comment(std::string text) {
    co_await GuidesCommentsManager::Instance->SaveTextComment(std::move(text), StepTracker::Instance->CurrentStep());
  }
  void SaveGuide() {
    if (visit == Visit::Operator || !Press("StepPanel > Quit")) return;
    driver.Wait(0.3f);
    Ask(guide, "QuitPanel > SaveAndStay");
  }
  void LeaveGuide() {
    if (!Press("StepPanel > Quit")) return;
    driver.Wait(0.3f);
    if (visit == Visit::Author && dice.OneIn(4)) {
      if (!Press("QuitPanel > Discard")) return;
      // If change 106 is discarded, Check accepts that 106 doesn't arrive. The operator isn't
      // offered this here: "Yes" counts as asking for a save.
      guide.givenUp = guide.made;
      return Say("discard");
    }
    Ask(guide, visit == Visit::Author ? "QuitPanel > Save" : "QuitPanel > Yes");
  }

  // The program ends soon, or shows what it waits for.
  void CloseWindow() {
    Say("CLOSE WINDOW");
    // Set before the request, as the program may end at any time from then on.
    mayEnd = true;
    // Each request remembers its own number. If the first is answered with `stay` after a second
    // was made, 1 is not 2, and the second may still end the program.
    engine::Application::Get().RequestEnd({.stay = [this, request = ++endRequests] {
      if (request == endRequests) mayEnd = false;
    }});
    for (int looks = 0; looks < 10 && !IsBusyLeaving(); ++looks) driver.Wait(0.1f);
    EXPECT_TRUE(IsBusyLeaving() || !mayEnd) << "the program ends later, and doesn't say what it waits for";
  }
  // The pattern leaves out the first letter, so it fits "Saving" as well as "Leaving". Rest uses
  // this too, to tell whether something is still open.
  bool IsBusyLeaving() const {
    return driver.IsShown("*aving*") || driver.IsShown("SaveQuestion") || driver.IsShown("NewerCopy") ||
           driver.IsShown("SignInDialog/Panel");
  }

  bool Press(const std::string& target) { return presser.Press(ControlPresser::Find(target)); }
  // Unfolds it: only then its cells can be found.
  void PointAtRow(const std::string& name) {
    presser.PointAt(ControlPresser::Control(engine::View::Find(name + "/Slot")));
    driver.Wait(0.3f);
  }
  void Say(const std::string& what) { history += what + ", "; }

  // Dialogs -----------------------------------------------------------------------------------------------

  void ReadDialogs(bool answers) {
    if (driver.IsShown("SaveQuestion > Failure")) HearOfFailure(AllTextOf(driver.Require("SaveQuestion")));
    Account* const questioned = Questioned();
    // A question that is seen for the first time. The account remembers which version of the
    // colleague's it is about, and stops waiting for the save: that was answered with a question,
    // which is not a silent failure.
    if (questioned && !questioned->questioned) {
      questioned->questioned = questioned->theirs;
      questioned->asked = 0;
    }
    if (!answers) return;
    if (driver.IsShown("SignInDialog/Panel"))
      SignInAgain();
    else if (questioned)
      AnswerAboutNewerCopy(*questioned);
    else if (driver.IsShown("SaveQuestion"))
      AnswerAtDoor();
    else if (dice.OneIn(4) && Press("*Progress* > Cancel"))
      Say("stay");
    else
      for (const char* message : {"*Error*", "*Message*", "KeptCopies"}) Press(fmt::format("{} > Close", message));
  }

  // In each frame, because the next press may put a message away. The same message counts each time it is shown.
  engine::Routine ReadErrors() {
    for (const auto known = std::make_shared<std::string>();; co_await engine::NextFrame()) {
      std::string text;
      for (auto* panel : engine::World::Get().FindAll<ErrorPanelViewModel>()) {
        // Removed and added again in each frame, so that panels made later get the callback too
        // and none gets it twice. It forgets the old text, so the same words count as new when
        // they are shown again.
        panel->PanelShowCallback.RemoveAll(panel);
        panel->PanelShowCallback.Add(panel, [known] { known->clear(); });
        if (engine::View::IsVisible(panel->Owner())) text += AllTextOf(panel->Owner());
      }
      if (text != std::exchange(*known, text)) HearOfFailure(text);
    }
  }
  static std::string AllTextOf(const engine::SceneObject& dialog) {
    std::string text = engine::View::PathOf(dialog);
    for (const engine::UiText* label : dialog.GetAllBelow<engine::UiText>()) text += label->Text() + "\n";
    return text;
  }
  void HearOfFailure(const std::string& text) {
    // An account that waits for no save isn't touched. Case doesn't matter: "Waypoints" is found
    // in "the waypoints". One message can settle several accounts.
    for (Account* account : All())
      if (account->asked && engine::ToLower(text).find(engine::ToLower(account->name)) != text.npos) {
        Say(account->name + " failed");
        account->asked = 0;
      }
  }

  Account* Questioned() {
    if (driver.IsShown("NewerCopy"))
      return visit != Visit::Layout ? &guide : driver.IsShown("NewerCopy > \"Waypoints\" was*") ? &waypoints : &layout;
    // No such question is open, so ReadDialogs will take the next one for new.
    for (Account* account : All()) account->questioned = 0;
    return nullptr;
  }
  void AnswerAboutNewerCopy(Account& account) {
    if (dice.OneIn(2)) {
      if (Press("NewerCopy > Cancel")) Say("go back");
      return;
    }
    const int questioned = std::exchange(account.questioned, 0);
    Say("overwrite");
    // The colleague may have saved again while the question was open. If it was about 105 and
    // `theirs` is 107 by now, the person agreed to replace only 105, so 107 still has to be found
    // on the platform.
    if (Ask(account, "NewerCopy > Yes") && account.theirs == questioned) account.theirs = 0;
  }

  void AnswerAtDoor() {
    std::vector<Account*> listed;
    for (Account* account : All())
      if (driver.IsShown(fmt::format("SaveQuestionRow > *{}*", account->name.substr(1)))) listed.push_back(account);
    // 0 cancels, 1 and 2 don't save, and 3 to 7 save, which makes five in eight.
    const int choice = dice.Below(8);
    if (choice == 0 && Press("SaveQuestion > Cancel")) Say("cancel");
    if (choice == 1 || choice == 2) {  // noted first, as the press may end the program
      Say("don't save");
      const std::tuple before(layout.givenUp, waypoints.givenUp, guide.givenUp);
      // Only what the question lists is given up. Unsaved work that it doesn't mention still
      // counts as lost.
      for (Account* account : listed) account->givenUp = account->made;
      if (!Press("SaveQuestion > Don't save")) std::tie(layout.givenUp, waypoints.givenUp, guide.givenUp) = before;
    }
    if (choice <= 2) return;
    const bool hasFailed = driver.IsShown("SaveQuestion > Failure");
    if (visit == Visit::Layout && (hasFailed || dice.OneIn(2))) MoveComponent();  // behind the question
    const bool isHalfSaved = listed.size() > 1 && !hasFailed;  // the layout is saved, and the rest the next time
    if (hasFailed || isHalfSaved) Cure();
    // Saving the layout takes 3 requests, so the fourth, the first for the waypoints, is the one
    // to be refused. After a failure nothing is refused, so that saving again can succeed.
    if (isHalfSaved) Set({.failEvery = kRequestsForLayout + 1});
    // `asked` isn't touched here. Check finds work that got lost at the door by comparing `made`,
    // once the person has left.
    if (hasFailed || isHalfSaved ? Press(kSaveAtDoor) : PressSave(kSaveAtDoor)) Say("save");
  }

  void SignInAgain() {
    if (dice.OneIn(4)) {
      if (Press("SignInDialog > Cancel")) Say("not now");
      return;
    }
    driver.Require("SignInDialog > Password").GetBelow<engine::InputField>()->SetText("brindlow");
    if (Press("SignInDialog > Enter")) Say("sign in");
  }

  // The platform and the colleague ---------------------------------------------------------------------------

  void Trouble() {
    // 5 and 6 both fall to the default, so the network recovers in two cases of seven.
    switch (dice.Below(7)) {
      case 0:
        return Set({.delay = dice.Below(4) * 700});
      case 1:
        return Set({.delay = dice.Below(3) * 700, .failEvery = 1});
      case 2:
        return Release();
      case 3:
        if (isAway) return;
        Say("sign-ins end");
        return program.Platform().SetSwitch("expire-sessions", "1");
      case 4:
        // Has to come before `isAway` is set, because Set does nothing from then on, and answers
        // would still be held back when the platform returns.
        Release();
        Say("platform away");
        isAway = true;
        return program.Platform().Stop();
      default:
        return Cure();
    }
  }
  void Cure() {
    // The flag is cleared before Set for the same reason: otherwise the trouble would outlast the
    // cure.
    if (std::exchange(isAway, false)) program.Platform().Resume();
    Set({});
  }
  void Release() { Set({network.delay, network.failEvery}); }
  void Set(Network wanted) {
    if (isAway) return;
    if (std::exchange(network, wanted) != wanted)
      Say(fmt::format("delay {} refuse {}{}", network.delay, network.failEvery, network.isHeld ? " hold" : ""));
    program.Platform().SetSwitch("delay", std::to_string(network.delay));
    program.Platform().SetSwitch("fail-every", std::to_string(network.failEvery));
    program.Platform().SetSwitch("hold", network.isHeld ? "1" : "0");
  }

  // Never while the person saves: nobody could tell whose version comes first then.
  void LetColleagueSave() {
    if (RunningSave::IsAny() || isAway) return;
    const Network before = network;
    Set({});
    Account& account = visit != Visit::Layout ? guide : dice.OneIn(3) ? waypoints : layout;
    // Looks first: the colleague's move overwrites a mark of the person's in the same place, and
    // with it the proof that the save arrived.
    Look(account);
    account.theirs = NextMark(false);
    (colleague.*account.change)(account.theirs);
    Say(fmt::format("COLLEAGUE SAVES {} {}", account.name, account.theirs));
    Set(before);
  }

  // The account ---------------------------------------------------------------------------------------------

  std::array<Account*, 3> All() { return {&layout, &waypoints, &guide}; }

  void Look(Account& account) {
    const Marks marks = (colleague.*account.read)();
    // Doesn't go down. If 104 arrived and the colleague then put 105 in its place, 104 is no
    // longer found, but it did arrive.
    account.arrived = std::max(account.arrived, LastOwn(marks));
    if (account.theirs)
      EXPECT_TRUE(marks.contains(account.theirs)) << account.name << ": a colleague's version was replaced unasked";
  }

  // Until nothing is being saved and all questions are answered. The network gets well in the end.
  void Rest() {
    // A save whose answer is held back would not end.
    Release();
    // Rest means five quiet looks in a row, at least 1.5 seconds; a running save or an open
    // question starts the count again. Slow or refused answers may go on for the first ten looks,
    // and after more than 300 the test fails.
    for (int looks = 0, quietLooks = 0; quietLooks < 5; ++looks) {
      if (looks == 10) Cure();
      if (looks > 300) driver.Fail("it never comes to rest");
      driver.Wait(0.3f);
      ReadDialogs(true);
      quietLooks = RunningSave::IsAny() || IsBusyLeaving() ? 0 : quietLooks + 1;
    }
  }

  void Check(bool hasLeft) {
    Cure();
    for (Account* account : All()) {
      Look(*account);
      // 106 asked for with only 104 arrived fails here. A failure that was told has set `asked` to
      // 0, which passes.
      EXPECT_LE(account->asked, account->arrived) << account->name << ": a save has failed, and nobody was told";
      // While something is open, its changes may be unsaved without being lost.
      if (hasLeft)
        EXPECT_LE(account->made, std::max(account->arrived, account->givenUp)) << account->name << ": work was lost";
    }
  }

  void Live(int steps) {
    engine::StartRoutine(ReadErrors());
    Open();
    for (int step = 0; step < steps && !HasFailure(); ++step) {
      Step();
      if (IsOpen()) continue;
      // The person has left, but a save may still be running. In about half of these cases the
      // window is closed meanwhile.
      if (RunningSave::IsAny() && dice.OneIn(2)) CloseWindow();
      Rest();
      Check(true);
      Open();
    }
    Rest();
    Check(!IsOpen());
  }

  Account layout{"Layout", &Colleague::InLayout, &Colleague::ChangeLayout};
  Account waypoints{"Waypoints", &Colleague::InWaypoints, &Colleague::ChangeWaypoints};
  Account guide{"Guide", &Colleague::InGuide, &Colleague::ChangeGuide};
  Dice dice{GetParam()};
  Colleague colleague{program.Platform()};
  ControlPresser presser{driver};
  Wayfinder wayfinder{driver};
  Visit visit = Visit::Layout;
  int lastMark = kFirstMark;
  Network network;
  bool isAway = false;
  bool mayEnd = false;
  int endRequests = 0;
  std::string history;
};

TEST_P(RandomSavesTest, NothingIsLostOrReplacedUnasked) {
  try {
    Live(40);
  } catch (const engine::ProgramEnded&) {
    // ProgramEnded can come out of whatever step was running. Check needs only the platform and
    // the colleague, so it still works without the program.
    EXPECT_TRUE(mayEnd) << "the program has ended unasked";
    Check(true);
  }
}

unsigned SeedCount() {
  const char* count = std::getenv("RANDOM_SAVES_SEEDS");
  // By default seeds 5 and 6 run; with 100 they are 5 to 104, as Range leaves out its end.
  return count ? std::stoul(count) : 2;
}

// Begins with a person who changes the layout behind the question after it was saved there and the waypoints weren't.
constexpr unsigned kFirstSeed = 5;
INSTANTIATE_TEST_SUITE_P(Seed, RandomSavesTest, testing::Range(kFirstSeed, kFirstSeed + SeedCount()));

}  // namespace
