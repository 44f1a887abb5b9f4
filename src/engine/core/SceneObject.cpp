/*
 * Keeps scene objects in a tree and gives each a tag, a layer, a transform and components.
 * Transform setters store local values and mark the object and those below it as stale; the cached
 * matrix is rebuilt at the next read, relative to the nearest carrier or the world. World-space
 * setters convert into the parent's space and then go through the local ones. Changes of parent,
 * activity or components are handed to the world's lifecycle once the object's own fields are up
 * to date.
 */
#include "engine/core/SceneObject.h"

#include "engine/core/Log.h"
#include "engine/core/Pool.h"
#include "engine/core/WorldState.h"
#include "engine/math/Math.h"

namespace engine {
namespace {

using DVec3 = glm::dvec3;
using DQuat = glm::dquat;

// Tag numbers must fit the 14 bits of tag_, so the highest is 16383.
constexpr size_t kMostTags = 1 << 14;

// A tag's number is its index in `texts`. Number 0 is the empty text, which a new object has
// without a lookup. A deque keeps the references that Tag() returns valid while more tags are
// appended.
struct Tags {
  std::deque<std::string> texts{""};
  std::map<std::string, uint16_t, std::less<>> numbers{{"", 0}};
};
Tags& TheTags() {
  static auto& tags = *new Tags;
  return tags;
}

}  // namespace

engine::World& SceneObject::World() const {
  return engine::World::Get();
}

engine::Scene& SceneObject::Scene() const {
  const SceneObject* root = this;
  while (root->parent_) root = root->parent_;
  return *root->scene_;
}

void SceneObject::SetLayer(int layer) {
  assert(layer >= 0 && layer < 32);
  if (layer_ == layer) return;
  layer_ = static_cast<uint8_t>(layer);
  if (tracked_) World().NoteMoved(*this, tracked_);
}

const std::string& SceneObject::Tag() const {
  return TheTags().texts[tag_];
}
void SceneObject::SetTag(std::string_view tag) {
  Tags& tags = TheTags();
  auto found = tags.numbers.find(tag);
  if (found == tags.numbers.end()) {
    if (tags.texts.size() >= kMostTags) throw std::length_error("too many different tags");
    // The size before the append is the index the text gets next: the first new tag finds one
    // entry and becomes number 1.
    found = tags.numbers.emplace(tag, static_cast<uint16_t>(tags.texts.size())).first;
    tags.texts.emplace_back(tag);
  }
  tag_ = found->second;
}

void SceneObject::SetActive(bool active) {
  if (active_ == active) return;
  active_ = active;
  SceneObject* self = this;
  World().state_->lifecycle.UpdateActivity({&self, 1});
}

// Hierarchy -----------------------------------------------------------------------------------

PointerList<SceneObject>& SceneObject::Siblings() const {
  return parent_ ? parent_->children_ : scene_->roots_;
}

int SceneObject::SiblingIndex() const {
  // An object seldom moves far, so the search goes outwards from its last known place.
  const auto& siblings = Siblings();
  const size_t count = siblings.size();
  // The hint includes the list's Offset(), which is taken off again here. The inner min stops the
  // unsigned subtraction from wrapping, the outer one keeps the result in the list: hint 7 gives 4
  // at offset 3, and 0 at offset 9.
  const size_t hint = std::min(siblingHint_ - std::min<size_t>(siblingHint_, siblings.Offset()), count - 1);
  size_t index = siblings[0] == this ? 0 : hint;
  for (size_t distance = 1; siblings[index] != this; ++distance) {
    assert(distance < count);
    // From hint 4 the places tried are 3, 5, 2, 6 and so on. Checking `distance <= hint` first
    // avoids an index below zero, and past the end the last place is simply tried again. The
    // object must be in the list.
    const bool isBefore = distance <= hint && siblings[hint - distance] == this;
    index = isBefore ? hint - distance : std::min(hint + distance, count - 1);
  }
  siblingHint_ = static_cast<uint32_t>(index + siblings.Offset());
  return static_cast<int>(index);
}

void SceneObject::SetSiblingIndex(int index) {
  auto& siblings = Siblings();
  const int old = SiblingIndex();
  index = std::clamp(index, 0, static_cast<int>(siblings.size()) - 1);
  const auto begin = siblings.begin();
  // Rotating shifts those in between by one and keeps their order: in A B C D, moving D to 1 gives
  // A D B C, and moving A to 2 gives B C A D. Their hints are then off by one, which SiblingIndex
  // copes with.
  if (index < old)
    std::rotate(begin + index, begin + old, begin + old + 1);
  else
    std::rotate(begin + old, begin + old + 1, begin + index + 1);
  siblingHint_ = static_cast<uint32_t>(index + siblings.Offset());
  if (index != old) Report(Change::Place);
}

void SceneObject::SetAsLastSibling() {
  SetSiblingIndex(static_cast<int>(Siblings().size()) - 1);
}

bool SceneObject::IsSelfOrBelow(const SceneObject* ancestor) const {
  for (const SceneObject* object = this; object; object = object->parent_)
    if (object == ancestor) return true;
  return false;
}

SceneObject* SceneObject::FindChild(std::string_view path) const {
  for (SceneObject* child : children_)  // names may hold slashes too
    if (child->name_ == path) return child;
  const size_t slash = path.find('/');
  if (slash == path.npos) return nullptr;
  // Several children may share a name, so a failed search below one goes on with the next:
  // "Row/Ok" is found even if only the second "Row" has an "Ok".
  for (SceneObject* child : children_) {
    if (child->name_ != path.substr(0, slash)) continue;
    if (SceneObject* found = child->FindChild(path.substr(slash + 1))) return found;
  }
  return nullptr;
}

void SceneObject::SetParent(SceneObject* parent, KeepPose keep) {
  if (parent == parent_) return;
  if (dying_ || (parent && parent->dying_)) {
    Log::Warning("[Scene] '{}' keeps its parent: one of them is being destroyed", name_);
    return;
  }
  if (parent && parent->IsSelfOrBelow(this)) {
    Log::Error("[Scene] '{}' can't be moved below itself", name_);
    return;
  }
  Report(Change::Leaving);
  // The world pose has to be read before the links change, since it is computed through parent_.
  // Reading it also clears stale_, so that MarkMoved below does its work.
  const Vec3 position = Position();
  const Quat rotation = Rotation();
  const Mat3 shape(LocalToWorld());

  // Scene() and Siblings() both go by parent_ and scene_. The scene and the old list are therefore
  // fetched before these are assigned, and the new list after.
  engine::Scene& scene = Scene();
  auto& siblings = Siblings();
  siblings.erase(siblings.begin() + SiblingIndex());
  parent_ = parent;
  scene_ = parent ? nullptr : &scene;
  Siblings().push_back(this);
  siblingHint_ = static_cast<uint32_t>(Siblings().Offset() + Siblings().size() - 1);

  if (keep == KeepPose::World) {
    localPosition_ = parent ? parent->ToLocal(position) : position;
    localRotation_ = parent ? glm::normalize(glm::conjugate(parent->Rotation()) * rotation) : rotation;
    const Mat3 local = parent ? Mat3(parent->WorldToLocal()) * shape : shape;
    // Undoing the rotation leaves the scale on the diagonal: an unturned object of world scale 1
    // gets 0.5 below a parent of scale 2. Any shear, off the diagonal, is dropped.
    const Mat3 scale = glm::transpose(glm::mat3_cast(localRotation_)) * local;
    localScale_ = {scale[0][0], scale[1][1], scale[2][2]};
  }
  MarkMoved();
  SceneObject* self = this;
  World().state_->lifecycle.UpdateActivity({&self, 1});
  Report(Change::Place);
}

// Transform -----------------------------------------------------------------------------------

void SceneObject::MarkMoved() {
  // Whatever depends on a stale object is stale already, so repeated moves between two reads walk
  // the tree once.
  if (!stale_) MarkStaleBelow();
}

void SceneObject::MarkStaleBelow() {
  stale_ = true;
  // Calls the world if at least one tracked kind has not been noted yet: tracked_ 3 with moved_ 1
  // leaves 2, with moved_ 3 nothing.
  if (tracked_ & ~moved_) World().NoteMoved(*this, tracked_);
  if (isCarrier_) return;
  for (SceneObject* child : children_)
    if (!child->stale_) child->MarkStaleBelow();
}

void SceneObject::SetIsCarrier(bool isCarrier) {
  if (isCarrier_ == isCarrier) return;
  isCarrier_ = isCarrier;
  // The object's own matrix stays good, but those below now need another base. Marking starts at
  // the children because it would stop at the object itself if that is a carrier.
  for (SceneObject* child : children_) child->MarkMoved();
}

void SceneObject::UpdatePlace() const {
  const Mat3 rotation = glm::mat3_cast(localRotation_);
  Mat4 local(Vec4(rotation[0] * localScale_.x, 0), Vec4(rotation[1] * localScale_.y, 0),
             Vec4(rotation[2] * localScale_.z, 0), Vec4(localPosition_, 1));
  const bool isTopmost = !parent_ || parent_->isCarrier_;
  // Carrier() refreshes a stale parent, so this must come before the next line, which reads the
  // parent's toCarrier_ directly.
  carrier_ = isTopmost ? parent_ : parent_->Carrier();
  toCarrier_ = isTopmost ? local : parent_->toCarrier_ * local;
  stale_ = false;
}

void SceneObject::SetLocalPosition(Vec3 position) {
  // Setting an equal value leaves the caches alone, yet it is still reported.
  if (std::exchange(localPosition_, position) != position) MarkMoved();
  Report(Change::Transform);
}
void SceneObject::SetLocalRotation(Quat rotation) {
  rotation = Normalized(rotation);
  if (std::exchange(localRotation_, rotation) != rotation) MarkMoved();
  Report(Change::Transform);
}
void SceneObject::SetLocalScale(Vec3 scale) {
  if (std::exchange(localScale_, scale) != scale) MarkMoved();
  Report(Change::Transform);
}
void SceneObject::SetLocalPose(Vec3 position, Quat rotation) {
  // No report here: SetLocalRotation sends one for both.
  if (std::exchange(localPosition_, position) != position) MarkMoved();
  SetLocalRotation(rotation);
}
Vec3 SceneObject::LocalAngles() const {
  return ToAngles(localRotation_);
}
void SceneObject::SetLocalAngles(Vec3 degrees) {
  SetLocalRotation(FromAngles(degrees));
}

Vec3 SceneObject::Position() const {
  const Vec3 position(LocalToCarrier()[3]);
  return carrier_ ? carrier_->ToWorld(position) : position;
}

Quat SceneObject::Rotation() const {
  // Multiplied up the whole chain of parents instead of taken from the matrix, where scale is
  // mixed in.
  Quat rotation = localRotation_;
  for (const SceneObject* object = parent_; object; object = object->parent_)
    rotation = object->localRotation_ * rotation;
  return parent_ ? Normalized(rotation) : rotation;
}

Vec3 SceneObject::WorldScale() const {
  const Mat3 scale = glm::transpose(glm::mat3_cast(Rotation())) * Mat3(LocalToWorld());
  return {scale[0][0], scale[1][1], scale[2][2]};
}

void SceneObject::SetPosition(Vec3 position) {
  SetLocalPosition(parent_ ? parent_->ToLocal(position) : position);
}
void SceneObject::SetRotation(Quat rotation) {
  SetLocalRotation(parent_ ? glm::conjugate(parent_->Rotation()) * rotation : rotation);
}
void SceneObject::SetPose(Vec3 position, Quat rotation) {
  SetPosition(position);
  SetRotation(rotation);
}
Vec3 SceneObject::Angles() const {
  return ToAngles(Rotation());
}
void SceneObject::SetAngles(Vec3 degrees) {
  SetRotation(FromAngles(degrees));
}

void SceneObject::SetRight(Vec3 axis) {
  if (Normalized(axis) != Vec3(0)) SetRotation(FromTo(kRight, axis));
}
void SceneObject::SetUp(Vec3 axis) {
  if (Normalized(axis) != Vec3(0)) SetRotation(FromTo(kUp, axis));
}
void SceneObject::SetForward(Vec3 axis) {
  if (Normalized(axis) != Vec3(0)) SetRotation(LookRotation(axis));
}
void SceneObject::LookAt(Vec3 target, Vec3 up) {
  const Vec3 direction = target - Position();
  if (Normalized(direction) != Vec3(0)) SetRotation(LookRotation(direction, up));
}
void SceneObject::RotateAround(Vec3 point, Vec3 axis, float degrees) {
  const Quat turn = AngleAxis(degrees, axis);
  // Both arguments are computed from the old pose before SetPose changes it. With the point at the
  // origin, an object at (1, 0, 0) turned by 180 degrees about y lands at (-1, 0, 0).
  SetPose(point + turn * (Position() - point), turn * Rotation());
}

Vec3 SceneObject::ToWorld(Vec3 localPoint) const {
  return Vec3(LocalToWorld() * Vec4(localPoint, 1));
}

// Level by level and in doubles: exact enough below scaled and turned parents, and an axis that is
// scaled to nothing gives zero instead of infinity.
glm::dvec3 SceneObject::SolveLocal(glm::dvec3 point) const {
  // The topmost ancestor is undone first. With a root at x = 10 of scale 2, world x = 16 becomes 3
  // there. The conjugate is the inverse only of a unit quaternion, which is why SetLocalRotation
  // normalizes.
  if (parent_) point = parent_->SolveLocal(point);
  const DVec3 turned = glm::conjugate(DQuat(localRotation_)) * (point - DVec3(localPosition_));
  return {localScale_.x == 0 ? 0 : turned.x / localScale_.x, localScale_.y == 0 ? 0 : turned.y / localScale_.y,
          localScale_.z == 0 ? 0 : turned.z / localScale_.z};
}

Vec3 SceneObject::ToLocal(Vec3 worldPoint) const {
  return Vec3(SolveLocal(worldPoint));
}

Mat4 SceneObject::WorldToLocal() const {
  // Each column is where a unit axis lands, less where the origin lands. For a root at x = 10 of
  // scale 2 the origin gives -5 and (1, 0, 0) gives -4.5, so the first column holds 0.5.
  const DVec3 origin = SolveLocal(DVec3(0));
  return Mat4(Vec4(SolveLocal({1, 0, 0}) - origin, 0), Vec4(SolveLocal({0, 1, 0}) - origin, 0),
              Vec4(SolveLocal({0, 0, 1}) - origin, 0), Vec4(origin, 1));
}

// Components ----------------------------------------------------------------------------------

Component* SceneObject::Add(const ComponentClass& componentClass) {
  // Required components are added first, with their own requirements, and so precede this one in
  // the list. The class must match exactly; a derived one doesn't count. Requirements must not
  // form a circle, as a component is listed only after its own are met.
  for (const auto required : componentClass.Required()) {
    const ComponentClass& wanted = required();
    const auto isWanted = [&](const Component* component) { return &component->Class() == &wanted; };
    if (std::none_of(components_.begin(), components_.end(), isWanted)) Add(wanted);
  }
  void* memory = Pool::Allocate(componentClass.Size());
  Component* component;
  try {
    component = componentClass.Construct(memory);
  } catch (...) {
    Pool::Free(memory, componentClass.Size());
    throw;
  }
  component->owner_ = this;
  component->class_ = &componentClass;
  components_.push_back(component);
  // Comes last, when the component has its owner and class and can be found through Get.
  World().state_->lifecycle.ComponentAdded(*component);
  return component;
}

}  // namespace engine
