/*
 * Keeps the list of groups and the GroupedComponent that marks each member, and tells the rest of
 * the layout about changes. GroupingComponent either sets up a member, moves it to another group
 * or takes it out; these paths meet in AddToCollection, Unlist and Announce. A member's stored
 * index is the key to its group, so it must change only while the member is unlisted. Emptied
 * groups stay listed for reuse. Indicators take their colour from GetMaterial and are shown all at
 * once or by group.
 */
#include "layoutmodel/groups/GroupingManager.h"

#include <algorithm>
#include <random>

#include "engine/core/World.h"
#include "engine/data/Fields.h"
#include "engine/render/Material.h"
#include "engine/scene/Copy.h"
#include "layoutmodel/components/BaseComponentManager.h"
#include "layoutmodel/components/ComponentInstance.h"
#include "layoutmodel/LayoutState.h"
#include "layoutmodel/swap/AlternativeComponentModel.h"
#include "layoutmodel/swap/IsSwappedOut.h"
#include "layoutmodel/swap/OriginalComponentModel.h"

namespace brindlow {

using engine::Vec3;

// The palette isn't required: without it, groups get random hues.
COMPONENT(GroupingManager, FIELD(groupingIndicator_).Required(), FIELD(groupingIndicatorMaterial_).Required(),
          FIELD(preDefinedColours_))

namespace {

// Fully saturated and bright.
engine::Color RandomHue(float alpha) {
  static std::minstd_rand random(std::random_device{}());
  const float hue = std::uniform_real_distribution<float>(0, 6)(random);
  // The three ramps are clamped to 0..1. Hue 0 gives (2, 0, -2), so red; hue 1 gives (1, 1, -1),
  // so yellow; hue 2.5 gives (-0.5, 1.5, 0.5), so a green with half blue.
  const Vec3 rgb = glm::clamp(Vec3(std::abs(hue - 3) - 1, 2 - std::abs(hue - 2), 2 - std::abs(hue - 4)), 0.0f, 1.0f);
  return {rgb.x, rgb.y, rgb.z, alpha};
}

}  // namespace

void GroupingManager::OnWake() {
  // A manager that wakes later doesn't replace the present one.
  if (!Instance) Instance = this;
}

// Membership --------------------------------------------------------------------------------------

void GroupingManager::GroupingComponent(int componentInstance, int groupIndex, Vec3) {
  const ComponentInstance* component = FindComponent(componentInstance);
  if (!component) return;
  // Any negative index means leaving, and a component that has no group is then left as it is.
  if (groupIndex >= 0)
    SetupGroupedComponent(groupIndex, component->Owner(), component->Bounds());
  else if (auto* member = component->Owner().Get<GroupedComponent>())
    LeaveGroup(*member);
}

GroupedComponent* GroupingManager::SetupGroupedComponent(int index, engine::SceneObject& component,
                                                         Vec3 componentBounds) {
  // A component carries at most one GroupedComponent. An existing one keeps its box, so
  // componentBounds matters only for a new member.
  if (auto* existing = component.Get<GroupedComponent>()) {
    ChangeGroupedCollection(*existing, index);
    return existing;
  }
  auto* member = component.Add<GroupedComponent>();
  engine::SceneObject* indicator = engine::Copy(*groupingIndicator_, &component);
  // The template is switched off, and so is its copy until now.
  indicator->SetActive(true);
  // Must precede the next three calls, which act on the box and its renderer.
  member->SetGroupingIndicator(indicator);
  member->SetGroupingIndicatorVisibility(allIndicatorsVisible_);
  member->SetRendererMaterial(GetMaterial(index));
  member->SetDimensions(componentBounds);
  member->SetGroupedIndex(index);
  member->ComponentInstance = component.Get<ComponentInstance>();
  // Holds the manager by Ref, so that a member destroyed after the manager finds nothing to call.
  member->SetOnDestroyAction([manager = engine::Ref(this)](GroupedComponent& leaving) {
    if (manager) manager->RemoveFromCollection(leaving);
  });
  // Files the member under its index, which therefore has to be set by now.
  AddToCollection(*member);
  Announce(*member, index);
  return member;
}

void GroupingManager::ChangeGroupedCollection(GroupedComponent& member, int newIndex) {
  // Unlist searches the group of the current index. For a move from 2 to 5, setting the index
  // first would make it search group 5 and leave the member listed in group 2.
  Unlist(member);
  member.SetGroupedIndex(newIndex);
  member.SetRendererMaterial(GetMaterial(newIndex));
  AddToCollection(member);
  Announce(member, newIndex);
}

void GroupingManager::LeaveGroup(GroupedComponent& member) {
  member.SetGroupingIndicator(nullptr);
  engine::World::Get().Destroy(&member);
  // Unlists and announces now instead of at the end of the frame. When OnDestroy later runs the
  // same removal, the member is no longer listed and nothing more is announced.
  RemoveFromCollection(member);
}

void GroupingManager::AddToCollection(GroupedComponent& member) {
  auto group = std::find_if(groups_.begin(), groups_.end(),
                            [&](const Group& known) { return known.index == member.GroupedIndex(); });
  // New groups go to the end, which keeps groups_ in the order of making. There is no check for
  // duplicates: callers pass a new member or one that they have just unlisted.
  if (group == groups_.end()) group = groups_.insert(group, {member.GroupedIndex()});
  group->members.emplace_back(&member);
}

// A GroupedComponent is destroyed at the end of the frame. If its component has joined another group by then, it has
// not become ungrouped.
void GroupingManager::RemoveFromCollection(GroupedComponent& member) {
  // Only the call that really takes the member off the list may announce -1.
  if (!Unlist(member)) return;
  const auto* present = member.Owner().Get<GroupedComponent>();
  if (!present || present == &member) Announce(member, -1);
}

// True only if an entry was erased. The group itself stays, even when empty, so that
// GetNextGroupIndex can hand out its index again.
bool GroupingManager::Unlist(const GroupedComponent& member) {
  for (Group& group : groups_)
    if (group.index == member.GroupedIndex())
      return std::erase_if(group.members, [&](const auto& listed) { return listed.Key() == member.Key(); }) > 0;
  return false;
}

void GroupingManager::Announce(const GroupedComponent& member, int index) {
  const ComponentInstance* component = member.ComponentInstance;
  if (!component) return;
  // A swapped component's model has its own record of the group, which must follow before the
  // layout is told.
  if (OriginalComponentModel* swap = component->OriginalComponentModel()) swap->SetGroupedState(index);
  LayoutState::Instance().GroupChanged(component->InstanceId(), index);
}

// With groups 0, 1 and 2 of which 1 is empty, this gives 1; with all three filled, 3. Among
// several empty groups the one made first wins, not the lowest.
int GroupingManager::GetNextGroupIndex() const {
  for (const Group& group : groups_)
    if (Members(group.index).empty()) return group.index;
  int index = 0;
  while (std::any_of(groups_.begin(), groups_.end(), [&](const Group& group) { return group.index == index; })) ++index;
  return index;
}

// Skips references whose member is gone, so callers can use the pointers unchecked. An unknown
// index and an empty group both give an empty list.
std::vector<GroupedComponent*> GroupingManager::Members(int index) const {
  std::vector<GroupedComponent*> members;
  for (const Group& group : groups_)
    if (group.index == index)
      std::copy_if(group.members.begin(), group.members.end(), std::back_inserter(members),
                   [](const GroupedComponent* member) { return member != nullptr; });
  return members;
}

std::optional<std::vector<GroupedComponent*>> GroupingManager::GetGroupedCollection(int index) const {
  // Tells an index that was never used from a group that has no visible members, which gives an
  // empty list.
  if (std::none_of(groups_.begin(), groups_.end(), [=](const Group& group) { return group.index == index; }))
    return std::nullopt;
  std::vector<GroupedComponent*> members = Members(index);
  std::erase_if(members, [](const GroupedComponent* member) { return !member->IsGroupedComponentVisible(); });
  return members;
}

std::vector<ComponentInstance*> GroupingManager::GetGroupedComponentCollection(int index) const {
  std::vector<ComponentInstance*> components;
  for (const GroupedComponent* member : Members(index))
    if (member->IsGroupedComponentVisible() && member->ComponentInstance)
      components.push_back(member->ComponentInstance);
  return components;
}

std::vector<ComponentInstance*> GroupingManager::MovedWith(ComponentInstance& component) {
  const auto* member = component.Owner().Get<GroupedComponent>();
  if (!member || !Instance) return {&component};
  std::vector<ComponentInstance*> group = Instance->GetGroupedComponentCollection(member->GroupedIndex());
  // The list is empty when every member is swapped out; the component then still moves by itself.
  return group.empty() ? std::vector{&component} : group;
}

int GroupingManager::GetGroupedCollectionCount(int index) const {
  return static_cast<int>(Members(index).size());
}

engine::Bounds GroupingManager::CalculateCollectiveBounds(std::span<ComponentInstance* const> components) {
  engine::Bounds all;
  for (const ComponentInstance* component : components)
    if (component) all.Grow(component->BoundingBoxMeshBounds());
  return all.IsEmpty() ? engine::Bounds{Vec3(0), Vec3(0)} : all;
}

// Includes swapped-out members, unlike GetGroupedComponentCollection. Members without a
// ComponentInstance add a null, which the other overload skips.
engine::Bounds GroupingManager::CalculateCollectiveBounds(int groupIndex) const {
  std::vector<ComponentInstance*> components;
  for (const GroupedComponent* member : Members(groupIndex)) components.push_back(member->ComponentInstance);
  return CalculateCollectiveBounds(components);
}

// Indicators --------------------------------------------------------------------------------------

std::shared_ptr<engine::Material> GroupingManager::GetMaterial(int index,
                                                               std::shared_ptr<engine::Material> currentMaterial) {
  // A given material is recoloured in place, so everything that shares it changes too; otherwise
  // the template is copied and keeps its own colour.
  const auto material = currentMaterial ? currentMaterial : engine::Material::Copy(*groupingIndicatorMaterial_);
  // With four palette colours, indices 0 to 3 use them and 4 gets a random hue. try_emplace keeps
  // the first hue drawn for an index, so that later calls return the same colour; its alpha comes
  // from the material.
  if (index >= 0 && index < std::ssize(preDefinedColours_))
    material->SetMainColor(preDefinedColours_[index]);
  else
    material->SetMainColor(
        randomlyGeneratedColours_.try_emplace(index, RandomHue(material->MainColor().a)).first->second);
  return material;
}

Vec3 GroupingManager::GroupColour(int index) {
  const engine::Color colour = GetMaterial(index)->MainColor();
  return {colour.r, colour.g, colour.b};
}

void GroupingManager::SetGroupingVisibility(bool visibility) {
  // Remembered as well, because members set up later start with this visibility.
  allIndicatorsVisible_ = visibility;
  for (const Group& group : groups_)
    for (GroupedComponent* member : group.members)
      if (member) SetGroupedComponentVisibility(*member, visibility);
}

void GroupingManager::SetGroupingVisibility(int groupIndex, bool visibility) {
  // Otherwise a tool that stops pointing at a group would hide its boxes while all are meant to be
  // shown.
  if (allIndicatorsVisible_) return;
  for (GroupedComponent* member : Members(groupIndex)) SetGroupedComponentVisibility(*member, visibility);
}

void GroupingManager::SetGroupedComponentVisibility(GroupedComponent& member, bool visibility) {
  // The box of a swapped-out component is left as it is, whichever visibility is asked for.
  if (!member.ComponentInstance || !IsSwappedOut(*member.ComponentInstance))
    member.SetGroupingIndicatorVisibility(visibility);
}

}  // namespace brindlow
