#pragma once

#include <functional>
#include <vector>

#include "engine/core/SceneObject.h"
#include "engine/data/Record.h"
#include "model/MeshVisibility.h"

namespace brindlow {

class QuadTree;
class QuadTreeBoxContainer;

// Beside a part's renderer, which it hides while none of its cells asks for meshes. It shows one that lies in no cell.
class QuadTreeItem : public engine::Component, public IMeshStandIn {
  RECORD(QuadTreeItem);

 public:
  using Cells = std::vector<engine::Ref<QuadTree>>;

  // `container` holds the proxy that stands in for this renderer, and hears of the cells it enters and leaves.
  void Initialise(engine::SceneObject& rootParent, QuadTreeBoxContainer& container);
  engine::SceneObject* RootParent() const { return rootParent_; }
  bool RendererDisabled() const { return MeshVisibility::IsHidden(Owner(), MeshVisibility::Room); }
  static void EachFarItem(const std::function<void(QuadTreeItem&)>& visit);  // whose renderer is disabled
  QuadTreeBoxContainer* Container() const { return container_; }
  const Cells& GetCurrentQuadTreeParentCollection() const { return cells_; }

  void EnableCheck() { Show(); }
  void DisableCheck();
  void Hide();                   // until a cell asks for it
  void DisableBoxBoundsCheck();  // brings the proxy in line with the cells
  void AddParent(QuadTree& cell);
  void ForgetParent(QuadTree& cell);
  void ForceReset();  // forgets all cells and shows the part

  // Between the two it is shown and belongs to no cell, wherever it is carried. Then it finds those that it touches.
  // Each hand that carries it calls both.
  void BeginCarry();
  void EndCarry();
  bool IsCarried() const { return carriers_ > 0; }
  void OnDrawnNearbyChanged() override { DisableBoxBoundsCheck(); }

 protected:
  void OnWake() override;
  void OnDisable() override { ForceReset(); }

 private:
  bool AnyCell(bool (QuadTree::*asks)() const) const;
  void Show();

  Cells cells_;
  engine::Ref<engine::SceneObject> rootParent_;
  engine::Ref<QuadTreeBoxContainer> container_;
  int carriers_ = 0;
};

}  // namespace brindlow
