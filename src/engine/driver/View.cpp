#include "engine/driver/View.h"

#include "engine/core/World.h"
#include "engine/render/Camera.h"
#include "engine/render/Renderable.h"
#include "engine/ui/Canvas.h"
#include "engine/ui/RectTransform.h"
#include "engine/ui/Selectable.h"
#include "engine/ui/UiText.h"

namespace engine {
namespace {

constexpr float kAspect = 16.0f / 9;  // of the pictures that a failure is shown with

bool EndsPath(const SceneObject& object, std::string_view path) {
  const SceneObject* at = &object;
  for (;;) {
    if (!at || !path.ends_with(at->Name())) return false;
    path.remove_suffix(at->Name().size());
    if (path.empty()) return true;
    if (path.back() != '/') return false;
    path.remove_suffix(1);
    at = at->Parent();
  }
}

// Scrolled out of its list.
bool IsClipped(const SceneObject& object, Vec3 centre) {
  for (const SceneObject* parent = object.Parent(); parent; parent = parent->Parent())
    if (parent->Get<ClipArea>())
      if (!parent->Get<RectTransform>()->LocalRect().Contains(Vec2(parent->ToLocal(centre)))) return true;
  return false;
}

template <class Visit>
void EachActive(SceneObject& object, const Visit& visit) {
  if (!object.IsActiveInHierarchy()) return;
  visit(object);
  for (SceneObject* child : object.Children()) EachActive(*child, visit);
}

template <class Visit>
void EachActive(const Visit& visit) {
  for (const Scene* scene : World::Get().Scenes())
    for (SceneObject* root : scene->Roots()) EachActive(*root, visit);
}

std::string DescribeState(const SceneObject& object) {
  const auto* control = object.GetInParents<Selectable>();
  if (!control) return {};
  return fmt::format(" - {}{}", View::PathOf(control->Owner()), control->IsInteractable() ? "" : " (disabled)");
}

}  // namespace

Vec3 View::CentreOf(const SceneObject& object) {
  if (const auto* rectangle = object.Get<RectTransform>()) {
    Vec3 middle{0};
    for (Vec3 corner : rectangle->WorldCorners()) middle += corner * 0.25f;
    const Canvas* canvas = Canvas::RootOf(object);
    // A curved canvas shows the place elsewhere than the flat rectangle lies.
    return canvas ? canvas->ToWorld(Vec2(canvas->Owner().ToLocal(middle))) : middle;
  }
  Bounds bounds;
  for (const Renderable* shown : object.GetAllBelow<Renderable>()) bounds.Grow(shown->WorldBounds());
  return bounds.IsEmpty() ? object.Position() : bounds.Centre();
}

bool View::IsInView(const SceneObject& object) {
  const Camera* camera = Camera::Main();
  if (!camera || !object.IsActiveInHierarchy()) return false;
  const Vec3 centre = CentreOf(object);
  const Vec3 place = camera->WorldToView(centre, kAspect);
  return !IsClipped(object, centre) && place.z > 0 && place.x >= 0 && place.x <= 1 && place.y >= 0 && place.y <= 1;
}

SceneObject* View::Find(std::string_view target) {
  const Camera* camera = Camera::Main();
  const Vec3 eye = camera ? camera->Owner().Position() : Vec3(0);
  const bool isPath = target.find('/') != std::string_view::npos;
  SceneObject* best = nullptr;
  std::tuple<bool, bool, float> bestRank;  // in view, can be seen from elsewhere, distance
  EachActive([&](SceneObject& object) {
    bool matches = object.Name() == target || (isPath && EndsPath(object, target));
    if (!matches) {
      const auto* text = object.Get<UiText>();
      matches = text && text->ShownText() == target;
    }
    if (!matches) return;
    const Vec3 centre = CentreOf(object);
    const std::tuple rank(!IsInView(object), IsClipped(object, centre), glm::distance(eye, centre));
    if (best && rank >= bestRank) return;
    best = &object;
    bestRank = rank;
  });
  return best;
}

std::string View::Describe() {
  std::string lines;
  EachActive([&](SceneObject& object) {
    const auto* text = object.Get<UiText>();
    if (!text || text->Text().empty() || !IsInView(object)) return;
    lines += fmt::format("  \"{}\"{}\n", text->ShownText(), DescribeState(object));
  });
  return lines.empty() ? "  no text is in view\n" : lines;
}

std::string View::PathOf(const SceneObject& object) {
  std::string path = object.Name();
  for (const SceneObject* parent = object.Parent(); parent; parent = parent->Parent())
    path = parent->Name() + "/" + path;
  return path;
}

}  // namespace engine
