#pragma once

#include "engine/core/SceneObject.h"
#include "engine/data/Record.h"
#include "engine/physics/BoxCollider.h"
#include "scenes/transition/RefSet.h"

namespace brindlow {

class QuadTreeBoxContainer;
class QuadTreeItem;

// One cell of a model's grid. Touched by the user's inner sphere it asks for its parts' meshes, by the outer one alone
// for their box proxies, and else for nothing. All changes come from trigger events.
class QuadTree : public engine::Component {
  RECORD(QuadTree);

 public:
  using Requires = engine::Companions<engine::BoxCollider>;

  // `corner`: the lowest x and z below the holder. `size` is in the world. It accepts the items of `rootParent` only.
  void InitializeQuadTreeNew(engine::Vec3 corner, engine::Vec3 size, engine::SceneObject* rootParent);
  void Begin();  // its items are there: switches the collider on

  bool MeshRenderingActive() const { return meshRenderActive_; }
  bool BoxRenderingActive() const { return boxIndicatorsActive_; }
  void DetermineRenderMode(bool isInInner, bool isInOuter);
  void ReestablishRenderingMode();  // after others have switched the parts' renderers
  void BeginRenderQuadTree();
  void EndRenderQuadTree();
  void BeginRenderBoxRenderers();
  void EndRenderBoxRenderers();

  void AddQuadTreeBox(QuadTreeBoxContainer& container);
  void RemoveQuadTreeBox(QuadTreeBoxContainer& container);
  void ForgetChild(QuadTreeItem& item);

  // For tools that move parts. Neither touches a renderer.
  void ForceReset();
  void SetColliderState(bool isEnabled, bool forceReset = false);

 protected:
  void OnDisable() override;
  void OnTriggerEnter(engine::Collider& other) override;
  void OnTriggerExit(engine::Collider& other) override;

 private:
  QuadTreeItem* OwnItemOf(const engine::Collider& collider) const;
  void SphereChanged(const engine::Collider& sphere, bool isTouching);
  void ClearFlags();

  RefSet<QuadTreeItem> quadTreeContents_;
  RefSet<QuadTreeBoxContainer> quadTreeBoxContainers_;
  engine::Ref<engine::SceneObject> rootParent_;
  bool begun_ = false, wantsCollider_ = true;
  bool meshRenderActive_ = false, boxIndicatorsActive_ = false;
  bool userSurroundsInner_ = false, userSurroundsOuter_ = false;
};

}  // namespace brindlow
