/*
 * Turns the objects below a root canvas into one list of shapes, and finds what lies under a
 * pointer in what was drawn. The Mark methods just note changes; Refresh then does the least that
 * will do: patch single graphics in place, move scrolled areas by sending new commands, or redraw
 * everything. Redraw walks the tree and fills items_ and areas_, whose indices stay valid until
 * the next Redraw. Patching, scrolling and pointing all rely on them.
 */
#include "engine/ui/Canvas.h"

#include <glm/gtc/matrix_transform.hpp>

#include "engine/core/World.h"
#include "engine/data/Fields.h"
#include "engine/render/Camera.h"
#include "engine/render/UiContent.h"
#include "engine/ui/UiGraphic.h"
#include "engine/ui/UiPainter.h"
#include "engine/ui/UserInterface.h"

namespace engine {
namespace {

constexpr float kUnit = 0.001f;     // metres
constexpr float kBendStep = 0.05f;  // radians between the columns of a bent shape
// Changes in place leave unused ones behind; beyond this number everything is redrawn.
constexpr size_t kMaximumStyles = 4096;
// Stands for "not clipped" wherever a rectangle is required.
const Rect kEverywhere{Vec2(-1e9f), Vec2(1e9f)};

// The position is passed separately so that DrawnPlace can put scrolled content back where it was
// drawn.
Mat4 MatrixOf(const SceneObject& object, Vec3 position) {
  const Quat turn = object.LocalRotation();
  const Vec3 scale = object.LocalScale();
  Mat4 matrix = turn == kNoRotation ? Mat4(1) : glm::mat4_cast(turn);
  if (scale != Vec3(1)) matrix = glm::scale(matrix, scale);
  matrix[3] = Vec4(position, 1);
  return matrix;
}

Rect Around(const Mat4& toCanvas, const Rect& rect) {
  Rect result{Vec2(toCanvas * Vec4(rect.min, 0, 1)), Vec2(toCanvas * Vec4(rect.max, 0, 1))};
  // Without rotation or shear two opposite corners are enough; a negative scale may have swapped
  // them, hence the minimum and maximum. Otherwise all four corners count.
  if (toCanvas[0].y == 0 && toCanvas[1].x == 0)
    return {glm::min(result.min, result.max), glm::max(result.min, result.max)};
  const Vec2 others[] = {Vec2(toCanvas * Vec4(rect.min.x, rect.max.y, 0, 1)),
                         Vec2(toCanvas * Vec4(rect.max.x, rect.min.y, 0, 1)), result.max};
  // The old maximum is already among the others, so the box can shrink to its first corner and
  // grow from there.
  result.max = result.min;
  for (Vec2 corner : others) result.Grow({corner, corner});
  return result;
}

void MarkGraphicsBelow(SceneObject& object) {
  object.EachBelow<UiGraphic>(Reach::ActiveOnly, [](UiGraphic* graphic) {
    graphic->MarkChanged();
    return false;
  });
}

}  // namespace

COMPONENT(Canvas, FIELD(order_), FIELD(onTop_), FIELD(bendRadius_))
COMPONENT(ClipArea, FIELD(radius_))
COMPONENT(CanvasGroup, FIELD(alpha_), FIELD(interactable_), FIELD(takesPointer_), METHOD(SetAlpha),
          METHOD(SetInteractable))

Canvas::Canvas() = default;
Canvas::~Canvas() = default;

void Canvas::SetOrder(int order) {
  if (order == order_) return;
  // The order sorts this canvas among root canvases by its list, and below another canvas by the
  // sequence in Redraw, so both have to hear of it.
  order_ = order;
  if (list_) list_->SetOrder(order);
  UserInterface::HierarchyChanged(Owner());
}

void Canvas::SetOnTop(bool onTop) {
  onTop_ = onTop;
  if (list_) list_->SetOnTop(onTop);
}

void Canvas::BringToFront() {
  if (list_) list_->BringToFront();
}

bool Canvas::IsInFrontOf(const Canvas& other) const {
  const Camera* camera = Camera::Main();
  const auto distance = [&](const Canvas& canvas) {
    // Depth along the view direction, not the straight distance: canvases side by side in one
    // plane facing the camera are equally far. Without a camera both count as 0.
    return camera ? glm::dot(canvas.Owner().Position() - camera->Owner().Position(), camera->Owner().Forward()) : 0;
  };
  return other.list_->GetContent().IsBehind(distance(other), list_->GetContent(), distance(*this));
}

void Canvas::SetBendRadius(float units) {
  // The radius sets the column width that the painter cuts shapes into, so the shapes have to be
  // made anew.
  if (std::exchange(bendRadius_, units) != units) MarkAll();
}

bool Canvas::IsRoot() const {
  return RootOf(Owner()) == this;
}

Canvas* Canvas::RootOf(const SceneObject& object) {
  Canvas* root = nullptr;
  // Goes on to the top, so the outermost canvas wins over nearer ones, whether or not it is
  // enabled.
  for (const SceneObject* at = &object; at; at = at->Parent())
    if (auto* canvas = at->Get<Canvas>()) root = canvas;
  return root;
}

void Canvas::OnWake() {
  FitScale();
}

void Canvas::FitScale() {
  // Acts on a scale of exactly 1, so calling it again after waking or after the fields were set
  // doesn't shrink the canvas twice.
  if (IsRoot() && Owner().LocalScale() == Vec3(1)) Owner().SetLocalScale(Vec3(kUnit));
}

void Canvas::OnEnable() {
  UserInterface::Get().canvases_.push_back(this);
  UserInterface::HierarchyChanged(Owner());
}

void Canvas::OnDisable() {
  if (UserInterface* ui = UserInterface::Existing()) std::erase(ui->canvases_, this);
  if (list_) list_->SetVisible(false);
  // Makes Refresh notice a change once the canvas is on again as a root, which shows the list and
  // redraws it.
  isShownAsRoot_ = false;
  UserInterface::HierarchyChanged(Owner());
}

// Drawing ------------------------------------------------------------------------------------

void Canvas::MarkAll() {
  redrawAll_ = true;
  fadeChanged_ = true;
}

void Canvas::MarkGraphic(UiGraphic& graphic) {
  graphic.changed_ = true;
  // A pending Redraw visits the whole tree and empties this list, so there is no need to add to
  // it.
  if (!redrawAll_) changed_.push_back(&graphic);
}

void Canvas::MarkMoved(SceneObject& object) {
  // The canvas's own movement reaches the list as its world matrix, without new shapes.
  if (redrawAll_ || &object == &Owner()) return;
  for (const Area& area : areas_)
    if (area.content == &object) {
      // Scrolled content keeps its shapes and gets another offset.
      areasMoved_ = true;
      return;
    }
  // Visit stored the clip rectangle and matrix of this area, and patching the graphics below would
  // leave those as they were.
  if (object.Get<ClipArea>()) return MarkAll();
  MarkGraphicsBelow(object);
}

void Canvas::MarkFaded(SceneObject& object) {
  // The canvas's own group becomes the opacity of the whole list. The alpha of groups further down
  // is part of the shapes' colours, so those are drawn again.
  if (&object == &Owner())
    fadeChanged_ = true;
  else
    MarkGraphicsBelow(object);
}

// The order of the steps matters: a patch that doesn't fit falls back to Redraw, and Redraw sets
// areasMoved_, so that areas and commands follow in the same call.
void Canvas::Refresh() {
  // It may have come below another canvas, or out from there.
  if (const bool isRoot = IsRoot(); isRoot != isShownAsRoot_) {
    isShownAsRoot_ = isRoot;
    if (list_) list_->SetVisible(isRoot);
    MarkAll();
  }
  if (!isShownAsRoot_) return;
  if (!list_) {
    list_ = std::make_unique<UiDrawList>();
    painter_ = std::make_unique<UiPainter>();
    list_->SetOrder(order_);
    list_->SetOnTop(onTop_);
  }
  // world_ starts as a zero matrix, which no real place equals, so a new list gets its matrix the
  // first time.
  if (const Mat4& world = Owner().LocalToWorld(); world != world_) list_->SetWorld(world_ = world);
  if (layer_ != Owner().Layer()) list_->SetLayer(layer_ = Owner().Layer());
  if (fadeChanged_) {
    const auto* group = Owner().Get<CanvasGroup>();
    list_->SetOpacity(group && group->IsEnabled() ? group->Alpha() : 1);
    fadeChanged_ = false;
  }
  if (!redrawAll_ && !changed_.empty() && !RedrawChanged()) redrawAll_ = true;
  if (redrawAll_) Redraw();
  if (areasMoved_) {
    UpdateAreas();
    SendCommands();
  }
}

void Canvas::Redraw() {
  redrawAll_ = false;
  changed_.clear();
  items_.clear();
  // Area 0 is the canvas itself: it clips nothing and its offset stays zero. Every other area
  // leads to it through its parents.
  areas_.assign(1, {.parent = 0, .clip = kEverywhere, .toCanvas = Mat4(1), .shown = kEverywhere});
  branches_.clear();
  painter_->Clear();
  painter_->SetColumnWidth(bendRadius_ * kBendStep);
  list_->SetBendRadius(bendRadius_);

  Visit(Owner(), Mat4(1), 1, true, 0, false);
  // Takes the lowest order first, and of equal ones the one found first: orders 5, 2, 2 are drawn
  // as 2, 2, 5. A branch can add further branches while it is visited, so the minimum is sought
  // anew each time.
  while (!branches_.empty()) {
    const auto next = std::min_element(branches_.begin(), branches_.end(),
                                       [](const Branch& a, const Branch& b) { return a.order < b.order; });
    // Copied before it is erased, since Visit may also add to the vector.
    const Branch branch = *next;
    branches_.erase(next);
    int area = 0;
    // The extra area takes over the offset of the area around it but shows everything. In area 0
    // nothing scrolls, so none is needed.
    if (branch.area != 0) {  // scrolls along, but isn't clipped
      area = static_cast<int>(areas_.size());
      areas_.push_back({.parent = branch.area, .clip = kEverywhere, .clips = false});
    }
    Visit(*branch.object, branch.toCanvas, branch.alpha, branch.takesPointer, area, true);
  }
  list_->SetShapes(painter_->Vertices(), painter_->Indices(), painter_->Styles());
  areasMoved_ = true;
}

// Draws an object's own graphics, then its children, so children lie on top. Alpha, pointer and
// area are passed down by value and don't leak to siblings. A disabled canvas hides all below it;
// one with a positive order is put off, and isBranch keeps it from being put off again when its
// turn comes. Order 0 or less is drawn in place.
void Canvas::Visit(SceneObject& object, const Mat4& toCanvas, float alpha, bool takesPointer, int area, bool isBranch) {
  if (&object != &Owner() && !isBranch)
    if (auto* canvas = object.Get<Canvas>()) {
      if (!canvas->IsEnabled()) return;
      if (canvas->Order() > 0) {
        branches_.push_back({&object, toCanvas, alpha, takesPointer, area, canvas->Order()});
        return;
      }
    }
  const RectTransform* rectangle = nullptr;
  const ClipArea* clip = nullptr;
  // All components are read before anything is drawn, as a group may come after the graphic that
  // it fades.
  for (Component* component : object.Components()) {
    if (auto* rect = CastComponent<RectTransform>(component)) {
      rectangle = rect;
    } else if (auto* group = CastComponent<CanvasGroup>(component); group && group->IsEnabled()) {
      if (&object != &Owner()) alpha *= group->Alpha();  // the whole canvas fades without new shapes
      takesPointer = takesPointer && group->TakesPointer();
    } else if (auto* clips = CastComponent<ClipArea>(component); clips && clips->IsEnabled()) {
      clip = clips;
    }
  }
  const Rect rect = rectangle ? rectangle->LocalRect() : Rect{};
  for (Component* component : object.Components())
    if (auto* graphic = CastComponent<UiGraphic>(component); graphic && graphic->IsEnabled())
      DrawItem(*graphic, rect, toCanvas, alpha, takesPointer, area);

  // Begins after the object's own graphics, so those aren't clipped by it, just the children.
  if (clip) {
    areas_.push_back({.parent = area, .clip = Around(toCanvas, rect), .radius = clip->Radius(), .toCanvas = toCanvas});
    area = static_cast<int>(areas_.size()) - 1;
    if (object.ChildCount() > 0) {
      areas_[area].content = object.Child(0);
      // Later scrolling is measured from here: the shapes stay, and the offset is how far the
      // child has moved since.
      areas_[area].drawnAt = Vec2(object.Child(0)->LocalPosition());
    }
  }
  for (SceneObject* child : object.Children())
    if (child->IsActive())
      Visit(*child, toCanvas * MatrixOf(*child, child->LocalPosition()), alpha, takesPointer, area, false);
}

void Canvas::DrawItem(UiGraphic& graphic, const Rect& rect, const Mat4& toCanvas, float alpha, bool takesPointer,
                      int area) {
  graphic.canvas_ = this;
  // Lets RedrawChanged find the item of a changed graphic directly; it holds until items_ is
  // filled again.
  graphic.item_ = static_cast<int>(items_.size());
  graphic.changed_ = false;
  Item item{.graphic = &graphic,
            .firstVertex = static_cast<uint32_t>(painter_->Vertices().size()),
            .firstIndex = static_cast<uint32_t>(painter_->Indices().size()),
            .area = area,
            .takesPointer = takesPointer && graphic.TakesPointer()};
  const Color& fade = graphic.Fade();
  painter_->SetPlace(toCanvas, {fade.r, fade.g, fade.b, fade.a * alpha});
  painter_->BeginArea(area);
  graphic.Draw(*painter_, rect);
  item.bounds = Around(toCanvas, rect);
  // Whatever the painter gained during Draw belongs to this item, so each item has one unbroken
  // range that can be patched.
  item.vertexCount = static_cast<uint32_t>(painter_->Vertices().size()) - item.firstVertex;
  item.indexCount = static_cast<uint32_t>(painter_->Indices().size()) - item.firstIndex;
  items_.push_back(item);
}

// Where an object was drawn: with scrolled contents where they were then.
Mat4 Canvas::DrawnPlace(const SceneObject& object, int area, float& alpha) const {
  // Climbs from the object to the canvas and puts each parent's matrix in front, which gives the
  // same product as Visit on its way down. alpha is multiplied by the groups passed, except the
  // canvas's own.
  Mat4 place(1);
  for (const SceneObject* at = &object; at; at = at->Parent()) {
    if (at == &Owner()) break;
    if (auto* group = at->Get<CanvasGroup>(); group && group->IsEnabled()) alpha *= group->Alpha();
    Vec3 position = at->LocalPosition();
    while (area > 0 && !areas_[area].clips) area = areas_[area].parent;
    if (area > 0 && areas_[area].content == at) {
      // The area's offset is added when drawing. Content drawn at y 0 and scrolled to 120 must be
      // patched at 0, or it would appear at 240.
      position = {areas_[area].drawnAt, position.z};
      area = areas_[area].parent;
    }
    place = MatrixOf(*at, position) * place;
  }
  return place;
}

// Draws the changed graphics into the ranges they already have. False means that this failed and
// Redraw has to follow; the remaining graphics are skipped then, as Redraw covers them.
bool Canvas::RedrawChanged() {
  const size_t styles = painter_->Styles().size();
  bool fits = styles < kMaximumStyles;
  std::vector<std::pair<uint32_t, uint32_t>>& parts = changedParts_;  // first vertex and count
  parts.clear();
  for (const Ref<UiGraphic>& changed : changed_) {
    UiGraphic* graphic = changed;
    if (!graphic || !fits) continue;
    graphic->changed_ = false;
    // In another canvas item_ would be an index into that one's items_.
    if (graphic->canvas_ != this || !graphic->IsActiveAndEnabled()) continue;
    Item& item = items_[graphic->item_];
    float alpha = 1;
    const Mat4 toCanvas = DrawnPlace(graphic->Owner(), item.area, alpha);
    const Rect rect = graphic->Rectangle().LocalRect();
    std::shared_ptr<Texture> texture;
    // The patch has to use the texture of the run that holds the item, because the run's draw
    // command stays as it is.
    for (const UiPainter::Run& run : painter_->Runs())
      if (item.firstIndex >= run.firstIndex && item.firstIndex < run.firstIndex + run.indexCount) texture = run.texture;
    const Color& fade = graphic->Fade();
    painter_->BeginPatch(texture);
    painter_->SetPlace(toCanvas, {fade.r, fade.g, fade.b, fade.a * alpha});
    graphic->Draw(*painter_, rect);
    Rect drawn;
    // A graphic that now needs more room than its old ranges, such as a longer text, can end the
    // patching here.
    fits = painter_->EndPatch(item.firstVertex, item.vertexCount, item.firstIndex, item.indexCount, drawn);
    item.bounds = Around(toCanvas, rect);
    parts.emplace_back(item.firstVertex, item.vertexCount);
  }
  changed_.clear();
  if (!fits) return false;
  // New styles mean sending all shapes; otherwise the vertices of the patched parts are enough.
  if (painter_->Styles().size() != styles) {
    list_->SetShapes(painter_->Vertices(), painter_->Indices(), painter_->Styles());
  } else {
    for (auto [first, count] : parts) list_->ChangeVertices(first, painter_->Vertices().subspan(first, count));
  }
  return true;
}

void Canvas::UpdateAreas() {
  // One pass is enough: an area is added after its parent, so the parent's offset and visible part
  // are already up to date.
  for (size_t i = 1; i < areas_.size(); ++i) {
    Area& area = areas_[i];
    const Area& parent = areas_[area.parent];
    // The clip rectangle moves with the parent's content but not with its own. If the parent's
    // offset is 30 and the content has scrolled by 50, the clip moves by 30 and what is in it by
    // 80.
    area.shown = area.clips ? area.clip.Moved(parent.offset).Common(parent.shown) : kEverywhere;
    area.offset = parent.offset;
    if (const SceneObject* content = area.content)
      area.offset += Vec2(area.toCanvas * Vec4(Vec2(content->LocalPosition()) - area.drawnAt, 0, 0));
  }
  areasMoved_ = false;
}

void Canvas::SendCommands() {
  std::vector<UiCommand> commands;
  commands.reserve(painter_->Runs().size());
  for (const UiPainter::Run& run : painter_->Runs()) {
    const Area& area = areas_[run.area];
    // Runs scrolled wholly out of sight are left out. They return with the next commands, as their
    // shapes are still in the list.
    if (!run.bounds.Moved(area.offset).Overlaps(area.shown)) continue;
    commands.push_back({.texture = run.texture,
                        .firstIndex = run.firstIndex,
                        .indexCount = run.indexCount,
                        .clipMin = area.shown.min,
                        .clipMax = area.shown.max,
                        .clipRadius = area.radius,
                        .offset = area.offset});
  }
  list_->SetCommands(std::move(commands));
}

// Pointing -----------------------------------------------------------------------------------

SceneObject* Canvas::ObjectAt(Vec2 point) const {
  // What was drawn last lies on top, so the search runs backwards.
  for (auto item = items_.rbegin(); item != items_.rend(); ++item) {
    // The graphic may have been destroyed since it was drawn.
    if (!item->takesPointer || !item->graphic) continue;
    const Area& area = areas_[item->area];
    // The bounds date from the drawing, so they are moved by the scrolling since, and the point
    // must also be inside the visible part of the area.
    if (item->bounds.Moved(area.offset).Contains(point) && area.shown.Contains(point)) return &item->graphic->Owner();
  }
  return nullptr;
}

std::optional<Vec2> Canvas::Intersect(const Ray& ray, float& distance) const {
  const Mat4 toLocal = Owner().WorldToLocal();
  const Vec3 origin = Vec3(toLocal * Vec4(ray.origin, 1));
  const Vec3 direction = Vec3(toLocal * Vec4(ray.direction, 0));  // so that `t` below is in metres
  float t = 0;
  Vec2 point;
  if (bendRadius_ <= 0) {
    // A ray parallel to the surface never meets it, and the division below would fail.
    if (std::abs(direction.z) < 1e-9f) return std::nullopt;
    t = -origin.z / direction.z;
    point = Vec2(origin + direction * t);
  } else {
    // An upright cylinder about (0, -radius) in x and z; its far inner side is read.
    const Vec2 from{origin.x, origin.z + bendRadius_}, along{direction.x, direction.z};
    const float a = glm::dot(along, along), b = glm::dot(from, along);
    // The equation is a·t² + 2b·t + c = 0; with the 2 taken out, the usual factors 2 and 4 vanish
    // from the solution. A negative value means that the ray passes the cylinder.
    const float root = b * b - a * (glm::dot(from, from) - bendRadius_ * bendRadius_);
    if (a < 1e-12f || root < 0) return std::nullopt;
    // The larger solution is where the ray leaves the cylinder, its far side.
    t = (-b + std::sqrt(root)) / a;
    const Vec2 at = from + along * t;
    // x is the length along the arc: an angle of 0.5 at radius 1,000 is x = 500.
    point = {std::atan2(at.x, at.y) * bendRadius_, origin.y + direction.y * t};
  }
  // The surface is behind the start of the ray. distance is left untouched whenever there is no
  // hit.
  if (t <= 0) return std::nullopt;
  distance = t;
  return point;
}

Vec3 Canvas::ToWorld(Vec2 point) const {
  Vec3 local(point, 0);
  if (bendRadius_ > 0) {
    const float angle = point.x / bendRadius_;
    // The reverse of Intersect: at radius 1,000, x = 500 is an angle of 0.5 and lands at about x
    // 479, z -122, so the edges come towards the reader.
    local = {std::sin(angle) * bendRadius_, point.y, (std::cos(angle) - 1) * bendRadius_};
  }
  return Owner().ToWorld(local);
}

Vec3 Canvas::NormalAt(Vec2 point) const {
  const float angle = bendRadius_ > 0 ? point.x / bendRadius_ : 0;
  // Points from the surface to the cylinder's axis; on a flat canvas it is the object's backward
  // direction.
  return Owner().Rotation() * Vec3(-std::sin(angle), 0, -std::cos(angle));
}

// Groups and clip areas ----------------------------------------------------------------------

void ClipArea::SetRadius(float units) {
  radius_ = units;
  // Visit copied the radius into the canvas's areas, so changing the field alone would not show.
  UserInterface::HierarchyChanged(Owner());
}
void ClipArea::OnEnable() {
  UserInterface::HierarchyChanged(Owner());
}
void ClipArea::OnDisable() {
  UserInterface::HierarchyChanged(Owner());
}

void CanvasGroup::SetAlpha(float alpha) {
  if (alpha == alpha_) return;
  alpha_ = alpha;
  // Tells the canvas directly, as fading leaves the hierarchy alone. Outside of canvases there is
  // nothing to draw again.
  if (Canvas* canvas = Canvas::RootOf(Owner())) canvas->MarkFaded(Owner());
}

void CanvasGroup::SetInteractable(bool interactable) {
  if (std::exchange(interactable_, interactable) != interactable) UserInterface::InteractionChanged(Owner());
}

void CanvasGroup::SetTakesPointer(bool takes) {
  // Each drawn item holds a copy of this flag for ObjectAt, unlike interactable_, which
  // AllowsInteraction reads afresh.
  if (std::exchange(takesPointer_, takes) != takes) UserInterface::HierarchyChanged(Owner());
}

bool CanvasGroup::AllowsInteraction(const SceneObject& object) {
  // Starts at the object itself. One enabled group that forbids is enough, and groups that are
  // switched off don't count.
  for (const SceneObject* at = &object; at; at = at->Parent())
    if (auto* group = at->Get<CanvasGroup>(); group && group->IsEnabled() && !group->interactable_) return false;
  return true;
}

void CanvasGroup::OnEnable() {
  // Switching the group changes what Visit gathers as well as what AllowsInteraction answers, so
  // both are reported.
  UserInterface::HierarchyChanged(Owner());
  UserInterface::InteractionChanged(Owner());
}
void CanvasGroup::OnDisable() {
  UserInterface::HierarchyChanged(Owner());
  UserInterface::InteractionChanged(Owner());
}

}  // namespace engine
