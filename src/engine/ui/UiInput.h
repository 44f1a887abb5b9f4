#pragma once

#include <functional>
#include <string>
#include <string_view>
#include <vector>

#include "engine/core/Object.h"
#include "engine/ui/PointerEvent.h"

namespace engine {

// Turns pointer rays and keys into events of interface objects. Each ray is processed by itself, in each frame's device
// phase. Main thread.
class UiInput : public Object {
 public:
  static UiInput& Get();  // the user interface's

  // The ray's state from now on. One that isn't set again stays as it is.
  void SetRay(const PointerRay& ray);
  // Removes a pointer: what it held is released without a click, and what it hovered gets its exit events.
  void RemoveRay(int id);
  void RemoveAllRays();

  // What the ray met when it was last looked at; an empty hit when nothing, or an unknown ray.
  const PointerHit& Hit(int ray) const;
  // What any ray meets now, without being a pointer.
  PointerHit Cast(const PointerRay& ray) const;

  // Gives the distance of the nearest thing of the scene that stops the ray, or infinity: the
  // interface behind it is not reached, except canvases drawn on top.
  using Obstacle = std::function<float(const PointerRay& ray)>;
  void SetObstacle(Obstacle obstacle) { obstacle_ = std::move(obstacle); }

  // The object stands for something else now, as a list's row that shows another entry: a press that began on it, or
  // below it, becomes no click any more.
  void CancelClick(const SceneObject& object);
  bool IsPressed(const SceneObject& object) const;  // or something below it, by a press that can still become a click
  // Something other than the interface has taken this ray's press, which from now until its release presses nothing.
  void IgnorePress(int ray);
  // Whether a press of the ray would reach something on a canvas that handles it, more than a list to be scrolled.
  bool CanPress(int ray) const;

  // The one selected object: keys go there. None clears it.
  SceneObject* Selected() const { return selected_; }
  void Select(SceneObject* object);
  void Type(std::string_view text);
  // Tab goes to the next field of the canvas, with shift to the one before.
  void Press(const KeyPress& press);
  // Whether typed text would reach a field, so that keys should not steer the program.
  bool WantsText() const;

  // The system's clipboard, when the program has one.
  struct Clipboard {
    std::function<std::string()> read;
    std::function<void(std::string_view)> write;
  };
  void SetClipboard(Clipboard clipboard) { clipboard_ = std::move(clipboard); }
  std::string ClipboardText() const { return clipboard_.read ? clipboard_.read() : copied_; }
  void SetClipboardText(std::string_view text);

  // Looks at every ray now: once a frame, by the user interface.
  void Update();

 private:
  struct Pointer {
    PointerRay ray;
    PointerHit hit;
    std::vector<Ref<SceneObject>> hovered;  // the hit object and its ancestors, from the hit upwards
    bool wasPressed = false;
    bool isDragging = false;
    bool canClick = false;
    bool ignoresPress = false;
    Ref<SceneObject> down, click, drag;  // what the press reached
    Ref<Canvas> pressCanvas;
    Vec2 pressedAt{0};  // on the pressed canvas
    Vec2 lastPoint{0};  // on the pressed canvas, for when the ray misses its surface
  };

  Pointer* Find(int id);
  PointerEvent MakeEvent(const Pointer& pointer) const;
  void SelectNextField(int step);
  void Hover(int id, SceneObject* target);
  void BeginPress(int id);
  void Drag(int id);
  void EndPress(int id, bool mayClick);

  std::vector<Pointer> pointers_;
  Obstacle obstacle_;
  Ref<SceneObject> selected_;
  Clipboard clipboard_;
  std::string copied_;
};

}  // namespace engine
