#pragma once

#include <unordered_map>

#include "engine/math/Types.h"

namespace brindlow {

class IUndoActionListener;

// One edit on the undo stacks. It names its objects by instance id or full path, so that it still works after they
// were deleted and made again.
class IUndoAction {
 public:
  using Places = std::unordered_map<int, engine::Pose>;  // of components, by instance id
  virtual ~IUndoAction() = default;
  virtual void Undo() = 0;
  virtual void Redo() = 0;
  virtual void NetworkUndoAction(IUndoActionListener& listener) const = 0;  // tells it the whole content
  virtual bool MustWaitToRedo() const { return false; }  // the object that it acts on is still loading
  virtual bool HasLapsed() const { return false; }       // undo and redo pass over it
  // Where components stand once it is undone, or else done.
  virtual void NotePlaces(Places&, [[maybe_unused]] bool isUndone) const {}
};

}  // namespace brindlow
