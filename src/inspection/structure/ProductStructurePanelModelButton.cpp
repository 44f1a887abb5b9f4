/*
 * Fills an entry of the listing with one model or the members of a group, and applies its controls
 * to all of them. UpdateButton has to come first, since the handlers rely on the listing and
 * models it stores. The group's class shares this path and replaces two steps of it: what a press
 * opens, and how the locks and the number of members are shown. Outline changes come back through
 * an event of the top nodes, while locks are counted afresh from the layout whenever they are
 * needed, so the entry holds no lock state of its own.
 */
#include "inspection/structure/ProductStructurePanelModelButton.h"

#include "engine/data/Fields.h"
#include "engine/ui/Canvas.h"
#include "engine/ui/UiImage.h"
#include "engine/ui/UiText.h"
#include "inspection/structure/ModelListingOverlay.h"
#include "inspection/structure/OutlineToggle.h"
#include "inspection/structure/ProductStructureColorPicker.h"
#include "inspection/structure/ProductStructurePanel.h"
#include "layoutmodel/components/BaseComponentManager.h"
#include "layoutmodel/ILayoutEdits.h"
#include "model/outline/ActiveOutlineEffects.h"
#include "ui/feedback/ButtonBehaviour.h"
#include "ui/tooltips/HoverTooltips.h"
#include "ui/widgets/ToggleVisuals.h"

