/*
 * Takes a picture of one canvas through a temporary orthographic camera that faces its rectangle.
 * The order matters: the texts ask for their glyphs, the atlas draws them, the texts are rebuilt,
 * and then the camera renders.
 */
#include "engine/ui/CanvasPicture.h"

#include "engine/core/Log.h"
#include "engine/core/World.h"
#include "engine/render/Camera.h"
#include "engine/render/Renderer.h"
#include "engine/ui/Canvas.h"
#include "engine/ui/GlyphAtlas.h"
#include "engine/ui/UserInterface.h"

namespace engine {

Image TakeCanvasPicture(Canvas& canvas, float pixelsPerUnit, float margin) {
  if (!Renderer::Get()) {
    Log::Error("[Interface] A picture of '{}' needs a renderer", canvas.Owner().Name());
    return {};
  }
  UserInterface& ui = UserInterface::Get();
  ui.Refresh();  // asks for the glyphs
  GlyphAtlas::Get().Finish();
  // Finish marked the waiting texts as changed, and this pass rebuilds them with their glyphs.
  ui.Refresh();

  constexpr float kAway = 0.5f;
  const SceneObject& object = canvas.Owner();
  const Rect rect = object.Get<RectTransform>()->LocalRect().Inset(-margin);
  const float metre = object.WorldScale().y;
  SceneObject* place = World::Get().Create("Canvas picture");
  place->SetPose(object.ToWorld(Vec3(rect.Centre(), 0)) - object.Forward() * kAway, object.Rotation());
  auto* camera = place->Add<Camera>();
  camera->SetEnabled(false);
  camera->SetOrthographic(true);
  // Half the height in world units: 680 units at a scale of 0.001 give 0.34.
  camera->SetHalfHeight(rect.Height() * 0.5f * metre);
  // The canvas lies 0.5 in front of the camera and the view ends at 0.75, so what stands further
  // behind is left out.
  camera->SetDistances(0.01f, kAway * 1.5f);
  camera->SetBackground(CameraBackground::Color);
  camera->SetBackgroundColor({0.36f, 0.39f, 0.42f, 1});
  const Image picture = camera->TakePicture(Int2(rect.Size() * pixelsPerUnit));
  World::Get().DestroyNow(place);
  return picture;
}

}  // namespace engine
