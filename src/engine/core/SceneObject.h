#pragma once

#include <span>
#include <string>
#include <string_view>
#include <type_traits>
#include <vector>

#include "engine/core/Component.h"
#include "engine/core/ComponentClass.h"
#include "engine/core/PointerList.h"
#include "engine/core/Ref.h"
#include "engine/math/Types.h"

namespace engine {

class Scene;
class World;

enum class Reach { ActiveOnly, InactiveToo };
enum class KeepPose { World, Local };

// A named thing in the scene: a place in the hierarchy, a transform and components. Made by
// World::Create, owned by its parent or scene. World poses are right at once after any change.
class SceneObject final : public Object {
 public:
  const std::string& Name() const { return name_; }
  void SetName(std::string name) { name_ = std::move(name); }
  int Layer() const { return layer_; }  // 0..31
  void SetLayer(int layer);
  const std::string& Tag() const;
  void SetTag(std::string_view tag);
  engine::World& World() const;
  engine::Scene& Scene() const;

  // Activity ---------------------------------------------------------------------------------
  bool IsActive() const { return active_; }
  bool IsActiveInHierarchy() const { return activeInHierarchy_; }
  // Wake, enable and disable calls of everything below run inside this call.
  void SetActive(bool active);

  // Hierarchy --------------------------------------------------------------------------------
  SceneObject* Parent() const { return parent_; }
  void SetParent(SceneObject* parent, KeepPose keep = KeepPose::World);  // none: a root of its scene
  std::span<SceneObject* const> Children() const { return {children_.data(), children_.size()}; }
  int ChildCount() const { return static_cast<int>(children_.size()); }
  SceneObject* Child(int index) const { return children_[index]; }
  SceneObject* FindChild(std::string_view path) const;  // "Row/Ok"; none when absent
  int SiblingIndex() const;
  void SetSiblingIndex(int index);
  void SetAsLastSibling();
  bool IsSelfOrBelow(const SceneObject* ancestor) const;

  // Transform --------------------------------------------------------------------------------
  Vec3 LocalPosition() const { return localPosition_; }
  Quat LocalRotation() const { return localRotation_; }
  Vec3 LocalScale() const { return localScale_; }
  void SetLocalPosition(Vec3 position);
  void SetLocalRotation(Quat rotation);
  void SetLocalScale(Vec3 scale);
  void SetLocalPose(Vec3 position, Quat rotation);
  Vec3 LocalAngles() const;  // degrees in [0, 360), turned about z first, then x, then y
  void SetLocalAngles(Vec3 degrees);

  Vec3 Position() const;
  Quat Rotation() const;
  Vec3 WorldScale() const;  // exact only while no ancestor is both turned and unevenly scaled
  void SetPosition(Vec3 position);
  void SetRotation(Quat rotation);
  void SetPose(Vec3 position, Quat rotation);
  Vec3 Angles() const;
  void SetAngles(Vec3 degrees);
  Vec3 Right() const { return Rotation() * kRight; }
  Vec3 Up() const { return Rotation() * kUp; }
  Vec3 Forward() const { return Rotation() * kForward; }
  void SetRight(Vec3 axis);  // a zero vector leaves the rotation alone; so do the next two
  void SetUp(Vec3 axis);
  void SetForward(Vec3 axis);
  void LookAt(Vec3 target, Vec3 up = kUp);
  void RotateAround(Vec3 point, Vec3 axis, float degrees);

  Mat4 LocalToWorld() const {
    if (stale_) UpdatePlace();
    return carrier_ ? carrier_->LocalToWorld() * toCarrier_ : toCarrier_;
  }
  Mat4 WorldToLocal() const;
  Vec3 ToWorld(Vec3 localPoint) const;
  Vec3 ToLocal(Vec3 worldPoint) const;

  // A carrier is the root of thousands of objects that move as one. They keep their places relative to it, so that
  // moving it touches none of them. Poses read and are set as ever. Best said before the objects are made.
  void SetIsCarrier(bool isCarrier);
  const SceneObject* Carrier() const {  // the nearest above; none for most
    if (stale_) UpdatePlace();
    return carrier_;
  }
  const Mat4& LocalToCarrier() const {  // to the world, when it has none
    if (stale_) UpdatePlace();
    return toCarrier_;
  }

  // The interface hears at once of changes of its objects' local transform, parent and sibling order,
  // so that it need not look at them. Free for all others.
  enum class Change : uint8_t { Transform, Leaving, Place };  // Leaving: the parent, which is still the old one
  using ChangeListener = void (*)(SceneObject&, Change);
  static void SetChangeListener(ChangeListener listener) { changeListener_ = listener; }
  void SetReportsChanges(bool reports) { reportsChanges_ = reports; }

