// BaseCommentsManager: what a trigger press on a part does in the three comment modes, and where labels are pinned.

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
#include "review/comments/BaseCommentsManager.h"
#include "review/comments/CommentIndicatorViewModel.h"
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
constexpr float kUnpointedDistance = 2;  // metres ahead, for a comment that points at nothing

const SceneObject& Head() {
  return Camera::Main()->Owner();
}

// The root's own rotation is undone first, so the angles still fit after the model has been
// turned. With the root turned 90 degrees about the vertical and the head 120 about the same axis,
// 30 remain.
Vec3 HeadAnglesIn(const SceneObject& root) {
  return ToAngles(glm::inverse(root.Rotation()) * Head().Rotation());
}

// A component of a layout is commented on as a whole.
MeshNodeViewModel& CommentablePart(MeshNodeViewModel& node) {
  const auto* instance = node.Owner().GetInParents<ComponentInstance>();
  if (!instance || instance->Scenery()) return node;
  MeshNodeViewModel* top = instance->Owner().GetBelow<MeshNodeViewModel>();
  if (!top->InstanceName().empty()) return *top;
  // A top without an instance name gives a comment nothing to refer to, so the first direct child
  // that is a part stands in for it. If there is none, the nameless top is returned and callers
  // get an empty name.
  for (const SceneObject* child : top->Owner().Children())
    if (auto* part = child->Get<MeshNodeViewModel>()) return *part;
  return *top;
}

// The mesh that the path's last segment names, else the part itself.
SceneObject& PinNode(MeshNodeViewModel& part, const std::string& path) {
  SceneObject* mesh =
      TransformExtensions::FindTransformInDescendents(&part.Owner(), BaseCommentsManager::ExtractLastName(path));
  return mesh ? *mesh : part.Owner();
}

}  // namespace

// Modes ---------------------------------------------------------------------------------------------------

void BaseCommentsManager::InstallMeshNodeActions(void (BaseCommentsManager::*select)(MeshNodeViewModel*)) {
  ApplicationManager& hub = ApplicationManager::Instance();
  hub.OnSelectMeshNode.Set(this, std::bind_front(select, this));
  hub.OnGazeEnterMeshNode.Set(this, [this](MeshNodeViewModel* node, IGazeRay*) { ComponentGazeEnter(node); });
  hub.OnGazeExitMeshNode.Set(this, [this] { ComponentGazeExit(); });
}

// Clears the hub actions whichever mode filled them. On a change of mode the old one therefore has
// to be switched off before the new one is switched on, or the new handlers go too.
void BaseCommentsManager::NullifyMeshNodeActions() {
  ApplicationManager& hub = ApplicationManager::Instance();
  hub.OnSelectMeshNode.Clear();
  hub.OnGazeEnterMeshNode.Clear();
  hub.OnGazeExitMeshNode.Clear();
  // The exit event can no longer arrive once its handler is cleared, so an indicator that is
  // showing has to be hidden here.
  ComponentGazeExit();
}

void BaseCommentsManager::UpdatePartSelectMode(bool isOn) {
  if (isOn) return InstallMeshNodeActions(&BaseCommentsManager::ComponentSelect);
  NullifyMeshNodeActions();
  // During a recording the highlight stays, because CaptureUserAndPointer takes the comment's part
  // name from it.
  if (!commentsVM_->IsRecording()) ClearHighlightToggle();
}

void BaseCommentsManager::UpdatePartAttachMode(bool isOn) {
  if (isOn) return InstallMeshNodeActions(&BaseCommentsManager::ComponentAttach);
  DiscardAttachmentInProgress();
  NullifyMeshNodeActions();
}

void BaseCommentsManager::UpdateStickyNoteMode(bool isOn) {
  isOn ? InstallMeshNodeActions(&BaseCommentsManager::PlaceStickyNoteOnComponent) : NullifyMeshNodeActions();
}

// Looks up the commentable part rather than the mesh gazed at, so a bolt inside a component brings
// up the indicator for a comment on the whole component.
void BaseCommentsManager::ComponentGazeEnter(MeshNodeViewModel* node) {
  if (node && commentsVM_->IsPlayMode() && comments_.contains(CommentablePart(*node).Key())) commentIndicator_->Show();
}

void BaseCommentsManager::ComponentGazeExit() {
  if (commentIndicator_) commentIndicator_->Hide();
}

void BaseCommentsManager::ComponentSelect(MeshNodeViewModel* node) {
  if (isIgnoringSelections_ || !node) return;
  const auto* instance = node->Owner().GetInParents<ComponentInstance>();
  // Has to come before CommentablePart below, which looks for the nearest ComponentInstance afresh
  // and so sees the outcome of this call.
  if (SceneryAssembly* scenery = instance ? instance->Scenery() : nullptr)
    ComponentInstance::EnsureComponentInstance(node->Owner(), scenery->Owner());
  SetHighlight(CommentablePart(*node).InstanceName());
  // The name is read back from what SetHighlight left highlighted, not from the pressed part; when
  // nothing is highlighted, the session is sent an empty name.
  selectedComponentName_ = highlightedComponent_ ? highlightedComponent_->InstanceName : "";
  if (ICommentsSession::Instance) ICommentsSession::Instance->SelectComponent(selectedComponentName_);
}

