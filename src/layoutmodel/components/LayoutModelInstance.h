#pragma once

#include <memory>
#include <span>
#include <string_view>

#include "engine/core/SceneObject.h"
#include "model/ILayoutModelInstance.h"

namespace brindlow {

class CADFile;

// Something that a layout knows by an instance id: a component or a scenery.
class LayoutModelInstance : public engine::Component, public ILayoutModelInstance {
 public:
  static constexpr int kNoId = -1;

  int InstanceId() const override { return instanceId_; }
  virtual std::shared_ptr<CADFile> GetCADFile() const = 0;
  std::optional<float> ModelUnitScale() const override;

  // Finds the path's first name on this object or an ancestor, and descends from there. None when a name is missing.
  engine::SceneObject* GetMeshByName(std::span<const std::string_view> meshPath) const;
  engine::SceneObject* GetMeshByName(std::string_view fullPath) const;  // names separated by "|"

 protected:
  int instanceId_ = kNoId;
};

}  // namespace brindlow
