/*
 * Lists the ghosts of the highlighted part, one row each, and lists them again when a ghost of
 * that part is shown or hidden. It also holds what the rows and the tool buttons share: the target
 * ghost, which a row sets and a tool button takes and clears, and the manipulated object.
 */
#include "guides/author/ghosts/GhostArea.h"

#include <algorithm>

#include "engine/core/SceneObject.h"
#include "engine/data/Fields.h"
#include "engine/scene/Template.h"
#include "engine/ui/Toggle.h"
#include "guides/author/commands/AssemblyMethods.h"
#include "guides/hands/GuidesManipulationHandler.h"
#include "guides/objects/GhostParent.h"
#include "guides/objects/GuideAssembly.h"
#include "guides/objects/GuideAssemblyNode.h"
#include "guides/objects/GuideObjectEvents.h"
#include "guides/objects/GuidesGhost.h"
#include "guides/objects/GuidesObject.h"

using namespace engine;

namespace brindlow {

COMPONENT(GhostArea, BASE(TabbedPanel), FIELD(ghostRowContainer_).Required(), FIELD(autoMoverButtons_).Required(),
          FIELD(noGhostsText_).Required(), FIELD(ghostRowPrefab_).Required(), FIELD(linkAutomoversToggle_).Required())

void GhostArea::OnWake() {
  GuideObjectEvents::GhostShown.Add(this, &GhostArea::ShowGhostRow);
  GuideObjectEvents::GhostHidden.Add(this, &GhostArea::HideGhostRow);
  GuidesManipulationHandler::ManipulationStateChange.Add(this, &GhostArea::OnManipulationStateChange);
}

void GhostArea::NewObjectHighlighted(GuidesObject& guidesObject) {
  parent_ = dynamic_cast<GhostParent*>(&guidesObject);
  ListGhosts();
  const GuideAssembly* assembly = AssemblyMethods::GuideAssemblyOf(guidesObject);
  if (assembly && assembly->TopNode()) linkAutomoversToggle_->SetOnQuietly(assembly->TopNode()->LinkAutomovers());
}

void GhostArea::ShowGhostRow(GuidesGhost& ghost) {
  if (parent_ && ghost.Parent() == parent_.Get()) ListGhosts();
}

void GhostArea::HideGhostRow(GuidesGhost& ghost) {
  // The ghost is passed on to be left out, so the list is right even if GhostsThisStep() still
  // returns it during this event.
  if (parent_ && ghost.Parent() == parent_.Get()) ListGhosts(&ghost);
}

void GhostArea::ListGhosts(const GuidesGhost* leftOut) {
  std::vector<GuidesGhost*> ghosts;
  if (parent_)
    for (GuidesGhost* ghost : parent_->GhostsThisStep())
      if (ghost && ghost != leftOut) ghosts.push_back(ghost);
  // Closes the tool buttons when their ghost is no longer listed. With no target the count is 0
  // too, as the list holds no nulls. This comes before the rows are filled, because
  // GhostRowUI::Show() reads the target.
  if (std::ranges::count(ghosts, targetGhost_.Get()) == 0) SetAutoMoverButtonsActive(nullptr, false);
  rows_.Show(*ghostRowPrefab_, *ghostRowContainer_, ghosts.size(), [&](GhostRowUI& row, size_t i) {
    row.Show(*ghosts[i]);
    // A row filled now has missed the last change event, so it gets the state from the stored
    // object.
    row.OnManipulationStateChange(manipulatedObject_, manipulatedObject_.Get() != nullptr);
  });
  SetNoGhostsTextActive(ghosts.empty());
}

void GhostArea::OnManipulationStateChange(GuidesObject* guidesObject, bool isOn) {
  manipulatedObject_ = isOn ? guidesObject : nullptr;
  for (GhostRowUI* row : rows_) row->OnManipulationStateChange(guidesObject, isOn);
}

void GhostArea::SetAutoMoverButtonsActive(GuidesGhost* ghost, bool active) {
  targetGhost_ = ghost;
  autoMoverButtons_->SetActive(active);
}

void GhostArea::SetNoGhostsTextActive(bool active) {
  noGhostsText_->SetActive(active);
}

}  // namespace brindlow
