#pragma once

#include <memory>

#include "engine/core/SceneObject.h"
#include "engine/data/Record.h"
#include "model/MaterialOverride.h"

namespace brindlow {

// Owns the fact whether a mesh is drawn and whether rays meet it: renderer and collider follow from the reasons to hide
// it. Whoever hides a mesh gives a reason and later takes back that one, and need not know of the others. Only meshes
// that have a reason carry this component.
class MeshVisibility : public engine::Component {
  RECORD(MeshVisibility);

 public:
  enum Reason {
    Person = 1,      // the user has hidden the part; drawn see-through if that is the style
    GuideStep = 2,   // the guide's step leaves it out
    Room = 4,        // it is too far away: not drawn, but rays and the rooms' cells still find it
    Scenery = 8,     // an animation plays without its surroundings: not drawn
    Animation = 16,  // its model is being animated: drawn, but rays pass
    Carried = 32,    // it is in a hand or being aligned: drawn, but rays pass
    Unused = 64      // it marks something for a mode that is off: not drawn
  };
  static constexpr int kAllReasons = 127;

  static void Hide(engine::SceneObject& mesh, Reason reason) { Set(mesh, reason, true); }
  static void Show(engine::SceneObject& mesh, Reason reason) { Set(mesh, reason, false); }
  static void Set(engine::SceneObject& mesh, Reason reason, bool isHidden);
  static bool IsHidden(const engine::SceneObject& mesh, Reason reason);
  // Whether it would be drawn, as usual, if the user stood beside it.
  static bool IsDrawnNearby(const engine::SceneObject& mesh);

  // Draws the mesh although it is hidden, for a picture that is taken before Expose(mesh, 0) follows.
  static void Expose(engine::SceneObject& mesh, int despiteReasons);

  // How the parts that the user hides look. A mesh that is hidden already changes with UpdateStyle.
  static bool IsSeeThrough() { return isSeeThrough_; }
  static void SetSeeThrough(bool isSeeThrough) { isSeeThrough_ = isSeeThrough; }
  static void UpdateStyle(engine::SceneObject& mesh);

 protected:
  void OnWake() override;

 private:
  void Follow();

  static inline bool isSeeThrough_ = false;

  int reasons_ = 0;
  int exposedDespite_ = 0;
  bool isDrawn_ = true, isMet_ = true;  // by itself, without any reason
  bool isOriginal_ = false;             // not the copy of a hidden mesh
  std::unique_ptr<MaterialOverride> seeThrough_;
};

// On a mesh's object: draws something in its stead from afar, and hears when IsDrawnNearby changes.
class IMeshStandIn {
 public:
  virtual ~IMeshStandIn() = default;
  virtual void OnDrawnNearbyChanged() = 0;
};

}  // namespace brindlow