  // Components -------------------------------------------------------------------------------
  // Wake and enable calls have run when this returns, if the object is active.
  template <class T>
  T* Add() {
    return static_cast<T*>(Add(ComponentClass::Of<T>()));
  }
  Component* Add(const ComponentClass& componentClass);
  std::span<Component* const> Components() const { return {components_.data(), components_.size()}; }

  // T is a component class or any interface. "Active only" skips inactive objects, not disabled
  // components. Below: self first, depth first, parents before children.
  template <class T>
  T* Get() const {
    for (Component* component : components_)
      if (T* found = CastComponent<T>(component)) return found;
    return nullptr;
  }
  template <class T>
  T* GetOrAdd() {
    T* found = Get<T>();
    return found ? found : Add<T>();
  }
  template <class T>
  std::vector<T*> GetAll() const {
    std::vector<T*> all;
    for (Component* component : components_)
      if (T* found = CastComponent<T>(component)) all.push_back(found);
    return all;
  }
  template <class T>
  T* GetInParents(Reach reach = Reach::ActiveOnly) const {
    for (const SceneObject* object = this; object; object = object->parent_)
      if (reach == Reach::InactiveToo || object->activeInHierarchy_)
        if (T* found = object->Get<T>()) return found;
    return nullptr;
  }
  template <class T>
  T* GetBelow(Reach reach = Reach::ActiveOnly) const {
    T* first = nullptr;
    EachBelow<T>(reach, [&](T* found) {
      first = found;
      return true;
    });
    return first;
  }
  template <class T>
  std::vector<T*> GetAllBelow(Reach reach = Reach::ActiveOnly) const {
    std::vector<T*> all;
    EachBelow<T>(reach, [&](T* found) {
      all.push_back(found);
      return false;
    });
    return all;
  }
  // Stops, and returns true, as soon as `visit` does, which may also destroy what it is given.
  template <class T, class Visit>
  bool EachBelow(Reach reach, Visit&& visit) const {
    if (reach == Reach::ActiveOnly && !activeInHierarchy_) return false;
    for (size_t i = 0; i < components_.size();) {
      Component* component = components_[i];
      if (T* found = CastComponent<T>(component))
        if (visit(found)) return true;
      if (HasExpired()) return false;
      if (i < components_.size() && components_[i] == component) ++i;
    }
    for (size_t i = 0; i < children_.size();) {
      const SceneObject* child = children_[i];
      if (child->EachBelow<T>(reach, visit)) return true;
      if (HasExpired()) return false;
      if (i < children_.size() && children_[i] == child) ++i;
    }
    return false;
  }

 private:
  friend class engine::World;
  friend class Component;
  friend class Lifecycle;
  friend class Routines;
  SceneObject() = default;
  ~SceneObject() override = default;
  void UpdatePlace() const;
  void MarkMoved();
  void Report(Change change) {
    if (reportsChanges_ && changeListener_) changeListener_(*this, change);
  }
  void MarkStaleBelow();
  glm::dvec3 SolveLocal(glm::dvec3 worldPoint) const;
  PointerList<SceneObject>& Siblings() const;

  std::string name_;
  SceneObject* parent_ = nullptr;
  engine::Scene* scene_ = nullptr;  // of a root; null below
  PointerList<SceneObject> children_;
  PointerList<Component> components_;
  Vec3 localPosition_{0};
  Quat localRotation_ = kNoRotation;
  Vec3 localScale_{1};
  mutable const SceneObject* carrier_ = nullptr;  // this and the next: good unless stale_
  mutable Mat4 toCarrier_{1};
  mutable uint32_t siblingHint_ = 0;  // last known place in the siblings' storage
  uint16_t tag_ : 14 = 0;
  bool isCarrier_ : 1 = false;
  bool reportsChanges_ : 1 = false;
  uint8_t layer_ : 5 = 0;
  bool active_ : 1 = true;
  bool activeInHierarchy_ : 1 = false;
  mutable bool stale_ : 1 = false;  // the children of a stale object are stale too, unless it is a carrier
  uint8_t tracked_ : 2 = 0;         // World::Tracked, the kinds that follow this object
  uint8_t moved_ : 2 = 0;           // the kinds that have yet to hear that it moved
  bool hasRoutines_ : 1 = false;
  bool hasLoose_ : 1 = false;  // components were destroyed alone, perhaps in this frame
  bool doomed_ : 1 = false;    // will be destroyed at the end of the frame
  bool dying_ : 1 = false;
  static inline ChangeListener changeListener_ = nullptr;
};

}  // namespace engine
