/*
 * Moves a cursor to the end of a ray and shows one of its three objects for what the ray meets.
 * OnWake finds the ray and registers with its interactor. From then on, changes of the pointer's
 * status add the cursor to the application's list or take it out, while each update follows the
 * ray and switches objects when the focus changes.
 */
#include "ui/space/WorldCursor.h"

#include "engine/data/Fields.h"
#include "input/locomotion/NavigationBehaviour.h"
#include "input/pointer/GazeManager.h"
#include "input/pointer/GazeRayHandler.h"
#include "input/pointer/KelvaneXRRayInteractor.h"
#include "input/pointer/SmoothPointerHandler.h"
#include "shell/ApplicationManager.h"

using namespace engine;

namespace brindlow {

COMPONENT(WorldCursor, FIELD(hologramCursor_).Required(), FIELD(uiCursor_).Required(), FIELD(viewCursor_).Required(),
          FIELD(rayHandler_), FIELD(isOfMenuRay_))

void WorldCursor::OnWake() {
  hologramCursor_->SetActive(false);
  viewCursor_->SetActive(false);
  if (const GazeManager* rays = GazeManager::Instance; rays && !rayHandler_)
    rayHandler_ = isOfMenuRay_ ? rays->MenuRay() : rays->PointerRay();
  // Without a ray nothing is registered, and OnUpdate does nothing either.
  if (!rayHandler_) return;
  rayHandler_->RayInteractor()->SetWorldCursor(this);
  if (SmoothPointerHandler* pointer = rayHandler_->RayInteractor()->GetSmoothPointerHandler())
    pointer->OnPointerActiveStatusChanged.Add(this, &WorldCursor::PointerActiveChanged);
}

void WorldCursor::OnStart() {
  Initialise();
}

void WorldCursor::Initialise() {
  // The focus and the visible object must be reset together, since OnUpdate leaves the objects
  // alone while the focus stays the same.
  currentFocus_ = ViewFocus::None;
  ShowOnly(viewCursor_);
}

// Null hides all three.
void WorldCursor::ShowOnly(SceneObject* cursor) {
  for (SceneObject* each : {hologramCursor_.Get(), uiCursor_.Get(), viewCursor_.Get()})
    if (each != cursor) each->SetActive(false);
  if (cursor) cursor->SetActive(true);
}

void WorldCursor::PointerActiveChanged(bool isActive) {
  ApplicationManager& hub = ApplicationManager::Instance();
  std::vector<Ref<SceneObject>> cursors = hub.WorldCursors();
  // Taking this cursor out first, along with empty references, keeps it from being listed twice
  // when it is added below.
  std::erase_if(cursors, [this](const Ref<SceneObject>& cursor) { return !cursor || cursor == &Owner(); });
  ShowOnly(nullptr);
  if (isActive) {
    cursors.emplace_back(&Owner());
    Initialise();
  }
  hub.SetWorldCursors(std::move(cursors));
}

void WorldCursor::OnUpdate() {
  if (!rayHandler_) return;
  const GazeRayHandler& ray = *rayHandler_;
  Owner().SetPosition(ray.Position());
  Owner().SetUp(ray.Normal());
  ViewFocus wanted = ViewFocus::None;
  const NavigationBehaviour* navigation = NavigationBehaviour::Instance;
  // Only the pointer ray gives way to teleporting; the menu ray's cursor carries on.
  if (!isOfMenuRay_ && navigation && navigation->IsPerformingTeleportSelection())
    wanted = ViewFocus::None;  // the teleport arc has taken the ray's place
  else if (ray.IsOnUI())
    wanted = ViewFocus::UI;
  else if (ray.IsHit() && ray.CurrentFocusedSourceType() == GazeManager::FocusedObjectSource::LaserSourced)
    wanted = ViewFocus::Hologram;
  if (wanted == currentFocus_) return;
  currentFocus_ = wanted;
  ShowOnly(wanted == ViewFocus::UI ? uiCursor_ : wanted == ViewFocus::Hologram ? hologramCursor_ : viewCursor_);
}

}  // namespace brindlow
