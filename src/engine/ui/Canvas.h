#pragma once

#include <memory>
#include <optional>
#include <span>
#include <vector>

#include "engine/ui/RectTransform.h"

namespace engine {

class ClipArea;
class Texture;
class UiDrawList;
class UiGraphic;
class UiPainter;
struct PointerHit;

// The surface that the interface objects below it are drawn on. 1,000 units are a metre: a canvas
// whose object has scale 1 gets scale 0.001 when it wakes.
//
// A canvas below another one is drawn with it and only changes the order there: after everything
// with a lower order, and outside of clip areas.
class Canvas : public Component, public Authored {
  RECORD(Canvas);

 public:
  static constexpr int kOrder = -900;
  using Requires = Companions<RectTransform>;

  int Order() const { return order_; }
  void SetOrder(int order);
  bool IsOnTop() const { return onTop_; }  // drawn over the scene, even where something stands in front
  void SetOnTop(bool onTop);
  // Bends it about an upright axis at this distance in front, in units; 0 is flat.
  float BendRadius() const { return bendRadius_; }
  void SetBendRadius(float units);
  bool IsRoot() const;
  void BringToFront();  // of those at the same place; showing it does that, too
  // Whether it is drawn over the other one where both are at the same place. Both must be shown.
  bool IsInFrontOf(const Canvas& other) const;

  // The nearest canvas of an object without a canvas above it; none outside of canvases.
  static Canvas* RootOf(const SceneObject& object);

  // From the world to the canvas's surface and back: x, y on it, z behind it.
  std::optional<Vec2> Intersect(const Ray& ray, float& distance) const;  // none when the ray misses the surface
  Vec3 ToWorld(Vec2 point) const;
  Vec3 NormalAt(Vec2 point) const;  // towards the reader

  // The topmost object under the point that takes pointers, as last drawn.
  SceneObject* ObjectAt(Vec2 point) const;

  void FieldsWereSet() override { FitScale(); }

  // Brings what is drawn up to date: each frame, by the user interface.
  void Refresh();

  Canvas();
  ~Canvas() override;

 protected:
  void OnWake() override;
  void OnEnable() override;
  void OnDisable() override;

 private:
  friend class UiInput;
  friend class UserInterface;
  struct Item {  // a graphic and its part of the drawing
    Ref<UiGraphic> graphic;
    Rect bounds;  // on the canvas, as when it was drawn
    uint32_t firstVertex, vertexCount, firstIndex, indexCount;
    int area;
    bool takesPointer;
  };
  struct Area {  // a rectangle that clips what is below it and lets it scroll
    int parent = 0;
    Ref<SceneObject> content;
    Vec2 drawnAt{0};  // the content's position when it was drawn
    Rect clip;
    float radius = 0;
    bool clips = true;
    Mat4 toCanvas{1};
    Vec2 offset{0};
    Rect shown;
  };
  struct Branch {  // a canvas below this one, drawn later
    SceneObject* object;
    Mat4 toCanvas;
    float alpha;
    bool takesPointer;
    int area;
    int order;
  };

  friend class CanvasGroup;
  friend class UiGraphic;
  void FitScale();
  void MarkAll();
  void MarkGraphic(UiGraphic& graphic);
  void MarkMoved(SceneObject& object);
  void MarkFaded(SceneObject& object);
  void Redraw();
  bool RedrawChanged();
  void Visit(SceneObject& object, const Mat4& toCanvas, float alpha, bool takesPointer, int area, bool isBranch);
  void DrawItem(UiGraphic& graphic, const Rect& rect, const Mat4& toCanvas, float alpha, bool takesPointer, int area);
  Mat4 DrawnPlace(const SceneObject& object, int area, float& alpha) const;
  void UpdateAreas();
  void SendCommands();

  int order_ = 0;
  bool onTop_ = false;
  float bendRadius_ = 0;

  std::unique_ptr<UiDrawList> list_;
  std::unique_ptr<UiPainter> painter_;
  std::vector<Item> items_;
  std::vector<Area> areas_;
  std::vector<Branch> branches_;
  std::vector<Ref<UiGraphic>> changed_;
  std::vector<std::pair<uint32_t, uint32_t>> changedParts_;
  bool isShownAsRoot_ = false;
  bool redrawAll_ = true;
  bool areasMoved_ = false;
  bool fadeChanged_ = false;
  Mat4 world_{0};
  int layer_ = -1;
};

// Clips what is below it to its rectangle, and lets its first child scroll without new shapes.
class ClipArea : public Component {
  RECORD(ClipArea);

 public:
  using Requires = Companions<RectTransform>;
  float Radius() const { return radius_; }
  void SetRadius(float units);

 protected:
  void OnEnable() override;
  void OnDisable() override;

 private:
  float radius_ = 0;
};

// Fades and switches everything below it; groups inside groups multiply.
class CanvasGroup : public Component {
  RECORD(CanvasGroup);

 public:
  float Alpha() const { return alpha_; }
  void SetAlpha(float alpha);
  bool IsInteractable() const { return interactable_; }  // controls below act and look disabled otherwise
  void SetInteractable(bool interactable);
  bool TakesPointer() const { return takesPointer_; }  // rays pass through otherwise
  void SetTakesPointer(bool takes);

  // Whether every group from the object upwards lets controls act.
  static bool AllowsInteraction(const SceneObject& object);

 protected:
  void OnEnable() override;
  void OnDisable() override;

 private:
  float alpha_ = 1;
  bool interactable_ = true;
  bool takesPointer_ = true;
};

}  // namespace engine
