/*
 * Finds the objects that a script's words mean, and works out where they are and whether they can
 * be seen. FindAll walks the active objects of all scenes and keeps those that match and aren't
 * hidden; Find ranks them and returns the best one. Whether something is in view is judged by its
 * centre alone. The remaining functions give points to aim at, or describe objects as text.
 */
#include "engine/driver/View.h"

#include "engine/core/World.h"
#include "engine/driver/Wildcards.h"
#include "engine/physics/SightRay.h"
#include "engine/render/Camera.h"
#include "engine/render/IsPointInView.h"
#include "engine/render/Renderable.h"
#include "engine/ui/Canvas.h"
#include "engine/ui/RectTransform.h"
#include "engine/ui/Selectable.h"
#include "engine/ui/UiText.h"

namespace engine {
namespace {

constexpr float kFadedOut = 0.01f;
constexpr std::string_view kHead = "@head", kWithin = " > ";

// Compares from the end, one whole name at a time. For "Menu/Play" the object must be called Play
// and its parent Menu; "nu/Play" fails, as does a path that goes on above the root. Wildcards have
// no meaning here.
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
  // Every clip area above the object counts, not just the nearest one, and only the centre is
  // tested: a row that is half scrolled out still passes while its centre is inside.
  for (const SceneObject* parent = object.Parent(); parent; parent = parent->Parent())
    if (parent->Get<ClipArea>())
      if (!parent->Get<RectTransform>()->LocalRect().Contains(Vec2(parent->ToLocal(centre)))) return true;
  return false;
}

template <class Visit>
void EachActive(SceneObject& object, const Visit& visit) {
  // An inactive object ends the walk for everything below it too.
  if (!object.IsActiveInHierarchy()) return;
  visit(object);
  for (SceneObject* child : object.Children()) EachActive(*child, visit);
}

template <class Visit>
void EachActive(const Visit& visit) {
  for (const Scene* scene : World::Get().Scenes())
    for (SceneObject* root : scene->Roots()) EachActive(*root, visit);
}

bool Matches(const SceneObject& object, std::string_view target) {
  // The whole target is tried as a name, a path and a shown text before it is split, so a text
  // that contains " > " itself can still match.
  if (MatchesWildcards(object.Name(), target)) return true;
  if (target.find('/') != target.npos && EndsPath(object, target)) return true;
  const auto* text = object.Get<UiText>();
  if (text && text->IsEnabled() && MatchesWildcards(text->ShownText(), target)) return true;
  // Split at the last " > ": for "List > Row > Delete" the object must match Delete, and something
  // above it must match "List > Row", which is split again in turn. Any ancestor will do, not only
  // the parent.
  const size_t within = target.rfind(kWithin);
  if (within == target.npos || !Matches(object, target.substr(within + kWithin.size()))) return false;
  for (const SceneObject* parent = object.Parent(); parent; parent = parent->Parent())
    if (Matches(*parent, target.substr(0, within))) return true;
  return false;
}

Bounds BoundsOf(const SceneObject& object) {
  Bounds bounds;
  for (const Renderable* shown : object.GetAllBelow<Renderable>()) bounds.Grow(shown->WorldBounds());
  return bounds;
}

// A grid of points that fills the box, from its middle outwards.
std::vector<Vec3> GridIn(const Bounds& box) {
  // Nine steps along each axis make 729 points. Dividing by 4.5 puts the outermost at 4 / 4.5,
  // about 0.89 of the extents, so none lies on the box's surface.
  constexpr int kSteps = 4;
  std::vector<Vec3> points;
  for (int x = -kSteps; x <= kSteps; x++)
    for (int y = -kSteps; y <= kSteps; y++)
      for (int z = -kSteps; z <= kSteps; z++)
        points.push_back(box.Centre() + box.Extents() * Vec3(x, y, z) / (kSteps + 0.5f));
  std::ranges::stable_sort(points, {}, [&](Vec3 point) { return glm::distance(point, box.Centre()); });
  return points;
}

std::string DescribeState(const SceneObject& object) {
  // The path is that of the control and not of the text: a label on a disabled button gives " -
  // Menu/Play (disabled)".
  const auto* control = object.GetInParents<Selectable>();
  if (!control) return {};
  return fmt::format(" - {}{}", View::PathOf(control->Owner()), control->IsInteractable() ? "" : " (disabled)");
}

}  // namespace