namespace brindlow {

using engine::Color;

// The manipulation box button is the one field that is not Required, so ShowMembers tests it
// before use.
COMPONENT(ProductStructurePanelModelButton, FIELD(image_).Required(), FIELD(nameText_).Required(),
          FIELD(outlineToggle_).Required(), FIELD(lockToggle_).Required(), FIELD(manipulationBoxButtonBehaviour_),
          FIELD(hostControlsCanvasGroup_).Required(), METHOD(OnButtonPressed), METHOD(OnOutlineToggled),
          METHOD(OnEditColorButtonPressed), METHOD(OnLockToggleValueChanged), METHOD(OnManipulationBoxButtonPressed))
COMPONENT(ProductStructurePanelModelGroupButton, BASE(ProductStructurePanelModelButton), FIELD(groupCount_).Required())

namespace {

// The values go to SetToggleVisuals as plain numbers, so their order matters.
enum LockState { kUnlocked, kPartlyLocked, kLocked };  // the states of a ThreeStateToggleHandler

// The control's object must also carry a UITooltipBehaviour, which is used here without a test.
void SetUsable(ButtonBehaviour& control, bool isUsable, const std::string& tooltip) {
  control.SetInteractable(isUsable);
  control.Owner().Get<UITooltipBehaviour>()->SetName(tooltip);
}

}  // namespace

void ProductStructurePanelModelButton::UpdateButton(ModelListingOverlay& listing, const Models& models) {
  listing_ = &listing;
  // Has to happen while models_ still holds the old members, because TopNodes reads it. Later
  // their nodes could not be found, and would go on updating an entry that shows something else.
  for (CADNode* node : TopNodes()) node->OnOutlineStateChanged.RemoveAll(this);
  // The same members in the same order keep their hover outline, so a refresh under a resting ray
  // does not switch it off. Other members end it.
  if (!std::ranges::equal(models, models_, {}, &engine::Ref<CADAssembly>::Key, &engine::Ref<CADAssembly>::Key))
    hovered_.clear();
  models_ = models;
  for (CADNode* node : TopNodes())
    node->OnOutlineStateChanged.Add(this, &ProductStructurePanelModelButton::UpdateHighlightState);
  const CADAssembly* first = Assembly();
  // With no model, or when the first one is gone, the entry keeps its former look.
  if (!first) return;

  // A model without a file record is named after its top node.
  const std::string& name = first->CADFile() ? first->CADFile()->Name : first->TopNode()->DisplayName();
  Owner().SetName(name);
  nameText_->SetText(name);
  image_->SetTexture(first->Thumbnail());
  image_->SetEnabled(first->Thumbnail() != nullptr);
  hostControlsCanvasGroup_->SetInteractable(listing.Panel().HostState());
  hostControlsCanvasGroup_->SetTakesPointer(listing.Panel().HostState());
  UpdateHighlightState();
  ShowMembers(CountLocks(), models_.size());
}

// Leaves out models that have gone, so the result can be shorter than models_.
std::vector<engine::Ref<CADNode>> ProductStructurePanelModelButton::TopNodes() const {
  std::vector<engine::Ref<CADNode>> nodes;
  for (const CADAssembly* model : models_)
    if (model) nodes.emplace_back(model->TopNode());
  return nodes;
}

void ProductStructurePanelModelButton::OnButtonPressed() {
  // Ended here and not left to the pointer, since opening changes the page under the ray.
  hovered_.clear();
  if (Assembly()) Open(*listing_, *Assembly());
}

void ProductStructurePanelModelButton::Open(ModelListingOverlay& listing, CADAssembly& first) {
  listing.Panel().ShowInfoForAssembly(first);
}

void ProductStructurePanelModelButton::OnManipulationBoxButtonPressed() {
  if (Assembly()) ModelListingOverlay::ManipulationBoxEncapsulateModel(*Assembly());
}

// Outlines ----------------------------------------------------------------------------------------

void ProductStructurePanelModelButton::OnPointerEnter(const engine::PointerEvent&) {
  // A second enter without an exit must not put another set of outlines on top. The ones in
  // hovered_ last until it is cleared by an exit, a press, a disable or other members.
  if (!hovered_.empty()) return;
  for (CADNode* node : TopNodes()) hovered_.emplace_back(node);
}

Color ProductStructurePanelModelButton::GetHighlightColor() const {
  constexpr Color kMixed{1, 1, 1, 1};
  const auto nodes = TopNodes();
  // Two red models give red, a red and a blue one give white. With no nodes the colour starts as
  // white and the comparison has nothing to reject, so it stays white.
  const Color first = nodes.empty() ? kMixed : nodes.front()->GetOutlineEffectColor(false);
  const auto hasIt = [&](CADNode* node) { return AreSameColour(node->GetOutlineEffectColor(false), first); };
  return std::ranges::all_of(nodes, hasIt) ? first : kMixed;
}

void ProductStructurePanelModelButton::UpdateHighlightState() {
  // Only manual outlines count, so that resting a ray on the entry does not turn its toggle on. If
  // two of three members are outlined, the toggle shows off.
  const auto isOutlined = [](const CADNode* node) { return ActiveOutlineEffects::IsManual(node); };
  outlineToggle_->Show(std::ranges::all_of(TopNodes(), isOutlined), GetHighlightColor());
}

void ProductStructurePanelModelButton::OnOutlineToggled(bool isOn) {
  // The toggle's look is not set here, as UpdateHighlightState listens to the outline changes of
  // these nodes.
  for (CADNode* node : TopNodes()) ProductStructurePanel::SetOutlined(*node, isOn);
}

void ProductStructurePanelModelButton::OnEditColorButtonPressed() {
  // This button does not depend on an outline being on, so picking a colour also switches the
  // outlines on. Otherwise the choice could remain unseen.
  listing_->Panel().EditOutlineColour({.nodes = TopNodes(), .initial = GetHighlightColor(), .switchesOn = true},
                                      Owner());
}

// Locks -------------------------------------------------------------------------------------------

ProductStructurePanelModelButton::Locks ProductStructurePanelModelButton::CountLocks() const {
  Locks locks;
  const BaseComponentManager* layout = BaseComponentManager::Instance;
  for (const CADAssembly* model : models_) {
    // Sceneries end up in neither list, and nor do models without a layout record. Both lists
    // empty therefore means that there is nothing to lock.
    if (!layout || !model || layout->HasSceneryInstance(model->InstanceId())) continue;
    if (const auto record = layout->GetLayoutDataById(model->InstanceId())) {
      const bool isLocked = record->Type == LayoutComponent::ComponentType::Locked;
      (isLocked ? locks.locked : locks.unlocked).push_back(model->InstanceId());
    }
  }
  return locks;
}

void ProductStructurePanelModelButton::ShowLock(int state, bool isUsable, const std::string& tooltip) {
  lockToggle_->SetToggleVisuals(state);
  SetUsable(*lockToggle_->Owner().Get<ButtonBehaviour>(), isUsable, tooltip);
}

void ProductStructurePanelModelButton::ShowMembers(const Locks& locks, size_t) {
  // A single model adds at most one id, so one of the lists being filled tells its state. A
  // scenery shows as unlocked with an unusable lock, but may still use the manipulation box.
  const bool isLocked = !locks.locked.empty(), isComponent = isLocked || !locks.unlocked.empty();
  ShowLock(isLocked ? kLocked : kUnlocked, isComponent,
           isComponent ? "Lock/Unlock the Component" : "Scenery cannot be locked");
  if (manipulationBoxButtonBehaviour_)
    SetUsable(*manipulationBoxButtonBehaviour_, !isLocked,
              isLocked ? "Unavailable whilst locked" : "Apply Manipulation Box");
}

void ProductStructurePanelModelButton::OnLockToggleValueChanged(bool) {
  // The toggle's own value is ignored, as on and off cannot express a partly locked group. With
  // one of three components locked, a press locks the other two, and the next press unlocks all
  // three. The counts are taken before any edit, so locking the rest does not set off the
  // unlocking in the same press.
  const Locks locks = CountLocks();
  if (ILayoutEdits* layout = ILayoutEdits::Instance) {
    for (const int id : locks.unlocked) layout->ComponentLocked(id);
    if (locks.unlocked.empty())
      for (const int id : locks.locked) layout->ComponentUnlocked(id);
  }
  // Also needed when nothing was edited, to bring the toggle back in line with the layout.
  listing_->Refresh();
}

// Groups ------------------------------------------------------------------------------------------

void ProductStructurePanelModelGroupButton::Open(ModelListingOverlay& listing, CADAssembly& first) {
  listing.ShowInfoForGroupedModels(first);
}

void ProductStructurePanelModelGroupButton::ShowMembers(const Locks& locks, size_t memberCount) {
  groupCount_->SetText(std::to_string(memberCount));
  if (locks.locked.empty() && locks.unlocked.empty())
    return ShowLock(kUnlocked, false, "This group consists only of Scenery. Scenery cannot be locked");
  // Of three members, none locked gives kUnlocked, one or two give kPartlyLocked, and three give
  // kLocked.
  const LockState state = locks.locked.empty()                 ? kUnlocked
                          : locks.locked.size() == memberCount ? kLocked
                                                               : kPartlyLocked;
  ShowLock(state, true, "Lock/Unlock the group of Components");
}

}  // namespace brindlow
