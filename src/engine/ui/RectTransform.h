#pragma once

#include <array>

#include "engine/core/Event.h"
#include "engine/core/SceneObject.h"
#include "engine/data/Record.h"
#include "engine/scene/Authored.h"
#include "engine/ui/Rect.h"

namespace engine {

// The place of an interface object: a rectangle held by anchors in its parent's rectangle. The
// scene object's local position stands for the pivot, in canvas units, and may also be set directly.
// Everything is right at once after a change, for inactive objects too. A new one fills its parent.
class RectTransform : public Component, public Authored {
  RECORD(RectTransform);

 public:
  static constexpr int kOrder = -1000;  // in place before anything else of a panel wakes

  // Fractions of the parent's rectangle, (0, 0) at its lower left. Equal ones hold a rectangle of
  // fixed size at a point; different ones stretch it with the parent.
  Vec2 AnchorMin() const { return anchorMin_; }
  Vec2 AnchorMax() const { return anchorMax_; }
  void SetAnchors(Vec2 min, Vec2 max);
  Vec2 Pivot() const { return pivot_; }  // a fraction of the rectangle itself
  void SetPivot(Vec2 pivot);
  Vec2 AnchoredPosition() const;  // of the pivot, from its anchor
  void SetAnchoredPosition(Vec2 position);
  // The size, or with stretching anchors what is added to the space between them.
  void SetSizeDelta(Vec2 size);

  Rect LocalRect() const;  // from the pivot
  Vec2 Size() const;
  void SetSize(Vec2 size);  // keeps the anchors
  void SetSizeAlong(Axis axis, float size);
  // Holds the rectangle at an edge of the parent, `inset` away from it and `size` wide.
  void SetInset(Edge edge, float inset, float size);
  // Fills the parent, less these margins.
  void Stretch(float left = 0, float right = 0, float top = 0, float bottom = 0);

  // Lower left, upper left, upper right, lower right.
  std::array<Vec3, 4> WorldCorners() const;
  RectTransform* Parent() const;

  Event<> Resized;  // raised at once when the size has changed, also while laying out

  void FieldsWereSet() override;
  void BeforeCopy() override { position_ = AnchoredPosition(); }

 protected:
  void OnWake() override;
  void OnEnable() override;
  void OnDisable() override;

 private:
  void Place();
  Rect ParentRect() const;
  Vec2 AnchorPoint(const Rect& parent) const;
  Vec2 SizeIn(const Rect& parent) const;
  void MoveTo(Vec2 local);
  void SizeChanged(const Rect& before);
  void ParentChanged(const Rect& before, const Rect& now);
  template <class Change>
  void Alter(Change&& change);

  Vec2 anchorMin_{0};
  Vec2 anchorMax_{1};
  Vec2 pivot_{0.5f};
  Vec2 position_{0};  // as authored; replaced by the object's local position once it is placed
  Vec2 sizeDelta_{0};
  bool placed_ = false;
};

// The object's rectangle, given to it if it has none yet.
RectTransform& RectOf(SceneObject& object);

}  // namespace engine
