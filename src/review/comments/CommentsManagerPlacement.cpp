// CommentsManager: what a trigger press on a part does in the three comment modes, and where labels are pinned.

#include "engine/core/Log.h"
#include "engine/core/World.h"
#include "engine/math/Math.h"
#include "engine/render/Camera.h"
#include "input/pointer/GazeManager.h"
#include "input/pointer/GazeRayHandler.h"
#include "layoutmodel/components/ComponentInstance.h"
#include "layoutmodel/components/SceneryAssembly.h"
#include "manipulation/Pointer.h"
#include "model/tree/AssemblyManager.h"
#include "model/tree/MeshNodeViewModel.h"
#include "review/comments/CommentIndicatorViewModel.h"
#include "review/comments/CommentsManager.h"
#include "review/comments/CommentsViewModel.h"
#include "review/comments/ICommentsSession.h"
#include "review/comments/panel/CommentsPanel.h"
#include "review/comments/placed/CommentAttachment.h"
#include "review/comments/placed/StickyNoteComment.h"
#include "shell/ApplicationManager.h"
#include "shell/SceneObjectExtensions.h"
#include "shell/StringExtensions.h"
#include "web/WebClientManager.h"

using namespace engine;

namespace brindlow {

namespace {

// Metres from the surface to a new label, so that it doesn't hide what it is about.
constexpr float kLabelLift = 0.2f, kLabelApproach = 0.15f;

// A component of a layout is commented on as a whole.
MeshNodeViewModel& CommentablePart(MeshNodeViewModel& node) {
  const auto* instance = node.Owner().GetInParents<ComponentInstance>();
  // Outside a layout, and within scenery, the pressed node itself is the part.
  if (!instance || instance->Scenery()) return node;
  MeshNodeViewModel* top = instance->Owner().GetBelow<MeshNodeViewModel>();
  // A top node without an instance name can't be found again by path, so the first direct child
  // that has a MeshNodeViewModel stands in for it; failing that, the top node is used after all.
  if (!top->InstanceName().empty()) return *top;
  for (const SceneObject* child : top->Owner().Children())
    if (auto* part = child->Get<MeshNodeViewModel>()) return *part;
  return *top;
}

// The mesh that the path's last segment names, else the part itself.
SceneObject& PinNode(MeshNodeViewModel& part, const std::string& path) {
  SceneObject* mesh =
      TransformExtensions::FindTransformInDescendents(&part.Owner(), CommentsManager::ExtractLastName(path));
  return mesh ? *mesh : part.Owner();
}

}  // namespace

// Modes ---------------------------------------------------------------------------------------------------

// They also keep the viewer from naming the parts under the ray.
void CommentsManager::InstallMeshNodeActions(void (CommentsManager::*select)(MeshNodeViewModel*)) {
  // The three modes differ in the select handler alone; the gaze handlers are the same for all of
  // them.
  ApplicationManager& hub = ApplicationManager::Instance();
  hub.OnSelectMeshNode.Set(this, std::bind_front(select, this));
  hub.OnGazeEnterMeshNode.Set(this, [this](MeshNodeViewModel* node, IGazeRay*) { ComponentGazeEnter(node); });
  hub.OnGazeExitMeshNode.Set(this, [this] { ComponentGazeExit(); });
}

void CommentsManager::NullifyMeshNodeActions() {
  ApplicationManager& hub = ApplicationManager::Instance();
  hub.OnSelectMeshNode.Clear();
  hub.OnGazeEnterMeshNode.Clear();
  hub.OnGazeExitMeshNode.Clear();
  // No exit event will reach this class any more, so an indicator that is showing has to be hidden
  // here.
  ComponentGazeExit();
}

void CommentsManager::UpdatePartSelectMode(bool isOn) {
  if (isOn) return InstallMeshNodeActions(&CommentsManager::ComponentSelect);
  NullifyMeshNodeActions();
  // While a draft exists, the highlight stays on the part that was selected for it.
  if (!draft_) ClearHighlightToggle();
}

void CommentsManager::UpdatePartAttachMode(bool isOn) {
  if (isOn) return InstallMeshNodeActions(&CommentsManager::ComponentAttach);
  if (commentsPanel_->IsShowing()) DiscardWaitingLabel();  // else the comment goes on when the panel comes back
  NullifyMeshNodeActions();
}

void CommentsManager::UpdateStickyNoteMode(bool isOn) {
  isOn ? InstallMeshNodeActions(&CommentsManager::PlaceStickyNoteOnComponent) : NullifyMeshNodeActions();
}

void CommentsManager::ComponentGazeEnter(MeshNodeViewModel* node) {
  // Looked up by the commentable part, since IndexComment files comments under the part that their
  // path names: looking at one mesh of a layout component asks for the comments on the whole
  // component. The other branch hides the indicator, also when the ray passes straight from a
  // commented part to one without comments.
  if (node && commentsPanel_->IsShowing() && comments_.contains(CommentablePart(*node).Key()))
    commentIndicator_->Show();
  else
    ComponentGazeExit();
}

void CommentsManager::ComponentGazeExit() {
  if (commentIndicator_) commentIndicator_->Hide();
}

void CommentsManager::ComponentSelect(MeshNodeViewModel* node) {
  if (isIgnoringSelections_ || !node) return;
  const auto* instance = node->Owner().GetInParents<ComponentInstance>();
  // Comes before CommentablePart, which looks for the node's ComponentInstance again, so the name
  // is read with the instance in place.
  if (SceneryAssembly* scenery = instance ? instance->Scenery() : nullptr)
    ComponentInstance::EnsureComponentInstance(node->Owner(), scenery->Owner());
  const std::string name = CommentablePart(*node).InstanceName();
  if (name != selectedComponentName_) RemoveHighlight();  // or a part that the presenter has selected would go off
  // Suppose that a follower sees the presenter's "12:Frame:" and has selected nothing. The first
  // press removes that highlight above and sets it anew as the user's own. The second finds the
  // name equal to the user's own, so this call toggles it off and RestoreHighlight at the end
  // shows the presenter's again.
  SetHighlight(name);
  // Taken from the state and not from SetHighlight's result, which is false for a part that was
  // selected while a comment's part is highlighted.
  selectedComponentName_ = highlightedComponent_ ? highlightedComponent_->InstanceName : "";
  if (ICommentsSession::Instance) ICommentsSession::Instance->SelectComponent(selectedComponentName_);
  if (commentsPanel_->PartCommentsToggleOn())
    highlightedComponent_ ? ShowCommentsForHighlightedComponent() : ShowAllComments();
  // Last, because it may put the presenter's part into highlightedComponent_, and the listing
  // above would then show that part's comments instead of all.
  if (!highlightedComponent_) RestoreHighlight();
}

// At most one label waits at a time: a further press throws away the previous one and pins a new
// one. BeginDraft takes it over when the comment is begun.
void CommentsManager::ComponentAttach(MeshNodeViewModel* node) {
  if (isIgnoringSelections_ || !node) return;
  DiscardWaitingLabel();
  auto& label = dynamic_cast<CommentAttachment&>(MakeLabel(*attachmentTemplate_));
  PinAtPointer(*node, label);
  waitingLabel_ = &label;
  label.SetOverlayMessage("Comment will be placed here");
}

void CommentsManager::PlaceStickyNoteOnComponent(MeshNodeViewModel* node) {
  if (isIgnoringSelections_ || !node) return;
  auto& note = dynamic_cast<StickyNoteComment&>(MakeLabel(*stickyNoteTemplate_));
  // A note never becomes waitingLabel_, so DiscardWaitingLabel doesn't remove it when another
  // label is placed or a comment is reviewed.
  SetUpPlacedComment(*node, note);
  note.BeginTyping();
  commentsPanel_->ClearMenuToggles();
}

// New labels ----------------------------------------------------------------------------------------------

BasePlacedComment& CommentsManager::MakeLabel(Template& kind) {
  BasePlacedComment& label = *kind.Make(placedCommentsContainer_)->Get<BasePlacedComment>();
  // Done before the label is handed out, so callers can pin it at once.
  label.Initialise();
  return label;
}

// Pins to the node that a listing will find by the same path, also where meshes share a name.
void CommentsManager::PinAtPointer(MeshNodeViewModel& node, BasePlacedComment& placed) {
  MeshNodeViewModel& part = CommentablePart(node);
  const SceneObject* hit = Pointer::Ray()->FocusedObject();
  std::string meshName = (hit ? *hit : node.Owner()).Name();
  // A colon separates the segments of a path: a mesh called "Bolt:2" would otherwise add two
  // segments, and the last would be "2".
  std::ranges::replace(meshName, ':', '_');
  // Overwrites all the CommentPlace fields, so it has to come before the values that are set one
  // by one below.
  static_cast<CommentPlace&>(placed) = PlaceAtPointer();
  placed.PlacementType = COMMENT_ATTACHED_TO_PART;
  placed.ComponentName = part.InstanceName();
  placed.ComponentPathExtension = meshName + ":";
  // For example "12:Frame:" and "Bolt:" give "12:Frame:Bolt:", whose last segment PinNode looks
  // for below the part.
  placed.ComponentInstance = placed.ComponentName + placed.ComponentPathExtension;

  const Vec3 point = Pointer::Ray()->Position();
  MeshNodeViewModel* listedPart = FindPart(placed.ComponentName);
  // FindPart may return a different node from the pressed one when names repeat. The point has to
  // be measured from the node found by path, because a later listing reads it in that node's
  // frame. The pressed part serves if the path finds nothing.
  SceneObject& pinNode = PinNode(listedPart ? *listedPart : part, placed.ComponentInstance);
  placed.SetAttachmentPointParent(pinNode);
  placed.SetAttachmentPointLocalPosition(pinNode.ToLocal(point));
  // Replaces PlaceAtPointer's value, which was measured from the root. RestorePlacedComment and
  // PinNotesAgain multiply by the same scale to get back to the pin node's local position.
  placed.ModelPosition = placed.GetAttachmentPointLocalPosition() / CommentUnitScale();
  const Vec3 toHead = Camera::Main()->Owner().Position() - point;
  // Raised 0.2 m and brought 0.15 m nearer to the viewer. With the head level with the point, the
  // label ends up 0.25 m from it.
  placed.SetAttachmentDisplayOffsetPosition(kUp * kLabelLift + Normalized(toHead) * kLabelApproach);
  placed.DisplayOffset = placed.DraggableAnnotationHandler()->Offset();
}

void CommentsManager::SetUpPlacedComment(MeshNodeViewModel& node, BasePlacedComment& placed) {
  PinAtPointer(node, placed);
  // After PinAtPointer, which marks whatever it pins as attached to a part.
  placed.PlacementType = COMMENT_STICKY_NOTE;
  // PlaceAtPointer divided by this scale, and multiplying takes that back. ModelPosition isn't
  // touched and stays divided.
  if (placed.UserPosition) *placed.UserPosition *= CommentUnitScale();  // notes store it in metres
}

// Hangs on nothing, until it is sent or rejected.
Routine CommentsManager::PlaceNoteAgain(CommentPlace place, std::string text, Vec3 point) {
  // The arguments are taken by value because the routine goes on after RestoreNote has returned.
  co_await NextFrame();
  auto& note = dynamic_cast<StickyNoteComment&>(MakeLabel(*stickyNoteTemplate_));
  static_cast<CommentPlace&>(note) = std::move(place);
  // The part may not be loaded at this time, so the note hangs on the container at its old world
  // point. PinNotesAgain recognises it by this parent and moves it to its part once a listing
  // finds the parts there.
  note.SetAttachmentPointParent(*placedCommentsContainer_);
  note.SetAttachmentPointLocalPosition(placedCommentsContainer_->ToLocal(point));
  note.SetAttachmentDisplayOffsetPosition(note.DisplayOffset.value_or(Vec3(0)));
  note.SetTypedText(text);
}

void CommentsManager::RestoreNote(CommentPlace place, std::string text, Vec3 point) {
  if (Owner().IsActiveInHierarchy()) StartRoutine(PlaceNoteAgain(std::move(place), std::move(text), point));
}

// The model may stand elsewhere now.
void CommentsManager::PinNotesAgain() {
  const std::shared_ptr<CADFile>& model = ApplicationManager::Instance().CurrentBaseCADFile();
  for (BasePlacedComment* note : unsubmittedComments_) {
    const SceneObject* pin = note ? note->DraggableAnnotationHandler()->AnnotationLineStart() : nullptr;
    // Leaves alone the notes that already hang on a mesh, and those that belong to a model other
    // than the open one.
    if (!pin || pin->Parent() != placedCommentsContainer_.Get() || !model || note->ModelId != model->Id) continue;
    MeshNodeViewModel* part = FindPart(note->ComponentName);
    // A note whose part isn't found keeps hanging on the container and gets another chance at the
    // next listing.
    if (!part || !note->ModelPosition) continue;
    note->SetAttachmentPointParent(PinNode(*part, note->ComponentInstance));
    note->SetAttachmentPointLocalPosition(*note->ModelPosition * CommentUnitScale());
  }
}

// Labels and their records --------------------------------------------------------------------------------

BasePlacedComment* CommentsManager::CurrentCommentAttachment() const {
  // The draft's label comes first, then one that waits for a draft, then that of the comment in
  // review; null if there is none of these.
  if (draft_ && draft_->label) return draft_->label;
  return waitingLabel_ ? waitingLabel_.Get() : FindPlacedComment(commentInReview_);
}

void CommentsManager::DiscardWaitingLabel() {
  if (BasePlacedComment* label = std::exchange(waitingLabel_, nullptr)) Owner().World().Destroy(&label->Owner());
}

void CommentsManager::SetCurrentCommentInReview(Guid id) {
  // A waiting label would otherwise be returned by CurrentCommentAttachment ahead of the reviewed
  // comment's own.
  DiscardWaitingLabel();
  commentInReview_ = id;
}

void CommentsManager::OnAttachmentCommentUploadComplete(Guid id) {
  // Taken out of the draft so that ClearData, which destroys the draft's label, leaves this one
  // standing as the uploaded comment's label.
  BasePlacedComment* label = draft_ ? std::exchange(draft_->label, nullptr) : nullptr;
  if (!label) return;
  StartRoutine(LinkPlacedComment(id, label));
  commentsPanel_->ClearMenuToggles();
}

Task<> CommentsManager::LinkPlacedComment(Guid id, Placed placed) {
  // Set before the request, because a listing may run while it is awaited: RestorePlacedComment
  // then recognises the label by this id and links it instead of making a second one.
  placed->UploadedId = id;
  const Reply<SessionComment> reply = co_await WebClientManager::Instance()->GetCommentAsync(id.ToText());
  if (!reply.Error.empty()) co_return Log::Error("Error getting comment with ID {}: {}", id.ToText(), reply.Error);
  // The label may have been destroyed during the wait, so the handle is tested again before it is
  // used.
  if (!reply || !placed || placed->LinkedComment()) co_return;  // a listing may have linked it first
  Link(*placed, *reply.Result, PartPathOf(*reply.Result));
}

// Moves a label from the unsubmitted ones to those filed by comment id, where UpdatePlacedComments
// finds it.
void CommentsManager::Link(BasePlacedComment& label, const SessionComment& comment, const std::string& part) {
  label.SetLinkedComment(comment, PartNameOf(part));
  placedComments_[comment.Id] = &label;
  RemoveUnsubmittedComment(label);
}

void CommentsManager::RestorePlacedComment(const SessionComment& comment, MeshNodeViewModel& part) {
  for (BasePlacedComment* unlinked : unsubmittedComments_)
    if (unlinked && unlinked->UploadedId == comment.Id) return Link(*unlinked, comment, part.InstanceName());

  const bool isNote = comment.PlacementType == COMMENT_STICKY_NOTE;
  BasePlacedComment& label = MakeLabel(isNote ? *stickyNoteTemplate_ : *attachmentTemplate_);
  if (auto* note = dynamic_cast<StickyNoteComment*>(&label)) note->SetCommentText(comment.Text, true);
  // Mirrors PinAtPointer: the same path leads to the same kind of pin node, and the stored
  // position, kept as text in the record, is scaled back into that node's frame.
  label.SetAttachmentPointParent(PinNode(part, comment.ComponentInstanceId));
  label.SetAttachmentPointLocalPosition(CommentUnitScale() * StringExtensions::ToVector3(comment.ModelPosition));
  label.SetAttachmentDisplayOffsetPosition(StringExtensions::ToVector3(comment.DisplayOffset));
  label.SetInitialValues(comment);
  Link(label, comment, part.InstanceName());
}

BasePlacedComment* CommentsManager::FindPlacedComment(Guid id) const {
  const auto found = placedComments_.find(id);
  // Null for an unknown id and also for a label that has been destroyed while its entry remained.
  return found != placedComments_.end() ? found->second.Get() : nullptr;
}

std::vector<BasePlacedComment*> CommentsManager::GetAllCommentsInWorld() const {
  std::vector<BasePlacedComment*> all(unsubmittedComments_.begin(), unsubmittedComments_.end());
  for (const auto& [id, placed] : placedComments_) all.push_back(placed);
  // Both collections can hold handles whose label is gone; callers get none of these.
  std::erase(all, nullptr);
  return all;
}

void CommentsManager::AddUnsubmittedComment(BasePlacedComment& placed) {
  unsubmittedComments_.emplace_back(&placed);
}

void CommentsManager::RemoveUnsubmittedComment(const BasePlacedComment& placed) {
  // Also sweeps out the entries of labels that were destroyed without being removed from the list.
  std::erase_if(unsubmittedComments_, [&](const Placed& entry) { return !entry || entry.Get() == &placed; });
}

}  // namespace brindlow
