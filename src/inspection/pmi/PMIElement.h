#pragma once

#include <string>
#include <vector>

#include "engine/core/Event.h"
#include "engine/core/SceneObject.h"

namespace brindlow {

enum class PMIElementVisibilityState { On, Off, Mixed };
enum class PMIExpandState { None, Expanded, Collapsed };

class PMIElement;

// An element's place in a list of the PMI panel. Lists are in pre-order.
struct PMIListEntry {
  PMIElement* element = nullptr;
  int depth = 0;
  PMIExpandState expandState = PMIExpandState::None;
};

// A node of the graph of product and manufacturing information (PMI): a definition, part, view, group or dimension.
// A dimension has several parents: its group and each view that lists it. The definition owns all nodes.
class PMIElement {
 public:
  virtual ~PMIElement() = default;

  engine::Event<PMIElementVisibilityState> ElementVisibilityStateChanged;

  const std::string& PMIElementName() const { return name_; }
  engine::SceneObject* PMIElementGO() const { return object_; }  // only definitions and dimensions have one
  PMIElementVisibilityState ElementVisibilityState() const { return state_; }

  void SetPMIElementValues(std::string name, engine::SceneObject* object = nullptr);
  void AddChildElement(PMIElement& child);  // links both ways

  // Switches this element and all below it; their parents follow.
  void PMIElementVisibilityChanged(bool isOn);
  void Toggle() { PMIElementVisibilityChanged(!isEnabled_); }

  // Appends this element and those below it.
  virtual void SetPMIElementRowRecursive(std::vector<PMIListEntry>& rows, int depth);
  // Removes what is empty below it. True when it is empty itself.
  virtual bool SanitizeElement() { return false; }

  // No caller yet.
  const std::vector<PMIElement*>& ParentElements() const { return parents_; }
  const std::vector<PMIElement*>& ChildElements() const { return children_; }
  bool PMIElementEnabled() const { return isEnabled_; }

 private:
  void ChildPMIElementVisibilityChanged(bool isOn);
  void NotifyParents(bool isOn);
  void VisibilityStateChanged(PMIElementVisibilityState state);
  void SetEnabled(bool isOn);

  std::string name_;
  engine::Ref<engine::SceneObject> object_;
  std::vector<PMIElement*> parents_, children_;
  size_t enabledChildren_ = 0;  // counted, so that switching a large group takes linear time
  bool isEnabled_ = false;
  PMIElementVisibilityState state_ = PMIElementVisibilityState::Off;
};

}  // namespace brindlow
