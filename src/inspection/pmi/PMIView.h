#pragma once

#include <memory>

#include "inspection/pmi/PMIDimension.h"

namespace brindlow {

struct ViewDimension {
  RECORD(ViewDimension, "DimId");
  int id = 0;
};

// A named set of the dimensions of the definition or part that owns it. Its camera is read, but not used.
struct PMIView : PMIElement {
  RECORD(PMIView, "View3D");
  std::string ViewName;
  std::vector<ViewDimension> ViewDimensions;
  int ID = 0;
  std::string Usage, Origin, XVex, YVex, AutoFit, perspective, CameraTarget;
  float Scale = 0, ZClip = 0, ZMin = 0, ZMax = 0, PDist = 0, XMin = 0, XMax = 0, YMin = 0, YMax = 0;
  std::vector<std::shared_ptr<PMIDimension>> Dimensions;

  bool SanitizeElement() override { return ViewDimensions.empty(); }
};

}  // namespace brindlow
