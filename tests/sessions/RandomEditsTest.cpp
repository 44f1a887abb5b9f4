// Three programs in one layout, each behind a bad network. Whatever the presenters do, whoever comes, goes or takes
// over, and whatever a colleague saves meanwhile who isn't in the session, all end with the same scene, undo stacks,
// checklist and comments, a save keeps it, and nobody's version is overwritten without a question. The next day all
// comments and checklists are found again through the saved session. RANDOM_EDITS_SEEDS=100 tries that many seeds,
// RANDOM_EDITS_FROM=200 begins with that one.
#include <gmock/gmock.h>

#include <set>
#include <sstream>

#include "../support/LossyRelay.h"
#include "../support/Participant.h"
#include "../support/PlatformProcess.h"
#include "../support/RandomEditor.h"
#include "../support/SessionServerProcess.h"
#include "collaboration/sessions/client/RoleChange.h"
#include "collaboration/sessions/scene/MultiUserManager.h"
#include "collaboration/sessions/scene/SaveSessionViewModel.h"
#include "engine/data/Text.h"
#include "engine/ui/InputField.h"
#include "inspection/measuring/RulerEndNode.h"
#include "layout/editing/panels/LayoutSaveCustomNamePanel.h"
#include "layout/editing/ProductionLayoutManager.h"
#include "layout/editing/ungroup/UngroupBehaviour.h"
#include "layout/editing/ungroup/UngroupManager.h"
#include "layoutmodel/components/Hierarchy.h"
#include "layoutmodel/package/PoseText.h"
#include "layoutmodel/package/SaveLayout.h"
#include "model/HiddenItem.h"
#include "model/MaterialOverride.h"
#include "model/tree/AssemblyDictionary.h"
#include "protocol/UserNetworkBehaviour.h"
#include "review/checklists/ChecklistsManager.h"
#include "review/checklists/panel/ChecklistOverviewPanel.h"
#include "review/comments/CommentsMediaDisplay.h"
#include "review/comments/CommentsViewModel.h"
#include "review/comments/panel/CommentsPanel.h"
#include "review/comments/panel/CommentsReviewInterface.h"
#include "shell/SessionState.h"
#include "ui/keyboard/InputFieldSelectBehaviour.h"
#include "ui/menu/InteractionMenuManager.h"
#include "ui/messages/QuestionDialogViewModel.h"
#include "ui/messages/UnsavedWorkDialog.h"
#include "UndoText.h"
#include "web/LatestRecord.h"

using namespace brindlow;
using namespace engine;

