// The actions within each channel: the `actionId` of the relay's calls. The manipulation channel sends only 0, as the
// kind of payload tells its actions apart. The animation channel sends its playback command, and the waypoints channel
// the number of segments, in place of an id.
#pragma once

#include "protocol/UndoActionType.h"

namespace brindlow {

enum class LayoutAction {
  ToggleTableView = 0,
  AddComponent = 1,
  RemoveComponent = 2,
  TransformComponent = 3,
  AddSceneryComponent = 4,
  LockComponent = 5,
  UnlockComponent = 6,
  AddSubComponent = 7,
  TransformComponentContainer = 8,  // only as a record of the state
  AutoDimension = 9,
  MissingComponentBounds = 10,
  UngroupComponent = 11,
  UngroupComponentUndo = 12,
  AddPoseableComponent = 13,
  ChangePoseablePose = 14,
  ChecklistLoad = 15,
  ChecklistStepChange = 16,
  ChecklistStepModify = 17,
  GroupingComponent = 18,
  SealerGunLine = 19,
  EraseSealerLines = 20,
  LayoutSaveInfo = 21,
  EraseSealerLine = 22,
  AddPointCloud = 23,
  RemovePointCloud = 24,
  SetCintooProject = 25,
  AddSliceComponent = 26,
};

enum class SnapshotAction { ToggleAnnotations = 0, ToggleShowAll = 1, ToggleHideAll = 2, ShowStage = 3 };

enum class MeasurementAction { PointToPoint = 1, Offset = 2, PointToFloor = 3, Position = 4 };

enum class HideShowAction { SetInstanceVisibility = 0, ShowAllInstances = 1 };

enum class SwapMaterialAction {
  ResetMaterials = 1,
  ResetMaterial = 2,
  ChangeMaterial = 3,
  ChangeConfiguration = 4,
  RemoveMaterialChanges = 5,
};

enum class SwapComponentAction {
  LoadAlternativeModel = 0,
  ResetModel = 1,
  RemoveModel = 2,
  NewConfigurationString = 3
};

enum class ProductStructureAction { SetOutlineState = 1, SetOutlineColour = 2, RemoveOutlineChanges = 3 };

}  // namespace brindlow
