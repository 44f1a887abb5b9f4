/*
 * Takes components through wake, enable, start, frame calls, disable and destroy as their objects
 * become active, inactive or doomed. A change is first marked in the whole tree and the calls
 * follow from lists gathered on the way, since a call may change the scene again. Enabling enters
 * a component in the running list of its class, which RunCalls walks, and in starting_ if it still
 * needs its start, which RunStarts empties. Destruction makes the last calls, expires the Refs and
 * queues the dead for Sweep.
 */
#include "engine/core/Lifecycle.h"

#include "engine/core/ComponentCalls.h"
#include "engine/core/Log.h"
#include "engine/core/Pool.h"
#include "engine/core/Routines.h"
#include "engine/core/World.h"

namespace engine {
namespace {

constexpr uint32_t kFrameCalls = ComponentClass::kUpdate | ComponentClass::kLateUpdate | ComponentClass::kBeforeRender;
// The frame calls count here as well: a component that has them stands in a running list, and
// Disable must take it out even if there is no disable call to make.
constexpr uint32_t kVanishCalls = kFrameCalls | ComponentClass::kDisable | ComponentClass::kDestroy;
constexpr uint32_t kAppearCalls =
    ComponentClass::kWake | ComponentClass::kEnable | ComponentClass::kStart | kFrameCalls;

// In a frame at least so many, and at least one of so many, dead objects are freed.
constexpr size_t kSweepLeast = 2000;
// Of 80000 dead objects a sweep frees 5000, of 10000 it frees 2000, and of 500 all.
constexpr size_t kSweepShare = 16;

// Equal orders compare false both ways. Appear finds its groups by that, and the stable sorts keep
// such components in the order they came.
bool ComesFirst(const Component* a, const Component* b) {
  return a->Class().Order() < b->Class().Order();
}

// Each component of the object, though the call may add and remove some: it is begun again then, so the
// call must be harmless twice.
template <class Call>
void ForEachComponent(const SceneObject& object, Call&& call) {
  for (size_t i = 0; i < object.Components().size();) {
    Component* const component = object.Components()[i];
    call(*component);
    const auto now = object.Components();
    i = i < now.size() && now[i] == component ? i + 1 : 0;
  }
}

}  // namespace

// Appearing -----------------------------------------------------------------------------------

void Lifecycle::UpdateActivity(std::span<SceneObject* const> objects) {
  // Both lists are complete before the first call, so a component that is called finds the new
  // state in all the objects given. Disable calls come before the wake and enable calls of the
  // same change.
  std::vector<Component*> appearing;
  std::vector<SceneObject*> vanishing;
  for (SceneObject* object : objects)
    UpdateActivityBelow(*object, !object->parent_ || object->parent_->activeInHierarchy_, appearing, vanishing);
  Vanish(vanishing);
  Appear(appearing);
}

void Lifecycle::UpdateActivityBelow(SceneObject& object, bool isParentActive, std::vector<Component*>& appearing,
                                    std::vector<SceneObject*>& vanishing) {
  const bool isActive = isParentActive && object.active_ && !object.dying_;
  // Where an object keeps its state, nothing below can change on its account, so the walk ends. An
  // object given along with its parent is therefore entered once at most.
  if (isActive == object.activeInHierarchy_) return;
  object.activeInHierarchy_ = isActive;
  if (isActive) {
    for (Component* component : object.components_) {
      if (component->class_->Has(kAppearCalls)) {
        appearing.push_back(component);
      } else {
        // With nothing to call, the component skips the list and gets the flags that Wake and
        // Enable would have left. A disable call does not matter here, as Disable looks only at
        // running_ later.
        component->woken_ = component->started_ = true;
        component->running_ = component->enabled_;
      }
    }
  } else {
    vanishing.push_back(&object);
  }
  // Parents enter the lists ahead of their children, and the stable sort in Appear keeps that
  // among components of equal order.
  for (SceneObject* child : object.children_) UpdateActivityBelow(*child, isActive, appearing, vanishing);
}

void Lifecycle::Appear(std::vector<Component*>& components) {
  if (!std::is_sorted(components.begin(), components.end(), ComesFirst))
    std::stable_sort(components.begin(), components.end(), ComesFirst);
  // Each group of equal order is woken as a whole before any of it is enabled. Orders 0, 0, 5 give
  // two wakes, two enables, then wake and enable of the third, which thus finds the first two
  // already enabled.
  for (size_t first = 0, end = 0; first < components.size(); first = end) {
    while (end < components.size() && !ComesFirst(components[first], components[end])) ++end;
    for (size_t i = first; i < end; ++i) Wake(*components[i]);
    for (size_t i = first; i < end; ++i) Enable(*components[i]);
  }
}

void Lifecycle::ComponentAdded(Component& component) {
  // On an inactive object nothing is due yet: UpdateActivityBelow finds the component when the
  // object becomes active.
  if (!component.owner_->activeInHierarchy_) return;
  Wake(component);
  Enable(component);
}

void Lifecycle::EnabledChanged(Component& component) {
  if (component.enabled_)
    Enable(component);
  else
    Disable(component);
}

void Lifecycle::Wake(Component& component) {
  // Checked here and not just when the list was made, since the call of an earlier component may
  // have woken this one, destroyed it or made its object inactive.
  if (component.woken_ || component.dying_ || !component.owner_->activeInHierarchy_) return;
  component.woken_ = true;
  if (component.class_->Has(ComponentClass::kWake)) ComponentCalls::Wake(component);
}

void Lifecycle::Enable(Component& component) {
  // A component that is switched on before it was woken stops here, so no enable call comes ahead
  // of the wake call; whoever wakes it enables it next.
  if (component.running_ || !component.enabled_ || !component.woken_ || component.dying_ ||
      !component.owner_->activeInHierarchy_)
    return;
  // The flag and the lists are settled before the enable call. If that call switches the component
  // off again, Disable finds it running and can take it out.
  component.running_ = true;
  if (component.class_->Has(kFrameCalls)) AddRunning(component);
  if (!component.class_->Has(ComponentClass::kStart))
    component.started_ = true;
  else if (!component.started_)
    starting_.push_back(&component);
  if (component.class_->Has(ComponentClass::kEnable)) ComponentCalls::Enable(component);
}

void Lifecycle::Disable(Component& component) {
  // There is no test of dying_, because destruction comes through here too. The flag falls before
  // the call, so a component that switches itself off in its disable call is not called again.
  if (!component.running_) return;
  component.running_ = false;
  if (component.class_->Has(kFrameCalls)) RemoveRunning(component);
  if (component.class_->Has(ComponentClass::kDisable)) ComponentCalls::Disable(component);
}

void Lifecycle::Vanish(const std::vector<SceneObject*>& objects) {
  for (SceneObject* object : objects) {
    ForEachComponent(*object, [&](Component& component) {
      // The call of another component may have made the object active again, and then the rest
      // keep running. Repeats by ForEachComponent do no harm, as Disable returns at once for what
      // is not running.
      if (!object->activeInHierarchy_) Disable(component);
    });
    if (object->hasRoutines_ && !object->activeInHierarchy_) Routines::StopInactive(*object);
  }
}

// Frame calls ---------------------------------------------------------------------------------

void Lifecycle::RunStarts() {
  // The list is swapped out because a start call may enable further components, which go into the
  // emptied starting_. They are started by the next round of this loop, still within the same
  // call.
  while (!starting_.empty()) {
    std::vector<Component*> components;
    components.swap(starting_);
    std::stable_sort(components.begin(), components.end(), ComesFirst);
    for (Component* component : components) {
      // A component switched off before its turn is dropped from the list. Its started_ is still
      // false, so the next Enable enters it again.
      if (component->started_ || !component->running_ || component->dying_) continue;
      component->started_ = true;
      ComponentCalls::Start(*component);
    }
  }
}

void Lifecycle::AddRunning(Component& component) {
  const uint32_t index = component.class_->Index();
  if (index >= running_.size()) running_.resize(index + 1);
  if (!running_[index]) {
    // Allocated one by one so that the addresses in inOrder_ hold when running_ grows. A class
    // that is new here joins inOrder_ at the next SortClasses, so a RunCalls under way does not
    // reach it.
    running_[index] = std::make_unique<RunningClass>(RunningClass{component.class_, {}});
    isUnsorted_ = true;
  }
  component.frameIndex_ = static_cast<uint32_t>(running_[index]->components.size());
  running_[index]->components.push_back(&component);
}

void Lifecycle::RemoveRunning(Component& component) {
  RunningClass& running = *running_[component.class_->Index()];
  // Left as a hole, since erasing would shift the entries under the index of a RunCalls under way
  // and make the frameIndex_ of all later ones wrong.
  running.components[component.frameIndex_] = nullptr;
  ++running.holes;
}

void Lifecycle::SortClasses() {
  if (isUnsorted_) {
    isUnsorted_ = false;
    inOrder_.clear();
    for (const auto& running : running_)
      if (running) inOrder_.push_back(running.get());
    std::stable_sort(inOrder_.begin(), inOrder_.end(), [](const RunningClass* a, const RunningClass* b) {
      return a->componentClass->Order() < b->componentClass->Order();
    });
  }
  for (RunningClass* running : inOrder_) {
    if (running->holes == 0) continue;
    running->holes = 0;
    // Closing the hole in [A, null, C] moves C from 2 to 1, so the places are numbered anew;
    // RemoveRunning would otherwise blank the wrong entry.
    std::erase(running->components, nullptr);
    for (uint32_t i = 0; i < running->components.size(); ++i) running->components[i]->frameIndex_ = i;
  }
}

void Lifecycle::RunCalls(ComponentClass::Call call) {
  SortClasses();
  void (*const make)(Component&) = call == ComponentClass::kUpdate       ? &ComponentCalls::Update
                                   : call == ComponentClass::kLateUpdate ? &ComponentCalls::LateUpdate
                                                                         : &ComponentCalls::BeforeRender;
  for (RunningClass* running : inOrder_) {
    if (!running->componentClass->Has(call)) continue;
    const size_t count = running->components.size();  // those enabled meanwhile follow in the next frame
    // By index, because a call that enables a component of the same class may move the vector's
    // storage. The size cannot fall below `count` through removals, which only leave holes.
    for (size_t i = 0; i < count; ++i) {
      Component* component = running->components[i];
      // Components enabled after the last RunStarts are not started yet and get no frame calls
      // until it has run again.
      if (component && component->started_) make(*component);
    }
  }
}

// Destruction ---------------------------------------------------------------------------------

void Lifecycle::DestroyLater(SceneObject& object) {
  if (object.doomed_ || object.dying_) return;
  // Only keeps the object from being queued twice. It stays active and gets its calls until
  // DestroyPending.
  object.doomed_ = true;
  doomedObjects_.push_back(&object);
}

void Lifecycle::DestroyLater(Component& component) {
  if (component.dying_) return;
  component.dying_ = true;
  // The component leaves its owner's list at once but still needs its last calls. This flag tells
  // Destroy to look for it in doomedComponents_ when the owner dies first.
  component.owner_->hasLoose_ = true;
  component.owner_->components_.Remove(&component);
  doomedComponents_.push_back(&component);
}

void Lifecycle::DestroyPending() {
  // Disable and destroy calls may doom more, so it goes on until both lists stay empty.
  while (!doomedObjects_.empty() || !doomedComponents_.empty()) {
    std::vector<Component*> components;
    components.swap(doomedComponents_);
    for (Component* component : components) Destroy(*component);
    std::vector<SceneObject*> objects;
    objects.swap(doomedObjects_);
    Destroy(objects);
  }
}

void Lifecycle::TellDestroyed(Component& component) {
  if (component.owner_->hasRoutines_) Routines::StopOf(component);
  // A component that was never woken gets no destroy call. Clearing the flag before the call keeps
  // it to one, even when ForEachComponent begins again.
  if (!component.woken_) return;
  component.woken_ = false;
  if (component.class_->Has(ComponentClass::kDestroy)) ComponentCalls::Destroy(component);
}

void Lifecycle::Destroy(Component& component) {
  // One doomed alone may have gone with its owner already and still stand in the list.
  if (component.HasExpired()) return;
  if (!component.dying_) {
    component.dying_ = true;
    component.owner_->components_.Remove(&component);
  }
  Disable(component);
  TellDestroyed(component);
  // Its own calls may have destroyed it or its object. Queuing it again would free it twice.
  if (component.HasExpired()) return;
  component.ExpireRefs();
  // It is out of the owner's list by now, so this queue alone leads to its memory; components that
  // die with their object are freed through the object.
  deadComponents_.push_back(&component);
  if (component.owner_->hasRoutines_) Routines::StopOf(component);  // those that its last calls started
}

void Lifecycle::GatherDying(SceneObject& object, std::vector<SceneObject*>& withCalls) {
  if (object.dying_) return;
  // The whole tree is marked before any call is made, so no call can wake or enable something in
  // it again.
  object.dying_ = true;
  object.activeInHierarchy_ = false;
  const auto hasCalls = [](const Component* component) { return component->class_->Has(kVanishCalls); };
  if (object.hasRoutines_ || object.hasLoose_ ||
      std::any_of(object.components_.begin(), object.components_.end(), hasCalls))
    withCalls.push_back(&object);
  for (SceneObject* child : object.children_) GatherDying(*child, withCalls);
}

void Lifecycle::Destroy(std::span<SceneObject* const> roots) {
  std::vector<SceneObject*> objects;
  std::vector<SceneObject*> tops;
  for (SceneObject* root : roots) {
    // An object below an earlier root is marked already and needs no turn of its own. If the child
    // was given first, both become tops, and ExpireBelow passes over the child the second time.
    if (root->dying_) continue;
    tops.push_back(root);
    GatherDying(*root, objects);
  }
  if (tops.empty()) return;

  Vanish(objects);
  for (SceneObject* object : objects) {
    if (object->hasLoose_) {
      // A copy, since the calls may add to doomedComponents_. The entries stay there and
      // DestroyPending skips them as expired.
      const std::vector<Component*> doomed = doomedComponents_;
      for (Component* component : doomed)
        if (component->owner_ == object) Destroy(*component);
    }
    ForEachComponent(*object, [&](Component& component) { TellDestroyed(component); });
  }

  // No component is called from here until everything has expired, so that no call sees a half destroyed tree.
  const size_t firstDead = deadObjects_.size();
  std::vector<PointerList<SceneObject>*> lists;
  for (SceneObject* top : tops) {
    if (top->HasExpired()) continue;  // by a call that destroyed what was above it
    // Only a parent that lives on must drop the object from its list; the list of a dying parent
    // goes with it.
    if (!top->parent_ || !top->parent_->dying_) lists.push_back(&top->Siblings());
    ExpireBelow(*top);
  }
  std::sort(lists.begin(), lists.end());
  // Siblings share one list, so destroying 1000 children of one parent filters it once and not
  // 1000 times.
  lists.erase(std::unique(lists.begin(), lists.end()), lists.end());
  for (auto* list : lists) list->RemoveIf([](const SceneObject* object) { return object->HasExpired(); });

  // Routines that destroy calls started.
  for (size_t i = firstDead; i < deadObjects_.size(); ++i)
    if (deadObjects_[i]->hasRoutines_) Routines::StopOf(*deadObjects_[i]);
}

void Lifecycle::ExpireBelow(SceneObject& object) {
  if (object.HasExpired()) return;
  for (SceneObject* child : object.children_) ExpireBelow(*child);
  // These stay in the object's list, by which Free finds them later.
  for (Component* component : object.components_) {
    component->dying_ = true;
    component->ExpireRefs();
  }
  object.ExpireRefs();
  deadObjects_.push_back(&object);
}

void Lifecycle::Free(Component& component) {
  // Gives the start of the whole object, which differs from &component where Component is not its
  // first base. This and the size are taken first, as neither can be read after the destructor.
  void* memory = dynamic_cast<void*>(&component);
  const size_t size = component.class_->Size();
  component.~Component();
  Pool::Free(memory, size);
}

void Lifecycle::Free(SceneObject& object) {
  // Components go before the object, so the owner is still there for their destructors.
  for (Component* component : object.components_) Free(*component);
  object.~SceneObject();
  Pool::Free(&object, sizeof(SceneObject));
}

void Lifecycle::Sweep() {
  // Must come before any memory is freed: RunStarts would otherwise read components that are gone.
  std::erase_if(starting_, [](const Component* component) { return component->HasExpired(); });
  // Components that were destroyed alone go first: their destructors may still look at their owner.
  while (!deadComponents_.empty()) {
    Component* component = deadComponents_.back();
    deadComponents_.pop_back();
    Free(*component);
  }
  size_t count = std::min(deadObjects_.size(), std::max(kSweepLeast, deadObjects_.size() / kSweepShare));
  for (; count > 0; --count) {
    SceneObject* object = deadObjects_.back();
    deadObjects_.pop_back();
    Free(*object);
  }
}

void Lifecycle::SweepAll() {
  while (HasDead()) Sweep();
}

// Component calls -----------------------------------------------------------------------------

void ComponentCalls::LogFailure(const Component& component, const char* call) {
  // Needs an exception in handling, which Log::Failure throws again to read its message.
  Log::Failure(fmt::format("[{}] {} of '{}'", component.Class().Name(), call, component.Owner().Name()));
}

void ComponentCalls::Trigger(SceneObject& object, Collider& other, void (Component::*call)(Collider&),
                             const char* name) {
  // A copy, since a call may add or remove components. One destroyed by an earlier call is still
  // readable and is passed over by its dying_ flag.
  const std::vector<Component*> components(object.Components().begin(), object.Components().end());
  for (Component* component : components)
    if (!component->dying_ && component->Class().Has(ComponentClass::kTriggers))
      Guard(*component, name, [&] { (component->*call)(other); });
}

}  // namespace engine
