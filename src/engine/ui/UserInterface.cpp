/*
 * Steps the interface once a frame: input in the device phase, then animations, layout and redraw
 * in the layout phase. Change reports come in through static functions, which mark canvases for
 * redrawing and queue the topmost object whose layout is affected in layouts_. Refresh works off
 * that queue before the canvases, so they draw the new sizes. layoutPasses, shared by the whole
 * file, is above zero during layout and keeps the sizes set then from queuing more.
 */
#include "engine/ui/UserInterface.h"

#include "engine/core/Clock.h"
#include "engine/core/World.h"
#include "engine/ui/Canvas.h"
#include "engine/ui/GlyphAtlas.h"
#include "engine/ui/Layout.h"
#include "engine/ui/ScrollView.h"
#include "engine/ui/Selectable.h"
#include "engine/ui/UiInput.h"

namespace engine {
namespace {
Ref<UserInterface> theInterface;
int layoutPasses = 0;
}  // namespace

UserInterface::UserInterface() : input_(std::make_unique<UiInput>()) {}
UserInterface::~UserInterface() = default;

UserInterface& UserInterface::Get() {
  if (!theInterface) {
    World& world = World::Get();
    SceneObject* object = world.Create("User interface");
    world.KeepAcrossLoads(object);
    UserInterface* made = object->Add<UserInterface>();
    theInterface = made;
    world.AddStep(Phase::Devices, made, [made] { made->input_->Update(); });
    world.AddStep(Phase::Layout, made, [made] {
      made->RunAnimations();
      made->Refresh();
    });
  }
  return *theInterface;
}

UserInterface* UserInterface::Existing() {
  return theInterface;
}

// Animations ------------------------------------------------------------------------------------

void UserInterface::Animate(Object* owner, int slot, float seconds, std::function<void(float)> step) {
  StopAnimation(owner, slot);
  animations_.push_back({owner, slot, Clock::RealNow(), seconds, std::move(step)});
}

// Only clears the owner, because a step may call this while RunAnimations walks the vector;
// erasing here would shift the entries under its index.
void UserInterface::StopAnimation(const Object* owner, int slot) {
  for (Animation& animation : animations_)
    if (animation.owner == owner && animation.slot == slot) animation.owner = nullptr;  // dropped by the next run
}

void UserInterface::RunAnimations() {
  if (animations_.empty()) return;
  const double now = Clock::RealNow();
  for (size_t i = 0; i < animations_.size(); ++i) {  // a step may start others
    if (!animations_[i].owner) continue;
    const double since = now - animations_[i].start;
    // A quarter second into a one-second animation gives 0.25; without a duration it is 1 at once,
    // so the step still gets its final call.
    const float part = animations_[i].seconds > 0 ? static_cast<float>(since / animations_[i].seconds) : 1;
    // A copy, since the step may call Animate, whose push_back can move the stored functions while
    // this one runs.
    const auto step = animations_[i].step;
    if (part >= 1) animations_[i].owner = nullptr;
    step(std::min(part, 1.0f));
  }
  std::erase_if(animations_, [](const Animation& animation) { return !animation.owner; });
}

// Changes ---------------------------------------------------------------------------------------

void UserInterface::Refresh() {
  GlyphAtlas::Get().Update();
  FinishLayout();
  for (size_t i = 0; i < canvases_.size(); ++i)
    if (Canvas* canvas = canvases_[i]) canvas->Refresh();
}

// Does nothing inside a layout pass. What is still queued after four rounds waits for the next
// call, so layouts that keep changing each other can't hang a frame.
void UserInterface::FinishLayout() {
  // Laying out may show or resize things that are laid out by themselves.
  for (int round = 0; round < 4 && !layouts_.empty() && layoutPasses == 0; ++round) LayOut();
}

void UserInterface::LayOut() {
  std::vector<std::pair<int, SceneObject*>> roots;  // from the top down: what lies above gives the size
  // Taking the queue away first lets objects queued by the layouts below land in a fresh one, for
  // the next round.
  for (const Ref<SceneObject>& root : std::exchange(layouts_, {})) {
    if (!root || !root->IsActiveInHierarchy()) continue;
    int depth = 0;
    for (const SceneObject* above = root->Parent(); above; above = above->Parent()) ++depth;
    roots.emplace_back(depth, root);
  }
  // Sorting brings equal pairs together, which unique needs to drop objects queued twice.
  std::sort(roots.begin(), roots.end());
  roots.erase(std::unique(roots.begin(), roots.end()), roots.end());
  for (const auto& [depth, root] : roots) Layout::Run(*root, false);
}

UserInterface::LayoutPass::LayoutPass() {
  ++layoutPasses;
}
UserInterface::LayoutPass::~LayoutPass() {
  --layoutPasses;
}

void UserInterface::Follow(SceneObject& object) {
  object.SetReportsChanges(true);
  SceneObject::SetChangeListener([](SceneObject& changed, SceneObject::Change change) {
    switch (change) {
      case SceneObject::Change::Transform:
        ShapesChanged(changed);
        if (const SceneObject* window = changed.Parent(); window && window->Get<ClipArea>())
          if (auto* view = window->GetInParents<ScrollView>(Reach::InactiveToo); view && view->Content())
            if (&view->Content()->Owner() == &changed) view->ContentMoved();
        return;
      case SceneObject::Change::Leaving:
        return HierarchyChanged(changed);
      case SceneObject::Change::Place:
        return HierarchyChanged(changed);
    }
  });
}

void UserInterface::ShapesChanged(SceneObject& object) {
  if (!object.IsActiveInHierarchy()) return;
  if (Canvas* canvas = Canvas::RootOf(object)) canvas->MarkMoved(object);
}

void UserInterface::RectChanged(RectTransform& rect, bool isWidth) {
  SceneObject& object = rect.Owner();
  if (rect.Resized.Count() > 0) rect.Resized();
  if (!object.IsActiveInHierarchy()) return;
  for (Component* component : object.Components())
    if (auto* graphic = CastComponent<UiGraphic>(component)) graphic->MarkChanged();
  if (object.Get<ClipArea>())
    if (Canvas* canvas = Canvas::RootOf(object)) canvas->MarkAll();
  // Outside a pass a new size asks for layout. Inside one only a new width matters, as it makes
  // the heights measured so far stale.
  if (layoutPasses == 0)
    LayoutChanged(object);
  else if (isWidth)
    ForgetHeights(object);
}

// Texts wrap anew in another width.
void UserInterface::ForgetHeights(SceneObject& object) {
  for (SceneObject* at = &object; at; at = at->Parent()) {
    auto* group = at->Get<LayoutGroup>();
    // A group whose height is already forgotten ends the climb, and so does a parent that is no
    // group; the object itself needn't be one.
    if (group && !std::exchange(group->StateOf(Axis::Vertical).isMeasured, false)) return;
    if (!group && at != &object) return;
  }
}

// Reports come for hidden objects too, so being active isn't asked here.
void UserInterface::HierarchyChanged(SceneObject& object) {
  if (Canvas* canvas = Canvas::RootOf(object)) canvas->MarkAll();
  LayoutChanged(object);
}

void UserInterface::LayoutChanged(SceneObject& object) {
  UserInterface* ui = theInterface;
  SceneObject* root = nullptr;
  // Climbs as long as parents lay out, and keeps the highest. For a text in a row in a column on a
  // plain panel that is the column.
  for (SceneObject* at = &object; at; at = at->Parent()) {
    auto* group = at->Get<LayoutGroup>();
    if (group) group->StateOf(Axis::Horizontal) = group->StateOf(Axis::Vertical) = {};
    const bool laysOut = (group && group->IsEnabled()) || at->Get<ContentFitter>();
    if (laysOut)
      root = at;
    else if (at != &object)
      break;
  }
  // Compares with the last entry only, which catches repeated reports cheaply; LayOut removes
  // other duplicates.
  if (ui && root && (ui->layouts_.empty() || ui->layouts_.back() != root)) ui->layouts_.push_back(root);
}

void UserInterface::InteractionChanged(SceneObject& object) {
  if (!object.IsActiveInHierarchy()) return;
  object.EachBelow<Selectable>(Reach::ActiveOnly, [](Selectable* control) {
    control->RefreshState();
    return false;
  });
}

}  // namespace engine
