/*
 * Shows the object selected in the author menu: its name, kind, picture, toggles and outline, with
 * the tabs that belong to it. Requests come from guide events and the structure tree, are resolved
 * to the object that should really be shown, and end in Display, which stores it and informs each
 * panel element. A part that has no guide object yet is shown as its assembly plus displayedNode_,
 * so both fields together say what is on display. Typing has to end before they change, because
 * the name is saved when the keyboard closes. The panel also keeps a list of the outlines it
 * added, so that it can take them off again.
 */
#include "guides/author/info/AuthorMenuInfoPanel.h"

#include <utility>

#include "engine/data/Fields.h"
#include "engine/render/Texture.h"
#include "engine/ui/InputField.h"
#include "engine/ui/Layout.h"
#include "engine/ui/Sprite.h"
#include "engine/ui/Toggle.h"
#include "engine/ui/UiImage.h"
#include "engine/ui/UiText.h"
#include "guides/author/commands/AssemblyMethods.h"
#include "guides/author/controls/IAuthorPanelElement.h"
#include "guides/author/ghosts/GhostArea.h"
#include "guides/author/groups/GroupsPanel.h"
#include "guides/author/groups/NodeGroupManager.h"
#include "guides/author/info/AuthorMenuTabbedPanelManager.h"
#include "guides/author/info/DeleteActionPanel.h"
#include "guides/author/info/GuidesTransformConstraintsPanel.h"
#include "guides/author/info/ShapeArea.h"
#include "guides/author/menu/AuthorMenu.h"
#include "guides/author/menu/AuthorMenuManager.h"
#include "guides/author/menu/HandheldMenuPanelButton.h"
#include "guides/hands/GuidesManipulationHandler.h"
#include "guides/model/GuideDataManager.h"
#include "guides/model/GuidesManager.h"
#include "guides/model/GuidesSettings.h"
#include "guides/model/StepTracker.h"
#include "guides/objects/AssemblyNodeGroup.h"
#include "guides/objects/GhostParent.h"
#include "guides/objects/GuideAssembly.h"
#include "guides/objects/GuideAssemblyNode.h"
#include "guides/objects/GuideModelsManager.h"
#include "guides/objects/GuideObjectEvents.h"
#include "guides/objects/GuidesGhost.h"
#include "guides/objects/GuidesMediaItem.h"
#include "guides/objects/GuidesObject.h"
#include "guides/objects/HighlightedObjectOutlineEffectManager.h"
#include "inspection/structure/ProductStructurePanel.h"
#include "layoutmodel/components/ComponentInstance.h"
#include "model/outline/ActiveOutlineEffects.h"
#include "model/outline/IOutlinable.h"
#include "model/outline/OutlineExt.h"
#include "model/tree/CADAssembly.h"
#include "model/tree/CADNode.h"
#include "shell/ApplicationManager.h"
#include "ui/keyboard/KeyboardViewModel.h"
#include "ui/widgets/ToggleVisuals.h"

using namespace engine;

