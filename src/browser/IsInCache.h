#pragma once

namespace brindlow {

class ModelListingSelectable;

// Whether the file cache has the file of a model, guide, panorama, experience or output.
bool IsInCache(const ModelListingSelectable& record);

}  // namespace brindlow
