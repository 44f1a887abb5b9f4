#pragma once

#include "engine/core/Event.h"
#include "engine/core/Ref.h"

namespace brindlow {

class GuidesObject;

// Runs the manipulation box on one guide object for the author; grabbing is off meanwhile. The GuidesGrabBehaviour
// ends it when the object is deleted or reattached, and when the step or the guide is left.
class GuidesManipulationHandler {
 public:
  static inline engine::Event<GuidesObject*, bool> ManipulationStateChange;  // the object may be none

  static void ManipulateObject(GuidesObject& guidesObject);  // in place of the one that has the box
  static void ResumeManipulation();                          // after an undo or redo, which drop the box
  static void EndManipulation();
  static void EndManipulationIfManipulatedObject(GuidesObject& guidesObject);

  static bool IsManipulating();
  static void SetIsManipulating(bool isManipulating);  // raises ManipulationStateChange
};

}  // namespace brindlow
