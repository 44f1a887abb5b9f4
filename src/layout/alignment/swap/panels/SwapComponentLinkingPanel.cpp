/*
 * Shows, a page at a time, the models that can be linked to the selected component's model, and
 * adds or removes a link when a row is pressed. A new model list or a new component rebuilds the
 * candidates and returns to the first page, while paging and linking only redraw through ShowPage.
 * Each redraw reads the links from the component's own CADFile, so no second copy of them has to
 * be kept in step.
 */
#include "layout/alignment/swap/panels/SwapComponentLinkingPanel.h"

#include "engine/core/Log.h"
#include "engine/data/Fields.h"
#include "engine/ui/Selectable.h"
#include "engine/ui/UiText.h"
#include "layout/alignment/swap/panels/SwapComponentModelEntry.h"
#include "layoutmodel/components/ComponentInstance.h"
#include "layoutmodel/library/LibraryManager.h"

namespace brindlow {

COMPONENT(SwapComponentLinkingPanel, FIELD(alternativeModelsContentArea_).Required(), FIELD(entryTemplate_).Required(),
          FIELD(noModelsMessage_).Required(), FIELD(pageButtons_).Required(), FIELD(previousPage_).Required(),
          FIELD(nextPage_).Required(), FIELD(pageText_).Required(), METHOD(PreviousPage), METHOD(NextPage))

void SwapComponentLinkingPanel::SetCADFiles(CADFiles models) {
  allCADFiles_ = std::move(models);
  // Filters again for the same component, because candidates_ was built from the old list.
  SetSelectedComponentInstance(currentComponentInstance_);
}

void SwapComponentLinkingPanel::SetSelectedComponentInstance(ComponentInstance* component) {
  currentComponentInstance_ = component;
  candidates_.clear();
  // The component's own model is left out, so it can't be linked to itself. Without a component
  // there are no candidates at all.
  if (component)
    std::ranges::copy_if(allCADFiles_, std::back_inserter(candidates_),
                         [&](const auto& model) { return model->Id != component->ModelId(); });
  noModelsMessage_->SetActive(!component);
  // The pager needs the new count before ShowPage asks it for a slice of the candidates.
  pager_.SetCount(static_cast<int>(candidates_.size()));
  pager_.SetPage(0);
  ShowPage();
}

void SwapComponentLinkingPanel::ShowPage() {
  const auto page = pager_.PageOf(candidates_);
  const auto fill = [&](SwapComponentModelEntry& entry, size_t i) {
    // Copied because the row's callback outlives this slice. The callback copies isLinked as well,
    // so a press asks for the opposite of what the row showed: a linked model is unlinked, another
    // one is linked.
    const std::shared_ptr<CADFile> model = page[i];
    const bool isLinked = currentComponentInstance_ && currentComponentInstance_->CADFile()->AlternateCADFile(*model);
    entry.SetAlternativeModelProperties(model, [=, this] { AlternativeModelLinkingSelected(model, !isLinked); });
    entry.SetMarked(isLinked);
  };
  alternativeModels_.Show(*entryTemplate_, *alternativeModelsContentArea_, page.size(), fill);
  pageButtons_->SetActive(pager_.PageCount() > 1);
  previousPage_->SetInteractable(pager_.HasPrevious());
  nextPage_->SetInteractable(pager_.HasNext());
  pageText_->SetText(pager_.Text());
}

void SwapComponentLinkingPanel::PreviousPage() {
  pager_.Previous();
  ShowPage();
}

void SwapComponentLinkingPanel::NextPage() {
  pager_.Next();
  ShowPage();
}

// The listed records are copies read from the cache. The link back belongs on the record that components have.
void SwapComponentLinkingPanel::AlternativeModelLinkingSelected(const std::shared_ptr<CADFile>& model, bool isLinked) {
  if (!currentComponentInstance_) return;
  engine::Log::Info("Alternative Model Linking Selected, Name : {}", model->Name);
  // The library's record is preferred, and the listed copy serves only when the library has none
  // with this Id.
  const std::shared_ptr<CADFile> known = LibraryManager::Instance->GetCADFileFromGUID(model->Id);
  CADFile& own = *currentComponentInstance_->CADFile();
  if (isLinked)
    own.AddAlternateCADFile(known ? known : model, true);
  else
    own.RemoveAlternateCADFile(known ? known : model, true);
  // Stays on the same page and renews the marks and callbacks, so that the next press on the row
  // undoes this one.
  ShowPage();
}

}  // namespace brindlow
