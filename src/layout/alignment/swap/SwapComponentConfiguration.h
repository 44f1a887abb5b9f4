// A named choice of alternatives and materials for a layout, as it is stored and sent.
#pragma once

#include <optional>
#include <string>
#include <vector>

#include "engine/data/Record.h"

namespace brindlow {

struct SwappedMaterial {
  RECORD(SwappedMaterial);
  std::string PartName;        // a part key; on an alternative without the instance id, so it begins with ':'
  std::string MaterialString;  // see MaterialValues
};

struct SwapMaterialConfiguration {
  RECORD(SwapMaterialConfiguration);
  std::vector<SwappedMaterial> SwappedMaterials;
};

struct SwappedComponentInstance {
  RECORD(SwappedComponentInstance);
  int OriginalInstanceID = 0;
  std::string OriginalCADFileGuid;
  int AlternativeInstanceID = 0;  // when it was recorded; loading gives new ids
  std::string AlternativeCADFileGuid;
  std::optional<SwapMaterialConfiguration> SwappedMaterialConfiguration;  // of the alternative's parts

  int LoadedAsInstanceID = 0;  // the alternative's id now; never stored
};

struct SwappedComponents {
  RECORD(SwappedComponents);
  std::vector<SwappedComponentInstance> SwappedComponentsInstances;
};

struct SwapComponentConfiguration {
  RECORD(SwapComponentConfiguration);
  std::optional<std::string> ConfigurationName;
  std::optional<brindlow::SwappedComponents> SwappedComponents;
  std::optional<SwapMaterialConfiguration> SwappedMaterialConfiguration;  // of all but alternatives
};

}  // namespace brindlow
