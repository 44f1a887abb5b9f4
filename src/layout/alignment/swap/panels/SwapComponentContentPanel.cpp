/*
 * Lists the alternatives of one component and turns a press on a row, or a step forward or back,
 * into a swap through SwapComponentManager. The manager knows which alternative is chosen, and the
 * page asks it again whenever it frames a row. Setting the component comes before the rest, since
 * it replaces the list that the indexes and rows refer to.
 */
#include "layout/alignment/swap/panels/SwapComponentContentPanel.h"

#include "engine/core/Log.h"
#include "engine/data/Fields.h"
#include "engine/ui/UiText.h"
#include "layout/alignment/swap/panels/SwapComponentModelEntry.h"
#include "layout/alignment/swap/SwapComponentManager.h"
#include "layoutmodel/components/ComponentInstance.h"
#include "ui/messages/ProgressPanelViewModel.h"

namespace brindlow {

COMPONENT(SwapComponentContentPanel, FIELD(alternativeModelsContentArea_).Required(), FIELD(entryTemplate_).Required(),
          FIELD(swapButtons_).Required(), FIELD(swapComponentProgressPanel_).Required(),
          FIELD(noModelsMessageText_).Required(), METHOD(SwapToNext), METHOD(SwapToPrevious),
          METHOD(ResetSelectedComponentInstance), METHOD(SelectAllToggleStateChanged))

void SwapComponentContentPanel::SetSelectedComponentInstance(ComponentInstance* component) {
  currentComponentInstance_ = component;
  // Without a component the list becomes empty, and the steps below then remove the rows and hide
  // the swap buttons.
  alternativeCADFiles_ = component ? component->CADFile()->AlternativeCADFiles : CADFiles();
  const auto fill = [this](SwapComponentModelEntry& entry, size_t i) {
    // The callback holds an index, not a model. It stays right because the rows are filled again
    // whenever alternativeCADFiles_ is replaced.
    entry.SetAlternativeModelProperties(alternativeCADFiles_[i],
                                        [this, i] { AlternativeModelSelected(static_cast<int>(i)); });
  };
  alternativeModels_.Show(*entryTemplate_, *alternativeModelsContentArea_, alternativeCADFiles_.size(), fill);
  // Stepping starts from what the manager has chosen for this component, not from where the
  // previous component's stepping ended.
  currentAlternativeModelIndex_ = ChosenIndex();
  FrameChosenAlternative();

  // A configuration may have swapped a component that has no links: it can still be reset.
  const bool isSwapped = component && SwapComponentManager::Instance->ChosenAlternative(*component);
  swapButtons_->SetActive(!alternativeCADFiles_.empty() || isSwapped);
  noModelsMessageText_->SetText(component ? "No Alternative Models Found" : "No Component Selected");
  noModelsMessageText_->Owner().SetActive(alternativeCADFiles_.empty());
}

int SwapComponentContentPanel::ChosenIndex() const {
  if (!currentComponentInstance_) return -1;
  const auto chosen = SwapComponentManager::Instance->ChosenAlternative(*currentComponentInstance_);
  const auto found = std::ranges::find_if(alternativeCADFiles_, [&](const auto& model) { return model->Id == chosen; });
  return found == alternativeCADFiles_.end() ? -1 : static_cast<int>(found - alternativeCADFiles_.begin());
}

void SwapComponentContentPanel::FrameChosenAlternative() {
  const int chosen = ChosenIndex();
  // Relies on row i showing alternative i, as the fill in SetSelectedComponentInstance arranges.
  // An index of -1 matches no row and so clears every mark.
  for (int i = 0; i < std::ssize(alternativeCADFiles_); ++i) alternativeModels_[i]->SetMarked(i == chosen);
}

void SwapComponentContentPanel::SetBlockingProgressPanelState(bool isVisible) {
  if (isVisible)
    swapComponentProgressPanel_->ShowProgress("Loading the alternative", nullptr, false);
  else
    swapComponentProgressPanel_->SetProgress(1);
}

void SwapComponentContentPanel::AlternativeModelSelected(int index) {
  if (!currentComponentInstance_) return;
  // An index outside the list throws here, before the state or the scene has changed.
  const std::shared_ptr<CADFile> model = alternativeCADFiles_.at(index);
  // This index can run ahead of the frame, which is worked out from the manager's choice.
  currentAlternativeModelIndex_ = index;
  engine::Log::Info("Alternative Model Selected, Name : {}", model->Name);
  SwapComponentManager::Instance->AlternativeModelSwapSelected(*currentComponentInstance_, model);
  FrameChosenAlternative();
}

void SwapComponentContentPanel::Step(int by) {
  const int choices = static_cast<int>(alternativeCADFiles_.size()) + 1;
  // The original is index -1 but counts as 0 in the sum, and adding choices keeps the left side of
  // % from going negative. Three alternatives make 4 choices: forward from 2 gives (3 + 1 + 4) % 4
  // - 1 = -1, the original, and back from -1 gives (0 - 1 + 4) % 4 - 1 = 2, the last. With an
  // empty list there is 1 choice, so a step ends in the reset.
  const int index = (currentAlternativeModelIndex_ + 1 + by + choices) % choices - 1;
  index < 0 ? ResetSelectedComponentInstance() : AlternativeModelSelected(index);
}

void SwapComponentContentPanel::ResetSelectedComponentInstance() {
  currentAlternativeModelIndex_ = -1;
  SwapComponentManager::Instance->ResetSelectedComponent();
}

void SwapComponentContentPanel::SelectAllToggleStateChanged(bool isOn) {
  SwapComponentManager::Instance->SetSelectAll(isOn);
}

}  // namespace brindlow
