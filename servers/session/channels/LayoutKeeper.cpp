/*
 * Folds the stream of layout edits into a short list of records that can be replayed on the stored
 * layout. Receive handles erasures and undos itself and passes the records worth keeping to Keep,
 * which files most of them by kind and instance. While a model is removed, its entry in removed_
 * collects what applies to it, and KeepAdd plays that back through Keep when the model is added
 * again. Ungrouped node names and checklist edits are held apart from the other records until
 * GetState writes them all.
 */
#include "LayoutKeeper.h"

#include <algorithm>
#include <set>

#include "protocol/records/Overloaded.h"

namespace brindlow::server {

namespace record = layout_record;
using Kind = LayoutAction;

namespace {

// The component that a record is about.
std::optional<int> InstanceOf(const LayoutRecord& any) {
  // The branch is settled for each record type at compile time. A type without an instance member
  // gives nullopt, and KeepRemoval then leaves its records alone.
  const auto instanceOf = [](const auto& held) -> std::optional<int> {
    if constexpr (requires { held.instance; }) return held.instance;
    return std::nullopt;
  };
  return std::visit(instanceOf, any);
}

// The model from which it splits a part.
std::optional<int> RootOf(const LayoutRecord& any) {
  if (const auto* part = std::get_if<record::SceneryPart>(&any)) return part->root;
  if (const auto* part = std::get_if<record::ComponentPart>(&any)) return part->root;
  return std::nullopt;
}

bool ChangesSteps(const record::ChecklistModification& change) {
  return change.type == change.kStepAdded || change.type == change.kStepRemoved;
}

}  // namespace

void LayoutKeeper::ClearState() {
  records_.Clear();
  removed_.clear();
  ungroups_.clear();
  modifications_.clear();
}

std::optional<engine::Bytes> LayoutKeeper::GetState() {
  StateWriter writer;
  for (const LayoutRecord& next : records_.InOrder()) {
    // The names go out as one Ungroup just ahead of the part they belong to. Names for an instance
    // without a SceneryPart record are not written.
    if (const auto* part = std::get_if<record::SceneryPart>(&next); part && !ungroups_[part->instance].empty())
      writer.WriteTyped(record::Ungroup{part->instance, ungroups_[part->instance]});
    writer.Write(next);
  }
  // The member itself may be reordered, because KeepModification has already renumbered the other
  // edits to the present steps, and the step changes keep their order among themselves.
  std::ranges::stable_partition(modifications_, ChangesSteps);
  for (const auto& change : modifications_) writer.WriteTyped(change);
  return writer.Take();
}

void LayoutKeeper::Receive(const LayoutEdit& edit) {
  const auto eraseLines = [this](std::optional<int> line) {
    records_.EraseIf(
        [=](Key key, const auto&) { return key.kind == Kind::SealerGunLine && (!line || key.id == line); });
  };
  const Overloaded keep{[this](const LayoutRecord& kept) { Keep(kept); },
                        [](const record::AutoDimension&) {},
                        [this](const record::UndoUngroup& undo) { UndoUngroup(undo); },
                        [&](const record::EraseLines&) { eraseLines(std::nullopt); },
                        [&](const record::EraseLine& erase) { eraseLines(erase.line); },
                        [this](const record::RemovePointCloud& cloud) {
                          KeepRemoval({cloud.instance, true});
                        }};
  std::visit(keep, edit);
}

void LayoutKeeper::Keep(const LayoutRecord& any) {
  const Overloaded keep{
      [&](const record::AddComponent& add) { KeepAdd(add.instance, any); },
      [&](const record::AddFigure& add) { KeepAdd(add.instance, any); },
      [&](const record::AddPointCloud& add) { KeepAdd(add.instance, any); },
      [&](const record::AddSlice& add) { KeepAdd(add.instance, any); },
      [&](const record::Remove& removal) { KeepRemoval(removal); },
      [&](const record::Unlock& unlock) { KeepEdit(Kind::LockComponent, unlock.instance, any); },
      [&](const record::Ungroup& ungroup) { ungroups_[ungroup.instance].push_back(ungroup.nodeNames.front()); },
      [&](const record::LineSegment& segment) {
        // Each segment gets a serial of its own, so a second segment of the same line is added to
        // the first instead of replacing it.
        if (segment.HasPoints()) records_.Put({segment.kType, segment.line, ++lastSerial_}, any);
      },
      [&](const record::ChecklistLoad& load) {
        modifications_.clear();
        records_.Erase({Kind::ChecklistStepChange});
        records_.Put({load.kType}, any);
      },
      [&](const record::ChecklistModification& change) { KeepModification(change); },
      [&](const auto& other) {
        if constexpr (requires { other.instance; })
          KeepEdit(other.kType, other.instance, any);
        else
          records_.Put({other.kType}, any);
      }};
  std::visit(keep, any);
}

void LayoutKeeper::KeepAdd(int instance, const LayoutRecord& add) {
  records_.Put({Kind::AddComponent, instance}, add);
  // The entry is taken out before its edits are replayed. Otherwise KeepEdit would still find the
  // model removed and file them there again.
  if (const auto waiting = removed_.extract(instance))
    for (const LayoutRecord& edit : waiting.mapped().InOrder()) Keep(edit);
}

void LayoutKeeper::KeepEdit(Kind kind, int instance, const LayoutRecord& edit) {
  if (RootOf(edit).value_or(instance) != instance) removed_.erase(instance);  // a part may get a removed model's id
  // With model 5 removed, a part 9 that is split from it goes to the records waiting under 5, and
  // so stays out of the state until 5 is added again.
  const auto removed = removed_.find(RootOf(edit).value_or(instance));
  Records& records = removed == removed_.end() ? records_ : removed->second;
  // A part that is announced again keeps its place before its edits.
  if (LayoutRecord* earlier = RootOf(edit) ? records.Find({kind, instance}) : nullptr)
    *earlier = edit;
  else
    records.Put({kind, instance}, edit);
}

// The removal is kept also for a model that was added in the session: the layout may have been saved with it.
void LayoutKeeper::KeepRemoval(const record::Remove& removal) {
  const std::vector<LayoutRecord> before = records_.InOrder();
  // Parts go with their model: removing 5, from which 9 and 10 were split, gives 5, 9 and 10.
  std::set<int> gone{removal.instance};
  for (const LayoutRecord& next : before)
    if (RootOf(next) == removal.instance) gone.insert(*InstanceOf(next));
  const auto isGone = [&](const LayoutRecord& next) { return InstanceOf(next) && gone.contains(*InstanceOf(next)); };
  records_.EraseIf([&](Key, const LayoutRecord& next) { return isGone(next); });
  for (const int instance : gone) ungroups_.erase(instance);
  // This has to follow the erasure, which goes by instance and would take the new record too.
  records_.Put({removal.kType, removal.instance}, removal);

  // A scenery comes back with its parts split off and where they were; a component comes back whole.
  Records& waiting = removed_[removal.instance];
  // By now the entry exists, even if it is empty, and that is what tells KeepEdit that the model
  // is removed.
  if (removal.isComponent) return;
  for (const LayoutRecord& next : before) {
    if (!isGone(next)) continue;
    if (const auto* part = std::get_if<record::SceneryPart>(&next)) waiting.Put({part->kType, part->instance}, next);
    if (const auto* move = std::get_if<record::Transform>(&next)) waiting.Put({move->kType, move->instance}, next);
  }
}

void LayoutKeeper::UndoUngroup(const record::UndoUngroup& undo) {
  std::vector<std::string>& names = ungroups_[undo.instance];
  const auto last = std::find(names.rbegin(), names.rend(), undo.nodeName);
  // Only the latest match goes: undoing "a" in a, b, a leaves a, b. The step by next is needed
  // because base() points one element past the one found.
  if (last != names.rend()) names.erase(std::next(last).base());
}

// The state first adds and removes the steps and then has the other edits, which name the steps as they are by then.
void LayoutKeeper::KeepModification(const record::ChecklistModification& change) {
  std::erase_if(modifications_, [&](const record::ChecklistModification& earlier) {
    return !ChangesSteps(earlier) && earlier.step == change.step &&
           (earlier.type == change.type || change.type == change.kStepRemoved);
  });
  // Later edits move along with their steps: if a step is added at 1, an edit of step 3 becomes
  // one of step 4. A negative step shifts nothing.
  if (ChangesSteps(change) && change.step >= 0)
    for (record::ChecklistModification& earlier : modifications_)
      if (!ChangesSteps(earlier) && earlier.step >= change.step && earlier.step < INT16_MAX)
        earlier.step += change.type == change.kStepAdded ? 1 : -1;
  modifications_.push_back(change);
}

}  // namespace brindlow::server
