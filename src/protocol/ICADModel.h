#pragma once

#include <string>
#include <vector>

#include "engine/math/Types.h"
#include "protocol/NetworkValues.h"

namespace brindlow {

// The companion of the CADModelNetworkBehaviour, which calls LoadModel, SetTransform and ComponentSelected.
class ICADModel {
 public:
  virtual ~ICADModel() = default;

  virtual void ComponentSelected(const std::string& instanceName) = 0;
  // An empty `modelID` clears the model.
  virtual void LoadModel(ExperienceType expType, const std::vector<std::string>& additionalExperienceIds,
                         const std::string& modelID, const std::string& expId, bool useLayoutHeightOffset) = 0;
  virtual void RefreshTransform() = 0;
  virtual std::string SelectedComponent() const = 0;
  virtual void SelectComponent(const std::string& instanceName) = 0;
  virtual void SetTransform(engine::Vec3 position, engine::Vec3 rotation, float scale) = 0;  // Euler angles, degrees

  // No caller yet: a second way of hiding parts; the one in use is IHideShowActionListener.
  virtual void ComponentAllShown() = 0;
  virtual void ComponentHidden(const std::string& instanceName) = 0;
  virtual void ComponentShown(const std::string& instanceName) = 0;
};

}  // namespace brindlow
