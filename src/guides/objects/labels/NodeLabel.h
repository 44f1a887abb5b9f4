#pragma once

#include "guides/objects/labels/BaseLabel.h"

namespace brindlow {

class MeshNodeViewModel;

// Names a part of a model, while that is shown.
class NodeLabel : public BaseLabel {
  RECORD(NodeLabel);

 public:
  void Initialise(MeshNodeViewModel& parentNode, const std::string& overwriteName);  // empty: the part's own name
  MeshNodeViewModel* ParentMeshNode() const;

 protected:
  bool IsObjectShown() const override;

 private:
  engine::Ref<MeshNodeViewModel> parentMeshNode_;
};

}  // namespace brindlow
