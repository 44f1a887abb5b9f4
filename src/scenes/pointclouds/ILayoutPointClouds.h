#pragma once

#include <cstdint>
#include <memory>

#include "engine/core/Ref.h"
#include "engine/math/Types.h"

namespace brindlow {

class CADFile;

// The open layout, as the loading of scans knows it.
class ILayoutPointClouds {
 public:
  static inline engine::Ref<ILayoutPointClouds> Instance;  // none outside a layout
  virtual ~ILayoutPointClouds() = default;

  virtual void LoadPointCloud(std::shared_ptr<CADFile> file,
                              uint32_t readOneInEvery) = 0;  // adds it as the user's edit
  virtual bool HasPointCloud(const CADFile& file) const = 0;
  virtual void RemovePointCloud(const CADFile& file) = 0;  // for everybody
  virtual engine::Vec3 SceneryOffset() const = 0;          // where a scan's origin lies in the layout
};

}  // namespace brindlow
