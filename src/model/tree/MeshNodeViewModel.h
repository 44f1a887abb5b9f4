#pragma once

#include <optional>
#include <string>
#include <vector>

#include "engine/core/Component.h"
#include "engine/math/Types.h"
#include "engine/render/Renderable.h"
#include "model/outline/IOutlinable.h"
#include "model/tree/CADNode.h"
#include "shell/PointerInterfaces.h"

namespace brindlow {

struct BoundsData;

// On the scene object of every part of a model: its names, size and state. Pointer rays enter and select it.
class MeshNodeViewModel : public engine::Component,
                          public IOutlinable,
                          public IGazeEnterExitHandler,
                          public ISelectionHandler {
 public:
  // The part that this object draws a mesh of; none for anything else, such as the part itself.
  static MeshNodeViewModel* OfMesh(const engine::SceneObject& mesh);

  // Names and structure -------------------------------------------------------------------------
  const std::string& InstanceName() const { return instanceName_; }  // the instance path, "0:Frame:Bolt:"
  void SetInstanceName(std::string name) { instanceName_ = std::move(name); }
  std::vector<int> NodeRef() const;  // empty without a node
  CADAssembly* Assembly() const { return assembly_; }
  void SetAssembly(CADAssembly* assembly);  // once
  CADNode* AssemblyNode();
  void SetAssemblyNode(CADNode* node) { node_ = node; }
  std::string Name() const override;     // of the node
  std::string GetName() const override;  // of the scene object
  OutlineExt* Outline() override;
  bool IsRendererLeafNode() const;               // whether the object itself is drawn
  int TreeLevel() const;                         // as GetLevel found it
  int GetLevel(const engine::SceneObject& top);  // steps up to `top`; found once

  void OnGazeEnter(IGazeRay* ray) override;
  void OnGazeExit(IGazeRay* ray) override;
  void OnSelect(IGazeRay* ray) override;

  // Visibility --------------------------------------------------------------------------------
  bool IsHidden() const { return isHidden_; }
  void SetIsHidden(bool isHidden) { isHidden_ = isHidden; }
  void SetHiddenState(bool isHidden, bool recursively);

  // Size --------------------------------------------------------------------------------------
  void SetBounds(const BoundsData& bounds);
  engine::Vec3 CentreR() const { return centreR_; }
  float GlobalScale() const { return globalScale_; }  // the same along all axes
  const engine::Bounds& RendererBounds() const { return rendererBounds_; }
  void SetRendererBounds(const engine::Bounds& bounds) { rendererBounds_ = bounds; }
  bool BoundsRecalculated() const { return boundsRecalculated_; }
  engine::Vec3 ViewRotation() const { return viewRotation_; }  // degrees
  void RecalculateBounds();                                    // of the unturned part
  void SelfGenerateBounds();  // for manikins and other objects whose bounds no model file gives
  void Clone(const MeshNodeViewModel& source, float scale);
  engine::Vec3 LabelPoint();  // in the world: a point of the part near the viewer, found once

  // Place: the scale operations work on the parent that SetParent gave ------------------------------
  void SetParent(engine::SceneObject* parent, bool isWorldSpace);
  void FitToOriginalScale(float boxScale);
  float Scale() const { return targetScale_.x; }

  // No caller yet.
  void SetCentreR(engine::Vec3 centre) { centreR_ = centre; }
  const engine::Bounds& MeshBounds() const { return meshBounds_; }
  void SetViewRotation(engine::Vec3 degrees) { viewRotation_ = degrees; }
  void ResetToOriginalScale() { Owner().SetLocalScale(initialScale_); }
  void FitBoundingBox(bool animate);  // into a box whose diagonal is 1
  void FullScale();

 private:
  engine::Vec3 FindLabelPoint() const;
  engine::Routine AnimateScale(engine::Vec3 from);

  std::string instanceName_;
  engine::Ref<CADAssembly> assembly_;
  engine::Ref<CADNode> node_;
  engine::Ref<OutlineExt> outline_;  // of a part that has generated its bounds itself
  engine::Bounds meshBounds_, rendererBounds_;
  engine::Vec3 centreR_{0}, viewRotation_{0};
  float globalScale_ = 1;
  std::optional<engine::Vec3> labelPoint_;
  engine::Ref<engine::SceneObject> parent_;
  engine::Vec3 initialScale_{1}, targetScale_{1};
  int treeLevel_ = -1;
  bool isHidden_ = false;
  bool isManikin_ = false;  // generated its bounds itself: no part of the product structure
  bool boundsRecalculated_ = false;
};

}  // namespace brindlow