namespace brindlow {

// manipulationTone_ is the one field here that isn't required.
COMPONENT(AuthorMenuInfoPanel, FIELD(tabManager_).Required(), FIELD(deleteActionPanel_).Required(),
          FIELD(constraintsPanel_).Required(), FIELD(ghostArea_).Required(), FIELD(shapeArea_).Required(),
          FIELD(groupsPanel_).Required(), FIELD(authorMenu_).Required(), FIELD(menuButton_).Required(),
          FIELD(noObjectArea_).Required(), FIELD(objectArea_).Required(), FIELD(manipulationVisuals_).Required(),
          FIELD(nameField_).Required(), FIELD(typeText_).Required(), FIELD(assembledText_).Required(),
          FIELD(thumbnailImage_).Required(), FIELD(manipulationImage_).Required(), FIELD(noThumbnailSprite_).Required(),
          FIELD(manipulationToggle_).Required(), FIELD(assembledToggle_).Required(),
          FIELD(hideSceneryToggle_).Required(), FIELD(selectionToggle_).Required(), FIELD(visibilityToggle_).Required(),
          FIELD(manipulationTone_))

namespace {

constexpr float kOutlineWidth = 3;

const char* KindText(GuidesObject& object) {
  switch (object.ObjectType()) {
    case GuideObjectType::Component:
      return "Component";
    case GuideObjectType::Assembly:
    // An assembly gets the same text as a node, since it stands for the part of it that is on
    // display.
    case GuideObjectType::AssemblyNode:
      return "Assembly Node";
    case GuideObjectType::AssemblyNodeGroup:
      return "Group";
    case GuideObjectType::Shape:
      return "Shape";
    case GuideObjectType::ToolActivator:
      return "Tool Activator";
    case GuideObjectType::MediaItem:
      return object.AsMedia()->IsImage() ? "Image" : "Video";
    case GuideObjectType::AnimatedModel:
      return "Animated Model";
    case GuideObjectType::PointCloud:
      return "Point Cloud";
    default:
      return "";
  }
}

bool IsAssembled(GuidesObject& object) {
  if (object.IsGroup()) return object.AsGroup()->IsAssembled();
  // Groups and nodes can be taken apart. Anything else, such as a shape or an image, counts as
  // assembled.
  return !object.IsAssemblyNode() || object.AsAssemblyNode()->IsAssembled();
}

// Undoes both registrations made in OutlineObject. They have to stay paired, or the object would
// remain on the exclusion list without an outline.
void RemoveOutline(IOutlinable* outlinable) {
  HighlightedObjectOutlineEffectManager::RemoveFromExclusionList(outlinable);
  ActiveOutlineEffects::Remove(outlinable, false);
}

}  // namespace

void AuthorMenuInfoPanel::OnWake() {
  Instance = this;
  // Includes inactive objects, because tabs that are hidden at this moment need to hear about new
  // objects too.
  for (auto* element : Owner().GetAllBelow<IAuthorPanelElement>(Reach::InactiveToo)) elements_.emplace_back(element);
  nameField_->EditBegun.Add(this, &AuthorMenuInfoPanel::OnNameTextClicked);
  StepTracker::Instance->StartMonitoring(this);

  GuidesManipulationHandler::ManipulationStateChange.Add(this, &AuthorMenuInfoPanel::OnManipulationStateChange);
  ProductStructurePanel::NodeSelected.Add(this, &AuthorMenuInfoPanel::OnStructureNodeSelected);
  GuideObjectEvents::InfoRequested.Add(this, [this](GuidesObject& object) { ShowInfoForGuidesObject(object, false); });
  GuideObjectEvents::NodeInfoRequested.Add(this, &AuthorMenuInfoPanel::ShowInfoForNode);
  GuideObjectEvents::Changed.Add(this, &AuthorMenuInfoPanel::OnObjectChanged);
  GuideObjectEvents::Deleting.Add(this, &AuthorMenuInfoPanel::ObjectDeleted);
  // A node that is put back into its assembly is treated like a deleted object, so the panel
  // doesn't go on showing it.
  GuideObjectEvents::Reattaching.Add(this, [this](GuideAssemblyNode& node) { ObjectDeleted(node); });
}

void AuthorMenuInfoPanel::OnDestroy() {
  // The outlines are on objects in the model, not on this panel, and would stay there after it is
  // gone.
  ClearOutlineEffects();
}

void AuthorMenuInfoPanel::SetPanelActiveState(bool active) {
  isActive_ = active;
  // The displayed object is kept while the panel is hidden, so opening it again brings up the same
  // object with its present state.
  if (active) return Refresh(false);
  groupsPanel_->LeaveView();
  deleteActionPanel_->HidePanel();
  ShowAreas();
}

void AuthorMenuInfoPanel::UnloadAStep(Guid) {
  // Ended first, while the displayed object is still set and the state change can be handled in
  // full.
  if (GuidesManipulationHandler::IsManipulating()) GuidesManipulationHandler::EndManipulation();
  SetNoObjectHighlightedPanelActive();
}

// What is displayed -----------------------------------------------------------------------------------

GuideAssembly* AuthorMenuInfoPanel::CurrentlyDisplayedAssembly() const {
  return displayedObject_ ? AssemblyMethods::GuideAssemblyOf(*displayedObject_) : nullptr;
}

void AuthorMenuInfoPanel::ShowInfoForGuidesObject(GuidesObject& guidesObject, bool forceRefresh) {
  // Asking again for the object on display does nothing unless forced, so a name being typed or an
  // open view is left as it is.
  if (!forceRefresh && &guidesObject == displayedObject_.Get()) return;
  const GuideAssemblyNode* node = guidesObject.IsAssemblyNode() ? guidesObject.AsAssemblyNode() : nullptr;
  // A member is shown as its whole group. This call isn't forced, so selecting another member of
  // the displayed group changes nothing.
  if (node && node->IsInGroup()) return ShowInfoForGuidesObject(*node->Group(), false);
  if (!guidesObject.IsGhost()) return Display(guidesObject, node ? node->CADNode() : nullptr);
  // A ghost is shown as the object it belongs to, with the ghosts tab open. A ghost without a
  // parent leaves the panel as it was.
  if (GhostParent* parent = guidesObject.AsGhost()->Parent()) {
    ShowInfoForGuidesObject(*parent, true);
    tabManager_->ShowGhostsPanel();
  }
}

void AuthorMenuInfoPanel::ShowInfoForNode(GuideAssembly& assembly, SceneObject& nodeTransform) {
  CADNode* node = AssemblyMethods::NodeAt(nodeTransform);
  // Turns down a transform that belongs to no node, or to a node of another assembly.
  if (!node || &node->Assembly() != assembly.CADAssembly()) return;
  // The count goes up just for a node that has no instance yet, so showing the same part again
  // doesn't count it twice.
  if (!node->Transform()->Get<ComponentInstance>()) {
    GuideModelsManager::Instance->IncreaseModelCount();
    ComponentInstance::EnsureComponentInstance(*node->Transform(), *assembly.SceneryTransform());
  }
  if (GuideAssemblyNode* detached = GuideAssemblyNode::Of(node))
    ShowInfoForGuidesObject(*detached, true);
  else
    Display(assembly, node);
}

void AuthorMenuInfoPanel::Refresh(bool forceClear) {
  if (forceClear || !displayedObject_)
    SetNoObjectHighlightedPanelActive();
  else if (displayedObject_->IsAssembly() && displayedNode_)
    ShowInfoForNode(*displayedObject_->AsAssembly(), *displayedNode_->Transform());
  else
    ShowInfoForGuidesObject(*displayedObject_, true);
}

void AuthorMenuInfoPanel::SetNoObjectHighlightedPanelActive() {
  // Has to come before the object is cleared, as UpdateName writes to whatever displayedObject_
  // holds when the keyboard closes.
  EndTyping();
  displayedObject_ = nullptr;
  displayedNode_ = nullptr;
  groupsPanel_->LeaveView();
  deleteActionPanel_->HidePanel();
  ClearOutlineEffects();
  ShowAreas();
}

// Ghosts and their activators are deleted while their part is being edited, which stays on display.
void AuthorMenuInfoPanel::ObjectDeleted(GuidesObject& guidesObject) {
  const bool belongsToPart = guidesObject.IsGhost() || guidesObject.IsToolActivator();
  // Deleting a ghost clears the panel if that ghost is itself on display. Deleting any other kind
  // of object clears it whichever object it was, so nothing that depended on it stays on show.
  if (displayedObject_ && (!belongsToPart || &guidesObject == displayedObject_.Get()))
    SetNoObjectHighlightedPanelActive();
}

// Unlike Refresh, this leaves alone a name that is being typed and a group that is being picked.
void AuthorMenuInfoPanel::OnObjectChanged(GuidesObject& guidesObject) {
  if (&guidesObject != displayedObject_.Get()) return;
  ShowState();
  ghostArea_->NewObjectHighlighted(guidesObject);
  shapeArea_->UpdateButtonText();
}

void AuthorMenuInfoPanel::OnStructureNodeSelected(CADNode& node) {
  GuideAssembly* assembly = AssemblyMethods::GuideAssemblyOf(node);
  // The structure tree is also used outside author mode, where a selection must not change this
  // panel.
  if (assembly && node.Transform() && GuidesManager::Instance->IsAuthorMode())
    ShowInfoForNode(*assembly, *node.Transform());
}

// What is being typed is meant for the object that is still on display.
void AuthorMenuInfoPanel::EndTyping() {
  KeyboardViewModel* keyboard = ApplicationManager::Instance().KeyboardVM();
  const InputField* field = keyboard && keyboard->IsShowing() ? keyboard->InputField() : nullptr;
  // The keyboard is shared, so it is closed only if the field it writes to lies in this panel.
  if (field && field->Owner().IsSelfOrBelow(&Owner())) keyboard->Close();
}

void AuthorMenuInfoPanel::Display(GuidesObject& guidesObject, CADNode* cadNode) {
  // Both are compared, since moving from one plain part to another changes the node but not the
  // assembly.
  if (&guidesObject != displayedObject_.Get() || cadNode != displayedNode_.Get()) {
    EndTyping();
    deleteActionPanel_->HidePanel();
    if (manipulatedObject_) GuidesManipulationHandler::EndManipulation();  // the toggle will be the new object's
  }
  displayedObject_ = &guidesObject;
  displayedNode_ = cadNode;
  // From here on the fields hold the new object, which the steps below read through ShowState and
  // OutlineDisplayed.
  ShowAreas();

  // A plain part has no guide object of its own; the object here is its assembly, whose name and
  // picture must not be shown as the part's.
  const bool isPlainPart = guidesObject.IsAssembly() && cadNode;
  nameField_->SetTextQuietly(isPlainPart ? cadNode->CADName() : guidesObject.Name());
  nameField_->SetReadOnly(isPlainPart);  // it has no record to keep a name in
  typeText_->SetText(KindText(guidesObject));
  ShowState();
  // ShowState skips the picture of a plain part, so the placeholder removes the previous object's
  // until the fetched one arrives.
  if (isPlainPart) ShowThumbnail(nullptr);
  // The top node has no parent and is not fetched for. For a detached node the fetched picture
  // replaces the one from ShowState.
  if (cadNode && cadNode->Parent()) AuthorMenuManager::Run(FetchNodeThumbnail(cadNode));

  ghostArea_->NewObjectHighlighted(guidesObject);
  constraintsPanel_->UpdateActiveConstrainableObject(&guidesObject);
  NewObjectSelected(guidesObject, cadNode);
}

// Informs the elements in two passes with the tab manager in between, so that in the late pass an
// element can count on all the others having the new object. Outlines come last, because they
// depend on whether a multi-select is still running.
void AuthorMenuInfoPanel::NewObjectSelected(GuidesObject& guidesObject, CADNode* cadNode) {
  for (IAuthorPanelElement* element : elements_) element->NewObjectHighlighted(guidesObject, cadNode);
  tabManager_->OnNewObjectHighlighted(guidesObject);
  for (IAuthorPanelElement* element : elements_) element->LateNewObjectHighlighted(guidesObject, cadNode);
  OutlineDisplayed();
}

void AuthorMenuInfoPanel::ShowAreas() {
  // While the panel is inactive both areas are off; otherwise exactly one is on.
  objectArea_->SetActive(isActive_ && displayedObject_);
  noObjectArea_->SetActive(isActive_ && !displayedObject_);
}

// Needs a displayed object. Reads its state again without touching the name field or the tabs,
// which lets OnObjectChanged call it while the user is typing.
void AuthorMenuInfoPanel::ShowState() {
  GuidesObject& object = *displayedObject_;
  if (!object.IsAssembly() || !displayedNode_) ShowThumbnail(object.Thumbnail());
  OnAssembledStateChange(IsAssembled(object));
  visibilityToggle_->SetToggleVisuals(object.IsCurrentlyActive());
  // An object that can't have ghosts shows this toggle as off.
  selectionToggle_->SetOnQuietly(object.IsGhostParent() && object.AsGhostParent()->SelectionRequired());
  if (object.IsAnimatedModel())
    hideSceneryToggle_->SetOnQuietly(
        GuidesManager::Instance->DataManager().GetHideScenerySettingForAnimations(*object.AsAnimatedModel()));
}

void AuthorMenuInfoPanel::ShowThumbnail(std::shared_ptr<Sprite> sprite) {
  thumbnailImage_->SetSprite(sprite ? std::move(sprite) : noThumbnailSprite_);
}

Routine AuthorMenuInfoPanel::FetchNodeThumbnail(Ref<CADNode> node) {
  // Holds the assembly, and not just the node, for as long as the picture is being fetched.
  const std::shared_ptr<CADAssembly> keptAlive = node->Assembly().shared_from_this();
  const std::shared_ptr<Texture> picture = co_await node->GetThumbnail();
  // If part A's picture arrives after the user has moved on to part B, it is dropped, as A is no
  // longer the displayed node.
  if (picture && node && node.Get() == displayedNode_.Get()) ShowThumbnail(Sprite::Of(picture));
}

void AuthorMenuInfoPanel::OnAssembledStateChange(bool isAssembled) {
  assembledText_->SetText(isAssembled ? "Assembled" : "Disassembled");
  assembledToggle_->SetOnQuietly(isAssembled);
}

void AuthorMenuInfoPanel::OnManipulationStateChange(GuidesObject* guidesObject, bool isOn) {
  manipulationImage_->SetColor(isOn ? ManipulationVisualsColor() : Color{1, 1, 1, 1});
  manipulationToggle_->SetOnQuietly(isOn);
  manipulationVisuals_->SetActive(isOn);
  // Without an object the visuals still follow the state, but the record of what is being
  // manipulated stays as it is.
  if (!guidesObject) return;
  // Set before the outline is redrawn, since OutlineDisplayed leaves out the manipulated object.
  // Its outline goes when manipulation starts and comes back when it ends.
  manipulatedObject_ = isOn ? guidesObject : nullptr;
  if (guidesObject == displayedObject_.Get()) OutlineDisplayed();
}

void AuthorMenuInfoPanel::SetDeleteMenuActiveState(bool active) {
  // Asked to open with nothing on display, it hides the delete panel instead.
  if (active && displayedObject_)
    deleteActionPanel_->ShowPanel(*displayedObject_);
  else
    deleteActionPanel_->HidePanel();
}

void AuthorMenuInfoPanel::RebuildLayout() {
  engine::Layout::RebuildNow(Owner());
}

// Outlines --------------------------------------------------------------------------------------------

// While nodes are being picked for a group, their highlight is the only one.
void AuthorMenuInfoPanel::OutlineDisplayed() {
  // The old outlines go first, so that an early return below leaves none behind. Callers make sure
  // that an object is on display.
  ClearOutlineEffects();
  if (displayedObject_.Get() == manipulatedObject_.Get() || NodeGroupManager::Instance->ActiveMultiSelectHandler())
    return;
  // The node is preferred because for a plain part the object is the whole assembly, and all of it
  // would light up.
  if (displayedNode_)
    OutlineObject(*displayedNode_, false);
  else
    OutlineObject(*displayedObject_, false);
}

void AuthorMenuInfoPanel::OutlineObject(IOutlinable& outlinable, bool asGroup) {
  // A group has no outline of its own. Each member's CAD node is outlined in the group colour, so
  // a group of three adds three entries to activeOutlines_.
  if (const auto* group = dynamic_cast<AssemblyNodeGroup*>(&outlinable)) {
    for (const auto& node : group->NodesInGroup()) OutlineObject(*node->CADNode(), true);
    return;
  }
  if (!outlinable.Outline()) return;
  ActiveOutlineEffects::Add(&outlinable, false);
  // Noted here so that ClearOutlineEffects can find it later, whatever is on display by then.
  activeOutlines_.emplace_back(&outlinable);
  HighlightedObjectOutlineEffectManager::AddToExclusionList(&outlinable);
  const GuidesSettings& settings = *GuidesSettings::Instance;
  ActiveOutlineEffects::UpdateVisuals(&outlinable,
                                      asGroup ? settings.HighlightedGroupColor() : settings.HighlightedObjectColor(),
                                      kOutlineWidth, OutlineMode::OutlineAll);
}

void AuthorMenuInfoPanel::DisableOutlineOnObject(IOutlinable& outlinable) {
  // Goes through the members as OutlineObject does. A node that has left the group by now is not
  // reached here, but is still listed for ClearOutlineEffects.
  if (const auto* group = dynamic_cast<AssemblyNodeGroup*>(&outlinable)) {
    for (const auto& node : group->NodesInGroup()) DisableOutlineOnObject(*node->CADNode());
    return;
  }
  RemoveOutline(&outlinable);
  std::erase_if(activeOutlines_, [&](const auto& listed) { return listed.Get() == &outlinable; });
}

void AuthorMenuInfoPanel::ClearOutlineEffects() {
  // The list is emptied before the loop, which works on what was in it. Entries whose object has
  // been destroyed are null and are passed over.
  for (IOutlinable* outlined : std::exchange(activeOutlines_, {}))
    if (outlined) RemoveOutline(outlined);
}

// Renaming --------------------------------------------------------------------------------------------

void AuthorMenuInfoPanel::OnNameTextClicked() {
  KeyboardViewModel* keyboard = ApplicationManager::Instance().KeyboardVM();
  if (!keyboard) return;
  // Clicking the field several times must not save the name several times, so an earlier
  // subscription is dropped first.
  keyboard->KeyboardClosed.RemoveAll(this);
  keyboard->KeyboardClosed.Add(this, &AuthorMenuInfoPanel::OnNameInputKeyboardClosed);
}

void AuthorMenuInfoPanel::OnNameInputKeyboardClosed(KeyboardViewModel* keyboardVM) {
  // The keyboard serves other fields too. Staying subscribed would save this name again whenever
  // it closes after use elsewhere.
  keyboardVM->KeyboardClosed.RemoveAll(this);
  UpdateName(std::string(nameField_->Text()));
}

void AuthorMenuInfoPanel::UpdateName(const std::string& newName) {
  // Kept separately, because Refresh goes through the display code and the groups panel is still
  // to be told about this object afterwards.
  GuidesObject* object = displayedObject_;
  if (!object || (object->IsAssembly() && displayedNode_)) return;  // a plain part's name is not its assembly's
  if (!object->IsGroup())
    object->SetName(newName);
  else if (!NodeGroupManager::IsNameTaken(*CurrentlyDisplayedAssembly(), newName, object->AsGroup()))
    NodeGroupManager::Instance->RenameGroup(*object->AsGroup(), newName);
  // Writes the stored name back into the field. After a refused "Doors" the user sees the group's
  // old name again.
  Refresh(false);
  groupsPanel_->RefreshGroupPanel(*object, displayedNode_);
}

}  // namespace brindlow