namespace {

using brindlow::Layout;
using Lines = std::set<std::string>;

constexpr const char* kSession = "Test";

// Which version a layout goes on from --------------------------------------------------------------------

// Each save from outside the session marks the layout where nobody edits it, and every other save keeps the mark.
std::string& MarkOf(Layout& layout) {
  // Whatever is missing on the way to the mark is created, so the reference is valid for any
  // layout. A layout without a mark gets an empty one, and two such layouts count as the same
  // version.
  if (!layout.teleport) layout.teleport.emplace();
  std::vector<LayoutTeleportPoint>& points = layout.teleport->point;
  if (points.empty()) points.emplace_back();
  return points.front().Position ? *points.front().Position : points.front().Position.emplace();
}

// The stored layout is constant for the program. The cast lets the test write its mark there, so
// that the next save takes it along. A layout must be open.
Layout& OpenLayout() {
  return const_cast<Layout&>(*BaseComponentManager::Instance->StoredLayout()->ProductionLayout);
}

Layout Stored(Guid id) {
  return sample_layout::Stored(sample_layout::kHall, id);
}

// As a colleague does who has opened it alone: some of its components are gone, and others have the ids that the
// session gives out next.
void SaveFromOutside(Guid id, unsigned seed) {
  // With more components than this, one is replaced, and otherwise one is added: 5 stay 5, and 4
  // become 5. Many saves from outside therefore can't empty the layout.
  constexpr size_t kFewest = 4;
  Layout layout = Stored(id);
  MarkOf(layout) = std::to_string(seed);
  LayoutComponents& all = layout.Components;
  const auto movable = std::ranges::find(all, LayoutComponent::ComponentType::Movable, &LayoutComponent::Type);
  if (movable != all.end()) {
    // Cloned before the erasure below, which makes the iterator invalid.
    const std::shared_ptr<LayoutComponent> copy = (*movable)->Clone();
    // Ends one above the highest id. With 3, 7 and 5 in the list, a copy of 3 goes to 4, then to
    // 8, and stays there. The session's next new component would get that id too.
    for (const auto& other : all) copy->InstanceID = std::max(copy->InstanceID, other->InstanceID + 1);
    copy->Position = PoseText::FromPosition({seed % 10, 0, 7});
    if (all.size() > kFewest) all.erase(movable);
    all.push_back(copy);
  }
  // The platform's record is read for the current name, because the export needs it, and a save
  // from the session may have changed the record since.
  const auto listed = LatestRecordOf(sample_layout::kHall, Experience(id, "", "", DateTime(), "")).Result;
  const auto reply = WebClientManager::Instance()
                         ->ExportFactoryLayoutAsync(sample_layout::kHall,
                                                    SaveLayout::SaveToZipBytes(layout, false, std::nullopt, nullptr),
                                                    true, (*listed)->Name, id)
                         .Result();
  if (!reply || reply->files.empty()) throw std::runtime_error("the platform refused the colleague's layout");
}

// Describing a scene ------------------------------------------------------------------------------------

// The offset keeps round numbers away from where the last bit would decide the rounding.
std::string Text(Vec3 value) {
  // Two programs may compute 0.99999 and 1.0 for one place. Without the offset these would become
  // 99 and 100. With it they are 100.369 and 100.37, both cut to 100.
  const glm::ivec3 hundredths(glm::floor(value * 100.0f + 0.37f));
  return fmt::format("({} {} {})", hundredths.x, hundredths.y, hundredths.z);
}

// The lines go into a sorted set, so it doesn't matter in which order a program holds its
// components. The direction is compared and not the quaternion, as q and -q are the same rotation.
void DescribeComponents(Lines& lines) {
  for (const ComponentInstance* component : BaseComponentManager::Instance->GetComponentInstances()) {
    const Pose pose = component->LayoutPose();
    // Components without a record are described by their path, as not locked, and those outside a
    // group have the index -1.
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
      // Such a node has no object in the scene, and the lines below would dereference it.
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

// The position is part of the line, since a set would merge two equal steps and lose their order.
// Three digits keep the text sorted by number: 002 comes before 010.
void DescribeUndoStacks(Lines& lines) {
  const UndoManager& history = UndoManager::Instance();
  for (const auto& [name, stack] : {std::pair("undo", &history.UndoStack()), {"redo", &history.RedoStack()}})
    for (size_t i = 0; i < stack->size(); ++i)
      lines.insert(fmt::format("{} {:03} {}", name, i, UndoText::Of(*stack->at(i))));
}

// The platform also lists the session's checklists as comments.
std::vector<SessionComment> StoredComments() {
  // A failed request counts as no comments. The description then differs for a moment, and whoever
  // compares scenes asks again.
  auto comments = WebClientManager::Instance()
                      ->GetCommentsAsync(kSession, {})
                      .Result()
                      .Result.value_or(std::vector<SessionComment>());
  std::erase_if(comments, [](const SessionComment& comment) { return comment.Type != CommentsManager::COMMENT_TEXT; });
  return comments;
}

// A comment's text begins with the path of the part that it was made on.
void DescribeReview(Lines& lines) {
  for (const SessionComment& stored : StoredComments()) {
    // The stored comment leads to the one that this program lists, and its path to the part as
    // this program has it. Two programs that attach a comment to different parts thus differ here.
    const SessionComment* listed = CommentsManager::Instance->FindComment(stored.Id);
    const std::string path = listed ? listed->ComponentInstanceId : "";
    const MeshNodeViewModel* part =
        path.empty() ? nullptr : ProductionLayoutManager::Instance->FindLayoutComponent(path);
    const std::string name = part ? part->InstanceName() : "";
    // If the part isn't found, the name is empty and any text begins with it, so the line isn't
    // marked. The mark is for a comment that is unlisted or has come to hang on a part with
    // another name. "!" sorts before all letters, so a single marked line puts it at the very
    // start of the description, where ExpectSameScenes looks for it.
    const bool isRight = listed && stored.Text.starts_with(name);
    lines.insert(fmt::format("{}comment {} {} {}", isRight ? "" : "! ", stored.Text, listed ? "on" : "unlisted", name));
  }
  const std::shared_ptr<Checklist> checklist = ChecklistsManager::Instance->CurrentChecklist();
  if (!checklist) return;
  std::string steps;
  // The statuses follow in the order of the steps, so a status on the wrong step shows.
  for (const auto& step : checklist->Steps) steps += fmt::format(" {}", static_cast<int>(step->StepStatus));
  lines.insert("checklist " + checklist->Name + steps);
}

// Two descriptions are compared as whole texts. The lines for the box and the version are there in
// any scene, so the result is never empty, and an empty answer can mean that a program isn't up to
// date.
std::string DescribeScene() {
  Lines lines;
  DescribeReview(lines);
  DescribeUndoStacks(lines);
  DescribeComponents(lines);
  DescribeParts(lines);
  const auto describeEnd = [](const RulerEndNode* end) {
    return end ? end->SharedPoint().StringValue + Text(end->SharedPoint().VectorValue) : "";
  };
  for (const RulerLine* ruler : MeasurementBehaviour::Instance->Rulers())
    lines.insert(fmt::format("ruler {} {} {}", ruler->InstanceId(), describeEnd(ruler->RulerLineStartNode()),
                             describeEnd(ruler->RulerLineEndNode())));
  // The index makes the order count and keeps two waypoints of the same name and place apart.
  for (int index = 0; const auto& waypoint : WaypointsManager::Instance->ShownWaypoints())
    lines.insert(fmt::format("waypoint {} {} {}", index++, waypoint->Name, Text(waypoint->WaypointPosition)));
  for (const MeshLineRenderer* line : World::Get().FindAll<MeshLineRenderer>())
    lines.insert(fmt::format("line {}", line->LineIndex()));
  lines.insert(fmt::format("box {}", ManipulationManager::Instance->ManipulationOn()));
  lines.insert("version " + MarkOf(OpenLayout()));
  // The time is cut to whole seconds, because programs may hold the same date with different
  // fractions. Formatting alone would round it, and could give neighbouring seconds.
  if (const auto& saved = LayoutState::Instance().LastLayoutSaveInfo)
    lines.insert(
        fmt::format("saved {} {:.0f}", saved->ExperienceName, std::floor(LayoutState::Instance().StoredDate.ToUnix())));
  return fmt::to_string(fmt::join(lines, "\n"));
}

// In a participant's process ------------------------------------------------------------------------------

// Of the workshop with this index. As soon as its package has been read, when the others are likely to be reading it
// still.
void LoadDetail(WholeProgram& program, size_t index, const std::string& node) {
  // Looked up anew for each use, since workshops come and go while the driver waits.
  const auto workshops = [] { return BaseComponentManager::Instance->Owner().GetAllBelow<UngroupBehaviour>(); };
  if (workshops().size() <= index) RandomEditor(0).AddScenery();
  program.Driver().WaitFor(
      "the package", [=] { return workshops().size() > index; }, 120);
  // "Bench" becomes "Bench envelope", and a name that the workshop doesn't have throws. The
  // request counts as the user's own.
  workshops()[index]->Nodes().at(node + " envelope")->RequestNodeUngroup(UngroupNode::Cause::User);
  // The next request should meet details that have their ids already.
  program.Driver().WaitFor(
      "the detail", [] { return !UngroupManager::Instance->IsProcessing(); }, 120);
}

// Over the layout that everybody has open, or as a new one. Gives what the platform has of it then.
// A presenter may have been lost before the others heard of a save: then the user is asked about that copy too.
std::string Save(WholeProgram& program, const std::string& how) {
  ProductionLayoutManager& manager = *ProductionLayoutManager::Instance;
  const auto stored = [&] { return Stored(manager.LastLayoutSaveInfo()->ExperienceID); };
  // Read before the save, which replaces it.
  Layout theirs = stored();
  // The marks tell whether the platform's version is the one that this program goes on from. If a
  // colleague has stored mark 17 since, and the open layout still has mark 5, a question must
  // come. A new layout overwrites nothing.
  const bool mustAsk = how != "as-new" && MarkOf(theirs) != MarkOf(OpenLayout());
  // A presenter who has lost the session is an outsider too. The longer mark makes this save a
  // foreign version for those still in it, so their next save has to ask. It comes after the
  // comparison above, which would otherwise find a difference of its own making.
  if (how == "from-outside") MarkOf(OpenLayout()) += "+";
  // Empty until there is an answer, then whether the save worked. The callback refers to it, so
  // this function mustn't return normally before the answer has come.
  std::optional<bool> isSaved;
  const auto onSaved = [&](bool wasSaved) { isSaved = wasSaved; };
  if (how == "as-new") {
    manager.SaveAsNewExperience(false, onSaved, false, false, nullptr);
    World::Get().Find<LayoutSaveCustomNamePanel>()->Confirm();
  } else {
    manager.SaveCurrentExperience(false, onSaved, false);
  }
  const auto hasAnswer = [&] { return isSaved.has_value(); };
  // Either the answer or the question ends the wait. An answer without a question means that the
  // save went through unasked.
  program.Driver().WaitFor(
      "the save", [&] { return hasAnswer() || World::Get().FindObject("NewerCopy"); }, 60);
  const bool isAsked = !isSaved;
  if (mustAsk && !isAsked) throw std::runtime_error("somebody else's version was overwritten without a question");
  // After the loss of a presenter the marks can't tell whether a question is due, as that
  // presenter's save may have gone unheard. Then either course is accepted.
  if (isAsked && !mustAsk && how != "after-loss")
    throw std::runtime_error("a save asks about a version that is no newer one");
  if (isAsked) InteractionMenuManager::Instance->NewerCopyDlg()->Yes();
  program.Driver().WaitFor("the save after a question", hasAnswer, 60);
  if (!*isSaved) throw std::runtime_error("the layout was not saved");
  Lines lines;
  // Asks the manager for the id again, so after a save as new this is the new layout. The lines
  // have the form of DescribeWhatIsSaved, to be compared with it.
  for (const auto& record : stored().Components)
    lines.insert(fmt::format("component {} {}", record->InstanceID, Text(PoseText::ToPosition(record->Position))));
  return fmt::to_string(fmt::join(lines, "\n"));
}

void LoseConnection(WholeProgram& program) {
  NetworkClientMain::Instance->Disconnect();
  // What comes next, such as a save from outside, has to find the connection fully closed.
  program.Driver().WaitFor("the end of the connection", [] { return NetworkClientMain::Instance->HasShutdown(); });
}

void LosePlatform(WholeProgram& program) {
  // Allowed before the fault is set, so that the first failing request already finds it so.
  program.Driver().GetLog().AllowError("Bad Gateway");
  Participant::WayToPlatform().SetFault(FaultyProxy::Fault::BadGateway);
}

// In the browser, which opens for a presenter without a model.
void ChooseLayout(Guid id) {
  // Asks the platform and uses the answer unchecked, so "find-platform" has to come first after a
  // loss.
  const auto hall = WebClientManager::Instance()->GetCADFileAsync(sample_layout::kHall, false).Result().Result;
  MultiUserManager::Instance->LoadModel(*hall, (*hall)->GetExperienceByID(id));
}

// Ids go up as components are added, so the highest belongs to the latest. Null when there are
// none.
ComponentInstance* Newest() {
  const auto components = BaseComponentManager::Instance->GetComponentInstances();
  const auto newest = std::ranges::max_element(components, {}, &ComponentInstance::InstanceId);
  return newest == components.end() ? nullptr : *newest;
}

// Begins a comment on the component that was added last, and gives its text. None for who is still joining.
std::string Write(unsigned number) {
  // An empty answer means that no comment was begun, and Comment leaves it at that.
  if (!LayoutState::Instance().IsLoaded() || !Participant::IsUpToDate() || !CommentsPanel::CanWriteComments())
    return "";
  const ComponentInstance* newest = Newest();
  const auto* part = newest ? newest->Owner().GetBelow<MeshNodeViewModel>() : nullptr;
  if (!part || part->InstanceName().empty()) return "";
  // For a part "Bench" and the number 12 the text is "Bench12". DescribeReview recognises by this
  // beginning whether the comment still hangs on its part.
  const std::string text = fmt::format("{}{}", part->InstanceName(), number);
  CommentsViewModel& comments = *ApplicationManager::Instance().CommentsVM();
  comments.Manager().RemoveHighlight();
  comments.Manager().SetHighlight(part->InstanceName());
  comments.TextComment();
  const auto* page = World::Get().Find<CommentsReviewInterface>(Reach::InactiveToo);
  page->Owner().GetBelow<CommentsMediaDisplay>(Reach::InactiveToo)->CommentTextInputField()->SetText(text);
  // The text is read back from the draft, so what the test expects to find later is what the
  // program has really taken over from the field.
  return comments.Manager().Draft()->text;
}

// Saves all that is asked about meanwhile, but not the session.
void AnswerUntil(WholeProgram& program, const std::function<bool()>& isDone) {
  // Runs with each poll, since one question may lead to the next. The condition comes last, after
  // the questions have been dealt with, so that none is left open at the end.
  const auto answer = [&] {
    if (auto* question = World::Get().Find<UnsavedWorkDialog>()) question->OnSaveButtonPressed();
    if (World::Get().FindObject("NewerCopy")) InteractionMenuManager::Instance->NewerCopyDlg()->Yes();
    if (auto* offer = World::Get().Find<SaveSessionViewModel>()) offer->DontSaveSession();
    return isDone();
  };
  program.Driver().WaitFor("the end of a save", answer, 120);
}

void Send(WholeProgram& program) {
  ApplicationManager::Instance().CommentsVM()->AcceptComment(nullptr, false);
  // Accepting only begins the sending, and the comment may be looked for once it is over.
  AnswerUntil(program, [] { return !ApplicationManager::Instance().CommentsVM()->IsMakingComment(); });
}

// Empty unless this user is the host and has a checklist open. That is the one which gets saved
// when the role or the session is given up.
std::string OpenChecklist() {
  const ChecklistsManager* checklists = ChecklistsManager::Instance;
  return checklists && checklists->IsHost() && checklists->CurrentChecklist() ? checklists->CurrentChecklist()->Name
                                                                              : "";
}

// The presenter begins a checklist, goes on with the open one, or saves it. Gives the name of a saved one.
std::string Check(WholeProgram& program, unsigned number) {
  ChecklistsManager& checklists = *ChecklistsManager::Instance;
  checklists.SetModeActiveState(true);
  if (!checklists.CurrentChecklist()) {
    const auto templates = WebClientManager::Instance()->GetAvailableChecklistsAsync().Result();
    // Odd numbers begin a free checklist, even ones use the first template.
    number % 2 ? checklists.AdhocModeSelected() : checklists.ChecklistIdentifierSelected(templates.Result->front());
    World::Get().FindObject("OpenChecklist", Reach::InactiveToo)->Get<QuestionDialogViewModel>()->Yes();
    AnswerUntil(program, [&] { return checklists.CurrentChecklist() != nullptr; });
    // A new checklist asks for a name, and nothing can be done with it until that is accepted. The
    // number tells the names apart when they are looked for the next day.
    auto& page = *World::Get().Find<ChecklistOverviewPanel>(Reach::InactiveToo);
    page.Owner()
        .GetBelow<InputFieldSelectBehaviour>(Reach::InactiveToo)
        ->InputField()
        ->SetText(fmt::format("Round {}", number));
    page.OnForceNewNameAcceptButtonPressed();
    AnswerUntil(program, [&] { return !page.ChecklistNewNameRequired(); });
  }
  const std::shared_ptr<Checklist> checklist = checklists.CurrentChecklist();
  // The step and its status are taken from different parts of the number, so that they vary
  // independently. With 4 steps, 23 sets step 3 to status 0, as 23 / 7 is 3, and leaves the
  // checklist open, as 23 isn't divisible by 3. 24 sets step 0 and saves.
  checklist->Steps.at(number % checklist->Steps.size())->SetStepStatus(static_cast<StepStatus>(number / 7 % 3));
  if (number % 3) return "";
  checklists.SaveChecklistAndReturn();
  AnswerUntil(program, [&] { return !checklists.CurrentChecklist(); });
  // The local pointer keeps the checklist alive after the manager has let go of it.
  return checklist->Name;
}

// These give the name of the checklist that they save on the way.
std::string HandOver(WholeProgram& program, unsigned client) {
  // Asked first, because afterwards this user is no longer the host and the answer would be empty.
  const std::string checklist = OpenChecklist();
  NetworkClientMain::Instance->ChangeHost(client);
  AnswerUntil(program, [] { return !NetworkClientMain::Instance->IsPresenter(); });
  return checklist;
}
std::string Leave(WholeProgram& program) {
  const std::string checklist = OpenChecklist();
  MultiUserManager::Instance->ExitSession();
  // The manager goes with the session, so a null instance is the sign that leaving is complete.
  AnswerUntil(program, [] { return !MultiUserManager::Instance; });
  return checklist;
}

// What was said to be saved must be there, and lead to the layout.
void JoinSaved(WholeProgram& program, const std::string& name, int port) {
  const auto sessions = WebClientManager::Instance()->GetSavedSessionsAsync(true).Result();
  const auto saved = std::ranges::find(sessions.Result.value(), kSession, &SessionData::name);
  if (saved == sessions.Result->end()) throw std::runtime_error("the session is not among the saved ones");
  // The layout's name comes from the saved session and not from the test, so a session saved with
  // the wrong layout shows as a different scene or a failed join.
  Participant::Join(program, name, port, saved->savedExperienceName);
}

// Gives the same texts and names that the test has gathered while running, one on each line, to be
// looked up there.
std::string DescribeWhatIsStored() {
  Lines lines;
  for (const SessionComment& comment : StoredComments()) lines.insert(comment.Text);
  const auto checklists = WebClientManager::Instance()->GetChecklistInstancesAsync(kSession).Result();
  for (const auto& checklist : checklists.Result.value()) lines.insert(checklist.Name);
  return fmt::to_string(fmt::join(lines, "\n"));
}

// Whoever has the role, but can't have the layout, is asked before that of the others is given up.
void AgreeToGiveUpLayout() {
  QuestionDialogViewModel* question = InteractionMenuManager::Instance->QuestionDlg();
  // Does nothing unless the question is open, so Presenter can ask for it with every poll.
  if (IsWaitingForSave() && question->Owner().IsActiveInHierarchy()) question->Yes();
}

std::string DescribeWhatIsSaved() {
  Lines lines;
  // Describes the scene as it would be after loading, in the words that Save uses for the
  // platform's copy. Components without a record are left out, since a save has nothing of them.
  for (const ComponentInstance* component : BaseComponentManager::Instance->GetComponentInstances())
    if (component->LinkedLayoutData())
      lines.insert(fmt::format("component {} {}", component->InstanceId(), Text(component->LayoutPose().position)));
  // Scenery is described apart, relative to the layout's root. An id of 0 marks what is not listed
  // as a component.
  const SceneObject& layout = BaseComponentManager::Instance->Owner();
  for (const SceneryAssembly* scenery : layout.GetAllBelow<SceneryAssembly>())
    if (scenery->InstanceId() != 0)
      lines.insert(fmt::format("component {} {}", scenery->InstanceId(),
                               Text(Hierarchy::PoseUnder(scenery->Owner(), &layout).position)));
  return fmt::to_string(fmt::join(lines, "\n"));
}

// Runs in the participant's process, while Ask sends the request from the test. A request is a
// verb, a number and a name, and what is left out is 0 or empty: "save" overwrites, "save 0
// as-new" doesn't. A verb that returns nothing of its own runs through to the end and answers with
// an empty text, as an unknown one does. Questions are answered with "yes" or an empty text.
std::string Answer(WholeProgram& program, const std::string& request) {
  std::string verb, name;
  unsigned number = 0;
  std::istringstream(request) >> verb >> number >> name;
  const auto yesIf = [](bool isSo) { return isSo ? "yes" : ""; };
  // Having the role isn't enough: without a loaded layout nothing can be edited. "has-role" asks
  // for the role alone.
  const bool presents = SessionState::Instance().IsPresenter() && LayoutState::Instance().IsLoaded();
  if (verb == "join") Participant::Join(program, name, static_cast<int>(number));
  // A former presenter may still be asked. "nothing" then stands in the history, so that it shows
  // which edits weren't made.
  if (verb == "edit") return presents ? RandomEditor(number, name == "saved").Edit() : "nothing";
  if (verb == "one-of-each") RandomEditor(number).LeaveOneOfEach();
  if (verb == "add") RandomEditor(number).Add();
  if (verb == "undo") UndoManager::Instance().Undo();
  if (verb == "undo-all") UndoManager::Instance().UndoAll();
  if (verb == "ungroup") LoadDetail(program, number, name);
  if (verb == "hand-over") return HandOver(program, number);
  if (verb == "leave") return Leave(program);
  if (verb == "delete-newest") LayoutBehaviour::Instance->DeleteComponentByInstance(Newest(), false, false);
  if (verb == "write") return Write(number);
  if (verb == "send") Send(program);
  if (verb == "check") return Check(program, number);
  if (verb == "create-session") WebClientManager::Instance()->CreateSessionAsync("Ada", kSession, true, {}).Result();
  if (verb == "join-saved") JoinSaved(program, name, static_cast<int>(number));
  if (verb == "stored") return DescribeWhatIsStored();
  if (verb == "remove") ApplicationManager::Instance().LayoutActionListener()->ComponentRemove(number, true);
  if (verb == "save") return Save(program, name);
  if (verb == "saved") return DescribeWhatIsSaved();
  if (verb == "save-outside") SaveFromOutside(Guid::Parse(name).value(), number);
  if (verb == "layout") return LayoutState::Instance().LastLayoutSaveInfo->ExperienceID.ToText();
  if (verb == "lose-connection") LoseConnection(program);
  if (verb == "choose") ChooseLayout(Guid::Parse(name).value());
  if (verb == "lose-platform") LosePlatform(program);
  if (verb == "find-platform") Participant::WayToPlatform().SetFault(FaultyProxy::Fault::None);
  if (verb == "has-failed") return yesIf(HasFailedToLoad(*NetworkClientMain::Instance));
  // Whoever waits for a save must not be told yet of presenting, so each poll checks this as well.
  if (verb == "waits" && IsWaitingForSave()) program.Play("expect no \"You will present*\"");
  if (verb == "waits") return yesIf(IsWaitingForSave());
  if (verb == "agree") AgreeToGiveUpLayout();
  // There is no local user until the join has got far enough. HandOver takes the empty answer as a
  // reason to do nothing.
  if (const UserNetworkBehaviour* user = NetworkClientMain::LocalUser(); verb == "id")
    return user ? std::to_string(user->ClientID()) : "";
  if (verb == "has-role") return yesIf(SessionState::Instance().IsPresenter());
  if (verb == "presents") return yesIf(presents);
  // Empty while changes are still to be loaded or replayed. CatchesUp and AtRest rely on this.
  if (verb == "describe") return Participant::IsUpToDate() ? DescribeScene() : "";
  return "";
}

// The test ------------------------------------------------------------------------------------------------

class ThreeUsersTest : public testing::Test {
 protected:
  void TearDown() override {
    // The seed gives the choices but not the timing, so the list of what was really done helps to
    // understand a failure.
    if (HasFailure()) std::cout << "after " << history << std::endl;
  }
  static bool WaitFor(const std::function<bool()>& condition, double seconds = 120) {
    // The condition is tried before the time is looked at, so it runs at least once, however short
    // the limit.
    for (const Stopwatch watch; !condition(); std::this_thread::sleep_for(std::chrono::milliseconds(100)))
      if (watch.Seconds() > seconds) return false;
    return true;
  }
  static bool CatchesUp(const Participant& user) {
    return WaitFor([&] { return !user.Ask("describe").empty(); });
  }

  void Join(const Participant& user, const std::string& name, const char* how = "join") {
    // Each join gets a relay with its own random faults. The deque keeps earlier relays in place
    // when it grows, so the pointers in relayOf stay valid, and the packets that they dropped can
    // still be counted at the end.
    const LossyRelay& relay = relays.emplace_back(server->Port(), random());
    relayOf[&user] = &relays.back();
    user.Ask(fmt::format("{} {} {}", how, relay.Port(), name));
    // Rejoining doesn't enter a user twice, which would make that user a more likely choice.
    if (!std::ranges::count(users, &user)) users.push_back(&user);
  }
  void Edit(const Participant& presenter, int count) {
    for (int i = 0; i < count; ++i)
      history += presenter.Ask(fmt::format("edit {} {}", random(), isSaved ? "saved" : "")) + ", ";
  }
  std::string Save(const Participant& presenter) const {
    // Once a presenter has been lost, a save may ask without a newer version being visible here.
    return presenter.Ask(isPresenterLost ? "save 0 after-loss" : "save");
  }
  void HandOver(const Participant& from, const Participant& to) {
    const std::string id = to.Ask("id");
    // Handing over to oneself or to someone without an id yet is skipped, and then isn't in the
    // history either.
    if (&from == &to || id.empty()) return;
    stored.insert(from.Ask("hand-over " + id));
    history += "HAND-OVER, ";
  }
  // Once a change of the role is over.
  const Participant& Presenter() {
    const auto presents = [](const Participant* user) {
      // Comes before the other question: someone who has the role may be held up by a dialog, and
      // nobody would present until it is answered.
      user->Ask("agree");
      return !user->Ask("presents").empty();
    };
    const auto find = [&] {
      const auto found = std::ranges::find_if(users, presents);
      // Pointers change places, not participants, so references that a caller holds stay valid.
      if (found != users.end()) std::iter_swap(users.begin(), found);  // asked first from now on
      return found != users.end();
    };
    if (!WaitFor(find)) throw std::runtime_error("nobody presents after " + history);
    return *users.front();
  }

  // Lists what is missing from the second scene with "-" and what is new there with "+". If a
  // version goes from 5 to 7, both "- version 5" and "+ version 7" appear. Equal scenes give an
  // empty text.
  static std::string Difference(const std::string& scene, const std::string& other) {
    std::string lines;
    const std::vector<std::string_view> mine = Split(scene, '\n'), theirs = Split(other, '\n');
    for (const std::string_view line : mine)
      if (!std::ranges::count(theirs, line)) lines += fmt::format("  - {}\n", line);
    for (const std::string_view line : theirs)
      if (!std::ranges::count(mine, line)) lines += fmt::format("  + {}\n", line);
    return lines;
  }
  static void ExpectKept(const std::string& scene, const std::string& later, const std::string& mayDiffer) {
    // Every line of the difference has to begin with one of the given kinds, such as
    // "box|checklist". No difference at all matches too, as the group may occur zero times.
    EXPECT_THAT(Difference(scene, later), testing::MatchesRegex("(  [-+] (" + mayDiffer + ") [^\n]*\n)*"));
  }
  // The scene once nothing glides any more.
  static std::string AtRest(const Participant& user) {
    std::string scene;
    const auto rests = [&] {
      // Two descriptions in a row have to be equal and not empty. The first one is compared with
      // the empty start, so at least two are made, a tenth of a second apart.
      const std::string before = std::exchange(scene, user.Ask("describe"));
      return !scene.empty() && scene == before;
    };
    EXPECT_TRUE(WaitFor(rests));
    return scene;
  }
  // After a rest, so that whatever moves has been moved by the change of the role.
  void HandOverAtRest(const Participant& from, const Participant& to) {
    const std::string scene = AtRest(from);
    HandOver(from, to);
    Presenter();
    // A change of the role may close the box and save the checklist, and may alter nothing else
    // for the one who gives it up.
    ExpectKept(scene, AtRest(from), "box|checklist");
  }
  void ExpectSameScenes() {
    std::string adas, bos, cys;
    const auto areSame = [&] {
      // The three are asked one after another, so a change on its way can make them differ for a
      // moment. That is why the whole comparison is repeated.
      adas = ada.Ask("describe"), bos = bo.Ask("describe"), cys = cy.Ask("describe");
      return !adas.empty() && adas == bos && adas == cys && !adas.starts_with('!');
    };
    // Cy may have joined last and have much to replay, and gets the longer limit for that before
    // the 30 seconds for all three begin.
    ASSERT_TRUE(CatchesUp(cy));
    ASSERT_TRUE(WaitFor(areSame, 30)) << Split(adas, '\n').front() << "\nBo against Ada:\n"
                                      << Difference(adas, bos) << "Cy against Ada:\n"
                                      << Difference(adas, cys);
    // The second number is the height in hundredths, so this finds components at -10. Equal scenes
    // alone wouldn't show that one was left there for everybody.
    EXPECT_THAT(adas, testing::Not(testing::ContainsRegex(" at .-?[0-9]+ -1000 "))) << "one waits below the floor";
    // Collects the first word of each line, to prove at the end that the compared scenes had
    // something of each kind in them.
    for (const std::string_view line : Split(adas, '\n')) described.emplace(Split(line, ' ').front());
  }

  // Has to stay the first member: the processes below inherit the variable when they start. The
  // zone is nine hours ahead of UTC, so a date taken for local time is off by that much.
  const int zone = setenv("TZ", "JST-9", 1);  // a date that loses its zone shows
  const PlatformProcess platform = PlatformProcess::WithSamples();
  const Participant ada{Answer, platform.Address()}, bo{Answer, platform.Address()}, cy{Answer, platform.Address()};
  // Optional, so that the server can be ended and replaced by a new one for the next day.
  std::optional<SessionServerProcess> server{std::in_place};
  std::vector<const Participant*> users;  // who have begun to join
  std::deque<LossyRelay> relays;
  std::map<const Participant*, LossyRelay*> relayOf;  // that they joined through last
  // Begins with the same default seed in each test, so the relays are repeatable. RandomEditsTest
  // sets its own.
  std::mt19937 random;
  std::string history;
  bool isSaved = false, isPresenterLost = false;
  Lines described;  // the kinds of lines that were compared
  Lines stored;     // comments, and names of checklists
};

// The ids of details are never sent: each user has to count as the presenter did.
TEST_F(ThreeUsersTest, DetailsHaveTheSameIdsForEverybody) {
  Join(ada, "Ada");
  ASSERT_TRUE(CatchesUp(ada));
  Join(bo, "Bo");
  ASSERT_TRUE(CatchesUp(bo));
  // Undoing and removing are among the steps because ids that were used up mustn't be counted
  // differently afterwards, and the save because a newcomer starts counting from there. Bo follows
  // step by step, while Cy gets everything at once at the end.
  for (const char* edit : {"ungroup 0 Bench", "undo", "remove 32767", "add 1", "ungroup 0 Bench", "add 2",
                           "ungroup 1 Bench", "ungroup 0 Trolley", "save", "add 3", "ungroup 1 Trolley"}) {
    ada.Ask(edit);
    ASSERT_TRUE(CatchesUp(ada));
  }
  Join(cy, "Cy");
  ASSERT_NO_FATAL_FAILURE(ExpectSameScenes());
  // Without this the scenes could agree because the details are missing for all three.
  EXPECT_THAT(cy.Ask("describe"), testing::HasSubstr("tool-trolley.bin"));
}

// The server gives the role to whoever has been there longest: here to Bo, who can't have the layout as the others do.
TEST_F(ThreeUsersTest, NobodysWorkGoesWithAPresenterWhoIsLost) {
  const Participant colleague{Answer, platform.Address()};
  const auto says = [](const Participant& user, const char* question) {
    return WaitFor([&] { return !user.Ask(question).empty(); });
  };
  Join(ada, "Ada");
  ASSERT_TRUE(CatchesUp(ada));
  // Comes before the join, so that Bo enters the session but can't load the layout.
  bo.Ask("lose-platform");
  Join(bo, "Bo");
  ASSERT_TRUE(says(bo, "has-failed"));
  bo.Ask("find-platform");
  Join(cy, "Cy");
  ASSERT_TRUE(CatchesUp(cy));
  ada.Ask("add 1");
  // The session now has an unsaved component, and the platform a version that nobody in the
  // session has. Neither alone gives Bo the scene of the others.
  colleague.Ask("save-outside 1 " + sample_layout::kId.ToText());
  HandOver(ada, bo);
  // Bo waits for a save, and Ada keeps the role until then.
  ASSERT_TRUE(says(bo, "waits") && says(ada, "has-role") && CatchesUp(cy));
  const std::string scene = cy.Ask("describe");

  ada.Ask("lose-connection");
  // Bo would be next by time in the session, yet the role has to reach Cy, who is the one left
  // with the layout.
  ASSERT_TRUE(says(cy, "presents"));
  EXPECT_EQ(cy.Ask("describe"), scene);
}

class RandomEditsTest : public ThreeUsersTest, public testing::WithParamInterface<unsigned> {
 protected:
  void SaveSomehow(const Participant& presenter) {
    // One save in three makes a new layout. The id of whichever is open afterwards is remembered,
    // so that colleagues can later overwrite earlier layouts too.
    const bool isNew = random() % 3 == 0;
    isNew ? presenter.Ask("save 0 as-new") : Save(presenter);
    layouts.insert(presenter.Ask("layout"));
    isSaved = true;
    history += isNew ? "SAVE AS NEW, " : "SAVE, ";
  }
  // Any that the session has or had open.
  void SaveFromOutside() {
    // The set begins with the sample's id and nothing is taken out, so the remainder has a divisor
    // above zero.
    const std::string layout = *std::next(layouts.begin(), random() % layouts.size());
    colleague.Ask(fmt::format("save-outside {} {}", random(), layout));
    history += "SAVE FROM OUTSIDE, ";
  }
  // Then saves, as the message about it advises, and joins again.
  void LoseAndSave(const Participant& presenter) {
    history += "LOSE THE PRESENTER, WHO SAVES, ";
    // The comment is begun but not sent. Its text is expected to be stored all the same, because
    // leaving asks about unsaved work and the answer is to save it.
    stored.insert(presenter.Ask(fmt::format("write {}", random())));
    presenter.Ask("lose-connection");
    presenter.Ask("save 0 from-outside");
    stored.insert(presenter.Ask("leave"));
    Join(presenter, "Di");
  }
  void Comment(const Participant& user) {
    const std::string text = user.Ask(fmt::format("write {}", random()));
    // This user is still joining or has nothing to comment on.
    if (text.empty()) return;
    history += "COMMENT, ";
    user.Ask("send");
    stored.insert(text);
  }
  // A third one keeps what they all had open, whoever presents it then.
  void LosePresenter(const Participant& presenter, const Participant& next) {
    std::string scene;
    const auto hasSame = [&](const Participant* user) {
      // Looks for a third user whose scene equals the presenter's at this moment. It has to happen
      // before the role changes hands, and the scene of the last one asked stays for the
      // comparison.
      if (user == &presenter || user == &next) return false;
      scene = user->Ask("describe");
      return !scene.empty() && scene == presenter.Ask("describe");
    };
    const auto third = std::ranges::find_if(users, hasSame);
    HandOver(presenter, next);
    history += "PRESENTER REJOINS, ";
    Join(presenter, "Di");
    isPresenterLost = true;
    // If the third is still catching up, or there is none, there is nothing to compare with.
    if (third == users.end()) return;
    const Participant& witness = **third;
    Presenter();
    // Only a real change of hands saves the checklist on the way. If both are the same user, no
    // role was handed over and the checklist must survive.
    ExpectKept(scene, AtRest(witness), &presenter == &next ? "box" : "box|checklist");
  }
  // For a newcomer the layout begins with what the others have saved.
  void LetNewcomerUndoAll(const Participant& presenter, const Participant& somebody) {
    if (&presenter == &somebody) return;
    // The newcomer begins with this save and replays what came after. Undoing everything as
    // presenter then tests a stack that was built by replaying, and the role goes back so that the
    // old presenter's stack is tested against it.
    SaveSomehow(presenter);
    AtRest(presenter);  // until the server has heard of the save
    Join(somebody, "Di");
    ASSERT_TRUE(CatchesUp(somebody));
    HandOverAtRest(presenter, somebody);
    Presenter().Ask("undo-all");
    history += "UNDO ALL, ";
    HandOverAtRest(Presenter(), presenter);
  }
  // The old presenter gives up waiting for the server's answer, and presents again until that comes.
  void HandOverOnStalledLine(const Participant& presenter, const Participant& somebody) {
    if (&presenter == &somebody) return;
    history += "STALL, ";
    HandOver(presenter, somebody);
    // Stalled only after the role has been given up, so that the request is on its way and the
    // answer is held back. After 4 of the 5 seconds the presenter has had time to take the role
    // back, and the two edits fall into the last second. If it hasn't, Edit answers "nothing".
    relayOf.at(&presenter)->Stall(std::chrono::seconds(5));
    std::this_thread::sleep_for(std::chrono::seconds(4));
    Edit(presenter, 2);
  }
  // Gets the role without having been able to load anything, and chooses what the others have open.
  void PresentWithoutLayout(const Participant& presenter, const Participant& somebody) {
    if (&presenter == &somebody) return;
    history += "NO DOWNLOAD, ";
    somebody.Ask("lose-platform");
    Join(somebody, "Di");
    const auto hasFailed = [&] { return !somebody.Ask("has-failed").empty(); };
    // A rejoining user may need no download, having a copy already, or may wait for a save. Then
    // the case can't be played, and only the platform is brought back.
    const auto hasKeptCopy = [&] { return !(somebody.Ask("describe") + somebody.Ask("waits")).empty(); };
    ASSERT_TRUE(WaitFor([&] { return hasFailed() || hasKeptCopy(); }) && CatchesUp(presenter));
    if (!hasFailed()) return static_cast<void>(somebody.Ask("find-platform"));
    // Asked before the role goes, so that both belong to the same moment.
    const std::string scene = presenter.Ask("describe"), layout = presenter.Ask("layout");
    HandOver(presenter, somebody);
    ASSERT_TRUE(WaitFor([&] { return !somebody.Ask("has-role").empty(); }));
    // The choice has to be loaded from the platform, so it must be reachable again before it is
    // made.
    somebody.Ask("find-platform");
    somebody.Ask("choose 0 " + layout);
    Presenter();  // again the one before, if somebody has saved from outside meanwhile
    ExpectKept(scene, AtRest(presenter), "box|checklist");
  }

  const Participant colleague{Answer, platform.Address()};  // never joins
  std::set<std::string> layouts{sample_layout::kId.ToText()};
};

TEST_P(RandomEditsTest, EverybodyEndsWithTheSameScene) {
  // From here on all choices, relay faults and edits follow from the seed.
  random.seed(GetParam());
  colleague.Ask("create-session");
  // The session thus begins with a marked version, and the first save has a mark to compare.
  SaveFromOutside();
  Join(ada, "Ada");
  ASSERT_TRUE(CatchesUp(ada));
  Join(bo, "Bo");

  // Whoever takes over or leaves may still be joining, and the edits go on while the others load and replay.
  constexpr unsigned kSteps = 300;
  // Lies between 0 and 299, so Cy joins in every run, sometimes with hardly anything to replay and
  // sometimes with nearly all.
  const unsigned joinsAfter = random() % kSteps;
  for (unsigned step = 0; step < kSteps; ++step) {
    if (step == joinsAfter) Join(cy, "Cy"), history += "JOIN, ";
    // Waits until somebody presents, so each step starts with a settled role. The other user is
    // drawn from all who have begun to join and may be the presenter, which the steps below have
    // to allow for.
    const Participant &presenter = Presenter(), &somebody = *users[random() % users.size()];
    // 22 of the 160 numbers are special events, which makes about 41 in 300 steps. The others are
    // single edits, so that there is work at stake whenever something happens.
    switch (random() % 160) {
      case 0:
        HandOver(presenter, somebody);
        break;
      case 1:
        HandOverAtRest(presenter, somebody);
        break;
      case 2:
      case 3:
        history += "REJOIN, ";
        Join(somebody, "Di");
        // Rejoining as the presenter loses the session its presenter without a handover, and saves
        // may then ask more than the marks explain.
        isPresenterLost = isPresenterLost || &somebody == &presenter;
        break;
      case 4:
      case 5:
      case 6:
        SaveSomehow(presenter);
        break;
      case 7:
      case 8:
        SaveFromOutside();
        break;
      case 9:
        LoseAndSave(presenter);
        break;
      case 10:
        HandOverOnStalledLine(presenter, somebody);
        break;
      case 11:
        ASSERT_NO_FATAL_FAILURE(PresentWithoutLayout(presenter, somebody));
        break;
      case 12:
      case 13:
        ASSERT_NO_FATAL_FAILURE(LosePresenter(presenter, somebody));
        break;
      case 14:
      case 15:
        Comment(somebody);
        break;
      case 16:
      case 17:
      case 18:
      case 19:
        history += "CHECKLIST, ";
        // Empty unless this step has saved the checklist.
        stored.insert(presenter.Ask(fmt::format("check {}", random())));
        break;
      case 20:
      case 21:
        ASSERT_NO_FATAL_FAILURE(LetNewcomerUndoAll(presenter, somebody));
        break;
      default:
        Edit(presenter, 1);
    }
  }
  Save(Presenter());  // who came after a save from outside has waited for this
  ASSERT_NO_FATAL_FAILURE(ExpectSameScenes());

  // The last one to join puts the undo stacks to use.
  HandOverAtRest(Presenter(), cy);
  const Participant& last = Presenter();
  Edit(last, 40);
  // Random edits might leave out a kind, and the check of the kinds below would then fail by
  // chance.
  last.Ask("one-of-each");
  ASSERT_NO_FATAL_FAILURE(ExpectSameScenes());
  EXPECT_THAT(described, testing::IsSupersetOf({"component", "line", "ruler", "saved", "undo", "waypoint"}));
  // What the platform has stored has to match what the last presenter sees.
  EXPECT_EQ(Save(last), last.Ask("saved"));
  // Proves that the network was really bad, as the agreement would mean little otherwise.
  EXPECT_TRUE(std::ranges::any_of(relays, [](const LossyRelay& relay) { return relay.Dropped() > 0; }));

  // The next day, what is added gets the id of what was deleted.
  Comment(last);
  // This is the component that the comment was just made on. Tomorrow's additions can get its id,
  // and a comment that moved over to one of them would be marked with "!" in the description.
  last.Ask("delete-newest");
  Save(last);
  for (const Participant* user : users) stored.insert(user->Ask("leave"));
  server->Signal(SIGTERM);
  // The new server knows nothing of the old session, so all that is found from here on came
  // through the platform.
  server.emplace();
  // Only the first one needs the saved session. The others join the one that runs again.
  Join(ada, "Ada", "join-saved");
  ASSERT_TRUE(CatchesUp(ada));
  for (const char* add : {"add 1", "add 2", "add 3"}) ada.Ask(add);
  Join(bo, "Bo");
  Join(cy, "Cy");
  ASSERT_NO_FATAL_FAILURE(ExpectSameScenes());
  // Many requests answer with an empty text when nothing was saved, and that would be looked for
  // as a line.
  stored.erase("");
  const std::string found = ada.Ask("stored");
  EXPECT_THAT(Split(found, '\n'), testing::IsSupersetOf(stored));
}

unsigned Setting(const char* name, unsigned otherwise) {
  const char* value = std::getenv(name);
  // A value that isn't a number throws, which ends the program at its start and doesn't test other
  // seeds than those asked for.
  return value ? std::stoul(value) : otherwise;
}

// Defined before the tests are instantiated, which within one source file also means initialised
// before. The end of the range is excluded: from 200 with 2 seeds gives 200 and 201.
const unsigned kFirstSeed = Setting("RANDOM_EDITS_FROM", 0);
INSTANTIATE_TEST_SUITE_P(Seed, RandomEditsTest,
                         testing::Range(kFirstSeed, kFirstSeed + Setting("RANDOM_EDITS_SEEDS", 2)));

}  // namespace
