#pragma once

#include <functional>
#include <memory>
#include <optional>
#include <vector>

#include "engine/core/Component.h"
#include "engine/core/Layers.h"
#include "engine/data/Record.h"
#include "engine/physics/Physics.h"

namespace engine {

struct Hull;

// A shape at its owner's place that rays hit and trigger volumes detect.
//
// A trigger volume lets rays pass and reports contacts. When one begins or ends, every component on its object and on
// the other collider's gets OnTriggerEnter or OnTriggerExit with the other side's collider, once a frame, before the
// updates. A collider that is switched on within another one begins a contact; switching off or destroying one ends its
// contacts without a call. When thousands of colliders change at once, their calls are spread over the next frames.
class Collider : public Component {
  RECORD(Collider);

  void SetIsTrigger(bool trigger);
  // The layers whose colliders this trigger volume detects. Choose few for one that moves each frame.
  LayerMask TriggerLayers() const { return triggerLayers_; }
  void SetTriggerLayers(LayerMask layers);
  // Whether a solid collider touches this trigger volume as soon as their world boxes intersect: far cheaper than
  // testing triangles, for volumes that hold thousands of parts. Other trigger volumes are still tested exactly.
  void SetTestsBoundsOnly(bool on);

  virtual Bounds WorldBounds() const = 0;  // also while switched off
  // The nearest point of the surface; for solids the point itself when it lies inside.
  virtual Vec3 ClosestPoint(Vec3 point) const = 0;
  // Against this collider alone, whatever its layer. None while it is switched off.
  std::optional<RayHit> CastRay(const Ray& ray, float length) const;

 protected:
  struct Entry {
    float distance;
    Vec3 normal;
    int triangle = -1;
  };
  using HullTest = std::function<bool(const Hull&)>;

  void OnEnable() override;
  void OnDisable() override;
  void OnDestroy() override;
  void ShapeChanged();                                // to be called after any change but one of the owner's place
  bool IsPlaced() const { return slot_ != kNoSlot; }  // in the physics scene, from the first enabling on

 private:
  friend class PhysicsScene;
  // Updates the values behind PlacedLocalBounds that are copied from other objects, so that moving thousands of
  // colliders touches little memory.
  virtual void Refresh() {}
  // The local box, if WorldBounds is just that box transformed: then the collider isn't needed when its carrier moves.
  virtual std::optional<Bounds> PlacedLocalBounds() const { return std::nullopt; }
  virtual std::optional<Entry> Enter(const Ray& ray, float length) const = 0;
  // Whether the test holds for one of the convex pieces that touch `near`.
  virtual bool AnyPiece(const Bounds& near, const HullTest& test) const = 0;
  bool Touches(const Hull& hull) const;
  bool Touches(const Collider& other) const;

  bool trigger_ = false;
  bool testsBoundsOnly_ = false;
  bool awaitsContacts_ = false;  // queued for finding its contacts anew
  LayerMask triggerLayers_;
  static constexpr uint32_t kNoSlot = UINT32_MAX;
  uint32_t slot_ = kNoSlot;
  uint32_t order_ = 0;                                // of first enabling
  std::unique_ptr<std::vector<Collider*>> touching_;  // kept on both sides, sorted by order
};

}  // namespace engine
