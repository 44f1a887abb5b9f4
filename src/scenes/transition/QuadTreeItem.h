#pragma once

#include <vector>

#include "engine/core/SceneObject.h"
#include "engine/data/Record.h"

namespace engine {
class MeshRenderer;
}

namespace brindlow {

class QuadTree;
class QuadTreeBoxContainer;

// Beside a part's renderer, which it switches: on while any of its cells asks for meshes, or while it lies in none.
// It never switches on what the user has hidden.
class QuadTreeItem : public engine::Component {
  RECORD(QuadTreeItem);

 public:
  using Cells = std::vector<engine::Ref<QuadTree>>;

  // `container` holds the proxy that stands in for this renderer, and hears of the cells it enters and leaves.
  void Initialise(engine::MeshRenderer& renderer, engine::SceneObject& rootParent, QuadTreeBoxContainer& container);
  engine::SceneObject* RootParent() const { return rootParent_; }
  bool RendererDisabled() const { return rendererDisabled_; }  // by room transition
  const Cells& GetCurrentQuadTreeParentCollection() const { return cells_; }

  void EnableCheck();
  void DisableCheck();
  void DisableBoxBoundsCheck();  // brings the proxy in line with the cells
  void AddParent(QuadTree& cell);
  void ForgetParent(QuadTree& cell);
  void ForceReset();  // forgets all cells and shows the part

 protected:
  void OnWake() override;
  void OnDisable() override;

 private:
  bool AnyCell(bool (QuadTree::*asks)() const) const;
  void Show();

  Cells cells_;
  engine::Ref<engine::MeshRenderer> meshRenderer_;
  engine::Ref<engine::SceneObject> rootParent_;
  engine::Ref<QuadTreeBoxContainer> container_;
  bool rendererDisabled_ = false;
};

}  // namespace brindlow
