#pragma once

#include "engine/data/Record.h"
#include "ui/lists/RowList.h"
#include "web/records/CADFile.h"

namespace engine {
class UiText;
}

namespace brindlow {

class ComponentInstance;
class ProgressPanelViewModel;
class SwapComponentModelEntry;

// The page that lists the selected component's alternatives and shows one of them in its place.
class SwapComponentContentPanel : public engine::Component {
  RECORD(SwapComponentContentPanel);

 public:
  void SetSelectedComponentInstance(ComponentInstance* component);  // none clears the page
  void ClearPanel() { SetSelectedComponentInstance(nullptr); }
  void FrameChosenAlternative();
  void SetBlockingProgressPanelState(bool isVisible);

  // Both go round: the original, the first alternative, ..., the last, the original.
  void SwapToNext() { Step(1); }
  void SwapToPrevious() { Step(-1); }
  void ResetSelectedComponentInstance();
  void SelectAllToggleStateChanged(bool isOn);
  void AlternativeModelSelected(int index);

 private:
  int ChosenIndex() const;  // -1: the original, or a model that is not listed
  void Step(int by);

  engine::Ref<engine::SceneObject> alternativeModelsContentArea_, swapButtons_;
  std::shared_ptr<engine::Template> entryTemplate_;
  engine::Ref<ProgressPanelViewModel> swapComponentProgressPanel_;
  engine::Ref<engine::UiText> noModelsMessageText_;

  engine::Ref<ComponentInstance> currentComponentInstance_;
  CADFiles alternativeCADFiles_;
  int currentAlternativeModelIndex_ = -1;  // the last one tried, so that stepping gets past one that can't be loaded
  RowList<SwapComponentModelEntry> alternativeModels_;
};

}  // namespace brindlow
