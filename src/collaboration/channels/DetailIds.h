#pragma once

#include <deque>
#include <optional>
#include <set>
#include <string>
#include <vector>

#include "protocol/records/LayoutRecords.h"
#include "protocol/records/UndoRecords.h"

namespace brindlow {

struct Layout;

// The details that were loaded in sceneries before this user joined, and their instance ids. No message tells these:
// everybody takes the next free id when the presenter loads a detail. A late joiner works them out from the ids that
// the states do tell, which leave a gap for each detail.
class DetailIds {
 public:
  struct Detail {
    int scenery;  // the instance id of the part that holds its node
    std::string nodeName;
    int id;
  };

  static std::set<int> StoredIds(const Layout& layout);  // of components and split-off parts

  DetailIds() = default;
  // From the whole state of the layout channel, the undo stack with its lowest record first, and the ids that the
  // layout had when this user loaded it.
  DetailIds(const std::vector<LayoutRecord>& state, const std::vector<undo_record::Any>& undo,
            const std::set<int>& stored);

  void SceneryIsThere(int instance) { sceneries_.insert(instance); }
  // The next one in the order of the ids, unless its scenery isn't there yet.
  std::optional<Detail> TakeNext();

 private:
  void FindDetails(const std::vector<LayoutRecord>& state);
  void Sort(const std::vector<undo_record::Any>& undo);
  void Number(int first, const std::set<int>& taken);

  std::deque<Detail> details_;
  std::set<int> sceneries_;
};

// The id that an edit gives out, or shows to be spent.
std::optional<int> AnnouncedId(const LayoutRecord& edit);
std::optional<int> AddedId(const LayoutRecord& edit);  // of a model that it adds

}  // namespace brindlow
