/*
 * Makes labels from three templates under one container and tracks each kind separately, so that
 * one kind can be cleared without the others. Labels for a model start as a filtered list of
 * nodes; paging picks a slice of it, and a label is made when its slice is first shown. Selection
 * labels are handed each step as it loads, while shape labels are made within a budget per frame
 * and otherwise queued for OnUpdate. Labels, nodes and shapes can vanish on their own, so most
 * loops skip null references.
 */
#include "guides/objects/LabelManager.h"

#include <algorithm>

#include "engine/core/World.h"
#include "engine/data/Fields.h"
#include "engine/scene/Template.h"
#include "guides/model/GuidesManager.h"
#include "guides/model/GuidesSettings.h"
#include "guides/model/StepTracker.h"
#include "guides/objects/GuideObjectEvents.h"
#include "guides/objects/GuideShape.h"
#include "guides/objects/labels/NodeLabel.h"
#include "guides/objects/labels/SelectionLabel.h"
#include "guides/objects/labels/ShapeLabel.h"
#include "model/tree/MeshNodeViewModel.h"

using namespace engine;

namespace brindlow {

COMPONENT(LabelManager, FIELD(nodeLabelPrefab_).Required(), FIELD(selectionLabelPrefab_).Required(),
          FIELD(shapeLabelPrefab_).Required())

namespace {

// One budget for labels made at once by AddShapeLabel and those OnUpdate takes from the queue.
constexpr int kShapeLabelsPerFrame = 12;

bool IsLeaf(const MeshNodeViewModel& node) {
  // The search also meets the node itself, which must not count as its own child. Inactive
  // children do count, so hiding them doesn't turn a parent into a leaf.
  return !node.Owner().EachBelow<MeshNodeViewModel>(Reach::InactiveToo,
                                                    [&](const MeshNodeViewModel* found) { return found != &node; });
}

template <class Label>
void DestroyAll(std::vector<Ref<Label>>& labels) {
  // The list is emptied before the first label goes, so whatever DestroyLabel sets off can't
  // disturb the loop.
  for (Label* label : std::exchange(labels, {}))
    if (label) label->DestroyLabel();
}

}  // namespace

void LabelManager::OnWake() {
  Instance = this;
  labelContainer_ = World::Get().Create("LabelContainer", &Owner());
  labelContainer_->SetPosition(Vec3(0));
}

void LabelManager::OnStart() {
  maximumLabels_ = GuidesSettings::Instance->MaximumLabels();
  GuideObjectEvents::OnShapeGrabStateChanged.Add(this, &LabelManager::ShapeGrabStateChanged);
  GuidesManager::Instance->OnModeChange.Add(this, &LabelManager::DestroySelectionLabels);
  GuidesManager::Instance->OnReturnToTitle.Add(this, &LabelManager::DestroyAllLabels);
  StepTracker::Instance->StartMonitoring(this);
}

template <class Label>
Label* LabelManager::Make(Template& labelTemplate) {
  return labelTemplate.Make(labelContainer_)->Get<Label>();
}

void LabelManager::DestroyAllLabels() {
  DestroyLabels();
  DestroySelectionLabels();
  // Without this, OnUpdate would go on making labels for shapes that were still waiting.
  shapesAwaitingLabels_.clear();
  for (const auto& [shape, label] : std::exchange(shapeLabels_, {}))
    if (label) label->DestroyLabel();
}

// The parts of a model --------------------------------------------------------------------------------

void LabelManager::GenerateLabelsForGuidesObject(GuidesObject& model, int level) {
  // Must come before the level is stored, as it resets the level to 0.
  DestroyLabels();
  currentLevel_ = level;
  // With a deepest level of 4, level 5 picks the leaves at whatever depth they lie, while level 3
  // picks exactly the nodes at 3.
  for (MeshNodeViewModel* node : model.Nodes())
    if (node && (level > model.MaxTreeLevel() ? IsLeaf(*node) : node->TreeLevel() == level))
      modelLabels_.push_back({node});
  CountPages();
  SetLabelsActiveState(true);
}

void LabelManager::DestroyLabels() {
  for (const ModelLabel& entry : std::exchange(modelLabels_, {}))
    if (entry.label) entry.label->DestroyLabel();
  activeModelLabels_.clear();
  maxPages_ = 1;
  currentLevel_ = currentPage_ = 0;
  // Comes last, so that listeners find the lists and the page already reset.
  ModelLabelsChanged();
}

void LabelManager::CountPages() {
  // Rounds up: 450 labels at 200 a page give 649 / 200 = 3 pages. No labels give 0 pages, which
  // TurnPage has to allow for.
  maxPages_ = static_cast<int>((std::ssize(modelLabels_) + maximumLabels_ - 1) / maximumLabels_);
  currentPage_ = 0;
}

void LabelManager::SetMaximumLabels(int numberOfLabels) {
  if (numberOfLabels < 1) return;
  maximumLabels_ = numberOfLabels;
  GuidesSettings::Instance->UpdateMaximumLabels(numberOfLabels);
  if (!modelLabels_.empty()) CountPages();
  ModelLabelsChanged();
}

void LabelManager::SetLabelsActiveState(bool isActive) {
  // Labels that leave the screen are only hidden, so turning back to their page reuses them.
  for (NodeLabel* label : std::exchange(activeModelLabels_, {}))
    if (label) label->SetLabelActiveState(false);
  if (!isActive) return GoToFirstPage();

  // Page 2 at 200 a page starts at entry 400; with 450 entries the loop ends at 450. A node that
  // has gone leaves its place empty rather than pulling in one from the next page.
  const size_t first = static_cast<size_t>(currentPage_) * maximumLabels_;
  for (size_t i = first; i < std::min(first + maximumLabels_, modelLabels_.size()); ++i) {
    auto& [node, label] = modelLabels_[i];
    if (!node) continue;
    if (!label) {
      label = Make<NodeLabel>(*nodeLabelPrefab_);
      label->Initialise(*node, "");
    }
    label->SetLabelActiveState(true);
    activeModelLabels_.push_back(label);
  }
}

void LabelManager::NextPage() {
  TurnPage(1);
}

void LabelManager::PreviousPage() {
  TurnPage(-1);
}

void LabelManager::TurnPage(int by) {
  // Adding the page count keeps the sum from going negative: back from page 0 of 3 is (0 - 1 + 3)
  // % 3 = 2. With 0 pages the remainder would be undefined.
  if (maxPages_ > 0) currentPage_ = (currentPage_ + by + maxPages_) % maxPages_;
  SetLabelsActiveState(true);
}

void LabelManager::ExpandLabels() {
  Vec3 sum(0);
  // The centre is worked out before any label moves, so all are pushed from the same point. With
  // none shown, the division below is not reached.
  for (const NodeLabel* label : activeModelLabels_) sum += label->Owner().Position();
  for (NodeLabel* label : activeModelLabels_)
    label->IncreaseDistance(sum / static_cast<float>(activeModelLabels_.size()));
}

// Selections ------------------------------------------------------------------------------------------

void LabelManager::GenerateLabelOnSelection(bool correctSelection, MeshNodeViewModel* node,
                                            const std::string& overwriteName) {
  if (!node) return;
  auto* label = Make<SelectionLabel>(*selectionLabelPrefab_);
  label->Initialise(*node, correctSelection, StepTracker::Instance->CurrentStep(), overwriteName);
  label->SetLabelActiveState(true);
  // Correct labels have no timer that empties their list, so references to destroyed ones are
  // dropped here.
  std::erase_if(correctSelectionLabels_, [](const auto& earlier) { return !earlier; });
  (correctSelection ? correctSelectionLabels_ : incorrectSelectionLabels_).emplace_back(label);
  if (!correctSelection) CallAfter(INCORRECT_SELECTION_TIMER, [this] { DestroyAll(incorrectSelectionLabels_); });
}

bool LabelManager::LabelAlreadyGenerated(const MeshNodeViewModel* mesh) const {
  return std::ranges::any_of(correctSelectionLabels_,
                             [mesh](const SelectionLabel* label) { return label && label->ParentMeshNode() == mesh; });
}

void LabelManager::LoadAStep(Guid stepId) {
  for (const auto* labels : {&correctSelectionLabels_, &incorrectSelectionLabels_})
    for (SelectionLabel* label : *labels)
      if (label) label->LoadAStep(stepId);
}

void LabelManager::DestroySelectionLabels() {
  DestroyAll(correctSelectionLabels_);
  DestroyAll(incorrectSelectionLabels_);
}

// Shapes ----------------------------------------------------------------------------------------------

void LabelManager::AddShapeLabel(GuideShape* shape) {
  // Clears both the queue and the map, so a shape never has a label and a place in the queue at
  // once. If 100 shapes arrive in one frame with the budget unused, 12 get labels now and the
  // other 88 need eight updates.
  DestroyShapeLabel(shape);
  if (shapeLabelsThisFrame_ < kShapeLabelsPerFrame)
    MakeShapeLabel(*shape);
  else
    shapesAwaitingLabels_.emplace_back(shape);
}

void LabelManager::OnUpdate() {
  shapeLabelsThisFrame_ = 0;
  while (!shapesAwaitingLabels_.empty() && shapeLabelsThisFrame_ < kShapeLabelsPerFrame) {
    // Works from the back, where removal is cheap, so the latest shape comes first. One that has
    // gone is dropped without using the budget.
    if (GuideShape* shape = shapesAwaitingLabels_.back()) MakeShapeLabel(*shape);
    shapesAwaitingLabels_.pop_back();
  }
}

void LabelManager::MakeShapeLabel(GuideShape& shape) {
  ++shapeLabelsThisFrame_;
  auto* label = Make<ShapeLabel>(*shapeLabelPrefab_);
  label->Initialise(shape);
  label->SetLabelActiveState(true);
  shapeLabels_[shape.Key()] = label;
}

void LabelManager::DestroyShapeLabel(GuideShape* shape) {
  std::erase(shapesAwaitingLabels_, shape);
  // The entry leaves the map even if its label has already gone.
  if (const auto entry = shapeLabels_.extract(shape->Key()); entry && entry.mapped()) entry.mapped()->DestroyLabel();
}

// A release may name no shape.
void LabelManager::ShapeGrabStateChanged(bool isGrabbed, GuideShape* shape) {
  // With a shape, only its own label changes. Without one, a release frees all labels, and a grab
  // changes none.
  for (const auto& [key, label] : shapeLabels_)
    if (label && (shape ? key == shape->Key() : !isGrabbed)) label->SetMaintainPositionForShapeLabel(isGrabbed);
}

}  // namespace brindlow
