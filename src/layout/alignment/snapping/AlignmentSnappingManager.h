#pragma once

#include <memory>
#include <optional>
#include <span>
#include <vector>

#include "engine/data/Record.h"
#include "layout/alignment/AlignableObject.h"

namespace engine {
class Template;
}

namespace brindlow {

// Switches the snapping planes of all models on and off together, and casts face rays against them. The planes are not
// colliders: the pointer passes through them, and switching on thousands only requires their bounds.
class AlignmentSnappingManager : public engine::Component {
  RECORD(AlignmentSnappingManager);

 public:
  static constexpr int kOrder = -50;
  static inline engine::Ref<AlignmentSnappingManager> Instance;

  void AddAlignableObject(AlignableObject& object) { alignableObjects_.emplace_back(&object); }
  void RemoveAlignableObject(const AlignableObject& object);

  // Switches on the planes of all other models. Does nothing while planes are on.
  void EnableAlignment(const AlignableObject& aligningObject);
  void EnableAlignment(std::span<const AlignableObject* const> aligningObjects);
  void DisableAlignment();
  std::optional<SnappingHit> CastRay(const RayStruct& ray, float length);  // the nearest hit

  engine::Template& GetSnappingPlane() const { return *snappingPlane_; }

 protected:
  void OnWake() override { Instance = this; }

 private:
  struct Planes {
    engine::Ref<AlignableObject> object;
    engine::Bounds bounds;
  };
  void Cover(const engine::Bounds& reach);

  std::shared_ptr<engine::Template> snappingPlane_;  // what a highlighted plane looks like
  std::vector<engine::Ref<AlignableObject>> alignableObjects_;
  std::vector<Planes> distant_, nearby_;  // of those that are on: outside and inside the region
  engine::Bounds region_;                 // around the rays cast so far
  bool isActive_ = false;
};

}  // namespace brindlow
