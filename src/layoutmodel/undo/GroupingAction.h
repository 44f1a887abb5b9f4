/*
 * Holds a change of group as an instance id and two indexes, so that undo and redo are one
 * operation with a different target. The record itself never changes after construction, and the
 * component is looked up by id at each step.
 */
#pragma once

#include "layoutmodel/undo/IUndoAction.h"

namespace brindlow {

class ComponentInstance;

// The undo record of a component joining, leaving or changing its group; -1 is no group.
class GroupingAction : public IUndoAction {
 public:
  GroupingAction(int instanceId, int previousGroupIndex, int newGroupIndex)
      : instanceId_(instanceId), previousGroupIndex_(previousGroupIndex), newGroupIndex_(newGroupIndex) {}
  GroupingAction(const ComponentInstance* component, int previousGroupIndex, int newGroupIndex);

  void Undo() override { MoveTo(previousGroupIndex_); }
  void Redo() override { MoveTo(newGroupIndex_); }
  void NetworkUndoAction(IUndoActionListener& listener) const override;

  int InstanceId() const { return instanceId_; }
  int PreviousGroupIndex() const { return previousGroupIndex_; }
  int NewGroupIndex() const { return newGroupIndex_; }

 private:
  // Does nothing if the id is negative or its component can't be found.
  void MoveTo(int groupIndex) const;

  int instanceId_;
  int previousGroupIndex_;
  int newGroupIndex_;
};

}  // namespace brindlow
