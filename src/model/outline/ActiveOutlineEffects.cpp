/*
 * Keeps the one list of outlines that are switched on, and switches them on and off. An entry
 * remembers whether it was asked for manually; an automatic request cannot remove such an entry.
 * Highlighting a tree node also switches the outlines below it off and on again, to keep their
 * order. While manipulation is monitored, each change of its state starts a short refresh of the
 * whole list.
 */
#include "model/outline/ActiveOutlineEffects.h"

#include "model/outline/IOutlinable.h"
#include "model/tree/CADNode.h"

namespace brindlow {
namespace {

// The reference does not keep its object: it can turn empty, and such entries stay until the next
// clean-up.
struct Entry {
  engine::Ref<IOutlinable> outlinable;
  bool isManual;
};

std::vector<Entry>& Entries() {
  static std::vector<Entry> entries;
  return entries;
}

// The iterator is good only until the list changes. Callers rule out null first.
std::vector<Entry>::iterator Find(const IOutlinable* outlinable) {
  return std::find_if(Entries().begin(), Entries().end(),
                      [&](const Entry& entry) { return entry.outlinable.Get() == outlinable; });
}

// The outlines of parts below the node are switched on after its own, so that they stay visible.
void Highlight(CADNode& node, bool isManual) {
  std::vector<OutlineExt*> below;
  for (const Entry& entry : Entries()) {
    // Null for an entry that is gone or is no tree node; both are passed over.
    auto* other = dynamic_cast<CADNode*>(entry.outlinable.Get());
    if (other && &other->Assembly() == &node.Assembly() && node.IsAncestorOf(*other) && other->Outline())
      below.push_back(other->Outline());
  }
  for (OutlineExt* outline : below) outline->SetEnabled(false);
  node.Outline()->SetOutlineColor(node.GetOutlineEffectColor(isManual));
  node.Outline()->SetEnabled(true);
  for (OutlineExt* outline : below) outline->SetEnabled(true);
}

// Also drops the entries of what is gone.
void SwitchAll(bool isOn) {
  std::erase_if(Entries(), [](const Entry& entry) { return !entry.outlinable || !entry.outlinable->Outline(); });
  // Runs over a copy, so that a change to the list while an outline is switched does not break the
  // loop. The clean-up above lets it use each outline unchecked.
  for (const Entry& entry : std::vector(Entries())) entry.outlinable->Outline()->SetEnabled(isOn);
}

// Switches the listed outlines off and, a tenth of a second of real time later, on again. The list
// is read afresh after the pause: what was removed meanwhile stays off.
engine::Routine Refresh() {
  constexpr double kPauseSeconds = 0.1;
  SwitchAll(false);
  co_await engine::RealSeconds(kPauseSeconds);
  SwitchAll(true);
}

}  // namespace

// Returns true for a new entry or one raised from automatic to manual, and false otherwise,
// although the outline is switched on even then.
bool ActiveOutlineEffects::Add(IOutlinable* outlinable, bool manualRequest, const engine::Color* colour) {
  if (!outlinable || !outlinable->Outline()) return false;
  if (auto* node = dynamic_cast<CADNode*>(outlinable))
    Highlight(*node, manualRequest);
  else
    outlinable->Outline()->SetEnabled(true);

  if (const auto known = Find(outlinable); known == Entries().end()) {
    // Clearing out entries at each addition keeps the list from growing with what is gone. `known`
    // is not used after this.
    std::erase_if(Entries(), [](const Entry& entry) { return !entry.outlinable; });
    Entries().push_back({outlinable, manualRequest});
  } else {
    if (!manualRequest || known->isManual) return false;
    known->isManual = true;
  }
  // Comes after Highlight, whose colour it replaces. A call that has returned false above leaves
  // the given colour unused.
  if (colour) UpdateColor(outlinable, *colour);
  return true;
}

bool ActiveOutlineEffects::Remove(IOutlinable* outlinable, bool manualRequest) {
  if (!outlinable) return false;
  const auto known = Find(outlinable);
  // An automatic request, such as the end of a hover, leaves a manual outline on; a manual one
  // removes either kind.
  if (known == Entries().end() || (known->isManual && !manualRequest)) return false;
  Entries().erase(known);
  if (OutlineExt* outline = outlinable->Outline()) outline->SetEnabled(false);
  return true;
}

bool ActiveOutlineEffects::Contains(const IOutlinable* outlinable) {
  return outlinable && Find(outlinable) != Entries().end();
}

bool ActiveOutlineEffects::IsManual(const IOutlinable* outlinable) {
  // Contains comes first, since Find gives the end of the list for what is not there.
  return Contains(outlinable) && Find(outlinable)->isManual;
}

bool ActiveOutlineEffects::NodeIsHighlighted(const CADNode* node) {
  return Contains(node);
}

// Needs no entry in the list, but the outlinable must not be null; only a missing outline is
// passed over.
void ActiveOutlineEffects::UpdateColor(IOutlinable* outlinable, const engine::Color& colour) {
  if (OutlineExt* outline = outlinable->Outline()) outline->SetOutlineColor(colour);
}

void ActiveOutlineEffects::UpdateMode(IOutlinable* outlinable, OutlineMode mode) {
  if (OutlineExt* outline = outlinable->Outline()) outline->SetOutlineMode(mode);
}

void ActiveOutlineEffects::UpdateVisuals(IOutlinable* outlinable, const engine::Color& colour, float width,
                                         OutlineMode mode) {
  UpdateColor(outlinable, colour);
  if (OutlineExt* outline = outlinable->Outline()) outline->SetOutlineWidth(width);
  UpdateMode(outlinable, mode);
}

void ActiveOutlineEffects::KillOutlinesOnObject(const engine::SceneObject& object) {
  for (OutlineExt* outline : object.GetAllBelow<OutlineExt>(engine::Reach::InactiveToo)) outline->SetEnabled(false);
}

void ActiveOutlineEffects::MonitorManipulationChanges(bool monitor, engine::Event<bool>& manipulationStateChanged) {
  static engine::Object subscriber;
  // The static object serves only as the key of this subscription. Removing it first means that
  // monitoring twice still subscribes once, and that `monitor` false just unsubscribes.
  manipulationStateChanged.RemoveAll(&subscriber);
  if (monitor) manipulationStateChanged.Add(&subscriber, OnManipulationStateChange);
}

// The new state is ignored: the start and the end of a manipulation both refresh.
void ActiveOutlineEffects::OnManipulationStateChange(bool) {
  engine::StartRoutine(Refresh());
}

}  // namespace brindlow