// Keeps at most one unsent label: a press destroys the previous one and makes another, so pressing
// again moves the label. CreateComment reads the position from the label at upload, so no copy is
// stored here.
void BaseCommentsManager::ComponentAttach(MeshNodeViewModel* node) {
  if (isIgnoringSelections_ || !node) return;
  DiscardAttachmentInProgress();
  auto& label = dynamic_cast<CommentAttachment&>(MakeLabel(*attachmentTemplate_));
  PinAtPointer(*node, label);
  currentCommentAttachment_ = &label;
  label.SetOverlayMessage("Comment will be placed here");
}

void BaseCommentsManager::PlaceStickyNoteOnComponent(MeshNodeViewModel* node) {
  if (isIgnoringSelections_ || !node) return;
  // Unlike an attachment, a note is not kept in currentCommentAttachment_. Its pose is therefore
  // stored on the note itself by SetUpPlacedComment, and placing another note leaves this one in
  // the scene.
  auto& note = dynamic_cast<StickyNoteComment&>(MakeLabel(*stickyNoteTemplate_));
  SetUpPlacedComment(*node, note);
  note.BeginTyping();
  if (CommentsPanel::Instance) CommentsPanel::Instance->ClearMenuToggles();
}

// The pose of a new comment -------------------------------------------------------------------------------

void BaseCommentsManager::CaptureUserAndPointer() {
  componentName_ = highlightedComponent_ ? highlightedComponent_->InstanceName : "";
  Vec3 point = Pointer::Ray()->IsOnHologram() ? Pointer::Ray()->Position()
                                              : Head().Position() + Head().Forward() * kUnpointedDistance;
  if (const BasePlacedComment* label = AttachmentInProgress()) {  // in case the label is gone before the upload
    componentName_ = label->ComponentName;
    point = label->GetAttachmentPointPosition();
  }
  const SceneObject* root = AssemblyManager::Instance().Root();
  if (!root) return;
  // Kept in the root's local frame, so that a comment stays with the model when that is moved.
  // CreateComment later divides both positions by the unit scale.
  modelPosition_ = root->ToLocal(point);
  userPosition_ = root->ToLocal(Head().Position());
  userRotation_ = HeadAnglesIn(*root);
}

BasePlacedComment& BaseCommentsManager::MakeLabel(Template& kind) {
  BasePlacedComment& label = *kind.Make(placedCommentsContainer_)->Get<BasePlacedComment>();
  label.Initialise();
  return label;
}

// Pins to the node that a listing will find by the same path, also where meshes share a name.
void BaseCommentsManager::PinAtPointer(MeshNodeViewModel& node, BasePlacedComment& placed) {
  MeshNodeViewModel& part = CommentablePart(node);
  const SceneObject* hit = Pointer::Ray()->FocusedObject();
  std::string meshName = (hit ? *hit : node.Owner()).Name();
  // A colon closes a path segment, so one inside a mesh name would split it: "Bolt:3" becomes
  // "Bolt_3", and the extension "Bolt_3:".
  std::ranges::replace(meshName, ':', '_');
  placed.ComponentName = part.InstanceName();
  placed.ComponentPathExtension = meshName + ":";
  placed.ComponentInstance = placed.ComponentName + placed.ComponentPathExtension;

  const Vec3 point = Pointer::Ray()->Position();
  MeshNodeViewModel* listedPart = FindPart(placed.ComponentName);
  SceneObject& pinNode = PinNode(listedPart ? *listedPart : part, placed.ComponentInstance);
  placed.SetAttachmentPointParent(pinNode);
  // The hit point is converted from world space into the node finally chosen, so the label sits
  // where the pointer was even if that node is not the one pressed.
  placed.SetAttachmentPointLocalPosition(pinNode.ToLocal(point));
  // With the head level with the point, 0.2 up and 0.15 towards the user put the label 0.25 metres
  // from the point.
  placed.SetAttachmentDisplayOffsetPosition(kUp * kLabelLift + Normalized(Head().Position() - point) * kLabelApproach);
  placed.DisplayOffset = placed.DraggableAnnotationHandler()->Offset();
}

void BaseCommentsManager::SetUpPlacedComment(MeshNodeViewModel& node, BasePlacedComment& placed) {
  PinAtPointer(node, placed);
  // PinAtPointer must have run, since it sets the local position read here. RestorePlacedComment
  // multiplies by the same scale: at a scale of 0.001, 0.5 is stored as 500 and comes back as 0.5.
  placed.ModelPosition = placed.GetAttachmentPointLocalPosition() / CommentUnitScale();
  if (const SceneObject* root = AssemblyManager::Instance().Root()) {
    placed.UserPosition = root->ToLocal(Head().Position());  // notes store it in metres
    placed.UserRotation = HeadAnglesIn(*root);
  }
}

