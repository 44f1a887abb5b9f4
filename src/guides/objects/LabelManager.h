#pragma once

#include <map>
#include <memory>
#include <span>
#include <string>
#include <vector>

#include "engine/core/SceneObject.h"
#include "engine/data/Record.h"
#include "guides/model/IStepMonitor.h"

namespace engine {
class Template;
}  // namespace engine

namespace brindlow {

class GuideShape;
class GuidesObject;
class MeshNodeViewModel;
class NodeLabel;
class SelectionLabel;
class ShapeLabel;

// Makes and removes the name tags of a guide: on the parts of a model, a page at a time; on what the operator has
// selected; and on shapes.
class LabelManager : public engine::Component, public IStepMonitor {
  RECORD(LabelManager);

 public:
  static constexpr float INCORRECT_SELECTION_TIMER = 2;  // seconds
  static inline engine::Ref<LabelManager> Instance;

  struct ModelLabel {
    engine::Ref<MeshNodeViewModel> node;
    engine::Ref<NodeLabel> label;  // made when its page is first shown
  };

  // The parts of a model -------------------------------------------------------------------------------

  engine::Event<> ModelLabelsChanged;  // they were destroyed, or their maximum has changed

  // Shows the first page. A level beyond the deepest stands for all leaves of the tree.
  void GenerateLabelsForGuidesObject(GuidesObject& model, int level);
  void DestroyLabels();
  void SetLabelsActiveState(bool isActive);  // shows the current page; hiding goes back to the first
  void GoToFirstPage() { currentPage_ = 0; }
  void NextPage();  // both wrap around
  void PreviousPage();
  void ExpandLabels();                        // pushes the shown ones apart
  void SetMaximumLabels(int numberOfLabels);  // on a page; stored as a preference. Below 1 is refused

  int MaximumLabels() const { return maximumLabels_; }
  int CurrentPage() const { return currentPage_; }
  int MaxPages() const { return maxPages_; }
  bool ModelLabelsShowing() const { return !activeModelLabels_.empty(); }
  std::span<const ModelLabel> LabelsThisLevel() const { return modelLabels_; }

  // Selections -----------------------------------------------------------------------------------------

  // An empty name stands for the part's own.
  void GenerateLabelOnSelection(bool correctSelection, MeshNodeViewModel* node, const std::string& overwriteName = {});
  bool LabelAlreadyGenerated(const MeshNodeViewModel* mesh) const;  // for a correct selection
  // Called before the parts load the step, because they look whether their label is still there.
  void LoadAStep(engine::Guid stepId) override;
  void UnloadAStep(engine::Guid) override {}

  // Shapes ---------------------------------------------------------------------------------------------

  // Replaces the shape's label. When a step has hundreds, some are made in the next frames.
  void AddShapeLabel(GuideShape* shape);
  void DestroyShapeLabel(GuideShape* shape);
  void ShapeGrabStateChanged(bool isGrabbed, GuideShape* shape);  // its label follows it while it is held

  // No caller yet.
  int CurrentLevel() const { return currentLevel_; }

 protected:
  void OnWake() override;
  void OnStart() override;
  void OnUpdate() override;

 private:
  template <class Label>
  Label* Make(engine::Template& labelTemplate);
  void MakeShapeLabel(GuideShape& shape);
  void CountPages();
  void TurnPage(int by);
  void DestroySelectionLabels();
  void DestroyAllLabels();

  std::shared_ptr<engine::Template> nodeLabelPrefab_, selectionLabelPrefab_, shapeLabelPrefab_;

  engine::Ref<engine::SceneObject> labelContainer_;
  int maximumLabels_ = 200;
  int currentLevel_ = 0, currentPage_ = 0, maxPages_ = 1;
  std::vector<ModelLabel> modelLabels_;
  std::vector<engine::Ref<NodeLabel>> activeModelLabels_;
  std::vector<engine::Ref<SelectionLabel>> correctSelectionLabels_, incorrectSelectionLabels_;
  std::map<uint64_t, engine::Ref<ShapeLabel>> shapeLabels_;  // by the shape's key
  std::vector<engine::Ref<GuideShape>> shapesAwaitingLabels_;
  int shapeLabelsThisFrame_ = 0;
};

}  // namespace brindlow
