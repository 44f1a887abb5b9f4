#pragma once

#include <span>
#include <vector>

#include "engine/core/SceneObject.h"
#include "engine/data/Record.h"

namespace engine {
class MeshRenderer;
class Template;
}  // namespace engine

namespace brindlow {

class QuadTree;

// Owns the box proxy that stands in for a part's meshes at middle distance.
class QuadTreeBoxContainer : public engine::Component {
  RECORD(QuadTreeBoxContainer);

 public:
  // Makes one proxy around the renderers, which all have colliders, and makes each a QuadTreeItem of `rootParent`.
  void DetermineBoxSize(std::span<engine::MeshRenderer* const> renderers, engine::SceneObject& rootParent,
                        engine::Template& proxy);
  bool IsProxyShown() const;
  void HideProxy();  // until the next check

  // One of its items has entered or left the cell.
  void FoundParent(QuadTree& cell);
  void LostParent(QuadTree& cell);
  void EnableCheck();
  void DisableCheck();
  void ForceReset();  // forgets all cells and hides the proxy

 protected:
  void OnDestroy() override;

 private:
  struct CellCount {
    engine::Ref<QuadTree> cell;
    int items = 0;
  };
  std::vector<CellCount>::iterator Find(const QuadTree& cell);
  bool AnyCell(bool (QuadTree::*asks)() const) const;

  engine::Ref<engine::MeshRenderer> proxy_;
  std::vector<CellCount> cells_;
};

}  // namespace brindlow
