/*
 * Turns rays into hover, press, drag, click and scroll events, and keys into events of the
 * selected object. SetRay only stores a ray's state; Update casts each ray and then handles hover,
 * press or drag, and scrolling, in this order, so that all of them work with the frame's new hit.
 * What a press reached is remembered in its Pointer until EndPress. Handlers may add or remove
 * rays, which moves the elements of pointers_, so the steps are given an id and look the pointer
 * up anew.
 */
#include "engine/ui/UiInput.h"

#include "engine/ui/Canvas.h"
#include "engine/ui/DialogKeys.h"
#include "engine/ui/Selectable.h"
#include "engine/ui/UserInterface.h"

namespace engine {
namespace {

// A drag begins when the ray misses the pressed point by this fraction of the distance. The way along the canvas is no
// measure: on a canvas seen from the side, the slightest tremor covers a long way.
constexpr float kDragThreshold = 0.015f;

template <class Handler>
bool Handles(const SceneObject& object) {
  for (Component* component : object.Components())
    if (component->IsEnabled() && CastComponent<Handler>(component)) return true;
  return false;
}

// Climbs from the object itself through its ancestors to the first that has at least one of the
// handlers, so a press on a label finds the button around it.
template <class... Handlers>
SceneObject* Nearest(SceneObject* from) {
  for (; from; from = from->Parent())
    if ((Handles<Handlers>(*from) || ...)) return from;
  return nullptr;
}

// Handlers may destroy each other or the object.
template <class Handler, class Call>
void Send(SceneObject* object, Call&& call) {
  if (!object || !object->IsActiveInHierarchy()) return;
  // The components are gathered before the first call and tested again before their own: one
  // destroyed meanwhile is left out, one merely disabled meanwhile is still called.
  std::vector<Ref<Component>> called;
  for (Component* component : object->Components())
    if (component->IsEnabled() && CastComponent<Handler>(component)) called.push_back(component);
  for (const Ref<Component>& component : called)
    if (component) call(*CastComponent<Handler>(component));
}

// What is drawn later lies in front.
bool IsMetFirst(const Canvas& canvas, float distance, const PointerHit& other) {
  constexpr float kSamePlace = 0.02f;  // metres: the one that is seen counts there
  // Layers go before distance. Within a layer, canvases at 1.50 m and 1.51 m count as one place
  // and the drawing order decides; at 1.50 m and 1.60 m the nearer one wins.
  const bool isLayered = canvas.IsOnTop() != other.canvas->IsOnTop() || canvas.Order() != other.canvas->Order();
  if (isLayered || std::abs(distance - other.distance) < kSamePlace) return canvas.IsInFrontOf(*other.canvas);
  return distance < other.distance;
}

}  // namespace

UiInput& UiInput::Get() {
  return UserInterface::Get().Input();
}

UiInput::Pointer* UiInput::Find(int id) {
  for (Pointer& pointer : pointers_)
    if (pointer.ray.id == id) return &pointer;
  return nullptr;
}

void UiInput::SetRay(const PointerRay& ray) {
  assert(ray.id >= 0 && ray.id < 63);
  if (Pointer* pointer = Find(ray.id)) {
    // Only the ray is replaced; a press or hover in progress goes on.
    pointer->ray = ray;
  } else {
    pointers_.push_back({.ray = ray});
  }
}

void UiInput::RemoveRay(int id) {
  if (!Find(id)) return;
  // Both steps find the pointer by its id, so it is erased last.
  EndPress(id, false);
  Hover(id, nullptr);
  std::erase_if(pointers_, [id](const Pointer& pointer) { return pointer.ray.id == id; });
}

void UiInput::RemoveAllRays() {
  while (!pointers_.empty()) RemoveRay(pointers_.back().ray.id);
}

const PointerHit& UiInput::Hit(int ray) const {
  // Static, because a reference to it is returned.
  static const PointerHit none;
  for (const Pointer& pointer : pointers_)
    if (pointer.ray.id == ray) return pointer.hit;
  return none;
}

// Finding what a ray points at ----------------------------------------------------------------

PointerHit UiInput::Cast(const PointerRay& ray) const {
  PointerHit best;
  float obstacle = -1;  // not asked for yet
  for (const Ref<Canvas>& reference : UserInterface::Get().canvases_) {
    Canvas* canvas = reference;
    if (!canvas || !canvas->isShownAsRoot_) continue;
    float distance = 0;
    const std::optional<Vec2> point = canvas->Intersect(ray.ray, distance);
    if (!point || distance > ray.reach) continue;
    if (best && !IsMetFirst(*canvas, distance, best)) continue;
    SceneObject* object = canvas->ObjectAt(*point);
    // A canvas with nothing at this point lets the ray through to those behind it.
    if (!object) continue;
    // The scene is asked only when a canvas has something to hit, which spares the query for rays
    // that miss the interface.
    if (obstacle < 0) obstacle = obstacle_ ? obstacle_(ray) : std::numeric_limits<float>::infinity();
    if (distance > obstacle && !canvas->IsOnTop()) continue;
    best = {object, canvas, distance, ray.ray.At(distance), canvas->NormalAt(*point), *point};
  }
  return best;
}

Vec3 PointerEvent::Point() const {
  return canvas ? canvas->ToWorld(canvasPoint) : Vec3(0);
}

Vec2 PointerEvent::PointIn(const SceneObject& object) const {
  // Goes by way of the world, so the object may be turned or scaled against the canvas.
  return canvas ? Vec2(object.ToLocal(canvas->Owner().ToWorld(Vec3(canvasPoint, 0)))) : Vec2(0);
}

PointerEvent UiInput::MakeEvent(const Pointer& pointer) const {
  PointerEvent event{.ray = pointer.ray.id,
                     .canvas = pointer.hit.canvas,
                     .canvasPoint = pointer.hit.canvasPoint,
                     .scroll = pointer.ray.scroll};
  // During a press, events stay on the canvas where it began, even when the ray meets another one.
  // A ray that misses its surface gets the last point known there, so a drag doesn't jump.
  if (Canvas* canvas = pointer.wasPressed ? pointer.pressCanvas.Get() : nullptr) {
    float distance = 0;
    event.canvas = canvas;
    event.canvasPoint = canvas->Intersect(pointer.ray.ray, distance).value_or(pointer.lastPoint);
  }
  return event;
}

// Events ----------------------------------------------------------------------------------------

void UiInput::Update() {
  for (size_t i = 0; i < pointers_.size(); ++i) {  // handlers may remove rays
    const int id = pointers_[i].ray.id;
    if (Pointer* pointer = Find(id)) {
      pointer->hit = Cast(pointer->ray);
      Hover(id, pointer->hit.object);
    }
    if (Pointer* pointer = Find(id)) {
      // The press stays ignored until the ray is first seen released. Without this, a button still
      // held would look like a new press, as wasPressed is false.
      pointer->ignoresPress = pointer->ignoresPress && pointer->ray.pressed;
      if (pointer->ray.pressed && !pointer->wasPressed) {
        if (!pointer->ignoresPress) BeginPress(id);
      } else if (pointer->ray.pressed) {
        Drag(id);
      } else if (pointer->wasPressed) {
        // The ray may have moved in the frame of its release, so the drag is brought up to date
        // before it ends.
        Drag(id);
        EndPress(id, true);
      }
    }
    if (Pointer* pointer = Find(id); pointer && pointer->ray.scroll != Vec2(0)) {
      const PointerEvent event = MakeEvent(*pointer);
      // Used up here: the ray's state stays until it is set again, and one scroll would repeat in
      // each frame otherwise.
      pointer->ray.scroll = Vec2(0);
      Send<IScrollHandler>(Nearest<IScrollHandler>(pointer->hit.object),
                           [&](IScrollHandler& handler) { handler.OnScroll(event); });
    }
  }
}

void UiInput::Hover(int id, SceneObject* target) {
  Pointer* pointer = Find(id);
  if (!pointer) return;
  // A null first entry in a chain that isn't empty means that the hit object was destroyed. It
  // equals a null target, but its ancestors still need their exit events, hence the second
  // condition below.
  const SceneObject* before = pointer->hovered.empty() ? nullptr : pointer->hovered.front().Get();
  if (before == target && (before || pointer->hovered.empty())) return;

  std::vector<Ref<SceneObject>> now;
  for (SceneObject* at = target; at; at = at->Parent()) now.push_back(at);
  // The new chain is in place before the handlers run. Objects in both chains get no event: from
  // one child of a button to another, the button stays hovered.
  const std::vector<Ref<SceneObject>> left = std::exchange(pointer->hovered, now);
  const PointerEvent event = MakeEvent(*pointer);
  auto holds = [](const std::vector<Ref<SceneObject>>& chain, const SceneObject* object) {
    return std::any_of(chain.begin(), chain.end(), [object](const auto& at) { return at == object; });
  };
  for (const Ref<SceneObject>& object : left)
    if (object && !holds(now, object))
      Send<IPointerExitHandler>(object, [&](IPointerExitHandler& handler) { handler.OnPointerExit(event); });
  for (const Ref<SceneObject>& object : now)
    if (object && !holds(left, object))
      Send<IPointerEnterHandler>(object, [&](IPointerEnterHandler& handler) { handler.OnPointerEnter(event); });
}

void UiInput::BeginPress(int id) {
  Pointer* pointer = Find(id);
  SceneObject* target = pointer->hit.object;
  // Set even if nothing was hit, so a press that began beside the interface doesn't begin again on
  // an object the ray slides onto.
  pointer->wasPressed = true;
  pointer->isDragging = false;
  pointer->canClick = true;
  pointer->pressCanvas = pointer->hit.canvas;
  pointer->lastPoint = pointer->pressedAt = pointer->hit.canvasPoint;
  // These are found once, at the press; later steps use them wherever the ray points then.
  pointer->down = Nearest<IPointerDownHandler, IPointerUpHandler>(target);
  pointer->click = Nearest<IPointerClickHandler>(target);
  pointer->drag = Nearest<IDragHandler>(target);
  const PointerEvent event = MakeEvent(*pointer);

  SceneObject* selectable = Nearest<ISelectHandler>(target);
  bool takesOver = true;
  Send<ISelectHandler>(selectable, [&](ISelectHandler& handler) { takesOver = takesOver && handler.WantsSelection(); });
  // A press outside the selected object clears the selection, also where nothing can be selected.
  // One refusal by a handler of the pressed object is enough to leave the keys where they go now.
  if (takesOver && selectable != selected_) Select(nullptr);
  // OnDeselect may have removed the ray.
  pointer = Find(id);
  if (pointer)
    Send<IPointerDownHandler>(pointer->down, [&](IPointerDownHandler& handler) { handler.OnPointerDown(event); });
}

void UiInput::Drag(int id) {
  Pointer* pointer = Find(id);
  if (!pointer->drag || !pointer->drag->IsActiveInHierarchy()) return;
  const PointerEvent event = MakeEvent(*pointer);
  if (!event.canvas) return;
  pointer->lastPoint = event.canvasPoint;
  if (!pointer->isDragging) {
    bool waits = false;
    Send<IDragHandler>(pointer->drag, [&](IDragHandler& handler) { waits = waits || handler.HasDragThreshold(); });
    // Where it was pressed is on the canvas, which may move meanwhile.
    const Vec3 from = event.canvas->ToWorld(pointer->pressedAt);
    const Vec3 toPressed = from - pointer->ray.ray.origin;
    // The cross product gives the distance from the pressed point to the ray's line, for a
    // direction of length 1. With the point 2 m away, a drag begins at 2 * 0.015 = 0.03 m.
    // Handlers without a threshold begin at the first movement.
    const float missedBy = glm::length(glm::cross(pointer->ray.ray.direction, toPressed));
    if (waits ? missedBy < glm::length(toPressed) * kDragThreshold : event.Point() == from) return;
    pointer->isDragging = true;
    if (pointer->down != pointer->drag) {  // what was pressed lies in something that is now dragged
      pointer->canClick = false;
      // Taken out of the pointer first, so that EndPress doesn't send the release a second time.
      const Ref<SceneObject> released = std::exchange(pointer->down, nullptr);
      Send<IPointerUpHandler>(released, [&](IPointerUpHandler& handler) { handler.OnPointerUp(event); });
    }
    if (pointer = Find(id); !pointer) return;
    Send<IDragHandler>(pointer->drag, [&](IDragHandler& handler) { handler.OnBeginDrag(event); });
  }
  // The frame that begins a drag gets its OnDrag too, unless a handler has ended the press or
  // removed the ray.
  if (pointer = Find(id); pointer && pointer->isDragging)
    Send<IDragHandler>(pointer->drag, [&](IDragHandler& handler) { handler.OnDrag(event); });
}

void UiInput::EndPress(int id, bool mayClick) {
  Pointer* pointer = Find(id);
  if (!pointer || !pointer->wasPressed) return;
  // Made while wasPressed is still set, so the event belongs to the canvas of the press.
  const PointerEvent event = MakeEvent(*pointer);
  // The handlers below work from this copy. The pointer itself is cleared before them, so one that
  // calls RemoveRay or IgnorePress finds no press left to end.
  const Pointer press = *pointer;
  pointer->wasPressed = pointer->isDragging = false;
  pointer->down = pointer->click = pointer->drag = nullptr;

  Send<IPointerUpHandler>(press.down, [&](IPointerUpHandler& handler) { handler.OnPointerUp(event); });
  // A click needs the ray to be over the pressed object still, or over something whose nearest
  // click handler it is.
  if (mayClick && press.canClick && press.click && Nearest<IPointerClickHandler>(press.hit.object) == press.click)
    Send<IPointerClickHandler>(press.click, [&](IPointerClickHandler& handler) { handler.OnPointerClick(event); });
  if (press.isDragging) Send<IDragHandler>(press.drag, [&](IDragHandler& handler) { handler.OnEndDrag(event); });
}

// Takes away only the click; release and drag events of the press still come.
void UiInput::CancelClick(const SceneObject& object) {
  for (Pointer& pointer : pointers_)
    if (pointer.click && pointer.click->IsSelfOrBelow(&object)) pointer.canClick = false;
}

bool UiInput::IsPressed(const SceneObject& object) const {
  return std::ranges::any_of(pointers_, [&](const Pointer& pointer) {
    // The release clears `click` but not `canClick`, so both are needed here.
    return pointer.canClick && pointer.click && pointer.click->IsSelfOrBelow(&object);
  });
}

void UiInput::IgnorePress(int ray) {
  // What is already held is released without a click before the rest of the press is ignored.
  EndPress(ray, false);
  if (Pointer* pointer = Find(ray)) pointer->ignoresPress = true;
}

bool UiInput::CanPress(int ray) const {
  return Nearest<IPointerDownHandler, IPointerClickHandler>(Hit(ray).object) != nullptr;
}

// Selection and keys ------------------------------------------------------------------------------

void UiInput::Select(SceneObject* object) {
  if (object == selected_) return;
  // Changed before the calls, so OnDeselect already sees the new selection. If it selects
  // something else, this object gets no OnSelect.
  const Ref<SceneObject> before = std::exchange(selected_, object);
  Send<ISelectHandler>(before, [](ISelectHandler& handler) { handler.OnDeselect(); });
  if (object && selected_ == object) Send<ISelectHandler>(object, [](ISelectHandler& handler) { handler.OnSelect(); });
}

void UiInput::Type(std::string_view text) {
  Send<IKeyboardHandler>(selected_, [text](IKeyboardHandler& handler) { handler.OnText(text); });
}

void UiInput::SelectNextField(int step) {
  const Canvas* canvas = selected_ ? Canvas::RootOf(*selected_) : nullptr;
  if (!canvas) return;
  std::vector<SceneObject*> fields;
  canvas->Owner().EachBelow<IKeyboardHandler>(Reach::ActiveOnly, [&](IKeyboardHandler* handler) {
    auto* control = dynamic_cast<Selectable*>(handler);
    // The selected field counts even when it can't be used just now, as the step starts from its
    // place.
    if (control && (control->IsInteractable() || &control->Owner() == selected_)) fields.push_back(&control->Owner());
    return false;
  });
  const auto now = std::find(fields.begin(), fields.end(), selected_.Get());
  if (now == fields.end()) return;
  const auto count = static_cast<int>(fields.size());
  // Adding the count keeps the sum from going below zero: of 3 fields, one back from the first is
  // (0 - 1 + 3) % 3 = 2, the last.
  Select(fields[(static_cast<int>(now - fields.begin()) + step + count) % count]);
}

void UiInput::Press(const KeyPress& press) {
  // While a field takes text, keys pass the dialog by; otherwise the topmost dialog gets them all,
  // Tab included.
  if (DialogKeys* dialog = WantsText() ? nullptr : DialogKeys::Topmost()) return dialog->Press(press.key);
  if (press.key == Key::Tab) return SelectNextField(press.shift ? -1 : 1);
  Send<IKeyboardHandler>(selected_, [&press](IKeyboardHandler& handler) { handler.OnKey(press); });
}

bool UiInput::WantsText() const {
  return selected_ && selected_->IsActiveInHierarchy() && Handles<IKeyboardHandler>(*selected_);
}

void UiInput::SetClipboardText(std::string_view text) {
  // Kept here as well, so copying and pasting works within the program when it has no system
  // clipboard.
  copied_ = text;
  if (clipboard_.write) clipboard_.write(text);
}

}  // namespace engine
