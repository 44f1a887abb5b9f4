/*
 * Works out a rectangle from anchors, pivot and size delta, and keeps the tree below it in step.
 * Until an object is placed, position_ tells how far its pivot lies from the anchor; afterwards
 * the scene object's local position decides, and the offset is derived from it. Setters that can
 * change the rectangle go through Alter, which passes a changed one on to the children, and they
 * compare the parent's old and new rectangle.
 */
#include "engine/ui/RectTransform.h"

#include "engine/core/World.h"
#include "engine/data/Fields.h"
#include "engine/ui/UserInterface.h"

namespace engine {

COMPONENT(RectTransform, FIELD(anchorMin_), FIELD(anchorMax_), FIELD(pivot_), FIELD(position_), FIELD(sizeDelta_))

RectTransform* RectTransform::Parent() const {
  const SceneObject* parent = Owner().Parent();
  return parent ? parent->Get<RectTransform>() : nullptr;
}

Rect RectTransform::ParentRect() const {
  const RectTransform* parent = Parent();
  return parent ? parent->LocalRect() : Rect{};
}

// The pivot's fraction picks the point between the anchors. With anchors 0 and 1, pivot 0.5 and a
// parent from -100 to 100, that is 0.
Vec2 RectTransform::AnchorPoint(const Rect& parent) const {
  return parent.min + parent.Size() * glm::mix(anchorMin_, anchorMax_, pivot_);
}

// With anchors 0 and 1, a parent 200 wide and a delta of -20, the width is 180.
Vec2 RectTransform::SizeIn(const Rect& parent) const {
  return sizeDelta_ + (anchorMax_ - anchorMin_) * parent.Size();
}

Vec2 RectTransform::Size() const {
  // Equal anchors need no parent; otherwise the question climbs until an ancestor has a fixed size
  // or no parent.
  return anchorMin_ == anchorMax_ ? sizeDelta_ : SizeIn(ParentRect());
}

Rect RectTransform::LocalRect() const {
  const Vec2 size = Size();
  return Rect::At(-pivot_ * size, size);
}

Vec2 RectTransform::AnchoredPosition() const {
  return placed_ ? Vec2(Owner().LocalPosition()) - AnchorPoint(ParentRect()) : position_;
}

void RectTransform::MoveTo(Vec2 local) {
  const Vec3 now = Owner().LocalPosition();
  if (Vec2(now) != local) Owner().SetLocalPosition({local, now.z});
}

void RectTransform::FieldsWereSet() {
  // Fields have new values, so position_ counts again instead of the old local position.
  placed_ = false;
  Place();
}

void RectTransform::Place() {
  if (placed_) return;
  if (Parent()) MoveTo(AnchorPoint(ParentRect()) + position_);  // a canvas stands where its object stands
  placed_ = true;
}

template <class Change>
void RectTransform::Alter(Change&& change) {
  const Rect parent = ParentRect();
  const Rect before = LocalRect();
  // Taken before the change, while the old anchors and pivot still fit the local position, which
  // may have been set directly. The change may then overwrite it, as SetInset and Stretch do.
  position_ = AnchoredPosition();
  change();
  MoveTo(AnchorPoint(parent) + position_);
  placed_ = true;
  // A new pivot shifts the rectangle even at the same size, so the children have to follow then
  // too.
  if (LocalRect() != before) SizeChanged(before);
}

void RectTransform::SizeChanged(const Rect& before) {
  const Rect now = LocalRect();
  for (SceneObject* child : Owner().Children())
    if (auto* rect = child->Get<RectTransform>()) rect->ParentChanged(before, now);
  UserInterface::RectChanged(*this, before.Width() != now.Width());  // last: handlers see everything in its new place
}

void RectTransform::ParentChanged(const Rect& before, const Rect& now) {
  // The local position still belongs to the old rectangle, so the offset must be measured against
  // that one.
  const Vec2 position = placed_ ? Vec2(Owner().LocalPosition()) - AnchorPoint(before) : position_;
  const Vec2 sizeBefore = SizeIn(before);
  MoveTo(AnchorPoint(now) + position);
  placed_ = true;
  // With the same size, the rectangle around its own pivot is unchanged, and nothing below needs
  // to move.
  if (SizeIn(now) != sizeBefore) SizeChanged(Rect::At(-pivot_ * sizeBefore, sizeBefore));
}

void RectTransform::SetAnchors(Vec2 min, Vec2 max) {
  if (min == anchorMin_ && max == anchorMax_) return;
  Alter([&] {
    anchorMin_ = min;
    anchorMax_ = max;
  });
}

void RectTransform::SetPivot(Vec2 pivot) {
  if (pivot != pivot_) Alter([&] { pivot_ = pivot; });
}

void RectTransform::SetAnchoredPosition(Vec2 position) {
  // Moving leaves the size alone, so the children need no word of it.
  MoveTo(AnchorPoint(ParentRect()) + position);
  position_ = position;
  placed_ = true;
}

void RectTransform::SetSizeDelta(Vec2 size) {
  if (size != sizeDelta_) Alter([&] { sizeDelta_ = size; });
}

void RectTransform::SetSize(Vec2 size) {
  // Takes off what the anchors already contribute, as SizeIn adds it again.
  if (anchorMin_ != anchorMax_) size -= (anchorMax_ - anchorMin_) * ParentRect().Size();
  SetSizeDelta(size);
}

void RectTransform::SetSizeAlong(Axis axis, float size) {
  Vec2 both = Size();
  both[static_cast<int>(axis)] = size;
  SetSize(both);
}

void RectTransform::SetInset(Edge edge, float inset, float size) {
  const int axis = edge == Edge::Left || edge == Edge::Right ? 0 : 1;
  const bool far = edge == Edge::Right || edge == Edge::Top;
  Alter([&] {
    anchorMin_[axis] = anchorMax_[axis] = far ? 1.0f : 0.0f;
    sizeDelta_[axis] = size;
    // At the right edge with inset 10, size 100 and pivot 0.5 the pivot lies at -60, which puts
    // the right side at -10.
    position_[axis] = far ? -inset - size * (1 - pivot_[axis]) : inset + size * pivot_[axis];
  });
}

void RectTransform::Stretch(float left, float right, float top, float bottom) {
  Alter([&] {
    anchorMin_ = {0, 0};
    anchorMax_ = {1, 1};
    sizeDelta_ = {-left - right, -top - bottom};
    // Margins of 10 left and 30 right with pivot 0.5 give -10. In a parent 200 wide the rectangle
    // is 160 wide and runs from 10 to 170.
    position_ = Vec2(left, bottom) * (1.0f - pivot_) - Vec2(right, top) * pivot_;
  });
}

std::array<Vec3, 4> RectTransform::WorldCorners() const {
  const Rect rect = LocalRect();
  const Mat4& world = Owner().LocalToWorld();
  const Vec2 corners[] = {rect.min, {rect.min.x, rect.max.y}, rect.max, {rect.max.x, rect.min.y}};
  std::array<Vec3, 4> result;
  for (int i = 0; i < 4; ++i) result[i] = Vec3(world * Vec4(corners[i], 0, 1));
  return result;
}

void RectTransform::OnWake() {
  Place();
  UserInterface::Follow(Owner());
}
void RectTransform::OnEnable() {
  UserInterface::HierarchyChanged(Owner());
}
void RectTransform::OnDisable() {
  UserInterface::HierarchyChanged(Owner());
}

RectTransform& RectOf(SceneObject& object) {
  return *object.GetOrAdd<RectTransform>();
}

}  // namespace engine