Vec3 View::CentreOf(const SceneObject& object) {
  if (object.Get<RectTransform>()) return PointOn(object, Vec2(0.5f));
  const Bounds bounds = BoundsOf(object);
  // A camera counts as being where it stands, whatever is drawn below it; so does an object with
  // nothing to draw.
  return bounds.IsEmpty() || object.Get<Camera>() ? object.Position() : bounds.Centre();
}

Vec3 View::PointOn(const SceneObject& rectangle, Vec2 fraction) {
  const auto corners = rectangle.Get<RectTransform>()->WorldCorners();
  // Corner 0 is the origin, corner 3 lies along x and corner 1 along y, so the fraction (0.5, 0.5)
  // is the middle.
  const Vec3 flat = corners[0] + (corners[3] - corners[0]) * fraction.x + (corners[1] - corners[0]) * fraction.y;
  const Canvas* canvas = Canvas::RootOf(rectangle);
  // A curved canvas shows the place elsewhere than the flat rectangle lies.
  return canvas ? canvas->ToWorld(Vec2(canvas->Owner().ToLocal(flat))) : flat;
}

// Looks for a point of the object that a ray from `from` really reaches, since its middle may be
// covered or empty. Rectangles and objects without bounds get their centre instead.
Vec3 View::SpotOn(const SceneObject& object, Vec3 from) {
  const Bounds bounds = object.Get<RectTransform>() ? Bounds() : BoundsOf(object);
  if (bounds.IsEmpty()) return CentreOf(object);
  // The distance to the centre plus the box's whole diagonal takes the ray past the far side from
  // wherever it starts.
  const float reach = glm::distance(from, bounds.Centre()) + glm::length(bounds.Size());
  for (const Vec3 point : GridIn(bounds)) {
    // There is no direction to a point from itself; normalising it would divide by zero.
    if (point == from) continue;
    const std::optional<RayHit> hit = CastSightRay({from, glm::normalize(point - from)}, reach);
    if (hit && hit->object->IsSelfOrBelow(&object)) return hit->point;
  }
  // No ray met the object, so the middle has to do.
  return bounds.Centre();
}

bool View::IsVisible(const SceneObject& object) {
  // Starts at the object itself: one faded group or disabled canvas on the way to the root hides
  // everything below it. Where the camera looks plays no part.
  for (const SceneObject* at = &object; at; at = at->Parent()) {
    const auto* group = at->Get<CanvasGroup>();
    const auto* canvas = at->Get<Canvas>();
    if ((group && group->IsEnabled() && group->Alpha() < kFadedOut) || (canvas && !canvas->IsEnabled())) return false;
  }
  return object.IsActiveInHierarchy();
}

bool View::IsInView(const SceneObject& object) {
  if (!IsVisible(object)) return false;
  const Vec3 centre = CentreOf(object);
  return !IsClipped(object, centre) && IsPointInView(centre);
}

std::vector<SceneObject*> View::FindAll(std::string_view target) {
  // Without a main camera the word is matched like any other target.
  if (target == kHead && Camera::Main()) return {&Camera::Main()->Owner()};
  std::vector<SceneObject*> found;
  EachActive([&](SceneObject& object) {
    if (Matches(object, target) && IsVisible(object)) found.push_back(&object);
  });
  return found;
}

SceneObject* View::Find(std::string_view target) {
  const Camera* camera = Camera::Main();
  const Vec3 eye = camera ? camera->Owner().Position() : Vec3(0);
  SceneObject* best = nullptr;
  std::tuple<bool, bool, float> bestRank;  // in view, can be seen from elsewhere, distance
  for (SceneObject* object : FindAll(target)) {
    const Vec3 centre = CentreOf(*object);
    // Tuples compare from left to right and false comes before true. An object in view at 5 m,
    // (false, false, 5), thus beats one out of view at 1 m, (true, false, 1).
    const std::tuple rank(!IsInView(*object), IsClipped(*object, centre), glm::distance(eye, centre));
    // Of equals, the one found first stays.
    if (best && rank >= bestRank) continue;
    best = object;
    bestRank = rank;
  }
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
  // Built from the object up to its root, which ends up in front, in the form that EndsPath takes
  // apart.
  std::string path = object.Name();
  for (const SceneObject* parent = object.Parent(); parent; parent = parent->Parent())
    path = parent->Name() + "/" + path;
  return path;
}

std::string View::Written(Vec3 vector) {
  return fmt::format("{:.3f} {:.3f} {:.3f}", vector.x, vector.y, vector.z);
}

}  // namespace engine
