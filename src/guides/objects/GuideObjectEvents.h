#pragma once

#include "engine/core/Event.h"

namespace engine {
class SceneObject;
}

namespace brindlow {

class GhostParent;
class GuideAssembly;
class GuideAssemblyNode;
class GuideShape;
class GuidesGhost;
class GuidesObject;

// What passes between the objects of a guide and the hands and author panels that work on them.
struct GuideObjectEvents {
  // Raised by the hand that takes (true) or releases an object.
  static inline engine::Event<bool, GhostParent*> OnGhostParentGrabStateChanged;
  static inline engine::Event<bool, GuidesGhost*> OnGhostGrabStateChanged;
  static inline engine::Event<bool, GuideShape*> OnShapeGrabStateChanged;  // a release may name no shape

  // Raised by the objects.
  static inline engine::Event<GuidesObject&> Deleting;          // its record is still there; let go of it
  static inline engine::Event<GuideAssemblyNode&> Reattaching;  // the same for a node that returns to its tree
  static inline engine::Event<GuidesObject&> Changed;           // its step state, ghosts, members, setting or thumbnail
  static inline engine::Event<GuidesGhost&> GhostShown, GhostHidden;
  static inline engine::Event<GuidesObject&> ModelAdded;  // a component, assembly or animated model
  // The author's info panel should show this object, or the node of this assembly at that scene object.
  static inline engine::Event<GuidesObject&> InfoRequested;
  static inline engine::Event<GuideAssembly&, engine::SceneObject&> NodeInfoRequested;
};

}  // namespace brindlow
