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
    const float part = animations_[i].seconds > 0 ? static_cast<float>(since / animations_[i].seconds) : 1;
    const auto step = animations_[i].step;
    if (part >= 1) animations_[i].owner = nullptr;
    step(std::min(part, 1.0f));
  }
  std::erase_if(animations_, [](const Animation& animation) { return !animation.owner; });
}

// Changes ---------------------------------------------------------------------------------------

void UserInterface::Refresh() {
  GlyphAtlas::Get().Update();
  // Laying out may show or resize things that are laid out by themselves.
  for (int round = 0; round < 4 && !layouts_.empty(); ++round) LayOut();
  for (size_t i = 0; i < canvases_.size(); ++i)
    if (Canvas* canvas = canvases_[i]) canvas->Refresh();
}

void UserInterface::LayOut() {
  std::unordered_map<const SceneObject*, SceneObject*> roots;
  for (const Ref<SceneObject>& root : std::exchange(layouts_, {}))
    if (root && root->IsActiveInHierarchy()) roots.emplace(root, root);
  for (const auto& [key, root] : roots) {
    const SceneObject* above = root->Parent();
    while (above && !roots.contains(above)) above = above->Parent();
    if (!above) Layout::RebuildNow(*root);
  }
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

void UserInterface::RectChanged(RectTransform& rect) {
  SceneObject& object = rect.Owner();
  if (rect.Resized.Count() > 0) rect.Resized();
  if (!object.IsActiveInHierarchy()) return;
  for (Component* component : object.Components())
    if (auto* graphic = CastComponent<UiGraphic>(component)) graphic->MarkChanged();
  if (object.Get<ClipArea>())
    if (Canvas* canvas = Canvas::RootOf(object)) canvas->MarkAll();
  if (layoutPasses == 0 && object.Get<LayoutGroup>()) LayoutChanged(object);
}

void UserInterface::HierarchyChanged(SceneObject& object) {
  if (Canvas* canvas = Canvas::RootOf(object)) canvas->MarkAll();
  LayoutChanged(object);
}

void UserInterface::LayoutChanged(SceneObject& object) {
  UserInterface* ui = theInterface;
  if (!ui || layoutPasses > 0) return;
  auto laysOut = [](const SceneObject& at) {
    auto* group = at.Get<LayoutGroup>();
    return (group && group->IsEnabled()) || at.Get<ContentFitter>();
  };
  SceneObject* root = laysOut(object) ? &object : nullptr;
  for (SceneObject* above = object.Parent(); above && laysOut(*above); above = above->Parent()) root = above;
  if (root && (ui->layouts_.empty() || ui->layouts_.back() != root)) ui->layouts_.push_back(root);
}

void UserInterface::InteractionChanged(SceneObject& object) {
  if (!object.IsActiveInHierarchy()) return;
  object.EachBelow<Selectable>(Reach::ActiveOnly, [](Selectable* control) {
    control->RefreshState();
    return false;
  });
}

}  // namespace engine
