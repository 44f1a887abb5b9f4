/*
 * Works out the ids of details that no message announces. The constructor gathers the details from
 * the layout state, brings them into loading order with the help of the undo stack, and gives them
 * ascending free ids from just above the highest original component. Sorting has to come before
 * numbering, since Number goes by position in details_. After that, SceneryIsThere marks sceneries
 * as present and TakeNext releases the details one by one in the order of their ids.
 */
#include "collaboration/channels/DetailIds.h"

#include <algorithm>
#include <map>

#include "layoutmodel/package/Layout.h"

namespace brindlow {

namespace {

// The instance that a record names, if it is of one of these kinds.
template <class... Kinds, class Record>
std::optional<int> InstanceOf(const Record& record) {
  // A variant holds one alternative at a time, so one matching kind sets the id, and a record of
  // another kind leaves it empty.
  std::optional<int> instance;
  ((std::holds_alternative<Kinds>(record) && (instance = std::get<Kinds>(record).instance)), ...);
  return instance;
}

template <class... Kinds>
std::set<int> InstancesOf(const std::vector<undo_record::Any>& records) {
  std::set<int> instances;
  for (const undo_record::Any& record : records)
    if (const std::optional<int> instance = InstanceOf<Kinds...>(record)) instances.insert(*instance);
  return instances;
}

template <class... Kinds, class Record>
std::set<int> InstancesOf(const std::vector<Record>& records) {
  std::set<int> instances;
  for (const Record& record : records)
    if (const std::optional<int> instance = InstanceOf<Kinds...>(record)) instances.insert(*instance);
  return instances;
}

// Of the components that the layout had when the session opened it. Later ones have an undo record of their addition as
// long as they exist, though the layout may have been saved with them.
int HighestOriginal(const std::vector<LayoutRecord>& state, const std::vector<undo_record::Any>& undo,
                    const std::set<int>& stored) {
  using namespace layout_record;
  const std::set<int> added = InstancesOf<undo_record::Add, undo_record::AddPosed, undo_record::AddPointCloud>(undo),
                      deleted = InstancesOf<undo_record::Delete, undo_record::DeletePosed>(undo),
                      present = InstancesOf<AddComponent, AddFigure, AddPointCloud, AddSlice>(state),
                      removed = InstancesOf<Remove>(state), splitOff = InstancesOf<SceneryPart, ComponentPart>(state);
  const auto isOriginal = [&](int id) {
    if (added.contains(id) || splitOff.contains(id)) return false;
    // An id that the state both removes and adds counts as present, whichever record comes first.
    const bool isGone = removed.contains(id) && !present.contains(id);
    return isGone ? deleted.contains(id) : stored.contains(id);  // else its addition has been undone
  };
  int highest = 0;
  // The removed ids are searched too, because an original that was deleted before this user loaded
  // the layout is missing from stored, though its id was spent. With no original at all the result
  // is 0 and numbering starts at 1.
  for (const std::set<int>* ids : {&stored, &removed})
    for (const int id : *ids)
      if (isOriginal(id)) highest = std::max(highest, id);
  return highest;
}

}  // namespace

std::optional<int> AddedId(const LayoutRecord& edit) {
  using namespace layout_record;
  return InstanceOf<AddComponent, AddFigure, AddPointCloud, AddSlice>(edit);
}

std::optional<int> AnnouncedId(const LayoutRecord& edit) {
  using namespace layout_record;
  if (const std::optional<int> added = AddedId(edit)) return added;
  return InstanceOf<SceneryPart, ComponentPart, Remove>(edit);
}

std::set<int> DetailIds::StoredIds(const Layout& layout) {
  std::set<int> ids;
  const auto addParts = [&](const std::vector<DisassembledSceneryStruct>& parts) {
    for (const DisassembledSceneryStruct& part : parts) ids.insert(part.InstanceID);
  };
  addParts(layout.BaseDisassembledParts);
  for (const auto& component : layout.Components) {
    ids.insert(component->InstanceID);
    addParts(component->DisassembledSceneryParts);
  }
  return ids;
}

DetailIds::DetailIds(const std::vector<LayoutRecord>& state, const std::vector<undo_record::Any>& undo,
                     const std::set<int>& stored) {
  FindDetails(state);
  Sort(undo);
  // Take stored {1, 2, 7} with an Add record for 7, a Remove of 4 with its Delete record, and a
  // SceneryPart 5. The highest original is 4, so the search starts at 5; two details skip the
  // taken 5 and 7 and get 6 and 8.
  std::set<int> taken = stored;
  for (const LayoutRecord& record : state)
    if (const std::optional<int> id = AnnouncedId(record)) taken.insert(*id);
  Number(HighestOriginal(state, undo, stored) + 1, taken);
}

// The state lists them by scenery, before the record that splits the scenery's part off.
void DetailIds::FindDetails(const std::vector<LayoutRecord>& state) {
  std::map<int, std::vector<std::string>> names;
  for (const LayoutRecord& record : state) {
    if (const auto* ungroup = std::get_if<layout_record::Ungroup>(&record))
      std::ranges::copy(ungroup->nodeNames, std::back_inserter(names[ungroup->instance]));
    // A part takes all names gathered for its scenery and leaves the list empty, so a later record
    // of the same instance doesn't repeat them. Names that no part follows are dropped. The id of
    // 0 stands until Number replaces it.
    if (const auto* part = std::get_if<layout_record::SceneryPart>(&record))
      for (std::string& name : std::exchange(names[part->instance], {}))
        details_.push_back({part->instance, std::move(name), 0});
  }
}

// Into the order in which they were loaded: that of the undo records. One without a record follows its scenery's last.
void DetailIds::Sort(const std::vector<undo_record::Any>& undo) {
  std::vector<std::pair<int, std::string>> loaded;
  for (const undo_record::Any& record : undo)
    if (const auto* ungroup = std::get_if<undo_record::Ungroup>(&record))
      loaded.emplace_back(ungroup->instance, ungroup->nodeName);

  std::map<int, size_t> lastPlaces;  // by scenery
  std::vector<std::pair<size_t, Detail>> placed;
  for (Detail& detail : details_) {
    const auto found = std::ranges::find(loaded, std::pair(detail.scenery, detail.nodeName));
    // The place never falls within a scenery, so its details keep the order of the state. With
    // loaded (10, a), (20, b), (10, c) and details 10: a, x, c and 20: b, the places are 0, 0, 2
    // and 1, which gives a, x, b, c. The sort must be stable to keep x behind a.
    size_t& place = lastPlaces[detail.scenery];
    if (found != loaded.end()) place = std::max(place, static_cast<size_t>(found - loaded.begin()));
    placed.emplace_back(place, std::move(detail));
  }
  std::ranges::stable_sort(placed, {}, [](const auto& entry) { return entry.first; });
  details_.clear();
  for (auto& [place, detail] : placed) details_.push_back(std::move(detail));
}

void DetailIds::Number(int first, const std::set<int>& taken) {
  int id = first;
  for (Detail& detail : details_) {
    while (taken.contains(id)) ++id;
    // The new ids needn't be added to taken, because id only climbs.
    detail.id = id++;
  }
}

std::optional<DetailIds::Detail> DetailIds::TakeNext() {
  // Only the front is looked at. A detail whose scenery is missing holds up all behind it, even
  // those whose scenery is there, or they would come out ahead of a lower id.
  if (details_.empty() || !sceneries_.contains(details_.front().scenery)) return std::nullopt;
  Detail next = std::move(details_.front());
  details_.pop_front();
  return next;
}

}  // namespace brindlow
