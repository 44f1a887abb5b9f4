#pragma once

#include <map>
#include <memory>
#include <string>

#include "engine/core/SceneObject.h"
#include "layout/editing/ungroup/LoadUngroupFile.h"
#include "layout/editing/ungroup/UngroupNode.h"

namespace brindlow {

// On a scenery that has an "ungroup" experience: marks the nodes that it names, and loads their details.
class UngroupBehaviour : public engine::Component {
 public:
  void Initialise(const UngroupDefinition& definition, engine::Guid modelId, std::shared_ptr<Experience> experience);
  void UngroupChildNode(UngroupNode& node, UngroupNode::Cause cause);  // unless it is replaced or loading already

  const std::map<std::string, engine::Ref<UngroupNode>>& Nodes() const { return ungroupDict_; }
  int ModelInstanceId() const;  // by which undo records and sessions name the scenery's model

 protected:
  void OnDestroy() override;

 private:
  void CreateDictionary(const UngroupDefinition& definition);
  void OnUngroupModeChanged(bool inUngroupMode);
  engine::Routine LoadDetail(engine::Ref<UngroupNode> node, int detailId, UngroupNode::Cause cause);

  std::map<std::string, engine::Ref<UngroupNode>> ungroupDict_;
  engine::Guid modelId_;
  std::shared_ptr<Experience> experience_;
  engine::Ref<ComponentInstance> childComponentInstance_;
};

}  // namespace brindlow
