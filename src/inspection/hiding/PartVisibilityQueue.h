#pragma once

#include <deque>
#include <memory>
#include <vector>

#include "engine/core/Event.h"
#include "engine/core/Routine.h"
#include "engine/core/SceneObject.h"
#include "shell/FrameBudget.h"

namespace brindlow {

// Hides and shows the meshes of parts for the user, in the order of the requests. A small part is switched inside the
// call; a large sub-assembly takes several frames. Main thread.
class PartVisibilityQueue {
 public:
  enum class Change {
    Hide,
    Show,
    UpdateStyle  // of the record's objects, to MeshVisibility::IsSeeThrough
  };
  // The objects at and below a part at the time it was hidden. Showing uses this list, so that objects that were moved
  // out of the part since then are shown too.
  using HiddenStruct = std::vector<engine::Ref<engine::SceneObject>>;

  struct Request {
    engine::Ref<engine::SceneObject> part;
    Change change = Change::Show;
    std::shared_ptr<HiddenStruct> record;  // filled if it is empty; may be null
    bool updateParents = true;             // in the product structure
  };

  PartVisibilityQueue() = default;
  PartVisibilityQueue(const PartVisibilityQueue&) = delete;
  ~PartVisibilityQueue() { worker_.Stop(); }

  void Add(Request request);
  void Clear();  // drops what has not been done yet
  bool IsBusy() const { return !requests_.empty(); }
  bool IsWaiting(const engine::SceneObject& part) const;  // a request for the very part isn't finished
  engine::Event<> Finished;                               // the last request has been carried out

 private:
  static constexpr size_t kObjectsPerFrame = 1200;

  engine::Routine Work();
  engine::Task<> CarryOut(Request request);

  std::deque<Request> requests_;
  engine::RoutineHandle worker_;
  FrameBudget budget_{kObjectsPerFrame};
};

}  // namespace brindlow
