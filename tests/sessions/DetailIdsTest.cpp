// Which ids a late joiner gives to the details that the presenter has loaded.
#include <gmock/gmock.h>

#include "collaboration/channels/DetailIds.h"

using namespace brindlow;

namespace {

namespace layout = layout_record;
namespace undo = undo_record;

// Checks the ids that DetailIds gives to ungrouped nodes, from a recorded layout state, an undo
// stack and the ids in the stored layout. Each case is written as data, and one test takes the
// details until none is left and compares them as text. An id that is in use, or was used and
// removed, has to be left out: with 1 to 3 stored, 4 for the hall and 5 and 7 added, the door gets
// 6.
struct Case {
  const char* name;
  std::vector<LayoutRecord> state;
  // Its order decides the order of the ids. In the last case the state names Door and Gate
  // together, but the stack has Roof between them, so they get 6, 8 and 7 for Roof.
  std::vector<undo::Any> stack;
  std::set<int> stored;  // as this user has loaded the layout
  std::string ids;
};

const layout::Ungroup kDoor{4, {"Door"}};
const layout::SceneryPart kHall{0, 4, "Hall"};
layout::AddComponent Add(int id) {
  return {.instance = id};
}
undo::Add Added(int id) {
  return {.instance = id};
}
undo::Delete Deleted(int id) {
  return {.instance = id};
}
// The undo entry that belongs to kDoor, with the same instance and node.
const undo::Ungroup kLoaded{4, "Door"};

// The layout has the components 1 to 3 when it is opened, and the hall's part gets the id 4.
const Case kCases[] = {
    {"the next one", {kDoor, kHall}, {kLoaded}, {1, 2, 3}, "Door 5"},
    {"between additions", {Add(5), kDoor, kHall, Add(7)}, {Added(5), kLoaded, Added(7)}, {1, 2, 3}, "Door 6"},
    {"saved since", {Add(5), kDoor, kHall, Add(7)}, {Added(5), kLoaded, Added(7)}, {1, 2, 3, 4, 5, 7}, "Door 6"},
    {"saved, and its last addition deleted",
     {kDoor, kHall, layout::Remove{6, true}},
     {kLoaded, Added(6), Deleted(6)},
     {1, 2, 3, 6},
     "Door 5"},
    {"saved, and its last addition undone", {kDoor, kHall, layout::Remove{6, true}}, {kLoaded}, {1, 2, 3, 6}, "Door 5"},
    {"saved without a deleted original",
     {layout::Remove{9, true}, kDoor, layout::SceneryPart{0, 10, "Hall"}, kHall},
     {Deleted(9), kLoaded},
     {1, 2, 3},
     "Door 11"},
    {"a restored original", {layout::Remove{9, true}, Add(9), kDoor, kHall}, {kLoaded}, {1, 2, 9}, "Door 10"},
    {"in the order of loading",
     {layout::Ungroup{4, {"Door", "Gate"}}, kHall, layout::Ungroup{5, {"Roof"}}, layout::SceneryPart{3, 5, "Shed"}},
     {kLoaded, undo::Ungroup{5, "Roof"}, undo::Ungroup{4, "Gate"}},
     {1, 2, 3},
     "Door 6, Roof 7, Gate 8"},
};

TEST(DetailIds, AreTheGapsThatTheStatesLeave) {
  for (const Case& sample : kCases) {
    DetailIds ids(sample.state, sample.stack, sample.stored);
    // No detail may be given out before its scenery is there.
    EXPECT_FALSE(ids.TakeNext());
    // Only the last case ungroups something in 5; for the others, reporting it must change
    // nothing.
    for (const int scenery : {4, 5}) ids.SceneryIsThere(scenery);
    std::vector<std::string> found;
    while (const auto detail = ids.TakeNext()) found.push_back(fmt::format("{} {}", detail->nodeName, detail->id));
    EXPECT_EQ(fmt::to_string(fmt::join(found, ", ")), sample.ids) << sample.name;
  }
}

}  // namespace
