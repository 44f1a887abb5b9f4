/*
 * Turns trigger and grip events into sketched walls and keeps the list of them. IsInDrawingMode()
 * connects the hand's events; a trigger press makes a wall from the template and gives it its
 * start, and the release lets that wall finish. The walls read the drawing flag, the current wall,
 * the mode and the visibility state back from here, so these are set before the walls are called.
 * In the tabletop view existing walls are switched off, not removed.
 */
#include "layout/editing/walls/DynamicWallManager.h"

#include "engine/app/DesktopView.h"
#include "engine/core/World.h"
#include "engine/data/Fields.h"
#include "engine/render/Material.h"
#include "engine/scene/Template.h"
#include "engine/ui/Sprite.h"
#include "input/gestures/GestureHandler.h"
#include "input/gestures/GestureManager.h"
#include "input/pointer/GazeRayHandler.h"
#include "layout/editing/LayoutBehaviour.h"
#include "layout/editing/walls/DynamicWallBehaviour.h"
#include "layoutmodel/components/BaseComponentManager.h"
#include "layoutmodel/undo/UndoManager.h"
#include "shell/ExperienceState.h"
#include "ui/menu/InteractionMenuToggle.h"

namespace brindlow {

using engine::Material;
using engine::Vec3;

COMPONENT(DynamicWallManager, FIELD(wallTemplate_).Required(), FIELD(drawingToggle_).Required(),
          FIELD(visibilityButton_).Required(), FIELD(fullWallSprite_), FIELD(ghostWallSprite_), FIELD(lineWallSprite_),
          FIELD(wallOpaqueMaterial_).Required(), FIELD(wallTransparentMaterial_).Required(),
          FIELD(dynamicWallPlacementLayerMask_), METHOD(IsInDrawingMode), METHOD(ChangeWallVisibility))

void DynamicWallManager::OnStart() {
  LayoutBehaviour::Instance->OnTabletopModeChanged.Add(this, &DynamicWallManager::OnTableTopChanged);
}

// Drawn there, a wall would get its full size.
void DynamicWallManager::OnTableTopChanged(bool isTableTop) {
  if (drawingToggle_->IsOn()) drawingToggle_->SetToggleState(false, false);
  drawingToggle_->SetInteractable(!isTableTop);
  visibilityButton_->SetInteractable(!isTableTop);
  for (DynamicWallBehaviour* wall : walls_)
    if (wall) wall->Owner().SetActive(!isTableTop);
}

void DynamicWallManager::IsInDrawingMode(bool isOn) {
  // A repeated call with the same value stops here, else the handlers would be added twice.
  // DrawsWalls() already gives the new value when the walls ask for it in the loop at the end.
  if (std::exchange(actionsSubscribed_, isOn) == isOn) return;
  GestureHandler& hand = *GestureManager::Instance->PrimaryControllerGestureHandler();
  if (isOn) {
    hand.TriggerPressed.Add(this, &DynamicWallManager::StartDrawing);
    hand.TriggerReleased.Add(this, &DynamicWallManager::StopDrawing);
    hand.GripPressed.Add(this, &DynamicWallManager::DestroyWall);
  } else {
    hand.TriggerPressed.Remove(this, &DynamicWallManager::StartDrawing);
    hand.TriggerReleased.Remove(this, &DynamicWallManager::StopDrawing);
    hand.GripPressed.Remove(this, &DynamicWallManager::DestroyWall);
    StopDrawing();  // the release of the trigger would be missed
  }
  UndoManager::Instance().SetState(!isOn, false);  // walls can't be undone: it would take back an earlier move
  for (DynamicWallBehaviour* wall : walls_)
    if (wall) wall->VisibilityStateChanged();
}

void DynamicWallManager::StartDrawing() {
  const GazeRayHandler& ray = *GazeManager::Instance->PointerRay();
  if (ExperienceState::Instance().IsTableTop()) return;  // the menu's row may have given the toggle back
  if (!ray.IsHit() || ray.IsOnUI() || !dynamicWallPlacementLayerMask_.Has(ray.HitLayer())) return;
  // A press while a wall is still being drawn ends that wall instead of starting a second one.
  if (isDrawing_) return StopDrawing();

  const Vec3 hit = ray.Hit().point;
  const float floor = BaseComponentManager::Instance->FloorLevel();
  // With the floor at 0 and a hit on a surface at 0.15, the wall starts at height 0 and its line
  // lies at 0.15.
  DynamicWallBehaviour::Start start{
      .origin = {hit.x, floor, hit.z}, .height = wallHeight_, .floorLevel = hit.y - floor};
  // A press on another wall continues it: the new one starts at its nearer end and takes over its
  // height and floor level.
  if (const DynamicWallBehaviour* neighbour = DynamicWallBehaviour::UnderPointer())
    start = {neighbour->ClosestWallEnd(start.origin), neighbour->WallHeight(), neighbour->FloorLevel()};

  // The flag and the current wall must be set before the wall's StartDrawing(), because its
  // routine runs only while both match.
  isDrawing_ = true;
  currentWall_ = wallTemplate_->Make(&Owner())->Get<DynamicWallBehaviour>();
  walls_.push_back(currentWall_);
  // Each wall colours its own copies, so an intersection doesn't recolour the others.
  currentWall_->SetMaterials(Material::Copy(*wallOpaqueMaterial_), Material::Copy(*wallTransparentMaterial_));
  currentWall_->StartDrawing(start);
  engine::DesktopView::TraceUntilRelease();
}

void DynamicWallManager::StopDrawing() {
  // The flag is cleared first, so a second call does nothing. The wall may be gone by now, hence
  // the test.
  if (std::exchange(isDrawing_, false) && currentWall_) currentWall_->FinishDrawing();
}

void DynamicWallManager::DestroyWall() {
  if (DynamicWallBehaviour* wall = DynamicWallBehaviour::UnderPointer()) WallSelfDestruct(*wall);
}

void DynamicWallManager::WallSelfDestruct(DynamicWallBehaviour& wall) {
  // Taken off the list first, so that loops over walls_ no longer meet it.
  std::erase(walls_, &wall);
  Owner().World().Destroy(&wall.Owner());
}

void DynamicWallManager::ChangeWallVisibility() {
  const auto show = [this](WallVisibilityState state, const std::shared_ptr<engine::Sprite>& icon, const char* label) {
    // Set before the loop below, in which each wall reads CurrentState().
    currentState_ = state;
    visibilityButton_->SetIconSprite(icon);
    visibilityButton_->SetTextElements(label, {}, label);
  };
  if (currentState_ == WallVisibilityState::Full)
    show(WallVisibilityState::Ghost, ghostWallSprite_, "Ghost Wall");
  else if (currentState_ == WallVisibilityState::Ghost)
    show(WallVisibilityState::Line, lineWallSprite_, "Line");
  else
    show(WallVisibilityState::Full, fullWallSprite_, "Full Wall");
  for (DynamicWallBehaviour* wall : walls_) wall->VisibilityStateChanged();
}

}  // namespace brindlow
