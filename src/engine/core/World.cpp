/*
 * Owns the scenes and their objects, makes and destroys them, and runs each frame as a fixed chain
 * of phases. RunFrame alternates lifecycle calls and routines with the steps added by AddStep.
 * Destroy and Unload only note what is to go; the end of the frame carries it out, and expired
 * objects are swept after that. Moved objects gather in one list for each tracked kind until
 * DrainMoved hands them out. All of this works on the one State of the single world that Get
 * returns.
 */
#include "engine/core/World.h"

#include "engine/core/ClockControl.h"
#include "engine/core/ComponentCalls.h"
#include "engine/core/Event.h"
#include "engine/core/Pool.h"
#include "engine/core/Routines.h"
#include "engine/core/Workers.h"
#include "engine/core/WorldState.h"

namespace engine {
namespace {

World* theWorld = nullptr;

int IndexOf(World::Tracked kind) {
  return kind == World::Tracked::Renderer ? 0 : 1;
}

// Depth first, an object before its children. With ActiveOnly an inactive object ends the search
// of its whole branch.
SceneObject* FindBelow(SceneObject* object, std::string_view name, Reach reach) {
  if (reach == Reach::ActiveOnly && !object->IsActiveInHierarchy()) return nullptr;
  if (object->Name() == name) return object;
  for (SceneObject* child : object->Children())
    if (SceneObject* found = FindBelow(child, name, reach)) return found;
  return nullptr;
}

void QuitBelow(SceneObject& object) {
  const std::vector<Component*> components(object.Components().begin(), object.Components().end());
  for (Component* component : components)
    if (component->Class().Has(ComponentClass::kQuit) && component->HasWoken() && !component->HasExpired())
      ComponentCalls::Quit(*component);
  for (int i = 0; i < object.ChildCount(); ++i) QuitBelow(*object.Child(i));
}

}  // namespace

World::World() : state_(std::make_unique<State>()) {
  assert(!theWorld && "one world at a time");
  theWorld = this;
  ClockControl::Reset();
  // Must be the first scene made: KeptScene() returns the front of the list.
  CreateScene("Kept");
  SetActiveScene(CreateScene("Main"));
}

World::~World() {
  state_->ends = true;                              // what the destroy calls still make never wakes
  for (size_t i = state_->scenes.size(); i-- > 0;)  // the kept objects last: others may need them to the end
    while (!state_->scenes[i]->roots_.empty()) DestroyRoots(*state_->scenes[i]);
  Routines::StopAll();
  state_->lifecycle.DestroyPending();
  state_->lifecycle.SweepAll();
  Workers::DropMainThreadCalls();
  state_.reset();
  theWorld = nullptr;
}

World& World::Get() {
  assert(theWorld);
  return *theWorld;
}
bool World::Exists() {
  return theWorld != nullptr;
}

// Objects -------------------------------------------------------------------------------------

SceneObject* World::Create(std::string name, SceneObject* parent) {
  SceneObject* object = CreateInactive(std::move(name), parent);
  // Under a dying parent, or while the world ends, the object stays inactive. Under a merely
  // inactive parent it is active itself but not in the hierarchy.
  object->active_ = !object->dying_ && !state_->ends;
  object->activeInHierarchy_ = object->active_ && (!parent || parent->activeInHierarchy_);
  return object;
}

SceneObject* World::CreateInactive(std::string name, SceneObject* parent) {
  auto* object = new (Pool::Allocate(sizeof(SceneObject))) SceneObject;
  object->name_ = std::move(name);
  object->active_ = false;
  object->stale_ = true;
  object->parent_ = parent;
  object->scene_ = parent ? nullptr : state_->active;
  object->dying_ = parent && parent->dying_;
  auto& siblings = object->Siblings();
  // Read before the push, so it is the place the object is about to get: offset 2 with 3 siblings
  // gives 5.
  object->siblingHint_ = static_cast<uint32_t>(siblings.Offset() + siblings.size());
  siblings.push_back(object);
  return object;
}

void World::Activate(std::span<SceneObject* const> objects) {
  for (SceneObject* object : objects) object->active_ = true;
  state_->lifecycle.UpdateActivity(objects);
}

void World::Destroy(SceneObject* object) {
  if (object) state_->lifecycle.DestroyLater(*object);
}
void World::Destroy(Component* component) {
  if (component) state_->lifecycle.DestroyLater(*component);
}
void World::DestroyNow(SceneObject* object) {
  if (object) state_->lifecycle.Destroy({&object, 1});
}
void World::DestroyNow(Component* component) {
  if (component) state_->lifecycle.Destroy(*component);
}

// Scenes --------------------------------------------------------------------------------------

Scene* World::CreateScene(std::string name) {
  state_->sceneList.push_back(CreateStore(std::move(name)));
  return state_->sceneList.back();
}

Scene* World::CreateStore(std::string name) {
  state_->scenes.emplace_back(new engine::Scene(std::move(name)));
  return state_->scenes.back().get();
}

void World::Unload(engine::Scene* scene) {
  if (scene && scene != KeptScene()) state_->unloading.emplace_back(scene);
}

Scene* World::KeptScene() const {
  return state_->sceneList.front();
}
std::span<Scene* const> World::Scenes() const {
  return state_->sceneList;
}
Scene* World::ActiveScene() const {
  return state_->active;
}
void World::SetActiveScene(engine::Scene* scene) {
  assert(scene);
  state_->active = scene;
}

void World::KeepAcrossLoads(SceneObject* object) {
  while (object->parent_) object = object->parent_;
  if (object->scene_ == KeptScene()) return;
  object->scene_->roots_.Remove(object);
  object->scene_ = KeptScene();
  object->siblingHint_ = static_cast<uint32_t>(object->scene_->roots_.Offset() + object->scene_->roots_.size());
  object->scene_->roots_.push_back(object);
}

SceneObject* World::FindObject(std::string_view name, Reach reach) const {
  for (const engine::Scene* scene : state_->sceneList)
    for (SceneObject* root : scene->roots_)
      if (SceneObject* found = FindBelow(root, name, reach)) return found;
  return nullptr;
}

// Frames --------------------------------------------------------------------------------------

void World::RunSteps(Phase phase) {
  // The size is read anew each time, so a step added to the running phase still runs in this
  // frame.
  for (size_t i = 0; i < state_->steps.size(); ++i) {
    const State::Step& step = state_->steps[i];
    // A key of 0 means that no owner was given. Any other key with an empty reference means that
    // the owner is gone, and the step is skipped until the end of the frame removes it.
    if (step.phase != phase || (step.owner.Key() != 0 && !step.owner)) continue;
    try {
      step.run();
    } catch (...) {
      detail::LogHandlerFailure(step.owner);
    }
  }
  // Counts from the end of the phase before, so the world's own work ahead of these steps is
  // included: Update holds the update calls too.
  state_->phaseTimes[static_cast<size_t>(phase)] = state_->sincePhase.Milliseconds();
  state_->sincePhase.Restart();
}

void World::RunFrame(double seconds) {
  assert(!state_->inFrame && "a frame within a frame");
  if (state_->hasQuit) return;
  state_->inFrame = true;
  state_->sincePhase.Restart();
  Lifecycle& lifecycle = state_->lifecycle;
  ClockControl::NextFrame(seconds);
  Routines::BeginFrame();

  Workers::RunMainThreadCalls();
  Routines::RunWoken();
  RunSteps(Phase::Calls);
  RunSteps(Phase::Devices);
  RunSteps(Phase::Physics);
  lifecycle.RunStarts();
  RunSteps(Phase::Start);
  lifecycle.RunCalls(ComponentClass::kUpdate);
  RunSteps(Phase::Update);
  Routines::RunFrame();
  RunSteps(Phase::Routines);
  lifecycle.RunStarts();  // of what the updates made
  lifecycle.RunCalls(ComponentClass::kLateUpdate);
  RunSteps(Phase::LateUpdate);
  RunSteps(Phase::Layout);
  lifecycle.RunStarts();
  lifecycle.RunCalls(ComponentClass::kBeforeRender);
  RunSteps(Phase::BeforeRender);
  RunSteps(Phase::Render);
  Routines::RunEndOfFrame();
  RunSteps(Phase::EndOfFrame);

  lifecycle.DestroyPending();
  UnloadScenes();
  RunSteps(Phase::Clean);
  // The Clean steps may have asked for more destruction and unloading; this second round does it
  // in the same frame.
  lifecycle.DestroyPending();
  UnloadScenes();  // that a load has replaced
  if (lifecycle.HasDead()) {
    Routines::StopOrphans();  // while their clean-up may still look at the object
    // These lists hold plain pointers, so expired objects must leave them before the sweep, or
    // DrainMoved would read them afterwards.
    for (auto& moved : state_->moved)
      std::erase_if(moved, [](const SceneObject* object) { return object->HasExpired(); });
    lifecycle.Sweep();
  }
  // Done here, outside RunSteps, whose index and reference an erase in mid-loop would upset.
  std::erase_if(state_->steps, [](const State::Step& step) { return step.owner.Key() != 0 && !step.owner; });
  state_->inFrame = false;
}

void World::DestroyRoots(engine::Scene& scene) {
  // A copy, since destroying takes roots out of the list. Callers repeat this until the list is
  // empty, as destroy calls may make new roots.
  const std::vector<SceneObject*> roots(scene.roots_.begin(), scene.roots_.end());
  state_->lifecycle.Destroy(roots);
}

void World::UnloadScenes() {
  std::vector<Ref<engine::Scene>> unloading;
  // Swapped out, so an Unload from a destroy call goes into a fresh list for the next round rather
  // than into the one being walked.
  unloading.swap(state_->unloading);
  for (const Ref<engine::Scene>& reference : unloading) {
    engine::Scene* const scene = reference;
    if (!scene) continue;
    std::erase(state_->sceneList, scene);
    // The list can't be empty, as Unload refuses the kept scene. If Main was active and only the
    // kept scene remains, that one becomes active.
    if (state_->active == scene) state_->active = state_->sceneList.back();  // takes what the destroy calls make
    while (!scene->roots_.empty()) DestroyRoots(*scene);
    std::erase_if(state_->scenes, [&](const auto& owned) { return owned.get() == scene; });
  }
}

std::span<const double> World::PhaseTimes() const {
  return state_->phaseTimes;
}

void World::AddStep(Phase phase, Object* owner, std::function<void()> step) {
  state_->steps.push_back({phase, owner, std::move(step)});
}

void World::Quit() {
  // The flag is set before the calls, so a quit call that quits again returns here and starts no
  // second round.
  if (std::exchange(state_->hasQuit, true)) return;
  for (const engine::Scene* scene : state_->sceneList)
    for (size_t i = 0; i < scene->roots_.size(); ++i) QuitBelow(*scene->roots_[i]);
}

// Moved objects -------------------------------------------------------------------------------

void World::NoteMoved(SceneObject& object, uint8_t kinds) {
  for (const Tracked kind : {Tracked::Renderer, Tracked::Collider}) {
    const auto bit = static_cast<uint8_t>(kind);
    // A set bit in moved_ means already listed, which keeps an object from being listed twice.
    // With kinds 3 and moved_ 1 only the collider list gets it.
    if (!(kinds & bit & ~object.moved_)) continue;
    auto& moved = state_->moved[IndexOf(kind)];
    moved.push_back(&object);
    object.moved_ |= bit;
  }
}

namespace {

// A whole model's objects lie far apart in memory, and waiting for them is most of the cost of moving it. Each stage
// asks for what the next one will read.
void PrefetchAhead(std::span<SceneObject* const> next, bool withComponents) {
  // Works 18, 12 and 6 objects ahead: first the object itself, then its component array and
  // parent, then the components. With 18 or fewer left it stops, so no index passes the end.
  constexpr size_t kStage = 6, kCacheLine = 64;
  if (next.size() <= 3 * kStage) return;
  for (size_t offset = 0; offset < sizeof(SceneObject); offset += kCacheLine)
    __builtin_prefetch(reinterpret_cast<const char*>(next[3 * kStage]) + offset);
  if (const SceneObject* object = next[2 * kStage]; !object->HasExpired()) {
    __builtin_prefetch(object->Components().data());
    __builtin_prefetch(object->Parent());
  }
  if (const SceneObject* object = next[kStage]; withComponents && !object->HasExpired())
    for (const Component* component : object->Components()) {
      __builtin_prefetch(component);
      __builtin_prefetch(reinterpret_cast<const char*>(component) + kCacheLine);
    }
}

}  // namespace

void World::DrainMoved(Tracked kind, const std::function<void(SceneObject&, const Mat4&)>& visit) {
  const auto bit = static_cast<uint8_t>(kind);
  std::vector<SceneObject*> moved;
  moved.swap(state_->moved[IndexOf(kind)]);
  for (size_t i = 0; i < moved.size(); ++i) {
    PrefetchAhead(std::span(moved).subspan(i), kind == Tracked::Collider);
    SceneObject* object = moved[i];
    if (object->HasExpired()) continue;
    // Cleared before the visit, so that an object moved by the visit is listed again, for the next
    // drain. The list was swapped out above and doesn't grow meanwhile.
    object->moved_ &= ~bit;
    // SetTracked leaves objects listed when it turns a kind off, so that is checked here.
    if (object->tracked_ & bit) visit(*object, object->LocalToWorld());
  }
  moved.clear();
  auto& next = state_->moved[IndexOf(kind)];
  if (next.empty()) next.swap(moved);  // keeps its memory
}

void World::SetTracked(SceneObject* object, Tracked kind, bool on) {
  const auto bit = static_cast<uint8_t>(kind);
  if (on) {
    object->tracked_ |= bit;
    // Listed even if it never moved, so the next drain visits it with its first matrix.
    NoteMoved(*object, bit);
  } else {
    object->tracked_ &= ~bit;
  }
}

}  // namespace engine
