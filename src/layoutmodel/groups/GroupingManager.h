#pragma once

#include <map>
#include <memory>
#include <optional>
#include <span>
#include <vector>

#include "engine/data/Record.h"
#include "layoutmodel/groups/GroupedComponent.h"

namespace brindlow {

// The numbered groups of components that are moved, copied and locked together. Index -1 is no group.
class GroupingManager : public engine::Component {
  RECORD(GroupingManager);
  struct Group {
    int index;
    std::vector<engine::Ref<GroupedComponent>> members;
  };

  static inline engine::Ref<GroupingManager> Instance;

  // Membership --------------------------------------------------------------------------------------
  // Moves a registered component into a group, or with -1 out of its group. `colour` is ignored: each user's own
  // palette colours the groups.
  void GroupingComponent(int componentInstance, int groupIndex, engine::Vec3 colour = {});
  GroupedComponent* SetupGroupedComponent(int index, engine::SceneObject& component, engine::Vec3 componentBounds);
  void ChangeGroupedCollection(GroupedComponent& member, int newIndex);
  void LeaveGroup(GroupedComponent& member);  // at once; the GroupedComponent is destroyed at the end of the frame
  void AddToCollection(GroupedComponent& member);
  void RemoveFromCollection(GroupedComponent& member);
  int GetNextGroupIndex() const;  // the first group that has become empty, else the lowest unused index

  // The members that are not swapped out; none for an index that was never used.
  std::vector<ComponentInstance*> GetGroupedComponentCollection(int index) const;
  // What every tool moves as one: the members of the component's group, or else itself.
  static std::vector<ComponentInstance*> MovedWith(ComponentInstance& component);
  int GetGroupedCollectionCount(int index) const;                          // of all members
  std::vector<Group> GetAllGroupedCollections() const { return groups_; }  // in the order of their making

  // In the world. Without components, a box of no size at the origin.
  static engine::Bounds CalculateCollectiveBounds(std::span<ComponentInstance* const> components);
  engine::Bounds CalculateCollectiveBounds(int groupIndex) const;

  // Indicators --------------------------------------------------------------------------------------
  // `currentMaterial`, or else a new one, in the group's colour.
  std::shared_ptr<engine::Material> GetMaterial(int index, std::shared_ptr<engine::Material> currentMaterial = nullptr);
  engine::Vec3 GroupColour(int index);  // red, green and blue, as sessions carry it
  bool GroupingIndicatorsVisible() const { return allIndicatorsVisible_; }
  void SetGroupingVisibility(bool visibility);
  void SetGroupingVisibility(int groupIndex, bool visibility);  // does nothing while all are shown
  void SetGroupedComponentVisibility(GroupedComponent& member, bool visibility);

  // No caller yet.
  std::optional<std::vector<GroupedComponent*>> GetGroupedCollection(int index) const;

 protected:
  void OnWake() override;

 private:
  std::vector<GroupedComponent*> Members(int index) const;
  bool Unlist(const GroupedComponent& member);
  static void Announce(const GroupedComponent& member, int index);

  engine::Ref<engine::SceneObject> groupingIndicator_;  // switched off; each indicator is a copy
  std::shared_ptr<engine::Material> groupingIndicatorMaterial_;
  std::vector<engine::Color> preDefinedColours_;

  std::vector<Group> groups_;
  std::map<int, engine::Color> randomlyGeneratedColours_;
  bool allIndicatorsVisible_ = false;
};

}  // namespace brindlow
