// Conversions between the records of layouts and those of model files.
#pragma once

#include <memory>

#include "layoutmodel/package/LayoutComponent.h"
#include "web/records/CADFile.h"

namespace brindlow::LayoutFiles {

// The file record for loading this output of the model. None without a model, or if it has no such output.
std::shared_ptr<CADFile> OutputOf(const std::shared_ptr<CADFile>& baseModel, engine::Guid outputId);

// Whether the libraries count the model, or the one it is an output of, as scenery.
bool IsScenery(const std::shared_ptr<CADFile>& file);

// The record of a movable component that is new to the layout, upright at this place. Of the subclass that fits.
std::shared_ptr<LayoutComponent> NewRecord(const CADFile& file, int instanceId, engine::Vec3 position);

}  // namespace brindlow::LayoutFiles
