#include "pathanalysis/setup/SetUpMode.h"

#include "layout/editing/LayoutBehaviour.h"
#include "layout/editing/menu/InteractionMenuLayoutManager.h"
#include "layoutmodel/undo/UndoManager.h"
#include "pathanalysis/PathAnalysisManager.h"
#include "scenes/minimap/MinimapManager.h"
#include "ui/menu/InteractionMenuManager.h"
#include "ui/menu/InteractionMenuToggle.h"

namespace brindlow::SetUpMode {

namespace {

const std::string& ToolGroupKey() {
  return InteractionMenuLayoutManager::Instance->LayoutActiveActionToggleGroupKey();
}

}  // namespace

void Begin() {
  LayoutBehaviour::Instance->TableView(false);
  InteractionMenuManager& menu = *InteractionMenuManager::Instance;
  menu.TurnOffAllInInteractionToggleGroup(ToolGroupKey());
  menu.SetInteractionMenuModeOverride(InteractionMenuOverrideState::LayoutComponentManipulationAnalysis);
  PathAnalysisManager::SetUndoManagerAvailable(false);
  UndoManager::Instance().SetIsIgnoringMoveActions(true);
}

void End() {
  if (InteractionMenuManager::Instance)
    InteractionMenuManager::Instance->SetInteractionMenuModeOverride(InteractionMenuOverrideState::None);
  const PathAnalysisManager* paths = PathAnalysisManager::Instance;
  if (!paths || !paths->RecordingIsMonitoring())
    PathAnalysisManager::SetUndoManagerAvailable(true);  // or when the recording ends
  UndoManager::Instance().SetIsIgnoringMoveActions(false);
  if (MinimapManager::Instance) MinimapManager::Instance->UpdateMapRenderAfterFrames(1);
}

void JoinToolToggles(InteractionMenuToggle& toggle) {
  InteractionMenuManager::Instance->AddToInteractionToggleGroup(ToolGroupKey(), &toggle);
}

void LeaveToolToggles(InteractionMenuToggle* toggle) {
  InteractionMenuManager* menu = InteractionMenuManager::Instance;
  const std::string key = toggle ? toggle->GroupKey() : "";
  if (menu && menu->HasInteractionToggleGroup(key)) menu->RemoveFromInteractionToggleGroup(key, toggle);
}

}  // namespace brindlow::SetUpMode
