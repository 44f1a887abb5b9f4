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

// A part of the scene that rays hit and volumes touch, at its owner's place.
//
// A trigger volume lets rays pass, and tells of what begins and ceases to touch it: every component on
// its object and on the other collider's gets OnTriggerEnter and OnTriggerExit with the other side's
// collider, once a frame, before the updates. What touches already when either is switched on is
// entered; when either is switched off or destroyed nobody is told. When thousands of colliders change at once,
// their calls are spread over the next frames.
class Collider : public Component {
  RECORD(Collider);

  bool IsTrigger() const { return trigger_; }
  void SetIsTrigger(bool trigger);
  // The layers whose colliders count for this trigger volume. Few are best for one that moves each frame.
  LayerMask TriggerLayers() const { return triggerLayers_; }
  void SetTriggerLayers(LayerMask layers);
  // Whether a solid collider touches this trigger volume as soon as their world boxes intersect: far cheaper than
  // testing triangles, for volumes that hold thousands of parts. Other trigger volumes are still tested exactly.
  bool TestsBoundsOnly() const { return testsBoundsOnly_; }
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
  // To take over from elsewhere what PlacedLocalBounds gives, so that moving thousands touches little memory.
  virtual void Refresh() {}
  // Where WorldBounds is this box transformed, which spares a look at the collider when its carrier moves.
  virtual std::optional<Bounds> PlacedLocalBounds() const { return std::nullopt; }
  virtual std::optional<Entry> Enter(const Ray& ray, float length) const = 0;
  // Whether the test holds for one of the convex pieces, those away from `near` aside.
  virtual bool AnyPiece(const Bounds& near, const HullTest& test) const = 0;
  bool Touches(const Hull& hull) const;
  bool Touches(const Collider& other) const;

  bool trigger_ = false;
  bool testsBoundsOnly_ = false;
  bool awaitsContacts_ = false;  // listed among those whose contacts are to be found anew
  LayerMask triggerLayers_;
  static constexpr uint32_t kNoSlot = UINT32_MAX;
  uint32_t slot_ = kNoSlot;
  uint32_t order_ = 0;                                // of first enabling
  std::unique_ptr<std::vector<Collider*>> touching_;  // kept on both sides, sorted by order
};

}  // namespace engine
