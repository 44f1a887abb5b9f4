/*
 * Keeps the on, off and mixed states of linked elements in step. A switch sets the element,
 * notifies its parents and then descends to its children, whose own notices come back up; a parent
 * derives its state from its count of enabled children.
 */
#include "inspection/pmi/PMIElement.h"

namespace brindlow {

using State = PMIElementVisibilityState;

void PMIElement::SetPMIElementValues(std::string name, engine::SceneObject* object) {
  name_ = std::move(name);
  object_ = object;
}

void PMIElement::AddChildElement(PMIElement& child) {
  children_.push_back(&child);
  child.parents_.push_back(this);
  // A child that is already on must be counted here, because SetEnabled counts only changes.
  enabledChildren_ += child.isEnabled_;
}

void PMIElement::PMIElementVisibilityChanged(bool isOn) {
  SetEnabled(isOn);
  VisibilityStateChanged(isOn ? State::On : State::Off);
  NotifyParents(isOn);
  // Each child reports back to this element, so switching on three disabled children passes
  // through Mixed, at 1 and 2 of 3, before it ends at On.
  for (PMIElement* child : children_) child->PMIElementVisibilityChanged(isOn);
}

void PMIElement::ChildPMIElementVisibilityChanged(bool isOn) {
  if (isOn) {
    const bool wasEnabled = isEnabled_;
    SetEnabled(true);
    // If this element was already enabled, no count above it changes, so the notice stops here.
    if (!wasEnabled) NotifyParents(true);
    VisibilityStateChanged(enabledChildren_ == children_.size() ? State::On : State::Mixed);
  } else if (enabledChildren_ == 0) {
    SetEnabled(false);
    VisibilityStateChanged(State::Off);
    NotifyParents(false);
  } else {
    VisibilityStateChanged(State::Mixed);
  }
}

void PMIElement::NotifyParents(bool isOn) {
  for (PMIElement* parent : parents_) parent->ChildPMIElementVisibilityChanged(isOn);
}

void PMIElement::VisibilityStateChanged(State state) {
  state_ = state;
  ElementVisibilityStateChanged(state);
}

void PMIElement::SetEnabled(bool isOn) {
  if (object_) object_->SetActive(isOn);
  if (isOn == std::exchange(isEnabled_, isOn)) return;
  for (PMIElement* parent : parents_) isOn ? ++parent->enabledChildren_ : --parent->enabledChildren_;
}

void PMIElement::SetPMIElementRowRecursive(std::vector<PMIListEntry>& rows, int depth) {
  rows.push_back({this, depth});
  for (PMIElement* child : children_) child->SetPMIElementRowRecursive(rows, depth + 1);
}

}  // namespace brindlow