// Labels and their records --------------------------------------------------------------------------------

BasePlacedComment* BaseCommentsManager::CurrentCommentAttachment() const {
  return currentCommentAttachment_;
}

BasePlacedComment* BaseCommentsManager::AttachmentInProgress() const {
  // The same field holds an unsent label or the label of a comment in review. A linked comment
  // marks the second kind, which must not be destroyed as unsent.
  BasePlacedComment* label = currentCommentAttachment_;
  return label && !label->LinkedComment() ? label : nullptr;
}

void BaseCommentsManager::DiscardAttachmentInProgress() {
  BasePlacedComment* label = AttachmentInProgress();
  if (!label) return;
  currentCommentAttachment_ = nullptr;
  Owner().World().Destroy(&label->Owner());
}

void BaseCommentsManager::SetCurrentCommentInReview(Guid id) {
  // Comes before the field is overwritten, or the unsent label would stay in the scene and could
  // no longer be discarded.
  DiscardAttachmentInProgress();
  currentCommentAttachment_ = FindPlacedComment(id);
}

void BaseCommentsManager::OnAttachmentCommentUploadComplete(Guid id) {
  if (BasePlacedComment* label = AttachmentInProgress()) StartRoutine(LinkPlacedComment(id, label));
  // Cleared at once, while the record is still being fetched. The label has no linked comment
  // until then, so the next press in attach mode would otherwise destroy it as unsent.
  currentCommentAttachment_ = nullptr;
  if (CommentsPanel::Instance) CommentsPanel::Instance->ClearMenuToggles();
}

Task<> BaseCommentsManager::LinkPlacedComment(Guid id, Placed placed) {
  // Set before the first wait, so that a listing which arrives meanwhile can tell by this id that
  // the label is a double of the one it places.
  placed->UploadedId = id;
  const Reply<SessionComment> reply = co_await WebClientManager::Instance()->GetCommentAsync(id.ToText());
  if (!reply.Error.empty()) co_return Log::Error("Error getting comment with ID {}: {}", id.ToText(), reply.Error);
  if (!reply || !placed) co_return;
  if (FindPlacedComment(id)) co_return Owner().World().Destroy(&placed->Owner());  // a listing placed it first
  placed->SetLinkedComment(*reply.Result, ExtractLastName(PartPathOf(*reply.Result)));
  placedComments_[id] = placed;
  RemoveUnsubmittedComment(*placed);
}

void BaseCommentsManager::RestorePlacedComment(const SessionComment& comment, MeshNodeViewModel& part) {
  // Clears away a label whose link is still pending, so the comment does not stand in the scene
  // twice. Entries are not erased in the loop; RemoveUnsubmittedComment drops the empty ones at
  // the end.
  for (BasePlacedComment* unlinked : unsubmittedComments_)
    if (unlinked && unlinked->UploadedId == comment.Id) Owner().World().Destroy(&unlinked->Owner());

  const bool isNote = comment.PlacementType == COMMENT_STICKY_NOTE;
  BasePlacedComment& label = MakeLabel(isNote ? *stickyNoteTemplate_ : *attachmentTemplate_);
  if (auto* note = dynamic_cast<StickyNoteComment*>(&label)) note->SetCommentText(comment.Text, true);
  label.SetLinkedComment(comment, ExtractLastName(part.InstanceName()));
  label.SetAttachmentPointParent(PinNode(part, comment.ComponentInstanceId));
  label.SetAttachmentPointLocalPosition(CommentUnitScale() * StringExtensions::ToVector3(comment.ModelPosition));
  label.SetAttachmentDisplayOffsetPosition(StringExtensions::ToVector3(comment.DisplayOffset));
  label.SetInitialValues(comment);
  placedComments_[comment.Id] = &label;
  RemoveUnsubmittedComment(label);
}

BasePlacedComment* BaseCommentsManager::FindPlacedComment(Guid id) const {
  const auto found = placedComments_.find(id);
  return found != placedComments_.end() ? found->second.Get() : nullptr;
}

std::vector<BasePlacedComment*> BaseCommentsManager::GetAllCommentsInWorld() const {
  // LinkPlacedComment and RestorePlacedComment take a label out of the unsubmitted list when they
  // enter it in placedComments_, so it is not returned twice. Destroyed labels show up as null and
  // are erased below.
  std::vector<BasePlacedComment*> all(unsubmittedComments_.begin(), unsubmittedComments_.end());
  for (const auto& [id, placed] : placedComments_) all.push_back(placed);
  std::erase(all, nullptr);
  return all;
}

void BaseCommentsManager::AddUnsubmittedComment(BasePlacedComment& placed) {
  unsubmittedComments_.emplace_back(&placed);
}

void BaseCommentsManager::RemoveUnsubmittedComment(const BasePlacedComment& placed) {
  std::erase_if(unsubmittedComments_, [&](const Placed& entry) { return !entry || entry.Get() == &placed; });
}

}  // namespace brindlow
