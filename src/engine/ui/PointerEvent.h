#pragma once

#include <string_view>

#include "engine/data/Record.h"
#include "engine/ui/PointerRay.h"

namespace engine {

// What a pointer ray does to an interface object. A default one, without a ray, is for calling handlers from code:
//   field->OnPointerClick({});
struct PointerEvent {
  static constexpr int kNoRay = -1;
  int ray = kNoRay;  // PointerRay::id
  // The canvas and the point on it. During a press, the pressed object's canvas, even if the ray is beside its edge.
  Ref<Canvas> canvas;
  Vec2 canvasPoint{0};
  Vec2 scroll{0};  // lines

  Vec3 Point() const;  // in the world; the origin without a canvas
  // In the units of an object on that canvas, also of a bent one.
  Vec2 PointIn(const SceneObject& object) const;
};

// Interfaces for components that handle pointer events. Every enabled component of the reached object that has one is
// called.
//
// Enter and exit reach an object and its ancestors, once for each ray; moving onto a child is no exit.
struct IPointerEnterHandler {
  virtual ~IPointerEnterHandler() = default;
  virtual void OnPointerEnter(const PointerEvent& event) = 0;
};
struct IPointerExitHandler {
  virtual ~IPointerExitHandler() = default;
  virtual void OnPointerExit(const PointerEvent& event) = 0;
};
// The others go to the nearest object upwards that handles them.
struct IPointerDownHandler {
  virtual ~IPointerDownHandler() = default;
  virtual void OnPointerDown(const PointerEvent& event) = 0;
};
struct IPointerUpHandler {  // always follows a press, wherever the ray is by then
  virtual ~IPointerUpHandler() = default;
  virtual void OnPointerUp(const PointerEvent& event) = 0;
};
struct IPointerClickHandler {  // pressed and released on it, without a drag of something else between
  virtual ~IPointerClickHandler() = default;
  virtual void OnPointerClick(const PointerEvent& event) = 0;
};
struct IDragHandler {
  virtual ~IDragHandler() = default;
  virtual void OnBeginDrag(const PointerEvent&) {}
  virtual void OnDrag(const PointerEvent&) {}
  virtual void OnEndDrag(const PointerEvent&) {}
  // Whether a drag begins only after the ray has moved a little, so that a press can still become a click.
  virtual bool HasDragThreshold() const { return true; }
};
struct IScrollHandler {
  virtual ~IScrollHandler() = default;
  virtual void OnScroll(const PointerEvent& event) = 0;
};
// Of the one object that UiInput has selected.
struct ISelectHandler {
  virtual ~ISelectHandler() = default;
  // False for what is pressed without taking the selection from a field, such as keys on a panel.
  virtual bool WantsSelection() const { return true; }
  virtual void OnSelect() = 0;
  virtual void OnDeselect() = 0;
};

enum class Key : uint8_t {
  None,
  Backspace,
  Delete,
  Enter,
  Escape,
  Tab,
  Left,
  Right,
  Up,
  Down,
  Home,
  End,
  PageUp,
  PageDown,
  A,
  C,
  V,
  X,
};
ENUM_NAMES(Key, Backspace, Delete, Enter, Escape, Tab, Left, Right, Up, Down, Home, End, PageUp, PageDown, A, C, V, X)
struct KeyPress {
  Key key = Key::None;
  bool shift = false;
  bool control = false;
};
// Keyboard events go to the selected object.
struct IKeyboardHandler {
  virtual ~IKeyboardHandler() = default;
  virtual void OnText(std::string_view text) = 0;  // UTF-8, as typed
  virtual void OnKey(const KeyPress& press) = 0;
};

}  // namespace engine
