#pragma once

#include <memory>
#include <optional>
#include <string>
#include <vector>

#include "engine/core/Event.h"
#include "engine/core/Ref.h"
#include "engine/core/SceneObject.h"
#include "engine/math/Types.h"
#include "model/IGuideNode.h"
#include "model/IProductStructureRow.h"
#include "model/outline/IOutlinable.h"
#include "model/outline/OutlineExt.h"

namespace brindlow {

class CADAssembly;
class MeshNodeViewModel;

// A part of a model's product structure, or a mesh of one that has no parts below it (a leaf). Owned by
// its assembly.
class CADNode final : public engine::Object, public IOutlinable {
 public:
  enum class NodeType { Part, Leaf };
  enum class VisStates { Hidden, SomeChildrenVisible, Visible };

  CADNode(std::string cadName, std::string displayName, CADNode* parent, int index, CADAssembly& assembly,
          NodeType type);

  CADAssembly& Assembly() const { return assembly_; }
  const std::string& CADName() const { return cadName_; }          // of its scene object
  const std::string& DisplayName() const { return displayName_; }  // of the thing that is placed there
  std::string Name() const override { return cadName_; }
  NodeType Type() const { return type_; }

  // The child indices from the top, which is {0}. Guides and sessions name parts by it.
  std::vector<int> NodeRef() const;
  std::string NodeRefString() const;  // "0,2,0"

  CADNode* Parent() const { return parent_; }
  const std::vector<CADNode*>& Children() const { return children_; }
  std::vector<CADNode*> Ancestors() const;  // the parent first
  // Neighbours form a ring; a leaf alone has none.
  CADNode* NextSibling() const { return nextSibling_; }
  CADNode* PreviousSibling() const { return previousSibling_; }
  bool IsAncestorOf(const CADNode& node) const;

  // The scene: none until the node is bound.
  engine::SceneObject* Transform() const { return transform_; }
  MeshNodeViewModel* MeshNode() const { return meshNode_; }  // none for leaves
  void SetNodeVM(MeshNodeViewModel& meshNode);               // of a part
  void SetTransform(engine::SceneObject* transform);         // of a leaf

  // Outline -----------------------------------------------------------------------------------
  OutlineExt* Outline() override;
  bool IsHighlighted() const;
  void SetOutlineEffectActive(bool active);  // by hand
  void SetOutlineEffectColor(const engine::Color& colour, bool updateOutline);
  engine::Color GetOutlineEffectColor(bool setIfMissing);  // the user's default colour when it has none
  engine::Event<> OnOutlineStateChanged;                   // on, off or another colour
  void OnAssemblyDeleted();

  // Visibility --------------------------------------------------------------------------------
  VisStates VisibilityState() const { return visibilityState_; }
  void SetVisibilityState(VisStates state) { visibilityState_ = state; }
  void SetComponentHideState(bool isHidden, bool updateParents);  // this part was hidden or shown
  void ChildsVisibilityStateChanged();                            // works it out from the children, and so on upwards
  void SetNavigatorPanelNode(engine::Ref<IProductStructureRow> row) { panelNode_ = row; }
  IProductStructureRow* PanelNode() const { return panelNode_; }

  IGuideNode* GuidesNodeComponent() const { return guidesNodeComponent_; }  // none unless a guide uses the node
  void SetGuidesNodeComponent(engine::Ref<IGuideNode> node) { guidesNodeComponent_ = node; }

  // Picture: none without a photographer.
  engine::Task<std::shared_ptr<engine::Texture>> GetThumbnail();
  void MarkForThumbnailRegeneration();  // the part looks different now

  // No caller yet.
  bool IsDescendantOf(const CADNode& node) const;  // of the top everything is, itself too
  void SetOutlineEffectVisuals(float width, const engine::Color& colour, OutlineMode mode);
  void SetOutlineEffectMode(OutlineMode mode);

 private:
  friend class CADAssembly;
  static void LinkSiblings(const std::vector<CADNode*>& siblings);
  void ShowState(VisStates state);
  VisStates StateOfChildren() const;

  CADAssembly& assembly_;
  std::string cadName_, displayName_;
  CADNode* parent_;
  int index_;  // among the children of its parent
  NodeType type_;
  VisStates visibilityState_ = VisStates::Visible;
  bool hasOwnMeshes_ = false;  // besides the parts below it
  bool isHidden_ = false;      // by itself, and so are its own meshes
  CADNode* nextSibling_ = nullptr;
  CADNode* previousSibling_ = nullptr;
  std::vector<CADNode*> children_;
  engine::Ref<engine::SceneObject> transform_;
  engine::Ref<MeshNodeViewModel> meshNode_;
  engine::Ref<IProductStructureRow> panelNode_;
  engine::Ref<IGuideNode> guidesNodeComponent_;
  engine::Ref<OutlineExt> outline_;
  std::optional<engine::Color> outlineEffectColor_;
  std::shared_ptr<engine::Texture> thumbnail_;
  bool regenerateThumbnail_ = true;
  bool isPruned_ = false;  // no longer found by its reference
};

}  // namespace brindlow
