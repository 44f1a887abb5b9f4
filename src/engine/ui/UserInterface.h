#pragma once

#include <functional>
#include <memory>
#include <vector>

#include "engine/core/Component.h"
#include "engine/core/Ref.h"

namespace engine {

class Canvas;
class RectTransform;
class SceneObject;
class Theme;
class UiGraphic;
class UiInput;

// The user interface of the running world, made when first needed and destroyed with the world. Each frame it sends
// pointer events, fades colours, lays out what changed and redraws it.
class UserInterface : public Component {
 public:
  static UserInterface& Get();
  static UserInterface* Existing();  // none when the world has no interface yet

  UiInput& Input() { return *input_; }

  // Lays out, and redraws, everything that changed, at once. Done each frame.
  void Refresh();

  // `step` is called each frame with 0..1 until `seconds` of real time are over, and once with 1; not
  // at all when the owner is gone. A new one with the same owner and slot replaces the old one.
  void Animate(Object* owner, int slot, float seconds, std::function<void(float)> step);
  void StopAnimation(const Object* owner, int slot);

  // What the interface's own components report; harmless for objects outside of canvases.
  static void Follow(SceneObject& object);                     // hears of its moves from now on
  static void ShapesChanged(SceneObject& object);              // it, or something below it, has moved
  static void RectChanged(RectTransform& rect, bool isWidth);  // its size is another one
  static void HierarchyChanged(SceneObject& object);  // shown, hidden, moved among its siblings or to another parent

  static void LayoutChanged(SceneObject& object);       // it needs another size, or its children do
  static void InteractionChanged(SceneObject& object);  // a group above lets controls act, or no more

  // While one lives, what layouts change asks for no further layout.
  struct LayoutPass {
    LayoutPass();
    ~LayoutPass();
  };

  UserInterface();
  ~UserInterface() override;

 private:
  friend class Canvas;
  friend class Layout;
  friend class UiInput;
  struct Animation {
    Ref<Object> owner;
    int slot;
    double start;
    float seconds;
    std::function<void(float)> step;
  };
  void RunAnimations();
  void FinishLayout();
  void LayOut();
  static void ForgetHeights(SceneObject& object);

  std::unique_ptr<UiInput> input_;
  std::vector<Animation> animations_;
  std::vector<Ref<Canvas>> canvases_;      // that are on
  std::vector<Ref<SceneObject>> layouts_;  // to be laid out before the frame is drawn
};

}  // namespace engine
