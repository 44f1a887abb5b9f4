#pragma once

#include "engine/core/Event.h"
#include "engine/data/Record.h"
#include "ui/lists/Pager.h"
#include "ui/lists/RowList.h"
#include "web/records/CADFile.h"

namespace engine {
class Selectable;
class UiText;
}  // namespace engine

namespace brindlow {

class ComponentInstance;
class SwapComponentModelEntry;

// The page on which models are linked as alternatives of the selected component's model, both ways. Links are kept in
// the model records, until the program ends.
class SwapComponentLinkingPanel : public engine::Component {
  RECORD(SwapComponentLinkingPanel);

 public:
  void SetCADFiles(CADFiles models);                                // that can be linked
  void SetSelectedComponentInstance(ComponentInstance* component);  // none clears the page
  void ClearPanel() { SetSelectedComponentInstance(nullptr); }
  void AlternativeModelLinkingSelected(const std::shared_ptr<CADFile>& model, bool isLinked);
  void PreviousPage();
  void NextPage();
  bool HasModels() const { return !allCADFiles_.empty(); }
  engine::Event<> Shown;

 protected:
  void OnEnable() override { Shown(); }

 private:
  static constexpr int kPageSize = 10;
  void ShowPage();

  engine::Ref<engine::SceneObject> alternativeModelsContentArea_, noModelsMessage_, pageButtons_;
  std::shared_ptr<engine::Template> entryTemplate_;
  engine::Ref<engine::Selectable> previousPage_, nextPage_;
  engine::Ref<engine::UiText> pageText_;

  engine::Ref<ComponentInstance> currentComponentInstance_;
  CADFiles allCADFiles_, candidates_;
  Pager pager_{kPageSize};
  RowList<SwapComponentModelEntry> alternativeModels_;
};

}  // namespace brindlow
